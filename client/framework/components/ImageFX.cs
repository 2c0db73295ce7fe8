namespace Source.Components.Common;

/// <summary>Plays a light effect on the image of its object, once or again and again.</summary>
[Requires(typeof(Image))]
public class ImageFX : Component
{
    public enum Effect { Glow, Flash, Shine, GlowSoftMask, FlashSoftMask }

    public Effect effect;

    /// <summary>Plays whenever the component is enabled.</summary>
    public bool tweenOnAwake = true;

    /// <summary>Seconds; the fluctuations are parts of them by which a run or a pause may be longer or shorter.</summary>
    public float duration = 1, durationFluctuation, initialDelay, delay, delayFluctuation;

    /// <summary>Of the band of light, in degrees.</summary>
    public float direction;
    public Ease ease = Ease.OutQuad;

    /// <summary>Runs; -1 never ends.</summary>
    public int loops = 1;
    public LoopKind loopType;

    /// <summary>How strong the effect is.</summary>
    public float target = 1;

    private Image? _img;

    private Image? Img => _img ??= GetComponent<Image>();

    protected override void OnEnable()
    {
        if (tweenOnAwake) Play();
    }

    protected override void OnDestroy() => ImgFX.ClearTween(Img?.InstanceId ?? 0, Img);

    public void Play()
    {
        StopAllRoutines();
        if (SceneObject.ActiveInHierarchy) StartRoutine(Run());
    }

    public void Play(float inDuration)
    {
        duration = inDuration;
        Play();
    }

    public void Stop(bool waitForComplete = false)
    {
        StopAllRoutines();
        Img.StopFX(waitForComplete);
    }

    private IEnumerator<Wait> Run()
    {
        if (initialDelay > 0) yield return Wait.Seconds(initialDelay);
        int ways = loopType == LoopKind.Yoyo ? 2 : 1;
        for (int left = loops; left != 0; left--)
        {
            float length = Fluctuate(duration, durationFluctuation);
            PlayFX(ways, length);
            if (left != 1) yield return Wait.Seconds(length * ways + Fluctuate(delay, delayFluctuation));
        }
    }

    private static float Fluctuate(float value, float part) => value * (1 + part * (Random.Shared.NextSingle() - 0.5f));

    public void PlayFX(int playLoops, float playDuration)
    {
        switch (effect)
        {
            case Effect.Glow: Img.Glow(playDuration, target, ease, playLoops); break;
            case Effect.Flash: Img.Flash(playDuration, target, ease); break;
            case Effect.Shine: Img.Shine(playDuration, target, direction, ease, playLoops, loopType); break;
            case Effect.GlowSoftMask: Img.GlowSoftMask(playDuration, target, ease, playLoops, loopType); break;
            case Effect.FlashSoftMask: Img.FlashSoftMask(playDuration, target, ease); break;
        }
    }
}
