using Newtonsoft.Json.Linq;
using Source.Network.Endpoints.Init;

namespace Source.Core.Data;

/// <summary>The settings by which the backend steers the client. What it leaves out has a default.</summary>
public sealed class RemoteConfig
{
    /// <summary>Tells the backend with every heartbeat which settings this client runs with.</summary>
    public int ConfigRevision { get; private set; }
    public JTokenNode RootNode { get; private set; } = new();

    public TimeSpan UserDeleteTime => TimeSpan.FromSeconds(GetRemoteSetting(604800, "user-delete-time"));
    public int FeedbackFirstShowAfterAppStarts => GetRemoteSetting(0, "feedback", "show-first-after-appstarts");

    /// <summary>Starts between two offers of the feedback prompt: 0 never repeats it, -1 shows it every time.</summary>
    public int FeedbackShowAfterEachAppStarts => GetRemoteSetting(0, "feedback", "show-after-each-appstarts");
    public string TOCLink => SiteLink("tos");
    public string ImprintLink => SiteLink("imprint");
    public string SecurityLink => SiteLink("security");
    public TimeSpan NotificationCoolDown => TimeSpan.FromMinutes(GetRemoteSetting(8, "features", "notifications", "cooldown-minutes"));
    public bool ShopCanRedeemCoupon => GetRemoteSetting(false, "features", "shop", "allow-coupon-redeem");
    public bool MagicWheelVideoDoubleFeatureEnabled => !GetRemoteSetting(false, "features", "magic-wheel", "video_double_disabled");
    public bool MagicWheelVideoTimeReduceFeatureEnabled =>
        !GetRemoteSetting(false, "features", "magic-wheel", "video_timereducing_disabled");

    /// <summary>Long locales that the player may choose.</summary>
    public List<string> SupportedLanguages =>
        (GetRemoteSetting<JToken>(new JArray(), "languages") as JArray)?.Select(language => language.ToString()).ToList() ?? [];

    /// <summary>Help videos of the clubs by topic.</summary>
    public Dictionary<string, string?> ClubsHelpVideoIDs =>
        Guarded(["clubs_help_video_ids"], [], () => RootNode["clubs_help_video_ids"]?.ToDictionary<string>());

    /// <summary>Place of a lobby row; -1 when the backend does not say.</summary>
    public int GetClusterSortIndex(string clusterName) => GetRemoteSetting(-1, "cluster_sorting", clusterName);

    public bool GetBlockBetLayer(string gamePublisher) => GetRemoteSetting(false, "block-bet-layer", gamePublisher);

    public void SetRemoteConfig(InitResponse.RemoteConfigResponseData? config)
    {
        ConfigRevision = config?.Revision ?? 0;
        ParseRemoteSettings(config?.RemoteSettings);
    }

    public void ParseRemoteSettings(Dictionary<string, JToken>? remoteSettings)
    {
        RootNode = new JTokenNode();
        foreach (var (name, value) in remoteSettings ?? []) RootNode.Append(name, value);
    }

    /// <summary>The setting at the end of a path of keys; the default when it is missing or of another type.</summary>
    public T GetRemoteSetting<T>(T defaultValue, params string[] path) => Guarded(path, defaultValue, () =>
    {
        var node = RootNode;
        foreach (var key in path[..^1]) node = (node ?? throw new KeyNotFoundException($"Nothing above '{key}'."))[key];
        return node == null ? defaultValue : node.GetValueFrom(path[^1], defaultValue);
    });

    public static string GetFullPath(params string[] path) => string.Join('/', path);

    private static T Guarded<T>(string[] path, T defaultValue, Func<T?> read)
    {
        try
        {
            return read() ?? defaultValue;
        }
        catch (Exception)
        {
            Log.Warning("Error while getting remote setting: " + GetFullPath(path));
            return defaultValue;
        }
    }

    private string SiteLink(string name) => $"{App.Instance.Config.WebsiteUrl}/{GetRemoteSetting("", "external-sidebar-links", name)}";
}
