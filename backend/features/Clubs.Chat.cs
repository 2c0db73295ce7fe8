using Backend.Core;

namespace Backend.Features;

/// <content>What members say, what the club itself has to tell, and the presents of those who have bought something.</content>
public sealed partial class Clubs
{
    private const int MessagesInAPage = 30, LongestMessage = 300;

    /// <summary>Chips for the others from each cent that somebody has paid.</summary>
    private const long GiftForACent = 10;
    private const int MostPurchases = 10;

    private static readonly TimeSpan TimeToUnwrap = TimeSpan.FromSeconds(20), TimeOfGift = TimeSpan.FromMinutes(5);
    private static readonly TimeSpan TimeBetweenTalks = TimeSpan.FromSeconds(100), TimeBetweenGifts = TimeSpan.FromMinutes(6), TimeToReply = TimeSpan.FromSeconds(7);

    private static readonly (string English, string German)[] Talks =
    [
        ("Who is in for the next task?", "Wer ist bei der nächsten Aufgabe dabei?"),
        ("Two cherries. Always two cherries.", "Zwei Kirschen. Immer zwei Kirschen."),
        ("Don't forget to take your keys!", "Vergesst eure Schlüssel nicht!"),
        ("One more spin, then bed. I mean it.", "Noch ein Dreh, dann ins Bett. Wirklich."),
        ("The cauldron smells like a big one today.", "Der Kessel riecht heute nach etwas Großem."),
        ("I made tea. It's cold by now.", "Ich habe Tee gemacht. Jetzt ist er kalt."),
        ("Has anybody seen my lucky hat?", "Hat jemand meinen Glückshut gesehen?"),
        ("We are doing well this time!", "Diesmal sind wir richtig gut!"),
        ("My reels have been asleep since noon.", "Meine Walzen schlafen seit heute Mittag."),
        ("Whoever opens the safe first brings cake.", "Wer den Tresor zuerst öffnet, bringt Kuchen mit."),
        ("Good evening, everybody!", "Guten Abend zusammen!"),
        ("I had the moon three times in a row. Three times!", "Ich hatte dreimal hintereinander den Mond. Dreimal!"),
    ];

    private static readonly (string English, string German)[] Replies =
    [
        ("Ha! Exactly.", "Ha! Genau."), ("Same here.", "Geht mir auch so."), ("Tell us more!", "Erzähl mehr!"), ("Well said.", "Gut gesagt."),
        ("I'll drink to that.", "Darauf stoße ich an."), ("Good luck!", "Viel Glück!"), ("Now I'm curious.", "Jetzt bin ich neugierig."), ("Count me in.", "Ich bin dabei."),
    ];

    /// <param name="Author">None for what the club itself tells, and for who wants no name there.</param>
    /// <param name="Slug">The kind of news; none for what a member says.</param>
    /// <param name="Gift">Chips for each other member.</param>
    private sealed record Message(long Id, string Club, string? Author, string? Slug, string Text, DateTimeOffset Created, bool IsPinned, long Gift)
    {
        public const string Columns = "id, club, author, slug, text, created, pinned, gift";

        public static Message Read(System.Data.Common.DbDataReader row) => new(
            row.GetInt64(0), row.GetString(1), row.IsDBNull(2) ? null : row.GetString(2), row.IsDBNull(3) ? null : row.GetString(3), row.GetString(4),
            DateTimeOffset.FromUnixTimeSeconds(row.GetInt64(5)), row.GetBoolean(6), row.GetInt64(7));
    }

    private static void RegisterChat(FeatureHost host)
    {
        host.Database.Run("""
            create table if not exists club_messages (
                id integer primary key autoincrement, club text not null, author text, slug text, text text not null,
                created integer not null, pinned integer not null default 0, gift integer not null default 0
            )
            """);
        host.Database.Run("create index if not exists club_messages_club on club_messages (club, id)");
        host.Database.Run("create table if not exists club_gifts (message integer not null, player text not null, primary key (message, player)) without rowid");
        host.Players.Deleting += player =>
        {
            host.Database.Run("delete from club_gifts where player = $1", player.Id);
            host.Database.Run("delete from club_messages where author = $1 and slug is null", player.Id);
        };
    }

    private void AnswerChat()
    {
        Answer("user/messages/get", call =>
        {
            var visit = Enter(call.Player);
            if (visit.Seat == null) return Array.Empty<object>();
            var limit = (int)Math.Clamp(call.Number("limit"), 1, 100);
            return Messages(visit, DateTimeOffset.FromUnixTimeSeconds(Math.Clamp(call.Number("createdBefore"), 0, int.MaxValue)), limit, call.Texts("typeFilters"));
        });
        Answer("user/messages/read", call =>
        {
            var (club, _) = Member(call);
            var self = Recall(call.Player);
            Remember(call.Player, self with { LastRead = Math.Clamp(call.Number("messageId"), self.LastRead, Math.Max(self.LastRead, LastMessage(club))) });
            return null;
        });
        Answer("user/message/post", call =>
        {
            var (club, seat) = Member(call);
            var text = call.RequiredText("text").Trim();
            if (text.Length is 0 or > LongestMessage) throw new Refusal(Refusal.BadRequest, $"A message has up to {LongestMessage} letters.");
            Add(club, seat.Id, null, text);
            club.NextReply ??= _host.Now + TimeToReply;
            Save(club);
            return new { messages = Array.Empty<object>() };
        });
        Answer("user/message/pin", call => Pin(call, isPinned: true));
        Answer("user/message/unpin", call => Pin(call, isPinned: false));
        Answer("user/message/rewards/collect", call =>
        {
            var (club, seat) = Member(call);
            var message = _host.Database.One($"select {Message.Columns} from club_messages where id = $1 and club = $2", Message.Read, call.Number("messageId"), club.Id)
                ?? throw new Refusal(Refusal.BadRequest, "This message is gone.");
            if (GiftFor(seat, message) == GiftStatus.Collectable)
            {
                _host.Database.Run("insert into club_gifts (message, player) values ($1, $2)", message.Id, seat.Id);
                _host.Goods.Book(call.Player, Reward.Chips(message.Gift));
            }
            return Describe(message, seat, isNew: false);
        });
        Answer("user/message/purchase/post", SharePurchase);
    }

    private object Pin(Call call, bool isPinned)
    {
        var (club, own) = Member(call);
        if (!own.IsLeader) throw new Refusal(Refusal.NotAllowed, "Only the leader may do that.");
        // There is one at a time.
        _host.Database.Run("update club_messages set pinned = 0 where club = $1 and pinned", club.Id);
        _host.Database.Run("update club_messages set pinned = $3 where club = $1 and id = $2 and slug is null", club.Id, call.Number("messageId"), isPinned);
        return new { messages = Messages(Enter(call.Player), DateTimeOffset.MaxValue, MessagesInAPage) };
    }

    // ---- purchases

    private void Remember(Payment payment)
    {
        var self = Recall(payment.Player);
        Remember(payment.Player, self with { Purchases = [.. self.Purchases.TakeLast(MostPurchases - 1), new Purchase(payment.ReceiptId, payment.Item, payment.Cents)] });
    }

    /// <summary>Tells the club of something that this player has really paid for, once.</summary>
    private object? SharePurchase(Call call)
    {
        var (club, seat) = Member(call);
        var self = Recall(call.Player);
        var purchase = self.Purchases.Find(purchase => purchase.Id == call.Text("transactionId"));
        bool isHidden = call.Number("anonymize") == 1;
        Remember(call.Player, self with
        {
            Purchases = [.. self.Purchases.Where(other => other != purchase)],
            HidesPurchases = call.Flag("remember") ? isHidden : self.HidesPurchases,
        });
        if (purchase == null) return null;
        Add(club, isHidden ? null : seat.Id, NewsOf(purchase.Item), "{}", purchase.Cents * GiftForACent, seat.Id);
        return null;
    }

    private static string NewsOf(string item) => item switch
    {
        "season-pass" or "season-pass-double" or "calendar-pass" or "calendar-pass-double" => "purchase-plus",
        "loyalty-offer-499" => "purchase-loyalty-offer",
        "dlb-chips" or "dlb-joker" => "purchase-subscription-" + item,
        _ when item.StartsWith("shop-jokers", StringComparison.Ordinal) => "purchase-jokers",
        "" or "bailout-offer" or "piggy-bank" => "purchase-chips",
        _ when item.StartsWith("shop-pile", StringComparison.Ordinal) => "purchase-chips",
        _ => "purchase-other",
    };

    private enum GiftStatus { Collectable, Collected, Expired, Blocked, Unauthorized }

    /// <summary>Nobody gets something of his own purchase: it counts as taken by him from the start.</summary>
    private GiftStatus GiftFor(Seat seat, Message message)
    {
        if (message.Author == seat.Id || message.Created < seat.Joined) return GiftStatus.Unauthorized;
        if (_host.Database.One("select 1 from club_gifts where message = $1 and player = $2", row => row.GetInt32(0), message.Id, seat.Id) == 1) return GiftStatus.Collected;
        return _host.Now >= message.Created + TimeOfGift ? GiftStatus.Expired : _host.Now < message.Created + TimeToUnwrap ? GiftStatus.Blocked : GiftStatus.Collectable;
    }

    // ---- the messages

    /// <summary>The club tells what has happened.</summary>
    private void Report(Club club, string slug, string? who = null, object? data = null) => Add(club, who, slug, data == null ? "{}" : Json.Write(data));

    /// <summary>Something worth telling has happened to a player elsewhere.</summary>
    public void Report(Player player, string slug, object data)
    {
        if (Recall(player) is { Status: Status.Confirmed, Club: { } id }) Report(Find(id)!, slug, player.Id, data);
    }

    /// <param name="giver">Who gets nothing of the gift, also where his name is not told.</param>
    private void Add(Club club, string? author, string? slug, string text, long gift = 0, string? giver = null)
    {
        _host.Database.Run("insert into club_messages (club, author, slug, text, created, gift) values ($1, $2, $3, $4, $5, $6)",
            club.Id, author, slug, text, _host.Now.ToUnixTimeSeconds(), gift);
        var message = _host.Database.One($"select {Message.Columns} from club_messages where id = $1", Message.Read, LastMessage(club))!;
        if (author == null && giver != null) _host.Database.Run("insert into club_gifts (message, player) values ($1, $2)", message.Id, giver);
        Tell(club, seat => new { @event = "message-new", message = Describe(message, seat, isNew: seat.Id != author) });
    }

    private long LastMessage(Club club) => _host.Database.One("select max(id) from club_messages where club = $1", row => row.IsDBNull(0) ? 0 : row.GetInt64(0), club.Id);

    private void ForgetMessages(Club club)
    {
        _host.Database.Run("delete from club_gifts where message in (select id from club_messages where club = $1)", club.Id);
        _host.Database.Run("delete from club_messages where club = $1", club.Id);
    }

    /// <summary>The newest ones up to a time, the oldest first. Times are whole seconds, so all of the last one come along: clients know them by their ids.</summary>
    private List<object> Messages(Visit visit, DateTimeOffset until, int limit, List<string>? types = null)
    {
        var (_, self, club, seat) = visit;
        var kinds = types is not { Count: 1 } ? "" : types[0].Equals("user", StringComparison.OrdinalIgnoreCase) ? "and slug is null" : "and slug is not null";
        var time = until == DateTimeOffset.MaxValue ? int.MaxValue : until.ToUnixTimeSeconds();
        var found = _host.Database.All($"""
            select {Message.Columns} from club_messages where club = $1 and created <= $2 {kinds} order by id desc
            limit $3 + (select count(*) from club_messages where club = $1 and created = $2)
            """, Message.Read, club!.Id, time, limit);
        if (until == DateTimeOffset.MaxValue && !found.Exists(message => message.IsPinned))
            found.AddRange(_host.Database.All($"select {Message.Columns} from club_messages where club = $1 and pinned", Message.Read, club.Id));
        found.Reverse();
        return found.ConvertAll(message => Describe(message, seat!, isNew: message.Id > self.LastRead && message.Author != seat!.Id));
    }

    private object Describe(Message message, Seat seat, bool isNew)
    {
        bool isGift = message.Gift > 0;
        return new
        {
            messageId = message.Id,
            userId = message.Author,
            type = message.Slug == null ? 0 : 1,
            message.Slug,
            text = message.Slug == null ? message.Text : null,
            pinned = message.IsPinned,
            isNew,
            replaceData = message.Slug == null ? null : System.Text.Json.Nodes.JsonNode.Parse(message.Text),
            rewards = isGift ? new[] { Reward.Chips(message.Gift) } : null,
            rewardStatus = isGift ? GiftFor(seat, message) : (GiftStatus?)null,
            created = message.Created.ToUnixTimeSeconds(),
            rewardExpired = isGift ? (message.Created + TimeOfGift).ToUnixTimeSeconds() : (long?)null,
            rewardBlocked = isGift ? (message.Created + TimeToUnwrap).ToUnixTimeSeconds() : (long?)null,
        };
    }

    /// <summary>Companions say something now and then, answer when a player has spoken, and share what they have bought.</summary>
    private void Talk(Club club, List<Seat> companions)
    {
        var now = _host.Now;
        var who = companions[_host.Options.Draw(companions.Count)];
        if (now >= club.NextReply)
        {
            club.NextReply = null;
            Say(Replies);
        }
        else if (now >= club.NextTalk)
        {
            club.NextTalk = now + TimeBetweenTalks * (0.6 + _host.Options.Draw(81) / 100.0);
            Say(Talks);
        }
        if (now < club.NextGift) return;
        if (club.NextGift != default) Add(club, who.Id, "purchase-chips", "{}", 100 * (5 + _host.Options.Draw(20)));
        club.NextGift = now + TimeBetweenGifts / (club.NextGift == default ? 3 : 1);

        void Say((string English, string German)[] lines)
        {
            var (english, german) = lines[_host.Options.Draw(lines.Length)];
            Add(club, who.Id, null, club.Locale == "de_DE" ? german : english);
        }
    }
}
