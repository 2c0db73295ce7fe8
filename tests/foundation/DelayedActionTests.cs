/*
 * Checks timers that belong to a component: how often they run, how they are replaced or cleared,
 * and what ends them; the last test covers ActionWaiter. Tests start timers on `_me`, advance with
 * Frames and compare `_runs`. Some callbacks add 10, 100 or 1000 instead of one, so the sum tells
 * which of them ran. xUnit makes a new instance for each test, so the count starts at zero.
 */
using Engine;
using Source.Utils;
using Tests.Engine;

namespace Tests.Foundation;

public class DelayedActionTests : WorldTest
{
    private sealed class Owner : Component;

    private readonly Component _me;
    private int _runs;

    public DelayedActionTests() => _me = new SceneObject("me").AddComponent<Owner>();

    private void Count() => _runs++;

    /// <summary>
    /// Counts are taken after 0.9, 1.1 and 10.1 seconds. An instant run comes on top of the loops,
    /// and -1 loops without end: 1 + 10 = 11.
    /// </summary>
    [Theory]
    [InlineData(1, false, 0, 1, 1)]
    [InlineData(1, true, 1, 2, 2)]
    [InlineData(0, true, 1, 1, 1)]
    [InlineData(3, false, 0, 1, 3)]
    [InlineData(-1, true, 1, 2, 11)]
    public void ActionsRunOnceEveryDelay(int loops, bool instant, int atOnce, int afterOneDelay, int atLast)
    {
        _me.DelayAction(Count, 1, loops, instant);
        Frames(1, 0.9);
        Assert.Equal(atOnce, _runs);
        Frames(1, 0.2);
        Assert.Equal(afterOneDelay, _runs);
        Frames(9, 1);
        Assert.Equal(atLast, _runs);
    }

    [Fact]
    public void NameAllowsOneTimerForEachOwner()
    {
        var other = new SceneObject("other").AddComponent<Owner>();
        int others = 0;
        _me.DelayActionWithId("tick", () => _runs += 100, 1);
        other.DelayActionWithId("tick", () => others++, 1);
        // Replaces the owner's first "tick", so the 100 is never added, while the other owner's
        // timer of the same name goes on. One run at once and two loops make 3.
        _me.DelayActionWithId("tick", Count, 1, 2, instant: true);
        Frames(5, 1);
        Assert.Equal((3, 1), (_runs, others));

        // Instant without a number of loops runs once right away and leaves no timer to return: 3
        // + 1 = 4.
        Assert.Null(_me.DelayActionWithId("tick", Count, 1, instant: true));
        Frames(2, 1);
        Assert.Equal(4, _runs);
    }

    [Fact]
    public void ClearedTimersNeverRun()
    {
        _me.DelayAction(Count, 1);
        Frames(2, 1);
        _me.DelayAction(Count, 1);
        // One timer is cleared by its callback and the next by its name; the count stays at the
        // single run from before.
        _me.ClearDelayedAction(Count);
        _me.DelayActionWithId("a", Count, 1);
        _me.ClearDelayedActionWithId("a");
        Frames(2, 1);
        Assert.Equal(1, _runs);

        _me.DelayAction(Count, 1, -1);
        _me.DelayActionWithId("b", Count, 1, -1);
        // Takes both the unnamed and the named timer.
        _me.ClearAllDelayedActions();
        Frames(2, 1);
        Assert.Equal(1, _runs);
    }

    [Fact]
    public void TickerMayReplaceOrEndItselfWhileItRuns()
    {
        _me.DelayActionWithId("tick", () =>
        {
            Count();
            // The replacement has the name of the timer now running, so the endless one stops
            // after its first run: 1 + 10.
            _me.DelayActionWithId("tick", () => _runs += 10, 1);
        }, 1, -1);
        Frames(6, 1);
        Assert.Equal(11, _runs);
    }

    [Fact]
    public void TimersEndWithTheirOwner()
    {
        _me.DelayAction(Count, 1, -1);
        // Switching the owner off ends its timers for good. While it is off new ones are refused
        // with null, and switching it on revives none.
        _me.SceneObject.SetActive(false);
        Assert.Null(_me.DelayAction(Count, 1));
        _me.SceneObject.SetActive(true);
        Frames(3, 1);
        Assert.Equal(0, _runs);
    }

    [Fact]
    public void FrozenGameTimeStopsSecondsButNotFrames()
    {
        Time.Scale = 0;
        _me.DelayAction(Count, 0.1);
        _me.DelayActionNextFixedUpdate(Count);
        _me.DelayActionByFrame(() => _runs += 10);
        _me.DelayActionByFrame(() => _runs += 100, 3);
        _me.DelayActionByFrame(() => _runs += 1000, 0);
        // A wait of zero frames runs within the call itself.
        Assert.Equal(1000, _runs);
        Frames(1, 1);
        // The single frame has passed, but neither the tenth of a second nor the fixed update
        // came, as game time stands still.
        Assert.Equal(1010, _runs);
        Frames(2, 1);
        Assert.Equal(1110, _runs);
    }

    [Fact]
    public void WaiterFinishesWhenTheLastCallbackCame()
    {
        var waiter = new ActionWaiter();
        var heard = new List<string>();
        waiter.OnFinished += () => heard.Add("finished");
        waiter.OnError += id => heard.Add("refused " + id);
        var first = waiter.WaitFor<int>();
        var second = waiter.WaitFor<bool>(ok => ok);
        first(5);
        // Refused by its condition, so it still counts as outstanding and may be called again.
        // Waits are numbered from 1, hence "refused 2".
        second(false);
        second(true);
        Assert.Equal(["refused 2", "finished"], heard);
    }
}
