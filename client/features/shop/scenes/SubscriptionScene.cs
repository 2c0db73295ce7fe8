/*
 * Shows the state of one subscription, chosen by the "type" parameter. Show sets the pictures and
 * turns the backend's status word into one of three states, which decide the text and whether
 * billing date and offer appear. Turn switches between the main page and the further information.
 */
using Source.Network.Endpoints.Heartbeat;

namespace Source.Features.Shop.Scenes;

/// <summary>How the player's daily chips or jokers stand.</summary>
public sealed class SubscriptionScene : SceneController
{
    public const string ChipsBgAddress = "shop/subscription/layers/bg-chips-small", JokersBgAddress = "shop/subscription/layers/bg-joker-small",
        ChipsHeadlineAddress = "shop/subscription/layers/cancel/headline-chips_en", JokersHeadlineAddress = "shop/subscription/layers/cancel/headline-joker_en";

    public enum SubscriptionStatus { Active, Cancelled, Inactive }

    public SceneObject? main, moreInfo;

    /// <summary>What it is and where to get it, for players who have none.</summary>
    public SceneObject? offer, toShop;
    public SkinableImage? background, headline;
    public LocalizedText? statusTxt, price, billing;

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.GetValueOrDefault("type") is not string { Length: > 0 } type)
        {
            CloseScene();
            return;
        }
        var subscriptions = App.Instance.Data.User.Subscriptions;
        if (type == "chips") Show(ChipsBgAddress, ChipsHeadlineAddress, subscriptions.ChipsSubscription);
        else if (type == "jokers") Show(JokersBgAddress, JokersHeadlineAddress, subscriptions.JokersSubscription);
        // Puts both pages into a known state, whatever the scene was saved with.
        BackToMain();
    }

    private void Show(string picture, string title, HeartbeatResponse.SubscriptionData? subscription)
    {
        (background!.Address, headline!.Address) = (picture, title);
        // A missing subscription has no status and counts as Inactive, as does any word other than
        // these two.
        var status = subscription?.Status switch
        {
            "active" => SubscriptionStatus.Active,
            "stopped" => SubscriptionStatus.Cancelled,
            _ => SubscriptionStatus.Inactive,
        };
        statusTxt!.TranslationSlug = status switch
        {
            SubscriptionStatus.Active => "subscription.state_active",
            SubscriptionStatus.Cancelled => "subscription.state_stopped",
            _ => "subscription.state_inactive",
        };
        // Inactive data still shows its price but no booking date; without data both are hidden.
        price!.SceneObject.SetActive(subscription != null);
        billing!.SceneObject.SetActive(subscription != null && status != SubscriptionStatus.Inactive);
        offer?.SetActive(status == SubscriptionStatus.Inactive);
        toShop?.SetActive(status == SubscriptionStatus.Inactive);
        // Must come after the offer and the way to the shop are switched, since players without a
        // subscription are among those who need them.
        if (subscription == null) return;
        price.SetReplacements("amount", $"{App.Instance.Localization.PriceText(subscription.UserPrice)} {subscription.UserCurrency}", "", "");
        billing.SetReplacements("date", subscription.NextBookDate.DateFormatted(), "", "");
    }

    public void OpenShop()
    {
        CloseScene();
        Feature.OpenShop(ShopCategory.Subscription);
    }

    public void OnTapMoreInfo() => Turn(showsMore: true);

    public void BackToMain() => Turn(showsMore: false);

    /// <summary>
    /// One flag drives both pages, so exactly one of them is shown.
    /// </summary>
    private void Turn(bool showsMore)
    {
        main!.SetActive(!showsMore);
        moreInfo!.SetActive(showsMore);
    }
}
