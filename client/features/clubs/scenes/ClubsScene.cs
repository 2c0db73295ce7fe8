using Source.Components.SwitchView;
using Source.Components.Touch;
using Source.Features.Clubs.Components;
using Source.Features.Clubs.Network.Request;

namespace Source.Features.Clubs.Scenes;

/// <summary>The home of the clubs: a member comes into his house, everybody else to the signpost in the wood.</summary>
public sealed class ClubsScene : SceneController
{
    private const string LevelUp = "clubs/scenes/LevelUp", RankUp = "clubs/scenes/RankUp", JackpotWin = "clubs/scenes/JackpotWin";

    /// <summary>Nothing is celebrated over them: a tap that is on its way would take what has just come.</summary>
    private static readonly string[] Moments = [LevelUp, RankUp, JackpotWin, "clubs/scenes/OpenVault", "clubs/scenes/BuyMissingKeys"];

    private const double TimeToPutOff = 60;

    public SwitchViewManager? subViews, clubMainView;
    public LocalizedText? headerText;
    public TweenAnimation? videoButtonAnimation;
    public ClubsInfoVideo? infoVideo;
    public SceneObject? infoPanel;

    /// <summary>The tab's button.</summary>
    public SceneObject? jackpotButton;
    public DefaultButton? createButton, findButton, searchButton;

    /// <summary>What the player is to the clubs while he is in none.</summary>
    public LocalizedText? statusText;

    /// <summary>The club that he has asked.</summary>
    public ClubCard? askedClub;

    /// <summary>Who has asked to join, and whose answer is on its way to the backend.</summary>
    private readonly HashSet<string> _decided = [];

    /// <summary>When the leader was asked about somebody. Clubs change every few seconds: who puts it off wants to do something else first.</summary>
    private readonly Dictionary<string, double> _askedAt = [];

    private bool wasInClub;

    /// <summary>The player has closed the jackpot without taking his share. He is offered it again when he comes back.</summary>
    private bool _hasPutOffShare;
    private Member.UserStatus? _status;
    private DateTime? _checkedBan;

    private static Feature Clubs => Feature.Instance;
    private static ScenesManager Scenes => App.Instance.Scenes;

    public override void Initialize(SceneParameter parameter)
    {
        subViews!.Init();
        clubMainView!.Init();
        Clubs.KeepInformed(this, Evaluate);
        Scenes.SceneRemoved += OnSceneRemoved;
        Evaluate(Clubs);
        if (parameter.TryGetValueAs("goto", out string? place))
            clubMainView.ActivateViewByName(place.ToLowerInvariant() is var tab and ("messages" or "challenges" or "ranks" or "jackpot") ? tab : "club Info", instant: true);
        subViews.SubViewActivated += OnViewActivated;
        clubMainView.SubViewActivated += OnViewActivated;
        ShowTitle();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (App.Instance is not { } app) return;
        app.Scenes.SceneRemoved -= OnSceneRemoved;
    }

    private void OnViewActivated(SwitchViewController view) => ShowTitle();

    /// <summary>Named after what is open, also while the club changes behind it.</summary>
    private void ShowTitle()
    {
        bool isMember = clubMainView!.IsActiveAndEnabled;
        if ((isMember ? clubMainView : subViews!).ActiveView is not { } view) return;
        var name = view.SceneObject.Name.ToLowerInvariant().Replace(' ', '_');
        headerText!.TranslationSlug = "clubs.header_text_" + (isMember && name == "club_info" ? "overview" : name);
    }

    // ---- what the player is to the clubs

    private void Evaluate(Feature clubs)
    {
        if (IsClosing) return;
        // Who looks round or writes down how his club shall be goes on with it until something has changed for him.
        if (_status != clubs.MyStatus) subViews!.ActivateViewByName(clubs.IsUserInClub ? "Club Main View" : "Club Info", instant: _status == null);
        _status = clubs.MyStatus;
        if (clubs.IsUserInClub)
        {
            wasInClub = true;
            jackpotButton!.SetActive(clubs.ClubJackpot != null);
            if (clubs.IsUserClubLeader) AskAboutRequests(clubs);
            Celebrate();
            return;
        }
        if (wasInClub) subViews!.ClearViewHistory();
        wasInClub = false;
        bool isWaiting = _status == Member.UserStatus.Requested && clubs.MyClub != null;
        statusText!.TranslationSlug = "clubs.status_" + _status.Value.ToLowerString();
        askedClub!.SceneObject.SetActive(isWaiting);
        if (isWaiting) askedClub.Club = clubs.MyClub;
        if (_status == Member.UserStatus.Requested && !Feature.HasPopup) Feature.ShowPopup(PopupLayouts.NotificationRequestPending());
        if (_status == Member.UserStatus.Refused && !clubs.IsLeaving) Feature.ShowPopup(PopupLayouts.JoinRequestRejected(clubs.MyClub, () => clubs.LeaveClub(noConfirm: true)));
        ShowBan(_status == Member.UserStatus.Banned ? clubs.Me.BannedUntil : null);
    }

    private void ShowBan(DateTime? until)
    {
        var left = until - App.Instance.Data.ServerTime;
        foreach (var button in new[] { createButton, findButton, searchButton }) button!.Disabled = left > TimeSpan.Zero;
        if (left > TimeSpan.Zero) Feature.ShowPopup(PopupLayouts.NotificationBanned(until!.Value));
        // Only the backend knows that it is over; it is asked once.
        if (until == null || until == _checkedBan) return;
        _checkedBan = until;
        this.DelayActionWithId("ban", () => new ClubGetRequest().Request(), Math.Max(0, left!.Value.TotalSeconds) + 1);
    }

    // ---- what waits for a member

    /// <summary>One after the other. While he manages his club, the leader finds them there.</summary>
    private void AskAboutRequests(Feature clubs)
    {
        if (SceneObject.GetComponentInChildren<EditClub>() != null) return;
        if (Array.Find(clubs.RequestingMembers, member => !_decided.Contains(member.userId) && !WasJustAsked(member)) is not { } asking) return;
        // The leader wants to read a name.
        AvatarDataCache.Load([asking.userId], _ =>
        {
            if (IsClosing || !clubs.IsUserClubLeader || clubs.GetClubMember(asking.userId) != asking || WasJustAsked(asking)) return;
            _askedAt[asking.userId] = Time.Now;
            Feature.ShowPopup(PopupLayouts.AcceptMember(asking, () => Decide(new MemberConfirmRequest(asking.userId)), () => Decide(new MemberRefuseRequest(asking.userId))));
        });

        async void Decide(ClubsRequest<Network.Response.MemberResponse> request)
        {
            _decided.Add(asking.userId);
            await request.RequestAsync();
            _decided.Remove(asking.userId);
            _askedAt.Remove(asking.userId);
            clubs.SetDirty();
        }

        bool WasJustAsked(Member member) => _askedAt.TryGetValue(member.userId, out var time) && Time.Now - time < TimeToPutOff;
    }

    private void OnSceneRemoved(string address)
    {
        if (address == JackpotWin) _hasPutOffShare = Clubs.ClubJackpot?.openWin != null;
        if (Moments.Contains(address) && !IsClosing && Clubs.IsUserInClub) Celebrate();
    }

    /// <summary>A jackpot, a new level and a new rank come one after the other. The popups note what they have celebrated.</summary>
    private void Celebrate()
    {
        if (Moments.Any(Scenes.IsSceneOpen)) return;
        if (Clubs.ClubJackpot?.openWin != null && !_hasPutOffShare) Scenes.ShowPopupScene(JackpotWin);
        else if (Clubs.MyClub is { Rank: { } rank, rankLevel: var level })
        {
            // Who has just come knows nothing else.
            Clubs.LastLevel ??= level;
            Clubs.LastRank ??= rank.rank;
            if (Clubs.LastLevel < level) Scenes.ShowPopupScene(LevelUp, new SceneParameter("clubRank", rank) { ["clubLevel"] = level });
            else if (Clubs.LastRank < rank.rank) Scenes.ShowPopupScene(RankUp, new SceneParameter("clubRank", rank));
        }
    }

    // ---- the buttons

    public void BackOrClose()
    {
        if (!infoPanel!.ActiveSelf) ToggleVideoTutorial();
        else if (clubMainView!.IsActiveAndEnabled || !subViews!.ActivatePreviousView()) Leave();
    }

    private void Leave()
    {
        if (Clubs.IsUserInClub) CloseScene();
        else CloseSceneWithoutHistory();
    }

    public void CreateClub()
    {
        var level = Clubs.Config.clubCreateLevelMin;
        if (App.Instance.Data.User.Level >= level) subViews!.ActivateViewByName("Create Club");
        else Feature.ShowPopup(PopupLayouts.NotificationLevelTooLowToCreate(level));
    }

    public void SearchClub() => subViews!.ActivateViewByName("Find Club");

    public void JoinRandomClub() => Clubs.JoinClub();

    /// <summary>The film takes the place of what can be read.</summary>
    public void ToggleVideoTutorial()
    {
        bool shows = infoPanel!.ActiveSelf;
        if (shows) videoButtonAnimation?.Tween?.Play();
        else videoButtonAnimation?.Tween?.PlayBackwards();
        infoPanel.SetActive(!shows);
        infoVideo!.SceneObject.SetActive(shows);
        if (!shows) infoVideo.Reset();
    }
}

/// <summary>Goes back by one view; the Escape key taps it, too.</summary>
public sealed class BackButton : CloseButton
{
    protected override void ActualClick() => SceneObject.Scene!.GetSceneController<ClubsScene>()?.BackOrClose();
}
