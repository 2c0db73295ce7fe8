/*
 * Fills two shop scenes from the event's current data, and closes a scene whose data is missing.
 * The pass scene hands its redraw to KeepInformed, so later changes to the event reach its boxes
 * while it is open. The currency scene reads the data once, in Initialize, and shares it out among
 * its rows.
 */
using Source.Events.DailyBonusCalendar.Components.Plus;
using Source.Events.DailyBonusCalendar.Components.Shop;

namespace Source.Events.DailyBonusCalendar.Scenes;

/// <summary>Sells the calendar's pass.</summary>
public sealed class PlusScene : PassScene<PurchaseBox>
{
    private bool _wasBought;

    public override void Initialize(SceneParameter parameter)
    {
        base.Initialize(parameter);
        Event.Instance.KeepInformed(this, Reload);
        Show();
    }

    private void Reload(Event calendar)
    {
        // Kept for the log line, because Show overwrites the field.
        bool wasBought = _wasBought;
        Show();
        Log.Print($"was: {wasBought} is now: {_wasBought}", Event.LogTag);
    }

    private void Show()
    {
        if (Event.Instance.Data is not { Plus: { ShopItems: { Count: > 0 } items } plus })
        {
            CloseScene(); // there is nothing to sell
            return;
        }
        _wasBought = plus.Bought;
        bool Has(string variant) => plus.Bought && plus.BoughtVariant == variant;
        if (items.Count == 1 || box2 == null) box1!.Initialize(1, items[0], Has("first"), Has("first"));
        else
        {
            // "single" and "first" both count for box one. Each box gets its own state first, then
            // the other's: with "double" bought, box one gets false, true and box two true, false.
            bool hasFirst = Has("single") || Has("first"), hasSecond = Has("double");
            box1!.Initialize(1, items[0], hasFirst, hasSecond);
            box2.Initialize(2, items[1], hasSecond, hasFirst);
        }
    }
}

/// <summary>Sells what doors cost, and a booster that lets rounds bring more of it, for jokers.</summary>
public sealed class CurrencyShopScene : SceneController
{
    /// <summary>The last one is the booster's.</summary>
    public List<PurchaseItem> items = [];

    public override void Initialize(SceneParameter parameter)
    {
        if (Event.Instance.Data is not { } data)
        {
            CloseScene();
            return;
        }
        // With five rows, places is 4: rows 0 to 3 take exchange offers, row 4 the booster. Offers
        // beyond the fourth are not shown.
        int places = items.Count - 1;
        for (int i = 0; i < places; i++)
        {
            // Rows without an offer leave their place to the others.
            items[i].SceneObject.SetActive(i < data.JokerExchange.Count);
            if (i < data.JokerExchange.Count) items[i].Initialize(data.JokerExchange[i]);
        }
        items[places].SceneObject.SetActive(data.Boosters.Count > 0);
        if (data.Boosters.Count > 0) items[places].Initialize(data.Boosters[0]);
    }
}
