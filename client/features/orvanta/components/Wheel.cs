/*
 * Turns two rings in opposite directions so that together they show a number from 0 to 49.
 * SpinToNumber counts each ring's way from the digit it last stopped at, keeps the new digits and
 * raises onSpinComplete once spinTime is over. Hiding and showing the spin button is left to the
 * caller.
 */
namespace Source.Features.Orvanta.Components;

/// <summary>Two rings that turn to a number: the inner one has its tens, the outer one its units.</summary>
public sealed class Wheel : Component
{
    /// <summary>It has all from 0 on.</summary>
    public const int Numbers = 50;

    private const int InnerAngle = 72, OuterAngle = 36;

    /// <summary>Whole turns that every spin makes besides its way.</summary>
    public int minSpin = 1;

    /// <summary>Seconds; the inner ring stops one earlier.</summary>
    public float spinTime = 2;
    public Listeners onSpinPressed = new(), onSpinComplete = new();
    public Box? innerRing, outerRing;
    public DefaultButton? spinButton;
    public TweenAnimation? wheelMaskFade, arrowFade;
    public SkinableImage[] arrowParts = new SkinableImage[2];

    /// <summary>
    /// The digits at which the rings stand. Ways are counted from here, so both rings have to start
    /// at 0.
    /// </summary>
    private int _currentInner, _currentOuter;
    private bool _isSpinning;

    public int MinSpin => minSpin * 360;

    protected override void OnCreate()
    {
        spinButton?.Clicked += onSpinPressed.Invoke;
        foreach (var part in arrowParts.Where(part => part != null))
        {
            part.FillAmount = 0;
            part.FillTo(1, 1).SetDelay(1.5).SetEase(Ease.OutQuad);
        }
    }

    public void HideSpinButton()
    {
        spinButton?.SceneObject.SetActive(false);
        wheelMaskFade?.Tween?.PlayBackwards();
        arrowFade?.Tween?.Restart();
    }

    public void ShowSpinButton()
    {
        spinButton?.SceneObject.SetActive(true);
        wheelMaskFade?.Tween?.Restart();
    }

    public void SpinToNumber(int number)
    {
        // A refused number raises no onSpinComplete of its own, which is why WheelScene checks the
        // range before it waits for one.
        if (number is < 0 or >= Numbers || _isSpinning) return;
        _isSpinning = true;
        int tens = number / 10, units = number % 10;
        Turn(innerRing!, -(MinSpin + Way(InnerAngle, _currentInner, tens)), spinTime - 1);
        Turn(outerRing!, MinSpin + Way(OuterAngle, _currentOuter, units), spinTime);
        (_currentInner, _currentOuter) = (tens, units);
        this.DelayAction(() =>
        {
            // Cleared before the listeners run, so that one of them may start the next spin at
            // once.
            _isSpinning = false;
            onSpinComplete.Invoke();
        }, spinTime);
    }

    /// <summary>
    /// Gives a forward way from 0 to less than 360: units from 7 to 2 make 36 * -5 + 360 = 180. The
    /// same digit makes 0, and then the ring moves by MinSpin alone.
    /// </summary>
    private static int Way(int step, int from, int to) => step * (to - from) + (to < from ? 360 : 0);

    private static void Turn(Transform ring, float degrees, double seconds) =>
        ring.RotateTo(ring.LocalRotation with { Z = ring.LocalRotation.Z + degrees }, seconds).SetEase(Ease.InOutQuad);
}
