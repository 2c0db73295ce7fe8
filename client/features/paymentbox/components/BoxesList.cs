/*
 * Shows boxes page by page and hands out the whole list when more is wanted. Initialize comes
 * first, then CreateContent, which adds the children, builds the dots and shows the current page.
 * Items wait under hiddenBoxes and move to viewPort while their page is shown. Asking for page
 * maxPages raises OnReachLastPage, and with limitPages that page itself is not shown.
 */
using System.Numerics;

namespace Source.Features.PaymentBox.Components;

/// <summary>A row of boxes, three at a time. Who wants to see more than the first ones gets all of them at once.</summary>
public sealed class BoxesList : Component
{
    public bool limitPages = true;
    public int maxPages = 2, pageCapacity = 3;

    /// <summary>Seconds from one box to the next when they come forward.</summary>
    public float animationDelay;

    /// <summary>The row that is seen; the others wait in the second one.</summary>
    public SceneObject? viewPort, hiddenBoxes;

    /// <summary>Gets a dot for each page.</summary>
    public SceneObject? paginationHolder;
    public Toggle? paginationPrefab;
    public DefaultButton? nextBtn, previousBtn;

    /// <summary>
    /// _items holds all boxes in their order, _displayed those now under viewPort.
    /// </summary>
    private readonly List<SceneObject> _items = [], _displayed = [];
    private readonly List<Toggle> _toggles = [];
    private Toggle? _currentToggle;
    /// <summary>
    /// Pages count from 1, so an index into items or dots needs one less.
    /// </summary>
    private int _currentPageIndex = 1, _pageCount = 1;
    private bool _showAll;

    /// <summary>All boxes are wanted; tells which they are.</summary>
    public event Action<IReadOnlyList<SceneObject>>? OnReachLastPage;

    public void Initialize()
    {
        _items.Clear();
        _displayed.Clear();
        nextBtn?.Clicked += NextPage;
        previousBtn?.Clicked += PreviousPage;
        (_currentPageIndex, _pageCount, _currentToggle) = (1, 1, null);
    }

    public void CreateContent(IEnumerable<SceneObject> children)
    {
        // No page is shown while adding, because the page count and the dots are not final yet.
        foreach (var child in children) AddChild(child, refreshPage: false);
        BuildPagination();
        ShowPageByIndex(_currentPageIndex);
    }

    public void AddChild(SceneObject child, bool refreshPage)
    {
        if (_items.Contains(child)) return;
        _items.Add(child);
        child.SetParent(hiddenBoxes, keepWorldPlace: false);
        child.Transform.LocalScale = Vector3.One;
        // Rounded up: 7 items at 3 a page give (7 + 2) / 3 = 3 pages, which the limit then cuts to
        // maxPages, 2 by default.
        _pageCount = (_items.Count + pageCapacity - 1) / pageCapacity;
        if (limitPages) _pageCount = Math.Min(_pageCount, maxPages);
        if (refreshPage) ShowPageByIndex(_currentPageIndex);
    }

    private void BuildPagination()
    {
        // A single page needs no arrows, and its boxes stand in the middle.
        if (_pageCount <= 1)
        {
            nextBtn?.SceneObject.SetActive(false);
            previousBtn?.SceneObject.SetActive(false);
            if (viewPort!.GetComponent<HorizontalLayoutGroup>() is { } row) (row.ChildAlignment, row.Padding) = (TextAnchor.MiddleCenter, row.Padding with { Left = 0 });
        }
        if (paginationPrefab == null) return;
        for (int i = 0; i < Math.Max(1, _pageCount); i++)
        {
            var toggle = paginationPrefab.Copy(paginationHolder);
            toggle.IsOn = false;
            _toggles.Add(toggle);
        }
        Light(_currentPageIndex);
    }

    public void ShowPageByIndex(int pageIndex)
    {
        // Comes before the range check, so the listener hears of it even when the page is then
        // refused. With the defaults, NextPage on page 1 asks for page 2: the event is raised and
        // page 1 stays current.
        if (pageIndex == maxPages) OnReachLastPage?.Invoke(_items);
        if (pageIndex < 1 || pageIndex == maxPages && limitPages || pageIndex > _pageCount) return;
        _currentPageIndex = pageIndex;
        // The old page goes back before the new one moves in, so that viewPort holds one page at
        // most.
        foreach (var shown in _displayed) shown.SetParent(hiddenBoxes, keepWorldPlace: false);
        _displayed.Clear();
        Light(pageIndex);
        foreach (var (place, item) in _items.Skip((pageIndex - 1) * pageCapacity).Take(pageCapacity).Index())
        {
            item.SetParent(viewPort, keepWorldPlace: false);
            _displayed.Add(item);
            item.GetComponent<IListElement>()?.OnDisplayedAnimation(animationDelay * place);
        }
        // A list without items ends here on page 1 and passes on an empty list.
        if (_displayed.Count == 0) OnReachLastPage?.Invoke(_items);
        UpdateNavigation();
    }

    private void Light(int pageIndex)
    {
        _currentToggle?.IsOn = false;
        // Null when there is no such dot, for example without a prefab; then none is lit.
        _currentToggle = _toggles.ElementAtOrDefault(pageIndex - 1);
        _currentToggle?.IsOn = true;
    }

    private void UpdateNavigation()
    {
        if (_pageCount <= 1) return;
        previousBtn?.SceneObject.SetActive(_currentPageIndex != 1);
        // False only when there are fewer pages than maxPages and the next one would be maxPages.
        // With maxPages 3 and two pages, that is on page 2; a swipe then takes the place of the
        // arrow.
        bool hasNext = _pageCount >= maxPages || _currentPageIndex + 1 != maxPages;
        nextBtn?.SceneObject.SetActive(hasNext);
        if (!hasNext) _showAll = true;
    }

    public void NextPage() => ShowPageByIndex(_currentPageIndex + 1);
    public void PreviousPage() => ShowPageByIndex(_currentPageIndex - 1);

    public void OnSwipe()
    {
        // Works once each time UpdateNavigation has hidden the next button.
        if (!_showAll) return;
        _showAll = false;
        OnReachLastPage?.Invoke(_items);
    }

    public void Clear()
    {
        foreach (var toggle in _toggles) toggle.SceneObject.Destroy();
        foreach (var item in _items) item.Destroy();
        _toggles.Clear();
        _items.Clear();
        _displayed.Clear();
        // The listeners go too; whoever fills the list again must subscribe again.
        OnReachLastPage = null;
    }
}
