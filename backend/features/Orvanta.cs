using Backend.Core;

namespace Backend.Features;

/// <summary>
/// Every player's own jackpot: his bets make it grow, and every few minutes he gets a lucky number for its drawing. A full
/// set has six; eight numbers are drawn, and what was hit pays a part of the jackpot or all of it.
/// </summary>
public sealed class Orvanta : IFeature
{
    public const int FullSet = 6, Draws = 8, Numbers = 50;

    /// <summary>Chips that go into the player's jackpot.</summary>
    public const string Growth = "personal-jackpot";

    private const string Name = "personal-jackpots", Booster = "personal-jackpot-booster";

    /// <summary>Lucky numbers are drawn so many times as often as others; otherwise hardly anybody would ever hit three.</summary>
    public const int Luck = 4;

    private const double ShareOfBet = 0.01;
    private const int MostGrowth = 20;

    /// <summary>Of a win that others hear of.</summary>
    private const int HitsToTell = 4;

    /// <summary>What part of the jackpot 1 to 6 hits pay.</summary>
    private static readonly double[] Steps = [0.002, 0.006, 0.02, 0.06, 0.2, 1];

    private static readonly TimeSpan Pause = TimeSpan.FromMinutes(4), NewsPause = TimeSpan.FromMinutes(6);

    private FeatureHost _host = null!;
    private DateTimeOffset _lastNews;

    private enum Status { Open, Closed, Collectable }

    /// <param name="Next">When the next number is due.</param>
    private sealed record Jackpot(long Amount, int[] Own, int[] Drawn, Status Status, DateTimeOffset Next)
    {
        public int Hits => Own.Intersect(Drawn).Count();
    }

    /// <summary>The per cent by which a player's loyalty lets his jackpot grow faster. Whoever knows that sets this.</summary>
    public Func<Player, int> LoyaltyBonus { get; set; } = static _ => 0;

    public void Register(FeatureHost host)
    {
        _host = host;
        _lastNews = host.Now;
        host.Goods.Own(Growth, (player, reward) => Grow(player, reward.Amount), (reward, size) => reward with { Amount = reward.Amount * size });
        // In the league it counts also while the jackpot itself can't grow.
        host.Boosters.Own(Booster, round => CanGrow(round.Player) || host.Feature<OrvantaLeague>().RunsFor(round.Player));
        host.RoundPlayed += round => Grow(round.Player, GrowthOf(round));
        host.Every(TimeSpan.FromSeconds(5), () =>
        {
            foreach (var id in host.Push.Listeners)
                if (host.Players.Find(id) is { } player) CatchUp(player);
            TellNews();
        });

        host.Answer("vorla/jackpot/get", call => new { data = Describe(call.Player, CatchUp(call.Player)) });
        host.Answer("vorla/jackpot/draw/init", call => new { data = DescribeDrawing(CatchUp(call.Player)) });
        host.Answer("vorla/jackpot/draw/spin", Spin);
        // The player gets what he has won, whichever of the two he asks for.
        host.Answer("vorla/payout/collectChips", Collect);
        host.Answer("vorla/payout/collectSolatium", Collect);
    }

    /// <summary>By how much a round lets the player's jackpot grow.</summary>
    public long GrowthOf(SlotRound round) =>
        (long)Math.Ceiling(round.Bet * ShareOfBet * round.Boost(Booster) * (100 + LoyaltyBonus(round.Player)) / 100);

    private static long StartOf(Player player) => 460_000 + 40_000L * player.Level;

    /// <summary>The player's jackpot with all numbers that have come due; also those that came while he was away.</summary>
    private Jackpot CatchUp(Player player)
    {
        // The first number is there at once, so that he sees what this is about.
        var jackpot = _host.Players.Recall<Jackpot>(player, Name) ?? new Jackpot(StartOf(player), [], [], Status.Open, _host.Now);
        jackpot = jackpot with { Next = _host.Due(jackpot.Next, Pause) };
        if (jackpot.Status != Status.Open || jackpot.Own.Length >= FullSet || jackpot.Next > _host.Now) return jackpot;
        while (jackpot.Own.Length < FullSet && jackpot.Next <= _host.Now)
            jackpot = jackpot with { Own = [.. jackpot.Own, PickNumber(jackpot.Own)], Next = jackpot.Next + Pause };
        Keep(player, jackpot);
        Tell(player, new { @event = "number-collected", numbersCollected = jackpot.Own });
        return jackpot;
    }

    private int PickNumber(int[] without)
    {
        var free = Enumerable.Range(0, Numbers).Except(without).ToArray();
        return free[_host.Options.Draw(free.Length)];
    }

    private void Grow(Player player, long chips)
    {
        var jackpot = CatchUp(player);
        if (!CanGrow(player, jackpot)) return;
        var before = Progress(player, jackpot);
        jackpot = jackpot with { Amount = Math.Min(StartOf(player) * MostGrowth, jackpot.Amount + chips) };
        Keep(player, jackpot);
        Tell(player, new { @event = "jackpot-increased", jackpot.Amount, amountText = jackpot.Amount.ToText() });
        if (Progress(player, jackpot) is var progress && progress != before) Tell(player, new { @event = "progress", progress });
    }

    /// <summary>Not when it is full, nor from its drawing until it is collected.</summary>
    public bool CanGrow(Player player) => CanGrow(player, CatchUp(player));

    private static bool CanGrow(Player player, Jackpot jackpot) => jackpot.Status == Status.Open && jackpot.Amount < StartOf(player) * MostGrowth;

    private static int Progress(Player player, Jackpot jackpot) => (int)Math.Min(100, 100 * jackpot.Amount / (StartOf(player) * MostGrowth));

    private void Keep(Player player, Jackpot jackpot) => _host.Players.Remember(player, Name, jackpot);

    private void Tell(Player player, object news) => _host.Push.Send(player.Id, null, Name, news);

    private object Describe(Player player, Jackpot jackpot) => new
    {
        id = player.Id,
        jackpot.Status,
        progress = Progress(player, jackpot),
        numberProgress = 100 * jackpot.Own.Length / FullSet,
        numbersTotal = FullSet,
        numbersCollected = jackpot.Own,
        loyalty = new { bonus = LoyaltyBonus(player) },
        isMaxAmount = jackpot.Amount >= StartOf(player) * MostGrowth,
        currency = "chips",
        jackpot.Amount,
        amountText = jackpot.Amount.ToText(),
        // A number that is due in a fraction of a second must not be asked for too early.
        nextDailyNumber = jackpot.Own.Length < FullSet ? (int)Math.Ceiling(Math.Max(0, (jackpot.Next - _host.Now).TotalSeconds)) : 0,
    };

    // ---- the drawing

    private object Spin(Call call)
    {
        var jackpot = CatchUp(call.Player);
        if (jackpot.Own.Length == 0) throw new Refusal(Refusal.NotAllowed, "Without a lucky number there is nothing to draw.");
        if (jackpot.Status == Status.Collectable) return new { data = DescribeDrawing(jackpot) };
        int? number = null;
        if (jackpot.Drawn.Length < Draws)
        {
            number = DrawNumber(jackpot);
            jackpot = jackpot with { Status = Status.Closed, Drawn = [.. jackpot.Drawn, number.Value] };
        }
        // The wheel shows each number, so the result comes with the call after the last one.
        else jackpot = jackpot with { Status = Status.Collectable };
        Keep(call.Player, jackpot);
        return new { data = DescribeDrawing(jackpot, number) };
    }

    private int DrawNumber(Jackpot jackpot)
    {
        var balls = Enumerable.Range(0, Numbers).Except(jackpot.Drawn)
            .SelectMany(number => Enumerable.Repeat(number, jackpot.Own.Contains(number) ? Luck : 1)).ToArray();
        return balls[_host.Options.Draw(balls.Length)];
    }

    private static long PrizeFor(Jackpot jackpot, int hits) => hits == FullSet ? jackpot.Amount : (jackpot.Amount * Steps[hits - 1]).ToRound();

    private static long Solatium(Jackpot jackpot) => (jackpot.Amount * Steps[0] / 2).ToRound();

    private static object DescribeDrawing(Jackpot jackpot, int? number = null)
    {
        var left = Draws - jackpot.Drawn.Length;
        // Nobody has to turn the wheel once more for what is decided.
        var status = left == 0 && number == null ? Status.Collectable : jackpot.Status;
        var hits = jackpot.Hits;
        var within = Math.Min(jackpot.Own.Length, hits + left);
        long? won = status == Status.Collectable && hits > 0 ? PrizeFor(jackpot, hits) : null;
        return new
        {
            status,
            drawSpins = left,
            drawNumbers = jackpot.Drawn,
            drawPrizes = Enumerable.Range(1, FullSet).Select(step => new
            {
                current = step == hits,
                possible = step == within,
                amountChips = PrizeFor(jackpot, step),
                amountText = PrizeFor(jackpot, step).ToText(),
            }),
            drawCurrentNumber = number,
            drawCurrentPrizeChips = won,
            drawCurrentPrizeChipsText = won?.ToText(),
            solatium = new { current = hits == 0, possible = true, amountChips = Solatium(jackpot), amountText = Solatium(jackpot).ToText() },
        };
    }

    /// <summary>Pays once: afterwards the next set begins, and who asks again hears how much he has.</summary>
    private object Collect(Call call)
    {
        var (player, jackpot) = (call.Player, CatchUp(call.Player));
        if (jackpot.Drawn.Length == Draws)
        {
            var hits = jackpot.Hits;
            var chips = hits > 0 ? PrizeFor(jackpot, hits) : Solatium(jackpot);
            // What was not won stays in the jackpot for the next time.
            var rest = hits == FullSet ? StartOf(player) : jackpot.Amount;
            Keep(player, new Jackpot(rest, [], [], Status.Open, _host.Now + Pause));
            _host.Goods.Book(player, Reward.Chips(chips));
            if (hits >= HitsToTell)
            {
                Announce(player.Id, player.Name, hits, chips);
                _host.Feature<Clubs>().Report(player, "pjp-drawing-hits", new { hits });
            }
        }
        else if (jackpot.Status != Status.Open) throw new Refusal(Refusal.NotAllowed, "The drawing is not over yet.");
        return new { balance = player.Chips };
    }

    // ---- what others hear

    private void Announce(string id, string name, int hits, long chips) =>
        _host.Push.Broadcast("suite", "notification", new { type = "personal-jackpot", avatarData = new { _id = id, name }, numbersHit = hits, amountChips = chips });

    private void TellNews()
    {
        foreach (var deed in _host.Company.Latest(Name, NewsPause, _host.Now, 1))
        {
            if (deed.At <= _lastNews) continue;
            _lastNews = deed.At;
            var hits = deed.Luck < 0.1 ? FullSet : deed.Luck < 0.4 ? 5 : HitsToTell;
            Announce(deed.Who.Id, deed.Who.Name, hits, ((460_000 + 40_000L * deed.Who.Level) * (1 + 4 * deed.Luck) * Steps[hits - 1]).ToRound());
        }
    }
}
