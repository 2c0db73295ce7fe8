using System.Numerics;

namespace Source.Components.Particles;

/// <summary>Things fly one after the other along a path, to the wallet for example.</summary>
public sealed class ParticlesEmitter : AnimatorEngine
{
    /// <summary>How far from the start they may begin: to the left and below, and to the right and above.</summary>
    public Vector2 burstArea;

    /// <summary>The path leads through these; one that is missing stands for the middle of the holder.</summary>
    public bool useTransforms = true;
    public Box? posA, posB, posC, posD;

    protected override void OnPoolFilled(List<AnimationParticle> particles) => TurnAtRandom(particles);

    protected override void InitializeParticle(AnimationParticle particle)
    {
        particle.BurstArea = burstArea;
        particle.Initialize(speedRange, moveEase, noiseAmount);
    }

    protected override void SimulateParticle(AnimationParticle particle) => particle.Simulate(particleData);

    // ---- a new path also bends the way of those in flight

    public override void Play()
    {
        TakePointsFromTransforms();
        base.Play();
    }

    public void Play(Vector2 startPosition, Vector2 midPosition)
    {
        TakePointsFromTransforms();
        (particleData.positionData.a, particleData.positionData.b) = (new Vector3(startPosition, 0), new Vector3(midPosition, 0));
        base.Play();
    }

    public void Play(Vector2 startPosition, Vector2 midPosition1, Vector2 midPosition2)
    {
        TakePointsFromTransforms();
        particleData.positionData.c = new Vector3(midPosition2, 0);
        (particleData.positionData.a, particleData.positionData.b) = (new Vector3(startPosition, 0), new Vector3(midPosition1, 0));
        base.Play();
    }

    public void Play(Vector2 startPosition, Vector2 midPosition1, Vector2 midPosition2, Vector2 endPosition) =>
        Play(new Vector3Interpolation(new(startPosition, 0), new(midPosition1, 0), new(midPosition2, 0), new(endPosition, 0)));

    public void Play(Vector3Interpolation interpolation)
    {
        particleData.positionData = interpolation;
        base.Play();
    }

    public void PlayAndRotate(Vector3Interpolation interpolation, Vector3Interpolation rotation)
    {
        particleData.rotationData = rotation;
        Play(interpolation);
    }

    public void PlayFrom(Vector2 startPosition)
    {
        TakePointsFromTransforms();
        particleData.positionData.a = new Vector3(startPosition, 0);
        base.Play();
    }

    /// <summary>Without a kind of path there is no end, and nothing plays.</summary>
    public void PlayTowards(Vector2 endPosition)
    {
        TakePointsFromTransforms();
        var end = new Vector3(endPosition, 0);
        switch (particleData.interpolatePosition)
        {
            case InterpolationType.Lerp: particleData.positionData.b = end; break;
            case InterpolationType.Quadratic: particleData.positionData.c = end; break;
            case InterpolationType.Cubic: particleData.positionData.d = end; break;
            default: return;
        }
        base.Play();
    }

    private void TakePointsFromTransforms()
    {
        if (useTransforms) particleData.positionData = new Vector3Interpolation(PlaceOf(posA), PlaceOf(posB), PlaceOf(posC), PlaceOf(posD));
    }
}
