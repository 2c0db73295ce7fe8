namespace Engine;

/// <summary>Everything below shows only inside this box, or inside the shape of the image beside it. The pointer obeys too.</summary>
public sealed class Mask : Component
{
    private float _cornerRadius;

    [Authored]
    public float CornerRadius
    {
        get => _cornerRadius;
        set
        {
            _cornerRadius = value;
            Redraw.Request();
        }
    }

    /// <summary>Whether the image that gives the shape is drawn itself.</summary>
    [Authored] public bool ShowGraphic { get; set; } = true;

    protected override void OnEnable() => Redraw.Request();
    protected override void OnDisable() => Redraw.Request();
}
