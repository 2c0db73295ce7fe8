/*
 * Shows what happens on single tiles: the waves of a detector, the progress of the player's dig
 * and the rewards he finds. The map places each effect and starts it. DigProgression reports its
 * end through a callback, and TileReward goes back to its pool by itself after fading.
 */
using System.Numerics;
using Source.Events.DinoDigger.Network.Responses;

namespace Source.Events.DinoDigger.Components.GameMap;

/// <summary>Waves that run over the grass where a detector was used.</summary>
public sealed class DetectorFx : Component
{
    public void Play(Vector2 position)
    {
        Box!.AnchoredPosition = position;
        SceneObject.PlayChildrenAnimations("waves");
    }
}

/// <summary>How far the player's own dig is.</summary>
public sealed class DigProgression : Component
{
    public SkinableImage? fill;

    private Tween? _progress;

    public void Play(double duration, Action callback)
    {
        // Ends an earlier run with its sound. It has to come before SetActive, because it also
        // hides the object.
        KillProgressAnimation();
        SceneObject.SetActive(true);
        fill!.FillAmount = 0;
        SoundController.Play(SfxList.shovel_opponent, loop: true);
        _progress = fill.FillTo(1, duration).SetEase(Ease.Linear).OnComplete(() =>
        {
            // Cleans up before calling back, so that the callback could start a new run without
            // having it killed here.
            KillProgressAnimation();
            callback();
        });
    }

    public void KillProgressAnimation()
    {
        _progress?.Kill();
        _progress = null;
        SoundController.Stop(SfxList.shovel_opponent);
        SceneObject.SetActive(false);
    }
}

/// <summary>What the player has found on a tile.</summary>
public sealed class TileReward : RewardPrefab
{
    private const double Rest = 0.5, FadeTime = 0.5;

    /// <summary>From the middle of the map: further out it would leave the panel.</summary>
    private const float FurthestPlace = 84;

    public SkinableText? titleTxt, amountTxt;
    public CanvasGroup? canvasGroup;

    public void Show(RewardData reward, Vector2 position, double seconds, PrefabPool<TileReward> pool)
    {
        // Only the sideways place is limited: an X of 120 becomes 84, and Y stays.
        Box!.AnchoredPosition = position with { X = Math.Clamp(position.X, -FurthestPlace, FurthestPlace) };
        // A reward from the pool has been faded to 0 by its last use.
        canvasGroup!.Alpha = 1;
        Reward = reward.ToReward();
        SceneObject.PlayChildrenAnimations("pop");
        // With one second given, it stands for 1.5 seconds and is gone after 2. Only then may the
        // pool hand it out again.
        canvasGroup.FadeTo(0, FadeTime).SetDelay(seconds + Rest).OnComplete(() => pool.Dispose(this));
    }

    protected override void SetText(RewardHelper.Reward reward)
    {
        titleTxt?.Value = reward.Name;
        amountTxt?.Value = reward.AmountText;
    }
}
