namespace Source.Components.UI;

/// <summary>Hears several quick taps, as on a hidden switch. More of them count for nothing until the player pauses.</summary>
public sealed class MultiTapComponent : Component, IClickHandler
{
    public int tapAmounts = 2;

    /// <summary>Seconds.</summary>
    public float maxTimeBetweenTaps = 0.3f;
    public Listeners onMultiTap = new();

    private double _lastTap;
    private int _taps;

    public bool IsForKeyboard => false;

    public void OnPointerClick(PointerEvent pointer)
    {
        double previous = _lastTap == 0 ? Time.UnscaledNow : _lastTap;
        _lastTap = Time.UnscaledNow;
        _taps = _lastTap <= previous + maxTimeBetweenTaps ? _taps + 1 : 1;
        if (_taps == tapAmounts) onMultiTap.Invoke();
    }
}
