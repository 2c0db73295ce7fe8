/*
 * Runs the level-up popup on a timetable that Initialize sets up with delayed actions: the chips
 * count up, the cards appear one by one, the background starts to take taps, and at last the popup
 * closes by itself. The chip total found in Initialize is shared with TransferChips, and the list
 * of rewards with ShowCards, so both must be set before those run. Closing checks the milestones
 * of other features and reloads the session.
 */
using Source.AssetManagement.Assets;
using Source.Features.LevelUp.Components;

namespace Source.Features.LevelUp.Scenes;

/// <summary>Celebrates a new level: counts the chips up and shows one card for each thing that it brings.</summary>
public class LevelUpScene : SceneController
{
    /// <summary>
    /// Seconds. The first two count from Initialize; TimeForCard is the pause after each card.
    /// </summary>
    private const double TapsCountAfter = 1.5, ClosesAfter = 10, TimeForCard = 0.3;

    public Listeners onRewardsDisplayed = new();
    public SkinableText? levelText, loyaltyBonus, chipsAmount;
    public LevelUpReward? rewardPrefab;
    public SceneObject? rewardHolder;

    /// <summary>Takes them to the wallet while they are counted.</summary>
    public ChipsStream? chipsStream;
    public Jukebox? jukebox;

    /// <summary>A tap on it closes the popup.</summary>
    public DefaultButton? background;
    public List<ParticleEmitter> confettiCanons = [];

    /// <summary>When the chips start to count, and when the cards come; seconds after the popup appeared.</summary>
    public float chipsAt = 0.4f, rewardsAt = 0.8f;
    public int debugLevel;
    public List<RewardHelper.LevelUpRewardParams> debugParameters = [];

    private List<RewardHelper.LevelUpRewardParams> _paramsToDisplay = [];
    private long _totalChipsAmount;
    private Tween? _counting;

    public override void Initialize(SceneParameter parameter)
    {
        _ = SkinConfettiColors();
        // Locked until AddCloseTrigger runs after 1.5 seconds, so that a tap meant for the screen
        // before does not close the popup unseen.
        if (background != null) background.Interactable = false;
        if (levelText != null) levelText.Value = $"{(parameter.TryGetValueAs("level", out int level) ? level : debugLevel)}";
        _paramsToDisplay = parameter.GetValueAs<List<RewardHelper.LevelUpRewardParams>>("rewardParams") ?? debugParameters;
        // Only the first card with the slug "chips", in any case, sets the total. Without one the
        // total stays 0 and no chips rain.
        if (_paramsToDisplay.Find(card => card.slug.Equals("chips", StringComparison.OrdinalIgnoreCase)) is { } chips) PrepareChips(chips.amount);
        this.DelayAction(CloseScene, ClosesAfter);
        this.DelayAction(AddCloseTrigger, TapsCountAfter);
        this.DelayAction(() => TransferChips(1.2f), chipsAt);
        this.DelayAction(ShowRewards, rewardsAt);
    }

    private void PrepareChips(long amount)
    {
        _totalChipsAmount = amount;
        // Held back before the count begins, so that the wallet does not show the new chips ahead
        // of the stream.
        chipsStream?.HoldBack(amount);
        ShowChips(0);
        if (loyaltyBonus == null) return;
        float extra = Neighbours.ExtraChips;
        loyaltyBonus.SceneObject.Parent!.SetActive(extra > 0);
        // Rounded, not just cut: 0.29f times 100 is slightly below 29 and a bare cast would print
        // 28.
        loyaltyBonus.Value = $"{App.Instance.Localization.GetTranslatedText("levelup.loyalty_bonus")} +{((int)Math.Round((double)extra * 100)).ToPercentText()}";
    }

    private void ShowChips(long amount) => chipsAmount?.Value = amount.ToChipString(withChipIcon: true);

    public void TransferChips(float duration)
    {
        // Kept so that OnDestroy can stop it. With the default times it starts at 0.4 and ends at
        // about 1.6 seconds.
        _counting = TavoUtils.NumberStreamEffect(0, _totalChipsAmount, duration, ShowChips);
        if (_totalChipsAmount > 0) chipsStream?.MakeItRain();
    }

    public void ShowRewards() => StartRoutine(ShowCards());

    private IEnumerator<Wait> ShowCards()
    {
        yield return Wait.Seconds(0.2);
        // Copies all cards first and fills them in turn, so each card has its place in the holder
        // before it shows. With the default start at 0.8, three cards come at about 1.0, 1.3 and
        // 1.6 seconds, and the listeners are told at 1.9. An empty list tells them right after the
        // first wait.
        var cards = _paramsToDisplay.ConvertAll(_ => rewardPrefab!.Copy(rewardHolder));
        for (int i = 0; i < cards.Count; i++)
        {
            cards[i].DisplayReward(_paramsToDisplay[i]);
            jukebox?.PlayTrack("reward");
            yield return Wait.Seconds(TimeForCard);
        }
        onRewardsDisplayed.Invoke();
    }

    public void AddCloseTrigger()
    {
        if (background != null) background.Interactable = true;
    }

    /// <summary>However the popup closes.</summary>
    protected override void OnRequestCloseScene()
    {
        // Both the timer and a tap can ask to close; once the popup is closing, a further request
        // must not repeat the check and the reload.
        if (!IsClosing)
        {
            Neighbours.CheckMilestones();
            App.Instance.Session.Reload(false);
        }
        base.OnRequestCloseScene();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // A count still running would go on writing into the text of a destroyed popup.
        _counting?.Kill();
    }

    /// <summary>Every other emitter has the second colour, so that both fly mixed.</summary>
    public async Task SkinConfettiColors()
    {
        var colors = await Task.WhenAll(((string[])["colors/common/confetti_1", "colors/common/confetti_2"])
            .Select(address => AssetManager.LoadSkinnedAssetAsync<SkinColor>(address, false, this)));
        // The popup may be gone after the wait. If either colour is missing, all emitters keep
        // their own.
        if (this.IsAlive() && Array.TrueForAll(colors, color => color.Asset != null))
            foreach (var (i, emitter) in confettiCanons.Index())
            {
                var color = colors[i % 2].Asset!.color;
                (emitter.ColorStart, emitter.ColorEnd) = (color, color.WithAlpha(0));
            }
        // Outside the condition, so the handles are given back even when no colour was used.
        foreach (var (_, handle) in colors) AssetManager.Release(handle);
    }
}
