namespace Source.Utils;

/// <summary>Glow, flash, shine and grey on images: one effect at a time, and the image's own material back afterwards.</summary>
/// <remarks>Whoever destroys an image that glows stops the effect first, unless the whole screen goes.</remarks>
public static class ImgFX
{
    public const string GLOWSHADER = "Tavo/2DGlow", GLOWSOFTMASKSHADER = "Tavo/2DGlowSoftMaskEnabled", SHINESHADER = "Tavo/2DShine",
        GREYSCALESHADER = "Tavo/2DGreyscale", DEFAULTSHADER = "UI/Default";

    public const string ShineIntensity = "_ShineIntensity", ShineDirection = "_ShineDirection", ShinePosition = "_ShinePosition",
        ShineShapeFlip = "_ShapeFlip", GlowIntensity = "_GlowIntensity", GreyscaleAmount = "_GreyscaleAmount";

    public static Material GlowMaterial => new(GLOWSHADER);
    public static Material GlowSoftMaskMaterial => new(GLOWSOFTMASKSHADER);
    public static Material ShineMaterial => new(SHINESHADER);

    /// <summary>Fully grey.</summary>
    public static Material GreyscaleMaterial
    {
        get
        {
            var grey = new Material(GREYSCALESHADER);
            grey.SetFloat(GreyscaleAmount, 1);
            return grey;
        }
    }

    public static Material DefaultMaterial => new(DEFAULTSHADER);

    private sealed record EffectProperties(Material? OriginalMaterial, Tween Tween);

    /// <summary>By the image's instance id.</summary>
    private static readonly Dictionary<int, EffectProperties> ActiveTweens = [];

    public static void Glow(
        this Image? image, double duration = 2, float intensity = 0.5f, Ease ease = Ease.OutQuad,
        int loops = 2, LoopKind loopType = LoopKind.Yoyo)
    {
        if (IsValid(image, nameof(Glow)))
            Start(image, GlowMaterial, GlowIntensity, 0, intensity, duration / 2).SetEase(ease).SetLoops(loops, loopType);
    }

    /// <summary>For images below a mask with soft edges.</summary>
    public static void GlowSoftMask(
        this Image? image, double duration = 2, float intensity = 0.5f, Ease ease = Ease.OutQuad,
        int loops = 2, LoopKind loopType = LoopKind.Yoyo)
    {
        if (IsValid(image, nameof(GlowSoftMask)))
            Start(image, GlowSoftMaskMaterial, GlowIntensity, 0, intensity, duration / 2).SetEase(ease).SetLoops(loops, loopType);
    }

    public static void Flash(this Image? image, double duration = 1, float intensity = 0.5f, Ease ease = Ease.OutQuart)
    {
        if (IsValid(image, nameof(Flash))) Start(image, GlowMaterial, GlowIntensity, intensity, 0, duration).SetEase(ease);
    }

    public static void FlashSoftMask(this Image? image, double duration = 1, float intensity = 0.5f, Ease ease = Ease.OutQuart)
    {
        if (IsValid(image, nameof(FlashSoftMask))) Start(image, GlowSoftMaskMaterial, GlowIntensity, intensity, 0, duration).SetEase(ease);
    }

    /// <param name="direction">Of the band of light, in degrees.</param>
    public static void Shine(
        this Image? image, double duration = 2, float intensity = 1, float direction = 0, Ease ease = Ease.OutQuad,
        int loops = 1, LoopKind loopType = LoopKind.Restart)
    {
        if (!IsValid(image, nameof(Shine))) return;
        var material = ShineMaterial;
        material.SetFloat(ShineIntensity, intensity);
        material.SetFloat(ShineDirection, Math.Clamp(direction, 0, 360));
        var tween = Start(image, material, ShinePosition, 0, 1, duration).SetEase(ease).SetLoops(loops, loopType);
        // On its way back the band has its bright edge on the other side.
        if (loopType == LoopKind.Yoyo) tween.OnStep(() => material.SetFloat(ShineShapeFlip, tween.CompletedLoops & 1));
    }

    /// <summary>The image stays grey until <see cref="FadeFromGrey"/>.</summary>
    public static void FadeToGrey(this Image? image, double duration = 1, Ease ease = Ease.OutQuad)
    {
        if (!IsValid(image, nameof(FadeToGrey))) return;
        float grey = GreyOf(image) ?? 0;
        // A fade back to colour begins fully grey, too.
        if (grey == 1 && !ActiveTweens.ContainsKey(image.InstanceId)) return;
        var fade = Start(image, GreyscaleMaterial, GreyscaleAmount, grey, 1, duration, End.KeepEffect).SetEase(ease);
        // What appears grey must not show its colours for one frame.
        if (duration <= 0) fade.Complete();
    }

    /// <summary>Ends with the plain material, whatever the image had before it turned grey.</summary>
    public static void FadeFromGrey(this Image? image, double duration = 1, Ease ease = Ease.OutQuad)
    {
        if (!IsValid(image, nameof(FadeFromGrey))) return;
        var fade = Start(image, GreyscaleMaterial, GreyscaleAmount, GreyOf(image) ?? 1, 0, duration, End.Plain).SetEase(ease);
        if (duration <= 0) fade.Complete();
    }

    /// <param name="waitForComplete">Ends when the effect is back at its start instead of at once.</param>
    public static void StopFX(this Image? image, bool waitForComplete = false)
    {
        if (!IsValid(image, nameof(StopFX)) || !ActiveTweens.TryGetValue(image.InstanceId, out var effect)) return;
        if (!waitForComplete) ClearTween(image.InstanceId, image);
        else effect.Tween.OnLoop(() =>
        {
            if (effect.Tween.CompletedLoops % 2 == 0) ClearTween(image.InstanceId, image);
        });
    }

    /// <summary>Ends the effect of an image's id; the image, when given, gets its own material back.</summary>
    public static void ClearTween(int instanceId, Image? image = null)
    {
        if (!ActiveTweens.Remove(instanceId, out var effect)) return;
        effect.Tween.Kill();
        if (image.IsAlive()) image.Material = effect.OriginalMaterial;
    }

    private enum End { Restore, KeepEffect, Plain }

    private static Tween<float> Start(
        Image image, Material material, string property, float from, float to, double seconds, End end = End.Restore)
    {
        int id = image.InstanceId;
        // What a running effect has put on is not the image's own.
        var original = ActiveTweens.TryGetValue(id, out var running) ? running.OriginalMaterial : image.Material;
        ClearTween(id);
        material.SetFloat(property, from);
        image.Material = material;
        var tween = Tween.Count(from, to, seconds, value =>
        {
            if (image.IsAlive() && image.Material != null) image.Material.SetFloat(property, value);
            else
            {
                // Buttons turn grey while their screen closes, and lights go out with it; only one that goes on for nobody is a mistake.
                if (property == GlowIntensity && image.SceneObject.Scene is { IsLoaded: true }) Log.Error("The animation of a glow met an image that is gone or has no material.");
                ClearTween(id);
            }
        });
        tween.OnComplete(() => ClearTween(id, end == End.KeepEffect ? null : image));
        ActiveTweens[id] = new EffectProperties(end == End.Plain ? null : original, tween);
        return tween;
    }

    private static float? GreyOf(Image image) => image.Material is { Shader: GREYSCALESHADER } grey ? grey.GetFloat(GreyscaleAmount) : null;

    private static bool IsValid([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] Image? image, string operation)
    {
        if (image.IsAlive()) return true;
        Log.Error(operation + " called on invalid image instance");
        return false;
    }
}
