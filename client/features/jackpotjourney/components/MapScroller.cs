using Source.AssetManagement.DLC;

namespace Source.Features.JackpotJourney.Components;

/// <summary>The picture of the map that was travelled. It passes by once more while the treasure opens.</summary>
public sealed class MapScroller : Image
{
    private const float Faded = 0.2f;

    /// <summary>Seconds.</summary>
    public float scrollTime = 5;
    public Ease easingType = Ease.InOutSine;
    public Curve mapFadeCurve = Ease.InQuint;

    /// <summary>Without a picture there is nothing to see.</summary>
    protected override void Draw(Painter painter)
    {
        if (Sprite != null) base.Draw(painter);
    }

    protected override async void OnStart()
    {
        if (Feature.Instance.CurrentMap is not { } map || await DLCManager.GetAssetBundleAsync("jackpotjourney/" + map) is not { } bundle) return;
        var picture = bundle.LoadAsset<Sprite>("map");
        DLCManager.ReleaseBundle(bundle);
        if (!this.IsAlive() || picture == null) return;
        Sprite = picture;
        SetNativeSize();
        var fitter = SceneObject.AddComponent<AspectRatioFitter>();
        (fitter.AspectRatio, fitter.AspectMode) = (Box.Size.X / Box.Size.Y, AspectMode.EnvelopeParent);
        Layout.RebuildNow(Box);
        float scrollTo = -Box.SizeDelta.Y;
        this.FadeTo(Faded, scrollTime).SetEase(mapFadeCurve);
        Tween.Count(0f, scrollTo, scrollTime, Box.SetAnchorPosY).SetEase(easingType);
    }
}
