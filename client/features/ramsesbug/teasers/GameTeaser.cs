/*
 * Mirrors the event's state in a panel: the bowl, a row of bugs, and either the play button or the
 * description. Activate sets the starting picture through Setup, and from then on the event's
 * Updated calls OnDataChanged while the component is enabled. An event that is no longer active
 * closes the panel.
 */
using Source.Events.RamsesBug.Components;

namespace Source.Events.RamsesBug.Teasers;

/// <summary>Beside a running game: a bowl fills with every round, and out of it comes the next bug.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    /// <summary>Shines whenever something has changed.</summary>
    public TweenAnimation? hieroGlow;
    public SceneObject? playButton;

    /// <summary>Says what to do, and that everything is ready.</summary>
    public SkinableText? description, playNow;
    public ManaBowl? manaBowl;

    /// <summary>One for each bug.</summary>
    public List<ProgressBug> progressBugs = [];

    public override void Activate()
    {
        base.Activate();
        Setup(Event.Instance);
    }

    protected override void OnEnable() => Event.Instance.Updated += OnDataChanged;

    /// <summary>
    /// The event may already be gone when this is disabled, hence the null check that OnEnable does
    /// without.
    /// </summary>
    protected override void OnDisable() => Event.Instance?.Updated -= OnDataChanged;

    public void Setup(Event wall)
    {
        // Has to come before OnDataChanged: bugs owned already are then marked as collected, and
        // only those gained later play their arrival.
        foreach (var bug in progressBugs.Take(wall.BugsCollected)) bug.CompleteWithoutAnimation();
        OnDataChanged(wall);
    }

    public void OnDataChanged(Event wall)
    {
        if (!wall.IsActive)
        {
            Close();
            return;
        }
        hieroGlow?.Tween?.Restart();
        manaBowl?.Progress = wall.BugProgress;
        // With 2 bugs collected, places 0 and 1 are full, place 2 shows the progress and the rest
        // stand at 0.
        for (int i = 0; i < progressBugs.Count; i++)
        {
            if (i < wall.BugsCollected) progressBugs[i].Collected = true;
            else if (i == wall.BugsCollected) progressBugs[i].Progress = wall.BugProgress;
            else
            {
                progressBugs[i].Progress = 0;
                progressBugs[i].Collected = false;
            }
        }
        playButton?.SetActive(wall.EnoughBugsCollected);
        playNow?.SceneObject.SetActive(wall.EnoughBugsCollected);
        description?.SceneObject.SetActive(!wall.EnoughBugsCollected);
    }

    public void ToEvent() => Event.Instance.OpenGameScene();

    public void ToHelpLayer() => Event.Instance.OpenHelpPopup();
}
