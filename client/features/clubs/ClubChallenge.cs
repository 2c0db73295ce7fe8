using Newtonsoft.Json;

namespace Source.Features.Clubs;

/// <summary>What the whole club works on, task by task.</summary>
[JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
public sealed class ClubChallenge
{
    public enum ChallengeStatus
    {
        Running = 0,

        /// <summary>The time was over first. Rewards of finished tasks can still be collected.</summary>
        Expired = 1,

        /// <summary>A new one will take its place; nothing can be collected any more.</summary>
        Closing = 2,

        /// <summary>All tasks are done. Their rewards and the vault can be collected.</summary>
        Finished = 3,
        Closed = 4,
    }

    public ChallengeStatus status;
    public int taskTotal, taskFinished, joinTaskMissed, joinSymbolMissed, rankLevelPoints;
    public long vaultAmountTotal;

    /// <summary>By this part everybody's rounds count more.</summary>
    public float activeBonus;
    public List<Task> tasks = [];
    public Vault? vault;

    /// <summary>Their ids.</summary>
    public string[] bestContributors = [];

    [JsonProperty("startAt")] private int _startAt = 0;
    [JsonProperty("expireAt")] private int _expireAt = 0;
    [JsonProperty("closeAt")] private int _closeAt = 0;

    [JsonIgnore] public DateTime StartAt => UnixTime.ToDateTime(_startAt);
    [JsonIgnore] public DateTime ExpireAt => UnixTime.ToDateTime(_expireAt);
    [JsonIgnore] public DateTime CloseAt => UnixTime.ToDateTime(_closeAt);

    [JsonIgnore] public float ChallengeProgress => taskTotal > 0 ? (float)taskFinished / taskTotal : 0;

    /// <summary>From 1 to 4: the more is done, the finer it looks.</summary>
    [JsonIgnore] public int VaultStyling => Math.Clamp((int)(ChallengeProgress * 4) + 1, 1, 4);
    [JsonIgnore] public string ClosedVaultImageAddress => $"clubs/challenge/vault/img_safe_{VaultStyling}";
    [JsonIgnore] public string OpenVaultImageAddress => ClosedVaultImageAddress + "_open";

    /// <summary>What can be collected comes before what is to be done.</summary>
    [JsonIgnore] public Task? CurrentTask => tasks.Find(task => task.status == Task.TaskStatus.Collectable) ?? tasks.Find(task => task.status == Task.TaskStatus.Running);
    [JsonIgnore] public bool HasCollectableRewards => CurrentTask?.status == Task.TaskStatus.Collectable;

    [JsonIgnore] public TimeSpan TimeLeft => (status == ChallengeStatus.Closed ? StartAt : CloseAt) - App.Instance.Data.ServerTime;
    [JsonIgnore] public TimeSpan NextChallengeIn => CloseAt - App.Instance.Data.ServerTime;

    /// <summary>Until the next challenge is near, the safe opens and keys are sold. Then what was ready to be taken is a present.</summary>
    [JsonIgnore] public bool IsVaultOpen => status is ChallengeStatus.Expired or ChallengeStatus.Finished;

    public Task? GetTaskById(int id) => tasks.Find(task => task.taskId == id);

    /// <summary>Work that is over does not begin again: a round's news wait for its reels, and the end may be told first.</summary>
    public bool IsBefore(ClubChallenge? known) => known?._startAt == _startAt && status == ChallengeStatus.Running && known.status != ChallengeStatus.Running;

    /// <summary>What the player has collected stays collected: news may come after an answer that is younger.</summary>
    public void Keep(ClubChallenge? known)
    {
        if (known?._startAt != _startAt) return;
        tasks = tasks.ConvertAll(task => known.GetTaskById(task.taskId) is { status: Task.TaskStatus.Collected } collected ? collected : task);
        vault = Vault.Later(known.vault, vault);
    }
}

/// <summary>The player's own share of a challenge. It takes keys to open.</summary>
[JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
public sealed class Vault
{
    public enum VaultStatus { Locked, Unlocked, Collected, Blocked }

    public VaultStatus status;
    public int incomes;

    /// <summary>Jokers for all keys that are missing.</summary>
    public int unlockJokerPrice;

    [JsonProperty("symbolTotal")] private int _symbolTotal = 0;
    [JsonProperty("symbolCollected")] private Key[] _symbolCollected = [];
    [JsonProperty("rewards")] private SerializedReward[]? _serializedRewards = null;

    [JsonIgnore] public int TotalKeys => _symbolTotal;
    [JsonIgnore] public int CollectedKeys => _symbolCollected.Length;
    [JsonIgnore] public int MissingKeys => TotalKeys - CollectedKeys;

    [JsonIgnore]
    public long ChipsReward
    {
        get
        {
            if (_serializedRewards == null) Log.Trace("Clubs error: invalid vault rewards", "Vault ChipReward was requested with _serializedRewards is null");
            else if (Array.Find(_serializedRewards, reward => "chips".Equals(reward.Type, StringComparison.OrdinalIgnoreCase)) is { } chips) return chips.ToReward().Amount;
            else
            {
                Log.Breadcrumb("Vault rewards", new() { ["rewards"] = _serializedRewards.ToJson() });
                Log.Trace("Clubs error:empty vault rewards", "Vault has no chips rewards");
            }
            return 0;
        }
    }

    /// <summary>It only ever gets more keys, opens, and is emptied.</summary>
    public static Vault? Later(Vault? known, Vault? told) =>
        known != null && (told == null || (known.status, known.CollectedKeys).CompareTo((told.status, told.CollectedKeys)) > 0) ? known : told;

    public sealed class Key
    {
        public int position;
        public string symbol = "";
    }
}
