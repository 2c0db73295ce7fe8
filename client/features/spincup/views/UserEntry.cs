/*
 * Fills one row of the ranking from a player. Initialize stores the player first, then draws the
 * avatar with the name and the numbers. UpdateLabels can run again later to follow progress, place
 * and reward, without touching avatar or name.
 */
using Source.Events.Competition2Shared;

namespace Source.Events.SpinCup.Views.Components;

/// <summary>A player's row in the ranking.</summary>
public sealed class UserEntry : Component
{
    public SkinableText? rewardAmountLabel, userNameLabel, scoreLabel, placeLabel;
    public Avatar? avatar;

    /// <summary>
    /// Null until Initialize has run, so neither UpdateLabels nor ShowAvatar may be called before
    /// it.
    /// </summary>
    public Player Player { get; private set; } = null!;

    /// <summary>Where it was put last.</summary>
    public int LastPlace { get; set; }

    /// <summary>Of the template that it was made from.</summary>
    public string EntryName { get; private set; } = "";

    public void Initialize(Player player, string entryName)
    {
        (Player, EntryName) = (player, entryName);
        ShowAvatar();
        UpdateLabels();
    }

    public void UpdateLabels()
    {
        scoreLabel?.Value = Player.Progress.ToChipString();
        placeLabel?.Value = Player.Place.ToString();
        rewardAmountLabel?.Value = $"{Player.Reward.ToChipString()} {TextIcons.Trophy}";
    }

    public void ShowAvatar()
    {
        // Without avatar data, name and picture both stay as they were.
        if (Player.Avatar is not { } look) return;
        userNameLabel?.Value = (look.Name ?? "").AsTyped();
        avatar?.SetFromAvatarData(look);
    }
}
