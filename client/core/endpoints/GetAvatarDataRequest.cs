using Newtonsoft.Json;
using Source.Network.Endpoints.CosmeticItems;

namespace Source.Network.Endpoints.User;

/// <summary>What others see of some players. Screens ask <see cref="Source.Data.AvatarDataCache"/>, which remembers them.</summary>
public sealed class GetAvatarDataRequest : GenericRequest<GetAvatarDataResponse>
{
    public GetAvatarDataRequest(IEnumerable<string> userIds) : base("users/avatar-data/get") =>
        AddField("userIds", userIds.ToArray());

    /// <summary>Servers write nobody as an empty list.</summary>
    protected override string PreParseRawJson(string json) => json.Replace("\"avatarData\":[]", "\"avatarData\":{}", StringComparison.Ordinal);
}

/// <summary>The same for the players of a competition.</summary>
public sealed class GetAvatarDataCompetition2Request : GenericRequest<GetAvatarDataResponse>
{
    public GetAvatarDataCompetition2Request(IEnumerable<string> userIds) : base("competitions2/getAvatarData") =>
        AddField("userIds", string.Join(' ', userIds));
}

public sealed class GetAvatarDataResponse : BaseResponse
{
    /// <summary>By player id.</summary>
    public Dictionary<string, UserDetails?>? AvatarData { get; set; }

    public sealed class UserDetails
    {
        [JsonProperty("_id")] public string? ID { get; set; }
        public string? Name { get; set; }
        public string? Status { get; set; }

        /// <summary>Absolute, or relative to the web site.</summary>
        public string? AvatarUrl { get; set; }
        public string? AvatarSize { get; set; }
        public Loyalty? Loyalty { get; set; }
        public Avatar.League? League { get; set; }

        /// <summary>What the player wears.</summary>
        public AvatarCosmeticData[]? Cosmetics { get; set; }
        public bool Premium { get; set; }
        public int Level { get; set; }
    }

    public sealed class Loyalty
    {
        public int Level { get; set; }
        public int Show { get; set; }
    }
}
