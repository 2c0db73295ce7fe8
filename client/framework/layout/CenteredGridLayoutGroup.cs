using System.Numerics;

namespace Source.Components.Layout;

/// <summary>A grid whose last line, when it is not full, is aligned on its own: one thing too many stands in the middle.</summary>
public sealed class CenteredGridLayoutGroup : GridLayoutGroup
{
    protected override Vector2 LastLineStart(Vector2 start, int cells, int places)
    {
        int axis = StartAxis == GridAxis.Horizontal ? 0 : 1;
        start[axis] = StartOffset(axis, Length(axis, cells));
        bool fromTheEnd = axis == 0 ? StartCorner is GridCorner.UpperRight or GridCorner.LowerRight : StartCorner is GridCorner.LowerLeft or GridCorner.LowerRight;
        if (fromTheEnd) start[axis] -= (places - cells) * (CellSize[axis] + Spacing[axis]);
        return start;
    }
}
