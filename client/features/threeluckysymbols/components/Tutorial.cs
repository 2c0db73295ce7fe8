/*
 * Plays a short demonstration over a new card. Show slides the window in from the left, then the
 * finger appears and Rub goes from waypoint to waypoint, turning one demo tile at each. After the
 * last tile, or as soon as Abort is called, FadeOutAnimation slides the window out to the right
 * and switches the whole object off.
 */
using Source.Core.L10n;

namespace Source.Features.ThreeLuckySymbols.Components;

/// <summary>Shows on a new card what to do: a coin rubs three places, and what they hold counts.</summary>
public sealed class Tutorial : Component
{
    private const double ShowTime = 0.5, WayTime = 1, AppearTime = 0.25, TapTime = 0.4, RestTime = 1.25;

    public SkinableText? firstDescription;
    public Box[] waypoints = [];
    public Image? finger, background;
    public DemoTile[] tiles = [];
    public CanvasGroup? window;

    /// <summary>
    /// _isAborted stops the chain of Rub calls, whose delayed actions stay scheduled. _isLeaving
    /// lets the way out start only once, though both Abort and the end of the animation ask for it.
    /// </summary>
    private bool _isAborted, _isLeaving;

    private Box Window => window!.SceneObject.Box;

    public void Init() => SceneObject.SetActive(false);

    public void Show()
    {
        SceneObject.SetActive(true);
        firstDescription?.Value = $"<color=#E7A255>{App.Instance.Localization.GetTranslatedText("threeluckysymbols.tuto_desc1a")}</color> = "
            + App.Instance.Localization.GetTranslatedText("threeluckysymbols.tuto_desc1b");
        finger!.Color = finger.Color.WithAlpha(0);
        background?.FadeTo(background.Color.A, ShowTime).From(0);
        window!.FadeTo(1, ShowTime).From(0);
        // The window starts wholly outside: with a scene 1000 wide and a window 600 wide,
        // Aside(-1) gives X = -800. The finger starts only when the window has arrived.
        Window.MoveTo(Window.AnchoredPosition, ShowTime).From(Aside(-1)).SetEase(Ease.OutExpo).OnComplete(StartFingerAnimation);
    }

    /// <summary>Just out of sight.</summary>
    private System.Numerics.Vector2 Aside(int way) => Window.AnchoredPosition with { X = way * (SceneObject.Box.Rect.Width + Window.Rect.Width) / 2 };

    /// <summary>The player has seen enough.</summary>
    public void Abort()
    {
        _isAborted = true;
        FadeOutAnimation();
    }

    private void StartFingerAnimation()
    {
        finger!.SceneObject.Box.Position = waypoints[0].Position;
        finger.FadeTo(1, AppearTime);
        this.DelayAction(() => Rub(0), AppearTime);
    }

    /// <summary>
    /// Calls itself for the next place until the waypoints run out, so tiles needs an entry for
    /// each waypoint. One place takes TapTime and WayTime together, 0.4 + 1 = 1.4.
    /// </summary>
    private void Rub(int place)
    {
        if (_isAborted) return;
        // Four swings of a quarter each fill TapTime exactly, and an even number of them brings
        // the finger back to its first angle.
        finger!.Transform.RotateTo(new System.Numerics.Vector3(0, 0, 20), TapTime / 4).SetLoops(4, LoopKind.Yoyo);
        this.DelayAction(() =>
        {
            // Tested again because Abort may have come during the tap.
            if (_isAborted) return;
            tiles[place].Turn();
            if (place + 1 < waypoints.Length)
            {
                finger.SceneObject.Box.MoveTo(waypoints[place + 1].AnchoredPosition, WayTime);
                this.DelayAction(() => Rub(place + 1), WayTime);
            }
            else finger.FadeTo(0, WayTime).OnComplete(() => this.DelayAction(FadeOutAnimation, RestTime));
        }, TapTime);
    }

    private void FadeOutAnimation()
    {
        if (_isLeaving) return;
        _isLeaving = true;
        background?.FadeTo(0, ShowTime);
        window!.FadeTo(0, ShowTime);
        Window.MoveTo(Aside(1), ShowTime).SetEase(Ease.OutExpo).OnComplete(() => SceneObject.SetActive(false));
    }
}

public sealed class DemoTile : Component
{
    private const double TurnTime = 0.3, GlowTime = 0.25;

    public Card? card;
    public Image? checkMark;

    /// <summary>
    /// The mark is made invisible from the start, as Turn fades it in only after the card has
    /// turned.
    /// </summary>
    protected override void OnCreate() => checkMark!.Color = checkMark.Color.WithAlpha(0);

    public void Turn() => card!.Turn(false, TurnTime).OnComplete(() =>
    {
        checkMark!.FadeTo(1, GlowTime);
        checkMark.Glow(2 * GlowTime, 1);
    });
}
