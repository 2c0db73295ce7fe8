/*
 * Draws the messages that the system writes into the chat, one class for each template that
 * ClubMessages.TemplateFor can choose, apart from the shared chips. Each SetAppearance runs when
 * MessageData is set, and reads the slug, the time or the values in ReplaceData. Names of members
 * go through ReplaceUsername, which may fill them in later, when they are loaded. ReadNumber and
 * ReadText give 0 and an empty text for missing data, so a message with gaps is still drawn.
 */
using Newtonsoft.Json.Linq;
using Source.AssetManagement.Assets;
using Source.Core.L10n;
using Source.Core.Network.Socket;
using Source.Features.Clubs.Components.Ranks;

namespace Source.Features.Clubs.Components.ChatSystem;

/// <summary>Somebody came, left, or leads now.</summary>
public sealed class SimpleSystemMessage : MessagePrefabBase
{
    public SceneObject? iconSpace;
    public SkinableImage? icon;
    public LocalizedText? message;
    public SkinableText? dateTime;

    protected override void SetAppearance(Message data)
    {
        var address = "clubs/icons/chat/" + data.Slug;
        // Not every slug has a picture. Without one the space is hidden too, and the icon keeps
        // its former address.
        bool hasIcon = AssetManager.DoesAddressableExist(address);
        iconSpace?.SetActive(hasIcon);
        if (hasIcon) icon!.Address = address;
        message!.TranslationSlug = SystemMessageTranslationSlug;
        dateTime!.Value = data.Created.TimeFormatted();
        ReplaceUsername(message);
    }
}

/// <summary>A member did well elsewhere.</summary>
public sealed class SpecialSystemMessage : MessagePrefabBase
{
    /// <summary>
    /// Words are looked for anywhere in the slug and the first hit wins: "symbols_book_finish"
    /// gives "symbols". "game_win_special" holds none of them, so Find returns an empty pair and
    /// the icon stays as the template has it.
    /// </summary>
    private static readonly (string Word, string Icon)[] Icons =
        [("league", "orvanta_league"), ("pjp", "orvanta"), ("journey", "jackpot_journey"), ("symbols", "symbols")];

    public SkinableImage? icon;
    public LocalizedText? message;
    public SkinableText? dateTime;

    /// <summary>The league that he is in now, and whether that is a higher one.</summary>
    public SceneObject? leagueExtraDisplay;
    public SkinableImage? upIndicator, leagueIcon;

    protected override void SetAppearance(Message data)
    {
        if (Array.Find(Icons, entry => data.Slug!.Contains(entry.Word, StringComparison.Ordinal)).Icon is { } logo)
            icon!.Address = "clubs/icons/chat/special_logos/" + logo;
        message!.TranslationSlug = SystemMessageTranslationSlug;
        dateTime!.Value = data.Created.TimeFormatted();
        // The values go along with the name in one set of replacements, so the text gets both
        // together once the name is known.
        ReplaceUsername(message, Values(data.Slug!));
        bool isLeague = data.Slug is "league_promotion" or "league_relegation";
        leagueExtraDisplay?.SetActive(isLeague);
        if (!isLeague) return;
        upIndicator?.Address = "clubs/icons/league/" + (data.Slug == "league_promotion" ? "ico_up" : "ico_down");
        leagueIcon?.Address = "clubs/icons/league/" + ReadText("new");
    }

    /// <summary>
    /// The keys must match the placeholders in the translated texts. NameOfLeague translates only
    /// from index 1 on; a name at index 0, or one not found (-1), is shown as it came.
    /// </summary>
    private TextReplacement Values(string slug) => slug switch
    {
        "league_promotion" or "league_relegation" => new("newLeagueName", NameOfLeague(ReadText("new"))),
        "symbols_book_finish" => new("bookName", Symbols.Look.Title(ReadText("title")).AsTyped()),
        "symbols_chapter_finish" => new("chapterName", Symbols.Look.Title(ReadText("title")).AsTyped()),
        "journey_finish" => new("mapName", ReadText("map").AsTyped()),
        "pjp_drawing_hits" => new("amount", ReadText("hits")),
        "game_win_special" => SpecialWin(),
        _ => new(),
    };

    /// <summary>In the player's language, if it is one of those he can play in.</summary>
    private static string NameOfLeague(string name) =>
        Array.IndexOf(League.Feature.LeagueDivisionSlugs, name.ToLowerInvariant()) is > 0 and var division ? League.Feature.TranslatedDivisionName(division) : name.AsTyped();

    /// <summary>
    /// The one case with two values of its own; the size of the win is itself a translated text.
    /// </summary>
    private TextReplacement SpecialWin()
    {
        var values = new TextReplacement("game", App.Instance.Data.Games.GetGame(ReadText("game"))?.Name);
        values.AddOrReplace("specialWinTextWithAmount", App.Instance.Localization.GetTranslatedText("clubs.task_type_win_size_" + ReadText("type")));
        return values;
    }
}

/// <summary>News of the challenge, with the way there.</summary>
public sealed class ChallengeMessage : MessagePrefabBase
{
    public LocalizedText? text1, text2;
    public DefaultButton? goToButton;

    protected override void OnCreate() => goToButton!.Clicked += GoThere;

    /// <summary>
    /// Rows are copied into the column, so the chat is found among the parents. Outside of a chat
    /// the click does nothing.
    /// </summary>
    private void GoThere() => SceneObject.GetComponentInParent<ClubMessages>()?.OpenChallenge();

    protected override void SetAppearance(Message data)
    {
        text1!.TranslationSlug = SystemMessageTranslationSlug;
        // Set before the return below, so that the second text is hidden for the other challenge
        // messages.
        text2?.SceneObject.SetActive(data.Slug == "challenge_task_finish");
        if (data.Slug != "challenge_task_finish") return;
        text2?.TranslationSlug = "clubs.task_collect_bubble";
        text1.SetReplacements("taskTitle", ReadTask(data.ReplaceData)?.Description ?? "", "", "");
        // Asks the challenge as it is now, not the message: once the task is no longer
        // Collectable, or is not found, a newly drawn row has its button disabled.
        goToButton!.Interactable = Clubs.Challenge?.GetTaskById(ReadNumber("taskId"))?.status == Task.TaskStatus.Collectable;
    }

    /// <summary>
    /// The task's fields lie directly in the message's data. Null, for missing or unreadable data,
    /// leaves the description empty.
    /// </summary>
    private static Task? ReadTask(JObject? data)
    {
        try
        {
            return data?.ToObject<Task>();
        }
        catch (Newtonsoft.Json.JsonException)
        {
            return null;   // of a kind that this client does not know
        }
    }
}

/// <summary>The club's jackpot has fallen.</summary>
public sealed class JackpotMessage : MessagePrefabBase
{
    public LocalizedText? replaceUsername;
    public SkinableText? jackpotAmount;

    protected override void SetAppearance(Message data)
    {
        // Read as long, since ReadNumber gives an int, which ends at 2,147,483,647.
        jackpotAmount!.Value = (data.ReplaceData?.Read<long>("amount") ?? 0).ToChipString(true);
        ReplaceUsername(replaceUsername);
    }
}

/// <summary>The club has reached a level.</summary>
public sealed class LevelUpMessage : MessagePrefabBase
{
    public SkinableImage? icon;
    public LocalizedText? message;
    public SkinableText? dateTime;

    protected override void SetAppearance(Message data)
    {
        int level = ReadNumber("levelNew");
        message!.SetReplacements("from", $"{ReadNumber("levelOld")}", "to", $"{level}");
        // A level without a rank gets the icon with the number 0; so the row has a picture in any
        // case.
        icon!.Address = Clubs.GetClubRankFromLevel(level)?.RankIconAddress ?? "clubs/rank/icons/icon_0";
        dateTime!.Value = data.Created.TimeFormatted();
    }
}

/// <summary>The club has moved into its next house.</summary>
public sealed class RankUpMessage : MessagePrefabBase
{
    public LocalizedText? replaceRank;
    public RankBadge? rankBadge;

    protected override void SetAppearance(Message data)
    {
        // For an index without a rank the badge and the text stay as they were. A missing "rank"
        // is read as index 0.
        if (Clubs.GetRankFromIndex(ReadNumber("rank")) is not { } rank) return;
        rankBadge!.Rank = rank;
        replaceRank!.SetReplacements("number", rank.RankName, "", "");
    }
}
