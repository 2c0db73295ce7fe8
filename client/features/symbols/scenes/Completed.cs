/*
 * Drives the two popups that announce a full chapter or a full book and pay its reward. Initialize
 * takes the finished item from the scene parameter and fills the display, while the shared base
 * class works only through the Id and Request that each subclass derives from that item. Collect
 * sends the request and reports whether an answer came; it does not call Celebrate, so the caller
 * has to join the two. If the item is missing, Initialize logs and stops, Id is 0, Request is null
 * and Collect returns false without sending anything.
 */
using Source.Features.Symbols.Components;
using Source.Features.Symbols.Network.Request;
using Source.Features.Symbols.Network.Response;
using Source.Features.Symbols.Scenes.SubViews;

namespace Source.Features.Symbols.Scenes;

/// <summary>Something is full and pays. The popup stays until the chips are booked; a refusal leaves them to be collected.</summary>
public abstract class CompletedScene : SceneController, IAlbumPopup
{
    public ChipsStream? chips;
    public SceneObject? collectButton;

    /// <summary>
    /// SymbolsScene stores this id when the popup is shown and uses it to remember what the player
    /// has put off, so it must match the id of the user's own record, not that of the catalogue
    /// entry.
    /// </summary>
    public abstract int Id { get; }

    /// <summary>
    /// Request is read once into a local, because each read builds a new request object. A missing
    /// request and a null response both count as not collected.
    /// </summary>
    public async Task<bool> Collect() => Request is { } request && await request.RequestAsync() != null;

    protected abstract GenericRequest<BaseResponse>? Request { get; }

    public void Celebrate()
    {
        // First it closes: they fly into the album's own purse.
        CloseScene();
        chips?.MakeItRain();
    }
}

/// <summary>A chapter is full.</summary>
public sealed class ChapterCompleteScene : CompletedScene
{
    public SkinableText? winAmount;
    public ChapterCard[] chapterCards = [];

    private Chapter? _completedChapter;

    public override int Id => _completedChapter?.UserChapter?.id ?? 0;

    public override void Initialize(SceneParameter parameter)
    {
        _completedChapter = parameter.GetValueAs<Chapter>("chapter");
        if (_completedChapter == null)
        {
            Log.Error("Parameter 'chapter' not supplied.");
            return;
        }
        _ = Jukebox.PlayOneShot("symbols/sound/chapter_complete");
        winAmount?.Value = (_completedChapter.UserChapter?.completionReward ?? 0).ToNarrowChipString();
        foreach (var card in chapterCards)
        {
            card.ChapterData = _completedChapter;
            card.HideBadges();
        }
    }

    protected override GenericRequest<BaseResponse>? Request => _completedChapter?.UserChapter is { } own ? new CollectChapterRequest(own.id) : null;
}

/// <summary>A whole book is full; who raced for it sees his place.</summary>
public sealed class BookCompleteScene : CompletedScene
{
    public LocalizedText? cashbookComplete;
    public SkinableText? winAmount, raceName;
    public BookCover? bookCover;
    public SceneObject? race;
    public RaceUser? raceUser;

    private Book? _completedBook;

    public override int Id => _completedBook?.UserBook?.id ?? 0;

    public override void Initialize(SceneParameter parameter)
    {
        _completedBook = parameter.GetValueAs<Book>("book");
        if (_completedBook == null)
        {
            Log.Error("Parameter 'book' not supplied.");
            return;
        }
        _ = Jukebox.PlayOneShot("symbols/sound/book_complete");
        cashbookComplete?.SetReplacements("city", Look.Title(_completedBook.Title), "", "");
        winAmount?.Value = (_completedBook.UserBook?.completionReward ?? 0).ToNarrowChipString();
        bookCover?.BookData = _completedBook;
        bookCover?.HideBadges();
        DisplayPlayerRace(_completedBook.UserBook);
    }

    public void DisplayPlayerRace(UserBook? userBook)
    {
        var races = new[]
        {
            (RaceOverview.Division.Bronze, userBook?.BronzeRace), (RaceOverview.Division.Silver, userBook?.SilverRace),
            (RaceOverview.Division.Gold, userBook?.GoldRace),
        };
        // Takes the first division, from bronze to gold, whose race is marked as the player's
        // cluster: if silver and gold were both marked, silver would win. Without a match
        // Array.Find returns the default tuple, whose Race is null, so the race panel is hidden
        // and the method ends.
        var (division, own) = Array.Find<(RaceOverview.Division Division, GetResponse.Division? Race)>(races, entry => entry.Race is { IsCurrentUserCluster: true });
        race?.SetActive(own?.User != null);
        if (own?.User is not { } entry) return;
        var player = App.Instance.Data.User;
        // The entry gets the local player's present avatar, cosmetics and name before it is handed
        // to raceUser below.
        entry.AvatarData = new Avatar.AvatarData { Id = App.Instance.UserId, AvatarUrl = player.Avatar, Cosmetics = player.EquippedCosmetics, Name = player.UserName };
        raceName?.SetSlug("symbols.ranking_division_" + division.ToString().ToLowerInvariant());
        raceName?.ColorAddress = Look.RaceColor(division);
        raceUser?.Division = division;
        raceUser?.UserData = entry;
    }

    protected override GenericRequest<BaseResponse>? Request => _completedBook?.UserBook is { } own ? new CollectBookRequest(own.id) : null;
}
