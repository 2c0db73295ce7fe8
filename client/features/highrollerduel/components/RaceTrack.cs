/*
 * Brings the two players of a duel onto the ring and keeps towers, places, lights and timer in
 * line with them. Initialize connects it to the service, which then hands over players and the end
 * time through callbacks. Once both are there RaceStarted is raised, and OnFrame reads their
 * progress and place each frame. ClearRace takes everything back to the empty state; OnDestroy
 * lets go of the service.
 */
using Source.Events.Competition2Shared;
using Source.Events.HighrollerDuel.Service;

namespace Source.Events.HighrollerDuel.Components;

/// <summary>The ring with both towers. It shows as soon as the player and his opponent are there.</summary>
public sealed class RaceTrack : Component
{
    private const double FadeDelay = 0.5;

    public CanvasGroup? content;
    public ChipsStack? playerStack, opponentStack;
    public PlayerAvatar? playerAvatar, opponentAvatar;
    public LightsController? lightsController;
    public GameTimer? gameTimer;
    public GameResult? gameResult;

    private Service.Service? _service;

    /// <summary>Both are there.</summary>
    public event Action? RaceStarted;

    public Player? User { get; private set; }
    public Player? Opponent { get; private set; }
    public bool IsPlayersReady => User != null && Opponent != null;

    public void Initialize(Service.Service service)
    {
        _service = service;
        ClearRace();
        service.NewPlayerAdded = AddPlayer;
        service.OnRoundEndTimeReceived = AddRoundTime;
        // Players who were ready before the callbacks were set are not announced again here, so
        // they are fetched from the service.
        AssignPlayers(false);
    }

    public void AssignPlayers(bool reassign)
    {
        // AddPlayer refuses anybody once both places are taken, so they have to be emptied before
        // players can be assigned afresh.
        if (reassign) (User, Opponent) = (null, null);
        foreach (var player in _service!.Players.Values.Where(player => player.IsReady)) AddPlayer(player);
    }

    public void AddPlayer(Player player)
    {
        // Until the pair is complete, the same side may be added again; its tower is then rebuilt
        // from the current progress. The call that completes the pair goes on to raise
        // RaceStarted, so that happens once for each pair.
        if (IsPlayersReady) return;
        if (player.IsUser) User = player;
        else Opponent = player;
        (player.IsUser ? playerStack : opponentStack)!.Initialize(player.Progress);
        (player.IsUser ? playerAvatar : opponentAvatar)!.Initialize(player);
        if (!IsPlayersReady) return;
        ShowPlaces();
        RaceStarted.InvokeEach();
    }

    public void AddRoundTime(DateTime? endTime)
    {
        // Without an end time a running timer simply goes on.
        if (endTime is { } end) gameTimer!.Play(end);
    }

    public void FadeIn(double duration)
    {
        // An older fade has to end first, or it would work against this one. A duration of 0 shows
        // the ring at once, without the delay.
        Tween.KillAll(content!);
        if (duration == 0) content!.Alpha = 1;
        else content!.FadeTo(1, duration).SetDelay(FadeDelay);
    }

    /// <summary>
    /// The players stay set, so the towers remain on show until ClearRace.
    /// </summary>
    public void GameFinished(string? userRank)
    {
        gameResult!.PlayAnimations((int)Service.Service.ReadNumber(userRank));
        gameTimer!.Stop();
    }

    public void ClearRace()
    {
        Tween.KillAll(content!);
        content!.Alpha = 0;
        foreach (var stack in (ChipsStack?[])[playerStack, opponentStack]) stack!.Clear();
        foreach (var avatar in (PlayerAvatar?[])[playerAvatar, opponentAvatar]) avatar!.Clear();
        (User, Opponent) = (null, null);
        gameTimer!.Clear();
        lightsController!.Clear();
        gameResult!.Clear();
    }

    private void ShowPlaces()
    {
        playerAvatar!.UpdateAppearance(User!.Place);
        opponentAvatar!.UpdateAppearance(Opponent!.Place);
    }

    protected override void OnFrame()
    {
        // After ClearRace nothing moves until both players are there again.
        if (User is not { } user || Opponent is not { } opponent) return;
        playerStack!.UpdateStack(user.Progress);
        opponentStack!.UpdateStack(opponent.Progress);
        playerStack.ParticlesVisibility = user.Place == 1;
        opponentStack.ParticlesVisibility = opponent.Place == 1;
        ShowPlaces();
        // With 5 minutes left the lights are off and the timer hidden; at 1:30 the beams swing and
        // the timer shows; at 0:40 they point left if the player is first, else right.
        if (gameTimer!.IsTimeLessLessThanOneMin) lightsController!.PointAt(user.Place == 1 ? LightsController.Direction.Left : LightsController.Direction.Right);
        else if (gameTimer.IsTimeLessLessThanTwoMin) lightsController!.PlaySwingAnimation();
        else lightsController!.Clear();
        gameTimer.Visibility = gameTimer.IsTimeLessLessThanOneMin || gameTimer.IsTimeLessLessThanTwoMin;
    }

    protected override void OnDestroy()
    {
        if (_service != null) (_service.NewPlayerAdded, _service.OnRoundEndTimeReceived) = (null, null);
    }
}
