/*
 * Draws the views of the hall and keeps the visible one up to date. SetVisible shows or hides a
 * view through its canvas group and draws it when it appears, and the feature's UpdateList event
 * redraws a view only while it is visible. MainView rebuilds its cards when the overview arrives,
 * two views load a fixed category into their list, and GamesView changes between the list of games
 * and the goals of one. Overrides of OnCreate and OnDestroy must call the base, which holds the
 * UpdateList subscription.
 */
using Source.Features.Achievements.Components;
using Source.Features.Achievements.Network.Model;

namespace Source.Features.Achievements.Views;

/// <summary>One of the hall's views, of which one is seen.</summary>
public abstract class BasicView : Component
{
    public string ViewName = "";

    private CanvasGroup? _group;

    public bool IsVisible { get; private set; }

    protected override void OnCreate() => Feature.Instance.UpdateList += UpdateList;

    protected override void OnDestroy()
    {
        if (Feature.Instance is { } feature) feature.UpdateList -= UpdateList;
    }

    public void UpdateList()
    {
        if (IsVisible) ReDrawList();
    }

    public void SetVisible(bool value, bool force = false)
    {
        // IsVisible starts as false whatever the group shows, so the first hiding takes effect
        // only with force. With force a view that is already visible is also drawn again.
        if (!force && value == IsVisible) return;
        IsVisible = value;
        // Only the group changes and the object stays active, so a hidden view keeps its
        // subscriptions and has to check IsVisible itself.
        _group ??= GetComponent<CanvasGroup>()!;
        (_group.Alpha, _group.BlocksInput, _group.Interactable) = (value ? 1 : 0, value, value);
        if (!value) return;
        Log.Print("SHOW: " + ViewName, Feature.LogTag);
        ReDrawList();
    }

    public virtual void ReDrawList() { }
}

/// <summary>What is nearly reached, and the way to all the rest.</summary>
public sealed class MainView : BasicView
{
    public AchievementCard? achievementCard;
    public SceneObject? scrollView, categoryView, loader, failed;
    public CategoryItem? categoryItem;

    private static AchievementsDataController Data => Feature.Instance.DataController!;

    protected override void OnCreate()
    {
        base.OnCreate();
        Data.UserOverviewDataReceived += OnOverview;
        Data.UserRewardsCollected += OnCollected;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // The feature or its controller may be gone before this view; then there is nothing left
        // to unsubscribe from.
        if (Feature.Instance?.DataController is not { } data) return;
        data.UserOverviewDataReceived -= OnOverview;
        data.UserRewardsCollected -= OnCollected;
    }

    /// <summary>It may have been the last that waited in its category.</summary>
    private void OnCollected(Achievement achievement) => UpdateList();

    public override void ReDrawList()
    {
        failed?.SetActive(false);
        // The loader shows only while there is no overview at all; on later redraws the old cards
        // stay until new data replaces them.
        loader?.SetActive(Data.UserOverviewData == null);
        Data.RequestUserOverview(() =>
        {
            if (!this.IsAlive()) return;
            loader?.SetActive(false);
            // Failure is shown only when there are no cards, so those of an earlier answer remain
            // in use.
            failed?.SetActive(scrollView!.Children.Count == 0);
        });
    }

    private void OnOverview()
    {
        loader?.SetActive(false);
        // Walks a copy, because destroying a child may change the collection during the loop. A
        // list missing from the answer counts as empty: the old entries go and none follow.
        foreach (var old in scrollView!.Children.ToArray()) old.Destroy();
        foreach (var achievement in Data.Sort(Data.UserOverviewData!.HotTopics ?? [])) achievementCard!.Copy(scrollView!).AchievementData = achievement;
        foreach (var old in categoryView!.Children.ToArray()) old.Destroy();
        foreach (var category in Data.UserOverviewData.Categories ?? [])
        {
            var item = categoryItem!.Copy(categoryView!);
            item.Category = category;
            item.PressCategoryItemEvent += OnPressCategoryItem;
        }
    }

    public void OnPressCategoryItem(Category category) => Feature.Instance.FireSwitchCategoryBySlug(category.CategorySlug);
}

/// <summary>Goals in all games together.</summary>
public sealed class GeneralView : BasicView
{
    public AchievementListView? achievementListView;

    public override void ReDrawList() => achievementListView!.LoadAchievement("general");
}

/// <summary>Goals for those who know many games.</summary>
public sealed class SlotMasterView : BasicView
{
    public AchievementListView? slotAchievementListView;

    public override void ReDrawList() => slotAchievementListView!.LoadAchievement("games-general");
}

/// <summary>All games; a tap shows the goals of one.</summary>
public sealed class GamesView : BasicView
{
    public CategoryListView? slotCategoryListView;
    public AchievementListView? slotAchievementListView;

    /// <summary>Whose medals are shown.</summary>
    public SkinableText? gameName;

    /// <summary>
    /// The active state of the goal list is the only record of which half is shown, so Show has to
    /// switch both halves together.
    /// </summary>
    public bool ShowsGame => slotAchievementListView!.SceneObject.ActiveSelf;

    protected override void OnCreate()
    {
        base.OnCreate();
        slotCategoryListView!.SelectCategoryItemEvent += OnSelected;
        Feature.Instance.UiActionEvent += OnAction;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (Feature.Instance is { } feature) feature.UiActionEvent -= OnAction;
    }

    private void OnSelected(Category category) => ShowGame(category.CategorySlug, category.GameName);

    /// <summary>
    /// Doesn't make the view itself visible; the side bar does that before it calls. It knows only
    /// the slug, so the name is then left empty.
    /// </summary>
    public void ShowGame(string categorySlug, string? name = null)
    {
        gameName!.Value = name ?? "";
        Show(isGame: true);
        slotAchievementListView!.LoadAchievement(categorySlug);
    }

    private void OnAction(Feature.UiActionTypes type)
    {
        // Does nothing when no game is open, so the side bar can fire BackButton at every switch.
        if (type != Feature.UiActionTypes.BackButton || !ShowsGame) return;
        slotAchievementListView!.ResetListView();
        Show(isGame: false);
        // A hidden view need not be refreshed here, since SetVisible draws it when it appears.
        if (IsVisible) slotCategoryListView!.UpdateList();
    }

    private void Show(bool isGame)
    {
        slotCategoryListView!.SceneObject.SetActive(!isGame);
        slotAchievementListView!.SceneObject.SetActive(isGame);
        gameName!.SceneObject.SetActive(isGame);
    }

    public override void ReDrawList()
    {
        if (ShowsGame) slotAchievementListView!.UpdateList();
        else slotCategoryListView!.UpdateList();
    }
}
