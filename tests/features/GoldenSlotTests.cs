/*
 * Checks that a golden game is bought at the bet selection, holds for a day and announces its end.
 * The first test goes the whole way through the dialog and the store, whose answers it chooses.
 * The second replaces one backend answer with its own, so that two games end at known times, and
 * counts the updates.
 */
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
        // Cancelling comes first, to show that the same button can be used again afterwards.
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
            // No purchase is under way before it begins either, so the wait also asks whether the
            // store was reached.
            RunUntil(() => isAsked && !App.Instance.Payment.IsPurchasing && ClientWorld.FindScreen<BuyDialogScene>() == null);
            if (answer == StoreAnswer.Cancel) Assert.False(Feature.Instance.HasGoldenSlot);
        }
        RunUntil(() => Feature.Instance.IsSlotGolden(Orchard) && !icon.buyButton!.SceneObject.ActiveSelf);
        Assert.True(icon.timePlate!.ActiveSelf);
        Wait<ThanksScene>();
        // One minute more than a day.
        world.Advance(24 * 60 + 1);
        Assert.False(Feature.Instance.HasGoldenSlot || Feature.Instance.IsSlotGolden(Orchard));
    }

    [Fact]
    public void EachGoldenGameThatEndsIsTold()
    {
        using var world = new PlayerWorld(1, typeof(Feature));
        long now = world.Client.Clock.GetUtcNow().ToUnixTimeSeconds();
        // The opening quote of the name is missing here, because a raw string cannot begin with
        // one. The body below puts it in front.
        string Slot(string game, int seconds) => $$"""{{game}}":{"started":{{now}},"expired":{{now + seconds}}}""";
        // Used for one request. The games end after 60 and 180 seconds, and the null entry must be
        // borne without being told.
        world.Faults.Add(new global::Backend.Core.Fault("golden-slots/get") { Times = 1, Body = $$$"""{"status":200,"data":{"unlockedDays":1,"mobilePriceId":199,"slots":{"{{{Slot("midnight-orchard", 60)}}},"{{{Slot("koi-garden", 180)}}},"dragon-lantern":null} } }""" });
        ClientWorld.Await(new GetRequest().ForceRequestAsync());
        ClientWorld.RunFrame();
        int told = 0;
        // Counts from here, so the update that came with the answer itself is left out.
        Feature.Instance.Updated += _ => told++;
        for (int minute = 1; minute <= 4; minute++)
        {
            world.Advance(1);
            ClientWorld.RunFrame(62);
            ClientWorld.RunFrame();
        }
        // Of four minutes, just the first and the third end a game.
        Assert.Equal((2, false), (told, Feature.Instance.HasGoldenSlot));
    }
}
