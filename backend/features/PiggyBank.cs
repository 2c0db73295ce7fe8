using Backend.Core;

namespace Backend.Features;

/// <summary>
/// A pig that grows with every round, in four stages. Whoever pays for a stage may crack the pig and gets its chips; six cracked
/// ones, and the next is free.
/// </summary>
public sealed class PiggyBank : IFeature
{
    private const string Name = "piggy-bank", Booster = "piggy-bank-booster";
    private const int RoundsForAStage = 40, Stages = 4, FullCard = 6, HighestLevel = 21;

    /// <summary>Per cent of the first stage that every new pig brings along.</summary>
    private const int Gift = 10;

    /// <summary>Cents, and the chips of a pig of the first level.</summary>
    private static readonly (int Price, long Chips)[] Worth = [(199, 350_000), (399, 800_000), (799, 2_000_000), (1499, 5_000_000)];

    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Sales.Sell(Name, Deliver);
        host.Boosters.Own(Booster, round => !Recall(round.Player).IsFull);
        host.RoundPlayed += Feed;
        host.Answer("piggy-bank/get", call => new { data = Describe(call.Player) });
        host.Answer("piggy-bank/buy", Buy);
        host.Answer("piggy-bank/crack", Crack);
    }

    private void Feed(SlotRound round)
    {
        var pig = Recall(round.Player);
        if (pig.IsFull) return;
        var fed = pig.Rounds + round.Boost(Booster);
        if (fed < RoundsForAStage) pig = pig with { Rounds = fed };
        else pig = pig.Stage == Stages ? pig with { Rounds = RoundsForAStage } : pig with { Stage = pig.Stage + 1, Rounds = fed - RoundsForAStage };
        Remember(round.Player, pig);
        _host.Push.Send(round.Player.Id, null, Name, new { data = new { progress = pig.Progress, stage = pig.Stage } });
    }

    private object Buy(Call call)
    {
        var pig = Recall(call.Player);
        int stage = (int)call.Number("stage");
        if (pig.Bought != null) throw new Refusal(Refusal.NotAllowed, "This pig is paid already.");
        if (stage < 1 || stage > pig.Ready) throw new Refusal(Refusal.NotAllowed, "The pig is not that far yet.");
        if (!pig.IsFree)
            return new { data = new { shoppingCartId = _host.Sales.FillCart(call.Player, Name, Worth[stage - 1].Price,
                new Bought(stage, ChipsIn(call.Player, pig, stage), IsFree: false)) } };
        Remember(call.Player, pig.Sold(new Bought(stage, ChipsIn(call.Player, pig, stage), IsFree: true)) with { IsFree = false, Stamps = 0 });
        return new { data = new { shoppingCartId = "" } };
    }

    private IEnumerable<Reward> Deliver(Sale sale)
    {
        var pig = Recall(sale.Player);
        var bought = sale.Note<Bought>()!;
        // A cart from before may be paid while this pig waits for the hammer: then there is nothing more to crack.
        if (pig.Bought != null) return [Reward.Chips(bought.Chips)];
        Remember(sale.Player, pig.Sold(bought));
        return [];
    }

    private object Crack(Call call)
    {
        var pig = Recall(call.Player);
        if (pig.Bought is not { } bought) throw new Refusal(Refusal.NotAllowed, "This pig is not paid.");
        int stamps = bought.IsFree ? pig.Stamps : Math.Min(FullCard, pig.Stamps + 1);
        Remember(call.Player, pig with { Bought = null, Level = Math.Min(HighestLevel, pig.Level + 1), Stamps = stamps, IsFree = stamps == FullCard });
        _host.Goods.Book(call.Player, Reward.Chips(bought.Chips));
        return new { data = new { pig = new { user = new { stamps } }, stampChanged = !bought.IsFree } };
    }

    private object Describe(Player player)
    {
        var pig = Recall(player);
        var stages = Enumerable.Range(1, Stages).ToArray();
        // Clients take the highest stage that is ready for the one that was bought.
        var (stage, progress) = pig.Bought switch
        {
            null => (pig.Stage, pig.Progress),
            { Stage: Stages } => (Stages, 100),
            var bought => (bought.Stage + 1, 0),
        };
        return new
        {
            status = pig.Bought != null ? "collectable" : "running",
            free = pig.IsFree,
            stage,
            progress,
            user = new { pig.Level, pig.Stamps },
            config = new
            {
                initialProgress = Gift,
                theme = Theme,
                stageCosts = stages.ToDictionary(stage => stage.ToString(),
                    stage => new { price = $"{Worth[stage - 1].Price / 100m:0.00} €", priceCents = Worth[stage - 1].Price }),
                stageRewards = stages.ToDictionary(stage => stage.ToString(), stage => pig.Bought?.Stage == stage ? pig.Bought.Chips : ChipsIn(player, pig, stage)),
            },
        };
    }

    private string Theme => (_host.Now.Month, _host.Now.Day) switch
    {
        ( >= 6 and <= 8, _) => "summer",
        (10, >= 17) or (11, <= 2) => "halloween",
        _ => "default",
    };

    /// <summary>Every cracked pig leaves a larger one behind. Clients show whole millions.</summary>
    private long ChipsIn(Player player, Pig pig, int stage)
    {
        long chips = _host.Goods.Fit(player, Worth[stage - 1].Chips * (19 + pig.Level) / 20);
        return chips - chips % (chips < 1_000_000 ? 10_000 : 1_000_000);
    }

    private Pig Recall(Player player) => _host.Players.Recall<Pig>(player, Name) ?? new Pig();

    private void Remember(Player player, Pig pig) => _host.Players.Remember(player, Name, pig);

    private sealed record Bought(int Stage, long Chips, bool IsFree);

    private sealed record Pig
    {
        public int Stage { get; init; } = 1;
        public int Level { get; init; } = 1;
        public int Stamps { get; init; }
        public bool IsFree { get; init; }

        /// <summary>Of this stage; boosters count for more than one.</summary>
        public double Rounds { get; init; }

        /// <summary>The pig before, when it is paid and waits for the hammer.</summary>
        public Bought? Bought { get; init; }

        /// <summary>From now on rounds feed the next pig.</summary>
        public Pig Sold(Bought bought) => this with { Bought = bought, Stage = 1, Rounds = 0 };

        public bool IsFull => Stage == Stages && Rounds >= RoundsForAStage;
        public int Ready => IsFull ? Stages : Stage - 1;
        public double Progress => Stage == 1 ? Gift + Rounds * (100 - Gift) / RoundsForAStage : Rounds * 100 / RoundsForAStage;
    }
}
