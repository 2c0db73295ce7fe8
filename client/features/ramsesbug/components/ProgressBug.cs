/*
 * Shows one bug either as a percentage counting upwards or as the collected picture with its
 * arrival animation. Setting Progress drives both, since a value of 1 or more also sets Collected.
 * Collected restarts the arrival only when it turns from false to true.
 */
namespace Source.Events.RamsesBug.Components;

/// <summary>A bug that the player has, or how near it is.</summary>
public sealed class ProgressBug : Component
{
    private const double CountTime = 0.5;

    /// <summary>The collected one, with the animation that brings it.</summary>
    public SceneObject? bug;
    public SkinableText? percent;

    public event Action? onAnimationComplete;

    private float _progress;
    private bool _collected;
    private Tween? _counting;

    private Tween? Arrival => field ??= bug!.GetComponent<TweenAnimation>()?.Tween?.OnComplete(() => onAnimationComplete?.Invoke());

    public float Progress
    {
        get => _progress;
        set
        {
            // Read before the field changes, so the count starts from the old share: from 0.4 to
            // 1.2 the field becomes 1 and the label runs from 40 to 99.
            int before = _progress.ToPercentRound();
            _progress = Math.Clamp(value, 0, 1);
            Collected = value >= 1;
            _counting?.Kill();
            // The picture says the rest.
            _counting = TavoUtils.NumberStreamEffect(before, value >= 1 ? 99 : _progress.ToPercentRound(), CountTime, now =>
            {
                if (this.IsAlive()) percent?.Value = ((int)now).ToPercentText();
            });
        }
    }

    public bool Collected
    {
        get => _collected;
        set
        {
            // Repeated updates with the same value must not play the arrival again.
            if (_collected == value) return;
            _collected = value;
            bug!.SetActive(value);
            if (value) Arrival?.Restart();
        }
    }

    public void CompleteWithoutAnimation()
    {
        Collected = true;
        Arrival?.Complete();
    }

    protected override void OnDestroy() => _counting?.Kill();
}
