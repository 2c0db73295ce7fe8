/*
 * Holds the relative paths of the clubs' backend calls, which the request classes hand to their
 * base constructors. They are part of the agreement with the backend, so a changed value has to be
 * changed there as well.
 */
namespace Source.Features.Clubs.Network;

public static class ApiEndpoints
{
    /// <summary>
    /// More than a path: ClubGetRequest names it in Reads, ClubActionRequest in Changes, and
    /// ClubsParser passes it to NoteChange. All of them have to use this same constant, or a change
    /// would no longer be matched with the answer that it concerns.
    /// </summary>
    public const string GETClub = "clubs/user/get";
    public const string GETClubInfo = "clubs/club/get";
    public const string GETOptions = "clubs/club/options/get";
    public const string SearchClub = "clubs/club/search";
    public const string JoinClub = "clubs/club/join";
    public const string LeaveClub = "clubs/club/leave";
    public const string CreateClub = "clubs/club/create";
    public const string EditClub = "clubs/club/update";
    public const string MemberConfirm = "clubs/club/member/confirm";
    public const string MemberRefuse = "clubs/club/member/refuse";
    public const string TransferLeader = "clubs/club/leader/transfer";
    public const string GETMessages = "clubs/user/messages/get";
    public const string ReadMessages = "clubs/user/messages/read";
    public const string PostMessage = "clubs/user/message/post";
    public const string PinMessage = "clubs/user/message/pin";
    public const string UnpinMessage = "clubs/user/message/unpin";
    public const string MessageRewardCollect = "clubs/user/message/rewards/collect";
    public const string PurchasePost = "clubs/user/message/purchase/post";
    public const string CollectTaskReward = "clubs/user/task/rewards/collect";
    public const string VaultCollect = "clubs/user/vault/collect";
    public const string VaultUnlock = "clubs/user/vault/unlock";
    public const string JackpotCollect = "clubs/user/jackpot/collect";
    public const string JackpotHistory = "clubs/club/jackpot/history/get";
    public const string GETSettings = "clubs/user/settings/get";
    public const string SETSettings = "clubs/user/settings/set";
}
