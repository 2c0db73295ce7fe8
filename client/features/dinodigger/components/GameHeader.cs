/*
 * Shows the player's shovels, detectors and finds above the map. Each UpdateView takes one kind of
 * record and ignores null, so the records may come in any order and a missing one leaves the
 * display as it was. Shovels come from two records, whose amounts are kept apart and added up by
 * ShowAmount. ShovelProgressBar fills up for the next shovel to be earned.
 */
using Source.Events.DinoDigger.Network.Responses;

namespace Source.Events.DinoDigger.Components;

/// <summary>The player's tools, above the map.</summary>
public sealed class GameHeader : Component
{
    public SkinableText? shovelsAmount, detectorsAmount;

    /// <summary>A sack with all that the player has found, until he gets it.</summary>
    public SkinableText? found;

    /// <summary>One for each shovel that can be earned by playing.</summary>
    public SceneObject[] shovels = [];
    public ShovelProgressBar[] shovelsProgress = [];

    /// <summary>
    /// The bar that shows now, or null when no further shovel can be earned.
    /// </summary>
    private ShovelProgressBar? _currentShovelProgress;
    private int _spinShovelAmount, _jokerShovelAmount;

    public bool Visibility { get => SceneObject.ActiveSelf; set => SceneObject.SetActive(value); }

    public void UpdateView(ShovelData? shovelData)
    {
        if (shovelData == null) return;
        _spinShovelAmount = shovelData.Amount;
        ShowSpinShovels(shovelData.Amount);
        ShowAmount();
        // The amount is also the index of the next shovel: with 2 of 4, shovelsProgress[2], the
        // third bar, fills up. At the maximum, or with too few bars, there is none.
        var next = shovelData.Amount < shovelData.Max ? shovelsProgress.ElementAtOrDefault(shovelData.Amount) : null;
        // Hides the old bar only if another takes over, so that plain progress does not touch it.
        if (next != _currentShovelProgress) _currentShovelProgress?.Hide();
        _currentShovelProgress = next;
        next?.SetFillAmount(shovelData.Progress);
    }

    public void UpdateView(UserData? userData)
    {
        if (userData == null) return;
        _jokerShovelAmount = userData.ShovelAmount;
        ShowAmount();
        detectorsAmount!.Value = $"{userData.DetectorAmount}";
    }

    public void UpdateView(GameData? gameData)
    {
        if (gameData == null) return;
        // Adds up the finds of one type; without finds the sum is 0.
        long Sum(string type) => (gameData.Found ?? []).Where(reward => reward.Type == type).Sum(reward => reward.ToReward().Amount);
        var (chips, jokers) = (Sum("chips"), Sum("joker"));
        found!.Value = chips.ToChipString(shortFlags: true, tsdFlag: true, decimals: 1) + (jokers > 0 ? $" {TextIcons.Joker}{jokers}" : "");
    }

    public void ShowSpinShovels(int amount)
    {
        // With an amount of 2, the shovels 0 and 1 show and the rest hide.
        for (int i = 0; i < shovels.Length; i++) shovels[i].SetActive(i < amount);
    }

    private void ShowAmount() => shovelsAmount!.Value = $"{_spinShovelAmount + _jokerShovelAmount}";
}

/// <summary>How near the next shovel is.</summary>
[Requires(typeof(CanvasGroup))]
public sealed class ShovelProgressBar : Component
{
    public Image? fill;

    public void Hide() => Show(0, 0);

    /// <param name="fillAmount">In percent.</param>
    public void SetFillAmount(int fillAmount) => Show(1, fillAmount / 100f);

    /// <summary>
    /// Hiding sets the alpha to 0 and leaves the object active. A progress of 45 percent arrives
    /// here as 0.45.
    /// </summary>
    private void Show(float alpha, float part) => (GetComponent<CanvasGroup>()!.Alpha, fill!.FillAmount) = (alpha, part);
}
