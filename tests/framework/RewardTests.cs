using Source.Data;
using Tests.Core;

namespace Tests.Framework;

public class RewardTests
{
    [Fact]
    public void EveryWayToWriteARewardLeadsToOneKey()
    {
        using var world = new ClientWorld();
        foreach (var (reward, key, factor, amount) in new (SerializedReward, string, float, string)[]
        {
            (new() { Type = "InventoryXPBooster", Amount = "1" }, "xp-booster", 2, "1"),
            (new() { Type = "xpSpinBooster", SubType = "x3", Amount = "10" }, "xp-booster", 3, "10 spins"),
            (new() { Type = "paymentbonus", Multiplier = "1-5", Amount = "20000" }, "paymentbonus", 1.5f, "20 000"),
            (new() { Type = "PaymentBonus" }, "paymentbonus", 2, "0"),
            (new() { Type = "paymentbonus50" }, "paymentbonus", 1.5f, "0"),
            (new() { Type = "paymentbox", SubType = "3", Amount = "1" }, "paymentbox_3", 0, "1"),
            (new() { Type = "paymentbox", SubType = "gold", Amount = "1" }, "paymentbox", 0, "1"),
            (new() { Type = "inventory", InventoryItem = "spinbooster-3x", Lifetime = 3600, Meta = new() { AmountText = "an hour" } }, "spinbooster_x3", 0, "an hour"),
            (new() { Type = "currency", Currency = "joker", Amount = "12.50" }, "joker", 0, "12"),
            (new() { Type = "freespins", Amount = "20", Extra = "500000" }, "freespins", 0, "500 000"),
            (new() { Type = "chips", Amount = "5", Meta = new() { AmountText = "a lot" } }, "chips", 0, "a lot"),
            (new() { Type = "chips", Multiplier = "many", Amount = "7" }, "chips", 0, "7"),
            (new(), "", 0, "0"),
        })
        {
            var before = reward.Type;
            var shown = reward.ToReward();
            Assert.Equal((key, factor, before), (shown.Key, shown.SerializedReward.Meta!.Multiplier, reward.Type));
            Assert.Equal(amount, shown.AmountText);
        }
    }
}
