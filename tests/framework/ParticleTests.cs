/*
 * Runs the particle animators frame by frame with fixed time steps and compares positions, visible
 * coins and callbacks with values worked out by hand. Make builds an animator whose coins live in
 * a pool below the shared holder; Seen picks the active ones, which are those in flight. The
 * callbacks write to one list, so their order can be checked as well. The last test uses the pool
 * directly, without an animator.
 */
using System.Numerics;
using Engine;
using Source.Components.Misc;
using Source.Components.Particles;
using Tests.Engine;

namespace Tests.Framework;

public class ParticleTests : WorldTest
{
    /// <summary>
    /// 600 high, so its edges lie at 300 and -300 around the middle; the falling and fountain tests
    /// depend on these numbers.
    /// </summary>
    private readonly Box _holder = new SceneObject("holder").Box;
    private readonly List<string> _calls = [];

    public ParticleTests() => _holder.Size = new Vector2(400, 600);

    private static AnimationParticle MakeTemplate()
    {
        var template = new SceneObject("coin");
        template.Box.Size = new Vector2(50);
        // The opacity test reads its value from this group.
        template.AddComponent<CanvasGroup>();
        return template.AddComponent<AnimationParticle>();
    }

    /// <summary>Ten particles, one in each frame, of which each flies for a second.</summary>
    private T Make<T>(Action<T>? set = null) where T : AnimatorEngine, new()
    {
        var thing = new SceneObject("animator");
        // Inactive while the fields are set, so that the component wakes with its holder and
        // template in place. The one frame after activation is enough to fill the pool.
        thing.SetActive(false);
        var animator = thing.AddComponent<T>();
        (animator.holder, animator.targetPrefab, animator.speedRange) = (_holder, MakeTemplate(), Vector2.One);
        animator.particleData.interpolatePosition = InterpolationType.Lerp;
        animator.onStart.Add(() => _calls.Add("start"));
        animator.onComplete.Add(() => _calls.Add("complete"));
        animator.onKill.Add(() => _calls.Add("kill"));
        set?.Invoke(animator);
        thing.SetActive(true);
        Frames(1);
        return animator;
    }

    private AnimationParticle[] Seen => [.. _holder.SceneObject.Children.Where(child => child.ActiveSelf).Select(child => child.GetComponent<AnimationParticle>()!)];

    [Theory]
    [InlineData(typeof(FallingAnimation))]
    [InlineData(typeof(FountainAnimation))]
    [InlineData(typeof(ParticlesEmitter))]
    public void AnAnimatorIsPausedResumedKilledAndLooped(Type kind)
    {
        var animator = kind == typeof(FallingAnimation) ? Make<FallingAnimation>()
            : kind == typeof(FountainAnimation) ? (AnimatorEngine)Make<FountainAnimation>()
            : Make<ParticlesEmitter>();
        Assert.Equal((true, 10, 0), (animator.IsPoolFilled, _holder.SceneObject.Children.Count, Seen.Length));
        animator.Play();
        // One coin starts in each frame, so four frames show four.
        Frames(4, 0.05);
        Assert.Equal(4, Seen.Length);

        animator.Pause();
        var places = Seen.Select(coin => coin.Box.AnchoredPosition).ToArray();
        // Two seconds are longer than a whole flight, so a coin that was not really paused would
        // have moved or vanished.
        Frames(40, 0.05);
        Assert.Equal(places, Seen.Select(coin => coin.Box.AnchoredPosition));
        animator.Play();
        Frames(10, 0.05);
        Assert.Equal((10, true), (Seen.Length, animator.IsPlaying));
        // The last coin has landed by now. Resuming after the pause did not report a second start.
        Frames(40, 0.05);
        Assert.Equal((0, false), (Seen.Length, animator.IsPlaying));
        Assert.Equal(["start", "complete"], _calls);

        (animator.loopAnimation, animator.loopDelay) = (true, 1);
        animator.Play();
        // Ten coins start within half a second and fly for one, so all have landed after 1.6
        // seconds. At 2.1 seconds the loop delay of one second is still running, and at 2.8 the
        // next round is in the air.
        Frames(32, 0.05);
        Assert.Equal((0, true), (Seen.Length, animator.IsPlaying));
        Frames(10, 0.05);
        Assert.Empty(Seen);
        Frames(14, 0.05);
        Assert.InRange(Seen.Length, 1, 10);
        animator.Kill();
        // Three seconds exceed the loop delay, so a killed loop would show itself if it went on.
        // The coins return to the pool and are not destroyed.
        Frames(60, 0.05);
        Assert.Equal((0, false, 10), (Seen.Length, animator.IsPlaying, _holder.SceneObject.Children.Count));
        // Between rounds a loop reports neither completion nor a new start.
        Assert.Equal(["start", "complete", "start", "kill"], _calls);

        animator.Play();
        Frames(5, 0.05);
        Assert.Equal(5, Seen.Length);
        // The coins are children of the holder, not of the animator, and still have to disappear
        // with it.
        animator.SceneObject.Destroy();
        Assert.Empty(Seen);
    }

    [Fact]
    public void AStartIsDelayedOnceAndAKillForgetsIt()
    {
        var animator = Make<ParticlesEmitter>(a => a.startDelay = 1);
        animator.Play();
        // The second call comes during the delay and must not begin another one.
        animator.Play();
        Frames(15, 0.05);
        Assert.Empty(_calls);
        animator.Kill();
        // Together with the 0.75 seconds before the kill this passes the delay of one second, so a
        // start that had not been forgotten would appear in the list. The next start waits its
        // full second again.
        Frames(15, 0.05);
        animator.Play();
        Frames(25, 0.05);
        Assert.Equal(["kill", "start"], _calls);
    }

    [Fact]
    public void AParticleFollowsItsPathScaleTurnAndOpacity()
    {
        // Without transforms the path comes from the two points given to Play. A single coin makes
        // it possible to follow the same object through both flights.
        var animator = Make<ParticlesEmitter>(a =>
        {
            (a.spawnCount, a.useTransforms) = (1, false);
            a.particleData.scaleData = new(Vector3.One, new(3), default, default);
            a.particleData.opacityData = new(1, 0, 0, 0);
            (a.particleData.interpolateScale, a.particleData.interpolateOpacity) = (InterpolationType.Lerp, InterpolationType.Lerp);
        });
        animator.Play(new Vector2(0, 0), new Vector2(100, 40));
        // With an even curve a quarter of the way is done in half the time.
        Frames(5, 0.1);
        var coin = Assert.Single(Seen);
        // A quarter of the way from (0, 0) to (100, 40) is (25, 10), from scale 1 to 3 it is 1.5,
        // and from opacity 1 to 0 it is 0.75.
        Assert.Equal((25, 10, 1.5f, 0.75f), (MathF.Round(coin.Box.AnchoredPosition.X, 3), MathF.Round(coin.Box.AnchoredPosition.Y, 3),
            coin.Transform.LocalScale.X, coin.GetComponent<CanvasGroup>()!.Alpha));

        animator.Kill();
        animator.PlayTowards(new Vector2(-80, 0));
        Frames(10, 0.1);
        Assert.Equal(-80, coin.Box.AnchoredPosition.X, 0.01);
        Frames(2, 0.1);
        // Without an interpolation for the position there is no path, so playing is refused.
        animator.particleData.interpolatePosition = InterpolationType.None;
        animator.PlayTowards(Vector2.One);
        Assert.False(animator.IsPlaying);
    }

    [Fact]
    public void CoinsFallFromAboveTheHolderToBelowItAndAreThrownUpToItsLowerEdge()
    {
        Make<FallingAnimation>().Play();
        // A tiny step shows the coin where it starts: 375 is 75 above the upper edge of the
        // holder. The next step completes the second and brings it as far below the lower edge.
        Frames(1, 0.0001);
        var coin = Seen[0];
        Assert.Equal(375, coin.Box.AnchoredPosition.Y, 0.01);
        Frames(1, 0.9999);
        Assert.Equal(-375, coin.Box.AnchoredPosition.Y, 0.1);
        // Lets the other coins land, since the fountain uses the same holder and Single below
        // accepts just one visible coin.
        Frames(20, 0.1);

        Make<FountainAnimation>(a => a.moveEase = new Curve(Vector2.One)).Play();
        Frames(1, 0.5);
        coin = Seen.Single();
        Assert.InRange(coin.Box.AnchoredPosition.Y, 100, 200);
        Frames(1, 0.5);
        Assert.Equal(-300, coin.Box.AnchoredPosition.Y, 0.1);
    }

    [Fact]
    public void APoolGrowsOnlyWhenItMayAndTakesBackOnlyItsOwn()
    {
        var template = MakeTemplate();
        var pool = new PrefabPool<AnimationParticle>(template, _holder.SceneObject, 1, isDynamicSize: true, usePreGeneratedChildren: false);
        // The first call takes the coin made in advance, the second finds the pool empty and makes
        // it grow. Count tells how many are waiting, not how many exist.
        var (first, second) = (pool.Spawn()!, pool.Spawn()!);
        Assert.Equal(("coin-[Start-Gen]", "coin-[Extra-Gen]", 0), (first.SceneObject.Name, second.SceneObject.Name, pool.Count));
        Assert.False(pool.Dispose(template));
        Assert.True(template.SceneObject.ActiveSelf);
        Assert.True(pool.Dispose(first));
        Assert.False(pool.Dispose(first));
        // Brings back the second coin, which was still out, so both are waiting.
        pool.ResetPool();
        Assert.Equal((2, 0), (pool.Count, Seen.Length));

        // Creates none itself but adopts the two coins that the first pool left below the holder.
        var fixedPool = new PrefabPool<AnimationParticle>(template, _holder.SceneObject, 0, isDynamicSize: false, usePreGeneratedChildren: true);
        Assert.Equal(2, fixedPool.Count);
        // A coin destroyed from outside is skipped when spawning. After the remaining one the pool
        // is empty, and as it may not grow it returns null.
        second.SceneObject.Destroy();
        Assert.Same(first, fixedPool.Spawn());
        Assert.Null(fixedPool.Spawn());
    }
}
