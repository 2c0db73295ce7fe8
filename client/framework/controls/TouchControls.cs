using Engine;
using Source.Components.Common;
using Source.Core;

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

/// <summary>Closes the screen that it lies on.</summary>
public class CloseButton : DefaultButton
{
    protected override void ActualClick() => App.Instance.Scenes.CloseScene(SceneObject.Scene!);
}

/// <summary>Takes the pointer on its rectangle and draws nothing.</summary>
public class RayCastTarget : HitArea;
