using Source.Events.DailyBonusCalendar.Components.Calendar;

namespace Source.Events.DailyBonusCalendar;

/// <summary>What a look does differently on single days. Days count from 0.</summary>
public class DayConfig : SettingsAsset
{
    public List<CustomDayPrefabInspectorWrapper> customDayPrefabs = [];

    /// <summary>The first one belongs to the first day, and so on.</summary>
    public List<CustomDayAnimationNameInspectorWrapper> customDayAnimations = [];

    public IReadOnlyList<CustomDayPrefabInspectorWrapper> CustomDayPrefabs => customDayPrefabs;
    public IReadOnlyList<CustomDayAnimationNameInspectorWrapper> CustomDayAnimations => customDayAnimations;

    protected override void OnEnable()
    {
        for (int i = 0; i < customDayAnimations.Count; i++) customDayAnimations[i].day = i;
    }
}

/// <summary>A tile of its own for one day.</summary>
public sealed class CustomDayPrefabInspectorWrapper
{
    public int day;
    public BaseDayPrefab? prefab;

    public int Day => day;
    public BaseDayPrefab? Prefab => prefab;
}

/// <summary>An animation of its own for one day.</summary>
public sealed class CustomDayAnimationNameInspectorWrapper
{
    internal int day;
    public string animationName = "";

    public int Day => day;
    public string AnimationName => animationName;
}
