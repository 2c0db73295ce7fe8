/*
 * Runs the bingo event on the last state received from the backend, held in _data, from which
 * status, counts and payouts are derived. Activate asks for that state and adds the socket parser
 * and the teasers only after the answer. The player's actions go through Send, which replaces
 * _data with the answer and marks the event dirty; socket messages change single fields in
 * between. Before the first answer _data is null, and the status reads Pending while counts are 0
 * and lists empty.
 */
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Events.BlitzBingo.Network;
using Source.Network.Endpoints.Heartbeat.Response;
using static Source.Events.BlitzBingo.Network.Bingo2GameGetResponse;

namespace Source.Events.BlitzBingo;

/// <summary>Bingo: balls gather while the player spins, and with all of them he plays a ticket for chips.</summary>
public sealed class BlitzBingoEvent() : BaseEvent<BlitzBingoEvent>("blitzbingo", activateLevel: 1), IMessageParser
{
    private const string LogTag = "event_blitzbingo", ParserSlug = "_user_bingo2";

    private readonly RequestQueue _requests = new();
    private BingoData? _data;

    public enum BingoStatus
    {
        Running = 0,
        Pending = 1,
        Playable = 2,
        Collectable = 3,
        Started = 4,
    }

    /// <summary>
    /// Text that is not listed counts as Pending, and so does having no data yet.
    /// </summary>
    public BingoStatus Status => _data?.Status switch
    {
        "running" => BingoStatus.Running,
        "playable" => BingoStatus.Playable,
        "collectable" => BingoStatus.Collectable,
        "started" => BingoStatus.Started,
        _ => BingoStatus.Pending,
    };

    public bool CollectableOrStarted => Status is BingoStatus.Collectable or BingoStatus.Started;
    public int CollectedBalls => _data?.BallsCurrent ?? 0;
    public int TotalCollectableBalls => _data?.BallsMax ?? 0;
    public List<TicketBall> Fields => _data?.TicketBalls ?? [];
    public int DrawnBalls => _data?.Drawing?.Count ?? 0;
    public int DrawSpeed => _data?.BallDrawOffset ?? 0;

    /// <summary>The last four balls, oldest first.</summary>
    public List<Drawing> PlayedFields => [.. (_data?.Drawing ?? []).TakeLast(4)];

    public int HitCount => Fields.Count(ball => ball.Clicked);
    /// <summary>
    /// Counts a ball as missed from the moment it is drawn until it is clicked, so one that the
    /// player can still hit is included.
    /// </summary>
    public int MissCount => Fields.Count(ball => ball is { Drawn: true, Clicked: false });
    public bool HasBingo => _data?.HasBingo ?? false;
    /// <summary>
    /// The field payout is paid per hit: 500 chips and 3 hits make 1500.
    /// </summary>
    public long PayoutHitBonusAmount => Chips(_data?.PayoutField) * HitCount;
    public long PayoutBingoAmount => Chips(_data?.PayoutBingo);
    public long UpgradedPayoutBingoAmount => Chips(_data?.Upgrade?.PayoutBingo);
    public bool CanUpgrade => App.Instance.Data.User.WalletChips >= UpgradeCost;
    public long UpgradeCost => _data?.Upgrade?.UpgradeCostAmount ?? 0;
    /// <summary>
    /// With 3 hits at 500 and a bingo worth 10000 this is 11500; without the bingo it is 1500.
    /// </summary>
    public long TotalCollectAmount => PayoutHitBonusAmount + (HasBingo ? PayoutBingoAmount : 0);

    // ---- its life

    protected override bool IsEvent(EventConfigResponseData responseData) => responseData.EventType == "bingo2";

    protected override void Activate(bool addTeaserable)
    {
        base.Activate(addTeaserable: false); // there is nothing to show before the first answer
        // Clears the state of an earlier run, so that its balls and status don't show until the
        // new answer is there.
        _data = null;
        Learn(() => Send(new Bingo2GameGetRequest(), () =>
        {
            // Registered only now because ParseMessage changes existing data and would drop a
            // message that came before the first answer.
            App.Instance.Socket.AddParser(ParserSlug, this);
            App.Instance.Teasers.Add(this);
        }));
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        // An answer still on its way after this is discarded by the IsActive check in Send.
        App.Instance.Socket.RemoveParser(ParserSlug);
        SetDirty();
    }

    /// <summary>
    /// True once the balls are complete, for example 25 of 25.
    /// </summary>
    protected override bool HasUserNotification() => _data != null && _data.BallsMax == _data.BallsCurrent;

    public override List<Teaser> GetLobbyTeaser() => CreateTeaserList(TeaserType.Lobby, "blitzbingo/teaser/bingo lobby teaser");
    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "blitzbingo/teaser/eventfeature teaser");
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "blitzbingo/teaser/eventbar teaser");
    public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, "blitzbingo/teaser/bingo tab");
    public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, "blitzbingo/blitz bingo game teaser");

    // ---- playing: false when the backend did not do it

    public Task<bool> OptIn() => Send(new Bingo2GameRunRequest());

    /// <summary>
    /// Without enough chips for the upgrade this returns false and sends nothing; it doesn't fall
    /// back to the plain start. The cost sent along is the one from the last answer.
    /// </summary>
    public Task<bool> StartBingo(bool useUpgrade)
    {
        if (!useUpgrade) return Send(new Bingo2GameStartRequest());
        if (CanUpgrade) return Send(new Bingo2GameUpgradeRequest(UpgradeCost));
        Log.Warning("Not enough chips to play upgrade!", LogTag);
        return Task.FromResult(false);
    }

    public Task<bool> DrawBall() => Send(new Bingo2GameDrawBallRequest());
    public Task<bool> HitField(int number) => Send(new Bingo2GameBallClickRequest(number));
    public Task<bool> Collect() => Send(new Bingo2GameCollectRequest());

    /// <summary>
    /// Updates only what the message names: a payload with nothing but ballsCurrent 7 sets the
    /// balls and keeps status and progress.
    /// </summary>
    public void ParseMessage(JObject data)
    {
        if (_data == null || data["payload"] is not JObject payload) return;
        _data.Status = payload.ReadText("status") ?? _data.Status;
        _data.BallsCurrent = payload.Read<int>("ballsCurrent") ?? _data.BallsCurrent;
        _data.Progress = payload.Read<int>("progress") ?? _data.Progress;
        SetDirty();
    }

    /// <summary>
    /// Returns true only when an answer with data arrived while the event was active; otherwise
    /// _data stays as it was. onSuccess runs after _data is replaced, so it already sees the new
    /// state.
    /// </summary>
    private Task<bool> Send(Bingo2GameRequest request, Action? onSuccess = null) => _requests.Run(async () =>
    {
        if (await request.RequestAsync() is not { Data: { } answer } || !IsActive) return false; // failed, or the event is over
        _data = answer;
        SetDirty();
        onSuccess?.Invoke();
        return true;
    });

    /// <summary>
    /// Adds up the entries of type "Chips" and skips the rest: Chips 500, Chips 200 and another
    /// type with 50 give 700. A missing list gives 0.
    /// </summary>
    private static long Chips(IEnumerable<Payout>? payouts) => payouts?.Where(payout => payout.Type == "Chips").Sum(payout => payout.Amount) ?? 0;
}
