using System.Globalization;
using Source.AssetManagement.Assets;
using Source.Core.Data;
using Source.Core.L10n;
using Source.Network.Endpoints.User;

namespace Source.Core.Localization;

/// <summary>Turns the names of texts into texts of the player's language, also without a connection.</summary>
public sealed class LocalizationManager : Component
{
    public const string FallbackLocaleLong = "en_GB";

    private const string Tag = "l10n";
    private const string MappingCache = "previously_loaded_textmappingini", PoCache = "previously_loaded_po_";

    /// <summary>A text mapping that comes with the program, for a first start without a connection.</summary>
    public string textMappingFallback = ReadShippedTexts();

    private Dictionary<string, string>? _textMapping, _text;
    private string? _currentLocaleLong;

    /// <summary>New translations are in place; tells their long locale.</summary>
    public event Action<string>? OnLocaleChanged;

    protected override void OnCreate() => App.Instance.Data.User.Updated += OnUpdateUser;

    // ---- the language

    /// <summary>What the player or else the device prefers, if the backend supports it.</summary>
    public string LocaleLong
    {
        get
        {
            if (App.Instance == null) return FallbackLocaleLong;
            var chosen = App.Instance.Data.User.LocaleLong;
            if (chosen.Length == 0) chosen = Device.LocaleLong;
            return IsLanguageSupported(chosen) ? chosen : FallbackLocaleLong;
        }
    }

    public string Locale => ConvertToIso2(LocaleLong);
    public CultureInfo CultureInfo => LocaleLongToCulturalInfo(LocaleLong);

    public static bool IsLanguageSupported(string localeLong) => App.Instance.Data.RemoteConfig.SupportedLanguages.Contains(localeLong);

    /// <summary>An amount of money as the backend writes it, "4.99", for the player's eyes.</summary>
    public string PriceText(string? price) => price?.Replace(".", CultureInfo.NumberFormat.NumberDecimalSeparator) ?? "";

    /// <summary>A club may name a language that is none: it counts as English, and all others of the list show, too.</summary>
    public static CultureInfo LocaleLongToCulturalInfo(string localeLong)
    {
        try
        {
            return CultureInfo.GetCultureInfo(localeLong.Replace('_', '-'));
        }
        catch (CultureNotFoundException)
        {
            return CultureInfo.GetCultureInfo(FallbackLocaleLong.Replace('_', '-'));
        }
    }

    public static string CulturalInfoToLocaleLong(CultureInfo culturalInfo) => culturalInfo.Name.Replace('-', '_');

    /// <summary>"de_DE" to "de". Only the lower-case "pt_br" keeps its country.</summary>
    public static string ConvertToIso2(string? locale4) =>
        string.IsNullOrEmpty(locale4) ? FallbackLocaleLong[..2] : locale4 == "pt_br" ? "pt-br" : locale4[..Math.Min(2, locale4.Length)];

    public static string ConvertToIso4(string? locale2) => locale2 switch
    {
        null or "" or "en" => FallbackLocaleLong,
        "pt-br" => "pt_BR",
        _ => $"{locale2}_{locale2.ToUpperInvariant()}",
    };

    /// <summary>Asks the backend for another language. The texts follow when the player record has it.</summary>
    public static void ChangeLanguage(CultureInfo language) => ChangeLanguage(CulturalInfoToLocaleLong(language));

    public static void ChangeLanguage(string localeLong) => new UserSetLocaleRequest(localeLong).Request();

    /// <summary>As <see cref="ChangeLanguage(string)"/>, but fails when the backend refuses.</summary>
    public static async Task ChangeLanguageAsync(string localeLong)
    {
        var request = new UserSetLocaleRequest(localeLong);
        await request.RequestAsync();
        if (request.Error is { } error) throw new InvalidOperationException(error.ToString());
    }

    // ---- loading

    public Task LoadAsync() => _currentLocaleLong == LocaleLong ? Task.CompletedTask : LoadAsync(LocaleLong);

    /// <summary>For texts that must be shown before the player is known.</summary>
    public Task LoadDeviceLocaleAsync() => LoadAsync(Device.LocaleLong);

    private async Task LoadAsync(string localeLong)
    {
        _currentLocaleLong = localeLong;
        await LoadTextMappingAsync();
        await LoadPoAsync();
    }

    public async Task LoadTextMappingAsync()
    {
        Log.Print("Loading Textmapping.ini file from server", Tag);
        if (await DownloadAsync("textmapping.ini", $"Textmapping file ({_currentLocaleLong}) could not be loaded") is { Length: > 0 } text)
        {
            Log.Print("Read server textmapping.ini file", Tag);
            _textMapping = IniReader.Read(text);
            Keep(text, MappingCache);
        }
        else if (LocalStorage.LoadText(MappingCache) is { Length: > 0 } cached)
        {
            Log.Breadcrumb("Loading textmapping.ini file from cache");
            _textMapping = IniReader.Read(cached);
        }
        else InitializeFallbackTextMapping();
    }

    public void InitializeFallbackTextMapping()
    {
        if (_textMapping != null) return;
        Log.Warning("Read fallback textmapping.ini file", Tag);
        _textMapping = IniReader.Read(textMappingFallback);
    }

    /// <summary>The languages of the authors' files, in their order.</summary>
    private static readonly string[] ShippedLocales = [FallbackLocaleLong, "de_DE"];

    private static string ReadShippedTexts() => string.Concat(ShippedLines().Select(line => line.Split('|')[0] + "\n"));

    /// <summary>For a first start without a connection; none for languages that come from the server only.</summary>
    private static Dictionary<string, string>? ReadShippedTranslations(string localeLong)
    {
        int language = Array.IndexOf(ShippedLocales, localeLong);
        if (language < 1) return null;
        var texts = new Dictionary<string, string>();
        foreach (var wordings in ShippedLines().Select(line => line[(line.IndexOf('=') + 1)..].Split('|')).Where(wordings => wordings.Length > language))
            texts.TryAdd(wordings[0].Trim(), wordings[language].Trim());
        return texts;
    }

    private static IEnumerable<string> ShippedLines()
    {
        var assembly = typeof(LocalizationManager).Assembly;
        foreach (var name in assembly.GetManifestResourceNames().Where(name => name.StartsWith("texts/", StringComparison.Ordinal)))
        {
            using var file = new StreamReader(assembly.GetManifestResourceStream(name)!);
            while (file.ReadLine() is { } line) yield return line;
        }
    }

    /// <summary>For starts without a server.</summary>
    private static void Keep(string text, string fileName) =>
        SafeFile.TryKeep("texts", () => LocalStorage.SaveAsText(text, fileName, overwrite: true), Tag);

    public async Task LoadPoAsync()
    {
        var locale = _currentLocaleLong!;
        Log.Print($"Load PO file from server '{locale}/default.po'", Tag);
        var text = await DownloadAsync(locale + "/default.po", $"PO file ({locale}) could not be loaded");
        if (text != null) Keep(text, PoCache + locale);
        // The player may have chosen another language in the meantime.
        if (locale != _currentLocaleLong) return;
        if (text == null)
        {
            text = LocalStorage.LoadText(PoCache + locale);
            if (string.IsNullOrEmpty(text))
            {
                _text ??= ReadShippedTranslations(locale);
                return;
            }
            Log.Breadcrumb($"Loading PO file '{locale}' from cache");
        }
        _text = LoadLanguage(text);
        OnLocaleChanged.InvokeEach(locale);
    }

    private static async Task<string?> DownloadAsync(string file, string failure)
    {
        var answer = await Http.Shared.GetAsync(new Uri(App.Instance.Config.S3Url + "localization/" + file));
        // A hotspot that wants the player to sign in first answers everything with its page.
        if (answer.IsSuccess && answer.Text.TrimStart() is not ['<' or '{', ..]) return answer.Text;
        if (!answer.IsTimeOut) Log.Error(failure, Tag);
        return null;
    }

    /// <summary>Reads the pairs of a PO file whose source and translated text stand on one line each.</summary>
    public static Dictionary<string, string> LoadLanguage(string poFileContent)
    {
        var texts = new Dictionary<string, string>();
        string? source = null, translated = null;
        foreach (var line in poFileContent.Split('\n').Append("").Select(line => line.TrimEnd('\r')))
        {
            if (TextAfter("msgid \"", line) is { } id) source = id;
            else if (TextAfter("msgstr \"", line) is { } text) translated = text;
            else if (source != null && translated != null)
            {
                texts.TryAdd(source, translated);
                source = translated = null;
            }
        }
        Log.Print("Parsed PO file", Tag);
        return texts;
    }

    private static string? TextAfter(string keyword, string line) =>
        line.StartsWith(keyword, StringComparison.Ordinal) && line.Length > keyword.Length
        ? line[keyword.Length..^1].Replace("\\\"", "\"")
        : null;

    public async void OnUpdateUser(UserData userData)
    {
        if (App.Instance == null)
        {
            userData.Updated -= OnUpdateUser;
            return;
        }
        if (_currentLocaleLong == LocaleLong) return;
        _currentLocaleLong = LocaleLong;
        AssetManager.Locale = CultureInfo;
        await LoadPoAsync();
    }

    // ---- texts

    public bool KeyExists(string slug) => _textMapping?.ContainsKey(slug) == true;

    public Translation GetTranslation(string slug, TextReplacement? repl = null) => new(this, slug, repl);

    /// <summary>The text of that name with its placeholders filled; unknown names come back between "###".</summary>
    public string GetTranslatedText(string? slug, TextReplacement? repl = null)
    {
        if (string.IsNullOrEmpty(slug)) return "";
        InitializeFallbackTextMapping();
        if (!_textMapping!.TryGetValue(slug, out var text))
        {
            Log.Error($"Textmapping not found: '{slug}'", Tag);
            return $"###{slug}###";
        }
        if (_text?.ContainsKey(text) == false) Log.Warning($"Text could not be translated '{slug}={text}'. Using fallback", Tag);
        if (_text?.GetValueOrDefault(text) is { Length: > 0 } translated) text = translated;
        foreach (var (key, value) in repl?.ReplacementKeys ?? [])
            // Longer braces first, or single ones would be left around the value.
            foreach (var braces in (string[])["{\u200C{#}\u200C}", "{{ # }}", "{{#}}", "{ # }", "{#}"])
                text = text.Replace(braces.Replace("#", key), value ?? "", StringComparison.OrdinalIgnoreCase);
        return text;
    }
}
