using System.Numerics;

namespace Source.Events.RichSpoils.Scenes.GameSceneViews.Collect;

/// <summary>Takes the player's own suitcase from the board to its stand: first to the side, then down.</summary>
public sealed class LockAnimationHandler : Component
{
    /// <summary>Seconds for each unit of the way.</summary>
    private const double MoveXSpeed = 0.0013, MoveYSpeed = 0.0016;

    public Box? suitcase;

    /// <summary>The one on the stand.</summary>
    public Box? userChoose;

    /// <summary>Both in the leather of the suitcase.</summary>
    public Figure? leather;

    private string _shownLeather = "";
    private bool _isRun;

    public void Open(CollectableSuitcase locked)
    {
        _isRun = true;
        Event.Instance.OwnLeather = locked.leather;
        Dress();
        var (start, end) = (locked.Middle, userChoose!.AnchoredPosition);
        suitcase!.SceneObject.SetActive(true);
        suitcase.AnchoredPosition = start;
        suitcase.LocalScale = Vector3.One;
        double down = MoveYSpeed * Math.Abs(start.Y - end.Y);
        new Sequence()
            .Append(suitcase.MoveTo(start with { X = end.X }, MoveXSpeed * Math.Abs(start.X - end.X)).SetEase(Ease.InOutSine))
            .Append(suitcase.MoveTo(end, down).SetEase(Ease.InOutSine))
            .Join(suitcase.ScaleTo(userChoose.Size.X / suitcase.Size.X, down))
            .OnComplete(() =>
            {
                _isRun = false;
                suitcase.SceneObject.SetActive(false);
                ShowLocked(Event.Instance.Data?.Locked != null);
            });
    }

    /// <summary>While it flies it is not there yet.</summary>
    public void ShowLocked(bool isLocked)
    {
        if (!isLocked) suitcase!.SceneObject.SetActive(false);
        userChoose!.SceneObject.SetActive(isLocked && !_isRun);
        if (isLocked) Dress();
    }

    private void Dress()
    {
        if (_shownLeather == Event.Instance.OwnLeather) return;
        _shownLeather = Event.Instance.OwnLeather;
        _ = leather!.DressAsync($"richspoils/cases/{_shownLeather}");
    }
}
