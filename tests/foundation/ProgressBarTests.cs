/*
 * Checks how progress becomes a position and a label. The filler keeps its width of 200 and
 * slides, from -200 when empty to 0 when full. The first value shows at once and later ones move
 * with the frames, so tests read Shown before and after calling Frames.
 */
using System.Numerics;
using Engine;
using Source.AssetManagement.Assets.Skinable;
using Source.Components.Misc;
using Tests.Engine;

namespace Tests.Foundation;

public class ProgressBarTests : WorldTest
{
    private readonly ProgressBar _bar;

    public ProgressBarTests()
    {
        _bar = new SceneObject("bar").AddComponent<ProgressBar>();
        // Acts as the duration of a move in seconds in the test of later values: after 0.25
        // seconds the bar is halfway, at 0.5.
        _bar.MoveSpeed = 0.5f;
        _bar.filler = new SceneObject("filler", _bar.SceneObject).Box;
        _bar.filler.Size = new Vector2(200, 20);
        var label = new SceneObject("label", _bar.SceneObject);
        label.SetActive(false);
        _bar.progressText = label.AddComponent<SkinableText>();
    }

    private (float, string) Shown => (_bar.filler!.AnchoredPosition.X, _bar.progressText!.Value);

    /// <summary>
    /// Progress is limited to 0 to 1 and then fitted between the two margins: 0.5 gives 0.1 + 0.8 *
    /// 0.5 = 0.5, so the place is -200 + 200 * 0.5 = -100. The label ignores the margins.
    /// </summary>
    [Theory]
    [InlineData(0, -180, "0%")]
    [InlineData(0.5f, -100, "50%")]
    [InlineData(1.7f, -20, "100%")]
    [InlineData(-0.2f, -180, "0%")]
    public void FirstValueShowsAtOnce(float progress, float place, string label)
    {
        (_bar.preProgress, _bar.postProgress) = (0.1f, 0.9f);
        _bar.Progress = progress;
        Assert.Equal((place, label), (MathF.Round(Shown.Item1, 2), Shown.Item2));
    }

    [Fact]
    public void LaterValuesMoveAndACutMoveIsFinishedFirst()
    {
        _bar.Progress = 0.25f;
        _bar.Progress = 0.75f;
        Assert.Equal((-150, "25%"), Shown);
        Frames(1, 0.25);
        Assert.Equal(0.5f, _bar.Progress, 0.001f);
        // The new value first completes the cut move, so the bar stands at 0.75, or -50, before it
        // starts towards 0.5.
        _bar.Progress = 0.5f;
        Assert.Equal((-50, "75%"), Shown);
        Frames(3, 0.25);
        Assert.Equal((-100, "50%"), Shown);
    }

    [Fact]
    public void OwnTextStaysWhileNoPercentageShows()
    {
        _bar.ShowPercent = false;
        _bar.ProgressText = "Level 7";
        _bar.Progress = 0.5f;
        Assert.Equal((-100, "Level 7"), Shown);
        // Null must clear the label to empty text.
        _bar.ProgressText = null;
        Assert.Equal("", Shown.Item2);
    }

    [Fact]
    public void PictureStaysWhileItsMaskMoves()
    {
        var mask = new SceneObject("mask").AddComponent<ProgressFiller>();
        mask.Box.Size = new Vector2(200, 20);
        mask.filler = new SceneObject("picture", mask.SceneObject).Box;
        mask.Progress = 0.25f;
        // The picture moves against its mask by the same amount, so the two shifts cancel out.
        Assert.Equal((-150, 150), (mask.Box.AnchoredPosition.X, mask.filler.AnchoredPosition.X));
    }
}
