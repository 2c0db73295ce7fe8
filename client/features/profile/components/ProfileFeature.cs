namespace Source.Features.Profile.Components;

/// <summary>How the player stands in a feature; each feature derives its own tile.</summary>
public abstract class ProfileFeature : Component
{
    public SceneObject? activeContent, inactiveContent;
    public SkinableImage? bigIcon, smallIcon;
    public SkinableText? status, detail;
    public ProgressBar? progressBar;
    public bool available;

    /// <summary>He takes part; if not, the tile tells how to.</summary>
    public bool Available
    {
        get => available;
        set
        {
            available = value;
            activeContent?.SetActive(value);
            inactiveContent?.SetActive(!value);
            if (bigIcon != null) bigIcon.Color = bigIcon.Color.WithAlpha(value ? 1 : 0.5f);
        }
    }

    protected override void OnCreate() => Available = available;
}
