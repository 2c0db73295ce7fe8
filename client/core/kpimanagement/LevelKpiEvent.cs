/*
 * Finds the highest milestone at or below the player's level and reports it under one name to both
 * services. Execute gets the milestone from GetKey and asks its rule, Default or InTime, for the
 * name to send; null means nothing is sent. A flag in local storage remembers what was told.
 * Milestones that a level jump passes over are not reported: going from 5 to 12 tells only
 * level10.
 */
namespace Source.Core.KpiManagement;

/// <summary>Tells both services of the milestone that the player's level belongs to, once on each device.</summary>
public sealed class LevelKpiEvent : IKpiEvent
{
    /// <summary>
    /// The keys must stay in ascending order, because GetKey takes the last one that fits: level 9
    /// gives 6, level 300 gives 250.
    /// </summary>
    private static readonly OrderedDictionary<int, (string Name, string FlagKey, Func<string, string, string?> Rule)> Milestones = new()
    {
        [5] = ("level5", "appsFlyerEventLevelGreater5", Default),
        [6] = ("level6in48hours", "appsFlyerEventLevel6in48Hours", InTime),
        [10] = ("level10", "appsFlyerEventLevelGreater10", Default),
        [20] = ("level20", "appsFlyerEventLevelGreater20", Default),
        [30] = ("level30", "appsFlyerEventLevelGreater30", Default),
        [40] = ("level40", "appsFlyerEventLevelGreater40", Default),
        [50] = ("level50", "appsFlyerEventLevelGreater50", Default),
        [100] = ("level100", "appsFlyerEventLevelGreater100", Default),
        [150] = ("level150", "appsFlyerEventLevelGreater150", Default),
        [200] = ("level200", "appsFlyerEventLevelGreater200", Default),
        [250] = ("level250", "appsFlyerEventLevelGreater250", Default),
    };

    /// <summary>Under these names the device keeps what was told.</summary>
    internal static IEnumerable<string> FlagKeys => Milestones.Values.Select(milestone => milestone.FlagKey);

    public void Execute(TrackingData data, Action<string, TrackingData.AppsFlyerData?> appsFlyer,
        Action<string, string, TrackingData.FirebaseAnalyticsData?> firebase)
    {
        int level = App.Instance.Data.User.Level, key = GetKey(level);
        Log.Print($"Mapping level {level} to key {key}", "kpi");
        // Below level 5 the key is 0, which has no entry. The rule is more than a test: when it
        // returns a name it has already set the flag, so a sending that fails afterwards is not
        // tried again.
        if (!Milestones.TryGetValue(key, out var milestone) || milestone.Rule(milestone.Name, milestone.FlagKey) is not { } name) return;
        Log.Print($"Sending {name} to AppsFlyer SDK", "kpi");
        appsFlyer(name, data.AppsFlyer);
        Log.Print($"Sending {name} to Firebase Analytics", "kpi");
        firebase(name, "user-status", data.FirebaseAnalytics);
    }

    /// <summary>The highest milestone that the level has reached; 0 for none.</summary>
    public static int GetKey(int level) => Milestones.Keys.LastOrDefault(key => key <= level);

    public static string? Default(string name, string flagKey) => IsNew(name, flagKey) ? Take(name, flagKey) : null;

    /// <summary>Only in the account's first 48 hours.</summary>
    public static string? InTime(string name, string flagKey) =>
        IsNew(name, flagKey) && UnixTime.ToTimestamp(App.Instance.Data.ServerTime) - UnixTime.ToTimestamp(App.Instance.Data.User.Created) < 48 * 3600
            ? Take(name, flagKey) : null;

    /// <summary>
    /// Only reads the flag. InTime can therefore turn down a late player, from 172800 seconds after
    /// creation on, without marking the milestone as told.
    /// </summary>
    private static bool IsNew(string name, string flagKey)
    {
        if (!LocalStorage.GetPlayerPref(flagKey, false)) return true;
        Log.Print(name + " already tracked", "kpi");
        return false;
    }

    private static string Take(string name, string flagKey)
    {
        LocalStorage.SetPlayerPref(flagKey, true);
        return name;
    }
}
