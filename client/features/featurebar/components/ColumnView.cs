using System.Numerics;

namespace Source.Features.FeatureBar.Components;

/// <summary>A list that comes to rest on whole columns.</summary>
public sealed class ColumnView : ScrollView
{
    /// <summary>Units a second at which a gliding list is caught.</summary>
    private const float SlowSpeed = 200;

    /// <summary>From one column to the next.</summary>
    public float columnWidth = 100;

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
