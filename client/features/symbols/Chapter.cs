using Newtonsoft.Json;
using Source.Features.Symbols.Network.Request;

namespace Source.Features.Symbols;

/// <summary>A chapter of a book, with the cards that belong into it.</summary>
public sealed class Chapter
{
    public enum Theme { Orange, Green, Violet }

    public int orderBy;
    public string slug = "";
    public string title = "";
    public Theme theme;
    [JsonProperty("books")] private List<string>? BookSlugs { get; set; }
    [JsonProperty("cards")] private List<string>? CardSlugs { get; set; }

    [JsonIgnore] public UserChapter? UserChapter => Feature.Instance.GetUserChapter(slug);
    [JsonIgnore] public string ChapterLogoUrl => $"collection/set/{slug}.png";
    [JsonIgnore] public Book[] Books => Feature.Instance.GetBooks(BookSlugs);
    [JsonIgnore] public Card[] Cards => Feature.Instance.GetCards(CardSlugs);
    [JsonIgnore] public int CardCount => Cards.Length;

    /// <summary>Takes the signs for new and better cards away; the backend's answer brings the cards without them.</summary>
    public void MarkCardsAsSeen()
    {
        int[] seen = [.. Cards.Select(card => card.UserCard).OfType<UserCard>().Where(card => card.isNew || card.isHighBetsize).Select(card => card.id)];
        if (seen.Length > 0) new ViewCardsRequest(seen).Request();
    }
}
