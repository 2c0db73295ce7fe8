using System.Runtime.Serialization;
using Newtonsoft.Json;
using Newtonsoft.Json.Converters;
using Source.Core.L10n;

namespace Source.Features.Clubs;

/// <summary>A stretch of club levels, and what reaching it brings.</summary>
public sealed class ClubRank
{
    public enum Status { Current, Past, Future }

    public int rank;

    /// <summary>None for the stretch before the first rank.</summary>
    public int? levelMin;

    /// <summary>None for the last rank.</summary>
    public int? levelMax;
    public UnlockFeature[]? unlockFeatures;

    [JsonProperty("achieved")] private int? _achieved = null;

    [JsonIgnore]
    public string RankName => App.Instance.Localization.GetTranslatedText("clubs.rank_title", new TextReplacement("number", rank > 0 ? rank.ToRoman() : "0"));

    [JsonIgnore] public DateTime? Achieved => Member.ToDate(_achieved);
    [JsonIgnore] public string RankIconAddress => $"clubs/rank/icons/icon_{rank}";

    /// <summary>Seen from the player's club.</summary>
    [JsonIgnore]
    public Status RankStatus => rank.CompareTo(Feature.Instance.MyClub?.Rank?.rank ?? 0) switch { < 0 => Status.Past, > 0 => Status.Future, _ => Status.Current };
}

/// <summary>What a club gains with a rank.</summary>
[JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
public sealed class UnlockFeature
{
    [JsonConverter(typeof(StringEnumConverter))]
    public enum FeatureType
    {
        [EnumMember(Value = "club-user-increase")] UserIncrease,
        [EnumMember(Value = "club-logo-set")] NewLogoSet,
        [EnumMember(Value = "club-jackpot-stage")] ClubJackpot,
    }

    /// <summary>The club jackpot comes at the first stage and grows at the others.</summary>
    public enum JackpotType { Small, Medium, Large }

    public int level, userIncrease;
    public FeatureType type;
    public string? logoSet;
    public string[] logoSetLogos = [];
    public JackpotType jackpotStage;

    /// <summary>None where the picture says it all.</summary>
    [JsonIgnore]
    public string? RewardDescription => type switch
    {
        FeatureType.UserIncrease => Translate("clubs.rank_reward_club_user_increase", userIncrease),
        FeatureType.NewLogoSet => Translate(logoSetLogos.Length == 1 ? "clubs.rank_reward_club_logo_set" : "clubs.rank_reward_club_logo_set_multi", logoSetLogos.Length),
        FeatureType.ClubJackpot when jackpotStage != JackpotType.Small => App.Instance.Localization.GetTranslatedText("clubs.rank_reward_club_jackpot_stage"),
        _ => null,
    };

    [JsonIgnore] public string? RewardIconAddress => type == FeatureType.ClubJackpot && jackpotStage == JackpotType.Small ? "clubs/jackpot/logo_small" : null;

    private static string Translate(string slug, int number) => App.Instance.Localization.GetTranslatedText(slug, new TextReplacement("number", number.ToString()));
}
