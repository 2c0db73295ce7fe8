namespace Source.Components.TopBar;

/// <summary>The bar with the player's money and level, in the layout that suits the window's shape.</summary>
public class TopBar : Component
{
    /// <summary>Above this proportion of width to height there is room for the wide layout.</summary>
    private const float WideFrom = 1.7f;

    public SceneObject? tabletPrefab, phonePrefab;

    private SceneObject? _template, _layout;

    protected override void OnEnable() => Choose();

    // A window that only grows higher leaves the bar's own box as it was.
    protected override void OnFrame() => Choose();

    private void Choose()
    {
        var template = Display.Size.X / Display.Size.Y > WideFrom ? phonePrefab : tabletPrefab;
        if (template == _template && _layout.IsAlive()) return;
        _layout?.Destroy();
        _template = template;
        _layout = template == null ? null : this.InstantiateAndSkin(template, SceneObject);
    }
}
