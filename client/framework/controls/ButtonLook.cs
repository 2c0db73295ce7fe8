using System.Numerics;

namespace Source.Components.Common;

/// <summary>What a button shows beside its own press animation: a light below the pointer, a lowered face while it is held, a ring round it when the keyboard reaches it.</summary>
public sealed class ButtonLook : Component, IHoverHandler, IPressHandler, IClickHandler, IFocusHandler
{
    private const double OverTime = 0.12, DownTime = 0.07;
    private const float Way = 3;

    /// <summary>Fades in while the pointer is over the button.</summary>
    public CanvasGroup? light;
    public SceneObject? ring;

    /// <summary>The lowered face, and the one while its action runs; its content goes down with them.</summary>
    public Sprite? pressed, busy;
    public Box? content;

    private Sprite? _face;
    private bool _isOver, _isHeld;

    public bool TakesText => false;

    public bool IsForKeyboard => GetComponent<DefaultButton>() is not { IsForKeyboard: false };

    private bool Reacts => !_isHeld && GetComponent<DefaultButton>() is not { Interactable: false };

    public void OnPointerEnter(PointerEvent pointer)
    {
        _isOver = true;
        if (Reacts) Shine(1, OverTime);
    }

    public void OnPointerExit(PointerEvent pointer)
    {
        _isOver = false;
        Shine(0, OverTime);
        Lift();
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        if (Reacts) Lower();
    }

    /// <summary>Stays down until it is let go: its action still runs.</summary>
    public void Hold()
    {
        Lower();
        _isHeld = true;
    }

    /// <summary>It takes longer, so the face says so, too.</summary>
    public void ShowBusy()
    {
        if (_isHeld && busy != null && GetComponent<Image>() is { } image) image.Sprite = busy;
    }

    public void LetGo()
    {
        _isHeld = false;
        Lift();
        if (_isOver && Reacts) Shine(1, OverTime);
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        Lift();
        if (_isOver && Reacts) Shine(1, OverTime);
    }

    /// <summary>A button that its click has switched off invites nobody any more.</summary>
    public void OnPointerClick(PointerEvent pointer)
    {
        if (!Reacts) Shine(0, OverTime);
    }

    public void OnFocus() => ring?.SetActive(Focus.ByKeyboard);

    public void OnBlur() => ring?.SetActive(false);

    public bool OnKey(KeyPress key) => false;

    public void OnText(string text) { }

    protected override void OnDisable()
    {
        Focus.Leave(SceneObject);
        _isOver = false;
        if (light != null)
        {
            // It would go on shining while nobody looks.
            Tween.KillAll(light);
            light.Alpha = 0;
        }
        Lift();
    }

    private void Shine(float alpha, double seconds)
    {
        if (light == null) return;
        Tween.KillAll(light);
        light.FadeTo(alpha, seconds);
    }

    private void Lower()
    {
        if (pressed == null || _face != null || GetComponent<Image>() is not { } image) return;
        _face = image.Sprite;
        image.Sprite = pressed;
        Shine(0, DownTime);
        if (content != null) content.AnchoredPosition -= new Vector2(0, Way);
    }

    private void Lift()
    {
        if (_face == null || _isHeld) return;
        if (GetComponent<Image>() is { } image) image.Sprite = _face;
        if (content != null) content.AnchoredPosition += new Vector2(0, Way);
        _face = null;
    }
}
