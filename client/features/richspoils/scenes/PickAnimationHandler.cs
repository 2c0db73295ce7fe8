using System.Numerics;
using Source.Events.RichSpoils.Scenes.Audio;

namespace Source.Events.RichSpoils.Scenes.GameSceneViews.Collect;

/// <summary>Brings a suitcase near, opens it, shows what is in it, and takes it away.</summary>
public sealed class PickAnimationHandler : Component
{
    private const double IntroSpeed = 0.5;

    /// <summary>Its moments are named in the clip "pick".</summary>
    public Figure? figure;

    /// <summary>What moves from the board to the middle.</summary>
    public Box? suitcase;
    public SkinableText? rewardAmountTxt;

    private Task<bool>? _request;
    private int _index;

    protected override void OnCreate() => figure!.Reached.Add(OnReached);

    /// <summary>Tells whether the backend has opened it.</summary>
    public async Task<bool> Open(CollectableSuitcase picked)
    {
        _index = picked.TargetIndex;
        if (Event.Instance.Data?.Rewards is not { } rewards || _index >= rewards.Count) return false;
        await figure!.DressAsync($"richspoils/cases/{picked.leather}");
        if (!this.IsAlive()) return false;
        _request = null;
        rewardAmountTxt!.Value = rewards[_index].ToChipString();
        SceneObject.SetActive(true);
        suitcase!.AnchoredPosition = picked.Middle;
        suitcase.LocalScale = new Vector3(picked.Box.Size.X / suitcase.Size.X);
        suitcase.MoveTo(Vector2.Zero, IntroSpeed).SetEase(Ease.OutCubic);
        suitcase.ScaleTo(1, IntroSpeed).SetEase(Ease.OutCubic);
        if (!await figure.PlayAsync("pick")) return false;
        SceneObject.SetActive(false);
        return _request != null && await _request;
    }

    private void OnReached(string moment)
    {
        switch (moment)
        {
            case "open": SoundController.Play(SfxMapping.CaseOpen); break;
            case "show": _request = Event.Instance.SendSetPickedRequest($"{_index}"); break;
            case "close": SoundController.Play(SfxMapping.CaseClose); break;
        }
    }
}
