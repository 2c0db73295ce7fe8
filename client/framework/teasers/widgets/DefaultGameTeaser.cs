namespace Source.Core.Teasers;

/// <summary>A feature's panel beside the running game.</summary>
public class DefaultGameTeaser : DefaultTeaser
{
    /// <summary>What the panel leaves to the game.</summary>
    public Box? webViewViewport;

    /// <summary>The tween animations that bring the panel in and take it away; those with both names joined do both.</summary>
    public string entryAnimationId = "entry", exitAnimationId = "exit";

    public Box? WebViewViewport => webViewViewport;

    /// <summary>It is on its way out.</summary>
    public bool IsClosing { get; private set; }

    /// <summary>Unseen until it is activated; only one that stands in a scene file shows itself.</summary>
    protected override void OnCreate()
    {
        if (SceneObject.Parent == null) SceneObject.SetActive(false);
    }

    public virtual void Activate()
    {
        Log.Breadcrumb("Game Teaser Show", new Dictionary<string, object?> { ["Feature-Name"] = FeatureName });
        SceneObject.SetActive(true);
        PlayEntryAnimations();
    }

    public virtual void Close()
    {
        Log.Breadcrumb("Game Teaser Hide", new Dictionary<string, object?> { ["Feature-Name"] = FeatureName });
        IsClosing = true;
        PlayExitAnimations();
    }

    protected virtual void PlayEntryAnimations() => this.StartRoutine(Run(
        [.. SceneObject.PlayChildrenAnimations(entryAnimationId), .. SceneObject.PlayChildrenAnimations(entryAnimationId + exitAnimationId)], OnEntryAnimationFinished));

    protected virtual void PlayExitAnimations() => this.StartRoutine(Run(
        [.. SceneObject.PlayChildrenAnimations(exitAnimationId), .. SceneObject.PlayChildrenAnimations(entryAnimationId + exitAnimationId, true)], OnExitAnimationFinished));

    protected virtual void OnEntryAnimationFinished() { }

    protected virtual void OnExitAnimationFinished() => AssociatedTeaser?.Remove();

    /// <summary>Starts all animations of this id below the panel anew.</summary>
    protected Tween[] SearchAndTweenID(string id) => SceneObject.PlayChildrenAnimations(id);

    private static IEnumerator<Wait> Run(Tween[] tweens, Action onComplete)
    {
        using var steps = tweens.WaitForTweensToComplete();
        while (steps.MoveNext()) yield return steps.Current;
        onComplete();
    }
}
