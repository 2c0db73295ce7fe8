/*
 * Holds the player's trophy count and opens the shop. Socket messages reach ParseMessage, which
 * reads the amount into Wallet; the setter marks the feature dirty for those who follow it.
 * OpenMainLayer loads the items first and hands them to the layer as a parameter, so the layer
 * never opens without an answer.
 */
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Features.TrophyShop.Network.Request;

namespace Source.Features.TrophyShop;

/// <summary>A gallery whose pieces are paid in trophies. It knows how many the player has.</summary>
public sealed class Feature() : BaseFeature<Feature>("trophyshop"), IMessageParser
{
    public const string MainLayerAddress = "premiumshop/TrophyShop";

    private int _wallet;

    public int Wallet
    {
        get => _wallet;
        set
        {
            _wallet = value;
            // Runs on each assignment, even if the amount is the same as before.
            SetDirty();
        }
    }

    public override string Room => "premiumshop";

    protected override Task InitializeAsync()
    {
        App.Instance.Socket.AddParser("_user_premiumshop", this);
        AddTeaser();
        Learn(() => new GetUserTrophiesRequest().RequestAsync());
        return Task.CompletedTask;
    }

    /// <summary>
    /// A payload whose wallet has an amount of 250 sets 250; one without a wallet object sets 0 and
    /// does not keep the old count.
    /// </summary>
    public void ParseMessage(JObject data) => Wallet = AmountIn(data);

    public void RequestWallet() => new GetUserTrophiesRequest().Request();

    /// <summary>A wallet that says nothing is empty.</summary>
    internal static int AmountIn(JObject answer) => (answer.SelectToken("payload.wallet") as JObject)?.Read<int>("amount") ?? 0;

    public void OpenMainLayer()
    {
        if (!App.Instance.Scenes.LetIn(this)) return;
        // Taken before the request, because the player may have gone elsewhere by the time the
        // items arrive; the layer is then not shown.
        var isStillHere = Conductor.Here();
        new GetItemsRequest(isAskedByPlayer: true).Request(items =>
        {
            if (isStillHere()) App.Instance.Scenes.ShowOverlayScene(MainLayerAddress, new SceneParameter("items", items));
        });
        RequestWallet();
    }

    public override void HandleReward(ref string key, SerializedReward serializedReward) => RewardHelper.RemapKey(ref key, "secondarycurrency", "premiumshopcurrency");

    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "premiumshop/teaser/Feature Teaser");
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "premiumshop/teaser/Bar Teaser");
}
