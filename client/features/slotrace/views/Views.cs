/*
 * Holds the views that the race switches between, from connecting over opting in, waiting and
 * countdown to the finish and the ladder's rewards. Each is opened from outside through Activate
 * and draws itself from there. The finish and rewards views also take a continuation, which they
 * clear before they call it, so that it runs once for each activation. Taps on the other views
 * send commands straight to the service.
 */
using Competitions2;
using Source.Components.SwitchView;
using LevelReward = Source.Events.Competition2Shared.Endpoints.InitDataResponse.LevelReward;

namespace Source.Events.SlotRace.Components.Views;

/// <summary>Waits, while one light after the other is lit.</summary>
public class ConnectingView : SwitchViewController
{
    private const double LightTime = 0.3;

    public List<SceneObject> lights = [];

    private int _currentLight;

    protected override void OnEnable()
    {
        _currentLight = 0;
        this.DelayAction(() =>
        {
            for (int i = 0; i < lights.Count; i++) lights[i].SetActive(i == _currentLight);
            // Walks in a circle: with three lights 0, 1, 2 and 0 again. The lower bound of 1 keeps
            // an empty list from dividing by zero.
            _currentLight = (_currentLight + 1) % Math.Max(1, lights.Count);
        }, LightTime, loops: -1, instant: true);
    }
}

/// <summary>The player has entered; until others are looked for he may leave.</summary>
public sealed class QualifyView : ConnectingView
{
    public SceneObject? cancelButton;

    public override void Activate(bool instant)
    {
        base.Activate(instant);
        // Set at each opening, because ActivateNotCancelable may have hidden the button earlier.
        cancelButton?.SetActive(true);
    }

    public void ActivateNotCancelable()
    {
        // Calls the base method, as the override here would show the button again. Works on an
        // open view too, which only loses its button.
        base.Activate(false);
        cancelButton?.SetActive(false);
    }

    public void OnTapCancel() => Event.Instance.Service!.SendCancelCommand();
}

public sealed class OptInView : SwitchViewController
{
    public RewardBar? rewardBar;

    /// <summary>
    /// Flags may have changed while the view was closed, so the bar is drawn anew.
    /// </summary>
    protected override void OnActivated(bool wasInstant) => rewardBar?.Set();

    public void OnTapOptIn() => Event.Instance.Service!.SendOptInCommand();
}

/// <summary>Red lights come on one by one; when they turn green the race begins.</summary>
public sealed class CountdownView : SwitchViewController
{
    private const int Steps = 5;
    private const string Red = "slotrace/countdown/src_countdown_light_red", Green = "slotrace/countdown/src_countdown_light_green";

    /// <summary>Four at most, for the last of the steps turns them green.</summary>
    public List<SkinableImage> lights = [];
    public SceneObject? readyLabel, goLabel;

    private int _currentLight, _maxDuration;

    public void Activate(int prepareDuration)
    {
        // Has to be stored before OnEnable runs, which derives the time between two lights from
        // it.
        _maxDuration = prepareDuration;
        // Prepared once more, it begins again.
        if (IsActive) OnEnable();
        else Activate(false);
    }

    protected override void OnEnable()
    {
        _currentLight = 0;
        readyLabel?.SetActive(true);
        readyLabel?.PlayChildrenAnimations("punch");
        goLabel?.SetActive(false);
        foreach (var light in lights)
        {
            light.SceneObject.SetActive(false);
            light.Address = Red;
        }
        // A duration of 10 gives a tick every 2: with four lights, four ticks light one each and
        // the fifth turns them green. The cast keeps fractions, so 7 gives 1.4 and not 1.
        this.DelayActionWithId("lights", Tick, (double)_maxDuration / Steps, loops: Steps);
    }

    private void Tick()
    {
        if (_currentLight < lights.Count)
        {
            lights[_currentLight++].SceneObject.SetActive(true);
            readyLabel?.PlayChildrenAnimations("punch");
            Play("slotrace/sounds/light");
            return;
        }
        // With fewer than four lights, green comes before the fifth tick: with three, at the
        // fourth. The remaining ticks have to be dropped, or the start would be played again.
        this.ClearDelayedActionWithId("lights");
        foreach (var light in lights)
        {
            light.Address = Green;
            light.Flash(2);
        }
        readyLabel?.SetActive(false);
        goLabel?.SetActive(true);
        goLabel?.PlayChildrenAnimations("go");
        Play("slotrace/sounds/go");
        this.DelayAction(() => Deactivate(false), 1);
    }

    private static void Play(string sound) => _ = Jukebox.PlayOneShot(sound);

    protected override void OnDestroy()
    {
        // Flash may still be running on the lights when the view goes.
        foreach (var light in lights) ImgFX.ClearTween(light.InstanceId);
    }
}

/// <summary>The player's place, and the flags that it brings.</summary>
public sealed class FinishView : SwitchViewController
{
    public SkinableImage? placeIcon;
    public SkinableText? flagRewardAmount;

    private Action? _onContinue;

    public void Activate(ClientReward? reward, Action onContinue)
    {
        _onContinue = onContinue;
        // Without a reward, or with a place below 1, the picture of rank 1 is shown.
        placeIcon?.Address = "slotrace/game_ui/src_rank" + Math.Max(1, reward?.Place.ToInt() ?? 1);
        flagRewardAmount?.Value = (reward?.Reward.ToLong() ?? 0).ToChipString();
        // Asked before Activate opens the view, so the sound comes only with the opening. A
        // repeated call replaces the reward and the continuation silently.
        if (!IsActive) _ = Jukebox.PlayOneShot("slotrace/sounds/finish");
        Activate(false);
    }

    /// <summary>Once: a second tap would say that nothing waits any more.</summary>
    public void OnTapContinue()
    {
        var next = _onContinue;
        _onContinue = null;
        next?.Invoke();
    }
}

/// <summary>Steps of the ladder that wait to be collected, and the next one. When none waits any more it goes on by itself, once.</summary>
public sealed class RewardsView : SwitchViewController
{
    public CollectableReward? upper, lower;

    private Action? _action;

    public void Activate(Action action)
    {
        // With nothing to collect the view never opens, and the caller goes on within the same
        // call.
        if (!Event.Instance.Rewards.Exists(step => step.IsCollectable))
        {
            action();
            return;
        }
        _action = action;
        // Removed first, so that activating an open view again doesn't subscribe it twice.
        // Removing a handler that isn't there does nothing.
        Event.Instance.RewardsUpdated -= OnRewardsUpdated;
        Event.Instance.RewardsUpdated += OnRewardsUpdated;
        Activate(false);
        UpdateRewards();
    }

    private void OnRewardsUpdated(List<LevelReward> rewards, long flags) => UpdateRewards();

    public void UpdateRewards()
    {
        LevelReward[] ladder = [.. Event.Instance.Rewards.OrderBy(step => step.Flags)];
        LevelReward[] collectable = [.. ladder.Where(step => step.IsCollectable)];
        if (collectable.Length == 0)
        {
            // Deactivate clears the field through Forget, so the action is copied first. It runs
            // after closing, when the caller may already open the next view.
            var action = _action;
            Deactivate(false);
            action?.Invoke();
            return;
        }
        lower!.Set(collectable[0], true);
        // The second place goes to another collectable step, or else to the nearest one ahead,
        // which relies on the order by Flags. With 30 flags, only step 20 collectable and further
        // steps at 50 and 100, lower shows 20 and upper shows 50 as not collectable. With neither,
        // upper is hidden.
        var other = collectable.ElementAtOrDefault(1) ?? Array.Find(ladder, step => step.Flags > Event.FlagCount);
        upper!.SceneObject.SetActive(other != null);
        if (other != null) upper.Set(other, other.IsCollectable);
    }

    public override void Deactivate(bool instant)
    {
        // Closing from elsewhere drops the action without running it; only UpdateRewards, finding
        // nothing left to collect, calls it.
        Forget();
        base.Deactivate(instant);
    }

    public void OnTapLadder() => App.Instance.Scenes.ShowOverlayScene(Event.LadderScene);

    protected override void OnDestroy() => Forget();

    private void Forget()
    {
        _action = null;
        Event.Instance?.RewardsUpdated -= OnRewardsUpdated;
    }
}
