/*
 * Shows the joker price of one throw, redraws it with each quest update, and closes itself once
 * the quest has ended or has no data.
 */
namespace Source.Events.TreasureQuest.Scenes;

/// <summary>Sells one throw for jokers.</summary>
public sealed class BuyDiceLayer : SceneController
{
    public SkinableText? jokerCostTxt;

    public override void Initialize(SceneParameter parameter)
    {
        Event.Instance?.KeepInformed(this, UpdateView);
        UpdateView(Event.Instance);
    }

    private void UpdateView(Event? quest)
    {
        // It may be over while the player is thinking.
        if (quest is { IsActive: true, Data: { } game }) jokerCostTxt!.Value = $"{game.JokerThrowCosts} {TextIcons.Joker}";
        else CloseScene();
    }

    public async Task<bool> OnTapBuyRolls()
    {
        var quest = Event.Instance;
        // When the bailout returns true, the tap ends here: no request goes out and the layer
        // stays open.
        if (App.Instance.Data.User.TryJokerBailout(quest.Data!.JokerThrowCosts, () => { })) return true;
        bool isBought = await quest.SendDiceBuyRequest();
        if (isBought && this.IsAlive()) CloseScene();
        return isBought;
    }
}
