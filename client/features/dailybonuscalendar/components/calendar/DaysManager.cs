using Source.Components.SwitchView;
using Source.Events.DailyBonusCalendar.Components.Layout;
using Source.Events.DailyBonusCalendar.Network;
using static Source.Events.DailyBonusCalendar.Network.DataResponse.DayConfig;

namespace Source.Events.DailyBonusCalendar.Components.Calendar;

/// <summary>The view of the days.</summary>
[Requires(typeof(DaysManager))]
public sealed class CalenderView : SwitchViewController
{
    public DaysManager DaysManager => field ??= GetComponent<DaysManager>()!;

    public override void Activate(bool instant)
    {
        base.Activate(instant);
        if (Event.Instance.Data is not { } data) return;
        DaysManager.Initialize(data.Calendar.Rewards);
        Event.Instance.TryShowLastWeekReminder();
    }
}

/// <summary>Makes a tile for each day and leads to the door that can be opened.</summary>
public sealed class DaysManager : Component
{
    public BaseDayPrefab? defaultDayPrefab;
    public ParallaxHorizontalList? parallaxList;

    /// <summary>What the look does differently on single days.</summary>
    public DayConfig? dayConfig;

    /// <summary>Unseen until the list stands where it should.</summary>
    public CanvasGroup? container;
    public ParallaxZoomer? zoomer;
    public Listeners onInitialized = new();

    private readonly List<BaseDayPrefab> _days = [];
    private List<DataResponse.DayConfig>? _configs;
    private bool _isInitialized;

    public DayConfig? DayConfig => dayConfig;

    /// <summary>Who turns to another view before the days stand here ends their timers, so they begin again when he comes back.</summary>
    protected override void OnEnable()
    {
        if (_isInitialized || _configs is not { } configs) return;
        foreach (var day in _days) day.SceneObject.Destroy();
        _days.Clear();
        _configs = null;
        Initialize(configs);
    }

    public void Initialize(List<DataResponse.DayConfig> configs)
    {
        // A calendar without days has nothing to show, and may still get some.
        if (_configs != null || configs.Count == 0) return;
        (_isInitialized, _configs) = (false, configs);
        this.DelayActionByFrame(Generate);
        ScrollToFirstOpenDay();
    }

    public void Generate()
    {
        container?.Alpha = 0;
        // The one that the player will see stands there first.
        int target = (_configs!.Find(day => day.Status == RewardState.Open) ?? _configs.Find(day => day.Status == RewardState.Locked))?.Day ?? 0;
        for (int i = 0; i < _configs.Count; i++)
        {
            int place = i;
            if (place == target) Create(place, true);
            else this.DelayActionByFrame(() => Create(place, false));
        }
        parallaxList!.Initialize();
    }

    private void Create(int place, bool isTarget)
    {
        var template = dayConfig?.CustomDayPrefabs.FirstOrDefault(custom => custom.Day == place)?.Prefab ?? defaultDayPrefab!;
        var day = template.Copy(parallaxList!.Content!.SceneObject);
        day.SceneObject.Name = place.ToString();
        day.SceneObject.SiblingIndex = place;
        day.Initialize(_configs![place], this, isTarget);
        _days.Add(day);
    }

    public void ScrollToFirstOpenDay()
    {
        zoomer?.ZoomOut(true);
        parallaxList!.OnInitialized -= ScrollFirst;
        if (parallaxList.IsInitialized) Scroll(true);
        else parallaxList.OnInitialized += ScrollFirst;
    }

    private void ScrollFirst()
    {
        parallaxList!.OnInitialized -= ScrollFirst;
        Scroll(false);
    }

    private void Scroll(bool resetPadding)
    {
        // Made in two frames, the tiles are not in their order.
        _days.Sort((one, other) => one.SceneObject.SiblingIndex.CompareTo(other.SceneObject.SiblingIndex));
        if ((_days.Find(day => day.IsOpen) ?? _days.Find(day => day.IsLocked) ?? _days.LastOrDefault()) is not { } goal) return;
        parallaxList!.ScrollToItem(goal.ParallaxItem, 0, resetPadding);
        container?.FadeTo(1, 0.4).SetDelay(0.1);
        if (_isInitialized) return;
        _isInitialized = true;
        onInitialized.Invoke();
    }
}
