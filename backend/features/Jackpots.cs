using Backend.Core;
using Backend.Games;

namespace Backend.Features;

/// <summary>
/// Jackpots that grow by themselves and by every bet, until somebody hits one: then a wheel says how much of it he wins. The
/// more one pays for the bet, the rarer it falls, so that a wheel is an event at every bet.
/// </summary>
public sealed class Jackpots : IFeature
{
    public const string Booster = "jackpot-booster";

    private const double GrowthADay = 0.1;
    private const int MostGrowth = 5;
    private const double ShareOfBet = 0.01;

    /// <summary>This part of the stakes a game's jackpots give back together, at every bet and however far they have grown.</summary>
    internal const double PaidBack = 0.03;

    /// <summary>What brings fewer bets than these is booked with the round: no wheel stops the game for it.</summary>
    private const int BetsForAWheel = 5;

    /// <summary>How finely chances are drawn.</summary>
    private const int Lots = 1_000_000_000;

    /// <summary>The jackpot that only plays while its event runs.</summary>
    private const string Mega = "mega-jackpot";
    private const int MegaLevel = 3;

    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(5);

    private FeatureHost _host = null!;
    private TimedEvent _mega = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Database.Run("""
            create table if not exists jackpots (slug text primary key, amount integer not null, since integer not null) without rowid
            """);
        host.Database.Run("""
            create table if not exists jackpot_wins (
                game text not null, player text not null, amount integer not null, won integer not null
            )
            """);
        host.Database.Run("create index if not exists jackpot_wins_game on jackpot_wins (game, won)");
        host.Boosters.Own(Booster, round =>
            round.Game.Jackpots.Any(jackpot => !JackpotSpins.AreNeededFor(jackpot.Key) && IsPlayedFor(round.Game, round.Player, jackpot.Key, jackpot.Value, round.Bet)));
        host.Answer("jackpot/score", Winners);
        _mega = host.TakeTurns(Mega, _ => new { });
        host.Every(Pause, Announce);
    }

    /// <summary>A game's jackpots, the largest first.</summary>
    public object[] Of(Game game, Player player) =>
    [
        .. from jackpot in game.Jackpots
        let start = jackpot.Value
        let amount = AmountFor(player, game, jackpot.Key, start)
        select new
        {
            slug = Slug(game, jackpot.Key),
            type = jackpot.Key == Clubs.Jackpot ? "club-jackpot" : JackpotSpins.AreNeededFor(jackpot.Key) ? jackpot.Key : "internal",
            style = jackpot.Key == Mega ? Mega : "",
            active = IsActive(jackpot.Key) && (jackpot.Key != Clubs.Jackpot || _host.Feature<Clubs>().AmountFor(player) != null),
            currency = "chips",
            amount,
            amountData = new { type = "progressive", unit = "chips", amount },
            minBetAmount = LeastBet(jackpot.Key, start),
            minUserLevel = LeastLevel(game, jackpot.Key),
            lobbyIncrement = (int)(start * GrowthADay * Pause.TotalDays),
            progress = (float)amount / (start * MostGrowth),
            game = game.Slug,
            joker = jackpot.Key == JackpotSpins.Joker ? _host.Feature<JackpotSpins>().Describe(player, game, jackpot.Key) : null,
            jumbo = jackpot.Key == JackpotSpins.Jumbo ? _host.Feature<JackpotSpins>().Describe(player, game, jackpot.Key) : null,
        },
    ];

    private bool IsActive(string name) => name != Mega || _mega.IsRunning;

    private static int LeastLevel(Game game, string name) => name == Mega ? Math.Max(MegaLevel, game.UnlockLevel) : game.UnlockLevel;

    public object Amounts(IEnumerable<Game> games, Player player) => new
    {
        jackpots = games.SelectMany(game => game.Jackpots, (game, jackpot) => new
        {
            slug = Slug(game, jackpot.Key), amount = AmountFor(player, game, jackpot.Key, jackpot.Value),
        }).ToList(),
    };

    /// <summary>Each club has a jackpot of its own; who is in none sees what a new one holds.</summary>
    private long AmountFor(Player player, Game game, string name, long start) =>
        name == Clubs.Jackpot ? _host.Feature<Clubs>().AmountFor(player) ?? start : Amount(Slug(game, name), start);

    /// <summary>A jackpot that was hit, with the chips that it brought at once; without any a wheel waits.</summary>
    public sealed record Hit(string Name, long Chips);

    /// <summary>One of the jackpots that a round may win.</summary>
    internal sealed record Lot(string Name, long Amount, double Chance);

    /// <summary>Adds a share of the bet to the game's jackpots and draws whether one of them is hit.</summary>
    /// <param name="luck">How many times as often as usual; spins that were bought for a jackpot are as good for everybody.</param>
    /// <param name="isSeen">Whether the player is there, so that his wheel can turn as soon as the reels stand.</param>
    public Hit? Play(Game game, Player player, long bet, double luck, bool isSeen)
    {
        foreach (var name in game.Jackpots.Keys.Where(name => name != Clubs.Jackpot)) // the club sees to its own
        {
            AmountOf(game, name);
            _host.Database.Run("update jackpots set amount = amount + $2 where slug = $1", Slug(game, name), (long)Math.Ceiling(bet * ShareOfBet / game.Jackpots.Count));
        }
        foreach (var lot in TakeBought(game, player).Concat(LotsOf(game, player, bet).Select(lot => lot with { Chance = lot.Chance * luck })))
            if (_host.Options.Draw(Lots) >= Lots * (1 - lot.Chance)) return Win(game, player, lot, bet, isSeen);
        return null;
    }

    private IEnumerable<Lot> TakeBought(Game game, Player player) =>
        from name in game.Jackpots.Keys.Where(JackpotSpins.AreNeededFor)
        let rounds = _host.Feature<JackpotSpins>().Use(player, game, name)
        where rounds > 0
        select new Lot(name, AmountOf(game, name), 1.0 / rounds);

    private Hit Win(Game game, Player player, Lot lot, long bet, bool isSeen)
    {
        var (wheels, slug, isBought) = (_host.Feature<JackpotWheels>(), Slug(game, lot.Name), JackpotSpins.AreNeededFor(lot.Name));
        var won = isBought ? wheels.Draw(lot.Amount) : Draw(lot, bet);
        // What he did not win goes on growing.
        _host.Database.Run("update jackpots set amount = $2, since = $3 where slug = $1",
            slug, Math.Max(game.Jackpots[lot.Name], lot.Amount - won), _host.Now.ToUnixTimeSeconds());
        if (!isBought && !IsWorthAWheel(won, bet)) return new Hit(lot.Name, won);
        wheels.Hang(player, game, slug, isBought ? lot.Name : "normal", lot.Amount, won, bet, isSeen);
        _host.Database.Run("insert into jackpot_wins (game, player, amount, won) values ($1, $2, $3, $4)",
            game.Slug, player.Id, won, _host.Now.ToUnixTimeSeconds());
        return new Hit(lot.Name, 0);
    }

    internal static bool IsWorthAWheel(long chips, long bet) => chips >= BetsForAWheel * bet;

    /// <summary>What a jackpot that was hit pays: the part that its wheel says, and all of it when that would be too little for a wheel.</summary>
    internal long Draw(Lot lot, long bet) => IsWorthAWheel(lot.Amount, bet) ? _host.Feature<JackpotWheels>().Draw(lot.Amount) : lot.Amount;

    /// <summary>What every round of this bet plays for. Beside larger ones nobody needs a jackpot that doesn't even bring his bet back.</summary>
    internal Lot[] LotsOf(Game game, Player player, long bet)
    {
        var amounts = (from jackpot in game.Jackpots
                       where !JackpotSpins.AreNeededFor(jackpot.Key) && IsPlayedFor(game, player, jackpot.Key, jackpot.Value, bet)
                       let amount = AmountOf(game, jackpot.Key)
                       orderby amount descending
                       select new Lot(jackpot.Key, amount, 0)).ToList();
        var lots = amounts.Where((lot, i) => i == 0 || lot.Amount >= bet).ToArray();
        // A wheel pays only a part, so it comes more often.
        return Array.ConvertAll(lots, lot => lot with
        {
            Chance = PaidBack / lots.Length * bet / (IsWorthAWheel(lot.Amount, bet) ? lot.Amount * JackpotWheels.MeanShare : lot.Amount),
        });
    }

    private bool IsPlayedFor(Game game, Player player, string name, long start, long bet) =>
        name != Clubs.Jackpot && IsActive(name) && bet >= LeastBet(name, start) && player.Level >= LeastLevel(game, name);

    private static string Slug(Game game, string name) => $"{game.Slug}-{name}";

    /// <summary>Large jackpots ask for larger bets, but not those whose spins were bought.</summary>
    private static long LeastBet(string name, long start) => name == Clubs.Jackpot ? Clubs.JackpotBet
        : JackpotSpins.AreNeededFor(name) ? SlotMachine.Bets[0]
        : SlotMachine.Bets.First(bet => bet >= start / 2000 || bet == SlotMachine.Bets[^1]);

    private long AmountOf(Game game, string name) => Amount(Slug(game, name), game.Jackpots[name]);

    private long Amount(string slug, long start)
    {
        var now = _host.Now.ToUnixTimeSeconds();
        var (amount, since) = _host.Database.One("select amount, since from jackpots where slug = $1",
            row => (row.GetInt64(0), row.GetInt64(1)), slug);
        if (since == 0)
        {
            (amount, since) = (start, now);
            _host.Database.Run("insert into jackpots (slug, amount, since) values ($1, $2, $3)", slug, amount, since);
        }
        return Math.Max(amount, Math.Min(start * MostGrowth, amount + (long)(start * GrowthADay * (now - since) / 86400)));
    }

    private void Announce()
    {
        if (_host.Push.Listeners is not { Count: > 0 } listeners) return;
        foreach (var player in listeners.Select(_host.Players.Find).OfType<Player>())
            _host.Push.Send(player.Id, "suite", "payload", new { user = new { jackpotData = Amounts(_host.Feature<Games>().All, player) } });
    }

    private object Winners(Call call)
    {
        var game = _host.Feature<Games>().Find(call.Text("gameId"));
        var wins = _host.Database.All("select player, amount, won from jackpot_wins where game = $1 order by won desc limit 20",
            row => (Player: row.GetString(0), Amount: row.GetInt64(1), Won: row.GetInt64(2)), game.Slug);
        return new
        {
            gameSession = new
            {
                scores = from win in wins
                         let player = _host.Players.Find(win.Player)
                         where player is { Status: not PlayerStatus.Deleted }
                         select new { userName = player.Name, userPic = call.Link(player.Avatar), winAmount = win.Amount, date = win.Won },
            },
        };
    }
}
