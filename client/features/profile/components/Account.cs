/*
 * Shows the player's name, id, level and progress, with a panel below for the next level's
 * rewards. UpdateUI fills everything from the user data, at the start and at each Updated event
 * while the component is enabled, and works out how tall the open panel must be. ShowDetails holds
 * whether it is open; a change runs DisplayDetails, which animates SetHeight between the two
 * heights.
 */
using System.Numerics;
using Source.Core.Data;
using Source.Core.Localization;

namespace Source.Features.Profile.Components;

/// <summary>Who the player is and how far he has come; what the next level brings slides out below.</summary>
public sealed class Account : Component
{
    /// <summary>
    /// Retracted is the height of the closed panel and is part of each height given to SetHeight;
    /// only what exceeds it is visible reward space.
    /// </summary>
    private const float Retracted = 180, RowHeight = 120;
    private const int CardsInRow = 5;

    public SkinableText? username, userId;
    public LocalizedText? levelLabel;

    /// <summary>Says that what slides out is still to come.</summary>
    public LocalizedText? nextLevelLabel;
    public ProgressBar? progressBar;
    public Ease extendEase = Ease.OutCubic;
    public Box? contentExtender, contentMask, additionalInfoGrid, extendArrow;
    public ProfileLevelReward? rewardPrefab;

    /// <summary>
    /// An _extendedHeight equal to Retracted means that there are no reward cards.
    /// </summary>
    private float _extendedHeight = Retracted, _prefabStandardHeight;
    private bool _showDetails;

    public bool ShowDetails
    {
        get => _showDetails;
        set
        {
            if (_showDetails == value) return;
            _showDetails = value;
            DisplayDetails(value);
        }
    }

    /// <summary>
    /// Must be read before SetHeight first changes the box, since later heights are added to this
    /// one.
    /// </summary>
    protected override void OnCreate() => _prefabStandardHeight = SceneObject.Box.Size.Y;

    protected override void OnEnable() => App.Instance.Data.User.Updated += UpdateUI;

    protected override void OnDisable()
    {
        // The app may be gone already when the component is disabled, and then there is nothing to
        // unsubscribe from.
        if (App.Instance is { } app) app.Data.User.Updated -= UpdateUI;
    }

    /// <summary>
    /// Updated only tells of later changes, so the present state is drawn here once.
    /// </summary>
    protected override void OnStart() => UpdateUI(App.Instance.Data.User);

    public void ToggleDetails() => ShowDetails = !ShowDetails;

    public void CopyUserIdToClipboard() => Clipboard.Text = App.Instance.UserId;

    private void UpdateUI(UserData player)
    {
        username!.Value = player.UserName.AsTyped();
        userId!.Value = "USER-ID: " + player.Id;
        levelLabel!.AddReplacement("level", player.Level.ToChipString());
        progressBar!.Progress = player.LevelProgress;
        nextLevelLabel?.AddReplacement("level", (player.Level + 1).ToChipString());
        nextLevelLabel?.SceneObject.SetActive(player.LevelRewardCards.Length > 0);
        // The cards are built anew at each update; without this the old ones would pile up.
        additionalInfoGrid!.SceneObject.DestroyChildren();
        foreach (var card in player.LevelRewardCards) rewardPrefab!.Copy(additionalInfoGrid.SceneObject).DisplayReward(card);
        // Integer division that rounds up to whole rows: 0 cards give 0, 5 cards give 9 / 5 = 1
        // row or 120, 6 cards give 10 / 5 = 2 rows or 240.
        float height = (player.LevelRewardCards.Length + CardsInRow - 1) / CardsInRow * RowHeight;
        additionalInfoGrid.Size = additionalInfoGrid.Size with { Y = height };
        _extendedHeight = height + Retracted;
        // An open panel takes the new height at once, without animation; a closed one uses it when
        // it is next opened.
        if (_showDetails) SetHeight(_extendedHeight);
    }

    private void DisplayDetails(bool show)
    {
        // Without cards the arrow only shakes. The setter has stored the new state by then, so
        // cards that arrive while it is true appear at the next update.
        if (_extendedHeight == Retracted)
        {
            extendArrow!.PunchRotation(new Vector3(5), 0.5, 20, 1);
            return;
        }
        var (from, to) = show ? (Retracted, _extendedHeight) : (_extendedHeight, Retracted);
        Tween.Count(from, to, 0.5, SetHeight).SetEase(extendEase);
        extendArrow!.ScaleTo(new Vector3(1, show ? -1 : 1, 1), 0.5);
    }

    private void SetHeight(float height)
    {
        // The tween can outlive the component and would then touch destroyed boxes.
        if (!this.IsAlive()) return;
        // With two rows the height is 240 + 180 = 420: the component grows by 240 over its prefab
        // height, the extender is 420 and the mask 240. At 180 the mask is 0 and the component has
        // its prefab height.
        SceneObject.Box.Size = SceneObject.Box.Size with { Y = height + _prefabStandardHeight - Retracted };
        contentExtender!.Size = contentExtender.Size with { Y = height };
        contentMask!.Size = contentMask.Size with { Y = height - Retracted };
    }
}

/// <summary>One thing that the next level brings.</summary>
public sealed class ProfileLevelReward : Component
{
    public SkinableImage? rewardIcon;
    public SkinableText? rewardTitle, rewardSubtitle;

    /// <summary>Takes the icon's place when the level opens a game.</summary>
    public RemoteImage? gamePicture;

    public void DisplayReward(RewardHelper.LevelUpRewardParams card)
    {
        // Only a feature whose slug leads to a valid game gets a picture and the game's name;
        // other features go on to the icon below.
        if (card.rewardType == RewardHelper.RewardType.Feature && card.slug.ToGame() is { IsValid: true } game)
        {
            _ = gamePicture?.LoadUrl(game.RoundThumbnailUrl);
            rewardTitle!.Value = App.Instance.Localization.GetTranslatedText("levelup.new_game");
            rewardSubtitle!.Value = game.Name;
            return;
        }
        rewardIcon!.Address = "levelup/icons/lvlup_stat_icon_" + card.slug;
        bool isFeature = card.rewardType == RewardHelper.RewardType.Feature;
        var texts = App.Instance.Localization;
        // A feature has a common title, and its slug gives the subtitle. For other cards the slug
        // gives the title and the amount the subtitle, with the increase added only when it is
        // above zero.
        rewardTitle!.Value = texts.GetTranslatedText(isFeature ? "levelup.newFeature" : "levelup." + card.slug);
        if (isFeature) rewardSubtitle!.Value = texts.GetTranslatedText("levelup." + card.slug);
        else rewardSubtitle!.Value = card.amount.ToChipString()
            + (card.difference > 0 ? $" {TextIcons.Upgrade}<color=\"white\">+{card.difference.ToChipString()}" : "");
    }
}
