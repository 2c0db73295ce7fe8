/*
 * Turns a progress number into a pile of chip images, and decorates the pile of whoever leads.
 * Initialize builds the first chips at once, then UpdateStack may be called each frame and lets
 * just the missing ones fall. Both go through AddChips, which keeps _nextPos, the place of the
 * chip to come. Clear empties the pile but leaves _nextPos alone, so Initialize has to come before
 * chips are added again.
 */
using System.Numerics;

namespace Source.Events.HighrollerDuel.Components;

/// <summary>A tower of chips that shows how far somebody is. It only ever grows.</summary>
public sealed class ChipsStack : Component
{
    private const float PercentOfAChip = 4.5f, LeastSparks = 4, MostSparks = 10;
    private const double Beat = 0.15, CrownTime = 0.25;

    /// <summary>Where the lowest chip lies. Each further one lies higher by "offsetY" and off the middle by "offsetX", from x to y.</summary>
    public Vector2 startPos, offsetX, offsetY;

    /// <summary>Where chips appear that fall.</summary>
    public Vector2 fallingPos;
    public float fallingDuration = 0.25f;
    public Curve fallingCurve = Ease.InQuad;
    public Image? chipsPrefab;

    /// <summary>Round the tower of whoever is ahead, and what he wears.</summary>
    public ParticleEmitter? particles;
    public Box? crown;

    private readonly List<Image> _spawnedChips = [];
    private Vector2 _nextPos;

    /// <summary>A chip has fallen onto any of the towers.</summary>
    public static event Action? OnChipsAdded;

    public int Amount => _spawnedChips.Count;

    /// <summary>
    /// The field is set before UpdateParticles runs, since that returns at once while hidden. Chips
    /// added in the meantime are therefore made up for when the decoration appears.
    /// </summary>
    public bool ParticlesVisibility
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            particles?.SceneObject.SetActive(value);
            crown?.SceneObject.SetActive(value);
            UpdateParticles();
        }
    }

    public void Initialize(long startProgress)
    {
        Clear();
        _nextPos = startPos;
        for (int missing = CountFor(startProgress); missing > 0; missing--) AddChips(false, 0);
    }

    /// <summary>
    /// The extra one gives a tower to somebody at 0 too. Progress 3 gives 3 / 4.5 = 0.67, rounded
    /// to 1, so 2 chips; progress 100 gives 22.2, so 23.
    /// </summary>
    private static int CountFor(long progress) => (int)MathF.Round(progress / PercentOfAChip) + 1;

    public void UpdateStack(long progress)
    {
        // Chips count as soon as they are created, not when they land, so the next frame doesn't
        // add them again. A negative number skips the loop. Three missing chips start at 0, 0.15
        // and 0.3 seconds.
        int missing = CountFor(progress) - Amount;
        for (int i = 0; i < missing; i++) AddChips(true, i * Beat);
    }

    public void AddChips(bool withFallingAnimation, double delay)
    {
        var chip = chipsPrefab!.Copy(SceneObject);
        _spawnedChips.Add(chip);
        if (withFallingAnimation) Drop(chip, delay);
        else chip.Box.AnchoredPosition = _nextPos;
        // Computed after the chip has taken the old place. The height adds up, while the sideways
        // shift starts from startPos each time, so the tower doesn't wander off.
        _nextPos = new Vector2(startPos.X + Between(offsetX), _nextPos.Y + Between(offsetY));
        UpdateParticles();
    }

    private void Drop(Image chip, double delay)
    {
        if (chip.GetComponent<CanvasGroup>() is { } group)
        {
            group.Alpha = 0;
            group.FadeTo(1, fallingDuration).SetDelay(delay);
        }
        if (chip.GetComponent<ImageFX>() is { } light) chip.DelayAction(light.Play, delay);
        chip.Box.AnchoredPosition = fallingPos;
        chip.Box.MoveTo(_nextPos, fallingDuration).SetEase(fallingCurve).SetDelay(delay).OnComplete(() => OnChipsAdded.InvokeEach());
    }

    private static float Between(Vector2 range) => range.X + (range.Y - range.X) * Random.Shared.NextSingle();

    private void UpdateParticles()
    {
        if (!ParticlesVisibility) return;
        crown?.MoveYTo(_nextPos.Y, CrownTime);
        if (particles == null) return;
        // Reckons with the upper end of the random step, so this is an estimate and not the true
        // height of the pile.
        float height = offsetY.Y * Amount;
        particles.SceneObject.SiblingIndex = Math.Max(0, SceneObject.Children.Count - 2);
        particles.Box.AnchoredPosition = new Vector2(startPos.X, startPos.Y + height / 2);
        particles.Box.SetSize(1, height);
        // One chip gives a rate of 4; from seven chips on it stays at 10.
        particles.Rate = Math.Clamp(Amount + 3, LeastSparks, MostSparks);
    }

    public void Clear()
    {
        foreach (var chip in _spawnedChips) chip.SceneObject.Destroy();
        _spawnedChips.Clear();
        ParticlesVisibility = false;
    }
}
