/*
 * Offers the pass in one or two purchase boxes and closes when the season has no shop items.
 * Initialize registers Reload with the Event and draws once through Show; later updates draw again
 * only when the Event has news.
 */
using Source.Events.PlusCalendar.Components.Plus;

namespace Source.Events.PlusCalendar.Scenes;

/// <summary>Sells the season's pass.</summary>
public sealed class PlusScene : PassScene<PurchaseBox>
{
    public override void Initialize(SceneParameter parameter)
    {
        base.Initialize(parameter);
        Event.Instance.KeepInformed(this, Reload);
        Show();
    }

    public void Reload(Event calendar)
    {
        // Rounds that are played meanwhile change no offer.
        if (calendar.HasNews) Show();
    }

    private void Show()
    {
        if (Event.Instance.Data is not { PlusShopItems: { Count: > 0 } items } data)
        {
            CloseScene(); // there is nothing to sell
            return;
        }
        // At most one of these is true: with the pass, PlusChipsMultiplier decides which; without
        // it both are false.
        bool hasFirst = data is { PlusEnabled: true, PlusChipsMultiplier: false }, hasSecond = data is { PlusEnabled: true, PlusChipsMultiplier: true };
        if (items.Count == 1 || box2 == null) box1!.Initialize(1, items[0], hasFirst, hasFirst);
        else
        {
            // Each box gets its own state first and the other's second.
            box1!.Initialize(1, items[0], hasFirst, hasSecond);
            box2.Initialize(2, items[1], hasSecond, hasFirst);
        }
    }
}
