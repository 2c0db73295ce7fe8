using Source.Events.RichSpoils.Network;

namespace Source.Events.RichSpoils.Teasers;

/// <summary>The bookmark beside a running game; its bar moves with every round.</summary>
public sealed class TabTeaser : FeatureTeaser
{
    protected override float ProgressOf(DataResponse data) => data.Progress;
}
