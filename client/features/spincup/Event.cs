/*
 * Joins the cup to the shared competition code and decides where its scenes and teasers are loaded
 * from. The theme read on activation picks the address, and the help scene and every teaser list
 * build their paths on it.
 */
using Source.Core.Network.Socket;
using Source.Events.Competition2Shared;

namespace Source.Events.SpinCup;

/// <summary>Three minutes to collect points beside the player's game. The best get trophies; when the cup is on fire they get more.</summary>
public sealed class Event() : CompetitionEvent<Event>("spincup", "SPIN-CUP", LogTag)
{
    public const string LogTag = "event_spincup";

    private const string OnFire = "spincupextreme";

    private string _baseEventAddress = "spincup";

    public string? Theme { get; private set; }

    protected override void Activate(bool addTeaserable)
    {
        Theme = OutputData.ReadText("theme");
        // Only the theme "spincupextreme" has an address of its own; any other, or none, falls
        // back to "spincup". This comes before the base activation, so the address is right for
        // whatever is asked for from there on.
        _baseEventAddress = Theme == OnFire ? OnFire : "spincup";
        base.Activate(addTeaserable);
    }

    public void ShowInfoLayer() => App.Instance.Scenes.ShowOverlayScene(_baseEventAddress + "/Scenes/Help");

    public override void HandleReward(ref string key, SerializedReward serializedReward)
    {
        // The key goes by reference, so the caller continues with the mapped one. Both reward keys
        // lead to the same booster key.
        RewardHelper.RemapKey(ref key, "spincupbooster", "spincup-booster");
        RewardHelper.RemapKey(ref key, "spincupspinbooster", "spincup-booster");
    }

    public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, _baseEventAddress + "/teaser/SpinCup Game Teaser");
    public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, _baseEventAddress + "/teaser/SpinCup Tab");
    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, _baseEventAddress + "/teaser/EventFeature Teaser");
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, _baseEventAddress + "/teaser/EventBar Teaser");
    public override List<Teaser> GetBigTeaser() => CreateTeaserList(TeaserType.Big, _baseEventAddress + "/teaser/bigteaser/Big Teaser");
}
