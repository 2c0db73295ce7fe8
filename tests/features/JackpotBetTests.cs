/*
 * Checks the choice of a bet in jackpot games through the running client against a test backend.
 * Choose starts a game and waits for its bet scene, and Chips reads the bet options found in that
 * scene. One test follows a clicked bet until the game reports it. The other rewrites the server's
 * answer to see how an active jackpot marks and locks the bets.
 */
using Backend.Core;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Features.JackpotBet;
using Tests.Core;
using Tests.Play;
using static Tests.Features.PlayerWorld;

namespace Tests.Features;

public class JackpotBetTests
{
    private static List<BetOption> Chips(BetSelectScene scene) => scene.SceneObject.GetComponentsInChildren<BetOption>();

    private static BetSelectScene Choose(string game)
    {
        App.Instance.Data.Games.Play(game);
        return Wait<BetSelectScene>();
    }

    [Theory]
    [InlineData("carnival-noir", "BetSelect", 0)]
    [InlineData("midnight-orchard", "JackpotBetSelect", 1)]
    [InlineData("dragon-lantern", "TripleJackpotBetSelect", 3)]
    [InlineData("sugar-fiesta", "MegaJackpotBetSelect", 1)]
    public void TheChosenBetStandsInTheGame(string game, string screen, int jackpots)
    {
        using var world = new PlayWorld();
        var scene = Choose(game);
        Assert.EndsWith(screen.ToLowerInvariant(), scene.Name.ToLowerInvariant());
        // A prefab that is no JackpotBetSelect makes the cast null and so counts as 0, which is
        // how the plain screen of carnival-noir passes. Displays without a jackpot are not
        // counted.
        Assert.Equal(jackpots, (scene.betSelectPrefab as JackpotBetSelect)?.jackpotAmountDisplays.Count(display => display.Jackpot != null) ?? 0);

        long? told = null;
        // Subscribed before the click so that the report can't be missed; ??= keeps the first bet,
        // whatever follows.
        App.Instance.Data.Games.GameRoundBetReceived += bet => told ??= bet;
        var chip = Chips(scene)[0];
        ScriptedInput.Click(chip.Box);
        RunUntil(() => told != null && App.Instance.Scenes.IsPlaySceneActive);
        Assert.Equal(chip.label!.Value, told!.Value.ToChipString());
    }

    /// <summary>A jackpot from 500 on for players of level 10, and bets of 100, 200, 500 and 1000.</summary>
    [Theory]
    [InlineData(true, 8, ",,locked,locked")]
    [InlineData(true, 10, ",,jackpot,jackpot")]
    [InlineData(false, 8, ",,,")]
    public void BetsThatPlayForTheJackpotShowItAndWaitForThePlayersLevel(bool isActive, int level, string expected)
    {
        using var world = new PlayerWorld(level);
        world.Faults.Add(new Fault("play")
        {
            Spoil = text =>
            {
                var answer = JObject.Parse(text);
                answer["gameSession"]!["suggestedBetSizes"] = new JArray(100, 200, 500, 1000);
                // The jackpot needs a bet of 500 and level 10, so of the four sizes just the last
                // two can be marked or locked.
                var jackpot = answer["gameSession"]!["jackpots"]![0]!;
                (jackpot["active"], jackpot["minBetAmount"], jackpot["minUserLevel"]) = (isActive, 500, 10);
                return answer.ToString();
            },
        });
        var scene = Choose("midnight-orchard");
        RunUntil(() => Chips(scene).Count == 4);
        // The limit of 2 cuts at the first underscore and keeps the rest whole: x_button_locked
        // becomes x and button_locked, which reads as locked.
        Assert.Equal(expected, string.Join(',', Chips(scene).Select(chip => chip.buttonImage!.Address.Split('_', 2) switch
        {
            [_, "button_locked"] => "locked",
            [_, "button"] => "jackpot",
            _ => "",
        })));
        Assert.Equal(expected.Split(',').Select(state => state != "locked"), Chips(scene).Select(chip => chip.Interactable));
        Assert.Equal(isActive && level < 10, ((JackpotBetSelect)scene.betSelectPrefab!).levelHint!.SceneObject.ActiveSelf);
    }
}
