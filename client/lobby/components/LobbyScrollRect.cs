using System.Numerics;

namespace Source.Features.Lobby.Components;

/// <summary>The lobby's scroll view: it also travels by itself, until the player takes over.</summary>
public class LobbyScrollRect : ScrollView
{
    /// <summary>Its left edge keeps clear of a notch in the screen.</summary>
    public HorizontalLayoutGroup? horizontalLayout;

    private const int DistanceToNotch = 5;

    /// <summary>An arrow key moves the list by about one column.</summary>
    private const float KeyStep = 240;

    private const double TravelTime = 0.4;

    private Tween? _travel;

    public void UpdateLayout()
    {
        if (Device.HasNotch && horizontalLayout != null) horizontalLayout.Padding = horizontalLayout.Padding with { Left = Device.NotchWidth + DistanceToNotch };
    }

    public Tween ScrollToLeft(double scrollTime, Ease easeType) => Travel(() => ExtensionMethods.ScrollToLeft(this, scrollTime, easeType));

    public Tween ScrollToTop(double scrollTime, Ease easeType) => Travel(() => ExtensionMethods.ScrollToTop(this, scrollTime, easeType));

    /// <summary>Brings a child of the content to a place in the view. Children near the start stay where the list begins.</summary>
    public void ScrollToChild(
        Box? childToFocus, double scrollTime, Ease easeType, TextAnchor relativeToViewport, Action? onComplete = null, float offsetX = 0, float offsetY = 0)
    {
        if (childToFocus == null) return;
        var place = this.GetScrollToChildPosition(childToFocus, relativeToViewport, offsetX, offsetY);
        place.X = Math.Min(0, place.X + childToFocus.Size.X / 2);
        Travel(() => this.ScrollToAnchoredPosition(place, scrollTime, easeType, onComplete));
    }

    // ---- what the player does

    protected override void OnEnable() => Focus.KeyLeft += OnKey;

    protected override void OnDisable()
    {
        base.OnDisable();
        Focus.KeyLeft -= OnKey;
    }

    private void OnKey(KeyPress key)
    {
        // Below a popup the list does not listen.
        if (!Pointers.IsInFront(SceneObject)) return;
        // The list goes far away: Enter must not start a game that nobody sees.
        if (key.Key is Key.Home or Key.End or Key.PageUp or Key.PageDown && IsReached) Focus.Current = null;
        float page = Box.Size.X - KeyStep;
        if (key.Key == Key.Home) ScrollToLeft(TravelTime, Ease.InOutQuad);
        else if (key.Key == Key.End) Travel(() => ExtensionMethods.ScrollToRight(this, TravelTime, Ease.InOutQuad));
        else if (key.Key switch { Key.Left => KeyStep, Key.Right => -KeyStep, Key.PageUp => page, Key.PageDown => -page, _ => 0 } is not 0 and var way)
        {
            _travel?.Kill();
            GlideBy(new Vector2(way, 0));
        }
    }

    /// <summary>The keyboard's ring lies around something in this list.</summary>
    private bool IsReached => Focus.ByKeyboard && Focus.Current?.GetComponentInParent<LobbyScrollRect>() == this;

    /// <summary>What the keyboard reaches comes to the middle: then the next one is in sight, too.</summary>
    public override void Show(Box part) => ScrollToChild(part, TravelTime, Ease.OutQuad, TextAnchor.MiddleCenter);

    public override void OnInitializePotentialDrag(PointerEvent pointer)
    {
        // The player wants it to stop, and not the game that happens to pass.
        if (_travel is { IsPlaying: true }) pointer.CancelClick();
        _travel?.Kill();
        base.OnInitializePotentialDrag(pointer);
    }

    public override void OnScroll(PointerEvent pointer)
    {
        _travel?.Kill();
        base.OnScroll(pointer);
    }

    private Tween Travel(Func<Tween> start)
    {
        _travel?.Kill();
        return _travel = start();
    }
}
