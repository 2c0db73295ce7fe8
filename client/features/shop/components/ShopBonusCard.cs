/*
 * Offers the daily bonus and counts down to the next one. Refresh decides between the two states
 * from the user data, and runs at the start, when that data changes, when the countdown ends and
 * after a collection that brought nothing.
 */
using Source.Components.TopBar;
using Source.Core.Data;
using Source.Network.Endpoints.Bonuses;

namespace Source.Features.Shop.Components;

/// <summary>Chips as a present, once a day.</summary>
public sealed class ShopBonusCard : Component
{
    private const string Ticker = "ticker";

    public LocalizedText? buttonText;
    public DefaultButton? collectButton;
    public SkinableText? chipsAmount;

    private static UserData User => App.Instance.Data.User;

    protected override void OnCreate()
    {
        collectButton!.Clicked += Collect;
        User.KeepInformed(this, Refresh);
    }

    protected override void OnStart() => Refresh(User);

    private void Refresh(UserData user)
    {
        // User data can change while the card is hidden, and no ticker should start then.
        if (!IsActiveAndEnabled) return;
        chipsAmount!.Value = user.DailyShopBonus.Amount.ToChipString(withChipIcon: true);
        // Cleared before the choice below, so that repeated calls never leave two tickers running
        // and a due bonus leaves none.
        this.ClearDelayedActionWithId(Ticker);
        bool isDue = user.DailyShopBonus.NextBookIn <= TimeSpan.Zero;
        collectButton!.Disabled = !isDue;
        if (isDue) buttonText!.TranslationSlug = "shop.collect_upper";
        else this.DelayActionWithId(Ticker, Tick, 1, loops: -1, instant: true);
    }

    private void Tick()
    {
        // At zero, Refresh stops this ticker and enables the button.
        var left = User.DailyShopBonus.NextBookIn;
        if (left <= TimeSpan.Zero) Refresh(User);
        else buttonText!.Text = left.Formatted(true, true);
    }

    /// <summary>Chips fly only when there are some, and after a failure the player can try again.</summary>
    private async void Collect()
    {
        collectButton!.Interactable = false;
        var answer = await new BonusesTriggerDailyShopBonusRequest().ForceRequestAsync();
        // The card may have been destroyed during the request.
        if (!this.IsAlive()) return;
        if (answer?.Bonus is { Booked: > 0 } bonus)
        {
            CollectAnimationHandler.PlayCollectAnimation(Box);
            App.Instance.Purse.Fill(Money.Chips, 0.8, 1.8);
            _ = Jukebox.PlayOneShot("shop/sounds/daily_bonus");
            return;
        }
        collectButton.Interactable = true;
        // Only a missing answer is reported as an error; an answer without chips just makes the
        // button usable again.
        if (answer == null) App.Instance.ShowError(App.Instance.Localization.GetTranslatedText("shop.gift_failed"), null, "");
        Refresh(User);
    }
}
