namespace Source.Features.Piggybank.Scenes;

/// <summary>The stamp card: a full one makes the next pig free.</summary>
public sealed class StampCardLayer : SceneController
{
    /// <summary>One for each place, in order.</summary>
    public SceneObject[] stamps = [];
    public SkinableText? amountText;

    public override void Initialize(SceneParameter parameter)
    {
        int count = Feature.Instance.Data.Stamps;
        Components.StampCard.Show(stamps, count);
        amountText?.Value = $"{count}/6";
    }
}
