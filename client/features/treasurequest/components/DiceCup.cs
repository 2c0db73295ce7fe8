namespace Source.Events.TreasureQuest.Components;

/// <summary>The cup beside a game: it rattles from time to time while there is something in it.</summary>
public sealed class DiceCup : Component
{
    public Figure? holder;
    public SceneObject? dices;

    public void Initialize(int throws)
    {
        dices!.SetActive(throws > 0);
        if (throws <= 0) holder!.Rest();
        else if (!holder!.IsPlaying) holder.Play("rattle");
    }
}
