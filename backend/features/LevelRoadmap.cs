using System.Text.Json.Nodes;
using Backend.Core;

namespace Backend.Features;

/// <summary>
/// The road of the levels, and the one place that says what opens when: the heartbeat tells clients what still waits, and each
/// level has its island, where the player gets something for coming there.
/// </summary>
public sealed class LevelRoadmap : IFeature
{
    /// <summary>The note of what a player has had.</summary>
    internal const string Opened = "opened features";

    private const int MostNews = 5;

    /// <summary>
    /// One line for each level, with what opens there: features by the client's names, events by those in the heartbeat. An eager
    /// player comes through on his second day; who plays for ten minutes a day needs two weeks, so what is fun at once comes first.
    /// </summary>
    private static readonly Stop[] Stops =
    [
        new(1, "daily-login-bonus", [], "Daily bonus", "Tagesbonus", "Each day in a row pays more than the last.", "Jeder Tag in Folge bringt mehr als der letzte."),
        new(2, "magic-wheel", ["magicbonuswheel", "threeluckysymbols"],
            "Magic wheel", "Magisches Rad", "Turn it again and again for free chips.", "Dreh es immer wieder für Gratis-Chips."),
        new(3, "piggy-bank", ["piggybank", "boosterinventory", "bingo2", "plus-calendar"],
            "Piggy bank", "Sparschwein", "Your bets fill it, and you break it open.", "Deine Einsätze füllen es, und du schlägst es auf."),
        new(4, "personal-jackpots", ["personal-jackpots", "competitions2DERBY", "DEAL-OR-NO-DEAL"],
            "Your own jackpot", "Dein eigener Jackpot", "It grows while you play and belongs to you alone.", "Er wächst, während du spielst, und gehört nur dir."),
        new(5, "trophy-shop", ["trophyshop", "daily-bonus-calendar2", "the-wall"],
            "Trophy Gallery", "Pokalgalerie", "Spend your trophies on what chips can't buy.", "Kauf für Pokale, was es für Chips nicht gibt."),
        new(6, "treasure-hunt", ["ruvezezchest", "board-game", "mega-flash-win"],
            "Magpie's chest", "Truhe der Elster", "Three tasks in your games earn its keys.", "Drei Aufgaben in deinen Spielen bringen ihre Schlüssel."),
        new(7, "symbols", ["symbols", "competitions2SLOT-RACE", "competitions3dino-digger"],
            "Your collection", "Deine Sammlung", "Games bring cards, and full pages bring gifts.", "Spiele bringen Karten, und volle Seiten bringen Geschenke."),
        new(8, "league2", ["league2", "penthouse-party"],
            "League", "Liga", "Rise through eleven divisions, season by season.", "Steig Saison für Saison durch elf Divisionen auf."),
        new(9, "clubs", ["clubs", "community-event", "competitions2SPIN-CUP"],
            "Clubs", "Clubs", "Play together, win together.", "Gemeinsam spielen, gemeinsam gewinnen."),
        new(10, "journey3", ["jackpotjourney", "biggest-winner2", "personal-jackpots-leaderboard"],
            "Jackpot journey", "Jackpot-Reise", "From island to island towards a treasure.", "Von Insel zu Insel bis zum Schatz."),
        // Clients know the end of the road by its name, and show it in a way of its own.
        new(12, Harbour, [], "The golden harbour", "Der goldene Hafen", "You have crossed the whole bay.", "Du hast die ganze Bucht überquert."),
    ];

    private const string Harbour = "fabulous-las-rivaz";

    private FeatureHost _host = null!;

    /// <param name="Slug">The client leads by this name to what the island is about.</param>
    private sealed record Stop(int Level, string Slug, string[] Opens, string Name, string German, string Text, string GermanText)
    {
        public Reward Reward => Slug == Harbour ? Backend.Core.Reward.Chips(250_000) : Backend.Core.Reward.Jokers(2);
    }

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Players.Created += player =>
        {
            while (player.Level < Math.Min(host.Options.FirstLevel, Levels.Last)) player.Earn(player.Advance(Levels.Cost(player.Level)));
            host.Players.Remember(player, Opened, Array.Empty<string>());
        };
        host.Timetable.IsOpenFor = (player, timed) => IsWanted(timed.Name) || IsOpen(player, timed.Slug);
        host.Timetable.LevelOf = timed => Array.Find(Stops, stop => stop.Opens.Contains(timed.Slug))?.Level ?? 0;
        host.WritingHeartbeat += LeaveOutWhatWaits;
        host.Answer("road-to-rivaz/get", call =>
        {
            var collected = Recall(call.Player);
            return new
            {
                data = new
                {
                    milestones = Stops.Select(stop => Describe(call.Player, stop, collected)),
                    countMilestones = Stops.Length,
                    openRewards = Stops.Any(stop => stop.Level <= call.Player.Level && !collected.Contains(stop.Slug)),
                    userLevel = call.Player.Level,
                },
            };
        });
        host.Answer("road-to-rivaz/collect", Collect);
    }

    /// <summary>What a player gets to see when he has come from one level to another: features by their islands, then games. More than a few would be too much at once.</summary>
    public IEnumerable<string> FindNews(int before, int now) => Stops
        .Where(stop => stop.Level > before && stop.Level <= now && stop.Opens.Length > 0).Select(stop => stop.Slug)
        .Concat(_host.Feature<Games>().All.Where(game => game.UnlockLevel > before && game.UnlockLevel <= now).Select(game => game.Slug))
        .Take(MostNews);

    private void LeaveOutWhatWaits(Call call, JsonObject heartbeat)
    {
        var opened = FindOpened(call.Player);
        var levels = new JsonObject();
        foreach (var stop in Stops)
            foreach (var name in stop.Opens.Except(opened))
                levels[name] = new JsonObject { ["unlockLevel"] = stop.Level, ["flagLevel"] = stop.Level };
        heartbeat["featureList"] = levels;
        var events = heartbeat["events"]!.AsArray();
        foreach (var entry in events.Where(entry => levels.ContainsKey((string)entry!["slug"]!) && !IsWanted((string)entry["event_type"]!)).ToList()) events.Remove(entry);
    }

    /// <summary>Who starts the backend with an event wants to see it.</summary>
    private bool IsWanted(string name) =>
        _host.Options.Events.Any(wanted => wanted == BackendOptions.AllEvents || wanted.Equals(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>
    /// What a player has had once stays his, even if the table changes. Those from before anything waited have no note, and keep
    /// everything.
    /// </summary>
    private string[] FindOpened(Player player)
    {
        var known = _host.Players.Recall<string[]>(player, Opened);
        string[] opened = [.. Stops.Where(stop => known == null || !_host.Options.OpensByLevel || stop.Level <= player.Level).SelectMany(stop => stop.Opens).Union(known ?? [])];
        if (_host.Options.OpensByLevel && opened.Length != known?.Length) _host.Players.Remember(player, Opened, opened);
        return opened;
    }

    /// <summary>Whether the player has come as far as this feature or event. Nobody is sold what he could not use yet.</summary>
    /// <param name="name">As it stands in the table. What is not in it is open to everybody.</param>
    public bool IsOpen(Player player, string name) => !Array.Exists(Stops, stop => stop.Opens.Contains(name)) || FindOpened(player).Contains(name);

    private string[] Recall(Player player) => _host.Players.Recall<string[]>(player, nameof(LevelRoadmap)) ?? [];

    /// <summary>Pays once; who asks again only hears that he has it.</summary>
    private object Collect(Call call)
    {
        var player = call.Player;
        var level = call.Number("milestoneLevel");
        var stop = Array.Find(Stops, stop => stop.Level == level) ?? throw new Refusal(Refusal.BadRequest, "Nothing waits at this level.");
        if (player.Level < stop.Level) throw new Refusal(Refusal.NotAllowed, "The player is not there yet.");
        var collected = Recall(player);
        if (!collected.Contains(stop.Slug))
        {
            _host.Players.Remember(player, nameof(LevelRoadmap), collected = [.. collected, stop.Slug]);
            _host.Goods.Book(player, stop.Reward);
        }
        return new { data = new { milestones = new[] { Describe(player, stop, collected) } } };
    }

    private static object Describe(Player player, Stop stop, string[] collected)
    {
        var isGerman = player.IsGerman;
        var item = new
        {
            name = isGerman ? stop.German : stop.Name,
            stop.Slug,
            description = isGerman ? stop.GermanText : stop.Text,
            rewards = new[] { stop.Reward },
            collected = collected.Contains(stop.Slug),
        };
        return new { stop.Level, items = new[] { item } };
    }
}
