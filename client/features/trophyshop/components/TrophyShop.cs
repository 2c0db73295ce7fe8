namespace Source.Features.TrophyShop.Components;

/// <summary>Shows the player's trophies; a tap leads to what they buy.</summary>
public class TrophyShop : Component
{
    public SkinableText? amountLabel;

    protected override void OnCreate()
    {
        if (Feature.Instance is not { } feature) return;
        feature.KeepInformed(this, UpdateTrophyWallet);
        UpdateTrophyWallet(feature);
    }

    public void OnTap() => Feature.Instance?.OpenMainLayer();

    public void UpdateTrophyWallet(Feature feature) => amountLabel?.Value = feature.Wallet.ToChipString();
}

/// <summary>The same on the shelf of a bar.</summary>
public sealed class TrophyShopBarIcon : TrophyShop;
