using System.Collections.Concurrent;

namespace Engine;

/// <summary>All scenes, templates and settings by address. Each file is read once.</summary>
public static class SceneFiles
{
    private static readonly ConcurrentDictionary<string, Blueprint> Blueprints = [];
    private static readonly Dictionary<string, SettingsAsset> Settings = [];
    private static SheetStore? _sheets;

    /// <summary>Leaves the place of a picture that cannot be had empty; without a sprite an image would be a white panel.</summary>
    private static readonly Sprite Nothing = new("", Texture.Create(1, 1));

    /// <summary>Where files come from. Setting it forgets everything read before.</summary>
    public static IContentSource? Source
    {
        get => _sheets?.Source;
        set
        {
            _sheets = value == null ? null : new SheetStore(value);
            Blueprints.Clear();
            Settings.Clear();
        }
    }

    private static SheetStore Sheets => _sheets ?? throw new InvalidOperationException("SceneFiles.Source is not set.");

    /// <summary>
    /// The scene or template at an address. Its mistakes are logged; only a file that is missing or no XML throws. Any thread may ask.
    /// </summary>
    /// <param name="sample">The name of a sample whose changes are applied.</param>
    public static Blueprint Get(string address, string? sample = null)
    {
        address = address.ToLowerInvariant();
        var key = sample == null ? address : address + "?" + sample;
        return Blueprints.TryGetValue(key, out var known) ? known : Blueprints.GetOrAdd(key, Read(address, sample));
    }

    /// <summary>The same, once all that its instances show is in memory.</summary>
    public static Task<Blueprint> GetReadyAsync(string address, string? sample = null) => Task.Run(async () =>
    {
        var blueprint = Get(address, sample);
        await Sheets.Source.PrepareAsync(blueprint.Assets);
        return blueprint;
    });

    /// <summary>Gets a screen ready beside the game, so that it opens at once when its time comes.</summary>
    public static async void Prepare(string address)
    {
        try
        {
            await GetReadyAsync(address);
        }
        catch (ContentException)
        {
            // Whoever opens it is told.
        }
    }

    /// <summary>The sprites, fonts and other assets that a scene or template shows, with those of the templates that it holds.</summary>
    public static IReadOnlyCollection<(string Address, Type Type)> GetAssets(string address) => Get(address).Assets;

    /// <summary>What a sample gives to its screen's controller.</summary>
    public static IEnumerable<SampleParameter> ReadParameters(string address, string sample) =>
        Sheets.Get(address.ToLowerInvariant(), new MistakeList()) is { } sheet ? SceneReader.Parameters(sheet, Sheets, sample) : [];

    private static Blueprint Read(string address, string? sample)
    {
        var mistakes = new MistakeList();
        var sheet = Sheets.Get(address, mistakes);
        var blueprint = sheet == null ? null : new SceneReader(Sheets, mistakes).Read(sheet, sample);
        var hint = blueprint == null ? Nearest.Hint(address, Sheets.Source.Addresses) : "";
        Tell(mistakes, blueprint, $"There is no scene or template '{address}'.{hint}");
        return blueprint!;
    }

    /// <summary>Logs the mistakes of something that can be used all the same, or throws them.</summary>
    private static void Tell(MistakeList mistakes, object? made, string missing)
    {
        if (made == null) throw new ContentException(mistakes.IsEmpty ? missing : string.Join('\n', mistakes.Sorted));
        foreach (var mistake in mistakes.Sorted) LogConsole.Error(mistake.ToString());
    }

    /// <summary>Makes an instance of a template below a parent, or as a root of the active scene.</summary>
    public static SceneObject Instantiate(string address, SceneObject? parent = null) => Get(address).Instantiate(parent);

    /// <summary>The settings at an address, the same record for all who ask.</summary>
    public static T LoadSettings<T>(string address) where T : SettingsAsset => (T)LoadSettings(address.ToLowerInvariant());

    private static SettingsAsset LoadSettings(string address)
    {
        if (Settings.TryGetValue(address, out var known)) return known;
        var mistakes = new MistakeList();
        var sheet = Sheets.Get(address, mistakes);
        var values = sheet == null ? null : new BlueprintWriter(Sheets, mistakes, null).ReadSettings(sheet);
        Tell(mistakes, values, $"There are no settings '{address}'.");
        var settings = Settings[address] = (SettingsAsset)values!.For(default)!;
        settings.Name = address;
        settings.Enable();
        return settings;
    }

    internal static Task PrepareAsync(IEnumerable<(string Address, Type Type)> assets) => Sheets.Source.PrepareAsync(assets);

    /// <summary>An asset that may be missing.</summary>
    internal static T? FindAsset<T>(string address) where T : class => Sheets.Source.LoadAsset(address, typeof(T)) as T;

    internal static object? LoadAsset(string address, Type type)
    {
        if (address == "") return null;
        if (type.IsAssignableTo(typeof(SettingsAsset))) return LoadSettings(address);
        var asset = Sheets.Source.LoadAsset(address, type);
        if (asset != null) return asset;
        LogConsole.Warning($"There is no {type.Name} '{address}'.");
        return type == typeof(Sprite) ? Nothing : null;
    }
}
