using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Network.Endpoints.Heartbeat;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Core.Feature;

/// <summary>The base of features that the backend runs for a time: it begins and ends with its entry in the heartbeat.</summary>
/// <typeparam name="T">The event itself.</typeparam>
public abstract class BaseEvent<T>(string name = "", int activateLevel = 0, int unlockLevel = 0, bool showsLockedTeasers = false)
    : BaseFeature<T>(name, activateLevel, unlockLevel, showsLockedTeasers), IEvent where T : BaseEvent<T>
{
    private const string Tag = "eventsystem", EndTimer = "event ends";

    /// <summary>Seconds after its end in which the backend has surely noticed it.</summary>
    private const double TimeToNotice = 1;

    private EventConfigResponseData? _config;

    public string? EventSlug => _config?.Slug;
    public string? EventType => _config?.EventType;
    public JObject OutputData => _config == null ? [] : ParseOutputData();
    public virtual DateTime EventEndTime => _config == null ? UnixTime.Now : UnixTime.ToDateTime(_config.End);
    public override bool IsActive => _config != null && base.IsActive;

    // ---- coming and going

    public override Task InitializeOnStartUpAsync()
    {
        App.Instance.Data.HeartbeatReceived += OnHeartbeatReceived;
        return Task.CompletedTask;
    }

    protected override Task InitializeAsync() => Task.CompletedTask;

    /// <summary>Whether an entry of the heartbeat is this event's.</summary>
    protected abstract bool IsEvent(EventConfigResponseData responseData);

    /// <summary>The event runs, or runs on with other data. Those that need data of their own first pass false and add their teasers later.</summary>
    protected virtual void Activate(bool addTeaserable)
    {
        if (addTeaserable) App.Instance.Teasers.Add(this);
    }

    protected virtual void Deactivate() => App.Instance.Teasers.Remove(this);

    public void OnHeartbeatReceived(HeartbeatRequest request)
    {
        if (SceneObject.ActiveSelf) Refresh(); // else it was left out
    }

    /// <summary>Follows the backend's list of events. One faulty event must not keep the others from doing so.</summary>
    public void Refresh()
    {
        var config = App.Instance.Data.CurrentHeartbeat?.Response?.Events.Find(IsMine);
        if (!HasChangedConfig(_config, config)) return;
        StopLearning();
        // It only goes on with other data, as when the cup catches fire: the player still wants what he has before him.
        if (config != null) App.Instance.Scenes.PlayScene?.KeepPanel(this);
        if (_config != null) Guard(Deactivate, "Event deactivation failed: " + _config.Slug);
        _config = config;
        this.ClearDelayedActionWithId(EndTimer);
        if (config == null) return;
        AwaitEnd(config);
        Guard(() => Activate(true), "Event activation failed: " + config.Slug);
    }

    /// <summary>Only a heartbeat ends it. The usual one would leave the player for up to a minute with buttons that refuse him.</summary>
    private void AwaitEnd(EventConfigResponseData config)
    {
        double left = SecondsLeft();
        if (left <= 0) return;
        this.DelayActionWithId(EndTimer, () =>
        {
            // A timer that was set in a long frame, as at the start, comes too early.
            if (SecondsLeft() > 0) AwaitEnd(config);
            else App.Instance.Session.Reload(true);
        }, left + TimeToNotice);

        double SecondsLeft() => (UnixTime.ToDateTime(config.End) - App.Instance.Data.ServerTime).TotalSeconds;
    }

    public static bool HasChangedConfig(EventConfigResponseData? orgConfig, EventConfigResponseData? newConfig) => !Equals(orgConfig, newConfig);

    private bool IsMine(EventConfigResponseData entry)
    {
        // Every event asks this of every entry: no closure, no text, as long as all is well.
        try
        {
            return IsEvent(entry);
        }
        catch (Exception e)
        {
            Fail(e, $"Event '{FeatureName}' cannot read: {entry.Slug}");
            return false;
        }
    }

    private static void Guard(Action step, string failure)
    {
        try
        {
            step();
        }
        catch (Exception e)
        {
            Fail(e, failure);
        }
    }

    private static void Fail(Exception e, string failure)
    {
        Log.Breadcrumb(e.ToString());
        Log.Error(failure, Tag);
    }

    /// <summary>Only while the event runs.</summary>
    protected JObject ParseOutputData() => JObject.Parse(_config!.OutputDataAsJson!);

    /// <summary>Only while the event runs.</summary>
    protected JObject ParseSettingsData() => JObject.Parse(_config!.SettingsDataAsJson!);

    // ---- teasers

    public override List<Teaser>? GetTeaser(TeaserType type)
    {
        if (!IsActive) return ForceShowTeaserOnInitialize ? base.GetTeaser(type) : null;
        if (IsOffered(type)) return base.GetTeaser(type);
        Log.Warning($"Event ({EventSlug}) {type} Teaser override not defined or not enabled by remote event config. Teaser will not be displayed.", Tag);
        return null;
    }

    /// <summary>The backend may switch off each kind; what it does not mention shows.</summary>
    private bool IsOffered(TeaserType type)
    {
        var key = type switch
        {
            TeaserType.Game or TeaserType.Tab => "gameteaser",
            TeaserType.Rotation => "rotationteaser",
            TeaserType.Feature => "featureteaser",
            TeaserType.Lobby => "lobbyteaser",
            TeaserType.Bar => "barteaser",
            TeaserType.Big => "bigteaser",
            _ => null,
        };
        return key != null && !(TeaserData?[key] is JValue { Value: { } value } && value.ToString() is "False" or "false" or "0");
    }

    private JObject? TeaserData
    {
        get
        {
            try
            {
                return JsonConvert.DeserializeObject<JToken>(_config!.TeaserDataAsJson ?? "{}") as JObject;
            }
            catch (JsonException)
            {
                return null;
            }
        }
    }
}
