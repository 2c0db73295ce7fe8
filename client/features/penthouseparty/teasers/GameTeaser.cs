/*
 * Turns each new state of the party into what the lift shows. Activate subscribes to the event,
 * and Ask requests the state once the entry animation is over. OnEventDataUpdated compares the
 * data with what the cabin shows and picks a fresh start, new numbers, the choice panel or a ride.
 * Leave builds the ride as one sequence held in _ride, which blocks further display until Arrive
 * clears it and catches up with the data.
 */
using Source.Events.PenthouseParty.Components;

namespace Source.Events.PenthouseParty.Teasers;

/// <summary>The lift beside a running game. It makes one ride at a time; what happens meanwhile shows afterwards.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    private const string WinSfxPath = "penthouseparty/audio/win", FailSfxPath = "penthouseparty/audio/fail", RideSfxPath = "penthouseparty/audio/ride";
    private const double BeforeNextTry = 5;

    public Progress? progress;
    public LevelCompleted? levelCompleted;
    public Elevators? elevators;
    public Jukebox? jukebox;

    /// <summary>Flies from the cabin when the player has taken his reward.</summary>
    public ChipsStream? chips;

    /// <summary>Says that the backend does not answer.</summary>
    public Popup? trouble;

    private Sequence? _ride;
    /// <summary>
    /// The value of Data.Changes that was last dealt with. It is not moved on during a ride, and
    /// that is how Arrive notices that something came in.
    /// </summary>
    private int _shownChange;

    public bool IsRiding => _ride != null;

    public override void Activate()
    {
        // Data may already be filled from earlier, so the present count is taken as shown. The
        // first change after this meets a shut cabin without a Level and therefore goes to Start.
        _shownChange = Event.Instance.Data.Changes;
        elevators!.ActiveElevator.Shut();
        progress!.Hide(true);
        levelCompleted!.SceneObject.SetActive(false);
        Event.Instance.Updated += OnEventDataUpdated;
        base.Activate();
    }

    protected override void OnEntryAnimationFinished() => Ask();

    private async void Ask()
    {
        // Null means that the state was taken, and the update has already drawn it. Otherwise it
        // asks again every 5 seconds until it succeeds, the teaser is gone or the party is over.
        if (await Event.Instance.SendInitRequest() == null || !this.IsAlive() || !Event.Instance.IsActive) return;
        trouble?.PopUp();
        this.DelayAction(Ask, BeforeNextTry);
    }

    public override void Close()
    {
        Event.Instance.Updated -= OnEventDataUpdated;
        base.Close();
    }

    public void OnHelpClicked() => App.Instance.Scenes.ShowOverlayScene(Event.InfoLayerPath);

    private void OnEventDataUpdated(Event party)
    {
        // Tested before IsRiding, so the end of the party closes the teaser even in the middle of
        // a ride.
        if (!party.IsActive)
        {
            Close();
            return;
        }
        var data = party.Data;
        if (IsRiding || data.Changes == _shownChange) return;
        _shownChange = data.Changes;
        // The floor on which the cabin should stand before the move. Proceeding to floor 5 gives
        // 4; failing or collecting on floor 7 gives 7, whatever Level says by now.
        int from = data.ModifiedBy switch
        {
            ModifiedBy.LevelFailed => data.FailedAtLevel,
            ModifiedBy.Proceed => data.Level - 1,
            ModifiedBy.Collect => data.CollectedAtLevel,
            _ => data.Level,
        };
        // After a pause the cabin may stand elsewhere: then there is no way to show, only where the player is now.
        if (data.ModifiedBy == ModifiedBy.Init || elevators!.ActiveElevator.Level != from) Start(data);
        else if (data.ModifiedBy == ModifiedBy.Progress) ShowProgress(data);
        else if (data.ModifiedBy == ModifiedBy.LevelSuccess) Reach(data);
        else Leave(data, from);
    }

    private void Start(EventData data)
    {
        levelCompleted!.SceneObject.SetActive(data.IsLevelReached);
        if (data.IsLevelReached)
        {
            progress!.Hide(true);
            levelCompleted.Show(true);
        }
        else
        {
            progress!.Show(true);
            progress.Refresh();
        }
        elevators!.Point(data.Level, Elevator.GlobalOpenAnimationDuration);
        Enter(data);
    }

    /// <summary>The doors open on the floor where the player is.</summary>
    private void Enter(EventData data)
    {
        var cabin = elevators!.ActiveElevator;
        cabin.Initialize(data.TargetReward, data.NextTargetReward, data.Level);
        // Has to follow Initialize, which hides the sign.
        if (data.IsLevelReached) cabin.ShowLevelCompleted();
    }

    private void ShowProgress(EventData data)
    {
        progress!.Show(true);
        progress.Refresh();
        elevators!.ActiveElevator.SetRewards(data.TargetReward, data.NextTargetReward);
    }

    private void Reach(EventData data)
    {
        jukebox?.PlayTrack(WinSfxPath);
        progress!.Hide(false);
        levelCompleted!.Show(false);
        elevators!.ActiveElevator.SetRewards(data.TargetReward, data.NextTargetReward);
        elevators.ActiveElevator.ShowLevelCompleted();
    }

    /// <summary>The doors close, the lift rides to where the player is now, and they open again.</summary>
    private void Leave(EventData data, int from)
    {
        bool hasFailed = data.ModifiedBy == ModifiedBy.LevelFailed, isUp = data.ModifiedBy == ModifiedBy.Proceed;
        if (hasFailed) jukebox?.PlayTrack(FailSfxPath);
        if (data.ModifiedBy == ModifiedBy.Collect) chips?.MakeItRain();
        var cabin = elevators!.ActiveElevator;
        cabin.HideLevelCompleted();
        _ride = new Sequence().SetTarget(this).Append(cabin.GetCloseDoorsSequence());
        // Read before anything else is added: 2.7 seconds, the closing of the doors. What is
        // inserted at this time runs side by side, so a ride up ends at 3.7.
        double closed = _ride.Duration;
        _ride.AppendCall(() =>
        {
            if (isUp || from > 0) jukebox?.PlayTrack(RideSfxPath);
            // Reach has slid the panel out and switched it off, so it must be on again before it
            // slides in. After a failure it is still in view and only its numbers change, behind
            // closed doors.
            if (!hasFailed) progress!.SceneObject.SetActive(true);
            progress!.Refresh();
        });
        if (!hasFailed)
        {
            _ride.Insert(closed, progress!.GetInTween());
            _ride.Insert(closed, levelCompleted!.GetOutTween().OnComplete(() => levelCompleted.SceneObject.SetActive(false)));
        }
        if (isUp) _ride.Insert(closed, elevators.GetMoveUpTween(from));
        else if (from > 0) _ride.Insert(closed, elevators.GetMoveDownTween(from));
        _ride.AppendCall(Arrive);
    }

    private void Arrive()
    {
        // Cleared first, or OnEventDataUpdated below would still see a ride and return.
        _ride = null;
        var data = Event.Instance.Data;
        // Where the lift goes on at once the doors stay shut.
        if (data.Changes == _shownChange || data.ModifiedBy is ModifiedBy.Progress or ModifiedBy.LevelSuccess) Enter(data);
        OnEventDataUpdated(Event.Instance);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // Also covers a teaser that is destroyed without Close; removing the handler a second time
        // does nothing.
        Event.Instance?.Updated -= OnEventDataUpdated;
    }
}
