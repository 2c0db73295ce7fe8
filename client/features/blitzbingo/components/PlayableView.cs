using Source.Components.SwitchView;

namespace Source.Events.BlitzBingo.Components;

/// <summary>All balls are there: the player starts his ticket, plainly or with a dearer one that pays more.</summary>
public sealed class PlayableView : SwitchViewController
{
    public SkinableText? rewardAmount, rewardUpgradeAmount, rewardUpgradeCost;

    /// <summary>Says that the wallet holds less than the upgrade costs, or that the ticket did not come.</summary>
    public Popup? tooFewChips, trouble;

    private bool _isStarting;

    protected override void OnEnable()
    {
        var bingo = BlitzBingoEvent.Instance;
        rewardAmount?.Value = Short(bingo.PayoutBingoAmount);
        rewardUpgradeAmount?.Value = Short(bingo.UpgradedPayoutBingoAmount);
        rewardUpgradeCost?.Value = bingo.UpgradeCost.ToChipString(withChipIcon: true);

        static string Short(long chips) => chips.ToNarrowChipString(decimals: 1);
    }

    public void OnTapPlay() => Start(false);

    public void OnTapWager()
    {
        if (BlitzBingoEvent.Instance.CanUpgrade) Start(true);
        else tooFewChips?.PopUp();
    }

    private async void Start(bool useUpgrade)
    {
        if (_isStarting) return;
        _isStarting = true;
        bool isStarted = await BlitzBingoEvent.Instance.StartBingo(useUpgrade);
        _isStarting = false;
        if (!isStarted && this.IsAlive()) trouble?.PopUp();
    }
}
