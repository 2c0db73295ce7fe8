namespace Source.Events.TreasureQuest.Components;

/// <summary>How the token came to a field: by a step, down the snake, up a ladder.</summary>
public enum JumpType { Normal = 0, JumpDown = 1, JumpUp = 2 }

/// <summary>A slab of the way.</summary>
public sealed class Field : Component
{
    public Figure? blink;

    /// <summary>What it sounds like to step on it: jungle, temple or water.</summary>
    public string walkSfx = "jungle";
    public string ambient = "jungleambienceloop";

    /// <summary>Heard when the token stops here after a plain step; nothing when empty.</summary>
    public string staySfx = "";

    public void OnEnterField(AudioController? sounds)
    {
        sounds?.PlayAny(walkSfx + "walk");
        sounds?.PlayLoop(ambient);
    }

    public void OnStayField(JumpType jumpType, AudioController? sounds)
    {
        blink?.Play("blink");
        switch (jumpType)
        {
            case JumpType.JumpUp: sounds?.Play("tree1"); break;
            case JumpType.JumpDown: sounds?.Play("chimprage"); break;
            default: if (staySfx != "") sounds?.Play(staySfx); break;
        }
    }
}
