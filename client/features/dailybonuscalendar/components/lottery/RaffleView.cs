using System.Numerics;
using Source.Components.SwitchView;
using Source.Events.DailyBonusCalendar.Network;

namespace Source.Events.DailyBonusCalendar.Components.Lottery;

/// <summary>The raffle: a draw that is still to come, or one that has taken place.</summary>
public sealed class RaffleView : SwitchViewController
{
    private const string Timer = "watch";
    private const double Pause = 2;

    public RaffleDetailsView? previousRaffleView, upcomingRaffleView;

    private string? _lastSelectedBroadcastSlug;

    private DataResponse.Broadcast? Selected => Event.Instance.Data?.Broadcasts.Find(draw => draw.Slug == _lastSelectedBroadcastSlug);

    public override void Activate(bool instant)
    {
        base.Activate(instant);
        Event.Instance.Updated -= OnDataUpdated;
        Event.Instance.Updated += OnDataUpdated;
        this.DelayActionWithId(Timer, Watch, Pause, loops: -1);
        // Who was elsewhere meanwhile has missed nothing.
        OnDataUpdated(Event.Instance);
    }

    public override void Deactivate(bool instant)
    {
        base.Deactivate(instant);
        Event.Instance.Updated -= OnDataUpdated;
    }

    protected override void OnDestroy() => Event.Instance?.Updated -= OnDataUpdated;

    /// <summary>Who waits for a draw sees it without doing anything.</summary>
    private void Watch()
    {
        if (Selected is { IsDrawn: false } draw && draw.StartDateTime < App.Instance.Data.ServerTime) _ = Event.Instance.RequestInitData();
    }

    private void OnDataUpdated(Event calendar)
    {
        if (Selected is not { } draw) return;
        var previous = previousRaffleView as PreviousRaffleDetailsView;
        // Whatever else is new, the draw that he watches goes on.
        if (previous?.Drawing == draw.Slug) return;
        if (previous == null || !upcomingRaffleView!.IsActive) OnDaySelected(draw);
        // He has waited for it; its symbols may come a little after its time.
        else if (draw.IsDrawn) previous.Draw(draw);
        else upcomingRaffleView.Activate(draw, false);
    }

    public void OnDaySelected(DataResponse.Broadcast broadcast)
    {
        _lastSelectedBroadcastSlug = broadcast.Slug;
        // A day's button still has the draw as it was when the screen opened.
        broadcast = Selected ?? broadcast;
        (broadcast.StartDateTime >= App.Instance.Data.ServerTime ? upcomingRaffleView : previousRaffleView)!.Activate(broadcast, false);
    }
}

public class RaffleDetailsView : SwitchViewController
{
    protected const int Slots = 10;

    public virtual void Activate(DataResponse.Broadcast broadcast, bool instant) => Activate(instant);

    protected static List<DataResponse.RaffleTicket> TicketsFor(DataResponse.Broadcast broadcast) =>
        Event.Instance.Data!.Raffles.FindAll(ticket => ticket.BroadcastSlug == broadcast.Slug);

    protected static void Clear(SceneObject content)
    {
        content.DestroyChildren();
    }

    /// <param name="emptySlots">Places that wait for a ticket.</param>
    protected static void ShowTickets(SceneObject content, TicketSlot template, DataResponse.Broadcast broadcast, List<DataResponse.RaffleTicket> tickets, int emptySlots)
    {
        Clear(content);
        foreach (var ticket in tickets) template.Copy(content).Initialize(ticket, broadcast);
        for (int i = 0; i < emptySlots; i++) template.Copy(content);
    }

    protected static void ShowPrize(DataResponse.RaffleConfigPrize? prize, SkinableImage? picture, SkinableText? label)
    {
        picture?.SceneObject.SetActive(prize != null);
        label?.SceneObject.SetActive(prize != null);
        if (prize == null) return;
        picture?.Address = Event.Instance.GetAssetAddressVariant("images/lotterie/prizes_small/" + prize.Slug);
        label?.Value = prize.Title ?? "";
    }
}

/// <summary>A draw that is still to come: what there is to win, and the player's tickets.</summary>
public sealed class UpcomingRaffleDetailsView : RaffleDetailsView
{
    public SkinableText? buyAmountLabel;
    public SceneObject? content;
    public TicketSlot? ticketSlot;
    public SkinableImage? prizeImage;
    public SkinableText? prizeLabel, prizeAmount;
    public LocalizedText? startAtLabel;

    /// <summary>There are no tickets for a draw without a price, and none for who has as many as he may.</summary>
    public SceneObject? buyButton;

    private DataResponse.RaffleConfig? _raffleConfig;
    private DataResponse.Broadcast? _broadcast;

    public override void Activate(DataResponse.Broadcast broadcast, bool instant)
    {
        base.Activate(broadcast, instant);
        var data = Event.Instance.Data!;
        (_broadcast, _raffleConfig) = (broadcast, data.RaffleConfigs.GetValueOrDefault(broadcast.Slug));
        startAtLabel!.SetReplacements("time", broadcast.StartDateTime.TimeFormatted(), "", "");
        buyAmountLabel!.Value = (_raffleConfig?.Prize ?? 0).ToChipString();
        var prize = _raffleConfig?.Prizes.FirstOrDefault();
        ShowPrize(prize, prizeImage, prizeLabel);
        prizeAmount!.SceneObject.SetActive(prize != null);
        prizeAmount.Value = (prize?.AltChips ?? 0).ToChipString();
        var tickets = TicketsFor(broadcast);
        var free = Math.Max(0, (_raffleConfig?.MostTickets ?? Slots) - tickets.Count);
        buyButton?.SetActive(_raffleConfig != null && (free > 0 || _raffleConfig.MostTickets == null));
        ShowTickets(content!, ticketSlot!, broadcast, tickets, free);
        content!.GetComponentInParent<ScrollView>(includeInactive: true)?.ScrollToTop(0);
    }

    public void OnTapBuyTicket()
    {
        if (_raffleConfig != null) Event.Instance.ShowBuyTicketConfirm(_raffleConfig, _broadcast!);
    }
}

/// <summary>A draw that has taken place: its symbols, what they meant for the player, and who has won.</summary>
public sealed class PreviousRaffleDetailsView : RaffleDetailsView
{
    private const int FewTickets = 5;
    private const string DrawTimer = "draw";
    private const double SymbolTime = 1, FallTime = 0.5;

    public SkinableImage? rewardIcon;
    public SkinableText? rewardLabel;
    public Symbols? winningSymbols;
    public SceneObject? winnerListContent, ticketsContent;
    public WinnerEntry? winnerEntry;
    public TicketSlot? ticketSlot;

    /// <summary>What the player's tickets have won.</summary>
    public LocalizedText? prize;
    public ChipsStream? chips;

    /// <summary>It turns until the last symbol has fallen.</summary>
    public Figure? drum;

    /// <summary>The chips that fly when the draw is over.</summary>
    private long _won;

    /// <summary>The draw that takes place now.</summary>
    public string? Drawing { get; private set; }

    /// <summary>Who turned to another view meanwhile has ended its timer; he finds it over when he comes back.</summary>
    protected override void OnEnable()
    {
        if (Drawing != null) EndDraw();
    }

    public override void Activate(DataResponse.Broadcast broadcast, bool instant)
    {
        base.Activate(broadcast, instant);
        EndDraw();
        var data = Event.Instance.Data!;
        ShowPrize(data.RaffleConfigs.GetValueOrDefault(broadcast.Slug)?.Prizes.FirstOrDefault(), rewardIcon, rewardLabel);
        winningSymbols!.Initialize(broadcast.Drawn, broadcast.Drawn.Count);
        ShowTickets(broadcast);
        Clear(winnerListContent!);
        foreach (var winner in data.Winners.GetValueOrDefault(broadcast.Slug) ?? [])
            if (winner?.AvatarData != null) winnerEntry!.Copy(winnerListContent!).Initialize(winner);
    }

    private static long WonIn(DataResponse.Broadcast broadcast) => broadcast.IsDrawn ? TicketsFor(broadcast).Sum(ticket => ticket.Prize) : 0;

    private void ShowTickets(DataResponse.Broadcast broadcast)
    {
        var tickets = TicketsFor(broadcast);
        ShowTickets(ticketsContent!, ticketSlot!, broadcast, tickets, tickets.Count <= FewTickets ? Slots - tickets.Count : 0);
        long won = WonIn(broadcast);
        prize?.SceneObject.SetActive(won > 0);
        prize?.SetReplacements("amount", won.ToChipString(), "", "");
    }

    /// <summary>The draw takes place before the player's eyes: one symbol after the other, and then what they mean for him.</summary>
    public void Draw(DataResponse.Broadcast broadcast)
    {
        Activate(broadcast, false);
        Drawing = broadcast.Slug;
        ShowTickets(new DataResponse.Broadcast { Slug = broadcast.Slug });
        var symbols = winningSymbols!.images;
        foreach (var symbol in symbols) symbol.Transform.LocalScale = Vector3.Zero;
        winnerListContent!.SetActive(false);
        _won = WonIn(broadcast);
        // They are booked, but only heartbeats tell of them. The purse shows them when they land.
        if (_won > 0) App.Instance.Session.Reload(true);
        drum?.Play("turn");
        int fallen = 0;
        this.DelayActionWithId(DrawTimer, () =>
        {
            if (fallen < symbols.Count)
            {
                Drop(symbols[fallen].Transform);
                foreach (var ticket in ticketsContent!.GetComponentsInChildren<TicketSlot>()) ticket.LightUp(broadcast.Drawn[fallen]);
                fallen++;
                SoundController.PlayDayClick();
                return;
            }
            EndDraw();
            ShowTickets(broadcast);
            if (prize is not { SceneObject.ActiveSelf: true }) return;
            prize.Transform.ScaleTo(Vector3.One, 0.35).From(Vector3.Zero).SetEase(Ease.OutBack);
            SoundController.Play(SoundController.DefaultSounds.ShowDayReward, false);
        }, SymbolTime, loops: symbols.Count + 1);
    }

    /// <summary>Out of the drum, down into its place in the row.</summary>
    private static void Drop(Transform symbol)
    {
        const float height = 90;
        var place = symbol.LocalPosition;
        symbol.LocalScale = Vector3.One;
        symbol.MoveLocalTo(place, FallTime).From(place + new Vector3(0, height, 0)).SetEase(Ease.OutBounce);
    }

    /// <summary>Also before its time, when the player looks at something else: all symbols lie there, and what he has won flies into his purse.</summary>
    private void EndDraw()
    {
        this.ClearDelayedActionWithId(DrawTimer);
        Drawing = null;
        if (drum is not { IsPlaying: true }) return;
        drum.Rest();
        winnerListContent!.SetActive(true);
        foreach (var symbol in winningSymbols!.images) symbol.Transform.LocalScale = Vector3.One;
        if (_won == 0) return;
        chips?.MakeItRain();
        Features.BookedRewards.Feature.Instance?.NoteSeen([new SerializedReward { Type = "chips", Amount = $"{_won}" }.ToReward()]);
        _won = 0;
    }
}

/// <summary>A ticket, or a place for one.</summary>
public sealed class TicketSlot : Component
{
    public SceneObject? ticketContent, activeTicketBg, oldTicketBg, checkmark, cross;
    public Symbols? symbols;

    /// <summary>What the look pays with, stamped on its tickets.</summary>
    public SkinableImage? sign;

    private bool _isTaken;

    protected override void OnCreate() => ticketContent!.SetActive(_isTaken);

    public void Initialize(DataResponse.RaffleTicket ticket, DataResponse.Broadcast broadcast)
    {
        _isTaken = true;
        ticketContent!.SetActive(true);
        bool isDrawn = broadcast.IsDrawn, isHit = ticket.Matches.Count > 1;
        activeTicketBg!.SetActive(!isDrawn || isHit);
        oldTicketBg!.SetActive(isDrawn && !isHit);
        checkmark!.SetActive(isDrawn && isHit);
        cross!.SetActive(isDrawn && !isHit);
        sign?.SceneObject.SetActive(!isDrawn);
        sign?.Address = Event.Instance.GetAssetAddressVariant("images/currency/currency_icon");
        symbols!.Initialize(ticket.Config, isDrawn ? ticket.Matches.Count : 0);
    }

    /// <summary>A symbol was drawn that may be on it.</summary>
    public void LightUp(int symbol) => symbols!.LightUp(symbol);
}

/// <summary>The symbols of a ticket or a draw, those that are right first.</summary>
public sealed class Symbols : Component
{
    public List<SkinableImage> images = [];

    private IReadOnlyList<int> _ids = [];

    public void Initialize(IReadOnlyList<int> ids, int matches)
    {
        _ids = ids;
        for (int i = 0; i < images.Count; i++)
        {
            images[i].SceneObject.SetActive(i < ids.Count);
            if (i < ids.Count) Show(i, i < matches);
        }
    }

    private void Show(int i, bool isRight) =>
        images[i].Address = Event.Instance.GetAssetAddressVariant($"images/lotterie/raffle_ticket_symbols/symbol_{_ids[i]}{(isRight ? "_active" : "")}");

    public void LightUp(int id)
    {
        for (int i = 0; i < images.Count && i < _ids.Count; i++)
        {
            if (_ids[i] != id) continue;
            Show(i, true);
            images[i].Transform.PunchScale(new Vector3(0.4f), 0.4, 4, 1);
        }
    }
}

public sealed class WinnerEntry : Component
{
    public Avatar? avatar;
    public SkinableText? nameLabel;

    public void Initialize(DataResponse.Winner winnerEntry)
    {
        avatar!.SetFromAvatarData(winnerEntry.AvatarData!);
        nameLabel!.Value = (winnerEntry.AvatarData!.Name ?? "").AsTyped();
    }
}
