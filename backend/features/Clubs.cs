/*
 * Runs the players' clubs: answers the clients' calls below "clubs/" and pushes news to members. A
 * membership is kept twice, as a seat in the club's state and as a note on the player, and whoever
 * changes one has to change the other. A call usually goes through Enter, which brings club and
 * note up to the present, then through a method such as Ask, Admit, Remove, Leave or Crown, and
 * ends with a description of the new state. These methods work on the club object shared through
 * _clubs; Save writes it to the database afterwards. Companions hold seats like players, but are
 * sent no news.
 */
using Backend.Core;

namespace Backend.Features;

/// <summary>
/// Clubs in which players meet thirty circles of companions, or found one of their own. A club is written down as soon as a
/// player has to do with it; time passes in it only while one of its players is there.
/// </summary>
public sealed partial class Clubs : IFeature
{
    /// <summary>
    /// Doubles as the key of the players' notes and as the channel of pushed news, so a new value
    /// would cut players off from their stored memberships.
    /// </summary>
    private const string Name = "clubs";
    private const int LevelToFound = 3, NothingFound = 421;
    private const int ShortestName = 4, LongestName = 20, LongestDescription = 100;
    private const int SecondsOnline = 120;

    /// <summary>Who comes and goes so often disturbs everybody.</summary>
    private const int MostFarewells = 3;

    /// <summary>
    /// The ten minutes are counted back from the latest farewell and so slide along; the five
    /// minutes of a ban start with the farewell that caused it.
    /// </summary>
    private static readonly TimeSpan TimeOfFarewells = TimeSpan.FromMinutes(10), Ban = TimeSpan.FromMinutes(5), TimeToDecide = TimeSpan.FromSeconds(20);
    private static readonly string[] Locales = ["en_GB", "de_DE"];

    /// <summary>As they stand in the database, or as they were invented.</summary>
    private readonly Dictionary<string, Club> _clubs = [];

    /// <summary>Since when a player is there, or made his last bet.</summary>
    private readonly Dictionary<string, DateTimeOffset> _idleSince = [];

    /// <summary>
    /// Set first thing in Register. The methods here rely on it, so none of them may run before.
    /// </summary>
    private FeatureHost _host = null!;

    /// <summary>While a round is told: what it did to the club must not be seen before its reels stand still.</summary>
    private bool _isRound;

    public void Register(FeatureHost host)
    {
        _host = host;
        // A whole club lies as JSON in one column, so conditions on name or level are tested in
        // memory, on what All yields.
        host.Database.Run("create table if not exists clubs (id text primary key, state text not null) without rowid");
        RegisterChat(host);
        // The cached objects belong to the database as it was. Once the cache is empty, Find fills
        // it again from the present content.
        host.Database.Changed += _clubs.Clear;
        // Without this his seat would stay behind. Leave also pays his share, hands on the
        // leadership and closes a club that has no member left.
        host.Players.Deleting += player => Leave(player, Recall(player));
        host.Boosters.Own(TaskBooster, round => FindTaskFor(round) != null);
        host.Boosters.Own(LevelBooster, round => Recall(round.Player).Status == Status.Confirmed);
        host.RoundPlayed += Follow;
        host.PaymentMade += Remember;
        host.Every(TimeSpan.FromSeconds(2), LetTimePass);
        // Clients look for films below "embed".
        host.Serve("/embed", Path.Combine(AppContext.BaseDirectory, "embed"));
        host.WritingSettings += settings => settings["clubs_help_video_ids"] =
            Json.ToNode(new Dictionary<string, string> { ["en_GB"] = "clubs.html", ["de_DE"] = "clubs-de.html" });

        Answer("user/get", call => Describe(Enter(call.Player)));
        // The id is compared with the known clubs instead of being handed to Find, which would
        // pass an unknown one on to Invent.
        Answer("club/get", call => All.FirstOrDefault(club => club.Id == call.Text("uuid")) is { } club
            ? Describe(club) : throw new Refusal(NothingFound, "There is no such club."));
        Answer("club/options/get", call => new { logos = LogosFor(Enter(call.Player).Club), locales = Locales });
        // A missing query becomes an empty text, which every name contains, so the answer lists
        // whatever the player may join.
        Answer("club/search", call => Search(call.Player, call.Text("query")?.Trim() ?? "").Take(Circles.Length).Select(Describe).ToList());
        Answer("club/join", Join);
        Answer("club/leave", call =>
        {
            // Entered first so that Self is the note after time has passed, and entered again
            // below to describe what leaving made of it, perhaps a ban.
            var visit = Enter(call.Player);
            Leave(call.Player, visit.Self);
            return Describe(Enter(call.Player));
        });
        Answer("club/create", Found);
        Answer("club/update", Edit);
        Answer("club/member/confirm", call =>
        {
            var (club, seat) = Lead(call);
            // Askers take no place, so several may be waiting for the last one and the members
            // have to be counted here. A seat that was admitted before falls through and is merely
            // described.
            if (seat.IsAsking && club.Members.Count() >= club.Places) throw new Refusal(Refusal.NotAllowed, Translate(call.Player, "Your club is full.", "Dein Club ist voll."));
            if (seat.IsAsking) Admit(club, seat);
            Save(club);
            return Describe(seat);
        });
        Answer("club/member/refuse", call =>
        {
            var (club, seat) = Lead(call);
            // A leader goes by club/leave, where Leave picks an heir. Removed here, he would leave
            // the club without a leader.
            if (seat.IsLeader) throw new Refusal(Refusal.NotAllowed, "Nobody removes himself.");
            Remove(club, seat, seat.IsAsking ? Status.Refused : Status.Dismissed);
            Save(club);
            return Describe(seat);
        });
        Answer("club/leader/transfer", call =>
        {
            var (club, seat) = Lead(call);
            if (seat.IsAsking) throw new Refusal(Refusal.NotAllowed, "He is no member yet.");
            Crown(club, seat);
            Save(club);
            return Describe(Enter(call.Player));
        });
        Answer("user/settings/get", call => new { purchaseAnonymize = Recall(call.Player).HidesPurchases });
        Answer("user/settings/set", call =>
        {
            // 1 hides them, every other number shows them.
            Remember(call.Player, Recall(call.Player) with { HidesPurchases = call.Number("purchaseAnonymize") == 1 });
            return null;
        });
        AnswerChat();
        AnswerChallenges();
        AnswerJackpot();
    }

    private void Answer(string path, Func<Call, object?> answer) => _host.Answer("clubs/" + path, call => new { data = answer(call) });

    private static string Translate(Player player, string english, string german) => player.IsGerman ? german : english;

    // ---- who belongs where

    private Membership Recall(Player player) => _host.Players.Recall<Membership>(player, Name) ?? new Membership();

    /// <summary>
    /// Replaces the whole note. Build the new one by "with" from a recent Recall; a copy taken
    /// earlier would undo what was written in between.
    /// </summary>
    private void Remember(Player player, Membership self) => _host.Players.Remember(player, Name, self);

    /// <summary>A player looks into his club, if he has one, as it is at this moment.</summary>
    private Visit Enter(Player player)
    {
        // Time goes first because it may change the note as well, which is why the note is read a
        // second time below.
        if (Recall(player).Club is { } id && Find(id) is { } there) LetTimePass(there);
        var self = Recall(player);
        // A ban that is over is lifted here, as the player looks in. Without a BannedUntil the
        // comparison is false and the ban stays.
        if (self.Status == Status.Banned && self.BannedUntil <= _host.Now) Remember(player, self = self with { Status = Status.Pending, BannedUntil = null });
        var club = self.Club == null ? null : Find(self.Club);
        // Confirmed promises that the club exists, hence the "!". Leave and Remove keep that
        // promise by rewriting the player's note when they take his seat away.
        var seat = self.Status == Status.Confirmed ? club!.Find(player.Id) : null;
        // Changes the shared club object. Enter does not save it, so the time reaches the database
        // with the club's next Save.
        seat?.LastActive = _host.Now;
        return new Visit(player, self, club, seat);
    }

    /// <summary>
    /// A companion's time comes from the company, a connected player counts as seen right now, and
    /// for others the stamp on the seat holds.
    /// </summary>
    private DateTimeOffset LastSeen(Seat seat) =>
        _host.Company.Find(seat.Id) is { } companion ? _host.Company.LastSeen(companion, _host.Now) : _host.Push.Listeners.Contains(seat.Id) ? _host.Now : seat.LastActive;

    /// <summary>
    /// Enter gives a seat to confirmed members alone, so somebody who is still asking is turned
    /// away here too.
    /// </summary>
    private (Club Club, Seat Seat) Member(Call call) =>
        Enter(call.Player) is { Seat: { } seat, Club: { } club } ? (club, seat) : throw new Refusal(Refusal.NotAllowed, "This is for members of a club.");

    /// <summary>The caller's club and whom he means: only its leader decides about others.</summary>
    private (Club Club, Seat Seat) Lead(Call call)
    {
        var (club, own) = Member(call);
        if (!own.IsLeader) throw new Refusal(Refusal.NotAllowed, "Only the leader may do that.");
        // The seat may belong to an asker or to the leader himself; callers have to sort these
        // cases out.
        return (club, club.Find(call.RequiredText("userId")) ?? throw new Refusal(Refusal.BadRequest, "He is gone."));
    }

    // ---- finding clubs

    private Club? Find(string id)
    {
        // Callers share one object per id, so a change is visible to the next call even before
        // Save.
        if (_clubs.TryGetValue(id, out var club)) return club;
        // A stored state wins over an invented one. An invented club goes into the cache but not
        // yet into the database. Null is not cached, so an unknown id is looked up again next
        // time.
        club = _host.Database.One("select state from clubs where id = $1", row => Json.Read<Club>(row.GetString(0)), id) ?? Invent(id);
        if (club != null) _clubs.Add(id, club);
        return club;
    }

    /// <summary>
    /// Has to follow a change to the club, its seats included: what was not saved is lost when the
    /// cache is cleared.
    /// </summary>
    private void Save(Club club) => _host.Database.Run("insert or replace into clubs (id, state) values ($1, $2)", club.Id, Json.Write(club));

    /// <summary>
    /// An invented club that has been saved appears in both lists, and Union drops the second. Its
    /// id is made from Mark and a number from 0 to Circles.Length - 1, so it stays listed even
    /// after its row was deleted.
    /// </summary>
    private IEnumerable<Club> All => _host.Database.All("select id from clubs", row => row.GetString(0))
        .Union(Enumerable.Range(0, Circles.Length).Select(number => Mark + number)).Select(id => Find(id)!);

    /// <summary>Only clubs that this player may join, those of his language first.</summary>
    private IEnumerable<Club> Search(Player player, string query) => All
        .Where(club => club.Members.Count() is var members && members > 0 && members < club.Places && club.LevelMin <= player.Level)
        .Where(club => club.Name.Contains(query, StringComparison.CurrentCultureIgnoreCase))
        .OrderByDescending(club => club.Locale == player.Locale).ThenBy(club => Company.Luck($"{player.Id}/{club.Id}"));

    // ---- coming and going

    private object Join(Call call)
    {
        var visit = Enter(call.Player);
        var wanted = call.Text("clubId");
        // Who asks twice for the same has it already.
        if (visit.Self.Status is Status.Confirmed or Status.Requested && visit.Club!.Id == wanted) return Describe(visit);
        if (visit.Self.Status is Status.Confirmed or Status.Banned) throw new Refusal(Refusal.NotAllowed, "He can't join a club now.");
        // The empty query leaves the other conditions of Search standing: a club that is full or
        // above his level is not found even when asked for by id. With autoJoin the first public
        // one is taken, those of his language coming first.
        var club = Search(call.Player, "").FirstOrDefault(club => call.Flag("autoJoin") ? !club.IsPrivate : club.Id == wanted)
            ?? throw new Refusal(NothingFound, "There is no such club with a free place.");
        // An old request is withdrawn only now that another club is certain. Had the search
        // failed, it would still stand.
        if (visit.Self.Status == Status.Requested) Leave(call.Player, visit.Self);
        Ask(club, call.Player.Id);
        Save(club);
        return Describe(Enter(call.Player));
    }

    /// <summary>Somebody stands at the door. Public clubs let everybody in.</summary>
    private void Ask(Club club, string who)
    {
        var seat = new Seat(who) { IsAsking = club.IsPrivate, Joined = _host.Now };
        club.Seats.Add(seat);
        // The seat has to be in the club already, since Admit tells the members how many they are.
        if (!club.IsPrivate) Admit(club, seat);
        else
        {
            // Who is not found among the players gets no note; the seat alone then says that he is
            // asking.
            if (_host.Players.Find(who) is { } player) Remember(player, Recall(player) with { Status = Status.Requested, Club = club.Id });
            Tell(club, new { @event = "user-join-request", user = Describe(seat) }, except: who);
        }
    }

    private void Admit(Club club, Seat seat)
    {
        // Read before it is cleared. The members know an asker from his request and get an update,
        // while somebody who walked straight in is new to them.
        bool hadAsked = seat.IsAsking;
        (seat.IsAsking, seat.Joined, seat.LastActive) = (false, _host.Now, _host.Now);
        Tell(club, new { @event = hadAsked ? "user-updated" : "user-joined", user = Describe(seat) }, except: seat.Id);
        TellSize(club, except: seat.Id);
        Report(club, "club-member-join", seat.Id);
        if (_host.Players.Find(seat.Id) is not { } player) return;
        // Must come before TellAll, which reads the note anew: otherwise the player would be told
        // that he is still asking.
        Remember(player, Recall(player) with { Status = Status.Confirmed, Club = club.Id, LastRead = LastMessage(club) });
        // Who walked in gets the new state as the answer to his own call. An asker waits for
        // somebody else's decision and has to be told.
        if (hadAsked) TellAll(player, club, "user-request-confirmed");
    }

    /// <summary>How many they are stands on the club itself.</summary>
    private void TellSize(Club club, string? except = null) => Tell(club, new { @event = "club-updated", club = Describe(club) }, except);

    /// <summary>The leader does not want him, or not any more.</summary>
    private void Remove(Club club, Seat seat, Status becomes)
    {
        // Taken out first, so that the news goes to those who stay; the player himself is told at
        // the end. Saving is left to the caller.
        club.Seats.Remove(seat);
        Tell(club, new { @event = "user-left", user = Describe(seat) });
        if (!seat.IsAsking) TellSize(club);
        if (becomes == Status.Dismissed) Report(club, "club-member-leave", seat.Id);
        if (_host.Players.Find(seat.Id) is not { } player) return;
        _host.Presents.Gather(() => PayShare(player, seat));
        // Who was refused still sees by whom.
        Remember(player, Recall(player) with { Status = becomes, Club = becomes == Status.Refused ? club.Id : null });
        // A refused player's note keeps the club's id, so he is shown the club without a seat; a
        // dismissed one is shown no club.
        TellAll(player, club, becomes == Status.Refused ? "user-request-refused" : "user-dismissed");
    }

    /// <summary>A player goes by himself, or takes a request back, or has read that he was refused.</summary>
    private void Leave(Player player, Membership self)
    {
        // Going on would set him to Pending and so lift the ban early.
        if (self.Status == Status.Banned) return;
        var club = self.Club == null ? null : Find(self.Club);
        var after = self with { Status = Status.Pending, Club = null };
        // After a refusal there is no seat any more, and just the note is reset at the end.
        if (club?.Find(player.Id) is { } seat)
        {
            club.Seats.Remove(seat);
            _host.Presents.Gather(() => PayShare(player, seat));
            if (!seat.IsAsking)
            {
                Report(club, "club-member-leave", seat.Id);
                // Farewells older than the window drop out as the new one is added. Leaving at
                // 12:00, 12:04 and 12:09 makes three and a ban until 12:14. Leaving at 12:00,
                // 12:04 and 12:11 makes two, because 12:00 lies outside the ten minutes.
                after = after with { Farewells = [.. self.Farewells.Where(time => time > _host.Now - TimeOfFarewells), _host.Now] };
                // The list is emptied with the ban, so that counting starts afresh afterwards.
                if (after.Farewells.Count >= MostFarewells) after = after with { Status = Status.Banned, BannedUntil = _host.Now + Ban, Farewells = [] };
            }
            Tell(club, new { @event = "user-left", user = Describe(seat) });
            if (!seat.IsAsking) TellSize(club);
            // The member who joined first inherits. The old leader's seat is already out of the
            // club, so Crown finds nobody to depose.
            if (seat.IsLeader && club.Members.OrderBy(member => member.Joined).FirstOrDefault() is { } heir) Crown(club, heir);
            if (club.Members.Any()) Save(club);
            else Close(club);
        }
        // From here on the note that the caller passed in is outdated; whoever goes on has to
        // recall it.
        Remember(player, after);
    }

    /// <summary>The last member has gone. Who still waited at the door is free to ask elsewhere.</summary>
    private void Close(Club club)
    {
        // Walks a copy, because Remove takes seats out of the club's own list.
        foreach (var seat in club.Seats.ToList()) Remove(club, seat, Status.Refused);
        _host.Database.Run("delete from clubs where id = $1", club.Id);
        ForgetMessages(club);
        // As long as the club is cached, Find goes on returning it, deleted row or not.
        _clubs.Remove(club.Id);
    }

    /// <summary>
    /// Clears the old leader before setting the new one, so that the club has a single leader.
    /// There is no old one when he has just left, and OfType then drops the null. Saving is up to
    /// the caller.
    /// </summary>
    private void Crown(Club club, Seat seat)
    {
        var before = club.Seats.Find(member => member.IsLeader);
        before?.IsLeader = false;
        seat.IsLeader = true;
        foreach (var changed in new[] { before, seat }.OfType<Seat>()) Tell(club, new { @event = "user-updated", user = Describe(changed) });
        Report(club, "club-leader-changed", seat.Id);
    }

    // ---- founding and leading

    private object Found(Call call)
    {
        var visit = Enter(call.Player);
        if (visit.Self.Status is Status.Confirmed or Status.Banned) throw new Refusal(Refusal.NotAllowed,
            Translate(call.Player, "You can't found a club now.", "Du kannst jetzt keinen Club gründen."));
        if (call.Player.Level < LevelToFound) throw new Refusal(Refusal.NotAllowed,
            Translate(call.Player, $"You can found a club from level {LevelToFound} on.", $"Ab Level {LevelToFound} kannst du einen Club gründen."));
        if (visit.Self.Status == Status.Requested) Leave(call.Player, visit.Self);
        var club = new Club { Id = Tokens.Random(12), IsFounded = true, Created = _host.Now, At = _host.Now, NextGuest = _host.Now + TimeBetweenGuests / 2 };
        // Runs before the club is entered anywhere: if Change refuses, nothing of the new club
        // remains.
        Change(club, call);
        club.Seats.Add(new Seat(call.Player.Id) { IsLeader = true, Joined = _host.Now, LastActive = _host.Now });
        _clubs.Add(club.Id, club);
        Report(club, "club-create", call.Player.Id);
        Save(club);
        // Recalled afresh, since Leave may have rewritten the note after visit was taken.
        Remember(call.Player, Recall(call.Player) with { Status = Status.Confirmed, Club = club.Id, LastRead = LastMessage(club) });
        return Describe(Enter(call.Player));
    }

    private object Edit(Call call)
    {
        // Lead is no help here, as it requires a userId.
        var (club, own) = Member(call);
        if (!own.IsLeader) throw new Refusal(Refusal.NotAllowed, "Only the leader may do that.");
        Change(club, call);
        Save(club);
        Tell(club, new { @event = "club-updated", club = Describe(club) }, except: call.Player.Id);
        return Describe(Enter(call.Player));
    }

    /// <summary>Takes what the leader wrote, or tells him what is wrong with it.</summary>
    private void Change(Club club, Call call)
    {
        // The checks come before the first assignment, so a refused edit leaves the club as it
        // was.
        var (name, description, logo, locale) = (call.RequiredText("name").Trim(), call.Text("description")?.Trim() ?? "", call.Text("logo") ?? "", call.Text("locale") ?? "");
        // Pressed into the range instead of refused: 0 becomes 1, and a number above Levels.Last
        // becomes Levels.Last.
        var level = (int)Math.Clamp(call.Number("levelMin"), 1, Levels.Last);
        // Measured after trimming: " Ana " has three characters and is refused.
        Check(name.Length is >= ShortestName and <= LongestName, $"A name has {ShortestName} to {LongestName} characters.", $"Ein Name hat {ShortestName} bis {LongestName} Zeichen.");
        Check(!(name + description).Any(letter => char.IsControl(letter) && letter != '\n'), "There are characters in it that nobody can read.", "Darin sind Zeichen, die niemand lesen kann.");
        // The club itself is left out, so that a leader can keep the name while changing something
        // else.
        Check(All.All(other => other == club || !other.Name.Equals(name, StringComparison.OrdinalIgnoreCase)), "Another club already has this name.", "Ein anderer Club heißt schon so.");
        Check(description.Length <= LongestDescription, $"A description has at most {LongestDescription} characters.", $"Eine Beschreibung hat höchstens {LongestDescription} Zeichen.");
        Check(LogosFor(club).Contains(logo) || logo == club.Logo || LogosByWord.Contains(logo), "This sign isn't for your club yet.", "Dieses Zeichen hat dein Club noch nicht.");
        Check(Locales.Contains(locale), "No club speaks this language.", "Diese Sprache spricht kein Club.");
        // An unchanged level passes, so a leader below it can still edit the rest. In a club from
        // level 10 on, a leader of level 7 may leave the 10 or choose 1 to 7, but not 8.
        Check(level <= call.Player.Level || level == club.LevelMin, "You haven't reached this level yourself.", "Dieses Level hast du selbst noch nicht.");
        (club.Name, club.Description, club.Logo, club.Locale, club.LevelMin) = (name, description, logo, locale, level);
        // Other texts, or none, make the club public. Who is asking at that moment goes on asking;
        // nothing here admits him.
        club.IsPrivate = call.Text("accessRule") == "private";

        void Check(bool isFine, string english, string german)
        {
            if (!isFine) throw new Refusal(Refusal.BadRequest, Translate(call.Player, english, german));
        }
    }

    // ---- what clients read

    private void Tell(Club club, object news, string? except = null) => Tell(club, _ => news, except);

    /// <summary>Tells all players among the members.</summary>
    private void Tell(Club club, Func<Seat, object> news, string? except = null)
    {
        // Askers are not among the members and hear nothing of this; a decision about them reaches
        // them through TellAll.
        foreach (var seat in club.Members)
            if (seat.Id != except && _host.Company.Find(seat.Id) == null) Send(seat.Id, news(seat));
    }

    private void Send(string player, object news)
    {
        if (!_isRound)
        {
            _host.Push.Send(player, null, Name, news);
            return;
        }
        // Turned into JSON at once, because by the time the reels stand still the objects behind
        // the news may have changed again.
        var written = Json.ToNode(news)!; // as it is now
        _host.After(FeatureHost.TimeForReels, () => _host.Push.Send(player, null, Name, written));
    }

    /// <summary>A player's place has changed without him: he gets everything anew.</summary>
    private void TellAll(Player player, Club club, string what)
    {
        var self = Recall(player);
        Send(player.Id, new { @event = what, data = Describe(new Visit(player, self, self.Club == null ? null : club,
            self.Status == Status.Confirmed ? club.Find(player.Id) : null)) });
    }

    /// <summary>The whole state.</summary>
    private object Describe(Visit visit)
    {
        // A club without a seat means that he is asking or was refused: he sees the club, but no
        // users, messages, challenge or jackpot.
        var (player, self, club, seat) = visit;
        var messages = seat == null ? [] : Messages(visit, DateTimeOffset.MaxValue, MessagesInAPage);
        return new
        {
            config = new
            {
                userActiveOffset = SecondsOnline,
                messageReadLimit = MessagesInAPage,
                clubCreateLevelMin = LevelToFound,
                clubNameMinCharacters = ShortestName,
                clubNameMaxCharacters = LongestName,
                clubDescriptionMaxCharacters = LongestDescription,
                chatMaxCharacters = LongestMessage,
            },
            user = seat != null ? Describe(seat) : new { userId = player.Id, self.Status, role = 1, bannedUntil = self.BannedUntil?.ToUnixTimeSeconds() },
            club = club == null ? null : Describe(club),
            users = seat == null ? [] : club!.Seats.Select(Describe).ToList(),
            messages,
            challenge = seat == null ? null : Describe(club!, seat),
            rankPath = Ranks.Select(rank => Describe(rank, seat == null ? null : club)).ToList(),
            jackpot = seat == null ? null : DescribeJackpot(club!, seat),
        };
    }

    private object Describe(Seat seat)
    {
        // A companion's bet and game are worked out by BetOf and GameOf. A player's come from his
        // seat, where a MaxBet of 0 is sent as null.
        var companion = _host.Company.Find(seat.Id);
        return new
        {
            userId = seat.Id,
            status = seat.IsAsking ? Status.Requested : Status.Confirmed,
            role = seat.IsLeader ? 0 : 1,
            lastMaxBet = companion != null ? BetOf(companion) : seat.MaxBet > 0 ? seat.MaxBet : (long?)null,
            lastActive = LastSeen(seat).ToUnixTimeSeconds(),
            joined = seat.Joined.ToUnixTimeSeconds(),
            lastGame = companion != null ? GameOf(companion) : seat.Game,
        };
    }

    /// <summary>
    /// userTotal is the number of places, not of members. rankUnlockNext takes the first rank with
    /// a higher number, which is the next one as long as Ranks ascends; at the highest rank it is
    /// null.
    /// </summary>
    private object Describe(Club club) => new
    {
        clubId = club.Id,
        uuid = club.Id,
        club.Name,
        status = 0,
        accessRule = club.IsPrivate ? 1 : 0,
        club.Description,
        club.Logo,
        club.Locale,
        userTotal = club.Places,
        userCurrent = club.Members.Count(),
        club.LevelMin,
        created = club.Created.ToUnixTimeSeconds(),
        rank = club.Rank.Number,
        rankLevel = club.Level,
        rankProgress = club.ProgressOfRank,
        rankLevelProgress = club.ProgressOfLevel,
        rankUnlockNext = Ranks.FirstOrDefault(rank => rank.Number > club.Rank.Number)?.Unlocks,
    };

    /// <summary>
    /// Seat is set for confirmed members, Club also for askers and refused players. Self is a
    /// snapshot and goes stale with the next Remember.
    /// </summary>
    private sealed record Visit(Player Player, Membership Self, Club? Club, Seat? Seat);
}
