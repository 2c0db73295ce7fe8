using System.Numerics;

namespace Source.Components.Particles;

/// <summary>Things are thrown up and fall to the holder's lower edge on both sides.</summary>
public sealed class FountainAnimation : AnimatorEngine
{
    // Files may set it; nothing depends on it.
    public bool customDimension;

    /// <summary>How far from the start they may begin: to the left and below, and to the right and above.</summary>
    public Vector2 spawnArea;

    /// <summary>How wide they fly, and how high the middle of their way lies.</summary>
    public Vector2 dimension = new(400, 500), dimensionPadding = Vector2.One;

    /// <summary>They start at <see cref="startPos"/>.</summary>
    public bool useTransforms = true;
    public Box? startPos;

    protected override void OnPoolFilled(List<AnimationParticle> particles) => TurnAtRandom(particles);

    protected override void InitializeParticle(AnimationParticle particle)
    {
        particle.BurstArea = spawnArea;
        particle.Initialize(speedRange, moveEase, noiseAmount);
    }

    protected override void SimulateParticle(AnimationParticle particle) => particle.UpdateParticle(particle.IsFresh ? NewPath() : particleData);

    /// <summary>Up from the start and down to the lower edge, on the side to which the way leads.</summary>
    private ParticleData NewPath()
    {
        var data = particleData;
        var middle = data.positionData.a;
        var area = HolderDimension;
        float x = middle.X + dimension.X * dimensionPadding.X * Between(-0.5f, 0.5f);
        float end = x < middle.X ? Between(-area.X / 2, middle.X) : x > middle.X ? Between(middle.X, area.X / 2) : x;
        data.interpolatePosition = InterpolationType.Quadratic;
        data.positionData = new Vector3Interpolation(
            useTransforms && startPos != null ? PlaceOf(startPos) : middle,
            new Vector3(x, dimension.Y * dimensionPadding.Y + middle.Y, 0),
            new Vector3(end, -area.Y / 2, 0),
            default);
        return data;
    }
}
