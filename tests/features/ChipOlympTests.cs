using Backend.Core;
using Backend.Features;
using Source.Core;
using Source.Events.ChipOlymp;
using Source.Events.ChipOlymp.Components;
using Source.Events.ChipOlymp.Network;
using Source.Events.ChipOlymp.Scenes;
using Tests.Backend;
using Tests.Core;

namespace Tests.Features;

public class ChipOlympTests
{
    [Fact]
    public void AStepThatNobodyWatchesIsToldByABanner()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        PlayerWorld.RunUntil(() => Event.Instance.IsActive);
        world.Bet(1000, 1000);
        world.Advance(FeatureHost.TimeForReels.TotalMinutes);
        PlayerWorld.RunUntil(() => global::Engine.Scene.FindAnywhere<StepNotificationPrefab>()?.chips!.Value.StartsWith("+100") == true);
    }

    /// <summary>A win below the target counts for nothing, one above it pays at once, and twelve rounds without one lead down again.</summary>
    [Fact]
    public void ALargeWinLeadsUpAndPaysAndPatienceEndsAfterTwelveRounds()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        PlayerWorld.RunUntil(() => Event.Instance.IsActive);
        App.Instance.Scenes.ShowOverlayScene(Event.LadderPath);
        var scene = PlayerWorld.Wait<Scene>();
        PlayerWorld.RunUntil(() => scene.ladder!.SceneObject.ActiveSelf);

        // The target follows the bet before it is played, already the first time.
        world.Let((host, player) =>
        {
            host.Feature<Slot>().KeepBet(player, 2500);
            host.TellBet(player, 2500);
        });
        PlayerWorld.RunUntil(() => Event.Instance.Target == 2500);

        Play(1000, 999);
        Assert.Equal(1, Step());
        long before = world.Chips;
        world.Bet(1000, 1000);
        Assert.Equal(1, Step());      // the reels still turn
        world.Advance(FeatureHost.TimeForReels.TotalMinutes);
        PlayerWorld.RunUntil(() => scene.stageUp!.SceneObject.ActiveSelf);
        Assert.Equal(before + 100, world.Chips);
        Assert.Equal(1500, Event.Instance.Target);
        // News of a fall take the place of the celebration.
        for (int i = 0; i < 12; i++) Play(2000, 0);
        PlayerWorld.RunUntil(() => scene.stageDown!.ActiveSelf && !scene.stageUp!.SceneObject.ActiveSelf);
        PlayerWorld.RunUntil(() => scene.ladder!.SceneObject.ActiveSelf);
        Assert.Equal((1, 2000), (Step(), Event.Instance.Target));
        Assert.Equal(before + 100, world.Chips);

        // Small free spins are no cheaper way up.
        world.Let((host, player) => host.TellRound(new SlotRound(player, host.Feature<Games>().All.First(), 100) { IsFree = true, Win = 400 }));
        Assert.Equal(1, Step());

        // The highest step is followed by a new ladder.
        for (int i = 0; i < 8; i++) Play(100, 100_000);
        Assert.Equal(1, Step());
        PlayerWorld.RunUntil(() => scene.stageUp!.title!.TranslationSlug == "chipolymp.top");

        // A large bet upstairs is worth no more than the small one that led there.
        before = world.Chips;
        Play(100, 100);
        Play(10_000, 100_000);
        Assert.Equal(before + 10 + 20, world.Chips);

        // After its end no way leads back to the ladder.
        scene.ShowInfo();
        PlayerWorld.Wait<InfoLayer>();
        HeartbeatTests.Beat(world.Client, "\"nothing\":0");
        PlayerWorld.RunUntil(() => !App.Instance.Scenes.IsOverlayVisible());

        void Play(long bet, long win)
        {
            world.Bet(bet, win);
            world.Advance(FeatureHost.TimeForReels.TotalMinutes);
        }

        int Step()
        {
            Assert.True(ClientWorld.Await(Event.Instance.SendGetLadderDataRequest()));
            return Event.Instance.Data!.Steps.Single(step => step.State == State.Current).Number;
        }
    }
}
