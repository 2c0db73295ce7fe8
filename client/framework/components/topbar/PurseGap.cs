namespace Source.Components.TopBar;

/// <summary>What stands in the place of the purse makes room while that rises above the screen.</summary>
[Requires(typeof(CanvasGroup))]
public sealed class PurseGap : Component
{
    private CanvasGroup Group => field ??= GetComponent<CanvasGroup>()!;

    protected override void OnFrame() => Group.Alpha = 1 - App.Instance.Purse.Presence;
}
