using System.Globalization;
using Competitions2;
using Source.Core.Network.Socket;

namespace Source.Events.Competition2Shared;

/// <summary>
/// The client's side of a competition: reads what its backend tells, keeps who takes part, and passes on what the player does.
/// Screens set the callbacks or join them.
/// </summary>
public abstract class CompetitionSocket(string? socketUrl, string logTag) : BaseSocket(socketUrl, logTag)
{
    /// <summary>In seconds: no start is announced earlier.</summary>
    public const int GamePrepareDelay = 4000;

    public Action? StatusMatching, StatusRunning, StatusPaid, StatusOptIn, StatusClaim, StatusNone;

    /// <summary>Tells how many seconds are left until the start.</summary>
    public Action<int>? GamePreparing;
    public Action? GameUpdated, GameFinished, GameCanceled;
    public Action<Player>? NewPlayerAdded, PlayerUpdated;
    public Action<List<GameStepReward>>? AdditionalRewardsUpdated;

    // Competitions may be prepared side by side.
    private readonly string _countdown = "competition2_countdown_" + logTag;

    private bool _isAsking, _hasActed;

    /// <summary>What lies on the way, in that order; none until the first game.</summary>
    public List<GameStepReward>? AdditionalRewards { get; private set; }
    public DateTime? FixedRoundEndTime { get; private set; }

    /// <summary>What the backend last said of the player; it stays when he leaves.</summary>
    public UserStatus Status { get; set; }

    /// <summary>A result waits for him. Whoever leaves in the middle of a race has one, too, as soon as it is over.</summary>
    public bool HasResult => Status == UserStatus.PENDING || Status == UserStatus.RUNNING && App.Instance.Data.ServerTime > FixedRoundEndTime;

    /// <summary>By their ids, in the order in which they came.</summary>
    public Dictionary<string, Player> Players { get; } = [];

    // ---- what the player does

    public void SendInfoCommand() => SendCommand(new { type = "info" });
    public void SendOptInCommand() => Act(new { type = "optin" });
    public void SendCancelCommand() => Act(new { type = "cancel" });
    public void SendCollectCommand() => Act(new { type = "collect" });

    protected void Act(object command)
    {
        _hasActed = true;
        SendCommand(command);
    }

    /// <summary>Forgets the players, and the screens that listened. Who joined <see cref="AdditionalRewardsUpdated"/> leaves it himself.</summary>
    public virtual void Reset()
    {
        Players.Clear();
        StatusMatching = StatusRunning = StatusPaid = StatusOptIn = StatusClaim = StatusNone = null;
        GameUpdated = GameFinished = GameCanceled = null;
        (GamePreparing, PlayerUpdated) = (null, null);
    }

    public override void Close()
    {
        base.Close();
        TellConductor(UserStatus.UNKNOWN);
        App.Instance?.ClearDelayedActionWithId(_countdown);
    }

    // ---- what the backend tells

    protected override void OnConnected()
    {
        base.OnConnected();
        // What was sent over the last connection may be lost.
        (_isAsking, _hasActed) = (true, HasWaiting);
        SendInfoCommand();
    }

    protected override void OnBinaryMessageReceived(PushEvent message)
    {
        try
        {
            Handle(ClientMessage.Read(message.Attachments[0], ReadStatus));
        }
        catch (InvalidDataException e)
        {
            Log.Warning($"A message of {message.Attachments[0].Length} bytes is unreadable: {e.Message}", LogTag);
        }
    }

    protected abstract ClientStatus ReadStatus(FlatTable table);

    private void Handle(ClientMessage message)
    {
        // Where he stood before he acted would look like a refusal; the answer to what he did follows.
        bool isOutdated = _isAsking && _hasActed;
        _isAsking = false;
        if (isOutdated) return;
        if (message.PayloadType != ClientPayload.ClientStatus) Log.Print("ClientMessage -> Payload: " + message.PayloadType, LogTag);
        switch (message.PayloadType)
        {
            case ClientPayload.NONE:
                TellConductor(Status = UserStatus.UNKNOWN);
                OnNobody();
                break;
            case ClientPayload.ClientClaim:
                Status = UserStatus.UNKNOWN;
                StatusClaim.InvokeEach();
                break;
            case ClientPayload.ClientStatus when message.Payload is ClientStatus status:
                Log.Print("ClientMessage -> ClientStatus: " + status.Status, LogTag);
                TellConductor(Status = status.Status);
                Handle(status);
                break;
            case ClientPayload.ClientGame when message.Payload is ClientGame game:
                Log.Print("ClientGame -> status: " + game.Status, LogTag);
                Handle(game);
                break;
        }
    }

    /// <summary>From the stake to the result nothing may cover the contest.</summary>
    private void TellConductor(UserStatus status) =>
        App.Instance?.Scenes.Conductor.Follow(this, status is UserStatus.PAID or UserStatus.MATCHING or UserStatus.RUNNING);

    /// <summary>There is no game, and nothing to say of the player.</summary>
    protected abstract void OnNobody();

    /// <summary>What each competition knows better comes first, then the base.</summary>
    protected virtual void Handle(ClientStatus status)
    {
        switch (status.Status)
        {
            case UserStatus.MATCHING: StatusMatching.InvokeEach(); break;
            case UserStatus.RUNNING: StatusRunning.InvokeEach(); break;
            case UserStatus.PAID: StatusPaid.InvokeEach(); break;
            case UserStatus.OPTIN: StatusOptIn.InvokeEach(); break;
        }
    }

    private void Handle(ClientGame game)
    {
        FixedRoundEndTime = ToTime(game.End);
        OnGame(game);
        Prepare((ToTime(game.Start) - App.Instance.Data.ServerTime).TotalSeconds);
        UpdatePlayers(game);
        if (game.Status == GameStatus.CANCELED) GameCanceled.InvokeEach();
        else if (game.Status == GameStatus.FINISHED) GameFinished.InvokeEach();
    }

    /// <summary>Before anybody hears of it.</summary>
    protected abstract void OnGame(ClientGame game);

    /// <summary>Ends in <see cref="TellUpdated"/>.</summary>
    protected abstract void UpdatePlayers(ClientGame game);

    protected void TellUpdated(ClientGame game)
    {
        GameUpdated.InvokeEach();
        AdditionalRewards = [.. game.AdditionalRewards.OrderBy(step => MarkOf(step) ?? float.MaxValue)];
        AdditionalRewardsUpdated.InvokeEach(AdditionalRewards);
    }

    private void Prepare(double seconds)
    {
        if (seconds <= 0) return;
        Log.Print("ClientGame -> Preparing game start in: " + seconds.ToString(CultureInfo.InvariantCulture), LogTag);
        double delay = seconds - GamePrepareDelay;
        if (delay < 0) GamePreparing.InvokeEach((int)Math.Round(seconds));
        else App.Instance.DelayActionWithId(_countdown, () => GamePreparing.InvokeEach(GamePrepareDelay), delay);
    }

    private static DateTime ToTime(string? milliseconds) => UnixTime.ToDateTime((int)Math.Min(milliseconds.ToLong() / 1000, int.MaxValue));

    /// <summary>Where a reward lies, in percent of the way; nothing when that makes no sense. Never by the device's own commas.</summary>
    public static float? MarkOf(GameStepReward step) =>
        float.TryParse(step.Progress, NumberStyles.Float, CultureInfo.InvariantCulture, out float mark) && float.IsFinite(mark) ? mark : null;
}
