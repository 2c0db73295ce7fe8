using Source.Core.Notifications;

namespace Source.Core.SceneManagement;

/// <summary>Of what kind something is that wants to open without a tap. Of several that wait the first kind goes first.</summary>
public enum Unasked
{
    /// <summary>What he loses unless he hears of it: his account.</summary>
    Warning,

    /// <summary>What the player has won or was promised: a jackpot's wheel, the prize of a round.</summary>
    Win,

    /// <summary>He has risen: a level, a stone.</summary>
    Rise,

    /// <summary>About his account, his stay in the lounge, or the program.</summary>
    Notice,

    /// <summary>Something to collect.</summary>
    Gift,
    News,

    /// <summary>Whatever leads to the shop.</summary>
    Offer,
}

/// <summary>Decides when a window opens that nobody has tapped for. Features only say what they want to show, and of what kind it is.</summary>
public class Conductor : Component
{
    /// <param name="InGame">Comes also beside a running game, and as often as there is one; the others come in the lobby, one in each visit.</param>
    /// <param name="FromLevel">Players below this level are left alone.</param>
    /// <param name="Rest">So many minutes the same window does not come again by itself.</param>
    private sealed record Rule(bool InGame, int FromLevel = 1, int Rest = 0);

    private static readonly Dictionary<Unasked, Rule> Rules = new()
    {
        [Unasked.Warning] = new(InGame: false, Rest: 30),
        [Unasked.Win] = new(InGame: true),
        [Unasked.Rise] = new(InGame: true),
        [Unasked.Notice] = new(InGame: false, Rest: 30),
        [Unasked.Gift] = new(InGame: false, Rest: 60),
        [Unasked.News] = new(InGame: false, Rest: 60),
        [Unasked.Offer] = new(InGame: false, FromLevel: 3, Rest: 60),
    };

    /// <summary>Seconds without a tap and without another window before one may come.</summary>
    private const double Calm = 1;

    /// <summary>Seconds in which a game shows a win, and a purchase its thanks.</summary>
    private const double TimeForJoy = 2.5;

    private const double BetweenNews = 180, BetweenLooks = 0.25;
    private static readonly TimeSpan LongestVisit = TimeSpan.FromHours(1);

    /// <param name="Over">The overlay that it belongs to, and above which it may open.</param>
    private sealed record Wish(Unasked Kind, string Address, SceneParameter? Parameter, ScenesManager.SceneType Type,
        Func<bool>? IsWanted, SceneController? Over, Action<Scene?>? Shown);

    private readonly List<Wish> _wishes = [];
    private readonly HashSet<object> _contests = [];
    private Dictionary<string, DateTime>? _memory;
    private bool _wasInLobby, _hasBought;

    /// <summary>When the window of this visit to the lobby came; nothing while there is room for one.</summary>
    private DateTime? _filled;

    /// <summary>What is still loading, since when, and how things stood before.</summary>
    private (Wish Wish, double Since, DateTime? Filled, DateTime? Last)? _coming;
    private double _calmFrom, _nextLook, _lastNews = double.NegativeInfinity;

    /// <summary>Who stays longer is like one who comes again: the program may stand open over night.</summary>
    private bool HasRoom => _filled is not { } time || !IsWithin(LongestVisit, time);

    private static ScenesManager Scenes => App.Instance.Scenes;

    private static string MemoryKey => "unasked_" + App.Instance.UserId;

    /// <summary>By address: when it last opened for this player, also in an earlier run of the program.</summary>
    private Dictionary<string, DateTime> Memory => _memory ??= LocalStorage.GetPlayerPref(MemoryKey, new Dictionary<string, DateTime>());

    // ---- what features say

    /// <summary>Shows a window as soon as it disturbs nobody; perhaps never. What waits in it must be found without it, too.</summary>
    /// <param name="isWanted">Asked right before it opens: false once it has run out or was collected elsewhere.</param>
    /// <param name="over">The overlay that it belongs to; it may open above that one.</param>
    public virtual void Suggest(Unasked kind, string address, SceneParameter? parameter = null, Func<bool>? isWanted = null,
        ScenesManager.SceneType type = ScenesManager.SceneType.Popup, SceneController? over = null, Action<Scene?>? shown = null)
    {
        // Who rises while he reads of it has risen once more.
        if (kind != Unasked.Rise && Scenes.IsSceneOpen(address)) return;
        var wish = new Wish(kind, address, parameter, type, isWanted, over, shown);
        // It keeps its turn, with the newest data.
        int known = _wishes.FindLastIndex(waiting => waiting.Address == address);
        if (known < 0) _wishes.Add(wish);
        else _wishes[known] = wish;
    }

    /// <summary>A contest against the clock says that it runs, or that it is over. Meanwhile nothing opens by itself.</summary>
    public void Follow(object contest, bool isRunning)
    {
        if (isRunning) _contests.Add(contest);
        else _contests.Remove(contest);
    }

    /// <summary>It waits for its moment.</summary>
    public bool IsWaiting(string address) => _wishes.Exists(wish => wish.Address == address);

    /// <summary>It is loading, and will open by itself.</summary>
    internal bool IsBringing(string address) => _coming?.Wish.Address == address;

    /// <summary>What it waits with, for whoever has more to add.</summary>
    public SceneParameter? FindWaiting(string address) => _wishes.FindLast(wish => wish.Address == address)?.Parameter;

    /// <summary>
    /// Call it when the player taps on what needs an answer first. It tells later whether he is still there: a late answer must not pull
    /// him away from what he does now.
    /// </summary>
    public static Func<bool> Here()
    {
        var (tap, place) = (Pointers.LastUse, Place);
        // What he had open may close by that very tap.
        App.Instance.DelayActionByFrame(() => place = Place);
        return () => App.Instance.IsAlive() && (Pointers.LastUse.Equals(tap) || Place == place);
    }

    private static string Place => string.Join(' ', [$"{Scenes.AreBaseScenesLoaded && Scenes.IsPlaySceneActive}",
        .. Scenes.SceneHandles.Where(open => open.Type != ScenesManager.SceneType.Base && open.Controller is not { IsClosing: true }).Select(open => open.OperationHandle.Address)
            .Where(address => address != Notification.Address)]);

    /// <summary>Whether a banner about other players may show now. It does not wait: nobody misses it.</summary>
    public bool TakeNewsOfOthers()
    {
        if (!IsFree(null) || Time.UnscaledNow - _lastNews < BetweenNews) return false;
        _lastNews = Time.UnscaledNow;
        return true;
    }

    // ---- when it happens

    protected override void OnStart()
    {
        var app = App.Instance;
        Scenes.SceneRemoved += _ => KeepCalmFor(Calm);
        Scenes.SceneActivated += NoteOpened;
        app.Data.Games.GameRoundWinReceived += _ => KeepCalmFor(TimeForJoy);
        app.Data.Games.GameRoundBetReceived += _ => _hasBought = false;
        app.Payment.Success += _ =>
        {
            KeepCalmFor(TimeForJoy);
            // After the thanks comes one surprise at most, and who has just bought is offered nothing.
            (_hasBought, _filled) = (true, null);
            _wishes.RemoveAll(wish => wish.Kind == Unasked.Offer);
        };
    }

    /// <summary>What the player has opened himself he has seen. Only what he wins or reaches may be something else the next time.</summary>
    private void NoteOpened(string address)
    {
        if (_wishes.RemoveAll(wish => wish.Address == address && Rules[wish.Kind].Rest > 0) > 0) Remember(address);
    }

    private void KeepCalmFor(double seconds) => _calmFrom = Math.Max(_calmFrom, Time.UnscaledNow + seconds);

    protected override void OnFrame()
    {
        bool isInLobby = IsInLobby;
        if (isInLobby && !_wasInLobby)
        {
            (_hasBought, _filled) = (false, null);
            KeepCalmFor(Calm);
        }
        _wasInLobby = isInLobby;
        Reconsider();
        // Something may wait for hours.
        if (_wishes.Count == 0 || Time.UnscaledNow < _nextLook || !App.Instance.StartUp.IsStarted) return;
        _nextLook = Time.UnscaledNow + BetweenLooks;
        _wishes.RemoveAll(wish => !IsStillWanted(wish));
        if (_wishes.Where(MayOpen).MinBy(wish => wish.Kind) is { } next) Open(next);
    }

    /// <summary>One that can't tell holds up no other.</summary>
    private static bool IsStillWanted(Wish wish)
    {
        try
        {
            return wish.IsWanted?.Invoke() != false;
        }
        catch (Exception e)
        {
            Log.Error(e, ScenesManager.LogTag);
            return false;
        }
    }

    private static bool IsInLobby => !Scenes.AreBaseScenesLoaded || Scenes.IsLobbySceneActive;

    private bool MayOpen(Wish wish)
    {
        var rule = Rules[wish.Kind];
        // Offers may also have come after the purchase: it makes features look again at what they sell.
        return (HasRoom || rule.InGame && !_hasBought) && !(_hasBought && wish.Kind == Unasked.Offer) && (rule.InGame || IsInLobby)
            && App.Instance.Data.User.Level >= rule.FromLevel
            && IsFree(wish.Over, wish.Kind == Unasked.Win) && !Scenes.IsSceneBlocked(wish.Address)
            && !WasShown(wish.Address, rule.Rest) && ScenesManager.FindClosed(wish.Address) == null;
    }

    /// <summary>
    /// The player does, reads and awaits nothing that a window would disturb. Who has left a contest for a screen gets there what belongs
    /// to it, and in the lobby what he has won.
    /// </summary>
    private bool IsFree(SceneController? over, bool isWon = false) => (_contests.Count == 0 || IsBefore(over) || isWon && IsInLobby)
        && Time.UnscaledNow >= _calmFrom && Time.UnscaledNow - Pointers.LastUse >= Calm
        && !Scenes.IsPopUpVisible() && (!Scenes.IsOverlayVisible() || IsBefore(over))
        && (IsInLobby || Scenes.IsPlaySceneActive) && !Scenes.IsPlayerTaken && !App.Instance.Payment.IsPurchasing
        && Features.TutorialStory.Feature.Instance is not { IsShowing: true };

    private static bool IsBefore(SceneController? screen) => screen != null && Scenes.CurrentOverlayScene == screen;

    private void Open(Wish wish)
    {
        _wishes.Remove(wish);
        _coming = (wish, Time.UnscaledNow, _filled, Memory.TryGetValue(wish.Address, out var last) ? last : null);
        _filled = App.Instance.Data.ServerTime;
        Remember(wish.Address);
        if (wish.Type == ScenesManager.SceneType.Overlay) Scenes.ShowOverlayScene(wish.Address, wish.Parameter, Shown);
        else Scenes.ShowPopupScene(wish.Address, wish.Parameter, Shown);

        void Shown(Scene? scene)
        {
            _coming = null;
            scene?.GetSceneController()?.LetPlayerSee();
            wish.Shown?.Invoke(scene);
        }
    }

    /// <summary>Who has tapped on something while a window was loading does not want it any more: it waits for its next moment.</summary>
    internal void Reconsider()
    {
        if (_coming is not var (wish, since, filled, last) || Pointers.LastUse <= since) return;
        _coming = null;
        if (!Scenes.Withdraw(wish.Address)) return;
        // The next level may wait already.
        _wishes.Insert(0, wish);
        _filled = filled;
        if (last is { } time) Memory[wish.Address] = time;
        else Memory.Remove(wish.Address);
        LocalStorage.SetPlayerPref(MemoryKey, Memory);
    }

    // ---- what was shown

    private bool WasShown(string address, int minutes) =>
        minutes > 0 && Memory.TryGetValue(address, out var last) && IsWithin(TimeSpan.FromMinutes(minutes), last);

    /// <summary>A time that is still to come was noted by a wrong clock: it holds nothing up.</summary>
    private static bool IsWithin(TimeSpan span, DateTime time) => App.Instance.Data.ServerTime - time is var passed && passed >= TimeSpan.Zero && passed < span;

    private void Remember(string address)
    {
        Memory[address] = App.Instance.Data.ServerTime;
        LocalStorage.SetPlayerPref(MemoryKey, Memory);
    }
}
