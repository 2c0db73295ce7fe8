using Engine;

namespace Source.Components.Touch;

/// <summary>A page dot: its place among its siblings is the number of its page.</summary>
public class PaginationButton : Component, IClickHandler
{
    private PageView? _pages;

    public void OnPointerClick(PointerEvent pointer)
    {
        _pages ??= SceneObject.GetComponentInParent<PageView>(includeInactive: true);
        _pages?.GoToPage(SceneObject.SiblingIndex);
    }
}
