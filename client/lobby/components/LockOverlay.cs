using Source.Components.GameIcons;
using Source.Core.Data;

namespace Source.Features.Lobby.Components;

/// <summary>Keeps a game closed until the player has come far enough, and tells him so when he taps it.</summary>
public abstract class LockOverlay : GameIconOverlayBase
{
    /// <summary>Shown while the game is closed.</summary>
    public SceneObject? lockContent;

    protected Game Game => GameIcon!.Game!;

    /// <summary>What the player needs.</summary>
    protected abstract int MinLevel { get; }

    /// <summary>The popup that explains it.</summary>
    protected abstract string Explanation { get; }

    protected void Apply(int level)
    {
        BlocksDefaultClickBehaviour = level < MinLevel;
        lockContent?.SetActive(BlocksDefaultClickBehaviour);
    }

    public override void OnGameIconClicked()
    {
        if (BlocksDefaultClickBehaviour) App.Instance.Scenes.ShowPopupScene(Explanation, new SceneParameter { ["game"] = Game, ["minLevel"] = MinLevel });
    }
}

/// <summary>The game opens at a higher level of the player.</summary>
public class LevelLockOverlay : LockOverlay
{
    public SkinableText? levelLock;

    protected override int MinLevel => Game.UnlockLevel;
    protected override string Explanation => "lobby/scenes/LevelLocked";

    public override void Initialize(GameIcon parentGameIcon)
    {
        levelLock?.Value = MinLevel.ToString();
        App.Instance.Data.User.KeepInformed(this, Apply);
        Apply(App.Instance.Data.User);
    }

    private void Apply(UserData user) => Apply(user.Level);
}

/// <summary>The game opens with a higher loyalty status.</summary>
public class LoyaltyLockOverlay : LockOverlay
{
    public SkinableImage? loyaltyIcon;

    protected override int MinLevel => Game.UnlockGroup;
    protected override string Explanation => "lobby/scenes/LoyaltyLocked";

    public override void Initialize(GameIcon parentGameIcon)
    {
        loyaltyIcon?.Address = Loyalty.Feature.GetLoyaltyLevelIconAddress(MinLevel);
        Loyalty.Feature.Instance.KeepInformed(this, Apply);
        Apply(Loyalty.Feature.Instance);
    }

    private void Apply(Loyalty.Feature loyalty) => Apply(loyalty.Level);
}
