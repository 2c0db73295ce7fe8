/*
 * Carries the state of the event as the backend sends it: prices by slug, unlocked games, the
 * bundle's price and the end. Each request of the event is answered with it, and Event.SetData
 * takes over what it needs. The periods are more than data, since TimeLeft reads the running event
 * and the server's clock at each call.
 */
using Newtonsoft.Json;

namespace Source.Events.MegaFlashWin.Network;

public enum EventStatus
{
    Running = 0,

    /// <summary>By somebody at the backend.</summary>
    Closed = 1,
    Expired = 2,
}

public sealed class GetResponse : BaseResponse
{
    public Root? Data { get; set; }

    public sealed class Root
    {
        public EventStatus Status { get; set; }

        /// <summary>By the games' slugs.</summary>
        public Dictionary<string, FlashWinSlotBuyOptions>? AvailableSlots { get; set; }
        public List<UnlockedSlot>? UnlockedSlots { get; set; }
        public BundleCosts? BundleCosts { get; set; }
        public bool HasBundle { get; set; }

        /// <summary>Both in unix seconds.</summary>
        public int Started { get; set; }
        public int Expired { get; set; }
    }
}

public sealed class FlashWinSlotBuyOptions
{
    public Day? Day { get; set; }
    public Week? Week { get; set; }
}

/// <summary>What a game costs for some time. No game stays open longer than the event.</summary>
public abstract class Period(int days)
{
    public int Joker { get; set; }

    [JsonIgnore]
    public TimeSpan TimeLeft
    {
        get
        {
            // The shorter span wins: with 30 hours of the event left, a Day gives 24 hours and a
            // Week 30.
            var (left, longest) = (Event.Instance.ExpireDate - App.Instance.Data.ServerTime, TimeSpan.FromDays(days));
            return left < longest ? left : longest;
        }
    }
}

public sealed class Day() : Period(1);

/// <summary>
/// The bundle view also creates one without data, just for its TimeLeft.
/// </summary>
public sealed class Week() : Period(7);

public sealed class BundleCosts
{
    public int Joker { get; set; }
}

/// <summary>A game that the player has opened.</summary>
public sealed class UnlockedSlot
{
    /// <summary>
    /// The attribute lets the serializer fill this private property. It holds milliseconds, unlike
    /// the seconds in Root, so Started and Expired convert it first.
    /// </summary>
    [JsonProperty("started")] private long StartedAt { get; set; }
    [JsonProperty("expired")] private long ExpiredAt { get; set; }

    public string Slug { get; set; } = "";
    public string UnlockPeriod { get; set; } = "";
    [JsonIgnore] public DateTime Started => UnixTime.ToDateTime(UnixTime.FromMilliseconds(StartedAt));
    [JsonIgnore] public DateTime Expired => UnixTime.ToDateTime(UnixTime.FromMilliseconds(ExpiredAt));
}
