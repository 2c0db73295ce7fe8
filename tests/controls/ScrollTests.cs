/*
 * Checks how scroll, page and column views move: by setting a position, by drag, fling and wheel,
 * and where they come to rest. List builds the view, a test drives it with scripted input, and
 * Frames gives gliding and springing time to settle. Content of 500 in a window of 100 leaves a
 * way of 400, and the position runs from 1 at the top to 0 at the bottom.
 */
using System.Numerics;
using Engine;
using Source.Features.FeatureBar.Components;

namespace Tests.Controls;

public class ScrollTests : ScreenTest
{
    /// <summary>A window of 200x100 with content of 200x500 that hangs from its top.</summary>
    private T List<T>() where T : ScrollView, new()
    {
        var window = Area(Screen.SceneObject, "window", 0, 0, 200, 100);
        var view = window.SceneObject.AddComponent<T>();
        view.Horizontal = false;
        view.Content = new SceneObject("content", window.SceneObject).Box;
        (view.Content.AnchorMin, view.Content.AnchorMax, view.Content.Pivot) = (new Vector2(0.5f, 1), new Vector2(0.5f, 1), new Vector2(0.5f, 1));
        (view.Content.AnchoredPosition, view.Content.Size) = (Vector2.Zero, new Vector2(200, 500));
        return view;
    }

    private static float Position(ScrollView view) => MathF.Round(view.NormalizedPosition.Y, 2);

    [Fact]
    public void TheNormalisedPositionRunsFromTheBottomToTheTop()
    {
        var view = List<ScrollView>();
        var told = new List<float>();
        view.ValueChanged.Add(position => told.Add(MathF.Round(position.Y, 2)));
        Frames(2);
        Assert.Equal(1, Position(view));
        view.NormalizedPosition = new Vector2(0, 0.25f);
        Frames(2);
        // A quarter from the bottom is three quarters of the way from the top: 0.75 * 400 = 300.
        Assert.Equal(300, view.Content!.AnchoredPosition.Y, 0.1f);
        // The first entry is the position at the start; resting in the second frame adds none.
        Assert.Equal([1, 0.25f], told);
    }

    [Fact]
    public void ADragFollowsTheHandAFlingGlidesAndTheEndSpringsBack()
    {
        var view = List<ScrollView>();
        var middle = ScriptedInput.PlaceOf(view.Box);
        // The hand moves 40, so the content is at most 40 along while it follows. What it gains
        // beyond that in the next 120 frames is the glide.
        ScriptedInput.Drag(middle, new Vector2(0, 40), 8);
        Frames(8);
        Assert.InRange(view.Content!.AnchoredPosition.Y, 25, 40);
        Frames(120);
        Assert.InRange(view.Content.AnchoredPosition.Y, 60, 300);

        view.NormalizedPosition = Vector2.UnitY;
        Input.PressPointer(middle);
        Input.WaitAFrame();
        // The move of 10 starts the drag and the pull is counted from there, so 60 gives 50.
        // Waiting a frame keeps the steps apart.
        Input.MovePointer(middle - new Vector2(0, 10));
        Input.WaitAFrame();
        Input.MovePointer(middle - new Vector2(0, 60));
        Frames(20);
        // Pulled 50 beyond the end, the content gives way by less than half of it.
        Assert.Equal(-21.6f, view.Content.AnchoredPosition.Y, 0.1f);
        Input.ReleasePointer(middle - new Vector2(0, 60));
        Frames(60);
        Assert.Equal(0, view.Content.AnchoredPosition.Y, 0.5f);
    }

    [Fact]
    public void TheWheelStopsAtTheEnds()
    {
        var view = List<ScrollView>();
        Input.TurnWheel(ScriptedInput.PlaceOf(view.Box), new Vector2(0, -1));
        Frames(60);
        // One notch down moves the content by WheelStep. Five notches up are more than enough to
        // get back to the start.
        Assert.Equal(view.WheelStep, view.Content!.AnchoredPosition.Y, 1f);
        Input.TurnWheel(ScriptedInput.PlaceOf(view.Box), new Vector2(0, 5));
        for (int i = 0; i < 60; i++)
        {
            Frames(1);
            // Looked at in each frame, because an overshoot that springs back would be gone by the
            // end.
            Assert.True(view.Content.AnchoredPosition.Y >= -0.01f);
        }
        Assert.Equal(1, Position(view));
    }

    [Fact]
    public void APageViewRestsOnPages()
    {
        var view = List<PageView>();
        // Five pages of 100 from the top down, so page n rests at a way of 100 * n.
        for (int i = 0; i < 5; i++) Area(view.Content!.SceneObject, "page", 0, 200 - 100 * i, 200, 100);
        view.StartPage = 1;
        var pages = new List<int>();
        view.PageChanged.Add(pages.Add);
        Frames(1);
        Assert.Equal(100, view.Content!.AnchoredPosition.Y, 0.1f);

        view.GoToPage(3);
        Frames(90);
        Assert.Equal(300, view.Content.AnchoredPosition.Y, 0.5f);
        // A short quick flick turns one page, a slow pull of less than half a page none.
        ScriptedInput.Drag(ScriptedInput.PlaceOf(view.Box), new Vector2(0, 30), 3);
        Frames(90);
        ScriptedInput.Drag(ScriptedInput.PlaceOf(view.Box), new Vector2(0, -30), 40);
        Frames(130);
        Assert.Equal(400, view.Content.AnchoredPosition.Y, 0.5f);
        // The start page and the pull that came back to page 4 are not reported.
        Assert.Equal([3, 4], pages);
    }

    [Theory]
    [InlineData(70, 60)]
    [InlineData(100, 120)]
    [InlineData(280, 290)]
    public void AColumnViewRestsOnWholeColumnsOrAtItsEnd(float stop, float rest)
    {
        // Content of 490 in a window of 200 leaves a way of 290. A stop at 70 goes back to 60 and
        // one at 100 on to 120. From 280 the nearest column would be at 300, past the end, so the
        // view rests at 290.
        var view = List<ColumnView>();
        (view.Horizontal, view.Vertical, view.columnWidth) = (true, false, 60);
        view.Content!.Size = new Vector2(490, 100);
        view.NormalizedPosition = new Vector2(stop / 290, 0);
        Frames(60);
        Assert.Equal(rest, view.NormalizedPosition.X * 290, 0.5f);
    }

    [Fact]
    public void TheButtonsOfAColumnViewLeadOnAsLongAsThereIsMore()
    {
        var view = List<ColumnView>();
        (view.Horizontal, view.Vertical, view.columnWidth) = (true, false, 60);
        (view.previous, view.next) = (new SceneObject("previous", Screen.SceneObject), new SceneObject("next", Screen.SceneObject));
        view.Content!.Size = new Vector2(490, 100);
        view.NormalizedPosition = Vector2.Zero;
        var seen = new List<(float, bool, bool)>();
        // The empty first action records the state before a turn. Three whole columns of 60 fit
        // into 200, so a turn moves by 180. The second would reach 360 and ends at 290; back from
        // there, 110 is rounded to the column at 120.
        foreach (var turn in new Action[] { () => { }, view.ShowNext, view.ShowNext, view.ShowPrevious })
        {
            turn();
            Frames(90);
            seen.Add((MathF.Round(view.NormalizedPosition.X * 290), view.previous.ActiveSelf, view.next.ActiveSelf));
        }
        Assert.Equal([(0, false, true), (180, true, true), (290, true, false), (120, true, true)], seen);
    }

    /// <summary>A row that scrolls sideways inside a list that scrolls up and down.</summary>
    [Theory]
    [InlineData(-60, 8, true)]
    [InlineData(8, 60, false)]
    public void WhatLiesAcrossAViewGoesToTheOneAround(float x, float y, bool toTheRow)
    {
        var list = List<ScrollView>();
        // At 200 the row fills the top 100 of the content, so it lies in the middle of the list's
        // window, where the drag begins.
        var window = Area(list.Content!.SceneObject, "row", 0, 200, 200, 100);
        var row = window.SceneObject.AddComponent<ScrollView>();
        row.Vertical = false;
        row.Content = new SceneObject("pictures", window.SceneObject).Box;
        row.Content.Size = new Vector2(600, 100);
        row.NormalizedPosition = Vector2.Zero;
        Frames(1);
        var (start, middle) = (row.Content.AnchoredPosition, ScriptedInput.PlaceOf(window));
        // Exactly one of the two views may have moved; the other must still be where it was.
        void AssertMoved() => Assert.Equal((toTheRow, !toTheRow), (row.Content.AnchoredPosition != start, list.Content!.AnchoredPosition != Vector2.Zero));

        ScriptedInput.Drag(middle, new Vector2(x, y), 8);
        Frames(9);
        AssertMoved();
        // Without the stop a glide left from the drag could go on after the reset and pass for an
        // effect of the wheel.
        row.StopMovement();
        list.StopMovement();
        (row.Content.AnchoredPosition, list.Content!.AnchoredPosition) = (start, Vector2.Zero);
        Input.TurnWheel(middle, toTheRow ? new Vector2(1, 0) : new Vector2(0, -1));
        Frames(20);
        AssertMoved();
    }
}
