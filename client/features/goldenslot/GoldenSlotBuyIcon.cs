/*
 * Shows one game as golden, as for sale, or as neither. Setting Game or news from the Feature
 * leads to Refresh, which redraws from the feature's current data; both buttons open the buy popup
 * for that game. The time text has no countdown of its own and changes only with a Refresh.
 */
namespace Source.Features.GoldenSlot;

/// <summary>The game for which the player chooses a bet, and how to make it golden. A golden one shows how long it stays so.</summary>
public sealed class GoldenSlotBuyIcon : Component
{
    public RemoteImage? gameIcon;
    public SkinableText? title, time;
    public DefaultButton? buyButton, iconButton;
    public SceneObject? timePlate;

    private Game? _game;

    public Game? Game
    {
        get => _game;
        set
        {
            _game = value;
            Refresh(Feature.Instance);
        }
    }

    protected override void OnCreate()
    {
        if (Feature.Instance is { } feature) feature.KeepInformed(this, Refresh);
        buyButton?.Clicked += ShowBuyScene;
        iconButton?.Clicked += ShowBuyScene;
    }

    private void ShowBuyScene()
    {
        if (Game != null) Feature.ShowBuyScene(Game);
    }

    private void Refresh(Feature? feature)
    {
        if (Game == null) return;
        if (gameIcon?.Url != Game.RoundThumbnailUrl) _ = gameIcon?.LoadUrl(Game.RoundThumbnailUrl);
        title?.Value = Game.Name;
        // Gold beats sale: a golden game shows only the time plate, and with MobilePrice 0 a plain
        // game shows neither plate nor button.
        bool isGolden = feature?.IsSlotGolden(Game) == true, isForSale = !isGolden && feature is { MobilePrice: > 0 };
        buyButton?.SceneObject.SetActive(isForSale);
        iconButton?.Interactable = isForSale;
        timePlate?.SetActive(isGolden);
        if (isGolden) time?.Value = feature!.GoldenSlots[Game].TimeLeft.ToTimeLeftText();
    }
}
