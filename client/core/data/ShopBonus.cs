/*
 * Keeps the amount and due time of the daily shop bonus, turning the seconds of an answer into a
 * moment of server time so that the countdown runs on between answers.
 */
using Source.Core.Data;
using Source.Network.Endpoints.Bonuses;

namespace Source.Network.Endpoints.Shop;

/// <summary>The player's next daily shop bonus.</summary>
public sealed class ShopBonus(UserData user)
{
    public int Amount { get; private set; }
    public DateTime NextBookDate { get; private set; }

    /// <summary>Negative once the bonus is due.</summary>
    public TimeSpan NextBookIn => NextBookDate - App.Instance.Data.ServerTime;

    public void Set(DailyShopBonusResponseData? shopBonus)
    {
        if (shopBonus == null) return;
        Amount = shopBonus.Amount;
        // With 3600 seconds received at 12:00 server time, the bonus is due at 13:00.
        NextBookDate = App.Instance.Data.ServerTime.AddSeconds(shopBonus.NextBook);
        user.Dirty();
    }
}
