/*
 * Shows what the places win, a won round and a reached goal. InfoScene requests its prizes itself,
 * while the two win scenes get theirs from Event as a SceneParameter. A round's prize is collected
 * only when RoundWinScene closes, whereas a goal is booked before WinScene is suggested. On
 * closing, both call Event again, through CollectRoundWin or Refresh.
 */
using Source.Events.OrvantaLeague.Components;
using Source.Events.OrvantaLeague.Network;

namespace Source.Events.OrvantaLeague.Scenes;

/// <summary>What each place wins.</summary>
public sealed class InfoScene : SceneController
{
    /// <summary>One for each class of prizes, the best first.</summary>
    public RewardBlock[] blocks = [];
    public SceneObject? loadingSpinner, failed;

    public override void Initialize(SceneParameter parameter) => Load();

    public void Load()
    {
        // Puts everything back to waiting, so that Load can run again after a failure.
        foreach (var block in blocks) block.SceneObject.SetActive(false);
        failed?.SetActive(false);
        loadingSpinner?.SetActive(true);
        new RewardOverviewRequest().Request(Show, _ =>
        {
            // The answer may come after the scene is gone, and its objects must not be touched
            // then.
            if (!this.IsAlive()) return;
            loadingSpinner?.SetActive(false);
            failed?.SetActive(true);
        });
    }

    private void Show(RewardOverviewResponse answer)
    {
        if (!this.IsAlive()) return;
        loadingSpinner?.SetActive(false);
        // Zip stops at the shorter side: with 5 blocks and 3 places the last two blocks stay
        // hidden, as Load left them, and surplus places are not shown.
        foreach (var (block, place) in blocks.Zip(answer.Data.OrderBy(place => place.From)))
        {
            block.SceneObject.SetActive(true);
            block.Set(place);
        }
    }
}

/// <summary>The player has won a place; closing it collects the prize.</summary>
public sealed class RoundWinScene : SceneController
{
    public RewardItem? reward;
    public SkinableText? amountLabel;
    public SkinableImage? placeIcon;

    /// <summary>Only for a prize that the purse feels.</summary>
    public SceneObject? rays;

    /// <summary>Only when the prize could not be collected the first time.</summary>
    public SceneObject? trouble;

    private RoundReward _won = new();

    public override void Initialize(SceneParameter parameter)
    {
        // Without the parameter the empty prize stays: rank 0 and no items.
        _won = parameter.GetValueAs<RoundReward>("roundReward") ?? _won;
        var points = _won.Items.Find(leaguePoints: true);
        amountLabel?.Value = points == null ? TextIcons.LeaguePoints : $"{points.Amount.ToInt().ToChipString()} {TextIcons.LeaguePoints}";
        reward?.Reward = _won.Items.Find(leaguePoints: false)?.ToReward();
        // Reads the item set on the line before; without one the amount counts as 0.
        rays?.SetActive(App.Instance.Purse.IsTreasure(reward?.Reward?.Amount ?? 0));
        placeIcon?.Address = "orvantaleague/roundwinlayer/" + _won.Rank;
        bool hasFailed = parameter.GetValueAs<bool>("failed");
        trouble?.SetActive(hasFailed);
        if (!hasFailed) Jukebox.PlayOneShot("orvantaleague/sounds/round_win", AudioManager.Channel.SFX, 1, 1);
    }

    protected override void OnRequestCloseScene()
    {
        // Has to be read before the base call, which may change it. Only the first request to
        // close collects; another one would send a second collect request.
        bool isFirst = !IsClosing;
        base.OnRequestCloseScene();
        if (isFirst) Event.Instance.CollectRoundWin(_won);
    }
}

/// <summary>The player has reached a goal, and it is paid.</summary>
public sealed class WinScene : SceneController
{
    public LocalizedText? desc;
    public RewardItem? rewardItem;

    /// <summary>Only for a prize that the purse feels.</summary>
    public SceneObject? rays;
    public ChipsStream? chips;

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.GetValueAs<BookingGoal>("bookingGoal") is not { } goal) return;
        desc?.AddReplacement("amount", goal.Goal.AmountText ?? "");
        var won = goal.Rewards.FindChips()?.ToReward();
        rewardItem?.Reward = won;
        rays?.SetActive(App.Instance.Purse.IsTreasure(won?.Amount ?? 0));
        if (won != null) chips?.HoldBack([won]);
        Jukebox.PlayOneShot("orvantaleague/sounds/goal", AudioManager.Channel.SFX, 1, 1);
    }

    protected override void OnRequestCloseScene()
    {
        base.OnRequestCloseScene();
        // When the new board arrives, an active GameTeaser tries to book again, so the next
        // collectable goal gets its turn.
        Event.Instance.Refresh();
    }
}
