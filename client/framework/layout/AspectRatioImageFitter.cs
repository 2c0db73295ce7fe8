/*
 * Takes the ratio from the sprite of the Image on the same object, and takes it anew when a
 * SkinableImage or RemoteImage beside it reports that loading is done, and on enabling and
 * resizing.
 */
namespace Source.Components.Layout;

/// <summary>Keeps the proportions of the picture that its image shows, also when another one comes.</summary>
public sealed class AspectRatioImageFitter : AspectRatioFitter
{
    private SkinableImage? _skinable;
    private RemoteImage? _remote;

    protected override void OnCreate()
    {
        _skinable = GetComponent<SkinableImage>();
        _skinable?.LoadingFinished += Fit;
        _remote = GetComponent<RemoteImage>();
        _remote?.OnLoaded += OnLoaded;
        Fit();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Fit();
    }

    protected override void OnBoxResized()
    {
        base.OnBoxResized();
        Fit();
    }

    protected override void OnDestroy()
    {
        _skinable?.LoadingFinished -= Fit;
        _remote?.OnLoaded -= OnLoaded;
    }

    private void OnLoaded(bool isPicture) => Fit();

    private void Fit()
    {
        // A sprite 200 wide and 100 high gives 2; as long as there is none, the ratio stays as it
        // was.
        if (GetComponent<Image>() is not { } image) Log.Error($"Image component is null {SceneObject.Parent?.Name}:{SceneObject.Name}");
        else if (image.Sprite is { } sprite) AspectRatio = sprite.Size.X / sprite.Size.Y;
    }
}
