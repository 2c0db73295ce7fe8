/*
 * Runs tweens on a box or a plain number in frames of fixed length and compares values and
 * callbacks at chosen moments. Most tests pass time through Pass and use linear easing, so the
 * expected value follows from the elapsed share of the duration. Callbacks write to a list, which
 * shows their order and number. Sequences, paths, punches, and animations written in scene files
 * are covered as well.
 */
using System.Numerics;
using Engine;
using Tests.Engine;

namespace Tests.Tweens;

public class TweenTests : WorldTest
{
    private readonly List<string> _calls = [];
    private readonly Box _box;

    public TweenTests() => _box = new SceneObject("box").Box;

    /// <summary>
    /// Frames last 0.1 seconds, so Pass(0.4) runs four. Rounding keeps a product just below a whole
    /// number from losing a frame.
    /// </summary>
    private static void Pass(double seconds) => Frames((int)Math.Round(seconds * 10), 0.1);

    [Fact]
    public void ATweenStartsAfterItsDelayFromWhereItStandsAndEndsExactly()
    {
        var tween = _box.MoveTo(new Vector2(10, 0), 1).SetEase(Ease.Linear).SetDelay(0.5)
            .OnStart(() => _calls.Add("start")).OnLoop(() => _calls.Add("loop")).OnComplete(() => _calls.Add("complete")).OnKill(() => _calls.Add("kill"));
        // Moved after the tween was made. Halfway, Y is 2, between 4 and 0, so the starting place
        // is read when the delay ends and not at creation.
        _box.AnchoredPosition = new Vector2(0, 4);
        Pass(0.4);
        Assert.Equal((0, true), (_calls.Count, tween.IsPlaying));
        Pass(0.6);
        Assert.Equal(5, _box.AnchoredPosition.X, 0.2);
        Assert.Equal(2, _box.AnchoredPosition.Y, 0.2);
        Pass(2);
        Assert.Equal(new Vector2(10, 0), _box.AnchoredPosition);
        // A tween with a single run reports a loop too, and one that isn't kept is killed right
        // after completing.
        Assert.Equal(["start", "loop", "complete", "kill"], _calls);
    }

    /// <summary>
    /// After 1.4 seconds the second run is at 0.4: Restart gives 4, Yoyo 10 - 4 = 6, Incremental 10
    /// + 4 = 14. Yoyo's third run goes forward again, so it ends at 10.
    /// </summary>
    [Theory]
    [InlineData(LoopKind.Restart, 4, 4, 10)]
    [InlineData(LoopKind.Yoyo, 6, 4, 10)]
    [InlineData(LoopKind.Incremental, 14, 24, 30)]
    public void LoopsRepeatInTheirWay(LoopKind kind, float second, float third, float end)
    {
        float value = 0;
        var tween = Tween.Count(0f, 10f, 1, v => value = v).SetEase(Ease.Linear).SetLoops(3, kind);
        Pass(1.4);
        Assert.Equal(second, value, 0.01);
        Assert.Equal(1, tween.CompletedLoops);
        Pass(1);
        Assert.Equal(third, value, 0.01);
        Pass(1);
        Assert.Equal((end, true), (value, tween.IsComplete));
    }

    [Fact]
    public void AKeptTweenIsPlayedBackwardsRewoundAndRestarted()
    {
        // Keep lets the tween outlive its completion; the rest of the test plays the same one
        // again.
        var tween = _box.MoveXTo(10, 1).From(0).SetEase(Ease.Linear).SetDelay(1).Keep().OnComplete(() => _calls.Add("complete"));
        tween.Complete();
        // Completing a finished tween changes nothing, so the callback count stays at 1.
        tween.Complete();
        Assert.Equal((10f, true, false, 1), (_box.AnchoredPosition.X, tween.IsComplete, tween.IsPlaying, _calls.Count));
        tween.PlayBackwards();
        Pass(0.5);
        Assert.Equal(5, _box.AnchoredPosition.X, 0.01);
        Pass(0.6);
        Assert.Equal((0f, false, false), (_box.AnchoredPosition.X, tween.IsComplete, tween.IsPlaying));

        tween.Restart();
        // Restart waits out the delay of 1 second again: at 0.9 the box hasn't moved, and at 2.1
        // the run is over.
        Pass(0.9);
        Assert.Equal((0f, true), (_box.AnchoredPosition.X, tween.IsPlaying));
        Pass(1.2);
        Assert.Equal((10f, 2), (_box.AnchoredPosition.X, _calls.Count));
        tween.Restart(withDelay: false);
        Pass(0.5);
        Assert.Equal(5, _box.AnchoredPosition.X, 0.01);
        tween.Rewind();
        Pass(1);
        Assert.Equal((0f, false), (_box.AnchoredPosition.X, tween.IsPlaying));
    }

    [Fact]
    public void TweensAreFoundByTargetAndIdAndEndSilentlyWithTheirTarget()
    {
        var group = _box.SceneObject.AddComponent<CanvasGroup>();
        var fade = group.FadeTo(0, 1).SetId("fade");
        var move = _box.MoveXTo(5, 1).OnKill(() => _calls.Add("moved"));
        var other = new SceneObject("other").Box.ScaleTo(2, 1).OnKill(() => _calls.Add("killed"));
        Assert.Equal([fade], Tween.Find(group));
        // Asking by object also finds the tweens of its components, here the group's and the
        // box's.
        Assert.Equal([fade, move], Tween.Find(_box.SceneObject));

        Tween.CompleteAll("fade");
        Assert.Equal(0, group.Alpha);
        Tween.KillAll(other.Target!);
        _box.SceneObject.Destroy();
        Pass(0.1);
        // Killing by target calls OnKill, but destroying the target ends its tweens silently, so
        // "moved" is missing.
        Assert.Equal(["killed"], _calls);
        Assert.True(move.IsKilled);
    }

    [Fact]
    public void OnlyUnscaledTweensRunWhileTimeStandsStill()
    {
        float scaled = 0, unscaled = 0;
        Tween.Count(0f, 1f, 1, v => scaled = v);
        Tween.Count(0f, 1f, 1, v => unscaled = v).SetUnscaled();
        Time.Scale = 0;
        Pass(1.2);
        Assert.Equal((0f, 1f), (scaled, unscaled));
    }

    [Fact]
    public void ASequencePlaysItsPartsInOrderAndAgain()
    {
        new Sequence()
            .Append(_box.MoveXTo(10, 1).SetEase(Ease.Linear))
            .Join(_box.ScaleTo(2, 0.5))
            .AppendCall(() => _calls.Add($"at {_box.AnchoredPosition.X}"))
            .AppendPause(1)
            .Append(_box.MoveXTo(0, 1).SetEase(Ease.Linear))
            .SetLoops(2).OnComplete(() => _calls.Add("end"));
        // One round lasts 1 + 1 + 1 = 3 seconds. The stops at 0.5, 2.5, 3.5 and 5.5 each fall in
        // the middle of a move, out or back, in both rounds.
        foreach (double pause in new[] { 0.5, 2, 1, 2 })
        {
            Pass(pause);
            Assert.Equal(5, _box.AnchoredPosition.X, 0.01);
            Assert.Equal(2, _box.LocalScale.X, 0.01);
        }
        Pass(1);
        Assert.Equal(0, _box.AnchoredPosition.X);
        // The call runs with the move exactly at its end, once a round; "end" comes only after the
        // second.
        Assert.Equal(["at 10", "at 10", "end"], _calls);
    }

    [Fact]
    public void PunchesAndShakesComeBackToRest()
    {
        _box.LocalRotation = new Vector3(0, 0, 30);
        float most = 1, least = 1, widest = 0;
        _box.PunchScale(new Vector3(0.1f), 1, vibrato: 0, elasticity: 0)
            .OnStep(() => (most, least) = (Math.Max(most, _box.LocalScale.X), Math.Min(least, _box.LocalScale.X)));
        _box.ShakeRotation(1, new Vector3(0, 0, 5)).OnStep(() => widest = Math.Max(widest, Math.Abs(_box.LocalRotation.Z - 30)));
        Frames(70);
        // Without vibrato and elasticity the punch goes out to 1.1 and returns without swinging
        // below 1.
        Assert.Equal((1.1, 1), (Math.Round(most, 3), least));
        Assert.InRange(widest, 0.1f, 5);
        Assert.Equal((Vector3.One, new Vector3(0, 0, 30)), (_box.LocalScale, _box.LocalRotation));
    }

    [Fact]
    public void APathLeadsThroughItsPointsAtEvenSpeed()
    {
        var places = new List<Vector3>();
        _box.MoveAlong([new(100, 100, 0), new(200, 0, 0)], 2).SetEase(Ease.Linear).OnStep(() => places.Add(_box.Position));
        Pass(2.1);
        Assert.Equal(new Vector3(200, 0, 0), places[^1]);
        Assert.True(places.Min(p => Vector3.Distance(p, new Vector3(100, 100, 0))) < 0.1f);
        // Two seconds make 20 places and 19 steps between them; a shorter closing step would spoil
        // the comparison.
        var steps = places.Zip(places.Skip(1), Vector3.Distance).Take(19).ToList();
        Assert.True(steps.Max() < steps.Min() * 1.1f);
    }

    [Fact]
    public void RunningTweensAllocateNothing()
    {
        for (int i = 0; i < 100; i++)
        {
            _box.MoveTo(new Vector2(i, 5), 100).SetEase(Ease.InOutElastic);
            _box.PunchScale(Vector3.One, 100);
        }
        // The first frames may still allocate while code is compiled and lists grow, so measuring
        // starts after them. The tweens last 100 seconds, so none ends meanwhile.
        Frames(10);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Frames(10);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    [Fact]
    public void AnimationsOfSceneFilesPlayByThemselvesOrById()
    {
        SceneFiles.Source = new Scenes.TextSource(("test/it", """
            <template>
              <box size="10" pos="0 50">
                <TweenAnimation from="0 10" duration="1" ease="linear" />
                <TweenAnimation id="exit" kind="scale" to="0" duration="1" ease="linear" />
              </box>
            </template>
            """));
        var root = SceneFiles.Instantiate("test/it");
        var exit = root.GetComponents<TweenAnimation>()[1].Tween!;
        // The from value is in place before a frame has run; after half a second the box is midway
        // between 10 and 50, at 30.
        Assert.Equal(10, root.Box.AnchoredPosition.Y);
        Pass(0.5);
        Assert.Equal(30, root.Box.AnchoredPosition.Y, 0.01);
        Pass(1);
        // The animation with an id hasn't started by itself: scale is still 1 until Restart is
        // called.
        Assert.Equal((50f, 1f, false), (root.Box.AnchoredPosition.Y, root.Box.LocalScale.X, exit.IsPlaying));
        exit.Restart();
        Pass(1.2);
        Assert.Equal((0f, true), (root.Box.LocalScale.X, exit.IsComplete));
        SceneFiles.Source = null;
    }
}
