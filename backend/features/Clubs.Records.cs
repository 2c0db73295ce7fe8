using System.Text.Json.Serialization;
using Backend.Core;
using Backend.Games;

namespace Backend.Features;

/// <content>What is kept of clubs and of their members, and the clubs that stand there from the first evening.</content>
public sealed partial class Clubs
{
    /// <summary>Of the invented clubs' ids.</summary>
    private const string Mark = "circle-";

    private const int PlacesAtFirst = 10;

    /// <summary>Companions who are in no club, so that they can come to new ones.</summary>
    private const int Free = 20;

    /// <summary>Of six clubs in a row; all together need everybody who is not free.</summary>
    private static readonly int[] Sizes = [9, 4, 7, 3, 8, 5];

    private static readonly string[] Logos = ["owls", "foxes", "dragons", "moons", "clovers", "cats", "roses", "stars"];
    private static readonly string[] BeastLogos = ["bears", "lions", "crowns"];
    private static readonly string[] LastLogo = ["comets"];

    /// <summary>Clients give them to clubs with certain words in their description.</summary>
    private static readonly string[] LogosByWord = ["logo_qnb", "logo_rvp", "logo_hlv"];

    /// <summary>Name, sign and description; the second half speaks German.</summary>
    private static readonly (string Name, string Logo, string Text)[] Circles =
    [
        ("Night Owls", "owls", "We play late and laugh loud. Newcomers get the best chair by the fire."),
        ("Foxglove Lane", "foxes", "Slow mornings, quick reels. Bring your own tea."),
        ("The Last Candle", "moons", "When all other windows are dark, ours is lit."),
        ("Ember & Ash", "dragons", "We keep the cauldron boiling."),
        ("Four Leaves", "clovers", "Luck is a habit. Come and learn ours."),
        ("Whisker Society", "cats", "Nine lives, nine safes, no hurry."),
        ("Thorn and Petal", "roses", "Polite on the outside."),
        ("Comet Watchers", "stars", "Somebody always sees it fall."),
        ("Attic Ghosts", "moons", ""),
        ("Copper Kettles", "foxes", "Every task gets done. Some before supper."),
        ("Merry Dragons", "dragons", "Breathe in, spin, breathe fire."),
        ("Lucky Latecomers", "clovers", "You are just in time."),
        ("Paper Lanterns", "stars", "We share every gift."),
        ("Midnight Post", "owls", "Letters, keys and gossip."),
        ("The Quiet Table", "roses", "Few words, big safes."),
        ("Nachteulen", "owls", "Wir spielen spät und lachen laut. Neue bekommen den Platz am Kamin."),
        ("Fuchsbau", "foxes", "Klein, warm und voller Schätze."),
        ("Mondscheinrunde", "moons", "Bei uns brennt immer noch Licht."),
        ("Drachenfreunde", "dragons", "Wir halten den Kessel am Kochen."),
        ("Kleeblatt 04", "clovers", "Glück ist Übungssache."),
        ("Samtpfoten", "cats", "Neun Leben, neun Tresore, keine Eile."),
        ("Rosengarten", "roses", "Höflich, aber mit Dornen."),
        ("Sternengucker", "stars", "Irgendwer sieht ihn immer fallen."),
        ("Die Spätaufsteher", "moons", "Vor zwölf ist hier niemand."),
        ("Kupferkessel", "foxes", "Jede Aufgabe wird fertig. Manche sogar vor dem Essen."),
        ("Feuer & Flamme", "dragons", ""),
        ("Glückspilze", "clovers", "Du kommst genau richtig."),
        ("Laternenfest", "stars", "Wir teilen jedes Geschenk."),
        ("Mitternachtspost", "owls", "Briefe, Schlüssel und Klatsch."),
        ("Stille Runde", "cats", "Wenig Worte, große Tresore."),
    ];

    /// <summary>What a club gains on its way up.</summary>
    private static readonly Rank[] Ranks =
    [
        new(1, 2, 3, new Unlock("club-jackpot-stage") { JackpotStage = 0 }),
        new(2, 4, 6, new Unlock("club-user-increase") { UserIncrease = 5 }),
        new(3, 7, 10, new Unlock("club-logo-set") { LogoSet = "beasts", LogoSetLogos = BeastLogos }),
        new(4, 11, 15, new Unlock("club-jackpot-stage") { JackpotStage = 1 }),
        new(5, 16, 20, new Unlock("club-user-increase") { UserIncrease = 5 }),
        new(6, 21, null, new Unlock("club-logo-set") { LogoSet = "comet", LogoSetLogos = LastLogo }),
    ];

    /// <summary>Of a club that has just been founded.</summary>
    private static readonly Rank NoRank = new(0, 1, 1, null);

    private enum Status { Confirmed, Requested, Pending, Refused, Dismissed, Banned }

    /// <summary>A player and the clubs.</summary>
    private sealed record Membership
    {
        public Status Status { get; init; } = Status.Pending;

        /// <summary>Where he is, has asked, or was refused.</summary>
        public string? Club { get; init; }
        public DateTimeOffset? BannedUntil { get; init; }

        /// <summary>When he left clubs lately.</summary>
        public List<DateTimeOffset> Farewells { get; init; } = [];

        /// <summary>The newest message that he has seen in the chat.</summary>
        public long LastRead { get; init; }
        public bool HidesPurchases { get; init; }

        /// <summary>What he has paid for and not told the club yet.</summary>
        public List<Purchase> Purchases { get; init; } = [];
    }

    private sealed record Purchase(string Id, string Item, int Cents);

    private sealed record Rank(int Number, int From, int? To, Unlock? Unlocks);

    /// <summary>As clients read it.</summary>
    private sealed record Unlock(string Type)
    {
        public int? UserIncrease { get; init; }
        public string? LogoSet { get; init; }
        public string[]? LogoSetLogos { get; init; }
        public int? JackpotStage { get; init; }
    }

    private sealed class Club
    {
        public required string Id { get; init; }
        public string Name { get; set; } = "";
        public string Description { get; set; } = "";
        public string Logo { get; set; } = "";
        public string Locale { get; set; } = "en_GB";
        public bool IsPrivate { get; set; }
        public int LevelMin { get; set; } = 1;
        public DateTimeOffset Created { get; set; }

        /// <summary>By a player: companions come by and by.</summary>
        public bool IsFounded { get; set; }
        public DateTimeOffset NextGuest { get; set; }

        /// <summary>Up to when time has passed in it.</summary>
        public DateTimeOffset At { get; set; }
        public List<Seat> Seats { get; set; } = [];

        public int Level { get; set; } = 1;

        /// <summary>Towards the next level.</summary>
        public double Points { get; set; }

        /// <summary>When it came to which rank.</summary>
        public Dictionary<int, DateTimeOffset> Achieved { get; set; } = [];
        public Challenge? Challenge { get; set; }
        public Pot? Pot { get; set; }
        public List<Fall> Falls { get; set; } = [];

        /// <summary>When somebody answers what a player has said, and when somebody speaks by himself.</summary>
        public DateTimeOffset? NextReply { get; set; }
        public DateTimeOffset NextTalk { get; set; }
        public DateTimeOffset NextGift { get; set; }

        [JsonIgnore] public IEnumerable<Seat> Members => Seats.Where(seat => !seat.IsAsking);
        [JsonIgnore] public Rank Rank => Ranks.LastOrDefault(rank => rank.From <= Level) ?? NoRank;
        [JsonIgnore] public IEnumerable<Unlock> Unlocked => Ranks.Where(rank => rank.From <= Level).Select(rank => rank.Unlocks!);
        [JsonIgnore] public int Places => PlacesAtFirst + Unlocked.Sum(unlock => unlock.UserIncrease ?? 0);
        [JsonIgnore] public int ProgressOfLevel => (int)Math.Min(99, 100 * Points / PointsForALevel);
        [JsonIgnore] public int ProgressOfRank => Rank.To is { } last ? (100 * (Level - Rank.From) + ProgressOfLevel) / (last - Rank.From + 1) : 100;

        public Seat? Find(string id) => Seats.Find(seat => seat.Id == id);
    }

    /// <summary>Somebody's place in a club; also of him who has only asked for one.</summary>
    private sealed class Seat(string id)
    {
        public string Id => id;
        public bool IsLeader { get; set; }
        public bool IsAsking { get; set; }
        public DateTimeOffset Joined { get; set; }
        public DateTimeOffset LastActive { get; set; }
        public long MaxBet { get; set; }
        public string? Game { get; set; }

        /// <summary>What he did for the present challenge, in hundredths of a task.</summary>
        public double Work { get; set; }

        /// <summary>By how much the present challenge pays him more than a newcomer.</summary>
        public long? Size { get; set; }

        /// <summary>Tasks whose reward he took.</summary>
        public HashSet<int> Collected { get; set; } = [];
        public bool HasBoughtKeys { get; set; }
        public bool HasOpened { get; set; }

        /// <summary>What he has bet for the present jackpot.</summary>
        public long Stake { get; set; }

        /// <summary>His share of jackpots that fell, until he takes it.</summary>
        public Win? Win { get; set; }
    }

    private string[] LogosFor(Club? club) => [.. Logos, .. club?.Unlocked.SelectMany(unlock => unlock.LogoSetLogos ?? []) ?? []];

    private static object Describe(Rank rank, Club? club) => new
    {
        rank = rank.Number,
        levelMin = rank.From,
        levelMax = rank.To,
        achieved = club?.Achieved.TryGetValue(rank.Number, out var time) == true ? time.ToUnixTimeSeconds() : (long?)null,
        unlockFeatures = new[] { rank.Unlocks },
    };

    /// <summary>Always the same club for the same number.</summary>
    private Club? Invent(string id)
    {
        if (!id.StartsWith(Mark, StringComparison.Ordinal) || !int.TryParse(id[Mark.Length..], out var number) || number < 0 || number >= Circles.Length) return null;
        var (name, logo, text) = Circles[number];
        var first = Free + Enumerable.Range(0, number).Sum(before => Sizes[before % Sizes.Length]);
        var members = Everybody.GetRange(first, Sizes[number % Sizes.Length]).OrderByDescending(who => who.Level).ToList();
        var created = _host.Today.AddDays(-3 - number % 7);
        var club = new Club
        {
            Id = id,
            Name = name,
            Logo = logo,
            Description = text,
            Locale = Locales[2 * number / Circles.Length],
            IsPrivate = number % 3 == 1,
            // Most take beginners.
            LevelMin = number % 5 == 4 ? Math.Min(10, members[^1].Level) : 1,
            Level = 2 + (int)(17 * Company.Luck(id + "/level")),
            Points = PointsForALevel * Company.Luck(id + "/points"),
            Created = created,
            Seats = [.. members.Select((who, place) => new Seat(who.Id) { IsLeader = place == 0, Joined = created.AddHours(5 * place) })],
        };
        foreach (var rank in Ranks.Where(rank => rank.From <= club.Level)) club.Achieved[rank.Number] = created.AddHours(7 * rank.From);
        return club;
    }

    private List<Companion> Everybody => field ??= _host.Company.Pick(Name, _host.Company.All.Count);

    private static long BetOf(Companion who) => SlotMachine.NearestBet(who.Level * 150L);

    private string? GameOf(Companion who)
    {
        var games = _host.Feature<Games>().All.Where(game => game.UnlockLevel <= who.Level).ToList();
        return games.Count == 0 ? null : games[(int)(Company.Luck($"{who.Id}/{_host.Now.ToUnixTimeSeconds() / 1800}") * games.Count)].Slug;
    }
}
