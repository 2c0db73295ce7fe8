/*
 * Plays a burst of earth at a tile and returns itself to its pool when the animation ends, so
 * Initialize must come before the first Play.
 */
using System.Numerics;

namespace Source.Events.DinoDigger.Components;

/// <summary>Earth and grass that fly up where a tile opens.</summary>
[Requires(typeof(SkinableSpriteSheetAnimator))]
public sealed class PuffAnimation : Component
{
    private PrefabPool<PuffAnimation>? _pool;

    public void Initialize(PrefabPool<PuffAnimation> pool)
    {
        // A pooled puff comes here at each use; a second handler would dispose of it twice.
        if (_pool != null) return;
        _pool = pool;
        GetComponent<SkinableSpriteSheetAnimator>()!.onAnimationFinished.Add(Dispose);
    }

    public void Play(float x, float y)
    {
        Box!.AnchoredPosition = new Vector2(x, y);
        SceneObject.SetActive(true);
        GetComponent<SkinableSpriteSheetAnimator>()!.Animate();
    }

    public void Dispose() => _pool?.Dispose(this);
}
