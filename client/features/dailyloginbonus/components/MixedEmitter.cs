/*
 * Hands its own particle list to a ParticlesEmitter and starts the flight 0.1 s later; HomePage
 * uses it when a day brings both chips and jokers.
 */
using Source.Components.Particles;

namespace Source.Features.DailyLoginBonus.Components;

/// <summary>Lets chips and jokers fly together.</summary>
public sealed class MixedEmitter : Component
{
    public ParticlesEmitter? animator;
    public List<AnimationParticle> particles = [];

    public ParticlesEmitter Animator => animator!;

    public void PlayAndRotate(Vector3Interpolation interpolation, Vector3Interpolation rotation)
    {
        Animator.InjectParticles(particles);
        this.DelayAction(() => Animator.PlayAndRotate(interpolation, rotation), 0.1);
    }
}
