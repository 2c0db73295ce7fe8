using Source.AssetManagement.Assets;
using Source.Core.Data;

namespace Source.Components.TopBar;

/// <summary>What players own and see counted.</summary>
public enum Money { Chips, Jokers, Trophies }

/// <summary>
/// What all purses show: the player's money without what is still to be celebrated. While rewards fly, a purse stands above all screens, whatever is open.
/// It only leaves sums out of what is shown: the money itself is the player's from the start, and a client that begins anew holds nothing back.
/// </summary>
public sealed class Purse : Component
{
    private const string Template = "topbar/raised";
    private const int MostThings = 12;

    /// <summary>Below the flying chips, above all screens.</summary>
    private const int AboveAllScreens = 29_000;

    /// <summary>Seconds that the purse stays after the last chip, so that the sum can be read.</summary>
    private const double TimeToRead = 0.8;
    private const float Fade = 0.18f;

    /// <summary>Nobody waits longer for chips whose screen may never let them fly.</summary>
    private const double Patience = 20;

    /// <summary>From this part of all his chips on a player feels what he has won, and so he does when so many things come at once.</summary>
    private const double FeltPart = 0.1;
    private const int FeltThings = 3;

    private readonly List<Waiting> _waiting = [];
    private readonly List<PurseButton> _purses = [];
    private readonly Dictionary<Money, (double First, double Last)> _flights = [];
    private SceneObject? _raised;
    private CanvasGroup? _veil;
    private SceneController? _front;
    private long _chipsBefore;

    /// <param name="Owner">Where it will fly from. When that is gone, nothing waits any more.</param>
    /// <param name="IsGuess">It came while a screen was open that lets chips fly, but nobody has said yet what it is for.</param>
    /// <param name="Popup">One that is still to come, and will be the owner.</param>
    /// <param name="IsCounted">The purses have shown it, and don't sink when it is celebrated.</param>
    private sealed record Waiting(Component Owner, Money Kind, long Amount, double Until, bool IsGuess, string? Popup = null, bool IsCounted = false);

    /// <summary>Rewards are on their way.</summary>
    public bool IsFilling => _flights.Values.Any(flight => Time.Now < flight.Last);

    /// <summary>From 0 to 1: how much of it is seen above all screens.</summary>
    internal float Presence => _veil!.Alpha;

    protected override void OnCreate()
    {
        SceneObject.AddComponent<Canvas>().SortingOrder = AboveAllScreens;
        _veil = SceneObject.AddComponent<CanvasGroup>();
        (_veil.Alpha, _veil.BlocksInput) = (0, false);
        App.Instance.Data.User.KeepInformed(this, OnUserUpdated);
        App.Instance.Data.Games.GameRoundBetReceived += OnBet;
        App.AppStartupFinished += Prepare;
    }

    protected override void OnDestroy()
    {
        App.AppStartupFinished -= Prepare;
        if (App.Instance is not { Data: { } data }) return;
        data.Games.GameRoundBetReceived -= OnBet;
    }

    /// <summary>It is always there, only not seen: things can fly to it at once, and it knows what was shown before.</summary>
    private async void Prepare()
    {
        if (!this.IsAlive() || !AssetManager.DoesAddressableExist(Template)) return;
        var made = await AssetManager.InstantiateSkinnedAssetAsync(Template, SceneObject);
        if (!this.IsAlive()) return;
        _raised = made;
        HideTrophies();
    }

    internal void Add(PurseButton purse) => _purses.Add(purse);
    internal void Remove(PurseButton purse) => _purses.Remove(purse);

    /// <summary>Rays and confetti are for what the player's purse feels; a plain prize is shown without them.</summary>
    public bool IsTreasure(params IReadOnlyCollection<RewardHelper.Reward> rewards) =>
        rewards.Count >= FeltThings || IsTreasure(SumsOf(rewards).GetValueOrDefault(Money.Chips));

    public bool IsTreasure(long chips) => chips > 0 && chips >= FeltPart * App.Instance.Data.User.WalletChips;

    // ---- what waits

    public long HeldBack(Money kind) => _waiting.Where(sum => sum.Kind == kind && !sum.IsCounted).Sum(sum => sum.Amount);

    /// <summary>Of money that the player has already: no purse shows it until it comes flying from its owner.</summary>
    public void HoldBack(Component owner, Money kind, long amount) => HoldBack(new Waiting(owner, kind, amount, double.PositiveInfinity, IsGuess: false));

    /// <summary>For a popup that was just asked for: what it will celebrate waits for it from now on, as long as it may still come.</summary>
    /// <param name="mayBeCounted">The player may have it for a while: what a purse has shown it goes on showing.</param>
    public void HoldBackForPopup(string address, IEnumerable<RewardHelper.Reward> rewards, bool mayBeCounted = false)
    {
        foreach (var (kind, sum) in SumsOf(rewards)) HoldBackForPopup(address, kind, sum, mayBeCounted && PursesOf(kind).Any(purse => purse.HasCounted(sum)));
    }

    public void HoldBackForPopup(string address, Money kind, long amount, bool isCounted = false) =>
        HoldBack(new Waiting(this, kind, amount, double.PositiveInfinity, IsGuess: true, address, isCounted));

    /// <summary>Another screen has let fly what waited for a popup.</summary>
    public void LetGoForPopup(string address, IEnumerable<RewardHelper.Reward> rewards)
    {
        foreach (var (kind, sum) in SumsOf(rewards))
        {
            Claim(kind, sum, waiting => waiting.Popup == address);
            Recount(kind);
        }
    }

    /// <summary>Who plays on has to see what he has.</summary>
    private void OnBet(long bet)
    {
        foreach (var (i, sum) in _waiting.Index().ToArray())
        {
            if (sum.Popup is not { } popup || App.Instance.Scenes.IsSceneOpen(popup)) continue;
            _waiting[i] = sum with { IsCounted = true };
            Recount(sum.Kind);
        }
    }

    private void HoldBack(Waiting sum)
    {
        if (sum.Amount <= 0) return;
        // It may be the very sum that waits without a name. Two popups that are still to come share nothing, nor does another screen take a part of theirs.
        var (named, counted) = Claim(sum.Kind, sum.Amount, other => other.IsGuess && !(other.Owner == this && sum.Owner == this)
            && (other.Popup is not { } popup || other.Amount == sum.Amount || App.Instance.Scenes.IsSceneOpen(popup)));
        // What has just come for it is no guess for the screen that happens to be open.
        if (sum.Kind == Money.Chips) _chipsBefore += Math.Clamp(App.Instance.Data.User.WalletChips - _chipsBefore, 0, named);
        _waiting.Add(sum with { Amount = sum.Amount - counted });
        Recount(sum.Kind);
    }

    /// <returns>How much of the sum did not wait there, and how much the purses have shown.</returns>
    private (long Left, long Counted) Claim(Money kind, long sum, Predicate<Waiting> where)
    {
        long counted = 0, whole = sum;
        // What is just as much is most likely the same.
        foreach (var waiting in _waiting.FindAll(waiting => waiting.Kind == kind && where(waiting)).OrderByDescending(waiting => waiting.Amount == whole))
        {
            long same = Math.Min(waiting.Amount, sum);
            sum -= same;
            if (waiting.IsCounted) counted += same;
            _waiting.Remove(waiting);
            if (waiting.Amount > same) _waiting.Add(waiting with { Amount = waiting.Amount - same });
        }
        return (sum, counted);
    }

    /// <summary>Nothing comes flying from there any more: the purses show the truth at once.</summary>
    public void LetGo(Component owner) => LetGo(sum => sum.Owner == owner);

    private void LetGo(Predicate<Waiting> which)
    {
        var kinds = _waiting.Where(sum => which(sum)).Select(sum => sum.Kind).Distinct().ToArray();
        _waiting.RemoveAll(which);
        foreach (var kind in kinds) Recount(kind);
    }

    /// <summary>What comes while a screen is open that lets chips fly belongs to it, until it says otherwise.</summary>
    private void OnUserUpdated(UserData user)
    {
        long more = user.WalletChips - _chipsBefore;
        _chipsBefore = user.WalletChips;
        if (more <= 0 || IsLanding(Money.Chips) || ChipsStream.ReadyOn(App.Instance.Scenes.FrontScreen) is not { } stream) return;
        if (_waiting.Exists(sum => sum.Owner == stream && !sum.IsGuess)) return;
        _waiting.Add(new Waiting(stream, Money.Chips, more, Time.Now + Patience, IsGuess: true));
        Recount(Money.Chips);
    }

    // ---- what flies

    internal bool IsLanding(Money kind) => _flights.TryGetValue(kind, out var flight) && Time.Now < flight.Last;

    /// <summary>Seconds until the first of the flying things lands, and the last.</summary>
    internal (double First, double Last) LandingOf(Money kind)
    {
        var (first, last) = _flights.GetValueOrDefault(kind);
        return (Math.Max(0, first - Time.Now), Math.Max(0, last - Time.Now));
    }

    /// <summary>Where things of a kind fly to: the purse of the screen that the player deals with, or the one that rises above it.</summary>
    public Transform? GoalOf(Money kind)
    {
        _front = App.Instance.Scenes.RemainingScreen;
        if (PurseOn(_front, kind) is { } seen) return seen.Goal;
        Raise();
        // Right after the start it may still be on its way; then any other does.
        var purse = RaisedPurses.FirstOrDefault(purse => purse.Kind == kind) ?? _purses.Find(purse => purse.Kind == kind && purse.SceneObject.ActiveInHierarchy);
        purse?.SceneObject.SetActive(true);
        return purse?.Goal;
    }

    /// <summary>Lets money of any kind fly into the purse.</summary>
    /// <param name="from">When it has gone with its screen, they come from the middle.</param>
    /// <param name="rewards">What of them belongs into no purse stays where it is.</param>
    public void Fly(Transform? from, IEnumerable<RewardHelper.Reward> rewards)
    {
        foreach (var (kind, sum) in SumsOf(rewards)) Fly(kind, from, sum);
    }

    /// <param name="sum">How much it is, if that is known.</param>
    /// <param name="richness">Of a stream of chips, from 0 to 1.</param>
    public void Fly(Money kind, Transform? from, long sum = 0, Component? owner = null, float richness = 0.5f, float seconds = 1, bool isStraight = false)
    {
        if (GoalOf(kind) is not { } goal)
        {
            if (owner != null) LetGo(owner);
            return;
        }
        var start = from is { SceneObject: var place } && place.IsAlive() ? from : Transform;
        int things = (int)Math.Clamp(sum, 1, MostThings);
        var (first, last) = kind == Money.Chips
            ? Effects.ChipsStream(start, goal, richness, seconds, isStraight)
            : Effects.Stream(kind == Money.Jokers ? "joker" : "trophy", start, goal, things, Math.Min(seconds, things * 0.2f), isStraight);
        Fill(kind, first, last, owner);
    }

    /// <summary>How much of rewards goes into which purse.</summary>
    internal static Dictionary<Money, long> SumsOf(IEnumerable<RewardHelper.Reward> rewards) => rewards
        .Select(reward => (Kind: KindOf(reward.Key), reward.Amount)).Where(reward => reward is { Kind: not null, Amount: > 0 })
        .GroupBy(reward => reward.Kind!.Value).ToDictionary(same => same.Key, same => same.Sum(reward => reward.Amount));

    private static Money? KindOf(string reward) => reward switch
    {
        "chips" => Money.Chips,
        "joker" => Money.Jokers,
        "premiumshopcurrency" => Money.Trophies,
        _ => null,
    };

    /// <summary>
    /// Things are on their way from an owner, who holds nothing back any more. What they bring is counted while they land, whether it is
    /// known already or comes soon.
    /// </summary>
    /// <param name="first">Seconds until the first one lands.</param>
    public void Fill(Money kind, double first, double last, Component? owner = null)
    {
        // Those that fly already go on landing.
        double start = IsLanding(kind) ? Math.Min(_flights[kind].First, Time.Now + first) : Time.Now + first;
        _flights[kind] = (start, Math.Max(_flights.GetValueOrDefault(kind).Last, Time.Now + last));
        _waiting.RemoveAll(sum => sum.Kind == kind && (sum.Owner == owner || sum.IsGuess && sum.Owner != this));
        foreach (var purse in PursesOf(kind)) purse.CountWhileLanding();
    }

    protected override void OnFrame()
    {
        if (_waiting.Count > 0) LetGo(sum => Time.Now >= sum.Until || !sum.Owner.IsAlive() || sum.Popup is { } popup && !App.Instance.Scenes.IsComing(popup));
        if (_flights.Count == 0) return;
        // Chips may go on flying above a screen that has opened since: trophies don't stay for them.
        if (_flights.Count > 1 && _flights.TryGetValue(Money.Trophies, out var trophies) && trophies.Last + TimeToRead < Time.Now)
        {
            _flights.Remove(Money.Trophies);
            HideTrophies();
        }
        if (_flights.Values.Max(flight => flight.Last) + TimeToRead < Time.Now)
        {
            _flights.Clear();
            _front = null; // a closed screen must not stay for it
            Lower();
        }
        // The purse that they fly to has gone, or something lies over it.
        else if (IsFilling && App.Instance.Scenes.RemainingScreen is { } front && front != _front)
        {
            _front = front;
            Raise();
        }
    }

    private IEnumerable<PurseButton> RaisedPurses => _raised?.GetComponentsInChildren<PurseButton>(includeInactive: true) ?? [];

    private void Raise()
    {
        // What the screen shows by itself would be seen twice. Its place stays free: things may be flying beside it.
        foreach (var purse in RaisedPurses)
            (purse.GetComponent<CanvasGroup>() ?? purse.SceneObject.AddComponent<CanvasGroup>()).Alpha = PurseOn(_front, purse.Kind) == null ? 1 : 0;
        Tween.KillAll(_veil!);
        _veil!.FadeTo(1, Fade);
    }

    private void Lower()
    {
        Tween.KillAll(_veil!);
        _veil!.FadeTo(0, Fade).OnComplete(HideTrophies);
    }

    /// <summary>The top bar has none: they stand here only while they fly.</summary>
    private void HideTrophies()
    {
        foreach (var purse in RaisedPurses.Where(purse => purse.Kind == Money.Trophies)) purse.SceneObject.SetActive(false);
    }

    private void Recount(Money kind)
    {
        foreach (var purse in PursesOf(kind)) purse.Recount();
    }

    private PurseButton[] PursesOf(Money kind) => [.. _purses.Where(purse => purse.Kind == kind)];

    private PurseButton? PurseOn(SceneController? screen, Money kind) =>
        _purses.Find(purse => purse.Kind == kind && purse.SceneObject.ActiveInHierarchy && purse.SceneObject.Scene == screen?.SceneObject.Scene);
}
