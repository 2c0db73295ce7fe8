using System.Numerics;

namespace Source.Events.TreasureQuest.Components;

/// <summary>The way with its numbered fields, the token on it, and the treasure at its end.</summary>
public sealed class GameMap : ScenePanel
{
    /// <summary>Seconds: a jump, and how long the last field is looked at.</summary>
    private const double Jump = 0.36, Stay = 0.7;

    /// <summary>The token's foot stands a little above the middle of a field.</summary>
    private static readonly Vector2 Foot = new(0, 4);

    private readonly List<Tween> _steps = [];
    private int _stage;

    public SceneObject? fields;
    public Figure? player, chest;
    public DefaultButton? openTreasureBtn;
    public AudioController? sounds;

    /// <summary>How the map lies, and where the token waits, while the treasure is open.</summary>
    public Vector2 treasurePosition, besideTreasure;
    public float treasureScale = 1;

    private List<Field> Fields => field ??= fields!.GetComponentsInChildren<Field>();

    /// <summary>None for a number off this board.</summary>
    private Field? FieldAt(int number) => number >= 0 && number < Fields.Count ? Fields[number] : null;

    public void UpdatePlayerPosition(int field)
    {
        if (FieldAt(field) is { } here) MovePlayer(here.Box.AnchoredPosition + Foot, 0);
    }

    /// <summary>Jumps from field to field, and looks round on the last one.</summary>
    public void StartJumpSequence(IReadOnlyList<int> way, Action onReached) => StartRoutine(JumpAlong(way, onReached));

    private IEnumerator<Wait> JumpAlong(IReadOnlyList<int> way, Action onReached)
    {
        Field? reached = null;
        var jumpType = JumpType.Normal;
        for (int i = 0; i < way.Count; i++)
        {
            if (FieldAt(way[i]) is not { } next) continue;
            jumpType = CalculateJumpType(way, i);
            player!.Play("jump");
            MovePlayer(next.Box.AnchoredPosition + Foot, Jump);
            yield return Wait.Seconds(Jump);
            next.OnEnterField(sounds);
            reached = next;
        }
        reached?.OnStayField(jumpType, sounds);
        yield return Wait.Seconds(Stay);
        onReached();
    }

    public static JumpType CalculateJumpType(IReadOnlyList<int> way, int index) =>
        index == 0 ? JumpType.Normal
        : way[index] > way[index - 1] + 1 ? JumpType.JumpUp
        : way[index] < way[index - 1] ? JumpType.JumpDown
        : JumpType.Normal;

    private void MovePlayer(Vector2 place, double seconds)
    {
        foreach (var step in _steps) step.Kill();
        _steps.Clear();
        if (seconds > 0) _steps.Add(player!.Box.MoveTo(place, seconds).SetEase(Ease.InOutSine));
        else player!.Box.AnchoredPosition = place;
    }

    // ---- the treasure

    /// <summary>Each stage has a chest of its own.</summary>
    public void ShowStage(int stage)
    {
        if (_stage == stage) return;
        _stage = stage;
        _ = chest!.DressAsync($"treasurequest/chest{stage}");
    }

    public void SetMapAsOpen()
    {
        GoTo(treasurePosition, treasureScale);
        MovePlayer(besideTreasure, duration);
        chest!.Play("open");
        openTreasureBtn!.Interactable = true;
    }

    public void SetMapAsIdle()
    {
        chest!.Play("idle");
        openTreasureBtn!.Interactable = false;
    }
}
