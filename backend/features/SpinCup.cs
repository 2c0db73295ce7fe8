/*
 * Sets up a three-minute race against seven rivals on the shared Race base, which takes its rules
 * from the overrides here; Register must run before Theme is read, as it creates the timed event
 * that Theme asks.
 */
using Backend.Core;

namespace Backend.Features;

/// <summary>Three minutes to collect points, for trophies. Now and then the cup is on fire, and brings twice as many.</summary>
public sealed class SpinCup() : Race("spincup", "SPIN-CUP"), IFeature
{
    private const string OnFire = "spincupextreme";

    /// <summary>In trophies, by places.</summary>
    private static readonly int[] Prizes = [10, 6, 4, 2, 1, 1, 0, 0];

    private TimedEvent _fire = null!;

    protected override int Rivals => Prizes.Length - 1;
    protected override TimeSpan Length => TimeSpan.FromMinutes(3);
    protected override TimeSpan Notice => TimeSpan.FromSeconds(10);
    protected override int? Distance => null;
    protected override int Points => 25;
    protected override bool IsEnteredByPlaying => true;
    protected override string Theme => _fire.IsRunning ? OnFire : "spincup";

    public void Register(FeatureHost host)
    {
        _fire = host.Timetable.Add(OnFire, days: 0);
        Open(host);
        host.Boosters.Own("spincup-booster", round => IsRiding(round.Player));
    }

    /// <summary>
    /// Places count from 1. The theme kept in the ride decides, not the event's present state:
    /// second place pays 6 trophies, or 12 for a ride on fire.
    /// </summary>
    protected override long PrizeFor(Ride ride, int place) => Prizes[place - 1] * (ride.Theme == OnFire ? 2 : 1);

    protected override void Pay(Player player, Ride ride) => Host.Goods.Book(player, Reward.Trophies((int)PrizeFor(ride, ride.Place)));
}
