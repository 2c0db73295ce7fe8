/*
 * Scrolls the list and reads the position of its content, which grows from 0 at the top to 800 at
 * the bottom, the 1000 of the rows less the 200 of the view. Timed scrolls need Frames to run past
 * their duration before the result is read, while those with a time of 0 are finished when the
 * call returns. A further test counts which corners of a box a camera sees.
 */
using System.Numerics;
using Engine;
using Source.Utils;
using Tests.Engine;

namespace Tests.Foundation;

/// <summary>A view of 300x200 on a list of ten rows, each 100 high, that hangs from the view's upper edge.</summary>
public class ScrollToTests : WorldTest
{
    private readonly ScrollView _view;
    private readonly Box[] _rows;

    public ScrollToTests()
    {
        _view = new SceneObject("view").AddComponent<ScrollView>();
        _view.Horizontal = false;
        _view.Box.Size = new Vector2(300, 200);
        var content = new SceneObject("content", _view.SceneObject).Box;
        (content.AnchorMin, content.AnchorMax, content.Pivot) = (new Vector2(0, 1), Vector2.One, new Vector2(0.5f, 1));
        (content.SizeDelta, content.AnchoredPosition) = (new Vector2(0, 1000), Vector2.Zero);
        _view.Content = content;
        // Each row hangs by its upper edge, so row i starts 100 * i below the top of the content.
        _rows = Enumerable.Range(0, 10).Select(i =>
        {
            var row = new SceneObject("row" + i, content.SceneObject).Box;
            (row.AnchorMin, row.AnchorMax, row.Pivot) = (new Vector2(0, 1), Vector2.One, new Vector2(0.5f, 1));
            (row.SizeDelta, row.AnchoredPosition) = (new Vector2(0, 100), new Vector2(0, -100 * i));
            return row;
        }).ToArray();
    }

    /// <summary>
    /// The row's upper edge, where its pivot lies, goes to the chosen height of the view. For row 4
    /// that gives 400 at the top, 400 - 100 = 300 in the middle and 400 - 200 = 200 at the bottom.
    /// Row 0 in the middle would need -100 and stops at 0; row 9 would need 900 and stops at 800.
    /// </summary>
    [Theory]
    [InlineData(4, TextAnchor.UpperCenter, 400)]
    [InlineData(4, TextAnchor.MiddleCenter, 300)]
    [InlineData(4, TextAnchor.LowerRight, 200)]
    [InlineData(0, TextAnchor.MiddleCenter, 0)]
    [InlineData(9, TextAnchor.UpperLeft, 800)]
    public void ChildComesToTheChosenPlaceOrTheListToItsEnd(int row, TextAnchor anchor, float expected)
    {
        int ends = 0;
        _view.ScrollToChild(_rows[row], 1, relativeToViewport: anchor, onComplete: () => ends++);
        Frames(12, 0.1);
        Assert.Equal(expected, _view.Content!.AnchoredPosition.Y, 0.01f);
        // The sideways position stays untouched and the callback runs once, even with frames left
        // after the end.
        Assert.Equal((0, 1), (_view.Content.AnchoredPosition.X, ends));
    }

    [Fact]
    public void ListGoesToItsEnds()
    {
        _view.ScrollToBottom(0.5);
        Frames(7, 0.1);
        // The normalized position runs the other way: 0 at the bottom and 1 at the top.
        Assert.Equal((800, 0), (_view.Content!.AnchoredPosition.Y, _view.NormalizedPosition.Y));
        _view.ScrollToTop(0.5);
        Frames(7, 0.1);
        Assert.Equal((0, 1), (_view.Content.AnchoredPosition.Y, _view.NormalizedPosition.Y));
        // A missing child must not throw.
        _view.ScrollToChild(null);
    }

    [Fact]
    public void CornersOnScreenAreCounted()
    {
        var camera = new SceneObject("camera").AddComponent<Camera>();
        Display.Resize(1280, 720);
        // The screen reaches from -640 to 640 and the view now from 450 to 750, so its two left
        // corners are on screen.
        _view.Transform.LocalPosition = new Vector3(600, 0, 0);
        Assert.True(_view.Box.IsPartiallyVisibleFrom(camera) && _view.Box.IsVisibleFrom(camera) && !_view.Box.IsFullyVisibleFrom(camera));
        // The view now reaches from 200 to 400 in height and the screen ends at 360, which leaves
        // the lower left corner alone. One corner is not enough to count as partially visible.
        _view.Transform.LocalPosition = new Vector3(600, 300, 0);
        Assert.Equal(1, _view.Box.CountCornersVisibleFrom(camera));
        Assert.False(_view.Box.IsPartiallyVisibleFrom(camera));
        Assert.Equal(new Vector2(-600, -300), new Vector3(0, 0, 0).CalculateRelativeAnchoredPos(_view.Box, camera));
    }

    [Fact]
    public void WithoutTimeTheListIsThereAtOnce()
    {
        int ends = 0;
        _view.ScrollToChild(_rows[4], 0, onComplete: () => ends++);
        // No frame has run: position and callback are both due within the call. Without an anchor
        // row 4 lands at 300, as with the middle one above.
        Assert.Equal((300, 1), (_view.Content!.AnchoredPosition.Y, ends));
        _view.ScrollToChild(_rows[9], 0, onComplete: () => ends++);
        Assert.Equal((800, 2), (MathF.Round(_view.Content.AnchoredPosition.Y), ends));
        _view.ScrollToTop(0);
        Assert.Equal(1, _view.NormalizedPosition.Y);
    }
}
