/*
 * Checks how a new level is celebrated, in a client that plays against its own backend. Some tests
 * open a screen directly through Open, with level 28 and the rewards in Cards. Others hand
 * messages to PayloadParser, as if the server had sent them, and watch which screens the client
 * shows, in what order and with which cards. Frames are run by hand, so the tests decide how much
 * time an animation gets.
 */
using Engine;
using Newtonsoft.Json.Linq;
using Source.Components.Common;
using Source.Core;
using Source.Core.Network.Socket;
using Source.Core.SceneManagement;
using Source.Data;
using Source.Features.LevelUp.Components;
using Source.Features.LevelUp.Scenes;
using Tests.Core;
using Tests.Play;

namespace Tests.Features;

public class LevelUpTests
{
    /// <summary>
    /// Builds a new list at each read, so no test can pass changed cards on to another.
    /// </summary>
    private static List<RewardHelper.LevelUpRewardParams> Cards => [new() { slug = "Chips", amount = 150_000 }, new() { slug = "joker", amount = 2 }];

    /// <summary>
    /// Waits with a time step of 0, so that loading does not use up any of the animation. That is
    /// why the first test can still read a chip count of 0.
    /// </summary>
    private static T Open<T>(string address) where T : SceneController
    {
        App.Instance.Scenes.ShowPopupScene(address, new SceneParameter { ["level"] = 28, ["rewardParams"] = Cards });
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<T>() is { Loader.ActiveSkinablesPreloaded: true }, 0);
        return ClientWorld.FindScreen<T>()!;
    }

    [Fact]
    public void ALevelUpCountsTheChipsShowsItsCardsAndClosesByATap()
    {
        using var world = new PlayWorld();
        var scene = Open<LevelUpScene>("levelup/scenes/levelup");
        Assert.Equal("28", scene.levelText!.Value);
        Assert.StartsWith("0 ", scene.chipsAmount!.Value);
        bool allShown = false;
        // Added before any time passes, otherwise the signal could come unheard.
        scene.onRewardsDisplayed.Add(() => allShown = true);

        // A tap while the rewards are still being shown must not close the screen; the same tap
        // further down does.
        ScriptedInput.Click(scene.background!.Box);
        ClientWorld.RunFrame();
        Assert.False(scene.IsClosing);

        ClientWorld.RunUntil(() => allShown);
        Assert.Equal(["150 000", "2"], scene.rewardHolder!.GetComponentsInChildren<LevelUpReward>().Select(card => card.rewardSubtitle!.Value));
        // Twenty frames of 0.05 make one second, in which the chip count runs to its end.
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame(0.05);
        Assert.StartsWith("150 000 ", scene.chipsAmount!.Value);

        ScriptedInput.Click(scene.background!.Box);
        ClientWorld.RunUntil(() => !App.Instance.Scenes.IsPopUpVisible());
    }

    [Fact]
    public void LevelsThatWaitForTheEndOfAContestAreCelebratedTogether()
    {
        using var world = new PlayWorld();
        var conductor = App.Instance.Scenes.Conductor;
        // Holds celebrations back as a contest would, until the matching call with false lets them
        // go.
        conductor.Follow(this, true);
        foreach (var (level, chips, game) in new[] { (3, 5_000, "koi-garden"), (4, 7_000, "clover-lane") })
            new PayloadParser().ParseMessage(JObject.FromObject(new
            {
                payload = new { user = new { level, levelUp = new { newLevel = level,
                    cards = new { newCards = new object[] { new { type = "Reward", slug = "chips", amount = chips }, new { type = "Feature", slug = game } } } } } },
            }));
        conductor.Follow(this, false);
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<LevelUpScene>() is { Loader.ActiveSkinablesPreloaded: true });
        var scene = ClientWorld.FindScreen<LevelUpScene>()!;
        // Four rewards arrive but three cards remain: the chips are added up, 5 000 + 7 000 = 12
        // 000, and the two games keep a card each. The level shown is the last one, 4.
        ClientWorld.RunUntil(() => scene.rewardHolder!.GetComponentsInChildren<LevelUpReward>().Count == 3);
        Assert.Equal(("4", "12 000"), (scene.levelText!.Value, scene.rewardHolder!.GetComponentsInChildren<LevelUpReward>()[0].rewardSubtitle!.Value));
    }

    [Fact]
    public void ALevelThatIsReachedWhileTheLastOneIsCelebratedIsCelebratedNext()
    {
        using var world = new PlayWorld();
        // The second message comes while the screen for level 3 is still open. The wait inside the
        // loop is then met by that old screen, so the proof lies in the wait after the loop.
        foreach (int level in (int[])[3, 4])
        {
            new PayloadParser().ParseMessage(JObject.FromObject(new { payload = new { user = new { level, levelUp = new { newLevel = level } } } }));
            ClientWorld.RunUntil(() => ClientWorld.FindScreen<LevelUpScene>() is { Loader.ActiveSkinablesPreloaded: true });
        }
        // No screen may exist between the two celebrations, hence the null check.
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<LevelUpScene>()?.levelText!.Value == "4", 0.1);
    }

    [Fact]
    public void WhateverClosesALevelUpItsNewsArrive()
    {
        using var world = new PlayWorld();
        Open<LevelUpScene>("levelup/scenes/levelup");
        world.Client.Clock.Advance(TimeSpan.FromSeconds(10));
        int before = world.Client.CountRequests("heartbeat");
        // Closes the popup from outside, without the tap on which the news could otherwise depend.
        App.Instance.Scenes.CloseAllPopupScenes();
        ClientWorld.RunUntil(() => world.Client.CountRequests("heartbeat") > before);
    }

    [Fact]
    public void TheHighestLevelListsItsRewards()
    {
        using var world = new PlayWorld();
        var scene = Open<MaxLevelScene>("levelup/scenes/maxlevel");
        // The card was given as Chips and is expected as chips: the reward's key is in lower case.
        Assert.Equal(["chips", "joker"], scene.rewardGroupTransform!.GetComponentsInChildren<RewardItem>().Select(item => item.Reward!.Key));
    }
}
