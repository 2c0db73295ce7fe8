using Engine;

namespace Source.Components.Touch;

/// <summary>A page dot: its place among its siblings is the number of its page. It shines while that one is in front.</summary>
public class PaginationButton : Component, IClickHandler
{
    private PageView? _pages;

    protected override void OnStart()
    {
        _pages = SceneObject.GetComponentInParent<PageView>(includeInactive: true);
        _pages?.PageChanged.Add(Show);
        if (_pages != null) Show(_pages.Page);
    }

    protected override void OnDestroy() => _pages?.PageChanged.Remove(Show);

    private void Show(int page) => GetComponent<SwapButton>()?.Active = page == SceneObject.SiblingIndex;

    public void OnPointerClick(PointerEvent pointer) => _pages?.GoToPage(SceneObject.SiblingIndex);
}
