/*
 * Holds the shapes into which the backend's JSON for stops and tasks is read, and what the journey
 * derives from them. Statuses arrive as numbers and become enums directly, while types arrive as
 * words and are translated on each read, with unknown words becoming Undefined. The journey
 * replaces its list of stops with every status answer, so a change made to a stop here lasts only
 * until the next one.
 */
using Newtonsoft.Json;

namespace Source.Features.JackpotJourney;

/// <content>What the backend tells of stops and tasks.</content>
public sealed partial class Feature
{
    /// <summary>The backend sends their numbers.</summary>
    public static class Enums
    {
        /// <summary>
        /// The position is the number on the wire: Failed is 0, Running 2, Finished 4. Inserting or
        /// reordering names would shift the meaning of the answers; the same holds for the node and
        /// task statuses.
        /// </summary>
        public enum JourneyStatus { Failed, Locked, Running, Collectable, Finished }

        public enum NodeStatus { Locked, Restricted, Running, Finished }

        /// <summary>
        /// Not read from a number, but from the word in the type field, so the order here is free.
        /// </summary>
        public enum NodeType { Undefined, Game, Video, RewardMilestone, RewardFinal }

        public enum TaskStatus { Running, Achieved, Collected }

        public enum TaskType { Undefined, SpinCount, SpinCountMinBet, BetAmountSum, WinAmountSum, WinAmountSingle, WinSpecial, WinStreak, VideoWatch }
    }

    /// <summary>One stop of the map.</summary>
    public sealed class NodeData
    {
        /// <summary>
        /// Sent as "slug", but used as a number: the farthest game is the one with the highest
        /// index, and collecting a stop names it by this.
        /// </summary>
        [JsonProperty("slug")] public int index;
        /// <summary>
        /// Collecting a running milestone sets this to Finished ahead of the backend's answer, so
        /// that its present does not fly twice.
        /// </summary>
        [JsonProperty("status")] public Enums.NodeStatus status;
        [JsonProperty("type")] public string? type;
        [JsonProperty("starsTotal")] public int starsTotal;

        /// <summary>Earned and not collected yet.</summary>
        [JsonProperty("starsAchieved")] public int starsCollectable;
        [JsonProperty("starsCollected")] public int starsCollected;
        [JsonProperty("game")] public string? gameSlug;
        [JsonProperty("rewards")] public List<SerializedReward>? _rewards;
        [JsonProperty("requirements")] public Requirements? requirements;

        /// <summary>
        /// A stop of an unknown type has no tasks, and is passed over when the next game or the
        /// final stop is sought.
        /// </summary>
        [JsonIgnore]
        public Enums.NodeType Type => type switch
        {
            "task-game" => Enums.NodeType.Game,
            "task-video" => Enums.NodeType.Video,
            "reward-milestone" => Enums.NodeType.RewardMilestone,
            "reward-final" => Enums.NodeType.RewardFinal,
            _ => Enums.NodeType.Undefined,
        };

        [JsonIgnore] public Game? Game => App.Instance.Data.Games.GetGame(gameSlug);
        /// <summary>
        /// Converted anew on each read, and empty rather than null when the stop has no rewards.
        /// </summary>
        [JsonIgnore] public List<RewardHelper.Reward> Rewards => (_rewards ?? []).ConvertAll(reward => reward.ToReward());
        [JsonIgnore] public RewardHelper.Reward? FirstReward => _rewards?.FirstOrDefault()?.ToReward();
        [JsonIgnore] public bool IsCollectable => starsCollectable > 0;
        /// <summary>
        /// Stars count as soon as they are earned: of 3 stars, 1 collectable and 2 collected finish
        /// the tasks. A stop with no stars at all counts as finished too.
        /// </summary>
        [JsonIgnore] public bool TasksFinished => starsCollectable + starsCollected == starsTotal;
        [JsonIgnore] public bool HasTasks => Type is Enums.NodeType.Game or Enums.NodeType.Video;

        public sealed class Requirements
        {
            /// <summary>Stars that must have been collected before the stop opens.</summary>
            public int starsMin;
        }
    }

    public sealed class TaskData
    {
        [JsonProperty("id")] public int id;
        [JsonProperty("status")] public Enums.TaskStatus status;
        [JsonProperty("type")] public string? type;
        [JsonProperty("goal")] public long goal;

        /// <summary>In percent.</summary>
        [JsonProperty("progress")] public int progress;
        [JsonProperty("conditions")] public Condi? conditions;
        [JsonProperty("rewards")] public List<SerializedReward>? rewards;

        /// <summary>Any golden game counts for it.</summary>
        [JsonProperty("isGoldenSlotUsable")] public bool isGoldenSlotUsable;

        /// <summary>In the player's language already.</summary>
        [JsonProperty("i18nTitle")] public string? taskDescription;

        /// <summary>
        /// Matches the exact spelling, case included; a new kind of task needs a line here and a
        /// name in TaskType, or it reads as Undefined.
        /// </summary>
        [JsonIgnore]
        public Enums.TaskType Type => type switch
        {
            "spin-count" => Enums.TaskType.SpinCount,
            "spin-count-min-bet" => Enums.TaskType.SpinCountMinBet,
            "bet-amount-sum" => Enums.TaskType.BetAmountSum,
            "win-amount-sum" => Enums.TaskType.WinAmountSum,
            "win-amount-single" => Enums.TaskType.WinAmountSingle,
            "win-special" => Enums.TaskType.WinSpecial,
            "win-streak" => Enums.TaskType.WinStreak,
            "video-watch" => Enums.TaskType.VideoWatch,
            _ => Enums.TaskType.Undefined,
        };

        public sealed class Condi
        {
            /// <summary>
            /// Read by their own names, as they carry no attribute; what the backend leaves out
            /// stays 0.
            /// </summary>
            public long minWin, minBet;
            public string? winType;
        }
    }
}
