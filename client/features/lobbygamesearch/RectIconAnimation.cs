using System.Numerics;

namespace Source.Features.LobbyGameSearch;

/// <summary>Why icons come: the search opened, a query was written, or the house recommends.</summary>
public enum RectIconAnimations { OnEnter, OnSearch, OnRecommended }

public sealed record RectIconAnimationData
{
    public float duration = 0.3f;
    public Ease ease = Ease.OutQuad;
}

/// <summary>Brings an icon to its place, one after the other. However it ends, the icon is at rest then.</summary>
public sealed class RectIconAnimation : Component
{
    private const double EnterStep = 0.03, SearchStep = 0.05;
    private const float SearchWay = -200;

    /// <summary>What moves.</summary>
    public Box? animated;
    public RectIconAnimationData enterAnimation = new(), recommendedAnimation = new(), searchAnimation = new();

    private readonly List<Tween> _currentTweenList = [];

    /// <summary>The place in the world from which recommended games come.</summary>
    public Vector3 RecommendedStartPos { get; set; }

    private CanvasGroup? Group => field ??= animated?.SceneObject.GetComponent<CanvasGroup>();

    /// <param name="place">In the list on show: later ones wait longer.</param>
    public void PlayAnimation(RectIconAnimations kind, int place)
    {
        KillCurrentAnimation();
        switch (kind)
        {
            case RectIconAnimations.OnEnter:
                Come(enterAnimation, EnterStep * place, new Vector3(0, 0, 1), null);
                break;
            case RectIconAnimations.OnSearch:
                Come(searchAnimation, SearchStep * place, new Vector3(0, 1, 1), new Vector2(0, SearchWay));
                break;
            default:
                var start = RecommendedStartPos.CalculateRelativeAnchoredPos(Box, SceneObject.Scene?.GetSceneController()?.Camera);
                Come(recommendedAnimation, recommendedAnimation.duration / 3 * place, new Vector3(0.25f, 0.25f, 1), start);
                break;
        }
    }

    private void Come(RectIconAnimationData data, double delay, Vector3 size, Vector2? from)
    {
        if (animated == null) return;
        if (from is { } start) Add(animated.MoveTo(Vector2.Zero, data.duration).From(start).SetEase(data.ease).SetDelay(delay));
        Add(animated.ScaleTo(Vector3.One, data.duration).From(size).SetEase(data.ease).SetDelay(delay));
        if (Group != null) Add(Group.FadeTo(1, data.duration).From(0).SetDelay(delay));
    }

    private void Add(Tween tween) => _currentTweenList.Add(tween);

    public void KillCurrentAnimation()
    {
        if (_currentTweenList.Count == 0) return;
        foreach (var tween in _currentTweenList) tween.Kill();
        _currentTweenList.Clear();
        ResetAnimated();
    }

    public void ResetAnimated()
    {
        if (animated == null) return;
        animated.AnchoredPosition = Vector2.Zero;
        (animated.LocalScale, animated.LocalRotation) = (Vector3.One, Vector3.Zero);
        Group?.Alpha = 1;
    }

    protected override void OnDisable() => KillCurrentAnimation();
}
