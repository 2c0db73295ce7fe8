/*
 * Shows a day that has come, with one chips icon and one amount text that move to whichever side
 * is up. SetFaceView and SetBackView do this through ShowChips, which expects AssignData to have
 * been called for the amount. AddSubscriptionRewards fills the subscriber's labels and records the
 * kinds and chips that HomePage reads to plan its flights. Two holders, one for the day and one
 * for the subscription, are cross-faded by Swap.
 */
using Source.Features.DailyLoginBonus.Network.Responses;

namespace Source.Features.DailyLoginBonus.Components.Items;

/// <summary>
/// The kinds are bits: Chips 1 and Joker 2 together give 3, which is Both, so adding them one by
/// one needs no special case.
/// </summary>
[Flags]
public enum SubscriptionRewards { None = 0, Chips = 1, Joker = 2, Both = 3 }

/// <summary>A day that has come: its chips, on the back once they are collected. A subscriber finds something more behind them.</summary>
public sealed class UnlockedState : DoubleFaceState
{
    private const string CollectableBgAddress = "dailyloginbonus/sprites/tile_unlocked";
    private const string CollectedBgAddress = "dailyloginbonus/sprites/tile_default";

    public SkinableText? chipsAmountTxt;

    /// <summary>Today's chips, and what a subscriber gets: one at a time.</summary>
    public CanvasGroup? dailyHolder, subscriptionHolder;
    public DefaultButton? showSubscriptionBtn, backBtn;
    public SkinableText? subChipsAmountTxt, subJokerAmountTxt;

    private readonly float _transitionSpeed = 0.25f;
    private DailyBonusReward? _rewardData;

    public SubscriptionRewards SubscriptionRewards { get; private set; }
    public long SubscriptionChips { get; private set; }

    public override void Initialize(int itemIndex, int currentDay, Action onTapItem)
    {
        base.Initialize(itemIndex, currentDay, onTapItem);
        showSubscriptionBtn!.Clicked += ShowSubscriptionRewards;
        backBtn!.Clicked += ShowDailyRewards;
    }

    public void AssignData(DailyBonusReward? reward) => _rewardData = reward;

    public override void SetFaceView()
    {
        ShowChips(faceState!, FaceImage, CollectableBgAddress);
        base.SetFaceView();
        if (chipsIcon!.SceneObject.ActiveInHierarchy) ChipsImageFx?.Play();
    }

    public override void SetBackView()
    {
        ChipsImageFx?.Stop();
        ShowChips(backState!, BackImage, CollectedBgAddress);
        base.SetBackView();
    }

    private void ShowChips(SceneObject side, SkinableImage background, string address)
    {
        SetChipsParent(side);
        // Without a reward the amount text keeps what it had; this happens in Initialize, which
        // draws the face before AssignData.
        if (_rewardData?.Reward is { } reward) chipsAmountTxt!.Value = reward.Amount.ToChipString();
        chipsIcon!.Address = TodayChipsAddress + Index;
        background.Address = ForDay(address);
    }

    public void SetChipsParent(SceneObject parent)
    {
        // The order matters: the icon comes second, takes index 0 and pushes the amount to index
        // 1, directly after it.
        foreach (Component part in new Component[] { chipsAmountTxt!, chipsIcon! })
        {
            part.SceneObject.SetParent(parent, keepWorldPlace: false);
            part.SceneObject.SiblingIndex = 0; // signs lie on the chips
            part.Transform.LocalScale = new(1);
        }
    }

    // ---- for subscribers

    public void AddSubscriptionRewards(SubscriptionReward[] rewards)
    {
        (SubscriptionRewards, SubscriptionChips) = (SubscriptionRewards.None, 0);
        // Both labels start hidden, so a kind missing from the new rewards does not keep an old
        // amount on show.
        subChipsAmountTxt!.SceneObject.SetActive(false);
        subJokerAmountTxt!.SceneObject.SetActive(false);
        foreach (var reward in rewards)
            switch (reward.Type)
            {
                case SubscriptionReward.Chips:
                    // Amounts are not summed: of two chips entries, 100 and 50, the last one stays
                    // and the result is 50. Types other than chips and joker are passed over.
                    SubscriptionChips = reward.Amount;
                    Add(SubscriptionRewards.Chips, subChipsAmountTxt, reward.Amount.ToChipString(withChipIcon: true));
                    break;
                case SubscriptionReward.Joker:
                    Add(SubscriptionRewards.Joker, subJokerAmountTxt, $"{reward.Amount} {TextIcons.Joker}");
                    break;
            }
        // An empty list ends here, before the button that leads to the subscriber's rewards is
        // switched on.
        if (SubscriptionRewards == SubscriptionRewards.None) return;
        showSubscriptionBtn!.SceneObject.SetActive(true);
        showSubscriptionBtn.Transform.LocalScale = new(1);
    }

    private void Add(SubscriptionRewards kind, SkinableText label, string amount)
    {
        SubscriptionRewards |= kind;
        label.SceneObject.SetActive(true);
        label.Value = amount;
    }

    public void ShowSubscriptionRewards()
    {
        // The chips move into the daily holder to fade out together with it. The alphas are set
        // outright, so the cross-fade starts from the same picture whatever was shown before.
        SetChipsParent(dailyHolder!.SceneObject);
        dailyHolder.Alpha = 1;
        subscriptionHolder!.Alpha = 0;
        Swap(subscriptionHolder, dailyHolder);
    }

    public void ShowDailyRewards()
    {
        // The chips go back to the face when the subscription holder has faded out and been
        // switched off, not before.
        Swap(dailyHolder!, subscriptionHolder!, () => SetChipsParent(faceState!));
    }

    private void Swap(CanvasGroup shown, CanvasGroup hidden, Action? then = null)
    {
        shown.SceneObject.SetActive(true);
        shown.FadeTo(1, _transitionSpeed);
        hidden.FadeTo(0, _transitionSpeed).OnComplete(() =>
        {
            hidden.SceneObject.SetActive(false);
            then?.Invoke();
        });
    }

    /// <summary>Today's chips have flown; now these.</summary>
    public void OnCollectSubscriptionRewards()
    {
        // The tile lies on its back by now and its face is switched off, so both holders must move
        // over to be seen.
        subscriptionHolder!.SceneObject.SetParent(backState, keepWorldPlace: false);
        dailyHolder!.SceneObject.SetParent(backState, keepWorldPlace: false);
        ShowSubscriptionRewards();
        // Going back would place the chips on the face, which is hidden at this point, so that way
        // is closed.
        backBtn!.SceneObject.SetActive(false);
    }
}
