/*
 * Holds the screens for the times when no dig is running, and a component that turns things.
 * GameInactiveView fades through its infos, by time or with one picked by chance. GameRewardView
 * shows the last game's numbers: UpdateView brings the record, a tap opens the reward layer with
 * it, and ShowCollected ends the waiting. The Initialize methods set up what the later calls use.
 */
using Source.Components.SwitchView;
using Source.Events.DinoDigger.Network.Responses;

namespace Source.Events.DinoDigger.Components;

/// <summary>Nobody digs: explains what the dig is about.</summary>
public sealed class GameInactiveView : SwitchViewController
{
    public List<CanvasGroup> infoList = [];

    /// <summary>Shows one after the other; else one by chance.</summary>
    public bool autoTransition;
    public float transitionSpeed = 0.4f, infoDuration = 5;

    private CanvasGroup? _currentInfo;
    private float _elapsedTime;
    private int _index;

    public void Initialize()
    {
        foreach (var info in infoList) info.Alpha = 0;
        // Without autoTransition this choice stays, as OnFrame does nothing then.
        if (infoList.Count > 0) Show(autoTransition ? 0 : Random.Shared.Next(infoList.Count));
    }

    protected override void OnFrame()
    {
        if (!autoTransition || infoList.Count < 2) return;
        _elapsedTime += (float)Time.Delta;
        // Goes round: with three infos, index 2 is followed by (2 + 1) % 3 = 0. Show also sets the
        // time back to zero.
        if (_elapsedTime >= infoDuration) Show((_index + 1) % infoList.Count);
    }

    private void Show(int index)
    {
        (_index, _elapsedTime) = (index, 0);
        // Null at the first info, when there is nothing to fade out.
        _currentInfo?.FadeTo(0, transitionSpeed);
        _currentInfo = infoList[index];
        _currentInfo.FadeTo(1, transitionSpeed);
    }
}

/// <summary>The dig begins in a moment.</summary>
public sealed class GamePendingView : SwitchViewController;

/// <summary>The dig is over: what the player did, and what waits for him.</summary>
public sealed class GameRewardView : SwitchViewController
{
    public DefaultButton? rewardBtn;
    public SkinableText? playerNameTxt, dugUpTxt, discoveredTxt, missedOutTxt;
    public Avatar? playerAvatar;

    /// <summary>Flies when the rewards are collected.</summary>
    public ChipsStream? chips;

    private LastGameData? _data;

    public void Initialize()
    {
        // Meant to run once for each view, since a second call would add the handler again and
        // open the layer twice.
        rewardBtn!.Clicked += OnTapCollectReward;
        playerNameTxt!.Value = App.Instance.Data.User.UserName.AsTyped();
        Event.GetAvatar(App.Instance.UserId, data =>
        {
            if (data != null && this.IsAlive()) playerAvatar!.SetFromAvatarData(data);
        });
    }

    public void UpdateView(LastGameData data)
    {
        _data = data;
        rewardBtn!.SceneObject.SetActive(data.HasReward);
        dugUpTxt!.Value = $"{data.Stats?.DigUps}";
        discoveredTxt!.Value = $"{data.Stats?.DigUpHits}";
        missedOutTxt!.Value = $"{data.Stats?.DigUpFail}";
    }

    public void OnTapCollectReward()
    {
        SoundController.Play(SfxList.open_collect_layer);
        // Needs a record from UpdateView, which is also what shows the button, and only if there
        // is a reward.
        Event.Instance.OpenRewardLayer(_data!.Rewards!);
    }

    /// <summary>Nothing waits any more.</summary>
    public void ShowCollected()
    {
        // The visible button stands for rewards that still wait. Hiding it before the chips fly
        // makes a repeated call do nothing.
        if (!rewardBtn!.SceneObject.ActiveSelf) return;
        rewardBtn.SceneObject.SetActive(false);
        chips?.MakeItRain((_data?.Rewards ?? []).Select(found => found.ToReward()));
    }
}

/// <summary>Turns without end.</summary>
public sealed class Rotator : Component
{
    private const float DegreesASecond = 180;

    public float rotationSpeed = 1;

    /// <summary>
    /// At a rotationSpeed of 1 half a second turns it by 90 degrees, whatever the frame rate. The
    /// remainder by 360 keeps the angle from growing without end.
    /// </summary>
    protected override void OnFrame() =>
        Transform.LocalRotation = Transform.LocalRotation with { Z = (Transform.LocalRotation.Z + (float)Time.Delta * DegreesASecond * rotationSpeed) % 360 };
}
