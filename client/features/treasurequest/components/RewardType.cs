namespace Source.Events.TreasureQuest.Components.Rewards;

/// <summary>Where the rewards of a throw come from.</summary>
[Flags]
public enum RewardType { None = 0, FieldReward = 1, DiceReward = 2, Both = FieldReward | DiceReward }
