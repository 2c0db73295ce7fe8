namespace Source.Features.Symbols.Components;

/// <summary>A bought place for a found card.</summary>
public sealed class CardSlot : Component
{
    public SceneObject? placeholder, locked;

    public void ShowPlaceholder(bool isShown) => placeholder?.SetActive(isShown);
    public void ShowLocked(bool isShown) => locked?.SetActive(isShown);
}
