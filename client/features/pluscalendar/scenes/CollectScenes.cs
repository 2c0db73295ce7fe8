/*
 * Shows a stage's rewards and sends what the player decides: collect it, unlock it for jokers, or
 * unlock all that is missing. CollectRewardScene finds its stage by the "stage" parameter, keeps
 * it in Shown and fills the reward items from it. UnlockRewardScene builds on that and adds the
 * price, so it needs the base's Initialize to run first. UnlockAllScene has no stage of its own
 * and asks the Event for the special reward stage, both when it opens and when the player buys. A
 * scene that finds no stage closes itself.
 */
using Source.Events.PlusCalendar.Network;

namespace Source.Events.PlusCalendar.Scenes;

/// <summary>What a stage brings, and what it would bring with the pass.</summary>
public class CollectRewardScene : SceneController
{
    public LocalizedText? plusStageLabel;
    public RewardItem? plusRewardItem;

    /// <summary>With the pass, and without it.</summary>
    public SceneObject? plusActive, plusInactive, plusBuyButton, lockIcon;

    /// <summary>One reward stands alone, several in one or two lines.</summary>
    public RewardItem? singleRewardItem;
    public SceneObject? rewardLine1, rewardLine2;
    public List<RewardItem> rewardItems = [];

    /// <summary>Lead to the pass's other rewards, if there are several.</summary>
    public SceneObject? plusLeft, plusRight;

    /// <summary>
    /// Index of the pass reward on show, kept within the list by ShowPlusReward; it stays 0 while
    /// there is none.
    /// </summary>
    private int _plusRewardShowIndex;

    /// <summary>
    /// Null until Initialize has found the stage, and still null when there is none; derived scenes
    /// must check it after base.Initialize.
    /// </summary>
    protected Stage? Shown { get; private set; }

    public override void Initialize(SceneParameter parameter)
    {
        Shown = Event.Instance.GetStage(parameter.GetValueAs<int>("stage"));
        if (Shown == null)
        {
            CloseScene();
            return;
        }
        // The season's end pays what was reached; the same stage of the next one is another.
        int season = Event.Instance.Data!.ExpireCalendar;
        // Missing data closes the scene as well, because null differs from the remembered number.
        Event.Instance.KeepInformed(this, calendar =>
        {
            if (calendar.Data?.ExpireCalendar != season) CloseScene();
        });
        var free = Shown.RewardsFree;
        bool isSingle = free.Count == 1;
        singleRewardItem!.SceneObject.SetActive(isSingle);
        rewardLine1!.SetActive(!isSingle);
        // The second line is needed only when the first is full. With six reward items the first
        // holds (6 + 1) / 2 = 3, so it appears from the fourth reward on.
        rewardLine2!.SetActive(!isSingle && free.Count > (rewardItems.Count + 1) / 2);
        if (isSingle) singleRewardItem.Reward = free[0].ToReward();
        else
            for (int i = 0; i < rewardItems.Count; i++)
            {
                // Items beyond the number of rewards are hidden, and rewards beyond the number of
                // items are not shown. With no free reward at all the first line stays, with
                // nothing in it.
                rewardItems[i].SceneObject.SetActive(i < free.Count);
                if (i < free.Count) rewardItems[i].Reward = free[i].ToReward();
            }
        ShowPlusReward(0);
        plusLeft?.SetActive(Shown.RewardsPlus.Count > 1);
        plusRight?.SetActive(Shown.RewardsPlus.Count > 1);
        plusStageLabel?.SetReplacements("number", Shown.Number.ToString(), "", "");
        bool hasPlus = Event.Instance.Data!.PlusEnabled;
        plusActive?.SetActive(hasPlus);
        foreach (var part in new[] { plusInactive, plusBuyButton, lockIcon }) part?.SetActive(!hasPlus);
    }

    /// <summary>
    /// Goes round in a circle: with three rewards, index -1 becomes (-1 + 3) % 3 = 2, and index 3
    /// becomes 0. The early return for an empty list also keeps the modulo from dividing by zero.
    /// </summary>
    private void ShowPlusReward(int index)
    {
        var rewards = Shown!.RewardsPlus;
        plusRewardItem!.SceneObject.SetActive(rewards.Count > 0);
        if (rewards.Count == 0) return;
        _plusRewardShowIndex = (index + rewards.Count) % rewards.Count;
        plusRewardItem.Reward = rewards[_plusRewardShowIndex].ToReward();
    }

    public void OnTapPlusRewardLeft() => ShowPlusReward(_plusRewardShowIndex - 1);
    public void OnTapPlusRewardRight() => ShowPlusReward(_plusRewardShowIndex + 1);
    public void OnTapGetPlusButton() => Event.Instance.ShowPlusScene();

    public void OnTapCollectButton()
    {
        if (IsClosing) return;
        // A stage that cannot be collected now sends nothing, and the tap only closes the scene.
        // The session is reloaded in the request's callback, not here.
        if (Shown is { Collectable: true } stage) new RewardCollectRequest(stage.Number).Request(_ => App.Instance.Session.Reload(false));
        CloseScene();
    }
}

/// <summary>A stage that was missed can still be had for jokers.</summary>
public sealed class UnlockRewardScene : CollectRewardScene
{
    public LocalizedText? title;
    public SkinableText? jokerAmount;

    public override void Initialize(SceneParameter parameter)
    {
        base.Initialize(parameter);
        // The base has already asked to close when there is no stage, so there is nothing to fill
        // in.
        if (Shown is not { } stage) return;
        title!.SetReplacements("day", stage.Number.ToString(), "", "");
        jokerAmount!.Value = ((long)stage.JokerPrice).ToChipString();
    }

    public void OnTapUnlockButton()
    {
        // When TryJokerBailout returns true, nothing is unlocked and this scene stays open.
        // IsClosing comes first, so a second tap during closing does not get that far.
        if (IsClosing || App.Instance.Data.User.TryJokerBailout(Shown!.JokerPrice, () => { })) return;
        Event.Instance.UnlockStage(Shown.Number);
        CloseScene();
    }
}

/// <summary>At the season's end all missing stages can be had at once.</summary>
public sealed class UnlockAllScene : SceneController
{
    public LocalizedText? descLabel;
    public SkinableText? amountLabel;

    public override void Initialize(SceneParameter parameter)
    {
        if (Event.Instance.GetSpecialRewardStage() is not { } gift)
        {
            CloseScene();
            return;
        }
        descLabel!.SetReplacements("amount", gift.JokerPrice.ToString(), "", "");
        amountLabel!.Value = ((long)gift.JokerPrice).ToChipString();
    }

    public void OnTapPurchase()
    {
        if (IsClosing) return;
        CloseScene();
        // The stage is asked for again, so the price that is checked and sent is the one of this
        // moment. The scene is closing already, whether or not the request goes out.
        if (Event.Instance.GetSpecialRewardStage() is { JokerPrice: var price } && !App.Instance.Data.User.TryJokerBailout(price, () => { }))
            Event.Instance.SendUnlockAllRequest(price);
    }
}

/// <summary>Tells how a season goes.</summary>
public sealed class HelpScene : SceneController
{
    public override void Initialize(SceneParameter parameter) { }
}
