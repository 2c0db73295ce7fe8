using Source.Events.Competition2Shared;

namespace Source.Events.Derby;

/// <summary>Four horses run beside the player's game, for a stake or for free.</summary>
public sealed class Event() : CompetitionEvent<Event>("derby", "DERBY", LogTag)
{
    public const string LogTag = "event_derby", HelpScene = "derby/Scenes/HelpScene";

    /// <summary>The signed-in player, as long as he rides.</summary>
    public Player? UserPlayer => Service?.Players.Values.FirstOrDefault(player => player.IsUser);

    public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, "derby/game/GameViewTeaser");
    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "derby/teaser/EventFeature Teaser");
    public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, "derby/teaser/Tab Teaser");
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "derby/teaser/EventBar Teaser");
    public override List<Teaser> GetBigTeaser() => CreateTeaserList(TeaserType.Big, "derby/teaser/Big Teaser");
}
