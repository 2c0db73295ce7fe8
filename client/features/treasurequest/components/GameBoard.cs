using Source.Events.TreasureQuest.Components.Animations.ThrowDice;
using Source.Events.TreasureQuest.Network;

namespace Source.Events.TreasureQuest.Components.Board;

/// <summary>The tray with the last throw, and the throws that are left.</summary>
public sealed class GameBoard : ScenePanel
{
    public Dice? dice1, dice2;
    public SkinableText? rollsAmountTxt;

    /// <summary>Tells what a throw has brought.</summary>
    public event Action<DataResponse>? OnRolled;

    /// <summary>From the tap until the token stands on its new field.</summary>
    public bool IsRolling { get; set; }

    public override void UpdateView(DataResponse game)
    {
        rollsAmountTxt!.Value = $"{game.AmountThrows}";
        dice1!.SetDiceValue(game.RolledDices?.Dice1?.Number);
        dice2!.SetDiceValue(game.RolledDices?.Dice2?.Number);
    }

    public async Task<bool> RollDice()
    {
        var quest = Event.Instance;
        if (IsRolling || quest.Data is not { Status: not GameStatus.Collectable } before) return true;
        if (before.AmountThrows <= 0)
        {
            quest.OpenNoDiceLayer();
            return true;
        }
        IsRolling = true;
        bool isThrown = await quest.SendDiceRollRequest();
        if (isThrown && this.IsAlive()) OnRolled?.Invoke(quest.Data!);
        else IsRolling = false;
        return isThrown;
    }

    public void OnTapBuyRolls() => Event.Instance.OpenBuyDiceLayer();
}
