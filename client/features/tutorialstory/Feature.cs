using System.Numerics;
using Source.AssetManagement.Assets;

namespace Source.Features.TutorialStory;

/// <summary>What to point at, and how.</summary>
/// <param name="TutorialPrefabAddress">The layer with Morwen.</param>
/// <param name="OnTap">What a tap on the element's copy does.</param>
/// <param name="StartDelay">Seconds before it shows.</param>
/// <param name="OnShow">The player sees it from now on.</param>
public readonly record struct TutorialData(string TutorialPrefabAddress, SceneObject? HighlightedObject, Listeners? OnTap, float StartDelay, Action? OnShow = null);

/// <summary>Morwen points at one element of a screen: its copy shines on a dark layer above everything else of that screen.</summary>
public sealed class Feature() : BaseFeature<Feature>("tutorialstory")
{
    private TutorialPrefab? _tutorialHolder;
    private Box? _targetTutorial;
    private int _newest;

    public bool IsShowing => _tutorialHolder.IsAlive();

    protected override Task InitializeAsync() => Task.CompletedTask;

    /// <summary>Shows a tutorial as soon as its screen is the front one. It takes no input before it can be seen.</summary>
    public async void ShowTutorial(TutorialData data)
    {
        if (data.HighlightedObject is not { } element || data.TutorialPrefabAddress == "")
        {
            Log.Error("Tutorial data must be not null!");
            return;
        }
        CloseTutorial();
        int call = ++_newest;
        if (await AddTutorialToRootCanvas(data, CloseTutorial) is not { } holder) return;
        if (call != _newest || !element.IsAlive())
        {
            holder.SceneObject.Destroy();
            return;
        }
        _tutorialHolder = holder;
        _targetTutorial = CopyOf(element, holder.SceneObject);
        holder.Target = _targetTutorial.SceneObject;
        AssignTapCallback(() =>
        {
            CloseTutorial();
            data.OnTap?.Invoke();
        });
        StartRoutine(HighlightTarget(data, holder, _targetTutorial));
    }

    public void CloseTutorial()
    {
        _newest++;
        if (_tutorialHolder.IsAlive()) _tutorialHolder.SceneObject.Destroy();
        _tutorialHolder = null;
    }

    public async Task<TutorialPrefab?> AddTutorialToRootCanvas(TutorialData data, Action closeAction)
    {
        if (data.HighlightedObject?.Scene?.GetSceneLoader()?.canvas is not { } canvas) return null;
        var layer = await AssetManager.InstantiateSkinnedAssetAsync(data.TutorialPrefabAddress, canvas.SceneObject, this);
        if (layer?.GetComponent<TutorialPrefab>() is not { } holder)
        {
            layer?.Destroy();
            return null;
        }
        holder.Initialize(closeAction);
        return holder;
    }

    /// <summary>It looks like the element, but does nothing of its own.</summary>
    private static Box CopyOf(SceneObject element, SceneObject layer)
    {
        var copy = element.Copy(layer);
        copy.SetActive(false);
        foreach (var tutorial in copy.GetComponentsInChildren<ObjectTutorial>(includeInactive: true)) tutorial.Destroy();
        foreach (var button in copy.GetComponentsInChildren<DefaultButton>(includeInactive: true)) button.Destroy();
        foreach (var look in copy.GetComponentsInChildren<ButtonLook>(includeInactive: true)) look.Destroy();
        copy.Box.AnchorMin = copy.Box.AnchorMax = new Vector2(0.5f);
        copy.Box.Size = element.Box.Size;
        return copy.Box;
    }

    public void AssignTapCallback(Action? callback)
    {
        if (callback != null) _targetTutorial!.SceneObject.AddComponent<DefaultButton>().Clicked += callback;
    }

    private IEnumerator<Wait> HighlightTarget(TutorialData data, TutorialPrefab holder, Box target)
    {
        var element = data.HighlightedObject!;
        var controller = element.Scene!.GetSceneController();
        // Whoever leaves the screen meanwhile sees the tutorial another time.
        bool IsOver() => !element.IsAlive() || !holder.IsAlive() || controller is IBaseScene { IsActive: false };
        if (data.StartDelay > 0) yield return Wait.Seconds(data.StartDelay);
        while (!IsOver() && (!element.ActiveInHierarchy || controller != null && !App.Instance.Scenes.TakesKeys(controller))) yield return Wait.Frame;
        if (!IsOver())
        {
            target.SceneObject.SetActive(true);
            holder.Show(data.OnShow);
        }
        while (!IsOver())
        {
            target.AnchoredPosition = element.Transform.Position.CalculateRelativeAnchoredPos(holder.Box, controller?.Camera);
            yield return Wait.Frame;
        }
        if (_tutorialHolder == holder) CloseTutorial();
    }
}
