using Source.Features.Clubs.Network;
using Source.Features.Clubs.Network.Request;
using Source.Features.Clubs.Network.Response;
using Source.Features.Clubs.Scenes;
using Source.Network.Endpoints.Heartbeat;
using AsyncTask = System.Threading.Tasks.Task;
using JackpotType = Source.Core.Data.JackpotType;

namespace Source.Features.Clubs;

/// <summary>Circles of players who chat, work on challenges and share a jackpot. Answers and pushes keep the state here, and every screen follows it.</summary>
public sealed partial class Feature() : BaseFeature<Feature>("clubs")
{
    public const string MainScene = "clubs/scenes/Clubs", PopupScene = "clubs/scenes/ClubsPopup";

    private const string Parser = "_user_clubs";
    private const double TimeToSearch = 4;

    private List<Message>? _messages = [];
    private Member[]? _clubMembers;
    private ClubRank[] _allRanks = [];
    private ClubChallenge? _challenge;
    private Club? _myClub;
    private Jackpot? _jackpot;

    /// <summary>Raised at once, with all messages.</summary>
    public event Action<Message[]?>? MessagesChanged;

    // ---- its life

    protected override AsyncTask InitializeAsync()
    {
        // What is pushed while the first answer is on its way must not be missed.
        App.Instance.Socket.AddParser(Parser, new ClubsParser());
        App.Instance.Scenes.SceneRemoved += OnSceneRemoved;
        Learn(LoadAll, isPushed: true);
        return AsyncTask.CompletedTask;
    }

    /// <returns>Whether the clubs can be shown now.</returns>
    public async Task<bool> LoadAll()
    {
        var (club, options) = (new ClubGetRequest(), new GetClubOptionsRequest());
        var settings = AnonymizePayments == null ? AsyncTask.CompletedTask : new GetUserSettingsRequest().RequestAsync();
        await AsyncTask.WhenAll(club.RequestAsync(), options.RequestAsync(), settings);
        if (!club.HasResponse || !options.HasResponse) return false;
        if (!this.IsAlive()) return true;
        App.Instance.Payment.Success -= OnPaymentSuccess;
        App.Instance.Payment.Success += OnPaymentSuccess;
        AddTeaser();
        return true;
    }

    public override int UnlockLevel => IsUserInClub ? ActivateLevel : base.UnlockLevel;

    protected override bool HasUserNotification() => Challenge?.HasCollectableRewards == true;

    public override List<Teaser> GetBarTeaser() => CreateTeaserList(TeaserType.Bar, "clubs/teaser/Bar Teaser");
    public override List<Teaser> GetFeatureTeaser() => CreateTeaserList(TeaserType.Feature, "clubs/teaser/Feature Teaser");

    public static void OpenFeature()
    {
        if (App.Instance.Scenes.LetIn(Instance) && Instance.IsActive) App.Instance.Scenes.ShowOverlayScene(MainScene);
    }

    // ---- the state

    public ClubsConfig Config { get; private set; } = new();

    /// <summary>What the player himself is to the clubs.</summary>
    public Member Me { get; private set; } = new();
    public Member.UserStatus MyStatus => Me.status;
    public bool IsUserInClub => MyStatus == Member.UserStatus.Confirmed;
    public bool IsUserClubLeader => IsUserInClub && ClubMembers.FirstOrDefault(member => member.role == Member.UserRole.Leader)?.userId == App.Instance.Data.User.Id;

    /// <summary>What a club may choose from.</summary>
    public string[] AvailableLogos { get; private set; } = [];
    public string[] AvailableLocales { get; private set; } = [];

    public ClubChallenge? Challenge { get => _challenge; set => Set(ref _challenge, value); }

    public Jackpot? ClubJackpot
    {
        get => _jackpot;
        set
        {
            Set(ref _jackpot, value);
            OpenJackpot();
        }
    }

    /// <summary>Where the player is, has asked to join, or was refused.</summary>
    public Club? MyClub
    {
        get => _myClub;
        set
        {
            Set(ref _myClub, value);
            if (LastClubUuid == value?.uuid) return;
            // In another club nothing has been celebrated yet.
            LastClubUuid = value?.uuid;
            (LastLevel, LastRank) = (null, null);
        }
    }

    /// <summary>With the stretch before the first rank. Given without it.</summary>
    public ClubRank[] AllRanks
    {
        get => [new ClubRank { rank = 0, levelMax = 1 }, .. _allRanks];
        set => Set(ref _allRanks, value);
    }

    public ClubRank? GetRankFromIndex(int number) => Array.Find(AllRanks, rank => rank.rank == number);

    public ClubRank? GetClubRankFromLevel(int level) => Array.Find(AllRanks, rank => rank.levelMin <= level && !(rank.levelMax < level));

    public static string SomeoneString => App.Instance.Localization.GetTranslatedText("clubs.someone");

    public void SetUserClub(ClubGetResponse.Root root)
    {
        (Config, Me) = (root.Config ?? Config, root.User ?? new Member());
        Challenge = root.Challenge;
        Messages = root.Messages ?? [];
        MyClub = root.Club;
        ClubMembers = root.Users ?? [];
        ClubJackpot = root.Jackpot;
        AllRanks = root.RankPath ?? [];
    }

    /// <summary>Its game offers the jackpot only while it can be won. Nobody tells when its rest is over.</summary>
    private void OpenJackpot()
    {
        var rest = ClubJackpot?.BlockedUntil - App.Instance.Data.ServerTime ?? TimeSpan.Zero;
        App.Instance.Data.Games.SetJackpotsActive(JackpotType.ClubJackpot, ClubJackpot != null && rest <= TimeSpan.Zero);
        if (rest > TimeSpan.Zero) this.DelayActionWithId("rest", OpenJackpot, rest.TotalSeconds + 1);
    }

    public void SetOptions(GetClubOptionsResponse.Root root)
    {
        (AvailableLogos, AvailableLocales) = (root.Logos, root.Locales);
        SetDirty();
    }

    private void Set<T>(ref T field, T value)
    {
        field = value;
        SetDirty();
    }

    // ---- members

    /// <summary>In the order in which they are shown: the leader, who does the most, the others by their last visit, and who only asks.</summary>
    public Member[] ClubMembers
    {
        get
        {
            var members = _clubMembers ?? [];
            var leaders = Array.FindAll(members, member => member.role == Member.UserRole.Leader);
            if (leaders.Length > 1) Log.Error($"Club '{MyClub?.uuid}' has more than 1 leader!");
            var others = members.Where(member => member.role == Member.UserRole.Member).ToLookup(member => member.IsBestContributor);
            return
            [
                .. leaders.Take(1),
                .. others[true],
                .. others[false].Where(member => member.status == Member.UserStatus.Confirmed).OrderByDescending(member => member.LastActive),
                .. others[false].Where(member => member.status == Member.UserStatus.Requested),
            ];
        }
        set
        {
            Set(ref _clubMembers, value);
            AvatarDataCache.Load(value.Select(member => member.userId).ToHashSet());
        }
    }

    public Member[] RequestingMembers => Array.FindAll(_clubMembers ?? [], member => member.status == Member.UserStatus.Requested);

    public Member? GetClubMember(string userId) => Array.Find(_clubMembers ?? [], member => member.userId == userId);

    /// <summary>Who is there already, because he had asked before, takes his own place.</summary>
    public void AddMember(Member member) => UpdateMember(member);

    public void UpdateMember(Member member)
    {
        if (member.userId == Me.userId) Me = member;
        Member[] members = [.. _clubMembers ?? []];
        var place = Array.FindIndex(members, other => other.userId == member.userId);
        if (place >= 0) members[place] = member;
        ClubMembers = place >= 0 ? members : [.. members, member];
    }

    public void RemoveMember(Member member) => RemoveMember(member.userId);

    public void RemoveMember(string userId) => ClubMembers = Array.FindAll(_clubMembers ?? [], member => member.userId != userId);

    // ---- messages, the oldest first

    public Message[]? Messages
    {
        get => _messages?.ToArray();
        set
        {
            _messages = value?.ToList();
            TellMessages();
        }
    }

    public bool HasNewMessages => _messages?.Exists(message => message.isNew) == true;

    public void AddMessage(Message message)
    {
        // The newest ones are at the end, and so is what might come twice.
        if (_messages == null || _messages.FindLastIndex(other => other.messageId == message.messageId) >= 0) return;
        _messages.Add(message);
        TellMessages();
    }

    /// <summary>Puts an older page before what is there. Pages may overlap, and a pinned message may be older than the page.</summary>
    public void AddOlderMessages(Message[] page)
    {
        var known = _messages?.Select(message => message.messageId).ToHashSet() ?? [];
        Messages = [.. page.Where(message => !known.Contains(message.messageId)).Concat(_messages ?? []).OrderBy(message => message.Created).ThenBy(message => message.messageId)];
    }

    public void ReplaceMessage(int messageId, Message message, bool sendMessagesChangedEvent)
    {
        if (_messages?.FindIndex(other => other.messageId == messageId) is not (>= 0 and var place)) return;
        _messages[place] = message;
        if (sendMessagesChangedEvent) TellMessages();
    }

    public void MarkMessagesAsRead()
    {
        if (HasNewMessages) new ReadMessagesRequest(_messages!.Max(message => message.messageId)).Request();
        _messages = _messages?.ConvertAll(message => message with { isNew = false });
        TellMessages();
    }

    private void TellMessages()
    {
        if (MessagesChanged != null) MessagesChanged.InvokeEach(Messages);
        SetDirty();
    }

    // ---- coming and going

    public void JoinClub(Club club) => new JoinClubRequest(club).Request();

    /// <summary>Any club that is open to all.</summary>
    public void JoinClub()
    {
        ShowPopup(PopupLayouts.NotificationSearchingForClubs());
        this.DelayActionWithId("search", () =>
        {
            // He may have found one himself meanwhile.
            if (MyStatus is not (Member.UserStatus.Confirmed or Member.UserStatus.Requested)) new JoinClubRequest().Request();
        }, TimeToSearch);
    }

    /// <summary>From the player's last word until the backend has heard it.</summary>
    public bool IsLeaving { get; private set; }

    /// <summary>Who only asks to join keeps no club alive.</summary>
    private bool IsAlone => ClubMembers.Count(member => member.status == Member.UserStatus.Confirmed) == 1;

    /// <param name="noConfirm">Takes a request back, or ends one that was refused: there is nothing to lose.</param>
    public void LeaveClub(bool noConfirm)
    {
        if (noConfirm) Leave();
        else if (!IsUserClubLeader) ShowPopup(PopupLayouts.LeaveConfirmation(MyClub, Leave));
        else if (IsAlone) ShowPopup(PopupLayouts.DeleteClub(MyClub!.name, Leave));
        else ShowPopup(PopupLayouts.AssignNewBoss(Leave));
    }

    private async void Leave()
    {
        if (IsLeaving) return;
        IsLeaving = true;
        await new LeaveClubRequest(isDeleted: IsUserClubLeader && IsAlone).RequestAsync();
        IsLeaving = false;
        SetDirty();
    }
}
