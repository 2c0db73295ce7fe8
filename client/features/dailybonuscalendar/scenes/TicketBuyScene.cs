/*
 * Shows price and day of one raffle ticket, and buys it on yes. Initialize needs both the
 * broadcast and the raffle config, and closes the scene if either is missing; OnTapYes relies on
 * the two fields it has kept.
 */
using Source.Events.DailyBonusCalendar.Components.Lottery;
using Source.Events.DailyBonusCalendar.Network;

namespace Source.Events.DailyBonusCalendar.Scenes;

/// <summary>Asks whether the player wants a ticket for a draw.</summary>
public sealed class TicketBuyScene : SceneController
{
    public SkinableText? amountLabel;
    public DaySelect? daySelect;

    /// <summary>Two texts: what it costs, and for which day it is.</summary>
    public SceneObject? desc;

    private DataResponse.RaffleConfig? _raffleConfig;
    private DataResponse.Broadcast? _broadcast;

    public override void Initialize(SceneParameter parameter)
    {
        _broadcast = parameter.GetValueAs<DataResponse.Broadcast>("broadcast");
        _raffleConfig = parameter.GetValueAs<DataResponse.RaffleConfig>("raffleconfig");
        if (_broadcast == null || _raffleConfig == null)
        {
            CloseScene();
            return;
        }
        var price = _raffleConfig.Prize.ToChipString();
        amountLabel!.Value = price;
        // The order of the components on desc counts: the first takes the price, the second the
        // date.
        var texts = desc!.GetComponents<LocalizedText>();
        texts[0].SetReplacements("amount", price, "", "");
        texts[1].Suffix = " " + _broadcast.StartDateTime.DateFormatted();
        daySelect!.Initialize(_broadcast);
        // Here the lantern only tells the time.
        (daySelect.button!.Active, daySelect.button.Interactable) = (true, false);
    }

    public void OnTapYes()
    {
        if (IsClosing) return;
        CloseScene();
        // The config's Prize is what the ticket costs. Holding exactly that much is enough; only
        // less leads to the bailout instead of the request.
        if (Event.Instance.Data!.Collectables.Amount < _raffleConfig!.Prize) Event.Instance.ShowCurrencyBailout();
        else _ = new BuyRaffleTicketRequest(_broadcast!.Slug).SendAsync();
    }

    public void OnTapNo() => CloseScene();
}
