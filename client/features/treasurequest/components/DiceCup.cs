namespace Source.Events.TreasureQuest.Components;

/// <summary>The cup beside a game: it rattles from time to time while there is something in it.</summary>
public sealed class DiceCup : Component
{
    public Figure? cup;
    public SceneObject? dice;

    public void Show(int throws)
    {
        dice!.SetActive(throws > 0);
        if (throws <= 0) cup!.Rest();
        else if (!cup!.IsPlaying) cup.Play("rattle");
    }
}
