namespace Source.Events.RamsesBug.Components;

/// <summary>The bugs that the player has, and the choice between the two games.</summary>
[Requires(typeof(CanvasGroup))]
public sealed class Menu : Component
{
    public DefaultButton? playButtonNormal;

    /// <summary>Stands in its place while bugs are missing, and says how many.</summary>
    public SceneObject? missing;

    /// <summary>One for each bug: what he has, and what is missing.</summary>
    public List<Image> bugs = [], bugOutlines = [];
    public List<TweenAnimation> hideAnimations = [];

    protected override void OnCreate()
    {
        Event.Instance.KeepInformed(this, Refresh);
        Refresh(Event.Instance);
    }

    private void Refresh(Event wall)
    {
        for (int i = 0; i < bugs.Count; i++) bugs[i].Enabled = i < wall.BugsCollected;
        for (int i = 0; i < bugOutlines.Count; i++) bugOutlines[i].Enabled = i >= wall.BugsCollected;
        playButtonNormal!.Disabled = !wall.EnoughBugsCollected;
        playButtonNormal.SceneObject.SetActive(wall.EnoughBugsCollected);
        missing!.SetActive(!wall.EnoughBugsCollected);
        var label = missing.GetComponentInChildren<LocalizedText>(includeInactive: true)!;
        label.TranslationSlug = wall.BugsMissing == 1 ? "ramsesbug.one_more_bug" : "ramsesbug.amount_more_bug";
        label.AddReplacement("amount", wall.BugsMissing.ToString());
    }

    public void HideMenu()
    {
        GetComponent<CanvasGroup>()!.BlocksInput = false;
        hideAnimations.ForEach(animation => animation.Tween?.Play());
    }

    public void ShowMenu()
    {
        GetComponent<CanvasGroup>()!.BlocksInput = true;
        hideAnimations.ForEach(animation => animation.Tween?.PlayBackwards());
    }
}
