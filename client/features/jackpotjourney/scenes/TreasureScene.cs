/*
 * Plays the finale of a journey and collects its last reward. Initialize copies the star count and
 * shows either the complete or the missing-stars panel. OpenTreasure starts the Open routine,
 * which times the flying stars, the chest and the sounds, while LetStarFly and Hit run beside it
 * for the single stars. Only at the routine's end does _readyToCollect let ScreenClicked book the
 * reward, fly it to the purse and close the scene.
 */
using System.Numerics;
using Source.Components.Particles;
using Source.Features.JackpotJourney.Components;

namespace Source.Features.JackpotJourney.Scenes;

/// <summary>The end of a journey: the stars fly into the chest until it bursts open. It opens only for who has them all.</summary>
public sealed class TreasureScene : SceneController
{
    /// <summary>Seconds in which all stars fly.</summary>
    public int timeToFillChest = 5;
    public LocalizedText? starProgress;
    public CanvasGroup? missingStars, journeyComplete, openSequence;
    public Jukebox? jukebox;
    public FountainAnimation? fountainAnimation;
    public SceneObject? popup, tapToCollect;
    public MapScroller? mapScroller;
    public ParticleEmitter? starParticle, flareParticles, hitParticles;
    public SkinableImage? chestClose, chestOpen;
    public SkinableText? starsGathered;
    public RewardSpawner? rewardSpawner;

    private Feature _feature = null!;
    private List<RewardHelper.Reward> _rewards = [];
    private int _tmpCollected;
    /// <summary>
    /// _isOpening stays set once the chest has begun to open, so a second tap can't start a second
    /// routine. _readyToCollect is true only while a tap may book the reward.
    /// </summary>
    private bool _isOpening, _readyToCollect;
    private Tween? _shakeTween;
    private PrefabPool<ParticleEmitter>? _hitParticlesPool;

    private ImageFX? BgFx => field ??= popup!.GetComponent<ImageFX>();

    public override void Initialize(SceneParameter parameter)
    {
        _feature = Feature.Instance;
        bool isComplete = _feature.Status == Feature.Enums.JourneyStatus.Collectable;
        journeyComplete!.SceneObject.SetActive(isComplete);
        missingStars!.SceneObject.SetActive(!isComplete);
        _rewards = _feature.FinalNode?.Rewards ?? [];
        _hitParticlesPool = new PrefabPool<ParticleEmitter>(hitParticles!, chestClose!.SceneObject, 1, isDynamicSize: true, usePreGeneratedChildren: false);
        mapScroller!.scrollTime = timeToFillChest;
        // A copy to count down for show; the feature's own number stays as it is.
        _tmpCollected = _feature.StarsCollected;
        starProgress!.Suffix = " " + StarsLeft;
        starsGathered!.Value = StarsLeft;
    }

    /// <summary>
    /// With 30 of 30 stars this starts as "30/30" and reads "29/30" after the first star has flown.
    /// </summary>
    private string StarsLeft => $"{_tmpCollected}/{_feature.StarsTotal}";

    public void OpenTreasure()
    {
        if (_isOpening || _feature.Status != Feature.Enums.JourneyStatus.Collectable) return;
        _isOpening = true;
        missingStars!.FadeAndDeactivate(0.5);
        journeyComplete!.FadeAndDeactivate(0.5);
        starProgress!.SceneObject.SetActive(false);
        mapScroller!.SceneObject.SetActive(true);
        openSequence!.SceneObject.SetActive(true);
        openSequence.Alpha = 0;
        openSequence.FadeTo(1, 0.5);
        StartRoutine(Open());
    }

    /// <summary>There are more stars to win.</summary>
    public void SailOn()
    {
        CloseScene();
        _feature.ContinueJourney();
    }

    private IEnumerator<Wait> Open()
    {
        // Asks for one star flight per collected star, spread over the same time in which the
        // chest grows.
        TavoUtils.WeightedCallbackSequence(_feature.StarsCollected, timeToFillChest, Ease.InQuad, LetStarFly);
        chestClose!.Transform.ScaleTo(1.25f, timeToFillChest).SetEase(Ease.InQuad);
        // The hit sounds half a second before the stars are through. With the default of 5 seconds
        // the waits add up to 6.05 until the chest changes from closed to open, and to 7.05 until
        // the reward can be collected.
        yield return Wait.Seconds(timeToFillChest - 0.5f);
        jukebox!.PlayTrack("epic_hit");
        yield return Wait.Seconds(0.5f);
        starsGathered!.FadeTo(0, 0.5);
        yield return Wait.Seconds(0.8f);
        chestClose.Glow(duration: 1, intensity: 0.3f, Ease.OutQuad, loops: 2, LoopKind.Yoyo);
        yield return Wait.Seconds(0.25f);
        chestClose.FadeTo(0, 0.2);
        chestOpen!.FadeTo(1, 0.2);
        flareParticles!.SceneObject.SetActive(true);
        flareParticles.Play();
        fountainAnimation!.Play();
        foreach (var track in (ReadOnlySpan<string>)["impact", "firework", "treasure"]) jukebox.PlayTrack(track);
        chestOpen.Glow(duration: 0.5, intensity: 0.5f, Ease.OutQuad, loops: 2, LoopKind.Yoyo);
        yield return Wait.Seconds(0.5f);
        chestOpen.Shine(duration: 2, intensity: 1, direction: 0, Ease.OutQuad, loops: 1, LoopKind.Restart);
        yield return Wait.Seconds(0.5f);
        tapToCollect!.SetActive(true);
        // Set only now, so that taps during the animation do nothing.
        _readyToCollect = true;
        rewardSpawner!.SpawnRewards(_rewards);
    }

    private void LetStarFly()
    {
        // The sequence may still call when the scene is already gone.
        if (!this.IsAlive()) return;
        starParticle!.Play();
        _tmpCollected--;
        starsGathered!.Value = StarsLeft;
        // The star needs this long to reach the chest; only then do sound, shake and sparks
        // follow.
        this.DelayAction(Hit, 0.3);
    }

    private void Hit()
    {
        if (jukebox!.GetTrack("kling") is { } kling)
        {
            // Raises the pitch a little with each star that lands.
            kling.Pitch += 0.01f;
            kling.Play();
        }
        // Finishes the running shake first. Stars can land faster than 0.2 seconds apart, and a
        // new shake would otherwise start from a tilted chest.
        _shakeTween?.Complete();
        _shakeTween = chestClose!.Transform.ShakeRotation(0.2, new Vector3(0, 0, 5));
        chestClose.Flash(duration: 1, intensity: 0.5f, Ease.OutQuart);
        BgFx?.Play();
        if (_hitParticlesPool!.Spawn() is { } hit)
        {
            hit.Play();
            // The emitter goes back to the pool only when its last particles can have faded:
            // emission time plus the longest life.
            this.DelayAction(() => _hitParticlesPool.Dispose(hit), hit.LifeMax + hit.Duration);
        }
        popup!.PlayChildrenAnimations("shake");
    }

    /// <summary>The treasure stays here until the backend has booked it.</summary>
    public async void ScreenClicked()
    {
        if (!_readyToCollect) return;
        // Cleared before the wait, so that further taps send no second booking. If the booking
        // fails it is set again and the player can retry.
        _readyToCollect = false;
        bool isBooked = await _feature.CollectFinalReward();
        if (!this.IsAlive()) return;
        _readyToCollect = !isBooked;
        if (!isBooked) return;
        _ = FlightLayer.CelebrateAsync();
        rewardSpawner!.FlyToPurse();
        CloseScene();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // The glow, shine and flash effects on the chest may still be running when the scene goes.
        // Either image can be null here.
        foreach (var chest in new[] { chestClose, chestOpen }) ImgFX.ClearTween(chest?.InstanceId ?? 0, chest);
    }
}
