using Source.Events.Competition2Shared.Endpoints;

namespace Source.Events.SlotRace.Network;

/// <summary>Collects a step of the ladder; the answer brings the ladder as it is then.</summary>
public sealed class CollectLevelRequestRequest : GenericRequest<InitDataResponse>
{
    public CollectLevelRequestRequest(int level) : base("competitions2/bookSingleSlotRaceReward") =>
        AddField("level", level);

    protected internal override string Changes => "competitions2";

    protected override void HandleResponse(InitDataResponse answer) => Event.Instance.SetLevelRewards(answer.Config.Rewards);
}
