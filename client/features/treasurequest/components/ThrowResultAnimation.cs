using Source.Events.TreasureQuest.Network;

namespace Source.Events.TreasureQuest.Components.Animations.ThrowDice;

/// <summary>The throw: the cup is shaken, and the dice fly out of it and show what they have brought. Hidden between throws.</summary>
public sealed class ThrowResultAnimation : Component
{
    public Figure? figure;
    public Dice? leftDice, rightDice;

    public void Play(RollDiceData? rolled, Action callback)
    {
        leftDice!.SetDiceValue(rolled?.Dice1?.Number);
        rightDice!.SetDiceValue(rolled?.Dice2?.Number);
        SceneObject.SetActive(true);
        figure!.Play("throw", then: () =>
        {
            SceneObject.SetActive(false);
            callback();
        });
    }
}
