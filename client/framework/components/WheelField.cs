namespace Source.Components.Misc;

/// <summary>One field of a wheel: what it pays, and a shine that flashes when the pointer passes.</summary>
public sealed class WheelField : Component
{
    private const long LongestAmount = 999_999_999;

    public Color highlightColor = new(1, 1, 1, 0.5f);
    public float highlightDuration = 0.3f;
    public Image? highlighter;
    public SkinableText? text;

    private long _prizeAmount;
    private Tween? _fade;

    public long PrizeAmount
    {
        get => _prizeAmount;
        set
        {
            _prizeAmount = value;
            PrizeText = value.ToChipString(shortFlags: value > LongestAmount);
        }
    }

    public string PrizeText { set => text?.Value = value; }

    public void Highlight()
    {
        if (highlighter == null) return;
        highlighter.Color = highlightColor;
        _fade?.Kill();
        _fade = highlighter.FadeTo(0, highlightDuration);
    }
}
