/*
 * Sends the album's requests and writes their answers into the shared Feature.Instance. The base
 * classes decide how much an answer may change: BaseUserRequest hands over everything the player
 * has, QuickWinRequest only the wins, and ViewCardsRequest overrides it to take only the cards.
 * The two requests that collect chips for a chapter or book mark it as collected themselves.
 * Callers await RequestAsync, and the scenes take a null result as a failure.
 */
using Newtonsoft.Json.Linq;
using Source.Features.Symbols.Network.Response;

namespace Source.Features.Symbols.Network.Request;

/// <summary>Asks for the books, chapters, cards and packs.</summary>
public class ConfigRequest(string path = "symbols/config") : GenericRequest<ConfigResponse>(path)
{
    /// <summary>
    /// An answer without data leaves the album as it was. BuyExtraSlotsRequest inherits this, so
    /// what a purchase brings back takes the same way as the first configuration.
    /// </summary>
    protected override void HandleResponse(ConfigResponse answer)
    {
        if (answer.Data != null) Feature.Instance.SetGlobalData(answer.Data);
    }
}

/// <summary>Buys more places for found cards.</summary>
public sealed class BuyExtraSlotsRequest() : ConfigRequest("symbols/buy-card-extension");

/// <summary>A request that is answered with all that the player has.</summary>
public abstract class BaseUserRequest(string path) : GenericRequest<GetResponse>(path)
{
    /// <summary>
    /// The rewards come in maps of their own, so they are copied into the books and chapters of the
    /// same answer, in place. Subclasses that override only HandleResponse still get this step.
    /// </summary>
    protected override GetResponse? FinalizeResponse(GetResponse answer, JObject json, string text)
    {
        answer.Data?.CompletionRewards?.WriteTo(answer.Data.UserBooks, answer.Data.UserChapters);
        return answer;
    }

    /// <summary>
    /// Data goes on even when it is null, so SetUserData has to accept that. No version is compared
    /// here, unlike in the overrides further down.
    /// </summary>
    protected override void HandleResponse(GetResponse answer) => Feature.Instance.SetUserData(answer.Data);
}

public sealed class GetRequest() : BaseUserRequest("symbols/get");

/// <summary>Takes the found cards into the album.</summary>
public sealed class CollectAllRequest() : BaseUserRequest("symbols/collect-all");

/// <summary>Tells that the player has seen his new cards.</summary>
public sealed class ViewCardsRequest : BaseUserRequest
{
    /// <summary>
    /// ToList runs a lazy query once, here, so the ids are fixed when the request is made.
    /// </summary>
    public ViewCardsRequest(IEnumerable<int> cardIds) : base("symbols/view-cards") => AddField("cardIds", cardIds.ToList());

    protected override void HandleResponse(GetResponse answer)
    {
        // The name has to match the key that SymbolsParser uses for the same part, since both ask
        // IsNews about it.
        if (answer.Data != null && Feature.Instance.IsNews("userCards", answer.Data.Version)) Feature.Instance.SetUserCards(answer.Data.UserCards);
    }
}

public sealed class OpenBoosterRequest : BaseUserRequest
{
    public OpenBoosterRequest(int boosterPackId) : base("symbols/open-booster-pack") => AddField("boosterPackId", boosterPackId);
}

public sealed class ClaimBoosterRequest : BaseUserRequest
{
    public ClaimBoosterRequest(int boosterPackId) : base("symbols/claim-booster-pack") => AddField("boosterPackId", boosterPackId);
}

/// <summary>Changes only the quick wins.</summary>
public abstract class QuickWinRequest(string path) : BaseUserRequest(path)
{
    /// <summary>
    /// Books, cards and packs in the same answer are not taken over, and IsNews is not asked when
    /// the answer holds no quick wins.
    /// </summary>
    protected override void HandleResponse(GetResponse answer)
    {
        if (answer.Data?.Quickwin is { } quickWins && Feature.Instance.IsNews("quickwins", answer.Data.Version)) Feature.Instance.SetQuickWins(quickWins.Wins);
    }
}

public sealed class QuickWinDrawRequest() : QuickWinRequest("symbols/quick-win/draw");
public sealed class QuickWinCollectRequest() : QuickWinRequest("symbols/quick-win/collect");

public sealed class QuickWinInitRequest() : GenericRequest<QuickWinInitResponse>("symbols/quick-win/init");

/// <summary>Buys packs for jokers.</summary>
public sealed class BuyBoosterRequest : GenericRequest<BaseResponse>
{
    public BuyBoosterRequest(string bookTheme, int packageAmount) : base("symbols/buy-joker-booster-pack")
    {
        AddField("bookTheme", bookTheme);
        AddField("packageAmount", packageAmount);
    }
}

/// <summary>Takes the chips for a full chapter.</summary>
public sealed class CollectChapterRequest : GenericRequest<BaseResponse>
{
    private readonly int _id;

    /// <summary>
    /// The id is kept while it is being added as a field, because HandleResponse needs it again.
    /// </summary>
    public CollectChapterRequest(int userChapterId) : base("symbols/collect-chapter-completion") =>
        AddField("userChapterId", _id = userChapterId);

    protected override void HandleResponse(BaseResponse answer)
    {
        // Looked up only now, as the album may hold another object for this id than when the
        // request was sent. If there is none, nothing is marked, but SetDirty still runs.
        if (Feature.Instance.GetUserChapter(_id) is { } chapter) chapter.isCollected = true;
        Feature.Instance.SetDirty();
    }
}

/// <summary>Takes the chips for a full book.</summary>
public sealed class CollectBookRequest : GenericRequest<BaseResponse>
{
    private readonly int _id;

    public CollectBookRequest(int userBookId) : base("symbols/collect-user-book") =>
        AddField("userBookId", _id = userBookId);

    protected override void HandleResponse(BaseResponse answer)
    {
        // Same course as for a chapter: the mark is set locally once the answer is there.
        if (Feature.Instance.GetUserBook(_id) is { } book) book.isCollected = true;
        Feature.Instance.SetDirty();
    }
}
