namespace Source.Network.Endpoints.CosmeticItems;

/// <summary>What the player wears, what he owns, and what there is.</summary>
public sealed class AvatarItemsResponse : BaseResponse
{
    public AvatarCosmeticData[] CosmeticsActive { get; set => field = value ?? []; } = [];
    public AvatarCosmeticData[] CosmeticsUser { get; set => field = value ?? []; } = [];
    public AvatarCosmeticData[] CosmeticsCatalog { get; set => field = value ?? []; } = [];
}

public sealed class AvatarItemsGetRequest() : GenericRequest<AvatarItemsResponse>(ApiEndpoints.CosmeticItemsGet);

/// <summary>Does something with things to wear; afterwards everybody sees the player as the answer says.</summary>
public abstract class AvatarItemsChangeRequest : GenericRequest<AvatarItemsResponse>
{
    protected AvatarItemsChangeRequest(string path, string[] slugs) : base(path) =>
        AddField("itemSlugs", slugs);

    protected override void HandleResponse(AvatarItemsResponse answer) => App.Instance.Data.User.SetCosmetics(answer.CosmeticsActive);
}

public sealed class AvatarItemsBuyRequest(string[] slugsToBuy) : AvatarItemsChangeRequest(ApiEndpoints.CosmeticItemsBuy, slugsToBuy);

public sealed class AvatarItemsActivateRequest(string[] slugsToActivate) : AvatarItemsChangeRequest(ApiEndpoints.CosmeticItemsActivate, slugsToActivate);
