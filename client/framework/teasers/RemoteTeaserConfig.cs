using Newtonsoft.Json;

namespace Source.Core.Teasers;

/// <summary>A teaser that the backend describes.</summary>
public sealed class RemoteTeaserConfig
{
    public enum PrefabLoadType { Custom, RemoteImage }

    public string? Scene { get; set; }
    public string? Prefab { get; set; }
    public int Priority { get; set; } = -1;
    public TeaserType Type { get; set; }
    public string? Asset { get; set; }

    /// <summary>What a tap does, and with what.</summary>
    public string? Action { get; set; }
    public string? Param { get; set; }
    public bool HideCountDown { get; set; }
    public int CountDownPosition { get; set; }
    public DateTime EndDateTime { get; set; }

    [JsonIgnore] public PrefabLoadType PrefabType => Enum.TryParse(Prefab, ignoreCase: true, out PrefabLoadType type) && Enum.IsDefined(type) ? type : PrefabLoadType.Custom;
    [JsonIgnore] public string Id => $"{Asset}@{Type}";

    /// <summary>Both describe the same teaser, so a tile that is there may stay.</summary>
    public bool Compare(RemoteTeaserConfig newConfig) =>
        (Priority, Id, Type, Action, Param, Prefab, HideCountDown, EndDateTime)
        == (newConfig.Priority, newConfig.Id, newConfig.Type, newConfig.Action, newConfig.Param, newConfig.Prefab, newConfig.HideCountDown, newConfig.EndDateTime);
}
