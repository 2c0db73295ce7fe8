/*
 * Keeps a teaser in step with the active box of Feature. Initialize stores the icon's own place
 * and size, subscribes Refresh and runs it once; after that OnActiveBoxUpdated runs it again.
 * Refresh places the icons by box type, then sets the locked icon, the progress or the full state.
 * The pulse belongs to the full state on the bar and ends when a box is filling again or the
 * teaser is destroyed.
 */
using System.Numerics;
using Source.Features.PaymentBox.Network;

namespace Source.Features.PaymentBox.Teasers;

/// <summary>Where, and how large, the icon of one kind of box stands.</summary>
public sealed class CustomTeaserAppearance
{
    public string boxType = "paymentBox_1";
    public Vector2 position, scale = Vector2.One;
}

/// <summary>Shows the box that fills. A full one on the bar beats like a heart.</summary>
public sealed class FeatureTeaser : DefaultFeatureTeaser
{
    public TeaserType type = TeaserType.Feature;
    public SkinableImage? unlockedIcon, lockedIcon;
    public string boxIconPrefix = "";
    public SkinableText? progressionText;
    public List<CustomTeaserAppearance> customBoxesAppearance = [];

    private string _boxType = "";
    private Vector2 _position, _scale;
    private Sequence? _pulse;

    private ImageFX? IconFx => unlockedIcon?.GetComponent<ImageFX>();

    public override void Initialize(Teaser teaser)
    {
        // Has to come before the first Refresh, because Appear may overwrite both values. Box
        // types without an entry in customBoxesAppearance fall back to them.
        if (unlockedIcon != null) (_position, _scale) = (unlockedIcon.Box.AnchoredPosition, new Vector2(unlockedIcon.Box.LocalScale.X, unlockedIcon.Box.LocalScale.Y));
        base.Initialize(teaser);
        Feature.Instance.OnActiveBoxUpdated += Refresh;
        if (type == TeaserType.Bar) Feature.Instance.OnLastBoxCollected += SceneObject.Destroy;
        Refresh(Feature.Instance);
    }

    private void Refresh(Feature feature)
    {
        ProgressBar?.SceneObject.SetActive(feature.HasActiveBox);
        // Without a box the progress bar is hidden and the icons keep their last look.
        if (feature.ActiveBox is not { } box) return;
        Appear(box.Type);
        if (!feature.IsActive)
        {
            lockedIcon?.Address = boxIconPrefix + _boxType;
            return;
        }
        SetBadgeVisibility(feature.HasNotification);
        if (box.Status == BoxStatus.Active) ShowProgress(box);
        else if (box.Status == BoxStatus.Collectable) ShowReady(box);
    }

    private void Appear(string boxType)
    {
        // Place and scale are set only when the type changes, so a refresh for the same box does
        // not disturb the scale of a running pulse.
        if (boxType == _boxType) return;
        _boxType = boxType;
        var custom = customBoxesAppearance.Find(appearance => appearance.boxType == boxType);
        var (position, scale) = custom == null ? (_position, _scale) : (custom.position, custom.scale);
        foreach (var icon in new[] { unlockedIcon, lockedIcon })
            if (icon != null) (icon.Box.AnchoredPosition, icon.Box.LocalScale) = (position, new Vector3(scale, 1));
    }

    private void ShowProgress(BoxData box)
    {
        progressionText?.Value = box.Progress.ToPercentText();
        StopPulse();
        unlockedIcon?.Address = boxIconPrefix + box.Type;
        // 45 percent gives 0.45 and a negative value gives 0; a value above 100 is not capped
        // here.
        Progress = Math.Max(0, box.Progress / 100f);
    }

    private void ShowReady(BoxData box)
    {
        // Another type is logged but goes on as Feature does: plain icon, no pulse, 100%.
        if (type is not (TeaserType.Feature or TeaserType.Bar)) Log.Error("Unsupported teaser type : " + type);
        unlockedIcon?.Address = boxIconPrefix + box.Type + (type == TeaserType.Bar ? "-ready" : "");
        if (type == TeaserType.Bar) StartPulse();
        progressionText?.Value = "100%";
        Progress = 1;
    }

    private void StartPulse()
    {
        // Refresh may come again while the box is full; a pulse that is playing goes on instead of
        // starting over.
        if (_pulse is { IsPlaying: true } || unlockedIcon == null) return;
        unlockedIcon.Box.LocalScale = new Vector3(_scale, 1);
        _pulse = new Sequence();
        // One beat takes 1.65 seconds: a pause of 1, then 0.65 to grow by 0.1, from 1 to 1.1 for
        // example. The effect follows at its end, so the call below plays it once at the start as
        // well.
        _pulse.AppendPause(1).Append(unlockedIcon.Transform.ScaleTo(new Vector3(_scale + new Vector2(0.1f), 1), 0.65).SetEase(Ease.OutBack))
            .AppendCall(() => IconFx?.Play()).SetLoops(-1);
        IconFx?.Play();
    }

    private void StopPulse()
    {
        if (_pulse == null) return;
        IconFx?.Stop();
        _pulse.Kill();
        _pulse = null;
        unlockedIcon?.Box.LocalScale = new Vector3(_scale, 1);
    }

    protected override void Clicked()
    {
        if (Feature.Instance is { IsActive: true } feature) feature.OpenMainLayer();
    }

    protected override void OnDestroy()
    {
        _pulse?.Kill();
        if (Feature.Instance is { } feature)
        {
            feature.OnActiveBoxUpdated -= Refresh;
            // Only the bar type added this handler; for the others the removal does nothing.
            feature.OnLastBoxCollected -= SceneObject.Destroy;
        }
        base.OnDestroy();
    }
}
