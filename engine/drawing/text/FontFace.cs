using HarfBuzzSharp;
using SkiaSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Engine;

/// <summary>A font file, with faces that step in for letters it lacks.</summary>
public sealed class FontFace : EngineObject, IDisposable
{
    private const int Units = 4096, MostKnownPieces = 4096;

    /// <summary>Some faces for titles set words so close that they read as one.</summary>
    private const float SmallestBlank = 0.23f;

    // Figures of one width keep running counters from trembling.
    private static readonly Feature[] Features = [Feature.Parse("tnum")];
    private static readonly Buffer Buffer = new();

    private readonly SKData _file;
    private readonly SKTypeface _typeface;
    private readonly Font _shaper;
    private readonly Dictionary<string, ShapedGlyph[]> _known = [];

    static FontFace() => Skia.Prepare();

    private FontFace(string name, SKData file, SKTypeface typeface)
    {
        (Name, _file, _typeface) = (name, file, typeface);
        Material = new Material(Material.Text) { Name = name };
        using var blob = new Blob(file.Data, (int)file.Size, MemoryMode.ReadOnly);
        using var face = new Face(blob, 0);
        _shaper = new Font(face);
        _shaper.SetFunctionsOpenType();
        _shaper.SetScale(Units, Units);
        using var font = typeface.ToFont(1000, 1, 0);
        var metrics = font.Metrics;
        Ascent = -metrics.Ascent / 1000;
        Descent = metrics.Descent / 1000;
        LineGap = metrics.Leading / 1000;
        CapHeight = metrics.CapHeight > 0 ? metrics.CapHeight / 1000 : 0.7f;
    }

    /// <summary>What a text uses that names no font.</summary>
    public static FontFace? Default { get; set; }

    public string Name { get; set; }

    /// <summary>Asked in order for letters that this face lacks.</summary>
    public List<FontFace> Fallbacks { get; } = [];

    /// <summary>The heavier face for bold parts; without one the letters are thickened.</summary>
    public FontFace? Bold { get; set; }

    /// <summary>The plain look of this font, used by texts without a material of their own.</summary>
    public Material Material { get; }

    // All for a font size of 1.
    internal float Ascent { get; }
    internal float Descent { get; }
    internal float LineGap { get; }
    internal float CapHeight { get; }

    /// <summary>Reads a TrueType or OpenType file; nothing when it is none.</summary>
    public static FontFace? Load(string name, ReadOnlySpan<byte> file)
    {
        var data = SKData.CreateCopy(file);
        if (SKTypeface.FromData(data) is { } typeface) return new FontFace(name, data, typeface);
        data.Dispose();
        return null;
    }

    /// <summary>This face or the first of its fallbacks that has the letter.</summary>
    internal FontFace For(int letter)
    {
        if (Has(letter)) return this;
        foreach (var other in Fallbacks)
            if (other.Has(letter)) return other;
        return this;
    }

    private bool Has(int letter) => _shaper.TryGetNominalGlyph(letter, out _);

    /// <summary>Turns letters of one font into placed glyphs.</summary>
    internal ShapedGlyph[] Shape(ReadOnlySpan<char> text)
    {
        var lookup = _known.GetAlternateLookup<ReadOnlySpan<char>>();
        if (lookup.TryGetValue(text, out var piece)) return piece;
        if (_known.Count >= MostKnownPieces) _known.Clear();
        Buffer.ClearContents();
        Buffer.AddUtf16(text);
        Buffer.GuessSegmentProperties();
        _shaper.Shape(Buffer, Features);
        var infos = Buffer.GetGlyphInfoSpan();
        var positions = Buffer.GetGlyphPositionSpan();
        var glyphs = new ShapedGlyph[infos.Length];
        for (int i = 0; i < glyphs.Length; i++)
        {
            var place = positions[i];
            float advance = (float)place.XAdvance / Units;
            if (text[(int)infos[i].Cluster] == ' ') advance = Math.Max(advance, SmallestBlank);
            glyphs[i] = new ShapedGlyph((ushort)infos[i].Codepoint, (int)infos[i].Cluster, advance,
                (float)place.XOffset / Units, (float)place.YOffset / Units);
        }
        return lookup.Dictionary[text.ToString()] = glyphs;
    }

    internal SKFont At(float size, bool bold, bool italic)
    {
        var font = _typeface.ToFont(size, 1, italic ? -0.2f : 0);
        font.Embolden = bold;
        font.Edging = SKFontEdging.Antialias;
        font.Hinting = SKFontHinting.None;
        font.Subpixel = true;
        font.LinearMetrics = true;
        return font;
    }

    public void Dispose()
    {
        if (IsDestroyed) return;
        IsDestroyed = true;
        _shaper.Dispose();
        _typeface.Dispose();
        _file.Dispose();
        _known.Clear();
    }

    public override string ToString() => Name;
}

/// <summary>A glyph as shaping places it, for a font size of 1. Letter is its place in the shaped text.</summary>
internal readonly record struct ShapedGlyph(ushort Id, int Letter, float Advance, float X, float Y);
