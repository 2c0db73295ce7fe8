namespace Engine;

/// <summary>All scenes, templates and settings by address. Each file is read once.</summary>
public static class SceneFiles
{
    private static readonly Lock Gate = new();
    private static readonly Dictionary<string, Blueprint> Blueprints = [];
    private static readonly Dictionary<string, SettingsAsset> Settings = [];
    private static SheetStore? _sheets;

    /// <summary>Where files come from. Setting it forgets everything read before.</summary>
    public static IContentSource? Source
    {
        get => _sheets?.Source;
        set
        {
            lock (Gate)
            {
                _sheets = value == null ? null : new SheetStore(value);
                Blueprints.Clear();
                Settings.Clear();
            }
        }
    }

    private static SheetStore Sheets => _sheets ?? throw new InvalidOperationException("SceneFiles.Source is not set.");

    /// <summary>The scene or template at an address. Its mistakes are logged; only a file that is missing or no XML throws.</summary>
    /// <param name="sample">The name of a sample whose changes are applied.</param>
    public static Blueprint Get(string address, string? sample = null)
    {
        address = address.ToLowerInvariant();
        var key = sample == null ? address : address + "?" + sample;
        lock (Gate)
        {
            if (Blueprints.TryGetValue(key, out var known)) return known;
            var mistakes = new MistakeList();
            var sheet = Sheets.Get(address, mistakes);
            var blueprint = sheet == null ? null : new SceneReader(Sheets, mistakes).Read(sheet, sample);
            if (blueprint == null)
                throw new ContentException(mistakes.IsEmpty ? $"There is no scene or template '{address}'." : string.Join('\n', mistakes.Sorted));
            foreach (var mistake in mistakes.Sorted) LogConsole.Error(mistake.ToString());
            return Blueprints[key] = blueprint;
        }
    }

    /// <summary>Makes an instance of a template below a parent, or as a root of the active scene.</summary>
    public static SceneObject Instantiate(string address, SceneObject? parent = null) => Get(address).Instantiate(parent);

    /// <summary>The settings at an address, the same record for all who ask.</summary>
    public static T LoadSettings<T>(string address) where T : SettingsAsset => (T)LoadSettings(address.ToLowerInvariant());

    private static SettingsAsset LoadSettings(string address)
    {
        SettingsAsset settings;
        lock (Gate)
        {
            if (Settings.TryGetValue(address, out var known)) return known;
            var mistakes = new MistakeList();
            var sheet = Sheets.Get(address, mistakes) ?? throw new ContentException(
                mistakes.IsEmpty ? $"There are no settings '{address}'." : string.Join('\n', mistakes.Sorted));
            var make = new BlueprintWriter(Sheets, mistakes, null).ReadSettings(sheet) ?? throw new ContentException(string.Join('\n', mistakes.Sorted));
            settings = make();
            foreach (var mistake in mistakes.Sorted) LogConsole.Error(mistake.ToString());
            Settings[address] = settings;
        }
        settings.Enable();
        return settings;
    }

    internal static object? LoadAsset(string address, Type type)
    {
        if (address == "") return null;
        if (type.IsAssignableTo(typeof(SettingsAsset))) return LoadSettings(address);
        var asset = Sheets.Source.LoadAsset(address, type);
        if (asset == null) LogConsole.Warning($"There is no {type.Name} '{address}'.");
        return asset;
    }
}
