using Source.Components.SwitchView;
using Source.Events.Competition2Shared;
using Source.Events.SpinCup.Views;

namespace Source.Events.SpinCup;

/// <summary>The cup beside a running game: the first spin enters the player, then a round begins, and its result waits for him.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    private const string StartTimer = "start";

    public MatchingView? matchingView;
    public CountDownView? countDownView;
    public SwitchViewController? qualifyView;
    public GameView? gameView;
    public PendingView? pendingView;

    private Service? _service;

    public override void Activate()
    {
        base.Activate();
        var service = _service = Event.Instance.Service!;
        service.StatusUnknown = service.StatusNone = () =>
        {
            this.ClearDelayedActionWithId(StartTimer);
            pendingView!.Deactivate(false);
            if (!qualifyView!.IsActive) qualifyView.Activate(false);
        };
        service.StatusMatching = () => matchingView!.Activate(false);
        service.GameUpdated = () =>
        {
            // A late message must not cover the result, nor one about a round to come the countdown to it.
            if (service.FixedRoundEndTime == null || pendingView!.IsActive || countDownView!.IsActive) return;
            if (gameView!.IsActive) gameView.Refresh();
            else gameView.Activate(service);
        };
        service.StatusPending = (reward, _) =>
        {
            this.ClearDelayedActionWithId(StartTimer);
            if (!pendingView!.IsActive) pendingView.Activate(reward);
        };
        service.GamePreparing = seconds =>
        {
            countDownView!.Activate(seconds);
            this.DelayActionWithId(StartTimer, () =>
            {
                if (!gameView!.IsActive) gameView.Activate(service);
            }, seconds);
        };
        service.Connect(false);
    }

    public void OnTapInfo() => Event.Instance.ShowInfoLayer();

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _service?.Reset();
        _service?.Close();
    }
}
