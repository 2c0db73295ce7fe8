/*
 * Asks for the player's current state and completes the answer from its raw JSON. FinalizeResponse
 * gets the already deserialized response, turns an invalid one into null, and then adds events,
 * inventory and unlock levels in that order, so an exception in one step skips the later ones.
 * NewsBefore is read when the request is created, not when it is sent.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Core.Network;
using Source.Network.Endpoints.Heartbeat.Response;
using Source.Network.Endpoints.Inventory;

namespace Source.Network.Endpoints.Heartbeat;

/// <summary>Refreshes everything the client knows about the player and the running events.</summary>
public sealed class HeartbeatRequest : GenericRequest<HeartbeatResponse>
{
    /// <param name="ignoreErrorCodes">Backend error codes that the caller expects.</param>
    public HeartbeatRequest(params int[] ignoreErrorCodes) : base(ApiEndpoints.Heartbeat)
    {
        // Adds to the inherited list, so codes already in it stay; without arguments nothing is
        // added.
        NotTraceableInternalErrorCodes.AddRange(ignoreErrorCodes);
        AddField("advertisingId", false);
        AddField("version", App.Instance.Config.AppVersion.ToString());
        AddField("configRevision", App.Instance.Data.RemoteConfig.ConfigRevision);
        AddField("lobby", "social");
        AddField("screen", "splash");
    }

    /// <summary>What the client knew about purses and level when it asked.</summary>
    internal int NewsBefore { get; } = App.Instance.Data.User.News;

    protected internal override bool NeedsFreshAnswer => true;

    protected override HeartbeatResponse? FinalizeResponse(HeartbeatResponse response, JObject objectResponse, string jsonResponse)
    {
        // Checked before the parsers run, because they throw on missing parts where this only
        // yields null.
        if (!response.IsValid) return null;
        ParseEvents(objectResponse, response);
        ParseInventory(objectResponse, response);
        ParseFeatureLockConfig(objectResponse, response);
        return response;
    }

    /// <summary>
    /// Adds the events that this app version can show and silently skips those that need a newer
    /// one. One malformed entry throws and ends the parsing for the whole answer. An order that is
    /// not a number becomes 1.
    /// </summary>
    private static void ParseEvents(JObject response, HeartbeatResponse finalResponse)
    {
        if (response["events"] is not JArray events) throw new InvalidDataException("The heartbeat has no list of events.");
        var version = App.Instance.Config.AppVersion;
        foreach (var entry in events)
            if (MinVersion(Required(entry, "outputData")) is not { } needed || needed <= version)
                finalResponse.Events.Add(new EventConfigResponseData(Text(entry, "slug"), Text(entry, "event_type"))
                {
                    SubType = Text(entry, "sub_type"),
                    Start = Time(entry, "start"),
                    End = Time(entry, "end"),
                    Order = long.TryParse(entry["order"]?.ToString(), out long order) ? order : 1,
                    OutputDataAsJson = Json(entry, "outputData"),
                    SettingsDataAsJson = Json(entry, "settings"),
                    TeaserDataAsJson = Json(entry, "mobileTeasers"),
                });
    }

    /// <summary>
    /// Throws when the entry is not an object or lacks the key. A key with a JSON null passes, and
    /// Text then makes an empty string of it.
    /// </summary>
    private static JToken Required(JToken entry, string key) => (entry as JObject)?[key] ?? throw new InvalidDataException($"An event has no '{key}'.");

    private static string Text(JToken entry, string key) => Required(entry, key).ToString();

    /// <summary>
    /// A present value that does not fit an int, such as an empty text or 2147483648, becomes
    /// 2147483647; a missing key still throws.
    /// </summary>
    private static int Time(JToken entry, string key) => int.TryParse(Text(entry, key), out int time) ? time : int.MaxValue;

    // The backend writes an empty object as an empty array.
    private static string Json(JToken entry, string key) => Required(entry, key).ToString(Formatting.None).Replace("[]", "{}");

    /// <summary>
    /// Null means no minimum, so the event is kept. Version.Parse throws on a text without a dot,
    /// such as "3", and compares part by part, so 10 ranks above 9.
    /// </summary>
    private static Version? MinVersion(JToken outputData) =>
        (outputData as JObject)?["minVersion"]?.ToString() is { Length: > 0 } version ? Version.Parse(version) : null;

    private static void ParseInventory(JObject response, HeartbeatResponse finalResponse)
    {
        // Only an absent key throws here. A JSON null is still a token, so it falls through to the
        // last case below and gives null.
        var inventory = response["user"]!["inventory"] ?? throw new InvalidDataException("The heartbeat has no inventory.");
        finalResponse.Inventory = inventory switch
        {
            JObject => inventory.ToObject<InventoryResponseData>(),
            // The backend writes an empty object so. What is neither changes nothing.
            JArray { Count: 0 } => new InventoryResponseData(),
            _ => null,
        };
    }

    private static void ParseFeatureLockConfig(JObject objectResponse, HeartbeatResponse response)
    {
        // Without a featureList object the method leaves FeatureUnlockConfig as it was, and
        // eventList is not read either.
        if (objectResponse["featureList"] is not JObject features) return;
        var serializer = JsonSerializer.Create(ApiManager.GetJsonSerializerSettings("featureList"));
        var levels = new Dictionary<string, HeartbeatResponse.UnlockConfig>();
        // A name in both lists keeps the levels of the first.
        foreach (var entry in features.Properties().Concat((objectResponse["eventList"] as JObject)?.Properties() ?? []))
            if (entry.Value is JObject config)
                levels.TryAdd(entry.Name, config.ToObject<HeartbeatResponse.UnlockConfig>(serializer)!);
        // Assigned only after both lists are read, so an exception during conversion leaves no
        // half-filled dictionary on the response.
        response.FeatureUnlockConfig = levels;
    }
}
