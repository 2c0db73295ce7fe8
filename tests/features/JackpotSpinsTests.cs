/*
 * Buys spins for the two jackpots that are paid for in advance, one with jokers and one with
 * money, and checks that doubled taps buy once. Choose opens the bet screen of a game, whose
 * prefab shows a buy view until spins are there and a bet view afterwards. JackpotOf reads the
 * client's data on the first jackpot of a game, while jokers and request counts are also checked
 * at the backend.
 */
using Backend.Core;
using Engine;
using Source.Core;
using Source.Core.Data;
using Source.Core.Payment;
using Source.Core.SceneManagement;
using Source.Features.JackpotBet;
using Source.Features.JokerJackpot;
using Source.Features.JumboJackpot;
using Source.Features.Play.Components;
using Tests.Core;
using static Tests.Features.PlayerWorld;
using Joker = Source.Features.JokerJackpot.Feature;
using JokerBailoutScene = Source.Features.JokerBailout.JokerBailoutScene;
using Jumbo = Source.Features.JumboJackpot.Feature;

namespace Tests.Features;

public class JackpotSpinsTests
{
    private const string JokerGame = "jesters-day-off", JumboGame = "dragons-tea-hour";

    private static BetSelectScene Choose(string game)
    {
        App.Instance.Data.Games.Play(game);
        return Wait<BetSelectScene>();
    }

    private static Jackpot JackpotOf(string game) => App.Instance.Data.Games.GetGame(game)!.Jackpots[0];

    [Fact]
    public void SpinsForJokersOpenTheBetsAndFourJokersAreTooFew()
    {
        using var world = new PlayerWorld(1, typeof(Joker));
        var select = (JokerJackpotBetSelect)Choose(JokerGame).betSelectPrefab!;
        Assert.True(select.buyView!.ActiveSelf);
        ScriptedInput.Click(select.buyButton!.Box);
        // A second tap right after the first; the 25 spins, the 5 jokers left and the single
        // request counted below show that it bought nothing more.
        ScriptedInput.Click(select.buyButton.Box);
        RunUntil(() => select.betView!.ActiveSelf);
        Assert.Equal((25, 25), (JackpotOf(JokerGame).Joker!.RemainingSpins, JackpotOf(JokerGame).Joker!.TotalSpins));
        RunUntil(() => App.Instance.Data.User.WalletJoker == 5);

        // Leaves 4 jokers of the 5. The purchase is then stopped on the client: the bailout opens
        // and the number of requests stays at 1.
        world.Let((_, player) => player.TryPayJokers(1));
        world.Refresh();
        Joker.Instance.BuyJokerJackpotSpins(select.Game);
        Wait<JokerBailoutScene>();
        Assert.Equal(1, world.Client.CountRequests("playJokerJackpot"));
        Assert.Equal(4, world.Client.Backend.FindPlayer(App.Instance.UserId)!.Jokers);
    }

    [Fact]
    public void JumboSpinsAreBoughtOnceAndACancelledPaymentChangesNothing()
    {
        using var world = new PlayerWorld(1, typeof(Jumbo));
        var select = (JumboJackpotBetSelect)Choose(JumboGame).betSelectPrefab!;
        RunUntil(() => select.buyView!.ActiveSelf);
        int asked = 0;
        // Sets what the store will answer, counts how often it asks, and taps twice, so a doubled
        // purchase would show in asked.
        void Tap(StoreAnswer answer)
        {
            LocalStore.Ask = (_, tell) =>
            {
                asked++;
                tell(answer);
            };
            for (int i = 0; i < 2; i++) ScriptedInput.Click(select.buyButton!.Box);
        }
        Tap(StoreAnswer.Cancel);
        RunUntil(() => asked == 1 && !App.Instance.Payment.IsPurchasing);
        Assert.Equal((true, 0), (select.buyView!.ActiveSelf, JackpotOf(JumboGame).Jumbo!.RemainingSpins));
        Tap(StoreAnswer.Pay);
        RunUntil(() => select.betView!.ActiveSelf && !App.Instance.Payment.IsPurchasing);
        // Four taps led to two questions and two carts, one for each answer. Only the paid one
        // brought its 40 spins.
        Assert.Equal((2, 2, 40), (asked, world.Client.CountRequests("games/buyJumboJackpotSpins"), JackpotOf(JumboGame).Jumbo!.RemainingSpins));

        // A cart that can't be had says so.
        world.Faults.Add(new Fault("games/buyJumboJackpotSpins") { Times = 1, Body = """{"status":403,"errors":[{"code":403,"message":"no"}]}""" });
        // Called directly, because the screen has left its buy view by now and offers no button to
        // tap.
        Jumbo.BuySpinsAsync(JackpotOf(JumboGame).Jumbo!);
        Wait<Source.Components.Scenes.ErrorScene>();
    }

    [Theory]
    [InlineData(JokerGame, 3, 10, "3/10")]
    [InlineData(JokerGame, 0, 10, "")]
    public void TheRowAboveTheGameCountsItsOwnSpins(string game, int left, int total, string expected)
    {
        using var world = new PlayerWorld(1, typeof(Joker));
        var row = SceneFiles.Instantiate("jackpot-joker/prefabs/barrow", App.Instance.Scenes.LobbyScene!.Scene!.Roots[0]).GetComponent<JackpotBarRowBase>() as JokerJackpotBarRow;
        row!.SetJackpot(game, 0, 0);
        // The row was set up with 0 of 0 spins and has to follow this change of the game data by
        // itself. With no spins left it shows nothing instead of 0/10.
        App.Instance.Data.Games.SetJokerJackpot(new JackpotJoker { Game = game, RemainingSpins = left, TotalSpins = total });
        Assert.Equal(expected, row.spinCount!.Value);
    }
}
