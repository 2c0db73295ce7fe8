using System.Numerics;

namespace Engine;

/// <summary>A value from 0 to 1 that the player sets by dragging a knob or by pressing a place of the bar.</summary>
public class Slider : Component, IPressHandler, IDragHandler, IFocusHandler
{
    private const float KeyStep = 0.05f;

    private float _value;

    /// <summary>Children of the slider's own box: the filled part, which is stretched, and the knob, which is moved.</summary>
    public Box? Fill, Knob;
    public bool Interactable = true;
    public Listeners<float> ValueChanged = new();

    [Authored]
    public float Value
    {
        get => _value;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (_value == value) return;
            _value = value;
            Show();
            ValueChanged.Invoke(value);
        }
    }

    public void OnPointerDown(PointerEvent pointer) => Follow(pointer);
    public void OnPointerUp(PointerEvent pointer) { }
    public void OnBeginDrag(PointerEvent pointer) { }
    public void OnDrag(PointerEvent pointer) => Follow(pointer);
    public void OnEndDrag(PointerEvent pointer) { }

    public bool TakesText => false;

    public void OnFocus() { }
    public void OnBlur() { }
    public void OnText(string text) { }

    public bool OnKey(KeyPress key)
    {
        float way = key.Key switch { Key.Left => -KeyStep, Key.Right => KeyStep, Key.Home => -1, Key.End => 1, _ => 0 };
        if (Interactable) Value += way;
        return way != 0;
    }

    protected override void OnCreate() => Show();

    protected override void OnDisable() => Focus.Leave(SceneObject);

    private void Follow(PointerEvent pointer)
    {
        if (Interactable && pointer.TryGetPlaceIn(Box, out var place)) Value = (place.X - Box.Rect.X) / Box.Size.X;
    }

    private void Show()
    {
        if (Fill != null) Fill.AnchorMax = Fill.AnchorMax with { X = _value };
        if (Knob != null) (Knob.AnchorMin, Knob.AnchorMax) = (new Vector2(_value, 0.5f), new Vector2(_value, 0.5f));
    }
}
