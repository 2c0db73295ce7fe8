using System.Numerics;
using Source.Features.Achievements.Network.Model;

namespace Source.Features.Achievements.Components;

/// <summary>Shows what the controller knows of a category, and asks for what it doesn't know yet.</summary>
public abstract class CategoryContents : Component
{
    public SceneObject? scrollContentView;
    public ScrollView? scrollRect;
    public string categorySlug = "";

    /// <summary>Stand in for the list while it is on its way, could not be had, or has nothing to show.</summary>
    public SceneObject? loader, failed, empty;

    protected static AchievementsDataController Data => Feature.Instance.DataController!;

    protected override void OnCreate() => Data.UserCategoryDataReceived += OnReceived;

    protected override void OnDestroy()
    {
        if (Feature.Instance?.DataController is { } data) data.UserCategoryDataReceived -= OnReceived;
    }

    protected abstract bool IsKnown { get; }

    /// <summary>Shows the list anew, and says whether there is anything in it.</summary>
    protected abstract bool Fill();

    public void UpdateList()
    {
        if (categorySlug == "") return;
        failed?.SetActive(false);
        if (IsKnown)
        {
            ReLoadList();
            return;
        }
        ResetListView();
        empty?.SetActive(false);
        loader?.SetActive(true);
        string slug = categorySlug;
        Data.RequestUserCategory(slug, () =>
        {
            if (!this.IsAlive() || slug != categorySlug) return;
            loader?.SetActive(false);
            failed?.SetActive(true);
        });
    }

    public void ReLoadList()
    {
        if (categorySlug == "") return;
        loader?.SetActive(false);
        failed?.SetActive(false);
        ResetListView();
        bool isFilled = Fill();
        empty?.SetActive(!isFilled);
        scrollRect?.NormalizedPosition = new Vector2(0, 1);
    }

    public virtual void ResetListView()
    {
        scrollContentView!.DestroyChildren();
    }

    private void OnReceived(string slug)
    {
        if (slug == categorySlug) ReLoadList();
    }
}

/// <summary>The medals of one category.</summary>
public sealed class AchievementListView : CategoryContents
{
    public AchievementCard? achievementCard;

    protected override bool IsKnown => GetAchievementsData() != null;

    public List<Achievement>? GetAchievementsData() => categorySlug == "" ? null
        : Data.GetAchievements(categorySlug) == null ? null
        : Data.HasFilterSet() ? Data.GetFilteredAchievements(categorySlug) : Data.GetAchievements(categorySlug);

    public void LoadAchievement(string slug)
    {
        categorySlug = slug;
        UpdateList();
    }

    protected override bool Fill()
    {
        if (GetAchievementsData() is not { Count: > 0 } achievements) return false;
        foreach (var achievement in Data.Sort(achievements)) achievementCard!.Copy(scrollContentView!).AchievementData = achievement;
        return true;
    }
}

/// <summary>The games, a page at a time: the next one comes when the player gets near the end.</summary>
public sealed class CategoryListView : CategoryContents
{
    private const int _maxItems = 12;
    private const float NearTheEnd = 0.05f;

    public CategoryItem? categoryItem;

    private readonly List<CategoryItem> _items = [];
    private List<Category> _categories = [];
    private float _seenAt = float.NaN;
    private (int From, int To) _shown;
    private bool _hasNewRows;

    public event Action<Category>? SelectCategoryItemEvent;

    public int ItemCount => _items.Count;

    protected override bool IsKnown => Data.GetCategory(categorySlug) != null;

    public override void ResetListView()
    {
        _items.Clear();
        _shown = default;
        base.ResetListView();
    }

    protected override bool Fill()
    {
        _categories = [.. Data.Sort((Data.HasFilterSet() ? Data.GetFilteredCategory(categorySlug) : Data.GetCategory(categorySlug)) ?? [])];
        CreatePage();
        return _items.Count > 0;
    }

    private void CreatePage()
    {
        foreach (var category in _categories.Skip(_items.Count).Take(_maxItems).ToArray())
        {
            var item = categoryItem!.Copy(scrollContentView!);
            item.Category = category;
            item.PressCategoryItemEvent += OnPressCategoryItem;
            _items.Add(item);
        }
        (_seenAt, _shown.To, _hasNewRows) = (float.NaN, _items.Count, true);
    }

    public void OnPressCategoryItem(Category category) => SelectCategoryItemEvent?.Invoke(category);

    /// <summary>Bound to the scroll view.</summary>
    public void OnScrolled(Vector2 position)
    {
        if (position.Y <= NearTheEnd && scrollRect!.VisiblePart(1) < 1 && _items.Count < _categories.Count) CreatePage();
    }

    /// <summary>Only rows in view are drawn and laid out, however many games there are.</summary>
    protected override void OnLateFrame()
    {
        if (_items.Count == 0 || scrollRect!.Content!.AnchoredPosition.Y == _seenAt) return;
        // These get their places at the end of their first frame.
        if (_hasNewRows)
        {
            _hasNewRows = false;
            return;
        }
        _seenAt = scrollRect.Content.AnchoredPosition.Y;
        float middle = scrollRect.Transform.Position.Y, reach = scrollRect.Box.Size.Y / 2 + 1.5f * _items[0].Box.Size.Y;
        var (from, to) = (FirstBelow(middle + reach), FirstBelow(middle - reach));
        for (int i = _shown.From; i < _shown.To; i++)
            if (i < from || i >= to) _items[i].body!.SetActive(false);
        for (int i = from; i < to; i++) _items[i].body!.SetActive(true);
        _shown = (from, to);
    }

    /// <summary>The rows stand in their order from top to bottom, so few of them have to be looked at.</summary>
    private int FirstBelow(float height)
    {
        int low = 0, high = _items.Count;
        while (low < high)
        {
            int middle = (low + high) / 2;
            if (_items[middle].Transform.Position.Y >= height) low = middle + 1;
            else high = middle;
        }
        return low;
    }
}
