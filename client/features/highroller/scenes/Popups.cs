using Source.Features.Highroller.Components;
using Source.Features.Highroller.Network;

namespace Source.Features.Highroller.Scenes;

/// <summary>The gift of the house opens.</summary>
public sealed class GiftScene : SceneController
{
    public Gift? gift;

    /// <summary>What was in it is the player's already, and flies to him when he leaves.</summary>
    public ChipsStream? chips;

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.TryGetValueAs<RewardHelper.Reward>("reward", out var reward))
        {
            chips!.HoldBack([reward]);
            StartRoutine(gift!.Open(reward));
        }
        else
        {
            Log.Error("No Reward provided for Highroller GiftScene!");
            CloseScene();
        }
    }
}

/// <summary>Welcomes the player; the game starts anew with his lounge.</summary>
public sealed class HighrollerBecameScene : SceneController
{
    public override void Initialize(SceneParameter parameter) => _ = Jukebox.PlayOneShot("highroller/sounds/became");

    public void ReloadApp()
    {
        HighrollerLobbyScene.IsAwaitedUpstairs = true;
        App.Instance.Reload("Became Highroller");
    }
}

/// <summary>What the lounge is, and how far it is, or how long it is still the player's.</summary>
public sealed class InfoLayerScene : SceneController
{
    public SceneObject? activeView, inactiveView;
    public SkinableText? timeLeft, loyaltyPoints;
    public List<LocalizedText> requiredPoints = [];
    public List<ProgressBar> progressBars = [];

    public override void Initialize(SceneParameter parameter)
    {
        var feature = Feature.Instance;
        activeView!.SetActive(feature.IsPlayerHighroller);
        inactiveView!.SetActive(!feature.IsPlayerHighroller);
        loyaltyPoints!.Value = $"{feature.CurrentPoints.ToChipString()} / {feature.RequiredPoints.ToChipString()}";
        timeLeft!.Value = feature.HighrollerTimeLeft.ToTimeLeftText();
        requiredPoints.ForEach(text => text.SetReplacements("requiredPoints", feature.RequiredPoints.ToChipString(), "", ""));
        progressBars.ForEach(bar => bar.Progress = feature.Percentage);
    }
}

/// <summary>Six kinds of offers, each at its place on the counter.</summary>
public sealed class OfferSelectScene : SceneController
{
    public OfferTile? chips, joker, loyaltyPoints, freeSpins, booster, limited;

    public override void Initialize(SceneParameter parameter)
    {
        // They may still be on their way; what was bought or has run out goes.
        Feature.Instance.KeepInformed(this, Show);
        Feature.Instance.RequestOffers();
        Show(Feature.Instance);
    }

    private void Show(Feature feature)
    {
        var offers = feature.HighrollerOffers;
        void Fill(OfferTile? tile, OfferType type) => tile!.OfferData = Array.FindLast(offers, offer => offer.Type == type);
        Fill(chips, OfferType.Chips);
        Fill(joker, OfferType.Joker);
        Fill(loyaltyPoints, OfferType.LoyaltyPoints);
        Fill(freeSpins, OfferType.FreeSpins);
        Fill(booster, OfferType.BoosterPack);
        Fill(limited, OfferType.LimitedOffer);
        if (Array.Exists(offers, offer => !Enum.IsDefined(offer.Type))) Log.Error("Highroller Offer provided that is not known by the client!");
    }
}
