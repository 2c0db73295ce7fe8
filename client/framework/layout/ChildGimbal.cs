using System.Numerics;
using Source.Components.Layout;

namespace Source.Components.UI;

/// <summary>Stays upright, or in its place, while its parent turns and moves.</summary>
public sealed class ChildGimbal : Companion
{
    public ChildGimbal() : base(-1) => rotation = true;

    protected override Vector3 TurnOf(Transform thing) => thing.Rotation;
    protected override void Turn(Vector3 by) => Transform.Rotation += by;
}
