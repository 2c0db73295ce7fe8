/*
 * Dresses a text in three steps that build on each other: the font, then the colour or gradient,
 * then a material that joins a template's look with the font's letters. SetSkinAsync runs them in
 * this order through SkinLoad, which holds the loaded assets until a later load ends or Release is
 * called. The custom colour and material skip the loader and apply their own step directly.
 * Finished materials are shared by all texts through the static FontLookup.
 */
namespace Source.AssetManagement.Assets.Skinable;

/// <summary>A text whose font, colour and letter material come from the active skin.</summary>
public class SkinableText : Text, ISkinable
{
    private const string Custom = "Custom", Atlas = "_MainTex";

    /// <summary>Texts with the same font and the same template share one material.</summary>
    public static readonly Dictionary<string, Material> FontLookup = [];

    [AssetAddress] public string fontAddress = SkinManager.SKIN_FONT_PATH + "main-regular";
    [AssetAddress] public string colorAddress = "";
    [AssetAddress] public string materialAddress = "";

    /// <summary>Used when the colour's address is "Custom".</summary>
    public SkinColor? customColor;

    /// <summary>Used when the material's address is "Custom".</summary>
    public Material? customMaterial;

    private readonly SkinLoad _load;

    public SkinableText() => _load = new SkinLoad(this);

    public bool IsLoading => _load.IsLoading;
    public bool HasFinishedLoading => _load.HasFinishedLoading;
    public bool HasErrorLoading => _load.HasErrorLoading;
    public string[] SerializedAddresses => [fontAddress, colorAddress, materialAddress];

    /// <summary>
    /// One of the three is enough. The font and material must also differ from the default ones,
    /// since a text can show those without any skin.
    /// </summary>
    public bool IsSkinned => Font != null && Font != FontFace.Default
        || materialAddress != "" && Material != null && Material != FontFace.Default?.Material
        || colorAddress != "" && Gradient != null;

    public string FontAddress
    {
        get => fontAddress;
        set => Reload(ref fontAddress, value);
    }

    public string ColorAddress
    {
        get => colorAddress;
        set => Reload(ref colorAddress, value);
    }

    public string MaterialAddress
    {
        get => materialAddress;
        set => Reload(ref materialAddress, value);
    }

    /// <summary>
    /// Only the colour step runs, outside RunAsync, so IsLoading and HasFinishedLoading do not
    /// change. The value shows only while colorAddress is "Custom".
    /// </summary>
    public SkinColor? CustomColor
    {
        get => customColor;
        set
        {
            customColor = value;
            _ = SetFontColorAsync(true);
        }
    }

    public Material? CustomMaterial
    {
        get => customMaterial;
        set
        {
            customMaterial = value;
            _ = SetFontMaterialAsync(true);
        }
    }

    private void Reload(ref string field, string value)
    {
        field = value;
        _ = SetSkinAsync(true);
    }

    protected override void OnStart()
    {
        if (!IsLoading && !HasFinishedLoading) _ = SetSkinAsync(true);
    }

    protected override void OnDestroy() => Release();

    public void Release() => _load.Release();

    public Task SetSkinAsync(bool sendDownloadEvent) => _load.RunAsync(async () =>
    {
        var font = await _load.GetAsync<FontFace>(fontAddress, sendDownloadEvent);
        if (font == null) _load.HasErrorLoading = true;
        // Set before the material step, which takes the letter texture from this font. With null,
        // that step falls back on the default font.
        Font = font;
        await SetFontColorAsync(sendDownloadEvent);
        await SetFontMaterialAsync(sendDownloadEvent);
    });

    public async Task SetFontColorAsync(bool sendDownloadEvent)
    {
        if (colorAddress == "") return;
        var preset = colorAddress == Custom ? customColor : await _load.GetAsync<SkinColor>(colorAddress, sendDownloadEvent);
        // A missing preset, whether not loaded or a custom one not set, leaves the present colour
        // and gradient alone.
        if (preset == null) return;
        Color = preset.color;
        // Null removes the gradient that an earlier preset may have left.
        Gradient = preset.colorGradient ? preset.GetGradientClone() : null;
    }

    /// <summary>
    /// An empty address, "Default" or a template that did not load all lead to null, and so to the
    /// font's own material. Font is read only after the template has arrived.
    /// </summary>
    public async Task SetFontMaterialAsync(bool sendDownloadEvent) => Material = GetOrCreateFontMaterial(materialAddress switch
    {
        "" or "Default" => null,
        Custom => customMaterial,
        _ => await _load.GetAsync<Material>(materialAddress, sendDownloadEvent),
    });

    /// <summary>The template's look with the letters of the present font.</summary>
    public Material? GetOrCreateFontMaterial(Material? templateMaterial)
    {
        var font = Font ?? FontFace.Default;
        // Null comes back only when there is neither a font nor a default one.
        if (templateMaterial == null || font == null) return font?.Material;
        var key = $"{font.InstanceId}{templateMaterial.InstanceId}";
        if (FontLookup.TryGetValue(key, out var known)) return known;
        // The template serves other fonts too, so a copy receives the texture.
        var material = new Material(templateMaterial);
        // The copy brings the template's texture along; the letters must come from the texture of
        // this font instead.
        material.SetTexture(Atlas, font.Material.GetTexture(Atlas));
        return FontLookup[key] = material;
    }
}
