using System.Numerics;

namespace Source.Components.Common;

/// <summary>The base of everything that can be tapped: the same press, hold, grey-out, hiding and click sound everywhere.</summary>
public class DefaultButton : Component, IPressHandler, IClickHandler, IHoverHandler
{
    public bool interactable = true;

    /// <summary>Shown grey, and not interactable.</summary>
    public bool disabled;
    public bool hidden;
    public bool animate = true;

    /// <summary>The first accepted click is the last one.</summary>
    public bool triggerOnce;
    public bool hideOnClick;
    public bool clickSound = true;

    /// <summary>Seconds after which a press is a hold; the click that ends it does not count.</summary>
    public float holdThreshold = 0.5f;
    public float minTimeBetweenClicks;
    public Listeners onClickKelvoEvent = new();
    public Listeners onHoldDownKelvoEvent = new();

    /// <summary>The resting scale; (0, 0, 0) until it is known.</summary>
    [Authored] protected Vector3 originalScale;

    private const double AnimationTime = 0.2;

    private Tween? _hideTween;
    private Image? _targetImage;
    private bool _muteOnClick, _isPressed;
    private double _nextAllowedClick = double.NegativeInfinity;

    public event Action? Clicked, HoldDown, Pressed, Released;

    public bool TriggerOnce { get => triggerOnce; set => triggerOnce = value; }
    public bool ClickSound { get => clickSound; set => clickSound = value; }
    public Image? TargetImage => _targetImage ??= GetComponent<Image>();

    public bool Interactable
    {
        get => interactable;
        set
        {
            interactable = value;
            if (value) Disabled = false;
        }
    }

    public bool Disabled
    {
        get => disabled;
        set
        {
            if (disabled == value) return;
            disabled = value;
            Interactable = !value;
            if (!TargetImage.IsAlive()) return;
            if (value) TargetImage.FadeToGrey(AnimationTime, Ease.OutQuad);
            else TargetImage.FadeFromGrey(AnimationTime, Ease.OutQuad);
        }
    }

    public bool Hidden
    {
        get => hidden;
        set
        {
            hidden = value;
            if (value)
            {
                // Asked for first: once the button has shrunk it is too late to learn its resting scale.
                _ = OriginalScale;
                // Hidden twice, it would still be on its way out after somebody showed it again.
                _hideTween?.Kill();
                _hideTween = Transform.ScaleTo(Vector3.Zero, AnimationTime).SetEase(Ease.InBack).OnComplete(() => SceneObject.SetActive(false));
            }
            else
            {
                if (_hideTween is { IsPlaying: true }) _hideTween.Complete();
                _hideTween = null;
                SceneObject.SetActive(true);
                Transform.ScaleTo(OriginalScale, AnimationTime).SetEase(Ease.OutBack);
            }
        }
    }

    public Vector3 OriginalScale
    {
        get
        {
            if (originalScale.LengthSquared() < 1e-10f)
                originalScale = Transform.LocalScale == Vector3.Zero ? Vector3.One : Transform.LocalScale;
            return originalScale;
        }
    }

    public bool IsForKeyboard => interactable && !hidden && !disabled;

    protected override void OnCreate()
    {
        if (!disabled) return;
        interactable = false;
        TargetImage?.FadeToGrey(0);
    }

    public virtual void OnPointerClick(PointerEvent pointer)
    {
        if (minTimeBetweenClicks > 0)
        {
            if (Time.UnscaledNow < _nextAllowedClick) return;
            _nextAllowedClick = Time.UnscaledNow + minTimeBetweenClicks;
        }
        if (_muteOnClick)
        {
            _muteOnClick = false;
            return;
        }
        if (!interactable || hidden || disabled) return;
        if (triggerOnce) interactable = false;
        Clicked?.Invoke();
        onClickKelvoEvent.Invoke();
        ActualClick();
        if (clickSound) _ = Jukebox.PlayOneShot("sounds/sfx/click_button", AudioManager.Channel.SFX, 0.5f, 1);
        if (hideOnClick) Hidden = true;
    }

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        // A hold that opened a popup gets no click; the next tap must not pay for it.
        _muteOnClick = false;
        if (pointer.Dragging || !interactable) return;
        _isPressed = true;
        AnimateTo(1.1f);
        this.DelayActionWithId("hold", Hold, holdThreshold);
        Pressed?.Invoke();
        ActualPointerDown();
    }

    public virtual void OnPointerUp(PointerEvent pointer)
    {
        if (!_isPressed) return;
        _isPressed = false;
        LetGo();
        if (!interactable || pointer.Dragging) return;
        Released?.Invoke();
        ActualPointerUp();
    }

    /// <summary>The press goes on outside the button, though it is no hold any more. A pointer that merely passes by means nothing.</summary>
    public virtual void OnPointerExit(PointerEvent pointer)
    {
        if (!_isPressed) return;
        LetGo();
        if (interactable) ActualPointerExit();
    }

    protected override void OnDisable()
    {
        if (!_isPressed) return;
        // Nobody tells a hidden button that the press is over.
        _isPressed = false;
        if (!animate || hidden) return;
        FinishAnimations();
        Transform.LocalScale = OriginalScale;
    }

    private void LetGo()
    {
        this.ClearDelayedActionWithId("hold");
        AnimateTo(1);
    }

    private void Hold()
    {
        if (!interactable) return;
        _muteOnClick = true;
        HoldDown?.Invoke();
        onHoldDownKelvoEvent.Invoke();
        ActualPointerHoldDown();
    }

    /// <param name="factor">Of the resting scale, which is only known once no other animation runs.</param>
    private void AnimateTo(float factor)
    {
        if (!animate) return;
        FinishAnimations();
        if (SceneObject.ActiveSelf) Transform.ScaleTo(OriginalScale * factor, AnimationTime);
    }

    /// <summary>Only what runs: an entry or exit animation that waits to be played is not the button's to end.</summary>
    private void FinishAnimations()
    {
        foreach (var tween in Tween.Find(Transform))
            if (tween.IsPlaying) tween.Complete();
    }

    protected virtual void ActualClick() { }
    protected virtual void ActualPointerDown() { }
    protected virtual void ActualPointerUp() { }
    protected virtual void ActualPointerExit() { }
    protected virtual void ActualPointerHoldDown() { }
}
