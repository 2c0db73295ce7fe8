using System.Globalization;
using Backend.Core;

namespace Backend.Features;

/// <summary>Rounds bring suitcases. Who has them all locks one and opens the others, while a banker offers chips for what his own may hold.</summary>
public sealed class RichSpoils : IFeature
{
    private const string Name = "DEAL-OR-NO-DEAL", Api = "deal-or-no-deal";
    private const int RoundsForSuitcase = 3;

    /// <summary>The chips in the suitcases. Clients list them in this order, and shuffle the suitcases.</summary>
    private static readonly long[] Values = [100, 250, 500, 750, 1000, 1500, 2000, 3000, 4000, 5000, 7500, 10_000, 15_000, 20_000, 30_000, 50_000];

    /// <summary>
    /// How many suitcases are opened before each call of the banker, and which part of the closed ones' mean he offers. In the end one is
    /// left beside the player's own.
    /// </summary>
    private static readonly (int Suitcases, double Part)[] Calls = [(5, 0.5), (4, 0.65), (3, 0.8), (2, 0.9)];

    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        var deal = host.TakeTurns(Name, _ => new { });
        deal.RoundPlayed += round => CountRound(round.Player);
        // What does not fit the present state changes nothing: the answer tells how the game stands.
        Answer("userInit", (_, game) => game);
        Answer("setLocked", (_, game) => game is { IsComplete: true, Locked: null } ? game with { Locked = host.Options.Draw(Values.Length) } : game);
        Answer("setPicked", Open);
        Answer("takeOffer", (_, game) => game.HasOffer ? game with { Won = game.Offer } : game);
        Answer("rejectOffer", (_, game) => !game.HasOffer ? game : game.IsLastCall ? game with { Won = game.ValueOf(game.Locked!.Value) } : game with { Call = game.Call + 1 });
        Answer("claim", (call, game) =>
        {
            if (game.Won is not { } won) return game;
            host.Goods.Book(call.Player, Reward.Chips(won), tellAfter: TimeSpan.FromSeconds(1)); // when the wallet is seen again
            return NewGame(call.Player);
        });
        deal.Ended += () =>
        {
            // A deal that was not finished pays what the banker would give now.
            foreach (var (player, game) in host.Players.RecallAll<Game>(Name))
                if (game.IsComplete) host.Goods.Book(player, Reward.Chips(game.Won ?? game.Offer));
            host.Players.Forget(Name);
        };

        void Answer(string what, Func<Call, Game, Game> play) => host.Answer($"{Api}/{what}", call =>
        {
            deal.Require();
            var game = play(call, GameOf(call.Player));
            host.Players.Remember(call.Player, Name, game);
            return new { dond = Describe(game) };
        });
    }

    private Game GameOf(Player player) => _host.Players.Recall<Game>(player, Name) ?? NewGame(player);

    private Game NewGame(Player player) => new() { Size = _host.Goods.Fit(player, 1) };

    private void CountRound(Player player)
    {
        var game = GameOf(player);
        if (game.IsComplete) return;
        _host.Players.Remember(player, Name, game with { Rounds = game.Rounds + 1 });
        // As it stands then: the player may have gone on to the suitcases.
        _host.After(FeatureHost.TimeForReels, () => _host.Push.Send(player.Id, "suite", Api, Describe(GameOf(player))));
    }

    private static Game Open(Call call, Game game) =>
        game is { Locked: not null, Needed: > 0, Won: null }
        && int.TryParse(call.Text("index"), NumberStyles.None, CultureInfo.InvariantCulture, out var index)
        && index < Values.Length && game.StateOf(index) == 0
            ? game with { Opened = [.. game.Opened, index] }
            : game;

    private static object Describe(Game game) => new
    {
        status = game.Won != null ? "finished" : game.HasOffer ? "offer" : game.IsComplete ? "collectable" : "running",
        offer = game.HasOffer ? (object)game.Offer : false,
        finalOffer = game.HasOffer && game.IsLastCall,
        rewards = Values.Select((_, index) => game.ValueOf(index)),
        values = Values.Index().ToDictionary(value => $"{value.Index}", value => game.StateOf(value.Index)),
        progress = (double)game.Rounds / (RoundsForSuitcase * Values.Length),
        amount = game.Rounds / RoundsForSuitcase,
        max = Values.Length,
        round = game.Call + 1,
        needed = game.Needed,
        chips = game.Won ?? 0,
    };

    /// <summary>One player's way through all suitcases.</summary>
    private sealed record Game
    {
        public int Rounds { get; init; }

        /// <summary>By how much its sums are larger than a newcomer's.</summary>
        public long Size { get; init; } = 1;

        /// <summary>The player's own. Clients know what is in each suitcase, so chance chooses it, and they show it where he tapped.</summary>
        public int? Locked { get; init; }
        public int[] Opened { get; init; } = [];

        /// <summary>The next of the banker's, or the present one.</summary>
        public int Call { get; init; }
        public long? Won { get; init; }

        public bool IsComplete => Rounds == RoundsForSuitcase * Values.Length;
        public bool IsLastCall => Call == Calls.Length - 1;
        public bool HasOffer => Won == null && Needed == 0;
        public int Needed => Calls.Take(Call + 1).Sum(call => call.Suitcases) - Opened.Length;
        public long Offer => Size * ((long)(Values.Where((_, index) => !Opened.Contains(index)).Average() * Calls[Call].Part) / 10 * 10);

        public long ValueOf(int index) => Size * Values[index];

        /// <summary>Closed, opened, or the player's own.</summary>
        public int StateOf(int index) => index == Locked ? 2 : Opened.Contains(index) ? 1 : 0;
    }
}
