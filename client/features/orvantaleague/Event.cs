using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Events.OrvantaLeague.Network;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Events.OrvantaLeague;

/// <summary>Rounds in which players let their own jackpots grow against each other, with goals on the way that everybody may reach.</summary>
public sealed class Event() : BaseEvent<Event>("personal-jackpots-leaderboard")
{
    private const string LogTag = "orvantaleague", RoundWin = "orvantaleague/scenes/RoundWin", GoalWin = "orvantaleague/scenes/Goal Win";
    private const string RefreshTimer = "refresh", RoundTimer = "round", GoalTimer = "goal";
    private const int NeverReached = 9999999;
    private const double BeforeNextTry = 10;

    private DateTime? _roundEnd;
    private Root? _board;
    private bool _isFollowing, _isBooking;

    /// <summary>A prize is shown or being collected. Boards that arrive meanwhile still name it.</summary>
    private bool _isClaiming;

    /// <summary>Grows with every prize that was collected: boards asked for before know nothing of it.</summary>
    private int _claims;

    /// <summary>The highest first; none until the first board has come.</summary>
    public List<BookingGoal>? BookingGoals { get; private set; }
    public List<User>? Users { get; private set; }

    /// <summary>Below zero once the round is over.</summary>
    public TimeSpan? RoundDuration => _roundEnd - App.Instance.Data.ServerTime;

    public bool HasOpenGoalReward => _board?.UserRewardStatus == "reward-open";

    /// <summary>Whoever has no name.</summary>
    public static string SomeoneString => App.Instance.Localization.GetTranslatedText("clubs.someone");

    public override int ActivateLevel => App.Instance.Data.User.IsAdmin ? NeverReached : base.ActivateLevel;
    public override int UnlockLevel => App.Instance.Data.User.IsAdmin ? NeverReached : base.UnlockLevel;

    protected override bool HasUserNotification() => HasOpenGoalReward || BookingGoals?.Exists(goal => goal.State == BookingGoal.Collectable) == true;

    // ---- its life

    public override async Task InitializeOnStartUpAsync()
    {
        await base.InitializeOnStartUpAsync();
        App.Instance.Data.User.LevelChanged += () =>
        {
            // The event ran already, but the player was too young for it.
            if (!_isFollowing && IsActive) Activate(true);
        };
    }

    protected override bool IsEvent(EventConfigResponseData responseData) => responseData.EventType == "personal-jackpots-leaderboard";

    protected override void Activate(bool addTeaserable)
    {
        if (!IsActive) return;
        base.Activate(addTeaserable);
        if (!_isFollowing) App.Instance.Socket.MessageReceived += SocketOnMessageReceived;
        (_isFollowing, _isClaiming) = (true, false);
        Learn(RefreshAsync);
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        App.Instance.Socket.MessageReceived -= SocketOnMessageReceived;
        _isFollowing = false;
        this.ClearDelayedActionWithId(RoundTimer);
        this.ClearDelayedActionWithId(RefreshTimer);
    }

    // ---- the board

    /// <summary>Asks for the board. When that fails, the last one stays until another try succeeds.</summary>
    public new void Refresh() => _ = RefreshAsync();

    private async Task<bool> RefreshAsync()
    {
        int claims = _claims;
        if (await new UserGetRequest().ShareAsync() is { } answer)
        {
            // It would offer once more what has been collected since.
            if (claims != _claims) answer.Data?.RoundReward = null;
            OnRequestData(answer);
            return true;
        }
        // A round is short: it can't wait for the next heartbeat.
        if (_isFollowing) this.DelayActionWithId(RoundTimer, RefreshWhileItRuns, BeforeNextTry);
        return false;
    }

    /// <summary>There is no board after the last round, and a while passes until the client hears that the event is over.</summary>
    private void RefreshWhileItRuns()
    {
        if (App.Instance.Data.ServerTime < EventEndTime) Refresh();
    }

    public void OnRequestData(UserGetResponse answer)
    {
        if (answer.Data is not { } board) return;
        BookingGoals = [.. board.BookingGoals.OrderByDescending(goal => goal.Level)];
        _roundEnd = App.Instance.Data.ServerTime.AddSeconds(board.RoundEnd);
        _board = board;
        foreach (var user in board.Users)
            if (user is { Id: { } id, AvatarData: { } look }) AvatarDataCache.AddOrReplace(id, look);
        UpdateUser(board.Users);
        if (board.RoundReward is { } reward && !_isClaiming)
        {
            _isClaiming = true;
            int count = App.Instance.Data.User.Inventory.Available.Count(item => item.Type == "league2-leaderboard-reward");
            StartRoutine(CollectRoutine(reward, count));
        }
        // Who has won nothing hears nothing of the new round.
        if (board.RoundEnd > 0) this.DelayActionWithId(RoundTimer, RefreshWhileItRuns, board.RoundEnd + 1);
        SetDirty();
    }

    public void UpdateUser(List<User>? users)
    {
        if (users == null) return;
        AvatarDataCache.Load(users.Select(user => user.Id), looks =>
        {
            foreach (var user in users)
                if (user.Id != null && looks.GetValueOrDefault(user.Id) is { } look) user.AvatarData = look;
            Users = users;
            SetDirty();
        });
    }

    public void SocketOnMessageReceived(JObject message)
    {
        if (message["type"]?.ToString() != "league2" || BookingGoals == null || message["payload"] is not JObject news) return;
        switch (news["event"]?.ToString())
        {
            case "leaderboard-goal-increased":
                if (Read<BookingGoal>(news["bookingGoal"]) is { } changed && BookingGoals.Find(goal => goal.Level == changed.Level) is { } known)
                    (known.Progress, known.State) = (changed.Progress, changed.State);
                UpdateUser(Read<List<User>>(news["users"]));
                break;
            case "leaderboard-round-reward":
                if (Read<RoundReward>(news["roundReward"]) is { } reward) OnRoundWon(reward);
                break;
            case "leaderboard-goal-achieved":
                RefreshSoon();
                break;
        }
        SetDirty();
    }

    /// <summary>None when it is missing or makes no sense.</summary>
    private static T? Read<T>(JToken? token) where T : class
    {
        try
        {
            return token is JContainer ? token.ToObject<T>() : null;
        }
        catch (JsonException e)
        {
            Log.Warning("Unreadable news: " + e.Message, LogTag);
            return null;
        }
    }

    private void RefreshSoon() => this.DelayActionWithId(RefreshTimer, Refresh, 1);

    // ---- what the player gets

    private void OnRoundWon(RoundReward reward)
    {
        Log.Print("Round won: " + reward.Rank, LogTag);
        if (!_isClaiming)
        {
            _isClaiming = true;
            ShowRoundWin(reward, failed: false);
        }
        RefreshSoon();
    }

    private static void ShowRoundWin(RoundReward reward, bool failed) =>
        App.Instance.Scenes.Conductor.Suggest(Unasked.Win, RoundWin, new SceneParameter("roundReward", reward) { ["failed"] = failed });

    /// <summary>Collects all old prizes but one; that one the player sees.</summary>
    private IEnumerator<Wait> CollectRoutine(RoundReward reward, int count)
    {
        for (int i = 0; i < count - 1; i++)
        {
            new RewardCollectRequest().ForceRequest();
            Log.Print($"Collecting old round win {i + 1}/{count}", LogTag);
            yield return Wait.Seconds(0.5);
        }
        Log.Print("Show Round won: " + reward.Rank, LogTag);
        ShowRoundWin(reward, failed: false);
        SetDirty();
    }

    /// <summary>The player has seen his prize. If it cannot be collected he sees it again, and may try once more.</summary>
    public void CollectRoundWin(RoundReward reward) => new RewardCollectRequest().ForceRequest(_ =>
    {
        _claims++;
        _isClaiming = false;
        App.Instance.Purse.Fly(null, reward.Items.Select(item => item.ToReward()));
        Refresh();
    }, _ => this.DelayAction(() => ShowRoundWin(reward, failed: true), 1));

    /// <summary>Collects the highest goal that waits, and celebrates it once it is booked.</summary>
    public async void TryBookMilestoneReward()
    {
        if (!HasOpenGoalReward || _isBooking || BookingGoals?.Find(goal => goal.State == BookingGoal.Collectable) is not { } reached) return;
        if (App.Instance.Scenes.IsSceneOpen(GoalWin) || App.Instance.Scenes.Conductor.IsWaiting(GoalWin))
        {
            // One after the other, or the second would never be seen.
            this.DelayActionWithId(GoalTimer, SetDirty, 0.5);
            return;
        }
        _isBooking = true;
        var request = new MilestoneCollectRequest();
        bool isBooked = await request.RequestAsync() != null;
        _isBooking = false;
        // It stays as it is, and the next board tries again.
        if (!isBooked) return;
        reached.State = BookingGoal.Finished;
        // Since the board came he may have reached another one.
        var paid = request.Level is { } level ? BookingGoals?.Find(goal => goal.Level == level) : reached;
        paid?.State = BookingGoal.Finished;
        if (paid != null) Celebrate(paid);
        SetDirty();
    }

    /// <summary>It is booked already; the purse shows it when the popup lets it fly.</summary>
    private static void Celebrate(BookingGoal goal)
    {
        App.Instance.Purse.HoldBackForPopup(GoalWin, goal.Rewards.Select(reward => reward.ToReward()));
        App.Instance.Scenes.Conductor.Suggest(Unasked.Win, GoalWin, new SceneParameter("bookingGoal", goal));
    }

    // ---- where the player finds it

    public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, "orvantaleague/Teaser/OrvantaLeague Game Teaser", -1, () => IsUnlocked);
    public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, "orvantaleague/Teaser/OrvantaLeague Tab Teaser", -1, () => IsUnlocked);
    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "orvantaleague/Teaser/Bar Teaser");
    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "orvantaleague/Teaser/Feature Teaser");
}
