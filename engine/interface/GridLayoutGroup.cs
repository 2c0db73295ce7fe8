using System.Numerics;

namespace Engine;

public enum GridCorner { UpperLeft, UpperRight, LowerLeft, LowerRight }

public enum GridAxis { Horizontal, Vertical }

public enum GridConstraint { Flexible, FixedColumnCount, FixedRowCount }

/// <summary>Children in cells of one size, filled line by line.</summary>
public class GridLayoutGroup : LayoutGroup
{
    private Vector2 _cell = new(100, 100), _spacing;
    private GridCorner _corner;
    private GridAxis _axis;
    private GridConstraint _constraint;
    private int _count = 2;

    [Authored] public Vector2 CellSize { get => _cell; set => Set(ref _cell, value); }
    [Authored] public Vector2 Spacing { get => _spacing; set => Set(ref _spacing, value); }

    /// <summary>Where the first child lies.</summary>
    [Authored] public GridCorner StartCorner { get => _corner; set => Set(ref _corner, value); }

    /// <summary>Along which axis a line is filled before the next one begins.</summary>
    [Authored] public GridAxis StartAxis { get => _axis; set => Set(ref _axis, value); }
    [Authored] public GridConstraint Constraint { get => _constraint; set => Set(ref _constraint, value); }
    [Authored] public int ConstraintCount { get => _count; set => Set(ref _count, Math.Max(1, value)); }

    protected override LayoutSize Measure(int axis)
    {
        int count = Children.Count, least, most;
        int lines = (count + _count - 1) / _count;
        if (_constraint == GridConstraint.FixedColumnCount) least = most = axis == 0 ? _count : lines;
        else if (_constraint == GridConstraint.FixedRowCount) least = most = axis == 1 ? _count : lines;
        // A free grid would like to be square; how high it is follows from the width it got.
        else if (axis == 0) (least, most) = (1, (int)MathF.Ceiling(MathF.Sqrt(count)));
        else least = most = (count + CellsThatFit(0) - 1) / CellsThatFit(0);
        return new LayoutSize(Length(axis, least) + BothPaddings(axis), Length(axis, most) + BothPaddings(axis));
    }

    protected override void Arrange(int axis)
    {
        // Rows and columns depend on each other, so the places are given when both lengths of the grid are known.
        if (axis == 0)
        {
            foreach (var child in Children) child.Size = _cell;
            return;
        }
        int count = Children.Count;
        if (count == 0) return;
        int columns = CellsAlong(0, count), rows = CellsAlong(1, count);
        bool byRow = _axis == GridAxis.Horizontal;
        int line = byRow ? columns : rows;
        int usedColumns = byRow ? Math.Clamp(columns, 1, count) : Math.Clamp(columns, 1, (count + rows - 1) / rows);
        int usedRows = byRow ? Math.Clamp(rows, 1, (count + columns - 1) / columns) : Math.Clamp(rows, 1, count);
        var start = new Vector2(StartOffset(0, Length(0, usedColumns)), StartOffset(1, Length(1, usedRows)));
        int inLastLine = count % line == 0 ? line : count % line;
        var lastStart = LastLineStart(start, Math.Min(inLastLine, count), byRow ? usedColumns : usedRows);
        for (int i = 0; i < count; i++)
        {
            int column = byRow ? i % line : i / line, row = byRow ? i / line : i % line;
            if (_corner is GridCorner.UpperRight or GridCorner.LowerRight) column = usedColumns - 1 - column;
            if (_corner is GridCorner.LowerLeft or GridCorner.LowerRight) row = usedRows - 1 - row;
            var from = i >= count - inLastLine ? lastStart : start;
            PlaceChild(Children[i], 0, from.X + (_cell.X + _spacing.X) * column, _cell.X);
            PlaceChild(Children[i], 1, from.Y + (_cell.Y + _spacing.Y) * row, _cell.Y);
        }
    }

    /// <summary>Where the last line begins, which may be shorter than the others; a derived grid can align it on its own.</summary>
    /// <param name="cells">How many it has.</param>
    /// <param name="places">How many a full line has; from the right or from below, its last place is the first one filled.</param>
    protected virtual Vector2 LastLineStart(Vector2 start, int cells, int places) => start;

    /// <summary>Length of some cells with their spacing.</summary>
    protected float Length(int axis, int cells) => cells * _cell[axis] + Math.Max(0, cells - 1) * _spacing[axis];

    private int CellsAlong(int axis, int count)
    {
        if (_constraint == GridConstraint.Flexible) return CellsThatFit(axis);
        bool isFixed = _constraint == GridConstraint.FixedColumnCount == (axis == 0);
        return isFixed ? _count : (count + _count - 1) / _count;
    }

    private int CellsThatFit(int axis)
    {
        float step = _cell[axis] + _spacing[axis];
        if (step <= 0) return int.MaxValue / 2;
        return Math.Max(1, (int)MathF.Floor((Box.Size[axis] - BothPaddings(axis) + _spacing[axis] + 0.001f) / step));
    }
}
