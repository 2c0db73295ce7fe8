using Source.AssetManagement.Assets;
using Source.Features.Symbols.Scenes.SubViews;

namespace Source.Features.Symbols;

/// <summary>How books, chapters and cards look. What the client carries comes from its own pictures and texts; newer books bring theirs along.</summary>
internal static class Look
{
    public static string Cover(string theme) => "symbols/covers/" + theme.ToLowerInvariant();

    /// <summary>The motif on a book's cover and on its packs.</summary>
    public static string Logo(string theme) => "symbols/logos/" + theme.ToLowerInvariant();
    public static string Pack(string theme) => "symbols/packs/" + theme.ToLowerInvariant();

    /// <summary>The sign of a game. Some of them are pieces that the whole client uses.</summary>
    public static string Motif(string asset) =>
        AssetManager.DoesAddressableExist("pieces/" + asset) && !AssetManager.DoesAddressableExist("slots/" + asset) ? "pieces/" + asset : "slots/" + asset;

    /// <summary>A chapter is known by its first card.</summary>
    public static string Logo(Chapter chapter) => Motif(chapter.Cards.FirstOrDefault()?.AssetSlug ?? "");

    /// <summary>The picture loads only when it is another one: the album tells its screens often that something has changed.</summary>
    public static void Picture(this SkinableImage? image, string address)
    {
        if (image != null && image.Address != address) image.Address = address;
    }

    public static string Band(Chapter.Theme theme) => "symbols/bookheader_" + theme.ToString().ToLowerInvariant();

    public static string RaceColor(RaceOverview.Division race) => SkinManager.SKIN_COLOR_PATH + "symbols/materials/Race" + race;

    /// <summary>The backend sends the name of a text, or for a newer book the title itself.</summary>
    public static string Title(string title) => App.Instance.Localization.KeyExists(title) ? App.Instance.Localization.GetTranslatedText(title) : title;
}
