/*
 * Describes the goals, categories and user as the server sends them, and the answers that carry
 * them. The response classes wrap this data for the requests of AchievementsDataController, which
 * keeps it and hands it to the views. Apart from three values that Achievement works out from its
 * own fields, the classes hold plain data. Many members may be null, so readers have to allow for
 * parts that were not sent.
 */
using Source.Features.Achievements.Network.Model;

namespace Source.Features.Achievements.Network.Model
{
    /// <summary>A goal that is reached in several stages.</summary>
    public sealed class Achievement
    {
        /// <summary>
        /// Names the goal only together with GameSlug: cards compare both to recognize a collected
        /// goal.
        /// </summary>
        public string AchievementSlug { get; set; } = "";
        public string? Status { get; set; }

        /// <summary>None for goals in all games.</summary>
        public object? GameSlug { get; set; }
        public List<StageConfig>? Stages { get; set; }

        /// <summary>The last one that was reached.</summary>
        public int Stage { get; set; }
        /// <summary>
        /// What Progress is measured against; both are shown side by side on the card.
        /// </summary>
        public long Goal { get; set; }
        public long Progress { get; set; }
        public int? FinishingRate { get; set; }
        /// <summary>
        /// Chooses the colour of the card's ribbon by its remainder.
        /// </summary>
        public int SortDefault { get; set; }

        /// <summary>What waits to be collected.</summary>
        public List<SerializedReward>? OpenRewards { get; set; }
        public List<int>? OpenStages { get; set; }
        public int Created { get; set; }
        /// <summary>
        /// Null while there is no finishing time; sorting by New then treats it as 0.
        /// </summary>
        public int? Finished { get; set; }
        public object? Collected { get; set; }

        /// <summary>
        /// An empty list counts like none, so the card neither shines nor takes taps.
        /// </summary>
        public bool HasOpenRewards => OpenRewards is { Count: > 0 };
        /// <summary>
        /// Looks at the first entry of Stages, whatever its number; a missing or empty list gives
        /// false.
        /// </summary>
        public bool IsFirstStageCollected => Stages is [{ Collected: not null }, ..];
        /// <summary>
        /// The cast comes before the division, which would otherwise drop the fraction: 30 of 40
        /// gives 0.75. Progress of 50 is capped at 1, and a goal of 0 gives 0 instead of dividing
        /// by it.
        /// </summary>
        public float Part => Goal > 0 ? Math.Clamp((float)Progress / Goal, 0, 1) : 0;
    }

    public sealed class Category
    {
        public string CategorySlug { get; set; } = "";
        public int TotalAchievementAmount { get; set; }
        public int TotalAchievementPoints { get; set; }
        public int UserAchievementAmount { get; set; }
        public int UserAchievementPoints { get; set; }
        /// <summary>
        /// Lights the news sign on the row and brings it to the front when sorted by New.
        /// </summary>
        public bool HasUpdates { get; set; }
        public int SortDefault { get; set; }
        public int Created { get; set; }
        /// <summary>
        /// Null or empty for a category that is no single game; its row then shows a menu icon.
        /// </summary>
        public string? GameSlug { get; set; }
        public string? GameName { get; set; }
    }

    public sealed class StageConfig
    {
        public int Stage { get; set; }
        public object? Goal { get; set; }
        public int Points { get; set; }
        public List<SerializedReward>? Rewards { get; set; }
        public int? Finished { get; set; }
        public object? Collected { get; set; }
    }

    public sealed class User
    {
        public string? UserId { get; set; }
        public int AchievementAmount { get; set; }
        public int AchievementPoints { get; set; }
        /// <summary>
        /// In the summary's user, this decides whether the feature shows a notification.
        /// </summary>
        public bool HasUpdates { get; set; }
        /// <summary>
        /// Becomes part of the icon's address and of the translation slug, so each rank needs both.
        /// </summary>
        public int rank { get; set; }
    }
}

namespace Source.Features.Achievements.Network.Response
{
    public sealed class UserSummaryResponse : BaseResponse
    {
        public DataResponse? Data { get; set; }

        public sealed class DataResponse
        {
            public User? User { get; set; }
        }
    }

    public sealed class UserOverviewResponse : BaseResponse
    {
        public DataResponse? Data { get; set; }

        public sealed class DataResponse
        {
            public User? User { get; set; }
            public List<Category>? Categories { get; set; }
            public List<Achievement>? HotTopics { get; set; }
        }
    }

    public sealed class UserCategoryResponse : BaseResponse
    {
        public DataResponse? Data { get; set; }

        public sealed class DataResponse
        {
            public User? User { get; set; }

            /// <summary>The one that was asked for.</summary>
            public Category? Category { get; set; }
            /// <summary>
            /// Goals of the category itself, while Categories below holds the rows listed under it,
            /// such as games.
            /// </summary>
            public List<Achievement>? Achievements { get; set; }
            public List<Category>? Categories { get; set; }
        }
    }

    public sealed class UserRewardsCollectResponse : BaseResponse
    {
        /// <summary>
        /// The goal in its state after collecting, which replaces the old one on its card.
        /// </summary>
        public Achievement? Data { get; set; }
    }
}
