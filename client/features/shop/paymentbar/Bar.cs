using Source.Network.Endpoints.Purchase.Response;

namespace Source.Features.Shop.PaymentBar;

/// <summary>Fills with what the player spends; each of its points is a gift.</summary>
public sealed class Bar : Component
{
    private const string Timer = "timer";

    /// <summary>Half a point's picture: the fill ends before it and begins again behind it.</summary>
    private const float PointRadius = 16;

    /// <summary>Its right end stands where the money has come to.</summary>
    public Box? fillerCurrent;
    public List<BarPoint> points = [];
    public LocalizedText? timeLabel;
    public Popup? infoPopup;
    public LocalizedText? infoPopupLabel;
    public Box? infoPopupTip;

    private PaymentBarStatus? _status;

    public static string MoneyText(PaymentBarStatus status, PaymentBarStatus.StatusThreshold threshold, string price) =>
        (status.PriceFormat ?? "").Replace("{{price}}", App.Instance.Localization.PriceText(price)).Replace("{{currency}}", threshold.CurrencySymbol);

    /// <summary>The first gift that the player hasn't reached.</summary>
    public static PaymentBarStatus.StatusThreshold? NextOf(PaymentBarStatus status) => status.Thresholds.Find(threshold => threshold.Progress < 100);

    public void Set(PaymentBarStatus dataPaymentBar)
    {
        _status = dataPaymentBar;
        foreach (var (point, i) in points.Select((point, i) => (point, i)))
        {
            point.SceneObject.SetActive(i < _status.Thresholds.Count);
            if (i < _status.Thresholds.Count) point.Set(_status, _status.Thresholds[i]);
        }
        float end = FillEnd();
        fillerCurrent!.SetAnchorPosX(end);
        if (NextOf(_status) is not { } next)
        {
            Complete();
            return;
        }
        if (infoPopup != null)
        {
            infoPopupLabel!.SetReplacements("currencyAmount", MoneyText(_status, next, next.Difference), "", "");
            infoPopup.SetShowAble = true;
            // Near the last gift it would run off the screen: it stays on the bar, and only its tip goes on.
            float place = Math.Min(end, infoPopup.SceneObject.Parent!.Box.Size.X - infoPopup.Box.Size.X / 2);
            infoPopup.Box.SetAnchorPosX(place);
            infoPopupTip!.SetAnchorPosX(end - place);
        }
        UpdateTimer();
    }

    private float FillEnd()
    {
        float end = 0;
        for (int i = 0; i < Math.Min(points.Count, _status!.Thresholds.Count); i++)
        {
            int progress = _status.Thresholds[i].Progress;
            if (progress <= 0) continue;
            float from = i == 0 ? 0 : points[i - 1].Box.AnchoredPosition.X + PointRadius, to = points[i].Box.AnchoredPosition.X - PointRadius;
            end = from + (to - from) / 100 * progress;
        }
        return end;
    }

    private void UpdateTimer()
    {
        this.ClearDelayedActionWithId(Timer);
        if (_status == null) return;
        // A bar that is over would count on below zero; the next catalogue brings a new one.
        if (_status.TimeLeft <= TimeSpan.Zero)
        {
            SceneObject.SetActive(false);
            return;
        }
        timeLabel?.Text = $"{App.Instance.Localization.GetTranslatedText("paymentbar.bar_time_still")} {_status.TimeLeft.Readable(true, true, true, 2)}";
        this.DelayActionWithId(Timer, UpdateTimer, 1);
    }

    private void Complete()
    {
        this.ClearDelayedActionWithId(Timer);
        infoPopup?.SetShowAble = false;
        timeLabel?.TranslationSlug = "paymentbar.bar_completed";
    }

    /// <summary>Hiding the bar stopped its clock.</summary>
    protected override void OnEnable()
    {
        if (_status != null && NextOf(_status) != null) UpdateTimer();
    }
}
