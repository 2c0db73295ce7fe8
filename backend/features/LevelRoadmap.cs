using Backend.Core;

namespace Backend.Features;

/// <summary>The road of the levels: which feature waits at which level, and what the player gets for coming there.</summary>
public sealed class LevelRoadmap : IFeature
{
    /// <summary>One line for each feature. It stands on the road once the backend answers its path.</summary>
    private static readonly Stop[] Stops =
    [
        new(2, "league2", "league2/division/get/path", "League", "Liga", "Rise through eleven divisions, season by season.", "Steig Saison für Saison durch elf Divisionen auf."),
        new(3, "daily-login-bonus", "daily-login-bonus/userLogin", "Daily bonus", "Täglicher Bonus", "Each day in a row pays more than the last.", "Jeder Tag in Folge bringt mehr als der letzte."),
        new(5, "personal-jackpots", "vorla/jackpot/get", "Your own jackpot", "Dein eigener Jackpot", "It grows while you play and belongs to you alone.", "Er wächst, während du spielst, und gehört nur dir."),
        new(8, "magic-wheel", "video/magicWheel", "Magic wheel", "Magisches Rad", "Turn it again and again for free chips.", "Dreh es immer wieder für Gratis-Chips."),
        new(10, "treasure-hunt", "treasurehunt/tasks", "The magpie's chest", "Die Truhe der Elster", "Three tasks in your games earn its keys.", "Drei Aufgaben in deinen Spielen bringen ihre Schlüssel."),
        new(12, "piggy-bank", "piggy-bank/get", "Piggy bank", "Sparschwein", "Your bets fill it, and you break it open.", "Deine Einsätze füllen es, und du schlägst es auf."),
        new(16, "trophy-shop", "premiumshop/items", "Trophy shop", "Trophäen-Shop", "Spend your trophies on what no chips can buy.", "Kauf für Trophäen, was es für Chips nicht gibt."),
        new(20, "clubs", "clubs/user/get", "Clubs", "Clubs", "Play together, win together.", "Gemeinsam spielen, gemeinsam gewinnen."),
        new(30, "journey3", "journey3/map-selector/get", "Jackpot journey", "Jackpot-Reise", "From island to island towards a treasure.", "Von Insel zu Insel bis zum Schatz."),
    ];

    /// <summary>The end of the road. Clients know it by its name, and show it in its own way.</summary>
    private static readonly Stop Harbour = new(50, "fabulous-las-rivaz", "", "The golden harbour", "Der goldene Hafen", "You have crossed the whole bay.", "Du hast die ganze Bucht überquert.");

    private FeatureHost _host = null!;

    /// <param name="Slug">The client leads to the feature by this name.</param>
    private sealed record Stop(int Level, string Slug, string Path, string Name, string German, string Text, string GermanText)
    {
        public Reward Reward => this == Harbour ? Backend.Core.Reward.Chips(1_000_000) : Backend.Core.Reward.Jokers(2);
    }

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Answer("road-to-rivaz/get", call =>
        {
            var stops = Find();
            var collected = Recall(call.Player);
            return new
            {
                data = new
                {
                    milestones = stops.Select(stop => Describe(call.Player, stop, collected)),
                    countMilestones = stops.Count,
                    openRewards = stops.Exists(stop => stop.Level <= call.Player.Level && !collected.Contains(stop.Slug)),
                    userLevel = call.Player.Level,
                },
            };
        });
        host.Answer("road-to-rivaz/collect", Collect);
    }

    private List<Stop> Find() => [.. Stops.Where(stop => _host.Endpoints.ContainsKey(stop.Path)), Harbour];

    private string[] Recall(Player player) => _host.Players.Recall<string[]>(player, nameof(LevelRoadmap)) ?? [];

    /// <summary>Pays once; who asks again only hears that he has it.</summary>
    private object Collect(Call call)
    {
        var player = call.Player;
        var level = call.Number("milestoneLevel");
        var stop = Find().Find(stop => stop.Level == level) ?? throw new Refusal(Refusal.BadRequest, "Nothing waits at this level.");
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
        var isGerman = player.Locale.StartsWith("de", StringComparison.Ordinal);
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
