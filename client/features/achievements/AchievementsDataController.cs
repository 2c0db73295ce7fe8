/*
 * Holds the player's overview, summary and categories as the server last told them, along with the
 * chosen filters and sort order. Each request stores its answer first and then raises its event,
 * so listeners can read the new data from here. Categories are kept by slug until ForgetCategories
 * drops them, after which GetAchievements and GetCategory return null and a view has to request
 * them again. Filters and sorting work on this kept data and send nothing to the server.
 */
using Source.Features.Achievements.Network.Model;
using Source.Features.Achievements.Network.Request;
using Source.Features.Achievements.Network.Response;

namespace Source.Features.Achievements;

/// <summary>What the client knows of the player's goals, and which of them he wants to see.</summary>
public sealed class AchievementsDataController
{
    public enum UiFilterTypes { NotStarted, InProgress, AvailableRewards, Unlocked }
    public enum UiSortTypes { Default, Alphabet, Progress, New }

    private readonly List<UiFilterTypes> _filters = [];
    /// <summary>
    /// A slug without an entry is not known yet, which is different from a category with empty
    /// lists.
    /// </summary>
    private readonly Dictionary<string, UserCategoryResponse.DataResponse> _categories = [];

    public UserOverviewResponse.DataResponse? UserOverviewData { get; private set; }
    public UserSummaryResponse.DataResponse? UserSummaryData { get; private set; }
    public UiSortTypes ActiveSortType { get; private set; }

    public event Action? UserOverviewDataReceived, UserSummaryDataReceived;

    /// <summary>Tells the category's slug.</summary>
    public event Action<string>? UserCategoryDataReceived;
    /// <summary>
    /// Carries the goal as the server returned it after collecting. Listeners must compare slug and
    /// game, for it is raised for whichever goal was collected.
    /// </summary>
    public event Action<Achievement>? UserRewardsCollected;

    // ---- requests

    public void RequestUserOverview(Action? failed = null) => new UserOverviewRequest().Request(answer =>
    {
        UserOverviewData = answer.Data;
        UserOverviewDataReceived?.Invoke();
    }, _ => failed?.Invoke());

    /// <returns>Whether it came.</returns>
    public async Task<bool> RequestUserSummary()
    {
        // Without an answer or its data the old summary stays and no event is raised.
        if (await new UserSummaryRequest().RequestAsync() is not { Data: { } summary }) return false;
        UserSummaryData = summary;
        UserSummaryDataReceived?.Invoke();
        return true;
    }

    public void RequestUserCategory(string categorySlug, Action? failed = null) => new UserCategoryRequest(categorySlug).Request(answer =>
    {
        // The slug is taken from the answer, not from the request, so store and event agree on the
        // category that really came.
        string slug = answer.Data!.Category!.CategorySlug;
        _categories[slug] = answer.Data;
        UserCategoryDataReceived?.Invoke(slug);
    }, _ => failed?.Invoke());

    /// <param name="gameSlug">Empty for goals in all games.</param>
    public void RequestUserRewardsCollect(string achievementSlug, string gameSlug, Action? failed = null) =>
        new UserRewardsCollectRequest(achievementSlug, gameSlug).Request(answer =>
        {
            // Cleared before the event, so a listener that looks up a category finds none rather
            // than one from before the collecting.
            ForgetCategories();
            UserRewardsCollected?.Invoke(answer.Data!);
            // Not awaited: the summary follows on its own and raises its own event, while the
            // collecting is already reported.
            _ = RequestUserSummary();
        }, _ =>
        {
            Log.Error("OnErrorRewardsCollectCallback", Feature.LogTag);
            failed?.Invoke();
        });

    /// <summary>They are asked for anew when somebody looks at them: the player has come further.</summary>
    public void ForgetCategories() => _categories.Clear();

    // ---- what the player wants to see

    public void SetFilter(UiFilterTypes filter, bool value)
    {
        // A filter stands in the list once at most, so a single Remove switches it off. Removing
        // one that isn't there does nothing.
        if (!value) _filters.Remove(filter);
        else if (!_filters.Contains(filter)) _filters.Add(filter);
    }

    public bool HasFilterSet() => _filters.Count > 0;
    public bool IsFilterActive(UiFilterTypes filter) => _filters.Contains(filter);
    public void SetSortTyp(UiSortTypes sortType) => ActiveSortType = sortType;

    public void ResetFilters()
    {
        _filters.Clear();
        ActiveSortType = UiSortTypes.Default;
    }

    /// <summary>
    /// Null means that the category must be requested first.
    /// </summary>
    public List<Achievement>? GetAchievements(string categorySlug) => _categories.GetValueOrDefault(categorySlug)?.Achievements;
    /// <summary>
    /// Without any filter nothing passes and the list is empty, so callers ask HasFilterSet first.
    /// An unknown category gives an empty list too.
    /// </summary>
    public List<Achievement> GetFilteredAchievements(string categorySlug) => GetAchievements(categorySlug)?.FindAll(Passes) ?? [];
    public List<Category>? GetCategory(string categorySlug) => _categories.GetValueOrDefault(categorySlug)?.Categories;

    /// <summary>Only categories that were looked at are known well enough to pass.</summary>
    public List<Category> GetFilteredCategory(string categorySlug) =>
        GetCategory(categorySlug)?.FindAll(category => GetFilteredAchievements(category.CategorySlug).Count > 0) ?? [];

    /// <summary>
    /// One matching filter is enough. With a goal of 10, progress 0 passes NotStarted, 3 passes
    /// InProgress, and 10 passes neither of them.
    /// </summary>
    private bool Passes(Achievement achievement) => _filters.Exists(filter => filter switch
    {
        UiFilterTypes.AvailableRewards => achievement.OpenRewards != null,
        UiFilterTypes.InProgress => achievement.Progress != 0 && achievement.Progress != achievement.Goal,
        UiFilterTypes.Unlocked => achievement.IsFirstStageCollected,
        _ => achievement.Progress == 0,
    });

    /// <summary>
    /// OrderBy is stable, so equals keep the order they came in; Default returns the sequence as it
    /// is. Goals without a finishing time count as 0 and come last under New.
    /// </summary>
    public IEnumerable<Achievement> Sort(IEnumerable<Achievement> achievements) => ActiveSortType switch
    {
        UiSortTypes.Alphabet => achievements.OrderBy(achievement => App.Instance.Localization.GetTranslatedText(DescriptionOf(achievement)),
            StringComparer.CurrentCultureIgnoreCase),
        UiSortTypes.Progress => achievements.OrderByDescending(achievement => achievement.Part),
        UiSortTypes.New => achievements.OrderByDescending(achievement => achievement.Finished ?? 0),
        _ => achievements,
    };

    /// <summary>
    /// Follows the same choice for categories. Under New, descending order puts those with updates
    /// first, as true ranks above false.
    /// </summary>
    public IEnumerable<Category> Sort(IEnumerable<Category> categories) => ActiveSortType switch
    {
        UiSortTypes.Alphabet => categories.OrderBy(category => category.GameName, StringComparer.CurrentCultureIgnoreCase),
        UiSortTypes.Progress => categories.OrderByDescending(category => category.UserAchievementAmount),
        UiSortTypes.New => categories.OrderByDescending(category => category.HasUpdates),
        _ => categories,
    };

    /// <summary>
    /// Serves as the translation slug on the card and as the key for sorting by alphabet, so the
    /// order matches the texts seen. "First_Win" gives "achievements.achievement_desc_first_win".
    /// </summary>
    public static string DescriptionOf(Achievement achievement) => "achievements.achievement_desc_" + achievement.AchievementSlug.ToLowerInvariant();
}
