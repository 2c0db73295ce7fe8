namespace Source.Features.Piggybank.Components;

/// <summary>The chips that lay in the pig.</summary>
public sealed class RewardScreen : Component
{
    public SkinableText? amount;
    public Jukebox? jukebox;

    /// <summary>The sum and its button; the wallet stays when they are gone.</summary>
    public SceneObject? prize;

    public void Show(long chips)
    {
        amount?.Value = chips.ToNarrowChipString(decimals: 0);
        SceneObject.SetActive(true);
        jukebox?.PlayTrack("piggybank/Audio/reward_bling");
        this.DelayAction(() => jukebox?.PlayTrack("piggybank/Audio/win_chip_rain"), 0.75);
    }

    public void HidePrize() => prize?.SetActive(false);
}

/// <summary>The stamp comes down on the next free place of the card.</summary>
public sealed class GetStampScreen : Component
{
    public Figure? skeletonGraphic;
    public Jukebox? jukebox;

    /// <summary>The places of the card, and what moves to the one that is stamped now.</summary>
    public SceneObject[] places = [];
    public SceneObject? newStamp;
    public SkinableText? headline;

    public void Show(int amount, Action animationCompletedCallback)
    {
        SceneObject.SetActive(true);
        StampCard.Show(places, amount - 1);
        if (amount == places.Length) headline?.SetSlug("piggybank.full_card");
        if (amount >= 1 && amount <= places.Length)
        {
            Layout.RebuildNow(places[0].Parent!.Box);
            newStamp!.Transform.Position = places[amount - 1].Transform.Position;
        }
        var locale = App.Instance.Localization.Locale;
        string clip = $"stomp-day{amount}_{locale}", english = $"stomp-day{amount}_en";
        this.DelayAction(() => jukebox?.PlayTrack("piggybank/Audio/stamp"), 1.1);
        this.DelayAction(() => jukebox?.PlayTrack("piggybank/Audio/stamp_card_fade_out"), 3);
        // The card looks the same in all languages.
        skeletonGraphic!.Play(skeletonGraphic.Has(clip) ? clip : english, animationCompletedCallback);
    }

    public void Hide() => SceneObject.SetActive(false);
}

internal static class StampCard
{
    /// <summary>The first places show their stamps.</summary>
    public static void Show(SceneObject[] places, int count)
    {
        foreach (var (i, place) in places.Index()) place.Find("stamp")!.SetActive(i < count);
    }
}
