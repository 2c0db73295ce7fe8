/*
 * Holds one club as it is read from and written to JSON. Public fields and the private ones with a
 * JsonProperty carry the raw values; the ignored properties turn them into signs, dates, ranks and
 * languages at each read, so nothing derived is stored.
 */
using System.Globalization;
using Newtonsoft.Json;
using Source.Core.Localization;

namespace Source.Features.Clubs;

/// <summary>
/// A null in the JSON leaves a field at its default, so name stays "" rather than null.
/// </summary>
[JsonObject(ItemNullValueHandling = NullValueHandling.Ignore)]
public sealed class Club
{
    public enum ClubStatus { Active, Closed }
    public enum ClubAccessRule { Public, Private }

    /// <summary>Words in the description that give a club another sign; the first of them counts.</summary>
    private static readonly (string Word, string Logo)[] LogosByWord = [("Quenbrik", "logo_qnb"), ("RVPlim", "logo_rvp"), ("Halvoridt", "logo_hlv")];

    public string clubId = "", uuid = "", name = "";
    public ClubStatus status;
    public ClubAccessRule accessRule;
    public string? description;
    public string locale = "";

    /// <summary>How many members it has room for, and how many it has.</summary>
    public int userTotal, userCurrent;
    public int levelMin, rankLevel;
    public UnlockFeature? rankUnlockNext;

    [JsonProperty("logo")] private string _logo = "";
    [JsonProperty("created")] private int _created = 0;
    [JsonProperty("rank")] private int _rank = 0;
    [JsonProperty("rankProgress")] private int _rankProgress;
    [JsonProperty("rankLevelProgress")] private int _rankLevelProgress;

    [JsonIgnore] public string PureLogoSlug => _logo;

    [JsonIgnore]
    public string LogoSlug
    {
        // Case counts. A description with both RVPlim and Quenbrik gives logo_qnb, as the order of
        // the table decides, not that of the text. Without a match, or a description, Logo is null
        // and _logo is used.
        get => LogosByWord.FirstOrDefault(entry => description?.Contains(entry.Word, StringComparison.Ordinal) == true).Logo ?? _logo;
        // A word in the description still wins over what is set here; PureLogoSlug shows the set
        // value.
        set => _logo = value;
    }

    [JsonIgnore] public DateTime Created => UnixTime.ToDateTime(_created);

    /// <summary>None for a rank that is not on the path.</summary>
    [JsonIgnore] public ClubRank? Rank => Feature.Instance.GetRankFromIndex(_rank);
    [JsonIgnore] public float RankProgress => _rankProgress.ToFloatPercent();
    [JsonIgnore] public float RankLevelProgress => _rankLevelProgress.ToFloatPercent();

    [JsonIgnore]
    public CultureInfo Language
    {
        get => LocalizationManager.LocaleLongToCulturalInfo(locale);
        // Only locale is kept, so the culture must survive the way there and back.
        set => locale = LocalizationManager.CulturalInfoToLocaleLong(value);
    }

    /// <summary>Both in per cent.</summary>
    public void SetRankProgress(int rankProgress, int rankLevelProgress) => (_rankProgress, _rankLevelProgress) = (rankProgress, rankLevelProgress);
}
