using Competitions2;
using Source.AssetManagement.Assets;
using Source.Components.SwitchView;
using Source.Events.Competition2Shared;
using Source.Events.Derby.Components;
using Source.Events.Derby.Views;

namespace Source.Events.Derby;

/// <summary>The race beside a running game. What it shows follows the backend's word, so it always comes back to where the race stands.</summary>
public sealed class GameTeaser : DefaultGameTeaser
{
    private const string FinishLine = "derby/Scenes/FinishLine", ArrivalTimer = "arrival";

    /// <summary>So long a finished race goes on at most before its result comes: nobody may have got to the line.</summary>
    private const double LongestArrival = 5;

    private const double BeforeResult = 2;

    public RaceTrack? raceTrack;
    public OptInView? optInView;
    public SwitchViewController? connectingView, paidView, matchingView, finishView, countdownView;
    public LeaderBoardView? leaderBoardView;

    /// <summary>What the player would win now.</summary>
    public SkinableText? scoreLabel;

    /// <summary>Shown while a race runs; the score stands in it.</summary>
    public SceneObject? metaView;

    private SceneParameter? _pendingRewardWinSceneParameter;
    private bool _isEnding, _hasEnded;

    private static Service Service => Event.Instance.Service!;

    public override void Activate()
    {
        base.Activate();
        var service = Service;
        metaView?.SetActive(false);
        raceTrack!.Initialize(service);
        raceTrack.PlaceChanged -= ShowPrize;
        raceTrack.PlaceChanged += ShowPrize;
        service.AdditionalRewardsUpdated -= UpdateRewardAmount;
        service.AdditionalRewardsUpdated += UpdateRewardAmount;
        service.GameUpdated = () =>
        {
            ShowPrize();
            metaView?.SetActive(service.Players.Count > 0);
        };
        service.StatusUnknown = () =>
        {
            ClearRace();
            // What it showed is paid: it may have come back with the connection.
            if (App.Instance.Scenes.IsSceneOpen(FinishLine)) App.Instance.Scenes.CloseScene(FinishLine);
            Show(optInView);
            // It may offer another stake than before.
            optInView?.Refresh();
        };
        service.StatusPaid = () => Show(paidView);
        service.StatusOptIn = service.StatusMatching = () =>
        {
            ClearRace();
            Show(matchingView);
        };
        service.GamePreparing = _ =>
        {
            ClearRace();
            Show(countdownView);
        };
        service.StatusRunning = () =>
        {
            metaView?.SetActive(true);
            foreach (var view in (SwitchViewController?[])[connectingView, optInView, paidView, matchingView]) view?.Deactivate(false);
        };
        service.StatusPending = OnPending;
        service.GameFinished = End;
        service.Connect(false);
    }

    private static void Show(SwitchViewController? view)
    {
        if (view is { IsActive: false }) view.Activate(false);
    }

    private void ClearRace()
    {
        raceTrack!.ClearRace();
        raceTrack.PlayerReachedPosition -= OnArrived;
        this.ClearDelayedActionWithId(ArrivalTimer);
        (_isEnding, _hasEnded, _pendingRewardWinSceneParameter) = (false, false, null);
        metaView?.SetActive(false);
    }

    // ---- the end

    private void OnPending(ClientReward? reward, List<GameStepReward> stepRewards)
    {
        _pendingRewardWinSceneParameter = new SceneParameter("rewardAmount", reward?.Reward.ToLong() ?? 0)
        {
            ["rewardProgress"] = reward?.Progress.ToInt() ?? 0,
            ["place"] = reward?.Place.ToInt() ?? 0,
            ["rewards"] = stepRewards,
        };
        metaView?.SetActive(false);
        if (raceTrack!.Racers.Count == 0 || _hasEnded) ShowResult();
        // The line was cut while the race ended.
        else if (!_isEnding) End();
    }

    /// <summary>The backend has ended the race; here the horses still run to where they were then.</summary>
    private void End()
    {
        if (_isEnding) return;
        _isEnding = true;
        if (raceTrack!.Racers.Count == 0 || raceTrack.IsPlayerInFinishedPos()) OnArrived();
        else
        {
            raceTrack.PlayerReachedPosition += OnArrived;
            this.DelayActionWithId(ArrivalTimer, OnArrived, LongestArrival);
        }
    }

    private void OnArrived()
    {
        raceTrack!.PlayerReachedPosition -= OnArrived;
        raceTrack.EndGallop();
        Show(finishView);
        this.DelayActionWithId(ArrivalTimer, () =>
        {
            _hasEnded = true;
            ShowResult();
        }, BeforeResult);
    }

    /// <summary>What the player reads now he reads to its end.</summary>
    private void ShowResult()
    {
        connectingView?.Deactivate(false);
        if (_pendingRewardWinSceneParameter == null) return;
        if (App.Instance.Scenes.IsOverlayVisible())
        {
            this.DelayActionWithId(ArrivalTimer, ShowResult, 1);
            return;
        }
        // As the backend saw them come in: on the track some may still be on their way, or side by side.
        _pendingRewardWinSceneParameter["racers"] = raceTrack!.Racers.OrderBy(racer => racer.Player.Place).ToList();
        App.Instance.Scenes.ShowOverlayScene(FinishLine, _pendingRewardWinSceneParameter);
        _pendingRewardWinSceneParameter = null;
    }

    // ---- what can be won

    private void ShowPrize() => UpdateRewardAmount(Service.AdditionalRewards);

    /// <summary>With a stake it is the place that pays; without one, what was laid on the way.</summary>
    private void UpdateRewardAmount(List<GameStepReward>? stepRewards)
    {
        if (Service.WagerAmount == 0) scoreLabel?.Value = $"{TrophiesIn(stepRewards).ToChipString()} {TextIcons.Trophy}";
        else if (Event.Instance.UserPlayer is { } player)
        {
            // The horses run after what the backend knows: the prize goes with the place that is seen.
            var seen = Service.Players.Values.FirstOrDefault(other => other.Place == raceTrack!.UserRacer?.Place) ?? player;
            scoreLabel?.Value = $"{seen.Reward.ToChipString()} {TextIcons.Chip(SkinManager.ActiveSkin)}";
        }
    }

    public static long TrophiesIn(List<GameStepReward>? stepRewards) => stepRewards?.Sum(step =>
        step.Reward is { Value: not (null or ""), Amount: not null, Type: "SecondaryCurrency" } reward ? reward.Value.ToLong() : 0) ?? 0;

    // ---- buttons

    public void OnTapInfo() => App.Instance.Scenes.ShowOverlayScene(Event.HelpScene);

    public void OnTapLeaderBoardButton()
    {
        if (leaderBoardView!.IsActive) leaderBoardView.Deactivate(false);
        else leaderBoardView.Activate(raceTrack!);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (Event.Instance?.Service is not { } service) return;
        service.Close();
        service.Reset();
        service.AdditionalRewardsUpdated -= UpdateRewardAmount;
    }
}
