/*
 * Shows what goes with an offer's price: the parts of its bonus and the time that is left. The
 * scene sets IsVisible first and calls Initialize only if there is a bonus; the panel then stays
 * hidden until PlayEnterAnimation slides it in. OfferTime runs on its own, ticks once a second and
 * calls back when the end is reached.
 */
using Source.Features.NativeOffers.Network.Responses;

namespace Source.Features.NativeOffers.Components;

/// <summary>Where the bonus of an offer comes from.</summary>
public sealed class Multipliers : Component
{
    public MultipliersItem? shopDetail, loyaltyDetails, saleDetails;
    public LocalizedText? totalBonus;

    public bool IsVisible
    {
        get;
        set
        {
            field = value;
            SceneObject.SetActive(value);
        }
    }

    public void Initialize(MultipliersOfferData data)
    {
        totalBonus!.SetReplacements("amount", data.Total.ToString(), "", "");
        // The badge on the price says how much more there is. Only where several bonuses add up is there more to tell.
        bool isSum = new[] { data.HasShop, data.HasLoyalty, data.HasSale }.Count(isThere => isThere) > 1;
        // Shop 20 and sale 30 show the total and two lines; a shop bonus alone hides the total and
        // all three lines.
        totalBonus.SceneObject.SetActive(isSum);
        Show(shopDetail!, isSum && data.HasShop, data.ShopValue);
        Show(loyaltyDetails!, isSum && data.HasLoyalty, data.LoyaltyValue);
        Show(saleDetails!, isSum && data.HasSale, data.SaleValue);
        // Hides the object that the IsVisible setter has just activated. IsVisible itself stays
        // true, and PlayEnterAnimation goes by that.
        SceneObject.SetActive(false);
    }

    private static void Show(MultipliersItem line, bool isThere, int percentage) => (line.Enabled, line.Percentage) = (isThere, percentage);

    /// <summary>
    /// The callback has to run in both cases, since the badges on the buy buttons wait for it: at
    /// once without a bonus, otherwise after the slide of half a second.
    /// </summary>
    public void PlayEnterAnimation(Action callback)
    {
        if (!IsVisible)
        {
            callback();
            return;
        }
        SceneObject.SetActive(true);
        var content = SceneObject.Children[0].Box;
        content.SetAnchorPosY(250);
        content.MoveYTo(0, 0.5).SetEase(Ease.OutBack).OnComplete(callback);
    }
}

/// <summary>One part of the bonus.</summary>
public sealed class MultipliersItem : Component
{
    public LocalizedText? percentageTxt;

    public new bool Enabled { set => SceneObject.SetActive(value); }
    public int Percentage { set => percentageTxt!.SetReplacements("amount", value.ToString(), "", ""); }
}

/// <summary>How long an offer stays.</summary>
public sealed class OfferTime : Component
{
    public LocalizedText? expireTxt;

    private DateTime? _end;
    private Action? _timeOut;

    public bool SetVisibility { set => SceneObject.SetActive(value); }

    /// <summary>
    /// If the end has already passed, the callback runs before this method returns.
    /// </summary>
    public void Initialize(long startTime, Action timeOutCallback)
    {
        (_end, _timeOut) = (UnixTime.ToDateTime((int)startTime), timeOutCallback);
        Tick();
    }

    protected override void OnStart() => this.DelayAction(Tick, 1, loops: -1, instant: true);

    private void Tick()
    {
        if (_end is not { } end) return;
        var left = end - App.Instance.Data.ServerTime;
        // Never shows less than zero, even if the tick comes late.
        expireTxt!.SetReplacements("endtime", (left > TimeSpan.Zero ? left : TimeSpan.Zero).Formatted(true, true), "", "");
        if (left > TimeSpan.Zero) return;
        // Cleared before the callback, so that a further tick returns early and the end is
        // reported once.
        _end = null;
        this.ClearAllDelayedActions();
        _timeOut?.Invoke();
    }
}
