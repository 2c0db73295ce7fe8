/*
 * Finds the fields, numbers them and moves the token over them. Initialize has to run first, for
 * until then the list is empty and each number counts as off the board. A state is shown by
 * placing the token at once, a throw by a routine that hops from field to field and then calls
 * back.
 */
using Source.Events.TreasureQuest.Network;

namespace Source.Events.TreasureQuest.Components.Map.Fields;

/// <summary>The fields in the order of their numbers, and the token that hops along them.</summary>
public sealed class FieldsController : Component
{
    /// <summary>Seconds in which the token looks round on its new field.</summary>
    private const double Stay = 0.7;

    public Player? player;

    private List<Field> _fields = [];

    public void Initialize()
    {
        _fields = SceneObject.GetComponentsInChildren<Field>();
        foreach (var (i, field) in _fields.Index()) field.Initialize(i);
    }

    public void UpdatePlayerPosition(int number)
    {
        if (FieldAt(number) is not { } here) return;
        player!.SetPosition(here.Position);
        here.PlayAmbient();
    }

    /// <summary>None for a number off this board.</summary>
    private Field? FieldAt(int number) => number >= 0 && number < _fields.Count ? _fields[number] : null;

    public void StartJumpSequence(IEnumerable<FieldPosition> movement, Action onCompleted) =>
        StartRoutine(Jump([.. movement.Select(step => step.NewFieldPosition)], onCompleted));

    private IEnumerator<Wait> Jump(int[] way, Action onCompleted)
    {
        Field? reached = null;
        var jumpType = JumpType.Normal;
        for (int i = 0; i < way.Length; i++)
        {
            // A number off the board is passed over without a hop, yet the next step is still
            // compared with it.
            if (FieldAt(way[i]) is not { } next) continue;
            jumpType = CalculateJumpType(way, i);
            player!.JumpTo(next.Position);
            yield return Wait.Seconds(player.stepDuration);
            next.OnEnterField();
            reached = next;
        }
        // Null when no hop was made; the pause and the callback follow all the same, so the caller
        // is not left waiting.
        reached?.OnStayField(jumpType);
        yield return Wait.Seconds(Stay);
        onCompleted();
    }

    /// <summary>
    /// For the way 4, 5, 9, 7 the types are Normal, Normal, JumpUp (9 &gt; 5 + 1) and JumpDown (7
    /// &lt; 9). The first step has nothing before it to compare with.
    /// </summary>
    public static JumpType CalculateJumpType(IReadOnlyList<int> way, int index) =>
        index == 0 ? JumpType.Normal
        : way[index] > way[index - 1] + 1 ? JumpType.JumpUp
        : way[index] < way[index - 1] ? JumpType.JumpDown
        : JumpType.Normal;
}
