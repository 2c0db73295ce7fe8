namespace Source.Features.Symbols.Components;

/// <summary>Shows how far the next quick win is and how many spins wait, and leads to the machine.</summary>
public sealed class QuickWinBar : DefaultButton
{
    public ProgressBar? progressBar;

    protected override void OnCreate()
    {
        base.OnCreate();
        Feature.Instance.KeepInformed(this, Show);
        Show(Feature.Instance);
    }

    private void Show(Feature feature)
    {
        progressBar?.Progress = (feature.QuickWinData?.Progress ?? 0).ToFloatPercent();
        progressBar?.ProgressText = feature.WaitingSpins.ToCountText();
    }

    protected override void ActualClick() => App.Instance.Scenes.ShowPopupScene("symbols/scenes/QuickWinSlot");
}
