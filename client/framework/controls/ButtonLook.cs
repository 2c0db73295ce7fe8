using System.Numerics;
using Engine;

namespace Source.Components.Common;

/// <summary>What a button shows beside its own press animation: a light while the pointer is over it, and a lowered face while it is held.</summary>
public sealed class ButtonLook : Component, IHoverHandler, IPressHandler, IClickHandler
{
    private const double LightTime = 0.12;
    private const float Way = 3;

    /// <summary>Fades in while the pointer is over the button.</summary>
    public CanvasGroup? light;

    /// <summary>The lowered face; its content goes down with it.</summary>
    public Sprite? pressed;
    public Box? content;

    private Sprite? _face;

    private bool Reacts => GetComponent<DefaultButton>() is not { Interactable: false };

    public void OnPointerEnter(PointerEvent pointer)
    {
        if (Reacts) light?.FadeTo(1, LightTime);
    }

    public void OnPointerExit(PointerEvent pointer)
    {
        light?.FadeTo(0, LightTime);
        Lift();
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        if (pressed == null || _face != null || GetComponent<Image>() is not { } image || !Reacts) return;
        _face = image.Sprite;
        image.Sprite = pressed;
        if (content != null) content.AnchoredPosition -= new Vector2(0, Way);
    }

    public void OnPointerUp(PointerEvent pointer) => Lift();

    /// <summary>A button that its click has switched off invites nobody any more.</summary>
    public void OnPointerClick(PointerEvent pointer)
    {
        if (!Reacts) light?.FadeTo(0, LightTime);
    }

    protected override void OnDisable() => Lift();

    private void Lift()
    {
        if (_face == null) return;
        if (GetComponent<Image>() is { } image) image.Sprite = _face;
        if (content != null) content.AnchoredPosition += new Vector2(0, Way);
        _face = null;
    }
}
