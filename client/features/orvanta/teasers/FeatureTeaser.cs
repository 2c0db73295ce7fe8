/*
 * Mirrors the shared Feature on a teaser: each update sets the bar, and a click opens the number
 * popup once the feature is unlocked and its numbers are there.
 */
namespace Source.Features.Orvanta.Teasers;

/// <summary>Shows how large the jackpot is and how much of the set the player has.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    private Feature? _feature;

    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        _feature = Feature.Instance;
        _feature.KeepInformed(this, Refresh);
        Refresh(_feature);
    }

    private void Refresh(Feature feature)
    {
        progressBar?.SceneObject.SetActive(feature.NumbersCollected != null);
        // Without numbers the bar is hidden, and label and progress keep their last values.
        if (feature.NumbersCollected is not { } numbers) return;
        ProgressLabel = feature.JackpotSizeText;
        // 3 of 6 numbers give 0.5; a total of zero gives 0.
        Progress = feature.NumbersTotal == 0 ? 0 : (float)numbers.Length / feature.NumbersTotal;
    }

    protected override void Clicked()
    {
        if (_feature is not { IsUnlocked: true }) return;
        if (_feature.NumbersCollected != null) App.Instance.Scenes.ShowPopupScene("orvanta/scenes/MyLuckyNumbers");
        else Log.Error("Orvanta Teaser was clicked but there were no data available");
    }
}
