using Source.Features.FeatureBar.Components;

namespace Source.Features.FeatureBar.Scenes;

/// <summary>All features above the running game; large teasers take the first line.</summary>
public sealed class FeatureBarScene : SceneController
{
    /// <summary>So many tiles stand side by side before a second line begins.</summary>
    private const int LineLength = 5;

    public FeatureTeaserList? teaserList;
    public TeaserList? phoneBigTeaserList, tabletBigTeaserList;
    public SceneObject? bigTeaser, twoLineSeparator, threeLineSeparator, twoLineContainer, threeLineContainer;
    public Box? scrollContent;

    /// <summary>Tiles that the file itself brings.</summary>
    private int _staying;

    public override void Initialize(SceneParameter parameter)
    {
        _staying = teaserList!.clearContentOnAwake ? 0 : teaserList.SceneObject.Children.Count;
        phoneBigTeaserList?.SceneObject.SetActive(Device.IsPhoneAspectRatio);
        tabletBigTeaserList?.SceneObject.SetActive(!Device.IsPhoneAspectRatio);
        App.Instance.Teasers.Added += UpdateLayout;
        App.Instance.Teasers.Removed += UpdateLayout;
        UpdateLayout();
        _ = Jukebox.PlayOneShot("featurebar/sounds/open");
        // The tiles come with the list's first frame.
        this.DelayActionByFrame(teaserList.PlaySlideAnimation);
    }

    protected override void OnRequestCloseScene()
    {
        if (!IsClosing) _ = Jukebox.PlayOneShot("featurebar/sounds/close");
        base.OnRequestCloseScene();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (App.Instance is not { } app) return;
        app.Teasers.Added -= UpdateLayout;
        app.Teasers.Removed -= UpdateLayout;
    }

    public void SortByDefault() => teaserList!.Sort(FeatureTeaserList.SortingType.Default);
    public void SortByNotification() => teaserList!.Sort(FeatureTeaserList.SortingType.Alert);

    private void UpdateLayout(BaseTeaserable _) => UpdateLayout();

    private void UpdateLayout()
    {
        // Features that offer large teasers, but none at the moment, need no line.
        bool hasBig = App.Instance.Teasers.GetTeaser(TeaserType.Big).Count > 0;
        bigTeaser?.SetActive(hasBig);
        twoLineSeparator?.SetActive(hasBig);
        threeLineSeparator?.SetActive(!hasBig);
        int tiles = _staying + App.Instance.Teasers.GetTeaser(TeaserType.Feature).Count;
        teaserList!.Grid.ConstraintCount = Math.Clamp((tiles + LineLength - 1) / LineLength, 1, hasBig ? 2 : 3);
        var (container, separator) = hasBig ? (twoLineContainer, twoLineSeparator) : (threeLineContainer, threeLineSeparator);
        scrollContent!.SceneObject.SetParent(container, keepWorldPlace: false);
        scrollContent.StretchToParent();
        // Few features stand in the middle; many need more room and scroll.
        teaserList.SceneObject.GetComponent<LayoutElement>()?.MinWidth = container!.Box!.Size.X;
        separator?.SiblingIndex = 0;
    }
}
