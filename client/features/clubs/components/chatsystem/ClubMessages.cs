/*
 * Builds the chat column from the message array that the clubs feature holds, and lets the player
 * filter it, page back in it and write to it. While enabled it listens to MessagesChanged, and
 * UpdateMessages turns the array into rows and dividers, reusing those in _rows whose key is still
 * wanted. Filters run the same method again and only switch rows on or off. Paging first widens
 * _window over messages already held and asks the backend only when these are used up. PostMessage
 * sends the text but adds no row itself.
 */
using System.Numerics;
using Source.Components.SwitchView;
using Source.Components.Touch;
using Source.Features.Clubs.Network.Request;

namespace Source.Features.Clubs.Components.ChatSystem;

/// <summary>What stands between two days, or before what is new.</summary>
public sealed class Divider : Component
{
    public SkinableText? text;

    public string Text { get => text?.Value ?? ""; set => text?.Value = value; }
}

/// <summary>The hall where everybody talks. It changes nothing itself: what the backend tells becomes the column.</summary>
public sealed class ClubMessages : SwitchViewController
{
    /// <summary>So many rows more each time the player pulls: years of talk need not stand there.</summary>
    private const int Page = 100;
    /// <summary>
    /// In seconds: the wait between a change of the column and measuring or scrolling it, and the
    /// shortest pause between two pages.
    /// </summary>
    private const double TimeToArrange = 0.2, PauseAfterPage = 2;

    private static readonly HashSet<string> Special =
        ["league_promotion", "league_relegation", "league_daily_winner", "symbols_book_finish", "symbols_chapter_finish", "journey_finish", "pjp_drawing_hits", "game_win_special"];

    /// <summary>Above the fire.</summary>
    public ClubLogo? clubLogo;
    public TextField? inputField;
    public SkinableText? charactersLeft;

    /// <summary>Its content holds the column, the oldest at the top.</summary>
    public ScrollView? chatScrollRect;

    public SceneObject? filterWindowAnimation;
    public SwapButton? usersFilter, systemFilter;
    public Divider? newDivider, dayDivider;
    public MemberMessage? meMessage, memberMessage;
    public MessagePrefabBase? simpleSystemMessage, specialSystemMessage, chipsShareMessage, challengeMessage, jackpotMessage, levelUpMessage, rankUpMessage;

    /// <summary>By what they show, so that those that stay are not made anew.</summary>
    private Dictionary<(char Kind, long Id), Component> _rows = [];
    /// <summary>
    /// _window counts how many messages from the end of the array get rows. _newest is the highest
    /// id of the last update, _oldest the id of its first message that is not pinned.
    /// </summary>
    private int _window = Page, _newest, _oldest;
    private double _nextPageAt;
    /// <summary>
    /// _hasAll is set once the backend has answered without bringing anything older.
    /// </summary>
    private bool _showsUsers = true, _showsSystem = true, _isLoading, _isPosting, _hasAll;

    private static Feature Clubs => Feature.Instance;
    private SceneObject Column => chatScrollRect!.Content!.SceneObject;

    public int LastIndex => Column.Children.Count - 1;

    protected override void OnEnable()
    {
        Clubs.MessagesChanged += UpdateMessages;
        clubLogo?.LogoSlug = Clubs.MyClub?.LogoSlug ?? "";
        (_newest, _hasAll) = (int.MaxValue, false); // what came before is no news, and it may be another club
        // No id is above int.MaxValue, so this first build plays no sound. It also puts the real
        // highest id into _newest, against which later updates are measured.
        UpdateMessages(Clubs.Messages);
        UpdateCharacterLimit(inputField!.Value);
    }

    protected override void OnDisable() => Clubs.MessagesChanged -= UpdateMessages;

    protected override void OnDeactivated(bool wasInstant) => Clubs.MarkMessagesAsRead();

    protected override void OnDestroy()
    {
        // The feature may be gone already when this is destroyed, hence the null check.
        if (Feature.Instance is { } clubs && SceneObject.ActiveSelf) clubs.MarkMessagesAsRead();
    }

    // ---- the column

    public void UpdateMessages(Message[]? messages)
    {
        // The former rows are set aside. Keep carries over those still wanted, and what is left
        // only in before is destroyed further down.
        var before = _rows;
        _rows = [];
        var order = new List<Component>();
        Component? pinned = null;
        var day = DateTime.MinValue;
        bool isNew = false;
        int newest = messages is { Length: > 0 } ? messages.Max(message => message.messageId) : 0;
        if (newest > _newest) _ = Jukebox.PlayOneShot("clubs/sounds/message");
        _newest = newest;
        // After a cut line only the newest ones are there again.
        int oldest = messages?.FirstOrDefault(message => !message.pinned).messageId ?? 0;
        // With another oldest message the array begins elsewhere, so the finding that nothing
        // older exists no longer holds.
        if (oldest != _oldest) _hasAll = false;
        _oldest = oldest;
        // With 250 messages and a window of 100, the indexes 150 to 249 get rows. A pinned message
        // gets one wherever it stands.
        foreach (var message in messages?.Where((message, i) => message.pinned || i >= messages.Length - _window) ?? [])
        {
            if (message.pinned)
            {
                // Held back here and added after the loop, which puts it below the newest message
                // and without dividers of its own.
                pinned = ShowRow(message);
                continue;
            }
            // Days are compared by wall clock, not by the raw timestamp. As day starts at
            // MinValue, the first message that is not pinned gets a divider too.
            if (UnixTime.ToWallClock(message.Created).Date is var date && date != day)
            {
                day = date;
                order.Add(Keep(('d', day.Ticks), () => Divide(dayDivider!, message.Created.DateFormatted())));
            }
            if (message.isNew && !isNew)
            {
                isNew = true;
                order.Add(Keep(('n', 0), () => newDivider!.Copy(Column)));
            }
            // Without a slug there is no translation key to build, so the message is logged and
            // left out.
            if (message is { type: Message.MessageType.System, Slug: null })
            {
                Log.Error("[Symbols System Message]: Message Slug is null!", "clubs");
                continue;
            }
            order.Add(ShowRow(message));
        }
        if (pinned != null) order.Add(pinned);
        foreach (var (key, row) in before)
            if (!_rows.ContainsKey(key)) row.SceneObject.Destroy();
        // Only what stands in the wrong place is moved. If the column holds A, B and a new divider
        // that belongs on top, the first step moves the divider to 0, and A and B then fit
        // already.
        for (int i = 0; i < order.Count; i++)
            if (Column.Children[i] != order[i].SceneObject) order[i].SceneObject.SiblingIndex = i;

        // Show draws only when the message has changed, but the row is switched on or off every
        // time, so a filter works on unchanged messages as well. The template is chosen only when
        // a row is made.
        MessagePrefabBase ShowRow(Message message)
        {
            var row = (MessagePrefabBase)Keep(('m', message.messageId), () => TemplateFor(message).Copy(Column));
            row.Show(message);
            row.SceneObject.SetActive(message.type == Message.MessageType.User ? _showsUsers : _showsSystem);
            return row;
        }

        // The key holds no position and no pin, so a message that gets pinned keeps its row and is
        // just moved.
        Component Keep((char, long) key, Func<Component> make) => _rows[key] = before.TryGetValue(key, out var row) ? row : make();
    }

    private Divider Divide(Divider template, string text)
    {
        var divider = template.Copy(Column);
        divider.Text = text;
        return divider;
    }

    /// <summary>
    /// The exact slugs are tried first, then the prefix, then the set; a slug that nothing claims
    /// gets the simple template.
    /// </summary>
    private MessagePrefabBase TemplateFor(Message message) => message.type == Message.MessageType.User
        ? message.userId == Clubs.Me.userId ? meMessage! : memberMessage!
        : message.Slug switch
        {
            "challenge_start" or "challenge_finish" or "challenge_task_finish" => challengeMessage!,
            "jackpot_cracked" => jackpotMessage!,
            "club_rank_level_up" => levelUpMessage!,
            "club_rank_achieved" => rankUpMessage!,
            { } slug when slug.StartsWith("purchase_", StringComparison.Ordinal) => chipsShareMessage!,
            { } slug when Special.Contains(slug) => specialSystemMessage!,
            _ => simpleSystemMessage!,
        };

    // ---- what the player wants to see

    public void ToggleFilterPopup()
    {
        var window = filterWindowAnimation!;
        if (window.ActiveSelf) window.GetComponent<CanvasGroup>()!.FadeAndDeactivate(0.15);
        else
        {
            window.SetActive(true);
            (usersFilter!.Active, systemFilter!.Active) = (_showsUsers, _showsSystem);
        }
    }

    public void SetFilterUserMessages(bool active) => SetFilter(ref _showsUsers, active);
    public void SetFilterSystemMessages(bool active) => SetFilter(ref _showsSystem, active);

    /// <summary>
    /// The field must be set before the update, which reads it for each row. Hidden rows can leave
    /// the column too short to scroll, hence FillSoon.
    /// </summary>
    private void SetFilter(ref bool filter, bool active)
    {
        filter = active;
        UpdateMessages(Clubs.Messages);
        FillSoon();
    }

    // ---- older ones

    /// <summary>Pulled past the top, or rolled up to it with the wheel.</summary>
    public void ChatScrolled(Vector2 position)
    {
        // A column that fits into the view is at its top without being pulled, so it loads nothing
        // here; FillSoon cares for that case.
        if (position.Y >= 0.999f && chatScrollRect!.VisiblePart(1) < 1) LoadMoreMessages();
    }

    /// <summary>Where a filter leaves too little to pull at, older ones come by themselves.</summary>
    private void FillSoon() => this.DelayActionWithId("fill", () =>
    {
        // Only with exactly one kind hidden. With both hidden no page could ever fill the view,
        // and loading would go on to the very first message. Right after a page the delay is 2 +
        // 0.2 seconds, and each answered page calls this again until the view is full.
        if (_showsUsers != _showsSystem && chatScrollRect!.VisiblePart(1) >= 1) LoadMoreMessages();
    }, Math.Max(0, _nextPageAt - Time.Now) + TimeToArrange);

    /// <summary>
    /// With 250 messages held and a window of 100, two pulls widen it to 200 and 300 without a
    /// request; the third asks the backend. _hasAll stops only requests, not the showing of
    /// messages already held.
    /// </summary>
    private async void LoadMoreMessages()
    {
        if (_isLoading || Time.Now < _nextPageAt || Clubs.Messages is not { Length: > 0 } messages) return;
        bool isHeld = messages.Length > _window;
        if (_hasAll && !isHeld) return;
        _isLoading = true;
        // Widened before the request, because an update that comes in during the wait already
        // builds its rows by it.
        _window += Page;
        // The topmost visible message before older ones are put above it; the view is scrolled
        // back to it afterwards.
        var seen = Column.Children.FirstOrDefault(row => row.ActiveSelf && row.GetComponent<MessagePrefabBase>() != null);
        bool isAnswered = isHeld;
        if (isHeld) UpdateMessages(messages);
        else
        {
            // The pinned one comes along with the newest, however old it is.
            var oldest = messages.Where(message => !message.pinned).DefaultIfEmpty(messages[0]).Min(message => message.Created);
            isAnswered = await new GetMessagesRequest(oldest, add: true).RequestAsync() != null;
            if (!this.IsAlive()) return;
            // The second in which the oldest one was written comes along again.
            isHeld = Clubs.Messages!.Length > messages.Length;
            // No growth means the beginning is reached only if there was an answer. After a
            // failure a later pull may try again.
            _hasAll = isAnswered && !isHeld;
        }
        // Waits until the new rows are arranged; the remembered row may be gone by then.
        if (isHeld) this.DelayAction(() =>
        {
            if (seen.IsAlive()) chatScrollRect!.ScrollToChild(seen!.Box);
        }, TimeToArrange);
        (_isLoading, _nextPageAt) = (false, Time.Now + PauseAfterPage);
        // Not after a failure, or a short column would keep asking a backend that does not answer.
        if (isAnswered) FillSoon();
    }

    public void ScrollToTop() => chatScrollRect!.ScrollToTop(0.5);

    public void OpenChallenge() => Manager?.ActivateViewByName("Challenges");

    // ---- what the player says

    public async void PostMessage()
    {
        var text = inputField!.Value;
        if (_isPosting || string.IsNullOrWhiteSpace(text)) return;
        _isPosting = true;
        var request = new PostMessageRequest(text, pinned: false);
        bool isPosted = await request.RequestAsync() != null;
        if (!this.IsAlive()) return;
        _isPosting = false;
        // The field keeps its text after a failure, so the player can send it again.
        if (!isPosted) Feature.ShowPopup(Scenes.PopupLayouts.NotificationNotSent());
        // He may have written on meanwhile.
        else if (inputField.Value == text) inputField.Value = "";
        if (isPosted) chatScrollRect!.ScrollToBottom(0.5);
    }

    /// <summary>Bound to the field.</summary>
    public void UpdateCharacterLimit(string input)
    {
        // OnEnable calls this too, so limit and counter are right before the first key is pressed.
        // With a limit of 200 and 30 characters typed, 170 are left.
        inputField!.CharacterLimit = Clubs.Config.ChatMaxCharacters;
        charactersLeft!.Value = $"{Clubs.Config.ChatMaxCharacters - input.Length}";
    }
}
