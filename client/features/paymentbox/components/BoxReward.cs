/*
 * Lets the rewards fly out of the box along a curve. BoxReward stores its reward and starts the
 * CurvedAnimator beside it. That one holds the start pose until it plays; then OnFrame counts the
 * time and Apply sets the pose, until the end pose is set exactly.
 */
using System.Numerics;

namespace Source.Features.PaymentBox.Components;

/// <summary>Moves its object along a curve, and lets it grow and turn on the way.</summary>
public sealed class CurvedAnimator : Component
{
    private static readonly Vector3 TargetScale = new(0.5f, 0.5f, 1);

    public Curve curve = Ease.Linear;

    /// <summary>Seconds; the second one is waited for each object that stands before this one.</summary>
    public float duration = 1, successiveDelay;
    public bool fadeIn;
    public Vector3 startScale = Vector3.One, startRotation;
    public Vector2 start, mid, end;

    private float _elapsed;
    private bool _isPlaying;

    protected override void OnCreate() => Initialize();

    public void Initialize()
    {
        (_elapsed, _isPlaying) = (0, false);
        SetAlpha(0);
        (Box.AnchoredPosition, Box.LocalScale, Box.LocalRotation) = (start, startScale, startRotation);
    }

    public void Play()
    {
        // With a successiveDelay of 0.2, the third sibling has index 2 and starts after 0.4
        // seconds.
        if (successiveDelay > 0) Play(successiveDelay * SceneObject.SiblingIndex);
        else
        {
            Initialize();
            _isPlaying = true;
        }
    }

    public void Play(float delay)
    {
        Initialize();
        this.DelayAction(() => _isPlaying = true, delay);
    }

    protected override void OnFrame()
    {
        if (!_isPlaying) return;
        _elapsed += (float)Time.Delta;
        // A duration of 0 goes straight to the end pose, so the division below never meets zero.
        if (_elapsed < duration)
        {
            float way = _elapsed / duration;
            // Time is multiplied by the curve: halfway on a linear curve gives 0.5 * 0.5 = 0.25, a
            // slower start than the curve alone.
            Apply(way * curve.At(way));
            return;
        }
        _isPlaying = false;
        SetAlpha(1);
        (Box.AnchoredPosition, Box.LocalScale, Box.LocalRotation) = (end, TargetScale, Vector3.Zero);
    }

    private void Apply(float part)
    {
        float way = Math.Clamp(part, 0, 1);
        // A quadratic Bézier curve: mid pulls the path towards it but is not normally touched.
        // Only the position uses the clamped value, so a curve that overshoots shows in scale and
        // rotation.
        Box.AnchoredPosition = Vector2.Lerp(Vector2.Lerp(start, mid, way), Vector2.Lerp(mid, end, way), way);
        Box.LocalScale = startScale + (TargetScale - startScale) * part;
        Box.LocalRotation = startRotation * (1 - part);
        SetAlpha(part);
    }

    private void SetAlpha(float alpha)
    {
        if (fadeIn && GetComponent<CanvasGroup>() is { } group) group.Alpha = alpha;
    }
}

/// <summary>One of the things that fly out of the box.</summary>
[Requires(typeof(CurvedAnimator))]
public sealed class BoxReward : RewardItem
{
    public void Initialize(RewardHelper.Reward? reward)
    {
        if (reward == null)
        {
            Log.Print("reward is null");
            return;
        }
        Reward = reward;
        var animator = GetComponent<CurvedAnimator>()!;
        animator.Initialize();
        animator.Play();
    }
}
