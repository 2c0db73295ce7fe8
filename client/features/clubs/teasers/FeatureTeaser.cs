/*
 * Keeps the teaser's progress and badge in step with the club's challenge: Initialize draws them
 * once and has Refresh called on changes.
 */
namespace Source.Features.Clubs;

/// <summary>Shows how far the club's challenge has come.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    private Feature? _clubs;

    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        _clubs = Feature.Instance;
        _clubs.KeepInformed(this, Refresh);
        Refresh(_clubs);
    }

    private void Refresh(Feature clubs)
    {
        if (clubs.Challenge is { } challenge)
        {
            Progress = challenge.ChallengeProgress;
            // With 3 of 10 tasks done the label reads "3/10"; without a challenge the bar is
            // hidden.
            ProgressLabel = $"{challenge.taskFinished}/{challenge.taskTotal}";
        }
        else ProgressBar?.SceneObject.SetActive(false);
        SetBadgeVisibility(clubs.HasNotification);
    }

    protected override void Clicked()
    {
        if (_clubs!.IsUnlocked) Feature.OpenFeature();
    }
}
