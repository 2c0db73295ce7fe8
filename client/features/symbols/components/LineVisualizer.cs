using System.Numerics;

namespace Source.Features.Symbols.Components;

/// <summary>The trace of a cut; it fades and is gone.</summary>
public sealed class LineVisualizer : Component
{
    /// <summary>Opacity that it loses in a second.</summary>
    private const double Fading = 2;

    public Image? line;

    /// <summary>From one place of the world to another.</summary>
    public void Visualize(Vector2 lineStart, Vector2 lineEnd)
    {
        var way = lineEnd - lineStart;
        Transform.Position = new Vector3((lineStart + lineEnd) / 2, Transform.Position.Z);
        Transform.Rotation = new Vector3(0, 0, MathF.Atan2(way.Y, way.X) * 180 / MathF.PI);
        Box.SetSize(0, way.Length() * 1.2f);
        line!.FadeTo(0, 1 / Fading).SetEase(Ease.Linear).OnComplete(() => SceneObject.Destroy());
    }
}
