/*
 * Checks how RoundTasks counts slot rounds towards a goal and which smallest bet it sets. Insider
 * is a feature that does nothing but keep its FeatureHost, through which the tests reach the
 * games, goods and players of the running backend. They work on the player inside Server.Change
 * and hand rounds straight to Count, without spinning over the network.
 */
using Backend.Core;
using Backend.Features;

namespace Tests.Backend;

public class RoundTasksTests
{
    internal sealed class Insider : IFeature
    {
        /// <summary>
        /// Set while the backend starts, so it may be read only after Start has returned.
        /// </summary>
        public FeatureHost Host { get; private set; } = null!;

        public void Register(FeatureHost host) => Host = host;
    }

    /// <param name="rounds">Each as bet/win.</param>
    [Theory]
    [InlineData(RoundGoal.Spins, "100/0 100/0 100/50", 3)]
    [InlineData(RoundGoal.SpinsAtBet, "100/0 1000/0 2500/0", 2)]
    [InlineData(RoundGoal.Staked, "100/0 1000/900", 1100)]
    [InlineData(RoundGoal.Won, "100/50 1000/900", 950)]
    [InlineData(RoundGoal.WonAtOnce, "100/50 1000/900 100/60", 900)]
    [InlineData(RoundGoal.Triple, "100/299", 0)]
    [InlineData(RoundGoal.Triple, "100/300 100/0", 1)]
    [InlineData(RoundGoal.WinsInARow, "100/50 100/0 100/50", 1)]
    [InlineData(RoundGoal.WinsInARow, "100/50 100/50 100/0", 2)]
    public async Task EachGoalCountsWhatItAsksForInItsOwnGameOrAGoldenOne(RoundGoal goal, string rounds, long done)
    {
        var insider = new Insider();
        await using var backend = await TestBackend.Start(options => options with { Features = [insider] });
        var guest = await backend.SignIn();
        backend.Server.Change(guest.PlayerId, player =>
        {
            var (tasks, games) = (new RoundTasks(insider.Host), insider.Host.Feature<Games>());
            Assert.Equal(done, PlayIn("koi-garden"));
            // The task belongs to koi-garden, so rounds elsewhere count nothing until the golden
            // slot for clover-lane is booked. This check must therefore come before the booking.
            Assert.Equal(0, PlayIn("clover-lane"));
            insider.Host.Goods.Book(player, new Reward("goldenslot") { SubType = "clover-lane" });
            Assert.Equal(done, PlayIn("clover-lane"));

            // Splits "100/0 1000/900" into the pairs 100, 0 and 1000, 900. Count returns the task
            // as it stands after a round, and that goes into the next; each call starts from a new
            // task. For Staked this gives 1100, for WonAtOnce the best single win, and for
            // WinsInARow the longest run, which a later loss does not shorten.
            long PlayIn(string game) => rounds.Split(' ', '/').Select(long.Parse).Chunk(2)
                .Aggregate(tasks.Make(player, games.Find("koi-garden"), goal),
                    (task, round) => tasks.Count(task, new SlotRound(player, games.Find(game), round[0]) { Win = round[1] }))
                .Done;
        });
    }

    [Fact]
    public async Task TheSmallestBetThatIsOfferedBeforeTheGameIsEnough()
    {
        var insider = new Insider();
        await using var backend = await TestBackend.Start(options => options with { Features = [insider] });
        var guest = await backend.SignIn();
        backend.Server.Change(guest.PlayerId, player =>
        {
            player.Earn(10_000_000);
            insider.Host.Players.Remember(player, "usual-bet", new { Bet = 100_000, Mean = 100_000 });
        });
        var session = (await backend.Post("play", new { guest.SessionId, gameId = "carnival-noir", defaultBet = 100_000 }))["gameSession"]!;
        // The expected value is read from the answer to play, so the task must agree with the
        // first bet that the player is really offered.
        backend.Server.Change(guest.PlayerId, player => Assert.Equal((long)session["suggestedBetSizes"]![0]!,
            new RoundTasks(insider.Host).Make(player, insider.Host.Feature<Games>().Find("carnival-noir"), RoundGoal.SpinsAtBet).MinBet));
    }
}
