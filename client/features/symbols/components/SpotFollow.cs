namespace Source.Features.Symbols.Components;

/// <summary>A spotlight that keeps pointing at something, wherever that goes. Its light falls downwards.</summary>
public sealed class SpotFollow : Component
{
    public Transform? spot;

    protected override void OnFrame()
    {
        if (spot == null) return;
        var way = spot.Position - Transform.Position;
        Transform.Rotation = Transform.Rotation with { Z = MathF.Atan2(way.Y, way.X) * 180 / MathF.PI + 90 };
    }
}

/// <summary>Arranges its layout once more after the first frame, when all that it holds knows its size.</summary>
public sealed class LayoutFixer : Component
{
    protected override void OnStart() => StartRoutine(Fix());

    private IEnumerator<Wait> Fix()
    {
        yield return Wait.Frame;
        Layout.MarkForRebuild(SceneObject);
    }
}
