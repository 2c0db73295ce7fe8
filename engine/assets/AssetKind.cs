namespace Engine;

/// <summary>What an asset can be: its name in the catalogue, its type in the program, and how its bytes are read.</summary>
public sealed class AssetKind
{
    private static readonly Dictionary<string, AssetKind> Known = [];

    // Those without a reader are made in ways of their own.
    public static readonly AssetKind Sprite = Register<Sprite>("sprite", null), Scene = Register<Scene>("scene", null),
        Template = Register<SceneObject>("template", null), Settings = Register<SettingsAsset>("settings", null);

    static AssetKind()
    {
        Register("font", FontPack.Read, isKept: true);
        Register("material", MaterialFile.Read, isKept: true);
        Register("sound", static (name, bytes) =>
            AudioClip.Decode(name, bytes) ?? throw new InvalidDataException($"'{name}' is no sound."));
    }

    private AssetKind(string name, Type type, Func<string, byte[], object>? read, bool isKept) =>
        (Name, Type, Read, IsKept) = (name, type, read, isKept);

    public string Name { get; }
    public Type Type { get; }

    /// <summary>Makes the asset from its address and its bytes, on any thread.</summary>
    internal Func<string, byte[], object>? Read { get; }

    /// <summary>Small, and used everywhere: stays loaded when nobody uses it any more. Others are disposed then, if they can be.</summary>
    internal bool IsKept { get; }

    /// <summary>Makes a kind known. Catalogues that were read before do not list it.</summary>
    public static AssetKind Register<T>(string name, Func<string, byte[], T>? read, bool isKept = false) where T : class =>
        Known[name] = new AssetKind(name, typeof(T), read, isKept);

    internal static AssetKind? Find(string name) => Known.GetValueOrDefault(name);
}
