/*
 * Shows one step with its amount, a fill for a safe prize and a fade between full and half
 * opacity, as WinBar directs.
 */
namespace Source.Features.Orvanta.Components;

/// <summary>One step of the ladder of prizes.</summary>
public sealed class WinField : Component
{
    private const double FadeTime = 0.5;

    public CanvasGroup? canvasGroup;

    /// <summary>Shows while the step is safe.</summary>
    public Image? payoutFill;
    public SkinableText? amount;

    private Tween? _fade;

    public string AmountText { set => amount?.Value = value; }

    public bool IsSafe
    {
        set
        {
            FadeIn();
            payoutFill?.SceneObject.SetActive(value);
        }
    }

    public void FadeIn() => Fade(1);
    public void FadeOut() => Fade(0.5f);

    private void Fade(float alpha)
    {
        // The running fade ends first, or two tweens would pull at the same alpha when a step is
        // dimmed and soon lit again.
        _fade?.Kill();
        _fade = canvasGroup?.FadeTo(alpha, FadeTime);
    }
}
