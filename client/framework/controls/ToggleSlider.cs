/*
 * Holds an on/off state and draws it in two ways: IsOn slides or scales the parts over time and
 * tells the listeners, while OnValidate puts them in place at once and tells nobody. Taps and
 * Toggle go through IsOn. Code that writes the field isOn directly has to call OnValidate
 * afterwards, as creation does.
 */
using System.Numerics;

namespace Source.Components.Touch;

/// <summary>An on/off switch whose knob slides. Its first child is the background of the on state, the second the knob.</summary>
public class ToggleSlider : Component, IClickHandler
{
    public enum ToggleAnimation { Slide, Scale }

    /// <summary>
    /// X positions: on has the knob at -17.5 and a sliding background at 0, off has them at 17.5
    /// and 90.
    /// </summary>
    private const float KnobOn = -17.5f, KnobOff = 17.5f, BackgroundOff = 90;
    private const double AnimationTime = 0.2;

    public bool interactable = true;
    public ToggleAnimation anim;
    public bool isOn = true;
    public Listeners<bool> onValueChanged = new();

    private Box? _knob, _activeBg;

    public Box Knob => _knob ??= SceneObject.Children[1].Box;
    public Box ActiveBg => _activeBg ??= SceneObject.Children[0].Box;
    public bool Interactable { get => interactable; set => interactable = value; }

    public bool IsOn
    {
        get => isOn;
        set
        {
            // Setting the present value neither animates nor notifies, so a listener may set it
            // again without a loop.
            if (isOn == value) return;
            isOn = value;
            Knob.MoveXTo(value ? KnobOn : KnobOff, AnimationTime);
            if (anim == ToggleAnimation.Scale) ActiveBg.ScaleTo(value ? 1 : 0, AnimationTime);
            else ActiveBg.MoveXTo(value ? 0 : BackgroundOff, AnimationTime);
            onValueChanged.Invoke(value);
        }
    }

    public void Toggle() => IsOn = !IsOn;

    public void OnPointerClick(PointerEvent pointer)
    {
        if (interactable) Toggle();
    }

    protected override void OnCreate() => OnValidate();

    /// <summary>Shows the present state at once.</summary>
    public void OnValidate()
    {
        Knob.AnchoredPosition = Knob.AnchoredPosition with { X = isOn ? KnobOn : KnobOff };
        if (anim == ToggleAnimation.Scale)
        {
            ActiveBg.AnchoredPosition = Vector2.Zero;
            ActiveBg.LocalScale = isOn ? Vector3.One : Vector3.Zero;
        }
        else ActiveBg.AnchoredPosition = ActiveBg.AnchoredPosition with { X = isOn ? 0 : BackgroundOff };
    }
}
