/*
 * Tests small components for layout, gestures, time and pooling, each on the screen that
 * ScreenTest provides. New makes plain objects of 100 by 100, and Authored fills in a component's
 * settings while its object is inactive. Most components act during frames, so a test changes
 * something, runs Frames and reads positions or counters; the clock and the pool also answer
 * within the call.
 */
using System.Numerics;
using Engine;
using Source.Components.Common;
using Source.Components.Layout;
using Source.Components.Misc;
using Source.Components.UI;
using Tests.Controls;

namespace Tests.Framework;

/// <summary>The small helpers for layouts, gestures and time.</summary>
public class BlockTests : ScreenTest
{
    private SceneObject New(string name = "thing", SceneObject? parent = null) => Area(parent ?? Screen.SceneObject, name, 0, 0, 100, 100).SceneObject;

    /// <summary>An object whose component had its settings before it came to life.</summary>
    private SceneObject Authored<T>(Action<T> set) where T : Component, new()
    {
        var made = New();
        made.SetActive(false);
        set(made.AddComponent<T>());
        made.SetActive(true);
        return made;
    }

    /// <summary>
    /// Places are the left and top edges of the cells, in the order of the children. Five cells
    /// from the upper right fill one line at 20, 10 and 0; the two left over need 20 of the 30 in
    /// width, so 5 stays free on each side and they stand at 15 and 5.
    /// </summary>
    [Theory]
    [InlineData(GridCorner.UpperLeft, GridAxis.Horizontal, 7, "0,0 10,0 20,0 0,10 10,10 20,10 10,20")]
    [InlineData(GridCorner.UpperRight, GridAxis.Horizontal, 5, "20,0 10,0 0,0 15,10 5,10")]
    [InlineData(GridCorner.LowerLeft, GridAxis.Vertical, 4, "0,20 0,10 0,0 10,10")]
    [InlineData(GridCorner.UpperLeft, GridAxis.Horizontal, 6, "0,0 10,0 20,0 0,10 10,10 20,10")]
    public void ALastLineThatIsNotFullStandsInTheMiddle(GridCorner corner, GridAxis axis, int count, string places)
    {
        // The parent has just the room the lines need: (count + 2) / 3 rounds up, so seven cells
        // get three lines and a height of 30. Its pivot in the upper left corner makes places
        // count from there.
        var parent = New();
        (parent.Box.Pivot, parent.Box.Size) = (new Vector2(0, 1), axis == GridAxis.Horizontal ? new Vector2(30, (count + 2) / 3 * 10) : new Vector2(20, 30));
        var grid = parent.AddComponent<CenteredGridLayoutGroup>();
        (grid.CellSize, grid.StartCorner, grid.StartAxis, grid.ChildAlignment) = (new Vector2(10), corner, axis, TextAnchor.MiddleCenter);
        (grid.Constraint, grid.ConstraintCount) = (axis == GridAxis.Horizontal ? GridConstraint.FixedColumnCount : GridConstraint.FixedRowCount, 3);
        for (int i = 0; i < count; i++) New("cell", parent);
        Frames(1);
        // Cells are 10 wide and y points upwards, so a first cell with its centre at 5, -5 is
        // written as 0,0. The invariant format keeps the decimal point in all cultures.
        Assert.Equal(places, string.Join(' ', parent.Children.Select(child =>
            FormattableString.Invariant($"{child.Box.LocalPosition.X - 5:0.#},{0 - child.Box.LocalPosition.Y - 5:0.#}"))));
    }

    [Fact]
    public void QuickTapsCountOnceUntilThePlayerPauses()
    {
        int heard = 0;
        var taps = New().AddComponent<MultiTapComponent>();
        taps.onMultiTap.Add(() => heard++);
        var counts = new List<int>();
        // The second tap comes after 0.2 and counts, the third belongs to the same series and adds
        // nothing. The pause of 0.5 begins a new series, whose second tap is heard again.
        foreach (double pause in new[] { 0.5, 0.2, 0.1, 0.5, 0.2 })
        {
            Frames(1, pause);
            ScriptedInput.Click(taps.Box);
            // The frame takes no time, so the click is handled without making the next pause
            // longer.
            Frames(1, 0);
            counts.Add(heard);
        }
        Assert.Equal([0, 1, 1, 1, 2], counts);
    }

    /// <summary>
    /// The longer axis decides: 80 to the right beats 79 upwards, and with 80 on both axes both
    /// directions are heard.
    /// </summary>
    [Theory]
    [InlineData(-80, 10, "Left")]
    [InlineData(80, 79, "Right")]
    [InlineData(10, 80, "Up")]
    [InlineData(-10, -80, "Down")]
    [InlineData(80, 80, "Right Up")]
    public void ASwipeIsHeardByItsDirection(float x, float y, string heard)
    {
        var told = new List<string>();
        var area = New();
        foreach (var direction in Enum.GetValues<SwipeComponent.Direction>())
        {
            var swipe = area.AddComponent<SwipeComponent>();
            swipe.direction = direction;
            swipe.onSwipe.Add(() => told.Add($"{direction}"));
        }
        var start = ScriptedInput.PlaceOf(area.Box);
        Input.PressPointer(start);
        Input.MovePointer(start + new Vector2(x, y) / 2);
        Input.MovePointer(start + new Vector2(x, y) * 2);
        Input.ReleasePointer(start + new Vector2(x, y) * 2);
        Frames(1);
        Assert.Equal(heard, string.Join(' ', told));
    }

    [Fact]
    public void WhatFollowsItsParentCopiesItsStepsOrCancelsThem()
    {
        var parent = New();
        var (mimic, gimbal) = (New("mimic", parent), New("gimbal", parent));
        // The mimic copies movement unasked and needs the flag for rotation; for the gimbal it is
        // the other way round.
        mimic.AddComponent<MimicTransform>().rotation = true;
        gimbal.AddComponent<ChildGimbal>().movement = true;
        Frames(1);
        parent.Box.LocalPosition += new Vector3(30, 0, 0);
        parent.Box.LocalRotation = new Vector3(0, 0, 20);
        Frames(2);
        // The mimic takes the parent's step into its own local values. The gimbal takes the
        // opposite, so its world rotation stays 0 while the parent turns by 20.
        Assert.Equal((30f, 20f), (mimic.Box.LocalPosition.X, mimic.Box.LocalRotation.Z));
        Assert.Equal((-30f, 0f), (gimbal.Box.LocalPosition.X, gimbal.Box.Rotation.Z));
    }

    [Fact]
    public void ThingsFitTheirSurroundingsAndTheDevice()
    {
        var parent = New();
        parent.Box.Size = new Vector2(300, 200);
        var scaled = New("scaled", parent);
        // The parent is three times as wide and twice as high as the child. The smaller ratio
        // counts, and with overScale on top that gives 2.1.
        scaled.AddComponent<ScaleFitter>().overScale = 0.1f;
        var kept = Authored<Notcher>(notcher => notcher.targetModifier = Notcher.Modifier.AddAnchoredPositionX);
        var moved = Authored<Notcher>(notcher => notcher.targetModifier = Notcher.Modifier.ReduceAnchoredPositionX);
        Frames(1);
        Assert.Equal(2.1f, scaled.Box.LocalScale.X, 4);
        Assert.Equal((0f, -35f), (kept.Box.AnchoredPosition.X, moved.Box.AnchoredPosition.X));
        // Mask 2 leaves the object active and mask 8 switches it off; invert turns both results
        // round. The state is read without a frame, so it is settled when the object wakes.
        Assert.Equal([true, false, false, true], new[] { (2, false), (8, false), (2, true), (8, true) }
            .Select(setting => Authored<PlatformDeactivator>(platform => (platform.mask, platform.invert) = setting).ActiveSelf));
    }

    [Fact]
    public void AClockTicksAtOnceAndBeginsAnewWhenItIsSeenAgain()
    {
        int ticks = 0;
        var clock = New().AddComponent<Clock>();
        clock.onClock.Add(() => ticks++);
        clock.StartClock();
        Assert.Equal(1, ticks);
        Frames(3, 1.01);
        // The first tick came within StartClock. The 3.03 seconds since then may bring two or
        // three more, depending on how the clock counts the first frame.
        Assert.InRange(ticks, 3, 4);
        clock.SceneObject.SetActive(false);
        int before = ticks;
        Frames(3, 1.01);
        Assert.Equal(before, ticks);
        // Being seen again ticks at once, without another StartClock and without making up for the
        // time that was missed.
        clock.SceneObject.SetActive(true);
        Assert.Equal(before + 1, ticks);
        clock.StopClock();
        Frames(3, 1.01);
        Assert.Equal(before + 1, ticks);
    }

    [Fact]
    public void APoolGivesWhatItGotBack()
    {
        var holder = New("holder");
        New("old", holder).AddComponent<Clock>();
        var stranger = New("stranger").AddComponent<Clock>();
        // The child that is there already counts towards the size of two, so only one chip is made
        // in advance. The third Spawn finds nothing waiting and makes an extra one, as the size is
        // dynamic.
        var pool = new PrefabPool<Clock>(New("chip").AddComponent<Clock>(), holder, 2, isDynamicSize: true, usePreGeneratedChildren: true);
        Assert.Equal(["old-[Pre-Gen]", "chip-[Start-Gen]"], pool.Select(waiting => waiting.SceneObject.Name));
        var all = Enumerable.Range(0, 3).Select(_ => pool.Spawn()!).ToArray();
        Assert.Equal((0, "chip-[Extra-Gen]", true), (pool.Count, all[2].SceneObject.Name, all[2].SceneObject.ActiveSelf));
        // The pool refuses what it has not handed out and leaves it active.
        Assert.False(pool.Dispose(stranger));
        Assert.True(stranger.SceneObject.ActiveSelf);
        // A second return is refused, or the same object could be handed out to two users.
        Assert.Equal((true, false), (pool.Dispose(all[0]), pool.Dispose(all[0])));
        // What others destroyed is not handed out.
        all[0].SceneObject.Destroy();
        Frames(1);
        pool.DisposeAll();
        // Three were spawned and the one returned first is destroyed, so two are left to wait.
        Assert.Equal(2, pool.Count);
        pool.Spawn();
        pool.ResetPool();
        Assert.Equal((2, true), (pool.Count, pool.All(waiting => !waiting.SceneObject.ActiveSelf)));
        // With size 0 and no growth allowed, Spawn answers with null.
        Assert.Null(new PrefabPool<Clock>(stranger, holder, 0, isDynamicSize: false, usePreGeneratedChildren: false).Spawn());
    }
}
