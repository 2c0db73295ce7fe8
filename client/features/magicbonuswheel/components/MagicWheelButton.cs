/*
 * Mirrors the wheel's state on a small button and decides what a tap does. UpdateUI derives the
 * state from the feature; it runs on enabling, on the feature's Updated event and from the timer
 * once the countdown is over. A change of state restarts the matching animations and sets the
 * turning speed. OnDisable puts the state back to NotSet, so the next enabling counts as a change
 * and sets all this going again.
 */
using System.Numerics;
using Placement = Source.Core.Frameworks.VastrelAds.RewardedVideoAd.PlacementType;

namespace Source.Features.MagicBonusWheel.Components;

/// <summary>The wheel in small: it turns slowly and counts down, and fast once it may be turned.</summary>
public sealed class MagicWheelButton : Component
{
    private const double TurnTime = 10;
    private const int FastFactor = 3;

    public SceneObject? wheel, collectable, upgrade;

    /// <summary>Behind the time.</summary>
    public SceneObject? timerPlate;
    public SkinableImage? wheelBg;
    public SkinableText? timerText;
    public Popup? videoPopup, waitPopup;

    private WheelState _state = WheelState.NotSet;
    private Tween? _rotation;

    public enum WheelState { Waiting, Upgradable, Collectable, NotSet }

    public WheelState State => _state;

    private bool TimerActive
    {
        // Text, plate and the repeating ShowTime call go on and off together, so no timer runs for
        // a hidden text.
        set
        {
            timerText?.SceneObject.SetActive(value);
            timerPlate?.SetActive(value);
            if (value) this.DelayActionWithId("timer", ShowTime, 1, loops: -1, instant: true);
            else this.ClearDelayedActionWithId("timer");
        }
    }

    protected override void OnEnable()
    {
        _state = WheelState.NotSet;
        Feature.Instance.Updated += UpdateUI;
        UpdateUI(Feature.Instance);
    }

    protected override void OnDisable()
    {
        _rotation?.Kill();
        _state = WheelState.NotSet;
        Feature.Instance?.Updated -= UpdateUI;
    }

    public void UpdateUI(Feature feature)
    {
        // An inactive button must not start timers or tweens; OnEnable catches up on what it
        // missed.
        if (!IsActiveAndEnabled) return;
        var before = _state;
        // Being due comes first: a wheel that can be collected is Collectable even while
        // ReduceTimeEnabled is still set.
        _state = feature.IsCollectAble ? WheelState.Collectable : feature.ReduceTimeEnabled ? WheelState.Upgradable : WheelState.Waiting;
        bool isReady = _state == WheelState.Collectable;
        collectable?.SetActive(isReady);
        upgrade?.SetActive(_state == WheelState.Upgradable);
        TimerActive = !isReady;
        // Without this, each update of the feature would restart the animations and the turn, even
        // with the state unchanged.
        if (_state == before) return;
        foreach (var animation in wheel?.GetComponents<TweenAnimation>() ?? [])
            if (animation.Id == (isReady ? "activate" : "deactivate")) animation.Tween?.Restart();
        var effect = wheelBg?.GetComponent<ImageFX>();
        if (isReady) effect?.Play();
        else effect?.Stop();
        // One turn takes 10 seconds while waiting and 10 / 3, about 3.3, when ready.
        Rotate(isReady ? TurnTime / FastFactor : TurnTime);
    }

    private void Rotate(double seconds)
    {
        _rotation?.Kill();
        if (wheelBg == null) return;
        // Starting from the present angle avoids a jump when the speed changes, and a full linear
        // turn ends where it began, so the loop shows no seam.
        var from = wheelBg.Transform.LocalRotation;
        _rotation = wheelBg.Transform.RotateTo(from + new Vector3(0, 0, -360), seconds).SetEase(Ease.Linear).SetLoops(-1, LoopKind.Restart);
    }

    /// <summary>At zero the wheel is ready, whatever the backend has to say later.</summary>
    private void ShowTime()
    {
        var left = Feature.Instance.TimeUntilCollect;
        timerText?.Value = left.Formatted(true, true);
        if (Feature.Instance.IsCollectAble) UpdateUI(Feature.Instance);
        else if (left == TimeSpan.Zero) App.Instance.Session.Reload(false);
    }

    public void ClickWheel()
    {
        // While a play scene is active the two popups stay shut and such a tap does nothing.
        switch (_state)
        {
            case WheelState.Collectable: Feature.Instance.OpenMainLayer(); break;
            case WheelState.Waiting when !App.Instance.Scenes.IsPlaySceneActive: waitPopup?.Toggle(); break;
            case WheelState.Upgradable when !App.Instance.Scenes.IsPlaySceneActive: videoPopup?.Toggle(); break;
        }
    }

    public void OnTapReduceTimeButton() => App.Instance.VideoAds.StartRewardedVideo(Placement.Reduction, true);
}
