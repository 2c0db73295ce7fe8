/*
 * Builds the graph of an ease once, at the start, from thin rotated images laid end to end. Ease,
 * colour and width must therefore be set before OnStart runs; later changes do not redraw it.
 */
using System.Numerics;

namespace Source.Samples;

/// <summary>Draws a curve with short strokes: time to the right, progress upwards. Some curves go beyond the box.</summary>
public sealed class CurveLine : Component
{
    private const int Steps = 26;

    public Ease ease;
    public Color color = Color.White;
    public float width = 2;

    protected override void OnStart()
    {
        var size = Box.Size;
        Vector2 Place(int step) => size * new Vector2(step / (float)Steps, ease.At(step / (float)Steps));
        for (int i = 0; i < Steps; i++)
        {
            var (from, way) = (Place(i), Place(i + 1) - Place(i));
            var stroke = new SceneObject("stroke", SceneObject) { SiblingIndex = i };
            stroke.AddComponent<Image>().Color = color;
            stroke.Box.AnchorMin = stroke.Box.AnchorMax = Vector2.Zero;
            // Half a width longer than the step itself, so that strokes overlap where the curve
            // bends: a step of 10 with width 2 gives a stroke of 11.
            stroke.Box.Size = new Vector2(way.Length() + width / 2, width);
            stroke.Box.AnchoredPosition = from + way / 2;
            stroke.Box.LocalRotation = new Vector3(0, 0, MathF.Atan2(way.Y, way.X) * 180 / MathF.PI);
        }
    }
}
