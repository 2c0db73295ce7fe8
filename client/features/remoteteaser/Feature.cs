/*
 * Keeps the shown teasers in step with the definitions in each heartbeat. HandleRemoteTeaser
 * parses the events, compares the result with the teasers kept by id, removes what is gone or
 * changed, and creates what is left over. Fullscreen definitions are opened as scenes besides. A
 * definition that cannot be read is logged and skipped, so the others still appear.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Features.RemoteTeaser;

/// <summary>Shows the teasers that the backend describes itself. One that stays the same stays in place.</summary>
public sealed class Feature() : BaseFeature<Feature>("remoteteaser")
{
    private const string Tag = "teasersystem";

    /// <summary>Under which key a definition stands decides what it becomes.</summary>
    private static readonly (string Key, TeaserType Type)[] Kinds =
    [
        ("_rotationteaser", TeaserType.Rotation), ("_lobbyteaser", TeaserType.Lobby), ("_barteaser", TeaserType.Bar),
        ("_featureteaser", TeaserType.Feature), ("_bigteaser", TeaserType.Big), ("_fullscreenteaser", TeaserType.Fullscreen),
    ];

    /// <summary>
    /// The teasers now registered with the app, by definition id. Create and Remove change this and
    /// App.Instance.Teasers together.
    /// </summary>
    private readonly Dictionary<string, DynamicRemoteTeaserable> _dynamicRemoteTeaserables = [];

    protected override Task InitializeAsync()
    {
        App.Instance.Data.HeartbeatReceived += OnHeartbeatReceived;
        return Task.CompletedTask;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // The app may already be gone when this is destroyed.
        if (App.Instance is { } app) app.Data.HeartbeatReceived -= OnHeartbeatReceived;
    }

    /// <summary>
    /// A heartbeat without a response or events counts as an empty list, which removes all teasers
    /// shown.
    /// </summary>
    private void OnHeartbeatReceived(Network.Endpoints.Heartbeat.HeartbeatRequest request) => HandleRemoteTeaser(request.Response?.Events ?? []);

    public void HandleRemoteTeaser(List<EventConfigResponseData> events)
    {
        var definitions = ParseRemoteTeaser(events);
        // Loops over a copy, because Remove takes entries out of the dictionary.
        foreach (var (id, shown) in _dynamicRemoteTeaserables.ToArray())
        {
            var now = definitions.Find(definition => definition.Id == id);
            // An unchanged definition is struck from the list and its teaser stays. A changed one
            // is removed here but stays in the list, so the loop below builds it anew.
            if (now != null && shown.Config!.Compare(now)) definitions.Remove(now);
            else Remove(id, now == null ? "Remove Obsolete Teaser: " : "Remove updated Teaser: ");
        }
        foreach (var definition in definitions) Create(definition);
        // By now the list holds only new or changed definitions, so a fullscreen teaser does not
        // open again with every heartbeat.
        foreach (var definition in definitions.Where(definition => definition.Type == TeaserType.Fullscreen)) ShowFullscreen(definition);
    }

    private void Remove(string id, string what)
    {
        Log.Print(what + id, Tag);
        _dynamicRemoteTeaserables.Remove(id, out var teaserable);
        App.Instance.Teasers.Remove(teaserable!);
        teaserable!.SceneObject.Destroy();
    }

    private void Create(RemoteTeaserConfig definition)
    {
        var teaserable = new SceneObject(definition.Id, SceneObject).AddComponent<DynamicRemoteTeaserable>();
        teaserable.Set(definition);
        Log.Print("Teaser Created: " + definition.Id, Tag);
        _dynamicRemoteTeaserables[definition.Id] = teaserable;
        App.Instance.Teasers.Add(teaserable);
    }

    private static void ShowFullscreen(RemoteTeaserConfig definition)
    {
        // Any other scene name opens nothing.
        if (definition.Scene == "remoteimage") RemoteImageFullscreenTeaserScene.PreloadAndShow(definition);
        else if (definition.Scene == "customscene") App.Instance.Scenes.Conductor.Suggest(Unasked.News, definition.Asset!, type: ScenesManager.SceneType.Overlay);
    }

    private static List<RemoteTeaserConfig> ParseRemoteTeaser(List<EventConfigResponseData> events)
    {
        var result = new List<RemoteTeaserConfig>();
        foreach (var entry in events)
        {
            if (Parse(entry.TeaserDataAsJson) is not { } data) continue;
            // A key may hold a list or a single object; a missing key or any other value gives no
            // definitions.
            foreach (var (key, type) in Kinds)
                foreach (var definition in data[key] switch { JArray list => [.. list], JObject one => [one], _ => Array.Empty<JToken>() })
                    Read(entry, key, type, definition, result);
        }
        return result;
    }

    private static JObject? Parse(string? json)
    {
        try
        {
            // An empty array is no object and would make JObject.Parse throw, so it is treated
            // like missing data.
            return json is null or "[]" ? null : JObject.Parse(json);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>
    /// Catches errors for each definition separately, so a broken one does not cost its neighbours.
    /// </summary>
    private static void Read(EventConfigResponseData entry, string key, TeaserType type, JToken definition, List<RemoteTeaserConfig> result)
    {
        try
        {
            // Type and end time come from the key and the event entry, whatever the definition
            // itself says.
            var config = definition.ToObject<RemoteTeaserConfig>()!;
            (config.Type, config.EndDateTime) = (type, UnixTime.ToDateTime(entry.End));
            // Ids must be unique across all events, as they are the dictionary keys: the first one
            // found wins. ShowFullscreen relies on Asset being present.
            bool isNew = config.Asset != null && !result.Exists(known => known.Id == config.Id);
            Log.Print(isNew ? $"Teaser found: {config.Id} in {entry.Slug} " : $"Invalid or duplicated Teaser ({config.Id}) in {entry.Slug}", Tag);
            if (isNew) result.Add(config);
        }
        catch (Exception e)
        {
            Log.Breadcrumb(e.ToString());
            Log.Error($"In {entry.Slug} Remote Teaser ({key}) Configuration could not be parsed: {definition}", Tag);
        }
    }
}
