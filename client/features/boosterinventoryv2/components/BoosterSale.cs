/*
 * Counts down to the end of a sale by the server's time, once a second, and hides itself when
 * nothing is left.
 */
using Source.Features.BoosterInventoryV2.Network;

namespace Source.Features.BoosterInventoryV2.Components;

/// <summary>How long purchases still bring more spins.</summary>
public sealed class BoosterSale : Component
{
    private const string Timer = "sale";

    public SkinableText? timeLeft;

    private DateTime _expireDate;
    private TimeSpan _remaining;

    public bool SetVisibility
    {
        set
        {
            // Cleared when showing, too: only OnEnable starts the countdown.
            this.ClearDelayedActionWithId(Timer);
            SceneObject.SetActive(value);
        }
    }

    public void Initialize(SaleData? sale)
    {
        _expireDate = UnixTime.ToDateTime(sale?.Expire ?? 0);
        SetVisibility = sale != null;
        // An object that was active already gets no OnEnable from being shown, so it is called
        // here; without a sale the object is inactive and no timer starts.
        OnEnable();
    }

    // Timers end while a screen is hidden.
    protected override void OnEnable()
    {
        if (_expireDate != default && IsActiveAndEnabled) this.DelayActionWithId(Timer, CountDown, 1, loops: -1, instant: true);
    }

    private void CountDown()
    {
        _remaining = _expireDate - App.Instance.Data.ServerTime;
        if (_remaining > TimeSpan.Zero) timeLeft!.Value = _remaining.Formatted(true, true);
        else SetVisibility = false;
    }
}
