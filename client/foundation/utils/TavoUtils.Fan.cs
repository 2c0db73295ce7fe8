using System.Numerics;

namespace Source.Utils;

public static partial class TavoUtils
{
    private static readonly IEasing FanCurve = new InSinEasing();

    /// <summary>What the last item of a fan gets; the first one gets the same with the opposite turn.</summary>
    public class FanProperties(Vector3 rotation, Vector3 position, Vector3 scale)
    {
        public Vector3 Rotation = rotation, Position = position, Scale = scale;

        /// <summary>Replace what the item has instead of adding to it.</summary>
        public bool OverrideRotation, OverridePosition, OverrideScale;
    }

    /// <summary>Places item i of n like a card of a hand.</summary>
    public static void FanTransform(Transform item, int i, int n, FanProperties fan)
    {
        // From -1 for the first item to 1 for the last; a single one lies in the middle.
        float place = n == 1 ? 0 : 2f * i / (n - 1) - 1;
        float distance = MathF.Abs(place);
        var position = FanCurve.Calculate(distance) * fan.Position;
        var scale = distance * fan.Scale;
        var rotation = place * fan.Rotation;
        item.LocalPosition = fan.OverridePosition ? position : item.LocalPosition + position;
        item.LocalScale = fan.OverrideScale ? scale : item.LocalScale + scale;
        item.Rotation = fan.OverrideRotation ? rotation : item.Rotation + rotation;
    }
}
