/*
 * Turns one RemoteTeaserConfig into a teaser for the one place its Type names. Feature creates it,
 * calls Set and then adds it to the app's teasers. Each getter asks Offer, which answers null
 * unless the type matches. The other members are fixed answers that keep it active and unlocked
 * from level 0.
 */
using Newtonsoft.Json.Linq;

namespace Source.Features.RemoteTeaser;

/// <summary>Offers the one teaser of a definition that the backend sent.</summary>
public sealed class DynamicRemoteTeaserable : BaseTeaserable, IEvent, IFeature
{
    /// <summary>
    /// Null until Set is called; until then no teaser is offered and EventEndTime is
    /// DateTime.MinValue.
    /// </summary>
    public RemoteTeaserConfig? Config { get; private set; }

    public void Set(RemoteTeaserConfig config) => Config = config;

    public string EventSlug => "dynamic remote teaser event";
    public string EventType => "dynamic";
    public JObject OutputData => [];
    /// <summary>
    /// A hidden countdown is expressed by DateTime.MinValue instead of the real end.
    /// </summary>
    public DateTime EventEndTime => Config is { HideCountDown: false } config ? config.EndDateTime : DateTime.MinValue;

    public bool HasNotification => false;
    public string FeatureName => "dynamic_remote";
    public Task InitializeOnStartUpAsync() => Task.CompletedTask;
    public int RemotePriority => -1;
    public int ActivateLevel => 0;
    public int UnlockLevel => 0;
    public bool IsActive => true;
    public bool IsUnlocked => true;
    public bool IsEnabled => true;
    public void HandleReward(ref string key, SerializedReward serializedReward) { }
    public string GetRewardExtension(string modifiedType, string serializedRewardOriginType) => "";

    public override List<Teaser>? GetRotationTeaser() => Offer(TeaserType.Rotation);
    public override List<Teaser>? GetLobbyTeaser() => Offer(TeaserType.Lobby);
    public override List<Teaser>? GetBarTeaser() => Offer(TeaserType.Bar);
    public override List<Teaser>? GetFeatureTeaser() => Offer(TeaserType.Feature);
    public override List<Teaser>? GetBigTeaser() => Offer(TeaserType.Big);

    private List<Teaser>? Offer(TeaserType type)
    {
        // A Lobby definition answers GetLobbyTeaser alone; a Fullscreen one matches none of the
        // getters, as Feature shows it itself.
        if (Config is not { } config || config.Type != type) return null;
        var address = config.PrefabType == RemoteTeaserConfig.PrefabLoadType.RemoteImage ? $"teaser/{type} Event Remote Image" : config.Prefab ?? "";
        return CreateTeaserList(type, address, config.Priority);
    }
}
