/*
 * Stands for one backend index on the board, reports taps to CollectableManager, and animates its
 * fall and glow. The manager assigns TargetIndex, then calls UpdateByStatus before Fall, since a
 * hidden suitcase does not fall.
 */
using System.Numerics;
using Source.Events.RichSpoils.Network;
using Source.Events.RichSpoils.Scenes.Audio;

namespace Source.Events.RichSpoils.Scenes.GameSceneViews.Collect;

/// <summary>A closed suitcase of the board.</summary>
public sealed class CollectableSuitcase : Component
{
    /// <summary>Seconds in which it falls onto its crate, a little more or less.</summary>
    public const float FallSpeed = 0.5f;

    private const float GlowDuration = 0.3f, LowestFall = 420, HighestFall = 560;

    /// <summary>Names its pictures.</summary>
    public string leather = "ruby";
    public Image? glowEffect;

    private Vector2? _startPosition;

    public event Action<CollectableSuitcase>? OnTapToPick;

    /// <summary>The index that it stands for.</summary>
    public int TargetIndex { get; set; }

    /// <summary>
    /// Remembered at the first read, which must come before Fall moves the box; later falls then
    /// still end at the resting place.
    /// </summary>
    private Vector2 StartPosition => _startPosition ??= Box.AnchoredPosition;
    public Vector2 Middle => StartPosition + new Vector2(0, Box.Size.Y / 2);

    public void Tap() => OnTapToPick?.Invoke(this);

    /// <summary>
    /// An index missing from the state, such as -1, counts as picked and hides the suitcase.
    /// </summary>
    public void UpdateByStatus(DataResponse data) => SceneObject.SetActive(data.StatusOf(TargetIndex) == SuitcaseStatus.Pickable);

    public void Fall()
    {
        if (!SceneObject.ActiveSelf) return;
        var place = StartPosition;
        Box.AnchoredPosition = place with { Y = float.Lerp(LowestFall, HighestFall, Random.Shared.NextSingle()) };
        // Lasts 0.3 to 0.7 seconds, so the suitcases don't all land at once.
        Box.MoveTo(place, FallSpeed + 0.4 * (Random.Shared.NextDouble() - 0.5)).SetEase(Ease.OutQuad).OnComplete(SoundController.PlayRandomCaseDrop);
    }

    public void Glow()
    {
        if (SceneObject.ActiveSelf) glowEffect!.FadeTo(1, GlowDuration).SetEase(Ease.OutQuad).OnComplete(() => glowEffect!.FadeTo(0, GlowDuration).SetEase(Ease.OutQuad));
    }
}
