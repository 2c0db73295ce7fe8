using Engine;
using Source.Components.Common;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Data;
using Source.Features.LevelUp.Components;
using Source.Features.LevelUp.Scenes;
using Tests.Core;
using Tests.Play;

namespace Tests.Features;

public class LevelUpTests
{
    private static List<RewardHelper.LevelUpRewardParams> Cards => [new() { slug = "Chips", amount = 150_000 }, new() { slug = "joker", amount = 2 }];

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
        scene.onRewardsDisplayed.Add(() => allShown = true);

        ScriptedInput.Click(scene.background!.Box);
        ClientWorld.RunFrame();
        Assert.False(scene.IsClosing);

        ClientWorld.RunUntil(() => allShown);
        Assert.Equal(["150 000", "2"], scene.rewardHolder!.GetComponentsInChildren<LevelUpReward>().Select(card => card.rewardSubtitle!.Value));
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame(0.05);
        Assert.StartsWith("150 000 ", scene.chipsAmount!.Value);

        ScriptedInput.Click(scene.background!.Box);
        ClientWorld.RunUntil(() => !App.Instance.Scenes.IsPopUpVisible());
    }

    [Fact]
    public void WhateverClosesALevelUpItsNewsArrive()
    {
        using var world = new PlayWorld();
        Open<LevelUpScene>("levelup/scenes/levelup");
        world.Client.Clock.Advance(TimeSpan.FromSeconds(10));
        int before = world.Client.CountRequests("heartbeat");
        App.Instance.Scenes.CloseAllPopupScenes();
        ClientWorld.RunUntil(() => world.Client.CountRequests("heartbeat") > before);
    }

    [Fact]
    public void TheHighestLevelListsItsRewards()
    {
        using var world = new PlayWorld();
        var scene = Open<MaxLevelScene>("levelup/scenes/maxlevel");
        Assert.Equal(["chips", "joker"], scene.rewardGroupTransform!.GetComponentsInChildren<RewardItem>().Select(item => item.Reward!.Key));
    }
}
