/*
 * Shows boosters as pictures, either on a shelf or as a present. BoosterIcon keeps the scale it
 * was created with and returns to it after each spring; BoosterReward takes its spin count from
 * the booster itself.
 */
using System.Numerics;
using Source.Features.BoosterInventoryV2.Network;

namespace Source.Features.BoosterInventoryV2.Components;

/// <summary>The picture of a booster, which springs up when it begins to run.</summary>
public sealed class BoosterIcon : RewardPrefab
{
    private const float Pressed = 0.85f;

    private Vector3 _startScale = Vector3.One;
    private Tween? _spring;

    protected override void OnCreate()
    {
        base.OnCreate();
        _startScale = Transform.LocalScale;
    }

    public void PlaySelectedAnimation()
    {
        // Ends a spring still under way, so that two tweens don't pull at the same scale.
        StopAnimations();
        Transform.LocalScale = new Vector3(Pressed);
        _spring = Transform.ScaleTo(_startScale, 1).SetEase(Ease.InOutBack);
        GetComponent<ImageFX>()?.Play();
    }

    public void StopAnimations()
    {
        _spring?.Kill();
        _spring = null;
        Transform.LocalScale = _startScale;
        GetComponent<ImageFX>()?.Stop();
    }
}

/// <summary>One of the boosters that wait as a present.</summary>
public sealed class BoosterReward : RewardPrefab
{
    public LocalizedText? spinsTxt;

    private BoosterData? _data;

    public void Initialize(BoosterData booster)
    {
        _data = booster;
        Reward = booster.ToReward();
    }

    /// <summary>
    /// Reads _data instead of the reward, which is why Initialize sets _data before Reward. A
    /// missing count shows as 0.
    /// </summary>
    protected override void SetText(RewardHelper.Reward reward) => spinsTxt?.SetReplacements("amount", (_data?.SpinCount ?? 0).ToString(), "", "");
}
