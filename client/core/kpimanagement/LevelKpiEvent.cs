using Source.Utils;
using TavoNative;

namespace Source.Core.KpiManagement;

/// <summary>Tells both services of the milestone that the player's level belongs to, once on each device.</summary>
public sealed class LevelKpiEvent : IKpiEvent
{
    private const int NoKey = 0;

    private readonly OrderedDictionary<int, Func<string?>> _milestones = new()
    {
        [5] = () => Default("level5", "appsFlyerEventLevelGreater5"),
        [6] = () => InTime("level6in48hours", "appsFlyerEventLevel6in48Hours"),
        [10] = () => Default("level10", "appsFlyerEventLevelGreater10"),
        [20] = () => Default("level20", "appsFlyerEventLevelGreater20"),
        [30] = () => Default("level30", "appsFlyerEventLevelGreater30"),
        [40] = () => Default("level40", "appsFlyerEventLevelGreater40"),
        [50] = () => Default("level50", "appsFlyerEventLevelGreater50"),
        [100] = () => Default("level100", "appsFlyerEventLevelGreater100"),
        [150] = () => Default("level150", "appsFlyerEventLevelGreater150"),
        [200] = () => Default("level200", "appsFlyerEventLevelGreater200"),
        [250] = () => Default("level250", "appsFlyerEventLevelGreater250"),
    };

    public void Execute(TrackingData data, Action<string, TrackingData.AppsFlyerData?> appsFlyer,
        Action<string, string, TrackingData.FirebaseAnalyticsData?> firebase)
    {
        int level = App.Instance.Data.User.Level, key = GetKey(level);
        Log.Print($"Mapping level {level} to key {key}", "kpi");
        if (key == NoKey || _milestones[key]() is not { } name) return;
        Log.Print($"Sending {name} to AppsFlyer SDK", "kpi");
        appsFlyer(name, data.AppsFlyer);
        Log.Print($"Sending {name} to Firebase Analytics", "kpi");
        firebase(name, "user-status", data.FirebaseAnalytics);
    }

    /// <summary>The highest milestone that the level has reached; 0 for none.</summary>
    public int GetKey(int level) => _milestones.Keys.LastOrDefault(key => key <= level, NoKey);

    public static string? Default(string name, string flagKey) => IsNew(name, flagKey) ? Take(name, flagKey) : null;

    /// <summary>Only in the account's first 48 hours.</summary>
    public static string? InTime(string name, string flagKey) =>
        IsNew(name, flagKey) && UnixTime.ToTimestamp(App.Instance.Data.ServerTime) - UnixTime.ToTimestamp(App.Instance.Data.User.Created) < 48 * 3600
            ? Take(name, flagKey) : null;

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
