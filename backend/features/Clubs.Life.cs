using Backend.Core;

namespace Backend.Features;

/// <content>What happens in a club while one of its players is there: companions come, decide, play and rise with him.</content>
public sealed partial class Clubs
{
    private const string LevelBooster = "clubs-level-booster";
    private const double PointsForALevel = 100, PointsForARound = 2;

    /// <summary>What companions do for the next level in a minute, all together.</summary>
    private const double PointsAMinute = 1;

    /// <summary>More newcomers than that come only when a player invites them.</summary>
    private const int MostGuests = 9, MostAsking = 3;

    private static readonly TimeSpan TimeBetweenGuests = TimeSpan.FromSeconds(50);

    private void LetTimePass()
    {
        var here = _host.Push.Listeners;
        foreach (var gone in _idleSince.Keys.Except(here).ToList()) _idleSince.Remove(gone);
        foreach (var player in here) _idleSince.TryAdd(player, _host.Now);
        foreach (var id in here.Select(_host.Players.Find).OfType<Player>().Select(player => Recall(player).Club).OfType<string>().Distinct().ToList())
            if (Find(id) is { } club) LetTimePass(club);
    }

    private void LetTimePass(Club club)
    {
        var now = _host.Now;
        if (club.At == default) club.At = now;
        if (club.At > now) MoveBack(club, club.At - now);
        if (now - club.At < TimeSpan.FromSeconds(1) && club.Challenge != null) return;
        // Of the time when nobody was there only so much counts.
        var minutes = Math.Min((now - club.At).TotalMinutes, LengthOfChallenge.TotalMinutes);
        bool isNewMinute = club.At.UtcTicks / TimeSpan.TicksPerMinute != now.UtcTicks / TimeSpan.TicksPerMinute;
        club.At = now;
        Decide(club);
        Invite(club);
        var companions = club.Members.Where(seat => _host.Company.Find(seat.Id) != null).ToList();
        if (isNewMinute) foreach (var seat in club.Members.ToList()) TellIfHere(club, seat);
        Rise(club, minutes * companions.Count * PointsAMinute);
        RunChallenge(club);
        RunJackpot(club, companions, minutes);
        if (companions.Count > 0)
        {
            Work(club, companions[_host.Options.Draw(companions.Count)], minutes * Math.Min(1, companions.Count / 4.0) / MinutesForATask);
            Talk(club, companions);
        }
        Save(club);
    }

    /// <summary>The machine's clock was put back: what the club waits for comes as much earlier.</summary>
    private void MoveBack(Club club, TimeSpan time)
    {
        (club.At, club.NextGuest, club.NextTalk, club.NextGift) = (Earlier(club.At), Earlier(club.NextGuest), Earlier(club.NextTalk), Earlier(club.NextGift));
        club.NextReply -= time;
        club.Challenge?.Over -= time;
        if (club.Pot is { } pot) (pot.FallsAt, pot.BlockedUntil, pot.ToldAt) = (Earlier(pot.FallsAt), Earlier(pot.BlockedUntil), Earlier(pot.ToldAt));
        Save(club);

        DateTimeOffset Earlier(DateTimeOffset moment) => moment == default ? moment : moment - time;
    }

    /// <summary>A leader who is a companion takes a while to decide, and refuses one in four.</summary>
    private void Decide(Club club)
    {
        if (_host.Company.Find(club.Seats.Find(seat => seat.IsLeader)?.Id) == null) return;
        foreach (var seat in club.Seats.Where(seat => seat.IsAsking && _host.Now - seat.Joined >= TimeToDecide).ToList())
            if (club.Members.Count() >= club.Places || _host.Options.Draw(4) == 0) Remove(club, seat, Status.Refused);
            else Admit(club, seat);
    }

    /// <summary>Word of a new club gets round.</summary>
    private void Invite(Club club)
    {
        if (!club.IsFounded || _host.Now < club.NextGuest) return;
        club.NextGuest = _host.Now + TimeBetweenGuests;
        if (club.Members.Count() >= Math.Min(MostGuests, club.Places) || club.Seats.Count(seat => seat.IsAsking) >= MostAsking) return;
        var guests = Everybody.Take(Free).Where(who => who.Level >= club.LevelMin && club.Find(who.Id) == null).ToList();
        if (guests.Count > 0) Ask(club, guests[_host.Options.Draw(guests.Count)].Id);
    }

    private void TellIfHere(Club club, Seat seat)
    {
        if (_host.Now - LastSeen(seat) < TimeSpan.FromSeconds(SecondsOnline)) Tell(club, new { @event = "user-updated", user = Describe(seat) });
    }

    /// <summary>A member has played a round.</summary>
    private void Follow(SlotRound round)
    {
        var self = Recall(round.Player);
        if (self.Status != Status.Confirmed || Find(self.Club!) is not { } club || club.Find(round.Player.Id) is not { } seat) return;
        _isRound = true;
        try
        {
            _idleSince[seat.Id] = seat.LastActive = _host.Now;
            if (seat.Game != round.Game.Slug || seat.MaxBet < round.Bet)
            {
                (seat.MaxBet, seat.Game) = (seat.Game == round.Game.Slug ? round.Bet : Math.Max(round.Bet, seat.MaxBet), round.Game.Slug);
                Tell(club, new { @event = "user-updated", user = Describe(seat) });
            }
            Rise(club, PointsForARound * round.Boost(LevelBooster));
            if (FindTaskFor(round) is { } task) Work(club, seat, task.CountOf(round) * round.Boost(TaskBooster) * (1 + club.Challenge!.Bonus) / task.Goal);
            PlayForJackpot(club, seat, round);
            if (round.Win >= round.Bet * HugeWin) Report(club, "game-win-special", seat.Id, new { game = round.Game.Slug, type = "huge" });
            Save(club);
        }
        finally
        {
            _isRound = false;
        }
    }

    private void Rise(Club club, double points)
    {
        var (before, level, rank) = ((club.ProgressOfRank, club.ProgressOfLevel), club.Level, club.Rank);
        for (club.Points += points; club.Points >= PointsForALevel; club.Points -= PointsForALevel) club.Level++;
        if (club.Level == level)
        {
            if (before != (club.ProgressOfRank, club.ProgressOfLevel))
                Tell(club, new { @event = "club-level-progress", club = new { rankProgress = club.ProgressOfRank, rankLevelProgress = club.ProgressOfLevel } });
            return;
        }
        Report(club, "club-rank-level-up", null, new { levelOld = level, levelNew = club.Level });
        if (club.Rank == rank)
        {
            Tell(club, new { @event = "club-level-achieved", club = Describe(club) });
            return;
        }
        foreach (var reached in Ranks.Where(other => other.Number > rank.Number && other.Number <= club.Rank.Number)) club.Achieved[reached.Number] = _host.Now;
        Report(club, "club-rank-achieved", null, new { rank = club.Rank.Number });
        Tell(club, new { @event = "club-rank-achieved", club = Describe(club), rankPath = Ranks.Select(path => Describe(path, club)).ToList() });
    }
}
