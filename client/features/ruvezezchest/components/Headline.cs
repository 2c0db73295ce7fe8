namespace Source.Features.RuvezezsChest.Components;

/// <summary>Greets with the screen's title, then tells in its place what to do here.</summary>
public sealed class Headline : Component
{
    private const string Timer = "explanation";

    public Box? title;
    public LocalizedText? explanation;

    /// <summary>Seconds.</summary>
    public float transitionSpeed = 1, hideTitleAfter = 3;

    private CanvasGroup Group => field ??= explanation!.GetComponent<CanvasGroup>() ?? explanation!.SceneObject.AddComponent<CanvasGroup>();

    public void Initialize()
    {
        explanation!.AddReplacement("amount", "3");
        Group.Alpha = 0;
    }

    protected override void OnStart() => this.DelayActionWithId(Timer, ShowExplanation, hideTitleAfter);

    /// <summary>It stays until somebody wants the explanation back.</summary>
    public void ShowTitle()
    {
        this.ClearDelayedActionWithId(Timer);
        title!.ScaleTo(title!.LocalScale with { Y = 1 }, transitionSpeed);
        if (Group.Alpha > 0) Group.FadeTo(0, transitionSpeed);
    }

    public void ShowExplanation()
    {
        title!.ScaleTo(title!.LocalScale with { Y = 0 }, transitionSpeed);
        Group.FadeTo(1, transitionSpeed);
    }
}
