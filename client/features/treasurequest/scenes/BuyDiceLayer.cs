namespace Source.Events.TreasureQuest.Scenes;

/// <summary>Sells one throw for jokers.</summary>
public sealed class BuyDiceLayer : SceneController
{
    public SkinableText? jokerCostTxt;

    public override void Initialize(SceneParameter parameter)
    {
        if (Event.Instance?.Data is { } game) jokerCostTxt!.Value = $"{game.JokerThrowCosts} {TextIcons.Joker}";
        else CloseScene();
        Event.Instance?.Updated += OnUpdated;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Event.Instance?.Updated -= OnUpdated;
    }

    private void OnUpdated(Event quest)
    {
        if (!quest.IsActive) CloseScene(); // over while the player was thinking
    }

    public async Task<bool> OnTapBuyRolls()
    {
        var quest = Event.Instance;
        if (App.Instance.Data.User.TryJokerBailout(quest.Data!.JokerThrowCosts, () => { })) return true;
        bool isBought = await quest.SendDiceBuyRequest();
        if (isBought && this.IsAlive()) CloseScene();
        return isBought;
    }
}
