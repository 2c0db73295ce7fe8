/*
 * Shows a translated line of the tutorial and keeps a separate holder box at the bubble's own
 * size; Width reads from that holder, so it needs one.
 */
namespace Source.Features.TutorialStory;

/// <summary>What Morwen says in a tutorial.</summary>
public sealed class TutorialBubble : Component
{
    public LocalizedText? bubbleText;

    /// <summary>As large as the bubble.</summary>
    public Box? holder;
    public SceneObject? root;
    public HorizontalLayoutGroup? layoutGroup;

    public HorizontalLayoutGroup? Layout => layoutGroup;
    public Box RTransform => Box;
    public float Width => holder!.Size.X;

    /// <summary>
    /// Callers pass only the last part of the key: "x" looks up "tutorial_story.x".
    /// </summary>
    public void UpdateText(string translationSlug) => bubbleText?.TranslationSlug = "tutorial_story." + translationSlug;

    public void SetParent(SceneObject parent) => root?.SetParent(parent);

    protected override void OnBoxResized() => holder?.Size = Box.Size;
}
