namespace Source.Components.Misc;

/// <summary>A mask that slides in from the left while the picture inside it stays where it is.</summary>
public class ProgressFiller : Component
{
    public float progress;

    /// <summary>The picture, a child of this mask.</summary>
    public Box? filler;

    public float Progress
    {
        get => progress;
        set
        {
            progress = value;
            UpdateProgress();
        }
    }

    public void UpdateProgress()
    {
        float hidden = Box.Size.X * (1 - progress);
        Box.SetAnchorPosX(-hidden);
        filler?.SetAnchorPosX(hidden);
    }

    protected override void OnBoxResized() => UpdateProgress();
}
