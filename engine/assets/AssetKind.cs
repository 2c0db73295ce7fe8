namespace Engine;

/// <summary>What an asset can be: its name in the catalogue, its type in the program, and how its bytes are read.</summary>
public sealed class AssetKind
{
    private static readonly Dictionary<string, AssetKind> Known = [];

    /// <summary>Pictures and sheets of pictures; their sprites share pages.</summary>
    public static readonly AssetKind Sprite = new("sprite", typeof(Sprite), null);
    public static readonly AssetKind Scene = new("scene", typeof(Scene), null);
    public static readonly AssetKind Template = new("template", typeof(SceneObject), null);

    private AssetKind(string name, Type type, Func<string, byte[], object>? read)
    {
        (Name, Type, Read) = (name, type, read);
        Known[name] = this;
    }

    public string Name { get; }
    public Type Type { get; }

    /// <summary>Makes the asset from its address and its bytes, on any thread. A disposable one is disposed when nobody uses it any more.</summary>
    internal Func<string, byte[], object>? Read { get; }

    /// <summary>Makes a kind known. Catalogues that were read before do not list it.</summary>
    public static void Register<T>(string name, Func<string, byte[], T> read) where T : class => _ = new AssetKind(name, typeof(T), read);

    internal static AssetKind? Find(string name) => Known.GetValueOrDefault(name);
}
