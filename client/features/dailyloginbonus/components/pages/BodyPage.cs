namespace Source.Features.DailyLoginBonus.Components.Pages;

[Requires(typeof(CanvasGroup))]
public class BodyPage : Component
{
    public CanvasGroup CGroup => field ??= GetComponent<CanvasGroup>()!;

    /// <summary>Where the container has to stand for the page to be seen.</summary>
    public float ScreenPosition => Box!.AnchoredPosition.X;
}
