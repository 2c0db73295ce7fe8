/*
 * Builds two nested boxes for one teaser: the outer keeps the place in the list, the inner carries
 * the content and is what moves and fades. TeaserList first hands over a loader, which gives the
 * outer box its size, then the tile, and then has the loader destroyed. Since only the inner box
 * slides, the outer one holds its position during the animation.
 */
using System.Numerics;
using Source.AssetManagement.Assets;

namespace Source.Core.Teasers;

/// <summary>The place of one teaser in a list: first it holds something that loads, then the tile.</summary>
public sealed class TeaserHolder
{
    private const float SlideWay = 250;

    private readonly string _teaserName;
    private SceneObject? _loader;
    private DefaultTeaser? _defaultTeaser;
    private Tween? _fadeTweener, _positionTweener;

    public TeaserHolder(string teaserName, Teaser teaser, SceneObject? parent)
    {
        (_teaserName, Teaser) = (teaserName, teaser);
        Holder = new SceneObject($"TeaserHolder [{teaserName}]", parent).Box!;
        Animated = new SceneObject("Animated", Holder.SceneObject).Box!;
        Animated.Size = Vector2.Zero;
    }

    public Teaser Teaser { get; }

    /// <summary>Its size is that of the placeholder.</summary>
    public Box Holder { get; }

    /// <summary>What slides when the list appears.</summary>
    public Box Animated { get; }

    public CanvasGroup CGroup => field ??= Animated.SceneObject.GetComponent<CanvasGroup>() ?? Animated.SceneObject.AddComponent<CanvasGroup>();

    public void AddTeaser(DefaultTeaser widget)
    {
        _defaultTeaser = widget;
        widget.SceneObject.Name = _teaserName;
        widget.SceneObject.SetParent(Animated.SceneObject, keepWorldPlace: false);
    }

    public void AddLoader(SceneObject loader)
    {
        _loader = loader;
        loader.Name = "Loader";
        loader.SetParent(Animated.SceneObject, keepWorldPlace: false);
        // The size is set on the outer box, so it outlasts the loader and the place does not
        // collapse when the tile takes over.
        if (loader.Box is { } box) Holder.Size = box.Size;
        loader.SetActive(false);
        // The loader stays hidden until its own pictures have been tried; the result is ignored,
        // so it appears after a failure too. By then the tile may have come and DestroyLoader
        // cleared the field, hence the test inside.
        _ = AssetPreloader.PreloadChildren(loader, includeInactive: true, sendEvent: false, _ =>
        {
            if (_loader.IsAlive()) _loader!.SetActive(true);
        });
    }

    public void StretchToParent()
    {
        Animated.StretchToParent();
        // Reaches the tile only after AddTeaser has stored it.
        _defaultTeaser?.Box.StretchToParent();
    }

    public void DestroyLoader()
    {
        if (_loader.IsAlive()) _loader!.Destroy();
        _loader = null;
    }

    public void DestroyHolder()
    {
        if (Holder.SceneObject.IsAlive()) Holder.SceneObject.Destroy();
    }

    public void PlaySlideAnimation(float duration, float delay)
    {
        if (!Holder.SceneObject.IsAlive()) return;
        CGroup.Alpha = 0;
        Animated.SetAnchorPosX(SlideWay);
        // Tweens of an earlier call would pull against the new start values. With duration 0.3 and
        // delay 0.1 the content waits unseen at 250 for 0.1, then reaches 0 and full opacity at
        // 0.4, swinging slightly past 0 on the way.
        _fadeTweener?.Kill();
        _positionTweener?.Kill();
        _fadeTweener = CGroup.FadeTo(1, duration).SetDelay(delay);
        _positionTweener = Animated.MoveXTo(0, duration).SetDelay(delay).SetEase(Ease.OutBack);
    }
}
