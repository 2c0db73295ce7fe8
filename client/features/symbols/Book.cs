/*
 * Describes one book as the configuration delivered it, and looks up everything else in the
 * Feature at each reading. Chapters, pack and the player's progress therefore follow newly stored
 * data, while status and times stay fixed for the life of the object. TimeLeft turns negative when
 * the status is overdue, which the Feature takes as a reason to load again.
 */
using Source.Features.Symbols.Network.Response;

namespace Source.Features.Symbols;

/// <summary>A book of the album, which runs for a time.</summary>
public sealed class Book(ConfigResponse.BookConfig data)
{
    public enum BookStatus
    {
        Upcoming,
        Active,

        /// <summary>No cards drop any more, but packs still fill it.</summary>
        Expired,
        Closed,
    }

    /// <summary>
    /// Only the names are kept; a missing list becomes an empty one.
    /// </summary>
    private readonly List<string> _chapterSlugs = data.Chapters ?? [];

    public string Slug { get; } = data.Slug;
    public string Title { get; } = data.Title ?? "";
    public string FlagTitle { get; } = data.FlagTitle;
    public string Theme { get; } = data.Theme ?? "";
    public BookStatus Status { get; } = data.Status;
    public DateTime StartTime { get; } = ToTime(data.Start);
    public DateTime ExpireTime { get; } = ToTime(data.End);
    public DateTime CloseTime { get; } = ToTime(data.CloseAt);
    public string OfferSlug { get; } = data.BoosterPackOfferSlug;

    public UserBook? UserBook => Feature.Instance.GetUserBook(Slug);
    public string BookCoverUrl => $"collection/books/{Theme}.png";
    public Chapter[] Chapters => Feature.Instance.GetChapters(_chapterSlugs);
    /// <summary>
    /// Two chapters with 9 and 12 cards give 21; a card listed in both would count twice.
    /// </summary>
    public int CardCount => Chapters.Sum(chapter => chapter.CardCount);
    public BoosterPack? BoosterPack => Feature.Instance.GetBoosterPackForBook(Slug);

    /// <summary>Until the next change of its status; negative when that is due.</summary>
    public TimeSpan TimeLeft => Status switch
    {
        BookStatus.Upcoming => StartTime - App.Instance.Data.ServerTime,
        BookStatus.Active => ExpireTime - App.Instance.Data.ServerTime,
        BookStatus.Expired => CloseTime - App.Instance.Data.ServerTime,
        _ => TimeSpan.Zero,
    };

    private static DateTime ToTime(long milliseconds) => UnixTime.ToDateTime(UnixTime.FromMilliseconds(milliseconds));
}
