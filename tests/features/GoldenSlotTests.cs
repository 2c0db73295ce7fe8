using Engine;
using Source.Core;
using Source.Core.Payment;
using Source.Data;
using Source.Features.GoldenSlot;
using Source.Features.JackpotBet;
using Tests.Core;
using static Tests.Features.PlayerWorld;

namespace Tests.Features;

public class GoldenSlotTests
{
    private static Game Orchard => App.Instance.Data.Games.GetGame("midnight-orchard")!;

    [Fact]
    public void AGameIsGoldenOncePaidAndOnlyForItsDay()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        Orchard.Play();
        var icon = Wait<BetSelectScene>().betSelectPrefab!.goldenIcon!;
        RunUntil(() => icon.buyButton!.SceneObject.ActiveSelf);
        foreach (var answer in new[] { StoreAnswer.Cancel, StoreAnswer.Pay })
        {
            bool isAsked = false;
            LocalStore.Ask = (_, tell) =>
            {
                isAsked = true;
                tell(answer);
            };
            ScriptedInput.Click(icon.buyButton!.Box);
            Wait<BuyDialogScene>().Buy();
            RunUntil(() => isAsked && !App.Instance.Payment.IsPurchasing && ClientWorld.FindScreen<BuyDialogScene>() == null);
            if (answer == StoreAnswer.Cancel) Assert.False(Feature.Instance.HasGoldenSlot);
        }
        RunUntil(() => Feature.Instance.IsSlotGolden(Orchard) && !icon.buyButton!.SceneObject.ActiveSelf);
        Assert.True(icon.timePlate!.ActiveSelf);
        world.Advance(24 * 60 + 1);
        Assert.False(Feature.Instance.HasGoldenSlot || Feature.Instance.IsSlotGolden(Orchard));
    }
}
