namespace Source.AssetManagement.Assets;

/// <summary>Settings that name the skin which the client shows, and the one that fills its gaps.</summary>
public class SkinManager : SettingsAsset
{
    public const string SKIN_DIRECTORY = "Assets/Skins/", SKIN_FONT_PATH = "fonts/", SKIN_COLOR_PATH = "colors/",
        FONT_MATERIAL_PATH = "fonts/materials/";

    /// <summary>Marks the assets that are fetched before the lobby opens.</summary>
    public const string BASE_ASSETS_LABEL = "base";

    private static string? _activeSkin, _fallbackSkin;

    public string activeSkin = "", fallbackSkin = "";
    public string[] features = [];

    public static string ActiveSkin => _activeSkin?.ToLowerInvariant() ?? throw NotLoaded;
    public static string FallbackSkin => _fallbackSkin?.ToLowerInvariant() ?? throw NotLoaded;
    public static bool IsSkinFallbackSkin => ActiveSkin == FallbackSkin;
    public static bool HasInitialized => !string.IsNullOrEmpty(_fallbackSkin);
    public static string[] Features { get; private set; } = [];

    protected override void OnEnable() => (_activeSkin, _fallbackSkin, Features) = (activeSkin, fallbackSkin, features);

    private static InvalidOperationException NotLoaded => new("The skin settings must be loaded before anything is skinned.");
}
