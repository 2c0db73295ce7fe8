using Source.AssetManagement.Assets.Skinable;

namespace Source.Events.RichSpoils.Teasers;

/// <summary>The bookmark beside a running game; its bar moves with every round.</summary>
public sealed class TabTeaser : FeatureTeaser
{
    public SkinableText? progressionAmountTxt;

    protected override void UpdateFeatureTeaser(Event deal)
    {
        SetBadgeVisibility(deal.HasNotification);
        if (deal.Data is not { } data) return;
        Progress = data.Progress;
        progressionAmountTxt!.Value = $"{data.Amount}/{data.Max}";
    }
}
