/*
 * Compares the cost of a scrolling frame in a shop of 200 packs with that in one of 20. Both
 * measurements share one lobby and go through BenchCase.InTurns. Each changes the backend's answer
 * to hold the wanted number of packs, opens the shop, scrolls it and closes it again.
 */
using Backend.Core;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Features.Shop.Components;
using Source.Features.Shop.Scenes;

namespace Benchmarks;

/// <summary>However much the shop sells, it scrolls the same.</summary>
internal static class ShopCases
{
    public static readonly BenchCase[] All = [new("shop: a frame of scrolling with 200 packs, against one with 20", 1.2, Scrolling)];

    private static double Scrolling()
    {
        using var lobby = new LobbyRun(60);
        return BenchCase.InTurns(() => Frame(lobby, 200), () => Frame(lobby, 20));
    }

    private static double Frame(LobbyRun lobby, int packs)
    {
        // Removes the previous measurement's fault, or two of them would rewrite the same answer.
        lobby.Backend.Faults.Clear();
        lobby.Backend.Faults.Add(new Fault("shop/initData") { Spoil = text => Fill(text, packs) });
        App.Instance.Scenes.Helper.ShowShop();
        LobbyRun.Until(() => Scene.FindAnywhere<ShopScene>()?.SceneObject.Scene!.FindAll<ShopCard>(includeInactive: false).Count() >= packs);
        var shop = Scene.FindAnywhere<ShopScene>()!;
        // Frames for the opening to settle, outside the measurement.
        Wait(120);
        var times = new List<double>();
        for (int i = 0; i < 240; i++)
        {
            // Sixty frames one way, then sixty back, so 240 frames make two round trips. The call
            // comes before the clock is read and is not measured itself.
            shop.scrollView!.GlideBy(new System.Numerics.Vector2(i % 120 < 60 ? -12 : 12, 0));
            double start = WorkTime.Now;
            Loop.RunFrame(1 / 60.0);
            times.Add(WorkTime.Since(start));
        }
        shop.CloseScene();
        // Without this wait, the next call could find the old shop, whose 200 cards would satisfy
        // a wait for 20.
        LobbyRun.Until(() => Scene.FindAnywhere<ShopScene>() == null);
        // The lower quartile, element 60 of 240 in order, which disturbances from outside hardly
        // touch.
        return times.Order().ElementAt(times.Count / 4);
    }

    private static string Fill(string text, int packs)
    {
        // The answer must hold at least one chips pack, which is copied for all places. The other
        // shelves are emptied, so the number of cards depends on packs alone.
        var answer = JObject.Parse(text);
        var pack = answer["chips"]![0]!;
        answer["chips"] = new JArray(Enumerable.Range(0, packs).Select(_ => pack.DeepClone()));
        foreach (var shelf in (string[])["others", "customShopItems", "subscriptions", "specialSpins", "freeSpins"]) answer[shelf] = new JArray();
        return answer.ToString();
    }

    private static void Wait(int frames)
    {
        for (int i = 0; i < frames; i++)
        {
            Loop.RunFrame(1 / 60.0);
            Thread.Sleep(2);
        }
    }
}
