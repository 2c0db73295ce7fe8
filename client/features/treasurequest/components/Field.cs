using System.Numerics;
using Source.Events.TreasureQuest.Components.Audio;

namespace Source.Events.TreasureQuest.Components.Map.Fields;

/// <summary>How the token came to a field: by a step, down the snake, up a ladder.</summary>
public enum JumpType { Normal = 0, JumpDown = 1, JumpUp = 2 }

/// <summary>How a field lights up when the token stops there.</summary>
public enum FieldBlink { None = 0, Normal = 1, Green = 2, Red = 3, Gold = 4 }

/// <summary>A slab of the way.</summary>
public sealed class Field : Component
{
    /// <summary>Has a clip for each kind of blink.</summary>
    public Figure? graphic;
    public SkinableText? indexTxt;
    public FieldBlink blink;
    public WalkSfx walkSfx = WalkSfx.Jungle;
    public SfxNames ambient = SfxNames.jungleambienceloop;

    /// <summary>Heard when the token stops here after a plain step.</summary>
    public SfxNames staySfx;

    public Vector2 Position => Box.AnchoredPosition;

    public void Initialize(int index) => indexTxt!.Value = $"{index}";

    public void PlayAmbient() => AudioController.PlayLoop(ambient);

    public void OnEnterField()
    {
        AudioController.PlayRandomWalk(walkSfx);
        PlayAmbient();
    }

    public void OnStayField(JumpType jumpType)
    {
        if (blink != FieldBlink.None) graphic!.Play($"blink-{blink}".ToLowerInvariant());
        AudioController.Play(jumpType switch
        {
            JumpType.JumpUp => SfxNames.tree1,
            JumpType.JumpDown => SfxNames.chimprage,
            _ => staySfx,
        });
    }
}
