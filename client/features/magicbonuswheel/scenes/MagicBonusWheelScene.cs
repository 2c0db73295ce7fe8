/*
 * Leads one visit from waiting through the spin to the booked prize. WaitForTurn polls the feature
 * each second until a turn is due, then sets the wheel up and stops polling. ReadyToCollect, or a
 * first close tap that skips ahead, brings up the doubling panel, whose events end in
 * CollectBonus. That books the prize and closes the scene, or shows the trouble object so that
 * TryAgain can repeat the request. _isCollected keeps a second booking out while one is running or
 * done.
 */
using Source.Components.Touch;
using Source.Features.MagicBonusWheel.Components;
using Placement = Source.Core.Frameworks.VastrelAds.RewardedVideoAd.PlacementType;

namespace Source.Features.MagicBonusWheel.Scenes;

/// <summary>
/// The player turns the wheel, sees the bonuses run in, and collects or doubles. Who comes too early sees how long it takes, and
/// may shorten that.
/// </summary>
public sealed class MagicBonusWheelScene : SceneController
{
    public DuplicateReward? duplicateReward;
    public Wheel? magicBonusWheel;

    /// <summary>Objects whose animations play backwards when the screen goes.</summary>
    public SceneObject[] exitAnimations = [];
    public Prize? prize;
    public ChipsStream? chips;
    public SceneObject? spin, waiting, reduce, busy, trouble;
    public SkinableText? timeLeft;

    private Feature _feature = null!;
    private bool _isCollected, _isDoubled, _isAutoCollecting, _isReady;

    public override void Initialize(SceneParameter parameter)
    {
        _feature = Feature.Instance;
        duplicateReward!.OnCollect += CollectBonus;
        // The panel passes false when a video fails, so the player then collects the plain prize.
        duplicateReward.VideoAdFailedToShow += CollectBonus;
        duplicateReward.Initialize();
        this.DelayActionWithId("wait", WaitForTurn, 1, loops: -1, instant: true);
    }

    private void WaitForTurn()
    {
        _isReady = _feature.IsCollectAble;
        spin?.SetActive(_isReady);
        waiting?.SetActive(!_isReady);
        reduce?.SetActive(_feature.ReduceTimeEnabled);
        timeLeft?.Value = _feature.TimeUntilCollect.Formatted(true, true);
        // While waiting, only a wheel without fields is set up. Once the turn is due it is set up
        // again, because heartbeats may have brought another winner.
        if (magicBonusWheel!.Fields.Count == 0 || _isReady) magicBonusWheel.Setup(_feature.WinningFieldIndex, [.. _feature.AllFields.Select(prize => (long)prize)]);
        // Setup resets the rotation, so polling on would throw a spinning wheel back.
        if (_isReady) this.ClearDelayedActionWithId("wait");
    }

    public void ReduceTime() => App.Instance.VideoAds.StartRewardedVideo(Placement.Reduction, true);

    public void Spin()
    {
        if (!_isReady) return;
        spin?.SetActive(false);
        magicBonusWheel!.Spin();
    }

    public void StopWheel() => magicBonusWheel?.Stop();

    public void ReadyToCollect()
    {
        if (_isCollected) return;
        // With doubling switched off in the remote config there is nothing to choose, and the
        // prize is booked directly.
        if (App.Instance.Data.RemoteConfig.MagicWheelVideoDoubleFeatureEnabled) duplicateReward!.Show();
        else CollectBonus(false);
    }

    /// <summary>The first tap shows the result at once, the second one takes it.</summary>
    public void OnTapCloseScene()
    {
        // Before the turn is due, or after a failed request, a tap simply leaves; nothing is
        // booked.
        if (!_isReady || trouble is { ActiveSelf: true })
        {
            CloseScene();
            return;
        }
        // While the request runs or after it has succeeded, taps are ignored.
        if (busy is { ActiveSelf: true } || _isCollected) return;
        if (_isAutoCollecting)
        {
            duplicateReward!.Hide();
            CollectBonus(false);
            return;
        }
        // Remembers the first tap, so that the next one collects undoubled instead of snapping the
        // wheel again.
        _isAutoCollecting = true;
        spin?.SetActive(false);
        magicBonusWheel!.QuickSnap();
        duplicateReward!.Show();
    }

    /// <summary>Chips fly only when they were booked; else the player may try again, or leave the wheel as it is.</summary>
    private async void CollectBonus(bool isDoubled)
    {
        if (_isCollected) return;
        // The feature may have a new due time since the panel appeared; then no request is sent
        // and the screen closes.
        if (!_feature.IsCollectAble)
        {
            CloseScene();
            return;
        }
        (_isCollected, _isDoubled) = (true, isDoubled);
        busy?.SetActive(true);
        trouble?.SetActive(false);
        var answer = await _feature.Collect(isDoubled);
        // The scene may have been destroyed during the wait, and its objects must not be touched
        // then.
        if (!this.IsAlive()) return;
        busy?.SetActive(false);
        if (answer == null)
        {
            // Must be cleared, or the check at the top would turn TryAgain away.
            _isCollected = false;
            trouble?.SetActive(true);
            return;
        }
        chips?.MakeItRain();
        CloseScene();
    }

    /// <summary>
    /// Repeats the failed request with the same choice, so a video already watched still counts for
    /// doubling.
    /// </summary>
    public void TryAgain() => CollectBonus(_isDoubled);

    protected override void OnRequestCloseScene()
    {
        // Read before the base call, which may change it, so that repeated close requests trigger
        // the offer only once.
        bool isFirst = !IsClosing;
        base.OnRequestCloseScene();
        if (isFirst) App.Instance.Offer.Trigger(true, "magic-wheel", "close", null);
    }

    protected override IEnumerator<Wait> CloseRoutine()
    {
        StopWheel();
        var playing = new List<Tween>();
        foreach (var tween in exitAnimations.SelectMany(part => part.GetComponents<TweenAnimation>()).Select(animation => animation.Tween).OfType<Tween>())
        {
            // Finished animations run in reverse, the others play forward; the scene is destroyed
            // when none is playing any more.
            if (tween.IsComplete) tween.PlayBackwards();
            else tween.Play();
            playing.Add(tween);
        }
        while (playing.Exists(tween => tween.IsPlaying)) yield return Wait.Frame;
        DestroyScene();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        duplicateReward?.Leave();
        duplicateReward?.OnCollect -= CollectBonus;
        duplicateReward?.VideoAdFailedToShow -= CollectBonus;
    }
}

/// <summary>Nobody leaves a prize behind: the first tap shows it, the second one takes it along.</summary>
public sealed class WheelCloseButton : CloseButton
{
    /// <summary>
    /// Under any other scene controller the cast gives null and the tap does nothing.
    /// </summary>
    protected override void ActualClick() => (SceneObject.Scene?.GetSceneController() as MagicBonusWheelScene)?.OnTapCloseScene();
}
