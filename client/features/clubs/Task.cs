/*
 * Takes one task of a club challenge from the backend's JSON and turns it into what a screen can
 * show. Json.NET fills the public fields and the private ones marked with JsonProperty; the
 * ignored properties work their results out from those on every read. Description is the main one:
 * it joins the goal, the conditions and the task's type into one translated sentence.
 */
using System.Runtime.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Source.Core.L10n;

namespace Source.Features.Clubs;

/// <summary>One task of a challenge.</summary>
[JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
public sealed class Task
{
    /// <summary>
    /// A number in the JSON is matched by position, so 2 means Collectable. A new status belongs at
    /// the end, or the later ones shift.
    /// </summary>
    public enum TaskStatus
    {
        Locked,
        Running,
        Collectable,
        Collected,
        Expired,

        /// <summary>It was finished without the player.</summary>
        Unauthorized,
    }

    /// <summary>
    /// The JSON carries the EnumMember strings. Description builds its text key from the same
    /// value, so a new type needs a translated text too.
    /// </summary>
    [JsonConverter(typeof(StringEnumConverter))]
    public enum TaskTypes
    {
        [EnumMember(Value = "spin-count")] SpinCount,
        [EnumMember(Value = "spin-min-bet-count")] SpinMinBetCount,
        [EnumMember(Value = "bet-sum")] BetSum,
        [EnumMember(Value = "win-sum")] WinSum,
        [EnumMember(Value = "win-streak-count")] WinStreakCount,
        [EnumMember(Value = "win-special-count")] WinSpecialCount,
        [EnumMember(Value = "spin-jackpot-count")] SpinJackpotCount,
        [EnumMember(Value = "journey-stars-count")] JourneyStarsCount,
        [EnumMember(Value = "ruvezezs-chest-task-count")] RuvezezsChestTaskCount,
        [EnumMember(Value = "winspecialspinomenalcount")] WinSpecialSpinomenalCount,
        [EnumMember(Value = "winspecialk7qcount")] WinSpecialK7qCount,
    }

    public int taskId, position;
    public TaskStatus status;
    public TaskTypes type;

    /// <summary>In per cent.</summary>
    public int progress;
    public bool isGoldenSlotUsable;

    [JsonProperty("game")] private string? _game = null;
    [JsonProperty("conditions")] private Cond? _conditions = null;
    [JsonProperty("goal")] private long _goal = 0;
    /// <summary>
    /// A null from the backend is ignored and leaves the empty array, so Rewards can go through it
    /// unchecked.
    /// </summary>
    [JsonProperty("rewards")] private SerializedReward[] _rewards = [];

    [JsonIgnore] public List<RewardHelper.Reward> Rewards => [.. _rewards.Select(reward => reward.ToReward())];

    /// <summary>As the backend wrote them, for lists of rewards.</summary>
    [JsonIgnore] public IReadOnlyList<SerializedReward> SerializedRewards => _rewards;
    [JsonIgnore] public Game? Game => App.Instance.Data.Games.GetGame(_game);

    [JsonIgnore]
    public string Description
    {
        get
        {
            var texts = App.Instance.Localization;
            var values = new TextReplacement("goal", _goal.ToNarrowChipString());
            if (Game != null) values.AddOrReplace("game", Game.Name);
            if (_conditions?.MinBet is { } minBet) values.AddOrReplace("minbetAmount", minBet.ToNarrowChipString());
            if (_conditions?.WinStreak is { } win) values.AddOrReplace("winAmount", win.ToNarrowChipString());
            // With a goal of 5 and the type "BIG" this gives "5 " and the text of
            // clubs.task_type_win_size_big. Invariant lowering keeps the key the same whatever the
            // device's language.
            if (_conditions?.WinType is { Length: > 0 } kind)
                values.AddOrReplace("specialWinTextWithAmount", $"{_goal} {texts.GetTranslatedText("clubs.task_type_win_size_" + kind.ToLowerInvariant())}");
            // The longer text is chosen only when the task allows the golden slot and the player
            // has one.
            var golden = isGoldenSlotUsable && GoldenSlot.Feature.Instance is { HasGoldenSlot: true } ? "_goldenslot" : "";
            return texts.GetTranslatedText($"clubs.task_type_desc_{type.ToLowerString()}{golden}", values);
        }
    }

    /// <summary>What a round has to be like to count.</summary>
    public sealed class Cond
    {
        public int? MinBet { get; set; }

        /// <summary>The least win.</summary>
        public int? WinStreak { get; set; }
        public string? WinType { get; set; }
    }
}
