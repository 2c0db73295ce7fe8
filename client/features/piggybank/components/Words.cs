using Source.Core.L10n;

namespace Source.Features.Piggybank.Components;

/// <summary>Says whether it is worth waiting.</summary>
public sealed class Subtitles : Component
{
    public SceneObject? subtitleEmpty, subtitleNotEmpty, subtitleAmount;

    public void Init(int stage, long maxReward)
    {
        subtitleEmpty?.SetActive(stage == 1);
        subtitleNotEmpty?.SetActive(stage != 1);
        subtitleAmount?.SetActive(stage != 1);
        subtitleAmount?.GetComponent<LocalizedText>()?.SetReplacements("amount", maxReward.ToChipString(), "", "");
    }
}

/// <summary>What stands beside the pig: the stamp card, and the booster with its spins.</summary>
public sealed class Sidebar : Component
{
    public SkinableText? stamps, spins;

    /// <summary>The places of the small card.</summary>
    public SceneObject[] places = [];

    public void SetStamps(int count)
    {
        stamps?.Value = $"{count}/6";
        StampCard.Show(places, count);
    }

    public void SetSpins(int count) => spins?.Value = App.Instance.Localization.GetTranslatedText("rewards.booster_spins", new TextReplacement("amount", $"{count}"));
}
