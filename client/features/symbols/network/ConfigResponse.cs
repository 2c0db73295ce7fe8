/*
 * Carries the answer to the config requests as Newtonsoft.Json fills it: books, chapters, cards
 * and the settings under Config. ConfigRequest hands Data to Feature.SetGlobalData, while
 * SymbolsParser reads BookConfig and Configuration on their own from pushed messages. Nearly all
 * of it is plain data; only CardSlotExtension works something out, namely how long the extra
 * places last, from raw numbers and the server's time.
 */
using Newtonsoft.Json;
using Source.Core.L10n;

namespace Source.Features.Symbols.Network.Response;

/// <summary>What the album consists of, the same for all players.</summary>
public sealed class ConfigResponse : BaseResponse
{
    public Root? Data { get; set; }

    public sealed class Root
    {
        public List<BookConfig>? Books { get; set; }
        public List<Chapter>? Chapters { get; set; }
        public List<Card>? Cards { get; set; }
        public Configuration? Config { get; set; }
    }

    /// <summary>Its times are Unix milliseconds.</summary>
    public sealed class BookConfig
    {
        public string Slug { get; set; } = "";
        public string Title { get; set; } = "";
        public string FlagTitle { get; set; } = "";
        public string Theme { get; set; } = "";
        public long Start { get; set; }
        public long End { get; set; }
        public long CloseAt { get; set; }
        public List<string>? Chapters { get; set; }
        public Book.BookStatus Status { get; set; }
        public string BoosterPackOfferSlug { get; set; } = "";
    }

    public sealed class Configuration
    {
        public Limits? Limits { get; set; }
        public List<BoosterPack>? JokerBoosterPacks { get; set; }
        public Leaderboards? Leaderboards { get; set; }
        public CardSlotExtension? CardExtension { get; set; }
    }

    public sealed class Limits
    {
        public int MaxCollectableAmount { get; set; }
    }

    public sealed class Leaderboards
    {
        public int MaxLength { get; set; }
        public Clusters? Clusters { get; set; }
    }

    /// <summary>The bets of each race; the first is the smallest.</summary>
    public sealed class Clusters
    {
        /// <summary>
        /// An entry may be null, so a reader has to check it before using it as a bet.
        /// </summary>
        public List<int?>? Bronze { get; set; }
        public List<int?>? Silver { get; set; }
        public List<int?>? Gold { get; set; }
    }

    /// <summary>More places for found cards, for a time.</summary>
    public sealed class CardSlotExtension
    {
        /// <summary>
        /// Filled from the JSON although it is private, because JsonProperty opts it in; readers go
        /// through LifeTime.
        /// </summary>
        [JsonProperty("lifetime")] private int Seconds { get; set; }
        /// <summary>
        /// Zero or less counts as no end at all, see HasEnded.
        /// </summary>
        [JsonProperty("end")] private int End { get; set; }

        /// <summary>Bought, and not over yet.</summary>
        public bool Active { get => field && !HasEnded; set; }

        public int Price { get; set; }
        public int Type { get; set; }

        [JsonIgnore] public TimeSpan LifeTime => TimeSpan.FromSeconds(Seconds);
        /// <summary>
        /// Measured against the server's time, not the device's clock, and worked out anew at every
        /// read, so Active can turn false without a new answer.
        /// </summary>
        [JsonIgnore] public TimeSpan TimeLeft => UnixTime.ToDateTime(End) - App.Instance.Data.ServerTime;
        /// <summary>
        /// Whole days only: 129600 seconds are a day and a half and give "1".
        /// </summary>
        [JsonIgnore] public TextReplacement DaysReplacement => new("days", LifeTime.Days.ToString());
        /// <summary>
        /// With exactly no time left it has ended.
        /// </summary>
        [JsonIgnore] public bool HasEnded => End > 0 && TimeLeft <= TimeSpan.Zero;
    }
}
