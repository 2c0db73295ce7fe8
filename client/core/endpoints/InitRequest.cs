using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Source.Network.Endpoints.Init;

/// <summary>The first call of every start: tells the backend who starts, brings settings, clock and device id.</summary>
public sealed class InitRequest : GenericRequest<InitResponse>
{
    /// <param name="solarUniqueId">The device id of an earlier app on this device, if there was one.</param>
    public InitRequest(string? solarUniqueId) : base(ApiEndpoints.Init, addSession: false, handleBadConnection: false)
    {
        var (device, config) = (App.Instance.Device, App.Instance.Config);
        AddField("uniqueId", device.NativeId);
        AddField("locale", Device.LocaleLong);
        AddField("type", config.Platform.ToLowerString());
        AddField("version", config.AppVersion.ToString());
        AddField("store", device.Locale);
        AddField("bundleId", config.AppBundleId);
        if (!string.IsNullOrEmpty(solarUniqueId)) AddField("solarUniqueId", solarUniqueId);
    }

    protected override void HandleResponse(InitResponse finalResponse)
    {
        var data = App.Instance.Data;
        data.RemoteConfig.SetRemoteConfig(finalResponse.Config);
        if (finalResponse.Time > 0) data.ServerTimeDifference = finalResponse.Time - UnixTime.CurrentTime;
        if (finalResponse.DeviceId is { Length: > 0 } id) data.User.DeviceId = id;
        if (finalResponse.Cv is { } content) App.Instance.RemoteAssets.SetConfig(content.Cdn, content.Checksum);
    }
}

public sealed class InitResponse : BaseResponse
{
    public string? CountryCode { get; set; }

    /// <summary>The name under which the backend knows this installation.</summary>
    public string? DeviceId { get; set; }
    public RemoteConfigResponseData? Config { get; set; }
    public CvConfig? Cv { get; set; }

    /// <summary>The backend's clock, unix seconds.</summary>
    public int Time { get; set; }

    public sealed class RemoteConfigResponseData
    {
        public int Revision { get; set; }
        [JsonProperty("kelvoRemoteSettings")] public Dictionary<string, JToken>? RemoteSettings { get; set; }
    }

    /// <summary>Where content comes from: a host name, and the checksum of its list of versions.</summary>
    public sealed class CvConfig
    {
        public string? Cdn { get; set; }
        public string? Checksum { get; set; }
    }
}
