/*
 * Keeps shader properties by name in one table for each type of value. Setters go through Changed,
 * which raises the version and asks for a new frame, so values must not be written to the tables
 * directly once a material is in use. A property that was never set reads as zero, a default
 * colour or null.
 */
namespace Engine;

/// <summary>How a graphic is coloured: a named shader and the values of its properties.</summary>
public sealed class Material(string shader) : EngineObject
{
    /// <summary>The shaders there are.</summary>
    public const string
        Default = "UI/Default", Text = "UI/Text", Glow = "Tavo/2DGlow", GlowSoftMask = "Tavo/2DGlowSoftMaskEnabled",
        Shine = "Tavo/2DShine", Greyscale = "Tavo/2DGreyscale";

    /// <summary>Properties of the picture shaders.</summary>
    public const string
        GlowIntensity = "_GlowIntensity", GreyscaleAmount = "_GreyscaleAmount", ShineIntensity = "_ShineIntensity",
        ShineDirection = "_ShineDirection", ShinePosition = "_ShinePosition", ShapeFlip = "_ShapeFlip";

    private readonly Dictionary<string, float> _floats = [];
    private readonly Dictionary<string, Color> _colors = [];
    private readonly Dictionary<string, Texture?> _textures = [];

    /// <summary>
    /// Copies the tables, so later changes to one material leave the other alone, but both refer to
    /// the same textures. The copy's version starts at zero and no frame is requested.
    /// </summary>
    public Material(Material other) : this(other.Shader)
    {
        Name = other.Name;
        foreach (var (name, value) in other._floats) _floats[name] = value;
        foreach (var (name, value) in other._colors) _colors[name] = value;
        foreach (var (name, value) in other._textures) _textures[name] = value;
    }

    public string Name { get; set; } = "";
    public string Shader { get; } = shader;

    public float GetFloat(string property) => _floats.GetValueOrDefault(property);

    public void SetFloat(string property, float value)
    {
        // Setting the same value again costs no redraw. The first setting counts even when it is
        // zero, because the property was missing before.
        if (_floats.TryGetValue(property, out float now) && now == value) return;
        _floats[property] = value;
        Changed();
    }

    public Color GetColor(string property) => _colors.GetValueOrDefault(property);

    public void SetColor(string property, Color value)
    {
        if (_colors.TryGetValue(property, out var now) && now == value) return;
        _colors[property] = value;
        Changed();
    }

    public Texture? GetTexture(string property) => _textures.GetValueOrDefault(property);

    public void SetTexture(string property, Texture? value)
    {
        // Counts as a change even for the same texture, so calling this in every frame keeps
        // requesting frames.
        _textures[property] = value;
        Changed();
    }

    /// <summary>Counts every change, so that pictures made with this material know when they are old.</summary>
    internal int Version { get; private set; }

    private void Changed()
    {
        Version++;
        Redraw.Request();
    }
}
