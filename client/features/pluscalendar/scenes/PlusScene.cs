using Source.Components.Touch;
using Source.Events.PlusCalendar.Components.Plus;

namespace Source.Events.PlusCalendar.Scenes;

/// <summary>Sells the season's pass: one, or a larger one beside it.</summary>
public sealed class PlusScene : SceneController
{
    public SwapButton? showDetailsButton;
    public PurchaseBox? box1, box2;

    private SceneParameter _sceneParameter = [];

    private static Event Calendar => Event.Instance;

    public override void Initialize(SceneParameter parameter)
    {
        _sceneParameter = parameter;
        if (Calendar.Data is not { PlusShopItems: { Count: > 0 } items } data)
        {
            CloseScene(); // there is nothing to sell
            return;
        }
        showDetailsButton!.Activated += OnShowDetailsButtonOnActivated;
        showDetailsButton.Deactivated += OnShowDetailsButtonOnDeactivated;
        Calendar.Updated += Reload;
        bool hasFirst = data is { PlusEnabled: true, PlusChipsMultiplier: false }, hasSecond = data is { PlusEnabled: true, PlusChipsMultiplier: true };
        if (items.Count == 1 || box2 == null) box1!.Initialize(1, items[0], hasFirst, hasFirst);
        else
        {
            box1!.Initialize(1, items[0], hasFirst, hasSecond);
            box2.Initialize(2, items[1], hasSecond, hasFirst);
        }
    }

    public void Reload(Event calendar)
    {
        // Rounds that are played meanwhile change no offer.
        if (!calendar.HasNews) return;
        Leave();
        Initialize(_sceneParameter);
    }

    private void Leave()
    {
        Calendar?.Updated -= Reload;
        showDetailsButton!.Activated -= OnShowDetailsButtonOnActivated;
        showDetailsButton.Deactivated -= OnShowDetailsButtonOnDeactivated;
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

    public void OnShowDetailsButtonOnActivated()
    {
        box1!.ShowDetails();
        box2?.ShowDetails();
    }

    public void OnShowDetailsButtonOnDeactivated()
    {
        box1!.HideDetails();
        box2?.HideDetails();
    }
}
