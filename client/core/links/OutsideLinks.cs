namespace Source.Core;

/// <summary>The ways out of the game: web pages in the player's browser, and the application's own page in its store.</summary>
public static class OutsideLinks
{
    private const string AppleStore = "https://apps.apple.com/app/id", WindowsStore = "ms-windows-store://";

    /// <summary>The Windows store's name for the application. Builds for that store set it.</summary>
    public static string WindowsProductId { get; set; } = "";

    internal static Func<string, bool> Open { get; set; } = Window.OpenOutside;

    /// <summary>Opens a web page. The address may come from a server, so nothing but the web can be reached with it.</summary>
    public static bool OpenPage(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is "http" or "https" && Open(uri.AbsoluteUri);

    /// <summary>Leads to the newest version: to the store, or to the website where no store has one.</summary>
    public static void OpenStorePage() => Open(StorePageOf(App.Instance.Config.TargetStore) ?? App.Instance.Config.WebsiteUrl);

    internal static string? StorePageOf(Config.VendorStore store)
    {
        var config = App.Instance.Config;
        return store switch
        {
            Config.VendorStore.Apple when config.AppleAppId != "" => AppleStore + config.AppleAppId,
            Config.VendorStore.Amazon => "amzn://apps/android?p=" + config.AppBundleId,
            Config.VendorStore.Google => "market://details?id=" + config.AppBundleId,
            Config.VendorStore.Windows when WindowsProductId != "" => $"{WindowsStore}pdp/?ProductId={WindowsProductId}",
            _ => null,
        };
    }

    /// <summary>Whether the application's store lets players rate it.</summary>
    public static bool HasRatingPage => RatingPage != null;

    public static void OpenRatingPage()
    {
        if (RatingPage is { } page) Open(page);
    }

    private static string? RatingPage => App.Instance.Config.TargetStore switch
    {
        Config.VendorStore.Google => StorePageOf(Config.VendorStore.Google),
        Config.VendorStore.Windows when WindowsProductId != "" => $"{WindowsStore}review/?ProductId={WindowsProductId}",
        _ => null,
    };
}
