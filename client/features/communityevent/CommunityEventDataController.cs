using Source.Events.CommunityEvent.Network;
using Source.Events.CommunityEvent.Network.Model;

namespace Source.Events.CommunityEvent;

/// <summary>What the backend has told of the milestones, and what the player does for them.</summary>
public sealed class CommunityEventDataController
{
    /// <summary>None until the first answer.</summary>
    public GetResponse.DataResponse? GetData { get; private set; }

    /// <summary>An island is reached, and the data are still those of the way there.</summary>
    private bool _hasLanded;

    public event Action? GetDataReceived, ParticipateDataReceived, CollectDataReceived;

    private EventData? Data => GetData?.EventData;

    public bool IsCommunityEventActive() => GetData != null;
    public int CurrentMilestone() => Data?.ActiveMilestone ?? 0;
    public int CurrentRewardStage() => Data?.UserRewardStage ?? 0;
    public int GetParticipantNumber() => Data?.AmountParticipants ?? 0;
    public int GetPaySteps() => Data?.PaySteps ?? 0;
    public int MilestoneProgress() => Data?.MilestoneProgress ?? 0;
    public int EventEndTime() => Data?.End ?? 0;
    public List<Milestone>? GetMilestones() => Data?.Milestones;
    public Milestone? GetMilestoneByMilestoneId(int milestone) => Data?.Milestones.Find(entry => entry.Number == milestone);
    public List<RewardStage>? GetStageRewards(int milestone) => GetMilestoneByMilestoneId(milestone)?.RewardStages;
    public RewardStage? GetRewardStage(int milestone, int stage) => GetStageRewards(milestone)?.Find(entry => entry.Stage == stage);
    public RewardStage? GetCurrentRewardStage() => GetRewardStage(CurrentMilestone(), CurrentRewardStage());
    public int GetPaidIn() => GetData?.User is { } user && user.Milestone == CurrentMilestone() ? user.PaidIn : 0;
    public string GetCurrencyType() => Data?.Currency?.Type + Data?.Currency?.Theme;
    public Diligent? GetDiligentYesterday() => Data?.Statistics?.Users?.DiligentYesterday;
    public Diligent? GetDiligentLastHour() => Data?.Statistics?.Users?.DiligentLastHour;

    /// <summary>Bronze, silver or gold; none for who took no part.</summary>
    public int? GetUserRewardStageByMilestone(int milestone) => GetData?.UserRewards?.FindLast(reward => reward.Milestone == milestone)?.RewardStage;

    public string GetUserRewardsStatusByMilestone(int milestone) =>
        GetData?.UserRewards?.FindLast(reward => reward.Milestone == milestone)?.RewardStatus ?? "missed";

    public bool HasCollectableReward() => GetCollectableReward().Milestone > 0;

    public (SerializedReward? Reward, int Milestone, int Stage) GetCollectableReward() =>
        GetData?.UserRewards?.FindLast(reward => reward.RewardStatus == "collectable") is { } found
            ? (GetRewardStage(found.Milestone, found.RewardStage)?.Reward, found.Milestone, found.RewardStage)
            : (null, 0, 0);

    // ---- requests: false when they failed, and then nothing has changed

    public async Task<bool> RequestGet()
    {
        _hasLanded = false;
        if (await new GetRequest().ForceRequestAsync() is not { Data: { } data }) return false;
        GetData = data;
        GetDataReceived.InvokeEach();
        if (HasCollectableReward() && Event.Instance.IsActive) Event.Instance.ShowCollectView();
        return true;
    }

    public async Task<bool> RequestParticipate(int payIn)
    {
        if (await new ParticipateRequest(payIn).RequestAsync() is not { Data: { } data }) return false;
        GetData = data;
        ParticipateDataReceived.InvokeEach();
        return true;
    }

    public async Task<bool> RequestCollect(int milestone)
    {
        if (await new CollectRequest(milestone).RequestAsync() is not { Data: { } data }) return false;
        GetData?.UserRewards = data.UserRewards;
        CollectDataReceived.InvokeEach();
        return true;
    }

    public void SetProgress(int progress)
    {
        if (!_hasLanded) Data?.MilestoneProgress = progress;
    }

    public void Land()
    {
        GetData?.User?.PaidIn = 0;
        SetProgress(100);
        _hasLanded = true;
    }
}
