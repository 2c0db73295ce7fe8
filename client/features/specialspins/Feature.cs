using System.Runtime.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Core.Notifications;
using Source.Network.Endpoints;

namespace Source.Features.SpecialSpins;

/// <summary>Knows in which games spins wait that the player owns; their icons say how many.</summary>
public sealed class Feature() : BaseFeature<Feature>("specialspins")
{
    /// <summary>Names the player's spins for requests that read them.</summary>
    internal const string State = "freespins";

    /// <summary>By their bookings: one that is told twice counts once.</summary>
    private readonly Dictionary<string, OpenSpin> _packets = [];

    public Dictionary<Game, int> OpenFreeSpins { get; } = [];
    public Dictionary<Game, int> OpenSpecialSpins { get; } = [];

    protected override Task InitializeAsync()
    {
        App.Instance.Socket.AddParser("suite_user_freespins-booked", new BookedParser());
        App.Instance.Socket.AddParser("suite_user_freespins-reload", new ReloadParser());
        Learn(() => new GetOpenSpinsRequest().RequestAsync(), isPushed: true);
        return Task.CompletedTask;
    }

    public bool GameHasSpecialSpins(Game game) => OpenFreeSpins.ContainsKey(game) || OpenSpecialSpins.ContainsKey(game);

    public void SetOpenSpins(IEnumerable<OpenSpin>? list)
    {
        _packets.Clear();
        AddGamesToList(list ?? []);
    }

    public void AddGamesToList(IEnumerable<OpenSpin> list)
    {
        // Spins without a booking can't be told apart, and add up.
        foreach (var spins in list.Where(spins => spins != null!)) _packets[spins.ID ?? Guid.NewGuid().ToString()] = spins;
        var before = OpenFreeSpins.Keys.Concat(OpenSpecialSpins.Keys).ToHashSet();
        OpenFreeSpins.Clear();
        OpenSpecialSpins.Clear();
        foreach (var spins in _packets.Values.Where(spins => Enum.IsDefined(spins.Variant)))
        {
            if (spins.GameSlug?.ToGame() is not { IsValid: true } game)
            {
                Log.Error($"Game '{spins.GameSlug}' for Spins of type '{spins.Variant}' was null. This should never happen, are you on staging?");
                continue;
            }
            var open = spins.Variant == SpinType.SpecialSpins ? OpenSpecialSpins : OpenFreeSpins;
            open[game] = open.GetValueOrDefault(game) + spins.Amount;
        }
        SetDirty();
        var now = OpenFreeSpins.Keys.Concat(OpenSpecialSpins.Keys).ToHashSet();
        if (now.SetEquals(before)) return;
        App.Instance.Data.Games.TellSignsChanged();
        if (!now.IsSubsetOf(before)) _ = App.Instance.Data.ContentControl.ReloadClustersAsync();
    }

    /// <summary>The backend writes which game, which kind and which bet into one text.</summary>
    public override void HandleReward(ref string key, SerializedReward serializedReward)
    {
        if (key != "freespins") return;
        foreach (var pair in (serializedReward.Data ?? "").Split('|').Select(pair => pair.Split('=', 2)))
        {
            if (pair is ["targetValue", var game]) serializedReward.SubType = game;
            if (pair is ["variant", var kind]) serializedReward.Theme = kind;
            if (pair is ["betAmount", var bet]) serializedReward.Extra = bet;
        }
        if (!string.IsNullOrEmpty(serializedReward.Theme)) key = serializedReward.Theme == "spins" ? "freespins" : serializedReward.Theme;
    }

    public override string GetRewardExtension(string modifiedType, string serializedRewardOriginType) =>
        serializedRewardOriginType == "freespins" ? "rewards/Freespins Reward Icon Extension" : "";
}

[JsonConverter(typeof(StringEnumConverter))]
public enum SpinType
{
    [EnumMember(Value = "spins")] FreeSpins,
    [EnumMember(Value = "special-spins")] SpecialSpins,
}

/// <summary>One packet of spins for one game.</summary>
public sealed class OpenSpin
{
    [JsonProperty("_id")] public string? ID { get; set; }

    /// <summary>None of the two when the backend says something that this client does not know.</summary>
    public SpinType Variant { get; set; } = (SpinType)(-1);

    /// <summary>"prize" for what came unasked.</summary>
    public string? Type { get; set; }
    [JsonProperty("value")] public string? GameSlug { get; set; }
    public int Amount { get; set; }
    public long BetAmount { get; set; }
    public int? ExpiresAt { get; set; }
}

/// <summary>Loads all spins that the player owns.</summary>
public sealed class GetOpenSpinsRequest() : GenericRequest<GetOpenSpinsResponse>("freespins/get")
{
    protected internal override string Reads => Feature.State;

    protected override void HandleResponse(GetOpenSpinsResponse answer) => Feature.Instance.SetOpenSpins(answer.Freespins?.Values);
}

public sealed class GetOpenSpinsResponse : BaseResponse
{
    /// <summary>Without any the backend may send an empty list.</summary>
    [SuppressErrorLogging] public Dictionary<string, OpenSpin>? Freespins { get; set; }
}

/// <summary>New spins; a present is told to the player.</summary>
public sealed class BookedParser : IMessageParser
{
    public void ParseMessage(JObject data)
    {
        if (data["payload"] is not JObject payload || payload.ToObject<Dictionary<string, OpenSpin>>() is not { } booked) return;
        App.Instance.Api.NoteChange(Feature.State);
        Feature.Instance.AddGamesToList(booked.Values);
        if (booked.Values.FirstOrDefault(spins => spins?.Type == "prize") is { } prize) App.Instance.Notifications.ShowNotification(new PrizeNotification(prize));
    }
}

/// <summary>Spins were played: the backend knows how many are left.</summary>
public sealed class ReloadParser : IMessageParser
{
    public void ParseMessage(JObject data)
    {
        App.Instance.Api.NoteChange(Feature.State);
        new GetOpenSpinsRequest().Request();
    }
}

public sealed class PrizeNotification : NotificationBase
{
    public PrizeNotification(OpenSpin spins)
    {
        PrefabAddress = "specialspins/notifications/prize";
        (Data["spins"], Data["game"]) = (spins.Amount, spins.GameSlug?.ToGame());
    }
}
