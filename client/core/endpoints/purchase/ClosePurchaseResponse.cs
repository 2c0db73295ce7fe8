using Source.Network.Endpoints.User;

namespace Source.Network.Endpoints.Purchase.Response;

/// <summary>What the backend credited for a receipt of the store.</summary>
public sealed class ClosePurchaseResponse : BaseResponse
{
    // The backend writes an empty list as null, too.
    public List<PurchaseError> Errors { get; set => field = value ?? []; } = [];
    public UserUpdate? User { get; set; }
    public string? TransactionId { get; set; }
    public List<SerializedReward> Goods { get; set => field = value ?? []; } = [];
    public PaymentBarStatus? PaymentBar { get; set; }

    public sealed class PurchaseError
    {
        public int Code { get; set; }
        public string? Message { get; set; }
    }

    public sealed class UserUpdate
    {
        public Wallet? Wallet { get; set; }
    }
}
