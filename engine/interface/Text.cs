namespace Engine;

public enum TextAnchor { UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight }

/// <summary>What happens to a text that is larger than its box.</summary>
public enum TextOverflow { Overflow, Ellipsis, Shrink }

/// <summary>Rich text in a box.</summary>
public class Text : Graphic
{
    private string _value = "";
    private FontFace? _font;
    private float _size = 18, _minSize = 10, _lineSpacing = 1;
    private bool _wrap = true, _richText = true;
    private TextAnchor _alignment = TextAnchor.MiddleCenter;
    private TextOverflow _overflow;
    private TextGradient? _gradient;

    [Authored] public string Value { get => _value; set => Set(ref _value, value ?? ""); }

    /// <summary>Nothing stands for the default font.</summary>
    [Authored] public FontFace? Font { get => _font; set => Set(ref _font, value); }
    [Authored] public float FontSize { get => _size; set => Set(ref _size, value); }

    /// <summary>How small Shrink may make it.</summary>
    [Authored] public float MinFontSize { get => _minSize; set => Set(ref _minSize, value); }

    /// <summary>1 is what the font asks for.</summary>
    [Authored] public float LineSpacing { get => _lineSpacing; set => Set(ref _lineSpacing, value); }
    [Authored] public bool Wrap { get => _wrap; set => Set(ref _wrap, value); }

    /// <summary>Off: tags are shown as they stand.</summary>
    [Authored] public bool RichText { get => _richText; set => Set(ref _richText, value); }
    [Authored] public TextAnchor Alignment { get => _alignment; set => Set(ref _alignment, value); }
    [Authored] public TextOverflow Overflow { get => _overflow; set => Set(ref _overflow, value); }

    /// <summary>Colours over each letter, multiplied with the text's own colour.</summary>
    [Authored] public TextGradient? Gradient { get => _gradient; set => Set(ref _gradient, value); }

    protected internal override void Draw(Painter painter) { }
}

/// <summary>Four corner colours of a letter. Equal ones make a horizontal, a vertical or a single colour.</summary>
public sealed record TextGradient(Color UpperLeft, Color UpperRight, Color LowerLeft, Color LowerRight)
{
    public static TextGradient Vertical(Color top, Color bottom) => new(top, top, bottom, bottom);
    public static TextGradient Horizontal(Color left, Color right) => new(left, right, left, right);
}
