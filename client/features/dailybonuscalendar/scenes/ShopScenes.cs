using Source.Components.Touch;
using Source.Events.DailyBonusCalendar.Components.Plus;
using Source.Events.DailyBonusCalendar.Components.Shop;

namespace Source.Events.DailyBonusCalendar.Scenes;

/// <summary>Sells the calendar's pass: one, or a larger one beside it.</summary>
public sealed class PlusScene : SceneController
{
    public SwapButton? showDetailsButton;
    public PurchaseBox? box1, box2;

    private SceneParameter _sceneParameter = [];
    private bool _wasBought;

    private static Event Calendar => Event.Instance;

    public override void Initialize(SceneParameter parameter)
    {
        _sceneParameter = parameter;
        if (Calendar.Data is not { Plus: { ShopItems: { Count: > 0 } items } plus })
        {
            CloseScene(); // there is nothing to sell
            return;
        }
        _wasBought = plus.Bought;
        Calendar.Updated += Reload;
        showDetailsButton!.Activated += ShowDetails;
        showDetailsButton.Deactivated += HideDetails;
        bool Has(string variant) => plus.Bought && plus.BoughtVariant == variant;
        if (items.Count == 1 || box2 == null) box1!.Initialize(1, items[0], Has("first"), Has("first"));
        else
        {
            bool hasFirst = Has("single") || Has("first"), hasSecond = Has("double");
            box1!.Initialize(1, items[0], hasFirst, hasSecond);
            box2.Initialize(2, items[1], hasSecond, hasFirst);
        }
    }

    private void Reload(Event calendar)
    {
        Leave();
        bool wasBought = _wasBought;
        Initialize(_sceneParameter);
        Log.Print($"was: {wasBought} is now: {_wasBought}", Event.LogTag);
    }

    private void Leave()
    {
        Calendar?.Updated -= Reload;
        showDetailsButton!.Activated -= ShowDetails;
        showDetailsButton.Deactivated -= HideDetails;
    }

    protected override void OnRequestCloseScene()
    {
        base.OnRequestCloseScene();
        Leave();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Leave();
    }

    private void ShowDetails()
    {
        box1!.ShowDetails();
        box2?.ShowDetails();
    }

    private void HideDetails()
    {
        box1!.HideDetails();
        box2?.HideDetails();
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
