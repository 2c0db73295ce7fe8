using Source.Events.DailyBonusCalendar.Network;

namespace Source.Events.DailyBonusCalendar;

/// <summary>Reckons what the workshop has made since the last answer, and finds its talents.</summary>
public static class TalentsFactoryHelper
{
    public enum TalentType { Production, Storage, Collection }

    private static readonly DataResponse.Data Nothing = new();

    private static DataResponse.Data Data => Event.Instance.Data ?? Nothing;
    private static DataResponse.Secondary Factory => Data.Secondary;
    private static DataResponse.TalentsUpgrade Upgrades => Data.Talents.Upgrades;

    // ---- trophies

    /// <summary>Seconds since the last collection.</summary>
    private static double Elapsed => Math.Max(0, (App.Instance.Data.ServerTime - Factory.CollectionBaseAtDateTime).TotalSeconds);

    /// <summary>Seconds for one trophy; none while the workshop stands still.</summary>
    private static float? Interval => Factory.AmountPerSecond > 0 ? 1 / Factory.AmountPerSecond : null;

    public static int TrophiesCollectable =>
        (int)Math.Clamp(MathF.Floor((float)Elapsed * Math.Max(0, Factory.AmountPerSecond)), 0, Math.Max(0, Factory.StorageMaxAmount));

    public static bool IsStorageFull => TrophiesCollectable == Factory.StorageMaxAmount;

    /// <summary>The part of the present trophy that is done.</summary>
    public static float ProgressToNextTrophy => Interval is { } interval
        ? Math.Clamp((float)Math.Floor(Elapsed) / interval - (float)Math.Floor(Elapsed * Factory.AmountPerSecond), 0, 1) : 0;

    public static TimeSpan NextTrophyReadyIn
    {
        get
        {
            if (Interval is not { } interval) return TimeSpan.Zero;
            double ready = Math.Truncate(interval * MathF.Ceiling((float)(Elapsed / interval)));
            return TimeSpan.FromSeconds(Math.Clamp(ready - Elapsed, 0, int.MaxValue));
        }
    }

    // ---- buildings and talents

    public static int CurrentProductionExpansionLevel => LevelOf(Data.Talents.CurrentLevels.ProductionExpansion);
    public static int CurrentStorageExpansionLevel => LevelOf(Data.Talents.CurrentLevels.StorageExpansion);
    public static int CurrentCollectionExpansionLevel => LevelOf(Data.Talents.CurrentLevels.CollectionExpansion);

    private static int LevelOf(DataResponse.UpgradeLevel? building) => building == null ? 0 : Math.Max(0, Math.Min(building.Current, building.Max));

    public static DataResponse.TalentConfig? GetTalentConfig(string name, int level) =>
        Data.Talents.Config.TryGetValue(name, out var levels) && level >= 0 && level < levels.Count ? levels[level] : null;

    /// <summary>What the player has learned last; none at level 0.</summary>
    public static DataResponse.TalentConfig? GetCurrentTalentConfig(string name) =>
        GetCurrentTalentUpgrade(name) is { CurrentLevel: > 0 and var level } ? GetTalentConfig(name, level - 1) : null;

    public static DataResponse.Talent? GetCurrentTalentUpgrade(string name) =>
        Upgrades.Production.GetValueOrDefault(name) ?? Upgrades.Collection.GetValueOrDefault(name) ?? Upgrades.Storage.GetValueOrDefault(name);

    /// <summary>What he may learn next; the last level when there is no other.</summary>
    public static DataResponse.TalentConfig? GetNextTalentConfig(string name) =>
        GetCurrentTalentUpgrade(name) is { } talent ? GetTalentConfig(name, talent.CurrentLevel == talent.MaxLevel ? talent.CurrentLevel - 1 : talent.CurrentLevel) : null;

    public static TalentType GetTalentType(string name) =>
        Upgrades.Production.ContainsKey(name) ? TalentType.Production
        : Upgrades.Collection.ContainsKey(name) ? TalentType.Collection
        : Upgrades.Storage.ContainsKey(name) ? TalentType.Storage : TalentType.Production;

    /// <summary>Shows the new level at once; the rest of the workshop follows with the next answer.</summary>
    public static void UpdateTalent(string name, DataResponse.Talent talentData)
    {
        foreach (var talents in new[] { Upgrades.Production, Upgrades.Storage, Upgrades.Collection })
            if (talents.ContainsKey(name)) talents[name] = talentData;
        Event.Instance.SetDirty();
        _ = Event.Instance.RequestInitData();
    }
}
