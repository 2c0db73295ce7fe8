/*
 * Three popups around golden games: buying one, thanks for one, and information. The first two
 * need a "game" parameter and close themselves without it. BuyDialogScene fills in what the
 * Feature knows at once, while the price comes later from the payment service; Buy hands the
 * purchase to the Feature and closes without awaiting its result.
 */
using Source.Core.Payment;

namespace Source.Features.GoldenSlot;

/// <summary>Says what it costs to make a game golden, and for how long.</summary>
public sealed class BuyDialogScene : SceneController
{
    private const double RetryDelay = 2;

    public RemoteImage? gameIcon;
    public LocalizedText? description;
    public SkinableText? price;

    private Game? _game;

    public override void Initialize(SceneParameter parameter)
    {
        if (!parameter.TryGetValueAs("game", out _game))
        {
            Log.Error("'game' parameter missing in GoldenSlot BuyDialogScene.");
            CloseScene();
            return;
        }
        var feature = Feature.Instance;
        _ = gameIcon?.LoadUrl(_game.RoundThumbnailUrl);
        description?.TranslationSlug = feature.UnlockedDays == 1 ? "goldenslot.make_golden_for_sl" : "goldenslot.make_golden_for_pl";
        description?.AddReplacement("amount", feature.UnlockedDays.ToString());
        // Stands until ShowPrice replaces it; with MobilePrice 0 nothing is asked for and the dots
        // stay.
        price?.Value = "...";
        LoadPrice();
    }

    private void LoadPrice()
    {
        if (Feature.Instance.MobilePrice > 0) App.Instance.Payment.LoadProduct(Feature.Instance.MobilePrice, true, ShowPrice, () =>
        {
            // Tries again after two seconds, for as long as the popup lives.
            if (this.IsAlive()) this.DelayActionWithId("price", LoadPrice, RetryDelay);
        });
    }

    private void ShowPrice(StoreProduct product)
    {
        // The answer may come after the player has closed the popup.
        if (this.IsAlive()) price?.Value = product.Metadata?.LocalizedPriceString ?? "";
    }

    public void Buy()
    {
        // A second tap while the popup is closing must not start a second purchase.
        if (IsClosing || _game == null) return;
        Feature.Instance.BuyGoldenSlotAsync(_game);
        CloseScene();
    }

    public void ShowInfo() => Feature.ShowInfoScene();
}

/// <summary>Shows the game that has just turned to gold, and what that is good for.</summary>
public sealed class ThanksScene : SceneController
{
    public RemoteImage? gameIcon;
    public LocalizedText? description;

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.GetValueAs<Game>("game") is not { } game)
        {
            CloseScene();
            return;
        }
        _ = gameIcon?.LoadUrl(game.RoundThumbnailUrl);
        description?.AddReplacement("game", game.Name);
        _ = Jukebox.PlayOneShot("goldenslot/sounds/bought");
    }
}

/// <summary>What a golden game is good for, and the player's own.</summary>
public sealed class InfoScene : SceneController
{
    public SceneObject? own;

    /// <summary>
    /// Looked up once on opening; gold that ends meanwhile stays on show.
    /// </summary>
    public override void Initialize(SceneParameter parameter) => own?.SetActive(Feature.Instance.HasGoldenSlot);
}
