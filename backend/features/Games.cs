using Backend.Core;
using Backend.Games;

namespace Backend.Features;

/// <summary>One game of the catalogue, as the content room describes it.</summary>
public sealed record Game(
    string Slug, string Title, string Motif, string[] Companions, string Ground, string Backdrop,
    string Publisher, string[] Categories, int UnlockLevel, string PayTable, Dictionary<string, long> Jackpots, int UnlockGroup = 0)
{
    /// <summary>One of the special games, which a stone of the loyalty programme opens: the one with the number of the group.</summary>
    public bool IsSpecial => UnlockGroup > 0;

    /// <summary>Shown only while the event runs that opens it, and in a row of its own.</summary>
    public bool IsFlash => Categories.Contains("flash");

    /// <summary>A game of the high rollers' lounge.</summary>
    public bool IsUpstairs => Categories.Contains("upper-floor");
}

/// <summary>The catalogue, the rows of the lobby, and the way into a game.</summary>
public sealed class Games : IFeature
{
    private const string Folder = "slot";
    private const int Suggestions = 5;

    /// <summary>The rows that follow the highlights, in the order of the lobby.</summary>
    private static readonly string[] Themes = ["classics", "fruits", "wildlife", "magic", "legends", "stage"];

    private FeatureHost _host = null!;
    private Dictionary<string, Game> _games = [];

    /// <summary>Before a game is opened for a player; who throws a refusal keeps it closed.</summary>
    public event Action<Player, Game>? Opening;

    /// <summary>All that players have at any time.</summary>
    public IReadOnlyList<Game> All { get; private set; } = [];

    public IReadOnlyList<Game> Flash { get; private set; } = [];

    /// <summary>Those of the lounge. Whoever has left it may finish what he plays, but his next catalogue is without them.</summary>
    public IReadOnlyList<Game> Upstairs { get; private set; } = [];

    /// <summary>They open with the player's loyalty, whatever his level.</summary>
    public IReadOnlyList<Game> Special { get; private set; } = [];

    public void Register(FeatureHost host)
    {
        _host = host;
        var folder = Path.Combine(AppContext.BaseDirectory, Folder);
        var catalogue = Json.Read<Game[]>(File.ReadAllText(Path.Combine(folder, "games.json")))!;
        Flash = [.. catalogue.Where(game => game.IsFlash)];
        Upstairs = [.. catalogue.Where(game => game.IsUpstairs)];
        Special = [.. catalogue.Where(game => game.IsSpecial)];
        var originals = catalogue.Except(Flash).Except(Upstairs).Except(Special).ToArray();
        All = [.. Enumerable.Range(0, host.Options.GameCount).Select(i => i < originals.Length ? originals[i] : Copy(originals[i % originals.Length], i / originals.Length + 1))];
        _games = All.Concat(Flash).Concat(Upstairs).Concat(Special).ToDictionary(game => game.Slug);

        host.Serve("/" + Folder, folder);
        host.Answer("games/getAllGames", call => new
        {
            getAllGames = _games.Values.Where(game => !game.IsUpstairs || host.Feature<Highroller>().IsOne(call.Player)).Select(game => Describe(game, call.Player)),
        });
        host.Answer("games/lobbyClusters", call => new { lobbyClusters = Clusters(call.Player) });
        host.Answer("play", Play);
    }

    public Game Find(string? slug) =>
        _games.GetValueOrDefault(slug ?? "") ?? throw new Refusal(Refusal.BadRequest, "There is no such game.");

    private static Game Copy(Game game, int number) =>
        game with { Slug = $"{game.Slug}-{number}", Title = $"{game.Title} {number}" };

    private object Describe(Game game, Player player) => new
    {
        id = game.Slug,
        game.Slug,
        game.Title,
        status = "active",
        type = "slot",
        subType = game.PayTable,
        game.UnlockLevel,
        game.UnlockGroup,
        ratio = "16:9",
        game.Publisher,
        game.Categories,
        canHaveGameModes = false,
        mobileIntegrationType = "html5_16_9",
        mobileMultilingual = false, // their pictures are the same in all languages
        isGoldenSlot = false,
        modes = Array.Empty<string>(),
        settings = new
        {
            slug = game.PayTable,
            minBet = SlotMachine.Bets[0],
            minBetMultiplier = 1,
            maxBetMultiplier = SlotMachine.Bets[^1] / SlotMachine.Bets[0],
        },
        // Clients turn this list round and read super, turbo, mega from it.
        jackpots = _host.Feature<Jackpots>().Of(game, player) switch
        {
            [var mega, var super, var turbo] => [mega, turbo, super],
            var jackpots => jackpots,
        },
    };

    private OrderedDictionary<string, List<string>> Clusters(Player player)
    {
        var waiting = _host.Feature<SpecialSpins>().GamesOf(player);
        var clusters = new OrderedDictionary<string, List<string>>
        {
            ["highlights"] = Row(game => game.Categories.Contains("highlights") || waiting.Contains(game.Slug)),
            ["new"] = Row(game => game.Categories.Contains("new")),
            ["jackpots"] = Row(game => game.Jackpots.Count > 0),
        };
        foreach (var theme in Themes) clusters[theme] = Row(game => game.Categories.Contains(theme));
        clusters["stones"] = [.. Special.Select(game => game.Slug)];
        clusters["all"] = [.. Row(_ => true), .. clusters["stones"]];
        clusters["flash"] = [.. Flash.Select(game => game.Slug)];
        return clusters;

        // Where free spins wait comes first, and what the player cannot open yet stands behind what he can.
        List<string> Row(Func<Game, bool> belongs) =>
            [.. FillColumns(All.Where(belongs).OrderBy(game => game.UnlockLevel > player.Level).ThenByDescending(game => waiting.Contains(game.Slug))).Select(game => game.Slug)];
    }

    /// <summary>
    /// The lobby shows two games one above the other, and a game with several jackpots as high as both. Such a one waits until
    /// the column before it is full.
    /// </summary>
    internal static IEnumerable<Game> FillColumns(IEnumerable<Game> games)
    {
        var waiting = new List<Game>();
        var isHalf = false;
        foreach (var game in games)
        {
            if (game.Jackpots.Count > 1)
            {
                if (isHalf) waiting.Add(game);
                else yield return game;
                continue;
            }
            yield return game;
            isHalf = !isHalf;
            if (isHalf) continue;
            foreach (var tall in waiting) yield return tall;
            waiting.Clear();
        }
        foreach (var tall in waiting) yield return tall;
    }

    private object Play(Call call)
    {
        var game = Find(call.Text("gameId"));
        if (game.UnlockLevel > call.Player.Level) throw new Refusal(Refusal.NotAllowed, $"{game.Title} opens at level {game.UnlockLevel}.");
        Opening?.Invoke(call.Player, game);
        var slot = _host.Feature<Slot>();
        if (call.Number("defaultBet") is > 0 and var chosen) slot.KeepBet(call.Player, SlotMachine.NearestBet(chosen));
        var bet = slot.BetOf(call.Player);
        var token = _host.Tokens.Issue(TokenKind.Play, call.Player.Id, TimeSpan.FromDays(1), Slot.NoteOf(game, bet));
        return new
        {
            gameSession = new
            {
                token,
                gameId = game.Slug,
                minBet = SlotMachine.Bets[0].ToString(),
                url = call.Link($"{Folder}/page.html?game={game.Slug}&ground={game.Ground}&token={token}"),
                jackpots = _host.Feature<Jackpots>().Of(game, call.Player),
                suggestedBetSizes = Suggest(call.Player, game),
            },
        };
    }

    /// <summary>With which the player would begin this game if he chose the smallest bet, or has nothing to choose.</summary>
    public long LowestOfferedBet(Player player, Game game) => Suggest(player, game) is [var first, ..] ? first : _host.Feature<Slot>().BetOf(player);

    /// <summary>
    /// Bets round the one that the player last chose, all of which he can pay; if his purse is made for more, the last one is
    /// what suits it. Calm games without a jackpot have nothing to choose for: they start with one tap, and so does a game in which free spins wait.
    /// </summary>
    private long[] Suggest(Player player, Game game)
    {
        if (game.Jackpots.Count == 0 && game.PayTable == "calm" || _host.Feature<SpecialSpins>().Next(player, game) != null) return [];
        var first = Math.Clamp(SlotMachine.Bets.IndexOf(_host.Feature<Slot>().BetOf(player)) - 1, 0, SlotMachine.Bets.Length - Suggestions);
        var bets = SlotMachine.Bets[first..(first + Suggestions)];
        bets[^1] = Math.Max(bets[^1], SlotMachine.NearestBet(player.Chips / 100));
        return [.. bets.Where(bet => bet <= player.Chips)];
    }
}
