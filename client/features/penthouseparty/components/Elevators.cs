using System.Numerics;

namespace Source.Events.PenthouseParty.Components;

/// <summary>The shaft: two cabins take turns, so that it seems endless, and the hand above the door follows.</summary>
public sealed class Elevators : Component
{
    private const double BaseMoveTweenDuration = 1;
    private const float ElevatorHeight = 347;

    /// <summary>The hand stands on the left for the ground and on the right for the highest floor of its scale.</summary>
    private const float GroundAngle = 168, TopAngle = 12, TopFloor = 15;

    public Elevator? elevator01, elevator02;
    public Transform? hand;

    private Elevator? _activeElevator, _inactiveElevator;
    private float _interpolatedY;

    /// <summary>The cabin in view.</summary>
    public Elevator ActiveElevator => _activeElevator ??= elevator01!;
    private Elevator InactiveElevator => _inactiveElevator ??= elevator02!;

    /// <summary>One floor up.</summary>
    public Sequence GetMoveUpTween(int startLevel)
    {
        var ride = Ride(up: true, BaseMoveTweenDuration).SetEase(Ease.InOutQuad)
            .OnStart(() =>
            {
                Prepare(startLevel + 1, ElevatorHeight);
                Point(startLevel + 1, BaseMoveTweenDuration);
            })
            .OnComplete(SwapFocusAndUnfocused);
        return Paused(ride);
    }

    /// <summary>Past every floor to the ground, in a second however high it was.</summary>
    public Sequence GetMoveDownTween(int startLevel)
    {
        int floors = Math.Abs(startLevel), passed = 0;
        var ride = Ride(up: false, BaseMoveTweenDuration / floors).SetEase(Ease.Linear).SetLoops(floors)
            .OnStart(() =>
            {
                Prepare(startLevel - 1, -ElevatorHeight);
                Point(0, BaseMoveTweenDuration);
            })
            .OnLoop(() =>
            {
                SwapFocusAndUnfocused();
                // Behind the ground floor nothing comes.
                if (++passed < floors) Prepare(startLevel - passed - 1, -ElevatorHeight);
            });
        return Paused(ride);
    }

    private Tween<float> Ride(bool up, double seconds) => Tween.Count(0, ElevatorHeight, seconds, y =>
    {
        _interpolatedY = y;
        MoveElevators(up);
    });

    private static Sequence Paused(Tween ride)
    {
        var sequence = new Sequence().Append(ride);
        sequence.Pause();
        return sequence;
    }

    /// <summary>The cabin that comes next waits with its doors shut.</summary>
    private void Prepare(int level, float y)
    {
        InactiveElevator.Shut();
        InactiveElevator.SetLevelIndependent(level);
        Place(InactiveElevator, y);
    }

    public void MoveElevators(bool up)
    {
        int side = up ? -1 : 1;
        Place(ActiveElevator, side * _interpolatedY);
        Place(InactiveElevator, side * (_interpolatedY - ElevatorHeight));
    }

    private static void Place(Elevator elevator, float y) => elevator.Box.AnchoredPosition = new Vector2(0, y);

    public void SwapFocusAndUnfocused()
    {
        (_activeElevator, _inactiveElevator) = (InactiveElevator, ActiveElevator);
        _interpolatedY = 0;
        Place(ActiveElevator, 0);
    }

    /// <summary>Turns the hand to a floor.</summary>
    public void Point(int level, double seconds) =>
        hand?.RotateTo(new Vector3(0, 0, GroundAngle + (TopAngle - GroundAngle) * Math.Min(level / TopFloor, 1)), seconds);
}
