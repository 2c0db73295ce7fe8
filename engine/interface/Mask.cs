using System.Numerics;

namespace Engine;

/// <summary>Everything below shows only inside this box, or inside the shape of the image beside it. The pointer obeys the box too.</summary>
public sealed class Mask : Component
{
    private float _cornerRadius, _leftRoom;
    private bool _showGraphic = true;

    /// <summary>Rounds the box; an image beside the mask brings its own shape instead.</summary>
    [Authored] public float CornerRadius { get => _cornerRadius; set => Redraw.Set(ref _cornerRadius, value); }

    /// <summary>So much more is seen at the left, for what swings in there. The pointer keeps to the box.</summary>
    public float LeftRoom { get => _leftRoom; set => Redraw.Set(ref _leftRoom, value); }

    /// <summary>Whether the image that gives the shape is drawn itself.</summary>
    [Authored] public bool ShowGraphic { get => _showGraphic; set => Redraw.Set(ref _showGraphic, value); }

    protected override void OnEnable() => Redraw.Request();
    protected override void OnDisable() => Redraw.Request();

    internal bool Contains(Vector2 world) => Box.Contains(world);

    internal void Begin(Painter painter)
    {
        var area = Box.Rect;
        if (GetComponent<Image>() is { Enabled: true } image) image.BeginMask(painter);
        else painter.BeginMask(new Rect(area.X - _leftRoom, area.Y, area.Width + _leftRoom, area.Height), _cornerRadius);
    }
}
