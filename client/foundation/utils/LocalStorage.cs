using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Source.Utils;

/// <summary>The player's files and stored settings on this device.</summary>
public static class LocalStorage
{
    private static string? _root;
    private static KeyValueStore? _settings;

    /// <summary>The folder of everything the client keeps. Set it before the first use to keep the files elsewhere.</summary>
    public static string Root
    {
        get
        {
            if (_root == null) Root = UsualRoot;
            return _root;
        }
        [MemberNotNull(nameof(_root))]
        set
        {
            _root = value;
            _settings = null;
            try
            {
                CreateFolder(value);
                CreateFolder(CachedImagesPath);
                CreateFolder(SaveFolder);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                // Whoever writes there finds out, too, and there is a window by then that can say so.
            }
        }
    }

    /// <summary>In the user's own folder for such data, which a new home may still lack.</summary>
    internal static string UsualRoot => Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Pellora");

    public static string CachedImagesPath => Root + "/Cache/Images";
    public static string SaveFolder => Root + "/Saves";

    /// <summary>The store behind the settings, for texts that are not JSON.</summary>
    public static KeyValueStore Settings => _settings ??= new KeyValueStore(Root + "/settings.json");

    // ---- files

    public static void SaveAsJson(JObject json, string fileName, bool overwrite = false) =>
        Save(json.ToString(), fileName, ".json", overwrite);

    public static JObject? LoadJson(string fileName) => SafeFile.Parse($"{SaveFolder}/{fileName}.json", text =>
    {
        // Texts that look like dates must come back letter by letter.
        using var reader = new JsonTextReader(new StringReader(text)) { DateParseHandling = DateParseHandling.None };
        return JObject.Load(reader);
    });

    public static void SaveAsText(string text, string fileName, bool overwrite = false) => Save(text, fileName, ".txt", overwrite);

    public static string? LoadText(string fileName)
    {
        var path = $"{SaveFolder}/{fileName}.txt";
        return File.Exists(path) ? DeviceFile.WhenFree(() => File.ReadAllText(path)) : null;
    }

    private static void Save(string text, string fileName, string extension, bool overwrite)
    {
        var path = $"{SaveFolder}/{fileName}{extension}";
        if (overwrite || !File.Exists(path)) SafeFile.Write(path, text, outlastsPowerCut: true);
        else Log.Error($"File \"{fileName}\" already exists!");
    }

    public static void SaveAsBinary(object target, string fileName) =>
        SafeFile.Write(BinaryPath(fileName), ExactJson.Write(target));

    public static T LoadBinary<T>(string fileName) where T : class, new() =>
        SafeFile.Parse(BinaryPath(fileName), ExactJson.Read<T>) ?? new T();

    public static void Delete(string fileName) => File.Delete(BinaryPath(fileName));

    private static string BinaryPath(string fileName) => $"{Root}/{fileName}.bin";

    internal static T DeepCopy<T>(T target) =>
        (T)ExactJson.Read(ExactJson.Write(target), target!.GetType())!;

    // ---- cached images

    private const string ImageTag = "remoteAsset";

    public static void SaveTexture(byte[] bytes, string fileName)
    {
        var path = ImagePath(fileName);
        Log.Print("Save Texture to cache: " + path, ImageTag);
        SafeFile.Write(path, bytes);
    }

    public static bool ImageFileExists(string fileName) => File.Exists(ImagePath(fileName));

    /// <summary>Decodes the picture beside the game and calls back in a later frame, with nothing when it is damaged.</summary>
    public static void LoadTextureAsync(Component owner, string fileName, Action<Texture?> callback)
    {
        if (ImageFileExists(fileName)) owner.StartRoutine(LoadTexture(ImagePath(fileName), callback));
        else Log.Error("Cache entry not found: " + ImagePath(fileName), ImageTag);
    }

    private static IEnumerator<Wait> LoadTexture(string path, Action<Texture?> callback)
    {
        var load = Task.Run(() => Texture.Decode(File.ReadAllBytes(path)));
        while (!load.IsCompleted) yield return Wait.Frame;
        var texture = load.IsCompletedSuccessfully ? load.Result : null;
        var address = "file:///" + path.TrimStart('/');
        if (texture != null) Log.Print("Texture Loaded from " + address, ImageTag);
        else Log.Error($"Texture load error: {load.Exception?.InnerException?.Message ?? "no picture"} {address}", ImageTag);
        callback(texture);
    }

    public static Texture? LoadTexture(string fileName)
    {
        if (ImageFileExists(fileName)) return Texture.Decode(File.ReadAllBytes(ImagePath(fileName)));
        Log.Error("Cache entry not found: " + ImagePath(fileName), ImageTag);
        return null;
    }

    public static void CreateCachedImagesDirectory() => CreateFolder(CachedImagesPath);

    public static void DeleteCachedImages()
    {
        if (Directory.Exists(CachedImagesPath)) Directory.Delete(CachedImagesPath, recursive: true);
    }

    internal static string ImagePath(string fileName) => $"{CachedImagesPath}/{fileName}.bin";

    // ---- settings

    public static void SetPlayerPref(string key, object? value)
    {
        Settings.Set(key, ExactJson.Write(value));
        Settings.Save();
    }

    /// <summary>A text that does not parse as this type counts as absent.</summary>
    public static bool TryGetPlayerPref<T>(string key, out T? value)
    {
        value = default;
        if (Settings.Get(key) is not { Length: > 0 } text) return false;
        try
        {
            value = ExactJson.Read<T>(text);
            return true;
        }
        catch (Exception)
        {
            return false;
        }
    }

    public static T GetPlayerPref<T>(string key, T defaultValue) =>
        TryGetPlayerPref(key, out T? value) && value is not null ? value : defaultValue;

    /// <summary>Several accounts may share this device: puts the list of the last one away, and gets that of this one.</summary>
    public static void ChangeOwner(string key, string player)
    {
        const string empty = "[]";
        TryGetPlayerPref<string>(key + "_owner", out var owner);
        if (owner == player) return;
        if (!string.IsNullOrEmpty(owner))
        {
            Settings.Set($"{key}_{owner}", Settings.Get(key) ?? empty);
            Settings.Set(key, Settings.Get($"{key}_{player}") ?? empty);
        }
        SetPlayerPref(key + "_owner", player);
    }

    // Session and purchase data lie here: other users of the machine are kept out.
    private static void CreateFolder(string path)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(path);
        else Directory.CreateDirectory(path, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
    }
}
