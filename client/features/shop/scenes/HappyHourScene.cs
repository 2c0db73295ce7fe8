using Source.Network.Endpoints.Heartbeat;

namespace Source.Features.Shop.Scenes;

/// <summary>Announces that something is doubled in the shop, and for how long.</summary>
public sealed class HappyHourScene : SceneController
{
    /// <summary>Nobody gets to the shop and chooses in less.</summary>
    private static readonly TimeSpan WorthTelling = TimeSpan.FromSeconds(45);

    public LocalizedText? description, countdown;
    public SkinableText? multi;

    /// <summary>Where its button leads.</summary>
    public ShopCategory openCategory;

    private HeartbeatResponse.Multiplier? _multiplier;

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.GetValueOrDefault("multiplier") is not HeartbeatResponse.Multiplier multiplier)
        {
            Log.Error("No 'multiplier' parameter provided.", "shop");
            CloseScene();
            return;
        }
        if (multiplier.ExpireDate - UnixTime.Now < WorthTelling)
        {
            CloseScene();
            return;
        }
        _multiplier = multiplier;
        description!.SetReplacements("amount", multiplier.Value.ToDecimalText(), "", "");
        multi!.Value = multiplier.Value.ToFactorText();
        _ = Jukebox.PlayOneShot("shop/sounds/happy_hour");
        this.DelayAction(CountDown, 1, loops: -1, instant: true);
    }

    /// <summary>When it is over there is nothing left to announce.</summary>
    private void CountDown()
    {
        var left = _multiplier!.ExpireDate - UnixTime.Now;
        if (left > TimeSpan.Zero) countdown!.Suffix = " " + left.Formatted(true, true);
        else if (!IsClosing) CloseScene();
    }

    public void OpenShop()
    {
        CloseScene();
        if (!Feature.GoTo(openCategory.ToString())) Feature.OpenShop(openCategory);
    }
}
