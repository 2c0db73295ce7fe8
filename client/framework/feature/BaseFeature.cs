using Source.Network.Endpoints.Heartbeat;

namespace Source.Core.Feature;

/// <summary>The base of every feature: one object for the whole client, switched by the backend, that begins to work at a level of the player.</summary>
/// <typeparam name="T">The feature itself.</typeparam>
/// <param name="name">Its key in the remote settings and in the heartbeat's table of levels; by default the name of its object.</param>
/// <param name="activateLevel">The player level from which it works, unless the backend names another.</param>
/// <param name="unlockLevel">The player level from which it counts as unlocked, unless the backend names another.</param>
/// <param name="showsLockedTeasers">Its teasers show before it works, and tell the player what is to come.</param>
public abstract class BaseFeature<T>(string name = "", int activateLevel = 0, int unlockLevel = 0, bool showsLockedTeasers = false)
    : BaseTeaserable, IFeature where T : BaseFeature<T>
{
    private static T? _instance;

    public string featureName = name;
    public int featureActivateLevel = activateLevel, featureUnlockLevel = unlockLevel;
    public bool forceShowTeaserOnInitialize = showsLockedTeasers;

    private readonly List<Lesson> _lessons = [];
    private bool _isDirty, _initialized, _wasActivated, _wasUnlocked;

    /// <summary>Something changed; raised once a frame, however much it was.</summary>
    public event Action<T>? Updated;

    public static T Instance => _instance!;

    // ---- whether it works

    public string FeatureName => featureName == "" ? SceneObject.Name : featureName;
    public bool ForceShowTeaserOnInitialize => forceShowTeaserOnInitialize;
    public int RemotePriority => RemoteSetting("priority", -1);

    public bool IsRemoteEnabled => !RemoteSetting("deactivated", false)
        && (!Version.TryParse(RemoteSetting("min-version", ""), out var oldest) || oldest <= App.Instance.Config.AppVersion);

    public virtual bool IsEnabled => IsRemoteEnabled && SceneObject.ActiveSelf;
    public virtual bool IsActive => IsEnabled && PlayerLevel >= ActivateLevel;
    public bool IsUnlocked => IsActive && PlayerLevel >= UnlockLevel;

    public virtual int ActivateLevel => RemoteLevels?.UnlockLevel ?? featureActivateLevel;
    public virtual int UnlockLevel => RemoteLevels?.FlagLevel ?? featureUnlockLevel;

    public virtual string Room => SceneObject.Name;
    public virtual string LockedScene => ScenesManager.LockedScene;

    public bool HasNotification => HasUserNotification();

    private static int PlayerLevel => App.Instance.Data.User.Level;

    private HeartbeatResponse.UnlockConfig? RemoteLevels =>
        App.Instance.Data.CurrentHeartbeat?.Response?.FeatureUnlockConfig?.GetValueOrDefault(FeatureName);

    private TSetting RemoteSetting<TSetting>(string setting, TSetting otherwise) =>
        App.Instance.Data.RemoteConfig.GetRemoteSetting(otherwise, "features", FeatureName, setting);

    // ---- its life

    protected override void OnCreate()
    {
        if (_instance.IsAlive())
        {
            this.Destroy();
            return;
        }
        _instance = (T)this;
        SetDirty();
    }

    public virtual async Task InitializeOnStartUpAsync()
    {
        if (featureName == "") Log.Error($"Feature/Event '{SceneObject.Name}' has no FeatureName set using gameobject name", "startup");
        if (_initialized) return;
        _initialized = true;
        App.Instance.Data.User.LevelChanged += OnLevelChanged;
        (_wasActivated, _wasUnlocked) = (IsActive, IsUnlocked);
        await InitializeInternalAsync();
    }

    private async Task InitializeInternalAsync()
    {
        if (_wasActivated) await InitializeAsync();
        if (forceShowTeaserOnInitialize) AddTeaser();
    }

    /// <summary>Once, when the feature begins to work: at the start, or when the player reaches its level.</summary>
    protected abstract Task InitializeAsync();

    private void OnLevelChanged()
    {
        if (!SceneObject.ActiveSelf) return; // it was left out
        if (!_wasActivated && PlayerLevel >= ActivateLevel)
        {
            _wasActivated = true;
            _ = ActivateLateAsync();
            SetDirty();
        }
        if (!_wasUnlocked && PlayerLevel >= UnlockLevel)
        {
            _wasUnlocked = true;
            RefreshTeaser();
            SetDirty();
        }
    }

    private async Task ActivateLateAsync()
    {
        try
        {
            await InitializeInternalAsync();
        }
        catch (Exception e)
        {
            Log.Error($"Feature '{FeatureName}' could not begin: {e}", "startup");
        }
    }

    /// <summary>Who follows it hears of the change late in this frame.</summary>
    public void SetDirty() => _isDirty = true;

    /// <summary>Tells a component of each change, for as long as it lives.</summary>
    public void KeepInformed(Component listener, Action<T> tell)
    {
        Updated += tell;
        listener.Gone += () => Updated -= tell;
    }

    protected override void OnLateFrame()
    {
        if (!_isDirty) return;
        _isDirty = false;
        Updated.InvokeEach((T)this);
    }

    // ---- what it lives on

    /// <summary>
    /// Asks the backend for what the feature lives on: now, and with each heartbeat until an answer has come. Neither the start nor the
    /// player waits for it, and he hears nothing of a failure. An event asks anew each time it begins, and no more once it is over.
    /// </summary>
    /// <param name="ask">Sends the request and applies its answer; yields none, or false, when it failed.</param>
    /// <param name="isOutdated">Whether what is known is of yesterday. Then the next heartbeat asks again.</param>
    /// <param name="isInWords">Whether the answer speaks the player's language. When he changes that, it is asked for again.</param>
    /// <param name="isPushed">Whether later news are only pushed. After a cut line it is asked for again: nobody repeats what was told meanwhile.</param>
    protected void Learn<TAnswer>(Func<Task<TAnswer>> ask, Func<bool>? isOutdated = null, bool isInWords = false, bool isPushed = false)
    {
        var lesson = new Lesson(this, async () => await ask() is not (null or false), isOutdated, isInWords, isPushed);
        _lessons.Add(lesson);
        lesson.Begin();
    }

    private protected void StopLearning()
    {
        _lessons.ForEach(lesson => lesson.End());
        _lessons.Clear();
    }

    // ---- what it offers to others

    /// <summary>Whether the player should look in.</summary>
    protected virtual bool HasUserNotification() => false;

    public override void AddTeaser()
    {
        if (IsEnabled) base.AddTeaser();
    }

    public override List<Teaser>? GetTeaser(TeaserType type) => type == TeaserType.Tab && !IsUnlocked ? null : base.GetTeaser(type);

    public virtual void HandleReward(ref string key, SerializedReward serializedReward) { }
    public virtual string GetRewardExtension(string modifiedType, string serializedRewardOriginType) => "";
}
