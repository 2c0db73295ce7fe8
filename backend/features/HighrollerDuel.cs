using System.Globalization;
using Backend.Core;
using Backend.Games;

namespace Backend.Features;

/// <summary>
/// Two high rollers play for a minute, each for one of three stakes; whoever builds the higher tower takes nearly both. Duels are
/// open in the first fifty minutes of every hour. None begins that could outlast them, or the player's stay in the lounge.
/// </summary>
public sealed class HighrollerDuel() : Race("highrollerduell", ""), IFeature
{
    private const int OpenMinutes = 50;

    /// <summary>In bets of the size that suits the player's purse.</summary>
    private static readonly int[] Stakes = [25, 10, 5];

    /// <summary>From the bet to the end of the duel, if all goes as it should.</summary>
    private static readonly TimeSpan WithEverything = TimeSpan.FromSeconds(80);

    protected override int Rivals => 1;
    protected override TimeSpan Length => TimeSpan.FromMinutes(1);

    /// <summary>As many as the fastest play in a minute, so that no tower is full before its end.</summary>
    protected override int? Distance => 24;
    protected override bool OnlyWinnersCollect => true;
    protected override (double Worst, double Best) Form => (0.88, 1.14);

    public void Register(FeatureHost host) => Open(host);

    /// <summary>The present window, or the next one, by the clock on the wall: that is what clients go by.</summary>
    private (DateTimeOffset Start, DateTimeOffset End) Window
    {
        get
        {
            var now = Host.Options.Clock.GetLocalNow();
            var start = now.AddTicks(-(now.TimeOfDay.Ticks % TimeSpan.TicksPerHour)).AddHours(now.Minute < OpenMinutes ? 0 : 1);
            return (start, start.AddMinutes(OpenMinutes));
        }
    }

    protected override RunningEvent Announce(Uri socket, Ride ride)
    {
        var (start, end) = Window;
        // A Dane's machine would write a dot between hours and minutes.
        string Write(DateTimeOffset time) => time.ToString("HH:mm", CultureInfo.InvariantCulture);
        return new("highrollerduell", start, end, new { start_interval = Write(start), end_interval = Write(end), socket, socket_dev = socket });
    }

    protected override Ride Invite(Player player, Ride ride)
    {
        var (start, end) = Window;
        var stay = Host.Feature<Highroller>().Until(player);
        ride = ride with { Closes = end < stay ? end : stay };
        bool isOpen = start <= Host.Now && Host.Now + WithEverything <= ride.Closes;
        return ride with { Choice = isOpen ? [.. Stakes.Select(bets => bets * SlotMachine.NearestBet(player.Chips / 100))] : [] };
    }

    protected override Ride? Enter(Player player, Ride ride, string command, Call call)
    {
        var stake = call.Number("data");
        return command == "bet" && ride.Choice.Contains(stake) && Host.Now + WithEverything <= ride.Closes && Host.Goods.TryPay(player, Goods.Chips, stake)
            ? ride with { Phase = RacePhase.Paid, Stake = stake }
            : null;
    }

    protected override long PrizeFor(Ride ride, int place) => place == 1 ? ride.Stake * 19 / 10 : 0;

    protected override long PointsFor(Ride ride) => 50 + ride.Stake / 1_000;

    protected override void Pay(Player player, Ride ride) => Host.Goods.Book(player, [Reward.Chips(PrizeFor(ride, ride.Place)), new Reward(Loyalty.Points, PointsFor(ride))]);

    protected override object?[] Terms(Ride ride) => [Text(ride.Stake), ride.Choice.Select(Text).ToArray()];
}
