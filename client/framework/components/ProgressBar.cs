namespace Source.Components.Misc;

/// <summary>A filler that slides inside a masked frame to each new value, with an optional label.</summary>
public class ProgressBar : Component
{
    public float progress = 1;

    /// <summary>The part of the filler that still shows at 0, and the part that shows at 1.</summary>
    public float preProgress, postProgress = 1;
    public bool showPercent = true;
    public Box? filler;
    public SkinableText? progressText;

    private bool _initialized;
    private Tween? _progressTween;
    private string? _progressText;

    /// <summary>Seconds that a move takes.</summary>
    [Authored] public float MoveSpeed { get; set; } = 1;

    /// <summary>From 0 to 1. The first value shows at once, later ones move there.</summary>
    public float Progress
    {
        get => progress;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (_initialized)
            {
                _progressTween?.Complete();
                _progressTween = TavoUtils.TweenBetween(progress, value, MoveSpeed, Ease.InOutQuad, Show);
                return;
            }
            _initialized = true;
            Show(value);
            // In its first frame the bar may not have its final size yet.
            if (IsActiveAndEnabled) this.DelayActionByFrame(UpdateProgress);
        }
    }

    public int ProgressInPercent => progress.ToPercentFloored();

    public bool ShowPercent
    {
        get => showPercent;
        set
        {
            showPercent = value;
            UpdateProgress();
        }
    }

    /// <summary>The label's own text; it stays only while no percentage is shown.</summary>
    public string? ProgressText
    {
        get => _progressText;
        set
        {
            _progressText = value;
            if (progressText != null) progressText.Value = value ?? "";
        }
    }

    public Box? FillerRectTransform => filler;
    public Box RectTransform => Box;
    public SkinableImage? FillerImage => filler?.SceneObject.GetComponent<SkinableImage>();

    public void UpdateProgress()
    {
        if (filler != null)
        {
            float shown = preProgress + (postProgress - preProgress) * Math.Clamp(progress, 0, 1);
            filler.SetAnchorPosX((shown - 1) * filler.Size.X);
        }
        if (progressText == null) return;
        if (showPercent) progressText.Value = ProgressInPercent.ToPercentText();
        else if (string.IsNullOrEmpty(_progressText)) progressText.Value = "";
    }

    private void Show(float value)
    {
        progress = value;
        UpdateProgress();
    }

    protected override void OnBoxResized() => UpdateProgress();

    protected override void OnDestroy() => _progressTween?.Complete();
}

/// <summary>A bar whose filler is a sliced image.</summary>
public class SlicedProgressBar : ProgressBar;
