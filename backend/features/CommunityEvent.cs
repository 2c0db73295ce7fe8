/*
 * Runs a timed event in which players pay a currency into five milestones and collect chips for
 * it. The clock alone fills the milestones: Finished follows from the time since the start, and
 * payments merely raise the progress shown. What a player gave is kept as a Share in his note;
 * StageIn turns it into a stage, and Pay books the chips once for each milestone. The arrays of a
 * Share are changed in place, so a handler has to remember it afterwards. When the event ends,
 * uncollected rewards are paid and the notes forgotten.
 */
using Backend.Core;

namespace Backend.Features;

/// <summary>All players fill five milestones, one after the other. Each pays those who helped, by what they gave.</summary>
public sealed class CommunityEvent : IFeature
{
    private const string Name = "community-event";

    private const int Milestones = 5, PayStep = 2, MostAtOnce = 1000;

    /// <summary>
    /// The time for one milestone; all five take 25 minutes.
    /// </summary>
    private static readonly TimeSpan Length = TimeSpan.FromMinutes(5);

    /// <summary>Bronze, silver and gold in the first milestone; later ones pay more.</summary>
    private static readonly (int Price, long Chips)[] Stages = [(2, 500), (6, 1500), (12, 3000)];

    private FeatureHost _host = null!;
    private TimedEvent _event = null!;
    /// <summary>
    /// What was broadcast last. The start belongs to it, so that a new event is not measured
    /// against the figures of the one before.
    /// </summary>
    private (DateTimeOffset Start, int Finished, int Progress) _told;

    public void Register(FeatureHost host)
    {
        _host = host;
        _event = host.TakeTurns(Name, _ => new { });
        host.Every(TimeSpan.FromSeconds(5), TellProgress);
        host.Answer("community-event/event/get", call =>
        {
            _event.Require();
            return new { data = Describe(call) };
        });
        host.Answer("community-event/event/participate", call =>
        {
            _event.Require();
            var amount = call.Number("payIn");
            // Limits a single call, not the total: 2, 4 and so on up to 1000 pass, 0 and 3 do not.
            if (amount is <= 0 or > MostAtOnce || amount % PayStep != 0) throw new Refusal(Refusal.BadRequest, "Nobody can pay in this amount.");
            // Also keeps Finished usable as an index below, since Paid has the places 0 to 4.
            if (Finished == Milestones) throw new Refusal(Refusal.NotAllowed, "All milestones are filled.");
            // Comes before the share is touched: if paying throws, nothing is credited.
            host.Goods.Pay(call.Player, DailyBonusCalendar.Currency, amount);
            var share = ShareOf(call.Player);
            // What he was promised stays, however he plays meanwhile.
            share = share with { Size = SizeFor(call.Player, share) };
            // Counts for the milestone that is open now and is not carried over: 10 given in the
            // first reach silver there, and the second starts from 0.
            share.Paid[Finished] += amount;
            host.Players.Remember(call.Player, Name, share);
            return new { data = Describe(call) };
        });
        host.Answer("community-event/event/reward/collect", call =>
        {
            _event.Require();
            var (share, place) = (ShareOf(call.Player), call.Number("milestone") - 1);
            // Tested as a long, before the casts to int. A reward that was collected already
            // passes, but Pay then books nothing and the list is returned unchanged.
            if (place < 0 || place >= Finished || share.StageIn((int)place) == 0) throw new Refusal(Refusal.NotAllowed, "There is nothing to collect.");
            Pay(call.Player, share, (int)place);
            host.Players.Remember(call.Player, Name, share);
            return new { data = new { userRewards = Rewards(share) } };
        });
        _event.Ended += () =>
        {
            // Tries all five places; Pay skips what was collected or never earned. The shares are
            // not written back, since Forget drops them right after and the next event starts with
            // empty ones.
            foreach (var (player, share) in host.Players.RecallAll<Share>(Name))
                for (int i = 0; i < Milestones; i++) Pay(player, share, i);
            host.Players.Forget(Name);
        };
    }

    /// <summary>So many milestones are filled.</summary>
    private int Finished => Math.Clamp((int)((_host.Now - _event.Start) / Length), 0, Milestones);

    /// <summary>
    /// Who has no note gets an empty share, which is stored when he first pays in.
    /// </summary>
    private Share ShareOf(Player player) => _host.Players.Recall<Share>(player, Name) ?? new Share();

    /// <summary>The company fills it in its time; what players give is seen at once.</summary>
    private int Progress()
    {
        var finished = Finished;
        if (finished == Milestones) return 100;
        var paid = _host.Players.RecallAll<Share>(Name).Sum(entry => entry.Note.Paid[finished]);
        // Each unit paid adds one point to the share of time gone by. Seven minutes after the
        // start one milestone is finished and the second stands at 2 / 5 * 100 = 40; with 30 paid
        // it shows 70, with 80 paid 99. The cap leaves 100 to the clock.
        return (int)Math.Min(99, (_host.Now - _event.Start - finished * Length) / Length * 100 + paid);
    }

    private void TellProgress()
    {
        if (!_event.IsRunning) return;
        var now = (_event.Start, Finished, Progress());
        if (now == _told) return;
        // Told for a step within the same event. Just after a new start there is nothing to
        // compare with, and the progress alone goes out.
        if (_told.Start == _event.Start && _told.Finished < now.Finished) _host.Push.Broadcast(null, Name, new { @event = "milestone-finished" });
        _host.Push.Broadcast(null, Name, new { @event = "progress-update", progress = now.Item3 });
        _told = now;
    }

    private void Pay(Player player, Share share, int place)
    {
        // Stage 0 means that he gave less than the bronze price. The mark set below lives in the
        // share passed in, which the caller has to store.
        if (share.Collected[place] || share.StageIn(place) is not (> 0 and var stage)) return;
        share.Collected[place] = true;
        _host.Goods.Book(player, Reward.Chips(ChipsFor(player, share, place, stage)));
    }

    /// <summary>
    /// Size 4, silver and the third milestone make 4 * 1500 * 3 = 18000 chips.
    /// </summary>
    private long ChipsFor(Player player, Share share, int place, int stage) => SizeFor(player, share) * Stages[stage - 1].Chips * (place + 1);

    /// <summary>
    /// Before his first payment the size is worked out anew at each call and may still move;
    /// afterwards the stored one holds.
    /// </summary>
    private long SizeFor(Player player, Share share) => share.Size > 0 ? share.Size : _host.Goods.Fit(player, 1);

    private object Describe(Call call)
    {
        // With all five filled, Finished is one past the last place, so the last milestone stays
        // the active one.
        var (share, active) = (ShareOf(call.Player), Math.Min(Finished, Milestones - 1));
        return new
        {
            eventData = new
            {
                milestones = Enumerable.Range(0, Milestones).Select(place => new
                {
                    milestone = place + 1,
                    rewardStages = Stages.Select((stage, i) => new
                    {
                        stage = i + 1, paidInAmount = stage.Price, reward = Reward.Chips(ChipsFor(call.Player, share, place, i + 1)),
                    }),
                }),
                userRewardStage = share.StageIn(active),
                activeMilestone = active + 1,
                currency = new { type = DailyBonusCalendar.Currency, theme = "-" + _host.Feature<DailyBonusCalendar>().LookFor(call.Player) },
                paySteps = PayStep,
                end = (_event.Start + Milestones * Length).ToUnixTimeSeconds(),
                amountParticipants = _host.Company.All.Count(who => _host.Company.Score(who, _event.Start, _host.Now, pace: 1) > 0)
                    + _host.Players.RecallAll<Share>(Name).Count,
                milestoneProgress = Progress(),
                statistics = new
                {
                    users = new
                    {
                        diligentYesterday = new { avatarData = MostDiligent(call, _host.Today - _host.Day, _host.Today) },
                        diligentLastHour = new { avatarData = MostDiligent(call, _host.StartOf(TimeSpan.FromHours(1)) - TimeSpan.FromHours(1),
                            _host.StartOf(TimeSpan.FromHours(1))) },
                    },
                },
            },
            user = new { milestone = active + 1, paidIn = share.Paid[active] },
            userRewards = Rewards(share),
        };
    }

    /// <summary>
    /// Needs at least one companion, as MaxBy finds nobody in an empty company.
    /// </summary>
    private object? MostDiligent(Call call, DateTimeOffset from, DateTimeOffset to) =>
        _host.Feature<Account>().Portray(call, _host.Company.All.MaxBy(who => _host.Company.Score(who, from, to, pace: 10))!.Id);

    private IEnumerable<object> Rewards(Share share) => Enumerable.Range(0, Finished).Where(place => share.StageIn(place) > 0).Select(place => new
    {
        milestone = place + 1,
        rewardStage = share.StageIn(place),
        rewardStatus = share.Collected[place] ? "collected" : "collectable",
    });

    /// <summary>What one player gave for each milestone, and whose reward he has.</summary>
    private sealed record Share
    {
        public long[] Paid { get; init; } = new long[Milestones];
        public bool[] Collected { get; init; } = new bool[Milestones];

        /// <summary>By how much his rewards are larger than a newcomer's; none before he has joined in.</summary>
        public long Size { get; init; }

        /// <summary>
        /// Prices ascend, so the number of prices reached is the stage: 7 reaches 2 and 6 but not
        /// 12, which makes stage 2, found at Stages[1].
        /// </summary>
        public int StageIn(int place) => Stages.Count(stage => Paid[place] >= stage.Price);
    }
}
