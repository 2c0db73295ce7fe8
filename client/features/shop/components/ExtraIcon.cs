namespace Source.Features.Shop.Components;

/// <summary>One thing that comes with a pack: a small picture, and when the card is open its amount and name.</summary>
public sealed class ExtraIcon : Component
{
    public SkinableImage? icon;
    public SceneObject? horizontalContent, divider;

    /// <summary>How many, while there is no room for more.</summary>
    public SkinableText? shortAmount;
    public SkinableText? infoLabel;
    public LocalizedText? nameLabel;

    private RewardHelper.Reward? _reward;

    protected override void OnCreate() => HideDetails();

    /// <param name="isLast">Nothing follows that a line would divide it from.</param>
    public void Set(SerializedReward extra, bool isLast)
    {
        _reward = extra.ToReward();
        icon!.Address = _reward.ImageAddress;
        shortAmount?.Value = _reward.AmountTextShort;
        if (isLast) divider?.Destroy();
    }

    public void ShowDetails()
    {
        if (_reward == null) return;
        ShowDetails(true);
        infoLabel!.Value = _reward.Amount.ToChipString();
        nameLabel!.TranslationSlug = _reward.TranslationSlug;
    }

    public void HideDetails() => ShowDetails(false);

    private void ShowDetails(bool show)
    {
        horizontalContent?.SetActive(show);
        shortAmount?.SceneObject.SetActive(!show);
        if (divider.IsAlive()) divider.SetActive(show);
    }
}
