using Source.Core.Network;

namespace Source.Network.Endpoints.Bonuses;

/// <summary>Fetches the daily gift of chips.</summary>
public sealed class BonusesTriggerDailyShopBonusRequest()
    : GenericRequest<BonusesTriggerDailyShopBonusResponse>(ApiEndpoints.BonusesTriggerDailyShopBonus)
{
    protected override void HandleResponse(BonusesTriggerDailyShopBonusResponse answer)
    {
        var user = App.Instance.Data.User;
        user.SetDailyShopBonus(answer.Bonus);
        if (answer.Bonus is { Booked: > 0 } bonus) user.WalletChips = bonus.Balance;
    }
}

public sealed class BonusesTriggerDailyShopBonusResponse : BaseResponse
{
    public DailyBonusTrigger? Bonus { get; set; }

    public sealed class DailyBonusTrigger : DailyShopBonusResponseData
    {
        /// <summary>Chips that were credited; 0 when it was too early.</summary>
        public long Booked { get; set; }

        /// <summary>The wallet afterwards.</summary>
        public long Balance { get; set; }
    }
}
