using Source.AssetManagement.Assets;

namespace Source.Components.Common;

/// <summary>Shows the picture made for the player's language, else the English one. The pictures' names end in "_de", "_pt-br"…</summary>
public class LocalizedImage : Image
{
    public List<Sprite> sprites = [];

    public List<Sprite> Sprites => sprites;

    protected override void OnCreate() => Localize();

    public void Localize()
    {
        var language = AssetManager.Locale.ToLanguageCode();
        Sprite = sprites.Find(s => s.Name.EndsWith("_" + language, StringComparison.Ordinal)) ?? sprites.Find(s => s.Name.EndsWith("_en", StringComparison.Ordinal));
        SetNativeSize();
    }
}
