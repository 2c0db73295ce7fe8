/*
 * Draws a string inside its box and reports how large it would like to be. The properties only
 * hold the settings; TryLook gathers them, with the box's rect and the chosen font and material,
 * into one TextLook. Draw and both preferred sizes start from that look and hand it to the same
 * TextPicture, which measures or shows it. Without a look there is nothing to draw and both sizes
 * are 0.
 */
namespace Engine;

public enum TextAnchor { UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight }

/// <summary>What happens to a text that is larger than its box.</summary>
public enum TextOverflow { Overflow, Ellipsis, Shrink }

/// <summary>Rich text in a box.</summary>
public class Text : Graphic
{
    private readonly TextPicture _picture = new();
    private string _value = "";
    private FontFace? _font;
    private float _size = 18, _minSize = 13, _lineSpacing = 1;
    private bool _wrap = true, _richText = true;
    private TextAnchor _alignment = TextAnchor.MiddleCenter;
    private TextOverflow _overflow;
    private TextGradient? _gradient;

    /// <summary>
    /// Null is stored as an empty string, so the rest of the code can read its length unchecked.
    /// </summary>
    [Authored] public string Value { get => _value; set => SetSized(ref _value, value ?? ""); }

    /// <summary>Nothing stands for the default font.</summary>
    [Authored] public FontFace? Font { get => _font; set => SetSized(ref _font, value); }
    [Authored] public float FontSize { get => _size; set => SetSized(ref _size, value); }

    /// <summary>How small Shrink may make it.</summary>
    [Authored] public float MinFontSize { get => _minSize; set => Redraw.Set(ref _minSize, value); }

    /// <summary>1 is what the font asks for.</summary>
    [Authored] public float LineSpacing { get => _lineSpacing; set => SetSized(ref _lineSpacing, value); }
    [Authored] public bool Wrap { get => _wrap; set => SetSized(ref _wrap, value); }

    /// <summary>Off: tags are shown as they stand.</summary>
    [Authored] public bool RichText { get => _richText; set => SetSized(ref _richText, value); }
    [Authored] public TextAnchor Alignment { get => _alignment; set => Redraw.Set(ref _alignment, value); }
    [Authored] public TextOverflow Overflow { get => _overflow; set => Redraw.Set(ref _overflow, value); }

    /// <summary>Colours that run over the letters.</summary>
    [Authored] public TextGradient? Gradient { get => _gradient; set => Redraw.Set(ref _gradient, value); }

    protected override void OnDestroy() => _picture.Leave();

    public override float PreferredWidth => TryLook(out var look) ? _picture.Measure(look, float.PositiveInfinity).X : 0;

    /// <summary>
    /// Without wrapping the given width plays no part, as it can't break a line.
    /// </summary>
    public override float PreferredHeight(float width) =>
        TryLook(out var look) ? _picture.Measure(look, _wrap ? width : float.PositiveInfinity).Y : 0;

    protected internal override void Draw(Painter painter)
    {
        if (!TryLook(out var look)) return;
        _picture.Show(look);
        // The look carries alpha 1 and the real alpha is handed over here, so fading a text leaves
        // its look unchanged.
        painter.DrawBaked(_picture, Color.A, Material);
    }

    private bool TryLook(out TextLook look)
    {
        look = default;
        // A font that is no longer alive counts as none and gives way to the default one; if that
        // is missing too, there is no look.
        if ((_font.IsAlive() ? _font : FontFace.Default) is not { } face || _value.Length == 0) return false;
        // An own material counts only if it uses the text shader; otherwise the font's material is
        // taken.
        var material = Material is { Shader: Engine.Material.Text } own ? own : face.Material;
        look = new TextLook(_value, face, _size, _minSize, _lineSpacing, _wrap, _richText, _alignment, _overflow, Box.Rect,
            Color with { A = 1 }, _gradient?.Corners, material, material.Version, TextAssets.Version);
        return true;
    }
}
