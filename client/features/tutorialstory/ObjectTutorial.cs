namespace Source.Features.TutorialStory;

/// <summary>Points a newcomer at this element, once on this device. Who finds it by himself needs no tutorial.</summary>
public sealed class ObjectTutorial : Component
{
    [AssetAddress] public string tutorialPrefabAddress = "";

    /// <summary>Plays by itself when the element appears.</summary>
    public bool autoExecute;

    /// <summary>Remembers that it was seen.</summary>
    public string playerPrefsKey = "";
    public float startDelay;

    /// <summary>What a tap on the element does while the tutorial shows.</summary>
    public Listeners onTap = new();

    protected override void OnStart()
    {
        foreach (var button in SceneObject.GetComponentsInChildren<DefaultButton>(includeInactive: true)) button.Clicked += OnFound;
        if (autoExecute) Play();
    }

    public void Play()
    {
        if (playerPrefsKey == "")
        {
            Log.Warning($"The storage key of the tutorial on '{SceneObject.Name}' must not be empty!");
            this.Destroy();
        }
        else if (CanPlay()) RunTutorial();
    }

    public bool CanPlay() => LocalStorage.GetPlayerPref(playerPrefsKey, true);

    public void RunTutorial()
    {
        if (Feature.Instance.IsAlive()) Feature.Instance.ShowTutorial(new TutorialData(tutorialPrefabAddress, SceneObject, onTap, startDelay, Remember));
        else Log.Error("Missing Tutorial Story Feature! Please make sure to attach feature script to the App prefab.");
    }

    private void OnFound()
    {
        Remember();
        if (Feature.Instance.IsAlive()) Feature.Instance.CloseTutorial();
    }

    private void Remember()
    {
        if (playerPrefsKey != "" && CanPlay()) LocalStorage.SetPlayerPref(playerPrefsKey, false);
    }
}
