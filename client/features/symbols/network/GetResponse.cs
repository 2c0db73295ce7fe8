using System.Runtime.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;

namespace Source.Features.Symbols.Network.Response;

/// <summary>What the player has of the album.</summary>
public sealed class GetResponse : BaseResponse
{
    public Root? Data { get; set; }

    public sealed class Root
    {
        /// <summary>Grows with every change of the album.</summary>
        public long Version { get; set; }

        /// <summary>By the id of the player's book.</summary>
        public Dictionary<int, RaceRanks>? LeaderBoards { get; set; }

        public List<UserBooster>? BoosterPacks { get; set; }
        public CompletionRewards? CompletionRewards { get; set; }
        public List<UserBook>? UserBooks { get; set; }
        public List<UserChapter>? UserChapters { get; set; }
        public List<UserCard>? UserCards { get; set; }
        [JsonProperty("quickwins")] public QuickWinData? Quickwin { get; set; }
    }

    /// <summary>Chips for full books and chapters, by the ids of the player's own.</summary>
    public sealed class CompletionRewards
    {
        public Dictionary<int, long>? UserBooks { get; set; }
        public Dictionary<int, long>? UserChapters { get; set; }

        /// <summary>Who is not named keeps the reward that he has.</summary>
        public void WriteTo(IEnumerable<UserBook>? books, IEnumerable<UserChapter>? chapters)
        {
            foreach (var book in books ?? []) book.completionReward = UserBooks?.GetValueOrDefault(book.id, book.completionReward) ?? book.completionReward;
            foreach (var chapter in chapters ?? []) chapter.completionReward = UserChapters?.GetValueOrDefault(chapter.id, chapter.completionReward) ?? chapter.completionReward;
        }
    }

    public sealed class RaceRanks
    {
        public Bronze? Bronze { get; set; }
        public Silver? Silver { get; set; }
        public Gold? Gold { get; set; }
    }

    public class Division
    {
        /// <summary>The player himself races here.</summary>
        public bool IsCurrentUserCluster { get; set; }

        public RankingUser? User { get; set; }
        public List<RankingUser>? All { get; set; }
    }

    public sealed class Bronze : Division;
    public sealed class Silver : Division;
    public sealed class Gold : Division;

    public sealed class RankingUser
    {
        public int Rank { get; set; }
        public string UserId { get; set; } = "";

        /// <summary>When he filled the book, in Unix milliseconds.</summary>
        public long Collected { get; set; }

        public Avatar.AvatarData? AvatarData { get; set; }
    }

    public sealed class QuickWinData
    {
        /// <summary>Towards the next quick win, in percent.</summary>
        public int Progress { get; set; }

        public List<Duplicate>? Duplicates { get; set; }
        public List<Win>? Wins { get; set; }
    }

    /// <summary>A card that was found again.</summary>
    public sealed class Duplicate
    {
        [JsonProperty("card")] public string Slug { get; set; } = "";
        public long BetSize { get; set; }
        public string Chapter { get; set; } = "";
        public long Created { get; set; }
        public string Source { get; set; } = "";
        public string AssetSlug { get; set; } = "";
    }

    public sealed class Win
    {
        [JsonConverter(typeof(StringEnumConverter))]
        public enum QWStatus
        {
            /// <summary>It lies as a card among the found cards.</summary>
            [EnumMember(Value = "pre-open")] PreOpen,

            /// <summary>A spin that waits.</summary>
            Open,

            /// <summary>A prize that was drawn and waits.</summary>
            Collectable,
            Collected,
        }

        public int Id { get; set; }
        public QWStatus Status { get; set; }
        public int BetSize { get; set; }
        public SerializedReward? Reward { get; set; }
        public string Source { get; set; } = "";
        public long Created { get; set; }
    }
}

/// <summary>The prizes that the quick-win machine can show.</summary>
public sealed class QuickWinInitResponse : BaseResponse
{
    public Root? Data { get; set; }

    [JsonIgnore] public List<RewardHelper.Reward> Rewards => [.. (Data?.RewardOptions ?? []).Select(option => option.ToReward())];

    public sealed class Root
    {
        public List<SerializedReward>? RewardOptions { get; set; }
    }
}
