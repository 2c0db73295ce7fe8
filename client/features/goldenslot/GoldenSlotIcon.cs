using Source.Components.GameIcons;

namespace Source.Features.GoldenSlot;

/// <summary>The player's golden game; a tap starts it.</summary>
public sealed class GoldenSlotIcon : DefaultButton
{
    public RemoteImage? gameIcon;

    private Game? _game;

    protected override void OnCreate()
    {
        base.OnCreate();
        _game = Feature.Instance?.GoldenSlots.Keys.FirstOrDefault(Feature.Instance.IsSlotGolden);
        if (_game != null) _ = gameIcon?.LoadUrl(_game.RoundThumbnailUrl);
    }

    protected override void ActualClick() => _game?.Play();
}

/// <summary>A reward that makes a game golden shows which.</summary>
public sealed class GoldenSlotRewardPrefab : RewardPrefabExtension
{
    public SimpleGameIcon? gameIcon;

    protected override void SetReward(RewardHelper.Reward reward) => gameIcon?.Game = reward.SerializedReward.SubType?.ToGame();
}
