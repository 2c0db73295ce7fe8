namespace Source.Components.Particles;

/// <summary>Things fall through the holder, from above its upper edge to below its lower one.</summary>
public sealed class FallingAnimation : AnimatorEngine
{
    /// <summary>How much higher they start, in their own heights.</summary>
    public float heightOffset = 0.5f;

    protected override void InitializeParticle(AnimationParticle particle)
    {
        particle.Initialize(speedRange, moveEase, noiseAmount, heightOffset);
        particle.RandomRotation();
        particle.AssignSpritesheetAnimationFpsRange(Random.Next(20, 30));
    }

    protected override void SimulateParticle(AnimationParticle particle) => particle.Simulate(particleData);
}
