/*
 * Shows one goal and lets the player collect its rewards. Setting AchievementData fills the view;
 * a tap sends the request through the data controller, and its UserRewardsCollected event brings
 * the goal's new state back. Each card hears that event for all goals and picks out its own by
 * slug and game. _isBusy spans the time from tap to answer or failure.
 */
using Outdated.BookedRewards;
using Source.Features.Achievements.Network.Model;

namespace Source.Features.Achievements.Components;

/// <summary>A goal as a medal on its ribbon. While rewards wait, a tap collects them.</summary>
public sealed class AchievementCard : Component
{
    /// <summary>Each rings in its own way; what comes after gold rings like gold.</summary>
    private const int Medals = 3;

    private static readonly string[] Ribbons = ["ruby", "sapphire", "emerald", "amethyst", "lagoon"];

    public DefaultButton? showDetailButton;
    public LocalizedText? descText;
    public ProgressBar? progressBar;
    public SkinableText? countText;
    public AchievementIcon? achievementIcon;
    public SkinableImage? ribbon;

    /// <summary>Shine while something waits to be collected.</summary>
    public SceneObject? glow, news;

    private Achievement? _achievement;
    private bool _isViewInitialized, _isBusy;

    public Achievement? AchievementData
    {
        get => _achievement;
        set
        {
            // Null is stored, but the view keeps what it showed; taps then do nothing.
            if ((_achievement = value) == null) return;
            achievementIcon?.AchievementData = value;
            // Description and ribbon are set for the first goal alone, so a card is meant to keep
            // its goal and take new states of it.
            if (!_isViewInitialized)
            {
                _isViewInitialized = true;
                descText?.TranslationSlug = AchievementsDataController.DescriptionOf(value!);
                // The remainder keeps the index within the five ribbons: a SortDefault of 7 gives
                // 2, the emerald one.
                ribbon?.Address = "achievements/ribbons/" + Ribbons[value!.SortDefault % Ribbons.Length];
            }
            UpdateView(value!);
        }
    }

    protected override void OnCreate() => Feature.Instance.DataController!.UserRewardsCollected += OnCollected;

    /// <summary>
    /// The controller outlives the card and would go on calling it without this.
    /// </summary>
    protected override void OnDestroy()
    {
        if (Feature.Instance?.DataController is { } data) data.UserRewardsCollected -= OnCollected;
    }

    private void UpdateView(Achievement achievement)
    {
        progressBar?.Progress = achievement.Part;
        countText?.Value = $"{achievement.Progress.ToNarrowChipString()} / {achievement.Goal.ToNarrowChipString()}";
        glow?.SetActive(achievement.HasOpenRewards);
        news?.SetActive(achievement.HasOpenRewards);
        showDetailButton?.Interactable = achievement.HasOpenRewards;
    }

    public void OnClickDetailButton()
    {
        // A second tap while the request is under way is dropped, so the same rewards aren't
        // requested twice.
        if (_isBusy || _achievement is not { HasOpenRewards: true } achievement) return;
        Log.Print("Collects " + achievement.AchievementSlug, Feature.LogTag);
        _isBusy = true;
        Feature.Instance.DataController!.RequestUserRewardsCollect(achievement.AchievementSlug, GameOf(achievement), () => _isBusy = false);
    }

    /// <summary>
    /// Goals in all games have no game and give "", which the request expects for them.
    /// </summary>
    private static string GameOf(Achievement achievement) => achievement.GameSlug?.ToString() ?? "";

    private void OnCollected(Achievement collected)
    {
        if (_achievement is not { } old || old.AchievementSlug != collected.AchievementSlug || GameOf(old) != GameOf(collected)) return;
        // Reads the rewards from the old state, before the new one replaces it below. The busy
        // flag lets just the card that was tapped show them.
        if (_isBusy && old.OpenRewards is { } rewards) BookedRewardsScene.Show(rewards);
        _isBusy = false;
        AchievementData = collected;
        // Stage 0 rings like medal1, and stage 4 like medal3.
        _ = Jukebox.PlayOneShot("achievements/sounds/medal" + Math.Clamp(collected.Stage, 1, Medals));
    }
}
