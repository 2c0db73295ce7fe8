using Newtonsoft.Json;
using Source.Features.Symbols.Network.Response;

namespace Source.Features.Symbols;

/// <summary>A card, and the bet with which it was won.</summary>
public class CardBase
{
    [JsonProperty("card")] public string slug = "";
    public long betSize;
}

/// <summary>A card that the player owns.</summary>
public sealed class UserCard : CardBase
{
    public int id;
    public bool isNew;

    /// <summary>It was won with a better bet than before.</summary>
    public bool isHighBetsize;

    /// <summary>It lies in the album; the others wait among the found cards.</summary>
    public bool isCollected;

    public long created;
    public string source = "";
    [JsonProperty("assetSlug")] private string? OwnAsset { get; set; }
    private CardBase? _duplicate;

    [JsonIgnore] public string AssetSlug => string.IsNullOrEmpty(OwnAsset) ? slug : OwnAsset;

    /// <summary>The same card, found once more.</summary>
    [JsonIgnore] public CardBase? Duplicate => _duplicate ??= Feature.Instance.FindDuplicate(slug);

    [JsonIgnore] public bool IsDuplicate => Duplicate != null;
}

/// <summary>How far the player is with a chapter.</summary>
public sealed class UserChapter
{
    public int id;
    [JsonProperty("userCards")] private List<int>? CardIds { get; set; }
    [JsonProperty("chapter")] public string slug = "";
    public bool isCompleted;
    public bool isCollected;
    public long completionReward;

    [JsonIgnore] public UserCard[] Cards => Feature.Instance.GetUserCards(CardIds);
    [JsonIgnore] public int CollectedCardAmount => Cards.Length;
    [JsonIgnore] public bool HasNewCards => Cards.Any(card => card.isNew);
    [JsonIgnore] public bool HasBetterCards => Cards.Any(card => card.isHighBetsize);
}

/// <summary>How far the player is with a book.</summary>
public sealed class UserBook
{
    public int id;
    [JsonProperty("userChapters")] private List<int>? ChapterIds { get; set; }
    [JsonProperty("book")] public string slug = "";
    public bool isCompleted;
    public bool isCollected;
    public long completionReward;

    [JsonIgnore] public UserChapter[] Chapters => Feature.Instance.GetUserChapters(ChapterIds);
    [JsonIgnore] public UserCard[] CollectedCards => [.. Chapters.SelectMany(chapter => chapter.Cards)];
    [JsonIgnore] public int CollectedCardAmount => Chapters.Sum(chapter => chapter.CollectedCardAmount);
    [JsonIgnore] public bool HasNewCards => Chapters.Any(chapter => chapter.HasNewCards);
    [JsonIgnore] public bool HasBetterCards => Chapters.Any(chapter => chapter.HasBetterCards);

    [JsonIgnore] public GetResponse.Division? BronzeRace => Races?.Bronze;
    [JsonIgnore] public GetResponse.Division? SilverRace => Races?.Silver;
    [JsonIgnore] public GetResponse.Division? GoldRace => Races?.Gold;
    private GetResponse.RaceRanks? Races => Feature.Instance.RaceData?.GetValueOrDefault(id);
}

/// <summary>A pack that the player owns.</summary>
public sealed class UserBooster
{
    public enum BoosterStatus
    {
        Open,

        /// <summary>It was cut open, and its cards wait to be claimed.</summary>
        Collectable,
        Collected,
    }

    public int id;
    public BoosterStatus status;
    public long betSize;
    [JsonProperty("book")] public string bookSlug = "";
    public long created;
    public List<string>? cardSlugs;
    public string configSlug = "";
    public int packageAmount;

    /// <summary>A card that the album does not know is an empty place.</summary>
    [JsonIgnore] public Card?[] Cards => [.. (cardSlugs ?? []).Select(Feature.Instance.GetCard)];

    [JsonIgnore] public string HeadlineUrl => Feature.Instance.GetBook(bookSlug) is { } book ? BoosterPack.GetHeadlineUrl(book.Theme) : "";
}
