/*
 * Fills in the loyalty variant of the locked-game screen: the base scene reads the minimum level
 * from its parameter and hands it to ShowLevel, which takes it as a loyalty level.
 */
namespace Source.Features.Lobby.Scenes;

/// <summary>The game opens with a higher loyalty status.</summary>
public sealed class SlotLoyaltyLockedScene : LockedGameScene
{
    public LocalizedText? statusNeeded;
    public SkinableImage? loyaltyIcon;

    protected override void ShowLevel(int minLevel)
    {
        statusNeeded?.SetReplacements("status", Loyalty.Feature.GetLoyaltyLevelName(minLevel), "", "");
        loyaltyIcon?.Address = Loyalty.Feature.GetLoyaltyLevelIconAddress(minLevel);
    }
}
