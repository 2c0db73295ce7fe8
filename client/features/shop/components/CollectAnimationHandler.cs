/*
 * Sends particles from a clicked card to the chips wallet along a bent path. The instance created
 * last registers itself in a static field, so a card can call PlayCollectAnimation without a
 * reference to it. The emitter's start and completion are passed on as static events, which
 * outlive the instance, so listeners must unsubscribe themselves.
 */
using System.Numerics;
using Source.Components.Particles;

namespace Source.Features.Shop.Components;

/// <summary>Lets chips fly from a card of the shop to the wallet.</summary>
[Requires(typeof(ParticlesEmitter))]
public sealed class CollectAnimationHandler : Component
{
    private static CollectAnimationHandler? _current;

    public Box? chipsWallet;

    /// <summary>How far the path is bent.</summary>
    public Vector2 animationWidth;

    private ParticlesEmitter? _emitter;

    public static event Action? OnCollectStart, OnCollectComplete;

    protected override void OnCreate()
    {
        _current = this;
        _emitter = GetComponent<ParticlesEmitter>();
        _emitter!.onStart.Add(static () => OnCollectStart?.Invoke());
        _emitter.onComplete.Add(static () => OnCollectComplete?.Invoke());
    }

    /// <summary>Only its own: another shop may be open already.</summary>
    protected override void OnDestroy()
    {
        if (_current == this) _current = null;
    }

    /// <returns>Whether anything flies.</returns>
    public static bool PlayCollectAnimation(Box targetItem)
    {
        // Without a living handler, or with its holder or wallet unset, nothing is played and the
        // caller gets false.
        if (_current is not { _emitter: { holder: { } holder } emitter, chipsWallet: { } wallet } handler) return false;
        var camera = handler.SceneObject.Scene?.GetSceneController()?.Camera;
        Vector2 start = targetItem.Position.CalculateRelativeAnchoredPos(holder, camera), end = wallet.Position.CalculateRelativeAnchoredPos(holder, camera);
        // Width (100, 50) gives a bend of (100, -50), or (-100, 50) when the start is not right of
        // the holder.
        var bend = handler.animationWidth * new Vector2(1, -1);
        if (start.X <= holder.AnchoredPosition.X) bend = -bend;
        emitter.Play(start, start + bend, end - bend, end);
        return true;
    }
}
