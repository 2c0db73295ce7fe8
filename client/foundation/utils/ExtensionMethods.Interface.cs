using System.Numerics;

namespace Source.Utils;

public static partial class ExtensionMethods
{
    // ---- what a camera sees

    public static Canvas[] GetSceneCanvasList(this Scene scene) => TavoUtils.FindObjectsOfTypeInScene<Canvas>(scene, includeInactive: true);

    /// <summary>A place of the world in the own space of a box. All cameras look at the same world, so one is as good as another.</summary>
    public static Vector2 CalculateRelativeAnchoredPos(this Vector3 target, Box? targetParent, Camera? layerCamera) =>
        targetParent == null || !layerCamera.IsAlive() ? Vector2.Zero : targetParent.ToLocal(new Vector2(target.X, target.Y));

    public static int CountCornersVisibleFrom(this Box rectTransform, Camera camera)
    {
        Span<Vector2> corners = stackalloc Vector2[4];
        rectTransform.GetWorldCorners(corners);
        var screen = new Rect(0, 0, Display.PixelWidth, Display.PixelHeight);
        int visible = 0;
        foreach (var corner in corners)
            if (screen.Contains(camera.WorldToScreen(corner))) visible++;
        return visible;
    }

    public static bool IsFullyVisibleFrom(this Box rectTransform, Camera camera) => rectTransform.CountCornersVisibleFrom(camera) == 4;

    /// <summary>Cut by one straight edge of the screen.</summary>
    public static bool IsPartiallyVisibleFrom(this Box rectTransform, Camera camera) => rectTransform.CountCornersVisibleFrom(camera) == 2;

    public static bool IsVisibleFrom(this Box rectTransform, Camera camera) => rectTransform.CountCornersVisibleFrom(camera) > 0;

    // ---- opacity

    public static void SetAlpha<T>(this T graphic, float newAlpha) where T : Graphic => graphic.Color = graphic.Color.WithAlpha(newAlpha);

    private const string FadeOut = "fade and deactivate";

    /// <summary>Fades the panel out and hides it. Called again on the way, it begins anew.</summary>
    public static void FadeAndDeactivate(this CanvasGroup canvasGroup, double duration = 1, double delay = 0)
    {
        // By its name, for the panel may keep a fade of its own that shows it.
        if (Tween.Find(canvasGroup).Find(tween => tween.Id == FadeOut) is { } running)
        {
            running.Restart();
            return;
        }
        float alpha = canvasGroup.Alpha;
        canvasGroup.FadeTo(0, duration).SetDelay(delay).SetId(FadeOut).OnComplete(() =>
        {
            canvasGroup.SceneObject.SetActive(false);
            // Whoever shows the panel again sees it as it was.
            canvasGroup.Alpha = alpha;
        });
    }

    // ---- scroll views

    public static Tween ScrollToTop(this ScrollView s, double scrollTime = 1, Ease easeType = Ease.InOutQuad) =>
        s.ScrollToNormalizedPosition(s.NormalizedPosition with { Y = 1 }, scrollTime, easeType);

    public static Tween ScrollToBottom(this ScrollView s, double scrollTime = 1, Ease easeType = Ease.InOutQuad) =>
        s.ScrollToNormalizedPosition(s.NormalizedPosition with { Y = 0 }, scrollTime, easeType);

    public static Tween ScrollToLeft(this ScrollView s, double scrollTime = 1, Ease easeType = Ease.InOutQuad) =>
        s.ScrollToNormalizedPosition(s.NormalizedPosition with { X = 0 }, scrollTime, easeType);

    public static Tween ScrollToRight(this ScrollView s, double scrollTime = 1, Ease easeType = Ease.InOutQuad) =>
        s.ScrollToNormalizedPosition(s.NormalizedPosition with { X = 1 }, scrollTime, easeType);

    public static Tween ScrollToNormalizedPosition(this ScrollView s, Vector2 target, double scrollTime = 1, Ease easeType = Ease.InOutQuad)
    {
        var start = s.NormalizedPosition;
        return s.Scroll(t => s.NormalizedPosition = Vector2.Lerp(start, target, t), scrollTime, easeType).AtOnceIf(scrollTime <= 0);
    }

    /// <summary>Moves the content; at its edge the way ends early, as if it were complete.</summary>
    public static Tween ScrollToAnchoredPosition(
        this ScrollView s, Vector2 target, double scrollTime = 1, Ease easeType = Ease.InOutQuad, Action? onComplete = null)
    {
        var content = s.Content!;
        var start = content.AnchoredPosition;
        Tween? tween = null;
        bool atEdge = false;
        tween = s.Scroll(t =>
        {
            if (atEdge) return;
            content.AnchoredPosition = Vector2.Lerp(start, target, t);
            var position = s.NormalizedPosition;
            var inside = Vector2.Clamp(position, Vector2.Zero, Vector2.One);
            if (Vector2.DistanceSquared(position, inside) < 1e-10f) return;
            s.NormalizedPosition = inside;
            atEdge = true;
            tween?.Complete();
        }, scrollTime, easeType);
        if (onComplete != null) tween.OnComplete(onComplete);
        return tween.AtOnceIf(scrollTime <= 0);
    }

    /// <summary>What takes no time is done when the call returns, before the old place could be seen.</summary>
    private static Tween AtOnceIf(this Tween tween, bool takesNoTime)
    {
        if (takesNoTime) tween.Complete();
        return tween;
    }

    private static Tween Scroll(this ScrollView s, Action<float> step, double seconds, Ease ease)
    {
        s.StopMovement();
        return Tween.Count(0f, 1f, seconds, t =>
        {
            if (s.IsAlive()) step(Math.Clamp(t, 0, 1));
        }).SetEase(ease);
    }

    /// <summary>Where the content has to stand so that a child shows at a side or corner of the view, or in its middle.</summary>
    public static Vector2 GetScrollToChildPosition(
        this ScrollView s, Box? child, TextAnchor relativeToViewport = TextAnchor.MiddleCenter, float offsetX = 0, float offsetY = 0)
    {
        if (child == null || s.Content is not { } content) return Vector2.Zero;
        Vector2 InView(Box box) => s.Transform.ToLocal(new Vector2(box.Position.X, box.Position.Y));
        var half = (s.Viewport ?? s.Box).Size / 2;
        // -1, 0 or 1 along each axis.
        var side = new Vector2((int)relativeToViewport % 3 - 1, 1 - (int)relativeToViewport / 3);
        var place = InView(content) - InView(child) + side * half + new Vector2(offsetX, offsetY);
        // From the middle of the view to the content's anchors.
        place -= half * content.AnchorMin - half * (Vector2.One - content.AnchorMax);
        return new Vector2(s.Horizontal ? place.X : content.AnchoredPosition.X, s.Vertical ? place.Y : content.AnchoredPosition.Y);
    }

    public static void ScrollToChild(
        this ScrollView s, Box? child, double scrollTime = 1, Ease easeType = Ease.InOutQuad,
        TextAnchor relativeToViewport = TextAnchor.MiddleCenter,
        Action? onComplete = null, float offsetX = 0, float offsetY = 0)
    {
        if (child == null) return;
        var place = s.GetScrollToChildPosition(child, relativeToViewport, offsetX, offsetY);
        s.ScrollToAnchoredPosition(place, scrollTime, easeType, onComplete);
    }
}
