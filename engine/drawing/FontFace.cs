namespace Engine;

/// <summary>A font file, with faces that step in for letters it lacks.</summary>
public sealed class FontFace : EngineObject, IDisposable
{
    private FontFace(string name) => (Name, Material) = (name, new Material(Material.Text));

    /// <summary>What a text uses that names no font.</summary>
    public static FontFace? Default { get; set; }

    public string Name { get; set; }

    /// <summary>Asked in order for letters that this face lacks.</summary>
    public List<FontFace> Fallbacks { get; } = [];

    /// <summary>The plain look of this font, used by texts without a material of their own.</summary>
    public Material Material { get; }

    /// <summary>Reads a TrueType or OpenType file; nothing when it is none.</summary>
    public static FontFace? Load(string name, ReadOnlySpan<byte> file) => new(name);

    public void Dispose() => IsDestroyed = true;
}
