/*
 * Runs the race beside a game by turning the service's status callbacks into views. Activate binds
 * the callbacks, lets rewardsView hand out what waits, and only then connects and sets up the
 * track. After that the service drives what is shown, while the views' continuations send the next
 * command back to it. OnDestroy resets and closes the service.
 */
using Competitions2;
using Source.Components.SwitchView;
using Source.Events.Competition2Shared;
using Source.Events.Competition2Shared.Views;
using Source.Events.SlotRace.Components;
using Source.Events.SlotRace.Components.Views;

namespace Source.Events.SlotRace.Teasers;

/// <summary>The race beside a running game. First of all the player collects what waits on his ladder.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    public RaceTrack? raceTrack;
    public LeaderBoardView? leaderBoardView;
    public CollectableView? collectableView;
    public RewardsView? rewardsView;
    public OptInView? optInView;
    public ConnectingView? connectingView;
    public FinishView? finishView;
    public CountdownView? countdownView;
    public QualifyView? qualifyView;

    private Service? _service;

    public override void Activate()
    {
        base.Activate();
        var service = _service = Event.Instance.Service!;
        // Bound before Connect, so that the first status already finds its callback.
        Bind(service);
        // The action runs at once when no step is collectable, otherwise after the last one has
        // been collected.
        rewardsView!.Activate(() =>
        {
            Show(connectingView);
            service.Connect(false);
            raceTrack!.Initialize(service);
        });
    }

    private void Bind(Service service)
    {
        service.StatusClaim = () =>
        {
            // After a finished race comes a chain: collectableView, a fresh ladder, rewardsView,
            // then the info command. GoOn serves as both success and failure callback, so a failed
            // request doesn't stop the chain.
            Event.Instance.RefreshAfterCollect();
            // The new flags may have reached a step that the ladder doesn't know of yet.
            collectableView!.Activate(() => Event.Instance.RequestLevelRewards(_ => GoOn(), GoOn));
        };
        void GoOn()
        {
            // The answer may arrive when the teaser is gone or collectableView has been left; then
            // nothing more is sent.
            if (this.IsAlive() && collectableView!.IsActive) rewardsView!.Activate(service.SendInfoCommand);
        }
        service.StatusOptIn = () =>
        {
            raceTrack!.ClearRace();
            Show(qualifyView);
        };
        service.StatusUnknown = () =>
        {
            raceTrack!.ClearRace();
            Show(optInView);
        };
        service.StatusMatching = () =>
        {
            raceTrack!.ClearRace();
            Log.Print("Activate: qualifyView", Event.LogTag);
            // Doesn't go through Show, which would skip a view that is already open: after
            // StatusOptIn qualifyView is open and still has to lose its cancel button.
            qualifyView!.ActivateNotCancelable();
        };
        service.StatusRunning = () =>
        {
            // Closes only what is open; the pattern also skips views that are not set. The
            // countdown is not in the list, since it closes itself after the green lights.
            foreach (var view in (SwitchViewController?[])[qualifyView, connectingView, optInView])
            {
                if (view is not { IsActive: true }) continue;
                Log.Print("Deactivate: " + view.SceneObject.Name, Event.LogTag);
                view.Deactivate(false);
            }
        };
        service.StatusPending = (reward, _) =>
        {
            Log.Print("Activate: finishView", Event.LogTag);
            raceTrack!.leaderBoardButton?.SetActive(false);
            // The track keeps its racers behind the finish view. They are cleared, and the collect
            // command sent, only when the player continues.
            finishView!.Activate(reward, () =>
            {
                raceTrack!.ClearRace();
                service.SendCollectCommand();
            });
        };
        service.GamePreparing = seconds =>
        {
            raceTrack!.ClearRace();
            Log.Print("Activate: countdownView", Event.LogTag);
            countdownView!.Activate(seconds);
        };
    }

    private static void Show(SwitchViewController? view)
    {
        // A view that is missing or already open is left alone, so a status that is told twice
        // doesn't start it again.
        if (view is not { IsActive: false }) return;
        Log.Print("Activate: " + view.SceneObject.Name, Event.LogTag);
        view.Activate(false);
    }

    public void OnTapInfo() => App.Instance.Scenes.ShowOverlayScene(Event.HelpScene);
    public void OnTapScore() => App.Instance.Scenes.ShowOverlayScene(Event.LadderScene);

    public void OnTapLeaderBoardButton()
    {
        Log.Print("Activate: leaderBoardView", Event.LogTag);
        if (leaderBoardView!.IsActive) leaderBoardView.Deactivate(false);
        else leaderBoardView.Activate(raceTrack!);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // There is no service yet when the teaser goes before Activate was called.
        _service?.Reset();
        _service?.Close();
    }
}
