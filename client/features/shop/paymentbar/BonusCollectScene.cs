using Source.Network.Endpoints.Purchase;

namespace Source.Features.Shop.PaymentBar;

/// <summary>Gifts that the player has reached by spending. They are his when he closes the popup, however he does that.</summary>
public sealed class BonusCollectScene : SceneController
{
    public const string Address = "shop/Scenes/PaymentBarBonus/PaymentBarBonus";

    public RewardPrefab? itemPrefab;
    public SceneObject? rewardsContainer;

    /// <summary>Where they fly from.</summary>
    public Transform? present;

    /// <summary>Whose gifts are on their way; an application that began anew doesn't wait for them.</summary>
    private static App? _collecting;

    private List<RewardHelper.Reward> _rewards = [];

    /// <summary>Gifts are on their way into the wallet: a catalogue that still lists them opens no second popup.</summary>
    public static bool IsCollecting => _collecting != null && _collecting == App.Instance;

    public override void Initialize(SceneParameter parameter)
    {
        if (!parameter.TryGetValue("rewards", out var rewards) || rewards is not List<RewardHelper.Reward> list) return;
        _rewards = list;
        foreach (var reward in _rewards) itemPrefab!.Copy(rewardsContainer).Reward = reward;
        _ = Jukebox.PlayOneShot("shop/sounds/purchased");
    }

    protected override void OnRequestCloseScene()
    {
        bool isFirst = !IsClosing;
        base.OnRequestCloseScene();
        if (isFirst) _ = CollectAsync();
    }

    /// <summary>One call for each gift, one after the other; the backend gives the oldest one each time.</summary>
    private async Task CollectAsync()
    {
        if (_rewards.Count == 0 || IsCollecting) return;
        var app = _collecting = App.Instance;
        bool hasAll = true;
        try
        {
            foreach (var reward in _rewards)
            {
                bool hasCome = await new PaymentBarCollectRewardRequest().RequestAsync() != null;
                if (App.Instance != app) return;
                hasAll &= hasCome;
                if (hasCome) app.Purse.Fly(present, [reward]);
                await new Network.ShopInitDataRequest().RequestAsync();
            }
            // What is still waiting comes with the next catalogue.
            if (!hasAll && App.Instance == app) app.ShowError(app.Localization.GetTranslatedText("shop.gift_failed"), null, "");
        }
        finally
        {
            if (_collecting == app) _collecting = null;
        }
    }
}
