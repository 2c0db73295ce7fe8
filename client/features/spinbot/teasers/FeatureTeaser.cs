/*
 * Draws the progress of a run from answers and pushes alike, both reduced to spins done and spins
 * left. It listens from Initialize until OnDestroy.
 */
using Source.Features.SpinBot.Network;

namespace Source.Features.SpinBot.Teasers;

/// <summary>Shows how far the bot has come, until the player has seen the summary.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    public override void Initialize(Teaser teaser)
    {
        base.Initialize(teaser);
        SpinBotParser.StatusUpdate += OnStatusUpdate;
        Feature.Instance.SpinBotUpdate += OnSpinBotUpdate;
        // Shows the state already known instead of waiting for the next update.
        if (Feature.Instance.DataController is { } data) OnSpinBotUpdate(data.Status);
    }

    private void OnSpinBotUpdate(SpinBotStatus status) => Refresh(status.Spins, status.SpinsRemaining);

    /// <summary>
    /// A push without a remaining count makes the bar full, as 40/40.
    /// </summary>
    private void OnStatusUpdate(SpinBotStatusSocket news) => Refresh(news.Spins, news.SpinsRemaining ?? 0);

    private void Refresh(long done, long remaining)
    {
        var all = done + remaining;
        // The check for 0 also keeps the division below from yielding NaN.
        if (all == 0 || !Feature.ShowsSummary)
        {
            ProgressBar?.SceneObject.SetActive(false);
            return;
        }
        Progress = (float)done / all;
        ProgressLabel = $"{done}/{all}";
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        SpinBotParser.StatusUpdate -= OnStatusUpdate;
        Feature.Instance?.SpinBotUpdate -= OnSpinBotUpdate;
    }
}
