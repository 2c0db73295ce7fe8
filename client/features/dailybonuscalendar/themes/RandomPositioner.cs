namespace Source.Events.DailyBonusCalendar.Themes.Halloween;

/// <summary>Puts a decoration somewhere else each time it appears.</summary>
public sealed class RandomPositioner : Component
{
    /// <summary>So far it may stand from its own place.</summary>
    public int xShiftUp, yShiftUp, xShiftDown, yShiftDown;

    private System.Numerics.Vector3? _place;

    protected override void OnEnable()
    {
        var place = _place ??= Transform.LocalPosition;
        Transform.LocalPosition = new System.Numerics.Vector3(place.X + Shift(xShiftDown, xShiftUp), place.Y + Shift(yShiftDown, yShiftUp), 0);
    }

    private static int Shift(int down, int up) => down < up ? Random.Shared.Next(down, up) : down;
}
