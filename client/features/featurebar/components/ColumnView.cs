using System.Numerics;

namespace Source.Features.FeatureBar.Components;

/// <summary>A list that comes to rest on whole columns.</summary>
public sealed class ColumnView : ScrollView
{
    /// <summary>Units a second at which a gliding list is caught.</summary>
    private const float SlowSpeed = 200;

    /// <summary>From one column to the next.</summary>
    public float columnWidth = 100;

    /// <summary>Buttons that turn to the other columns. Each is there as long as its side has some: nothing else tells of them.</summary>
    public SceneObject? previous, next;

    public void ShowPrevious() => Turn(1);
    public void ShowNext() => Turn(-1);

    /// <summary>By as many whole columns as are seen at once.</summary>
    private void Turn(int way) => GlideBy(new Vector2(way * MathF.Max(1, MathF.Floor(Window.Size.X / columnWidth)) * columnWidth, 0));

    protected override void OnLateFrame()
    {
        base.OnLateFrame();
        if (previous == null && next == null) return;
        float hidden = Window.Size.X * (1 / VisiblePart(0) - 1), left = NormalizedPosition.X * hidden;
        previous?.SetActive(left > columnWidth / 2);
        next?.SetActive(hidden - left > columnWidth / 2);
        // Tiles slide in a little too far. Where no others are hidden, they stay whole.
        GetComponent<Mask>()?.LeftRoom = left < 0.5f ? columnWidth : 0;
    }

    protected override Vector2 WayToRest()
    {
        var way = base.WayToRest();
        if (way != Vector2.Zero || Math.Abs(Velocity.X) > SlowSpeed) return way;
        float hidden = Window.Size.X * (1 / VisiblePart(0) - 1), left = NormalizedPosition.X * hidden, column = MathF.Round(left / columnWidth) * columnWidth;
        // The last column may end elsewhere.
        float rest = hidden - left < Math.Abs(column - left) ? hidden : Math.Min(column, hidden);
        return Math.Abs(left - rest) < 0.1f ? Vector2.Zero : new Vector2(left - rest, 0);
    }
}
