namespace Source.Network.Endpoints.Freshchat;

/// <summary>Keeps the id with which the player finds his conversation with the support again.</summary>
public sealed class StoreRestoreIdRequest : GenericRequest<BaseResponse>
{
    public StoreRestoreIdRequest(string restoreId) : base(ApiEndpoints.FreshchatSetRestoreId) =>
        AddField("recoveryId", restoreId);
}
