using Source.Core.Network.Socket;
using Source.Features.Clubs.Network.Response;

namespace Source.Features.Clubs.Network.Request;

/// <summary>What all calls of the clubs have in common: failures reach only the caller.</summary>
public abstract class ClubsRequest<T>(string path) : GenericRequest<T>(path) where T : BaseResponse
{
    protected static Feature Clubs => Feature.Instance;

    /// <summary>Names another member, which only the leader may do.</summary>
    protected void AddUserForLeader(string userId, string objection)
    {
        if (Clubs.IsUserClubLeader) AddField("userId", userId);
        else Log.Error(objection);
    }
}

/// <summary>Something that the player does in his club, or with it.</summary>
public abstract class ClubActionRequest<T>(string path) : ClubsRequest<T>(path) where T : BaseResponse
{
    private readonly DateTime? _start = Clubs.Challenge?.StartAt;

    protected internal override string Changes => ApiEndpoints.GETClub;

    /// <summary>A new challenge, with tasks and a vault of its own, may have begun before the answer came.</summary>
    protected bool IsOfThisChallenge => Clubs.Challenge is { } challenge && challenge.StartAt == _start;
}

/// <summary>An action that is answered with the whole state.</summary>
public abstract class FullClubRequest(string path) : ClubActionRequest<ClubGetResponse>(path)
{
    protected override void HandleResponse(ClubGetResponse answer)
    {
        if (answer.Data != null) Clubs.SetUserClub(answer.Data);
    }
}

public sealed class ClubGetRequest() : ClubsRequest<ClubGetResponse>(ApiEndpoints.GETClub)
{
    protected internal override string Reads => ApiEndpoints.GETClub;

    protected override void HandleResponse(ClubGetResponse answer)
    {
        if (answer.Data != null) Clubs.SetUserClub(answer.Data);
    }
}

public sealed class GetClubInfoRequest : ClubsRequest<GetClubInfoResponse>
{
    public GetClubInfoRequest(Club club) : this(club.uuid) { }
    public GetClubInfoRequest(string uuid) : base(ApiEndpoints.GETClubInfo) => AddField("uuid", uuid);
}

/// <summary>Signs and languages that a club may have.</summary>
public sealed class GetClubOptionsRequest() : ClubsRequest<GetClubOptionsResponse>(ApiEndpoints.GETOptions)
{
    protected override void HandleResponse(GetClubOptionsResponse answer)
    {
        if (answer.Data != null) Clubs.SetOptions(answer.Data);
    }
}

public sealed class SearchClubRequest : ClubsRequest<SearchClubResponse>
{
    public SearchClubRequest(string query) : base(ApiEndpoints.SearchClub) => AddField("query", query);
}

public sealed class TransferLeaderRequest : FullClubRequest
{
    public TransferLeaderRequest(string userId) : base(ApiEndpoints.TransferLeader) => AddUserForLeader(userId, "Only the Club Leader can transfer the Leader position!");
}

/// <summary>Lets somebody in who has asked.</summary>
public sealed class MemberConfirmRequest : ClubActionRequest<MemberResponse>
{
    public MemberConfirmRequest(string userId) : base(ApiEndpoints.MemberConfirm) => AddUserForLeader(userId, "Only the Club Leader can accept new Members!");

    protected override void HandleResponse(MemberResponse answer)
    {
        if (answer.Data != null) Clubs.UpdateMember(answer.Data);
    }
}

/// <summary>Sends somebody away: who has asked, or a member.</summary>
public sealed class MemberRefuseRequest : ClubActionRequest<MemberResponse>
{
    public MemberRefuseRequest(string userId) : base(ApiEndpoints.MemberRefuse) => AddUserForLeader(userId, "Only the Club Leader can refuse a Member!");

    protected override void HandleResponse(MemberResponse answer)
    {
        if (answer.Data == null) return;
        Clubs.RemoveMember(answer.Data);
        Feature.ShowPopup(Scenes.PopupLayouts.NotificationUserRemoved());
    }
}

/// <summary>Collects the reward of a finished task.</summary>
public sealed class CollectTaskRewardRequest : ClubActionRequest<CollectTaskRewardResponse>
{
    public CollectTaskRewardRequest(Task task) : base(ApiEndpoints.CollectTaskReward) => AddField("taskId", task.taskId);

    protected override void HandleResponse(CollectTaskRewardResponse answer)
    {
        if (answer.Data is not { } collected || !IsOfThisChallenge) return;
        var tasks = Clubs.Challenge!.tasks;
        if (tasks.FindIndex(task => task.taskId == collected.taskId) is >= 0 and var place) tasks[place] = collected;
        Clubs.SetDirty();
    }
}

/// <summary>A call that is answered with the vault as it is afterwards.</summary>
public abstract class VaultRequest(string path) : ClubActionRequest<VaultResponse>(path)
{
    protected override void HandleResponse(VaultResponse answer)
    {
        if (answer.Data == null || !IsOfThisChallenge) return;
        Clubs.Challenge!.vault = answer.Data;
        Clubs.SetDirty();
    }
}

public sealed class VaultCollectRequest() : VaultRequest(ApiEndpoints.VaultCollect);

/// <summary>Buys the keys that are missing.</summary>
public sealed class VaultUnlockRequest : VaultRequest
{
    public VaultUnlockRequest(int unlockJokerPrice) : base(ApiEndpoints.VaultUnlock) => AddField("unlockJokerPrice", unlockJokerPrice);
}

/// <summary>Takes the player's share of a jackpot that has fallen.</summary>
public sealed class CollectJackpotRequest() : ClubActionRequest<CollectJackpotResponse>(ApiEndpoints.JackpotCollect)
{
    protected override void HandleResponse(CollectJackpotResponse answer)
    {
        if (answer.Data != null) Clubs.ClubJackpot = answer.Data.Jackpot;
    }
}

public sealed class JackpotHistoryRequest : ClubsRequest<JackpotHistoryResponse>
{
    /// <param name="historyPosition">1 is the last one that fell.</param>
    public JackpotHistoryRequest(int historyPosition) : base(ApiEndpoints.JackpotHistory) => AddField("historyPosition", historyPosition);
}

public sealed class GetUserSettingsRequest() : ClubsRequest<BaseResponse>(ApiEndpoints.GETSettings)
{
    protected override void HandleResponse(BaseResponse answer)
    {
        if (ObjectResponse?.Read<bool>("data.purchaseAnonymize") is { } hides) Clubs.AnonymizePayments = hides;
    }
}

public sealed class SetUserSettingsRequest : ClubsRequest<BaseResponse>
{
    public SetUserSettingsRequest(bool purchaseAnonymize) : base(ApiEndpoints.SETSettings) => AddField("purchaseAnonymize", purchaseAnonymize ? 1 : 0);
}
