/*
 * Leads a full box from its entrance to the collected rewards. Initialize dresses the figure and
 * plays Enter, then BeIdle offers the continue button. OnTapContinue opens the box, and
 * ShowRewards lets the rewards fly and brings the collect button. OnTapCollect sends the request,
 * and Celebrate ends the scene with chips. The steps share _box, _figure and _shown, which are set
 * on the way and must be there before the later steps run.
 */
using System.Numerics;
using Source.Components.Particles;
using Source.Features.PaymentBox.Components;
using Source.Features.PaymentBox.Network;

namespace Source.Features.PaymentBox.Scenes;

/// <summary>A full box comes forward; a tap opens it, its rewards fly out, and another one takes them.</summary>
public sealed class OpenPaymentBoxLayer : SceneController
{
    /// <summary>
    /// The numbers are part of the animation names that Play builds, so they must match the
    /// figures.
    /// </summary>
    public enum AnimationStates { Enter = 1, Idle = 2, Open = 3, Show = 4 }
    public enum ButtonScene { HideAll = 0, Collect = 1, Continue = 2 }

    public FountainAnimation? fountainAnimation;
    public Figure? boxAnimations, xmasBoxAnimations;

    public SceneObject? collectBtn, continueBtn;
    public SceneObject? particlesFx, boxBackground;
    public BoxReward[] rewards = [];
    public ChipsStream? chips;

    public bool playWavyAnimation;
    public float xVal = 0.1f, strength = 0.8f, speed = 5;

    private BoxData _box = null!;
    private Figure? _figure;
    private BoxReward[] _shown = [];
    /// <summary>
    /// Null while nothing swings; OnFrame starts as soon as it is set.
    /// </summary>
    private Vector2[]? _resting;
    private bool _isOpened;

    public override async void Initialize(SceneParameter parameter)
    {
        // A box without rewards closes the layer too, so the later steps can count on at least
        // one.
        if (parameter.GetValueAs<BoxData>("box") is not { Rewards.Count: > 0 } box)
        {
            CloseScene();
            return;
        }
        _box = box;
        ShowButton(ButtonScene.HideAll);
        particlesFx?.SetActive(false);
        boxAnimations?.SceneObject.SetActive(!box.IsXMasBox);
        xmasBoxAnimations?.SceneObject.SetActive(box.IsXMasBox);
        _figure = box.IsXMasBox ? xmasBoxAnimations : boxAnimations;
        await _figure!.DressAsync($"paymentbox/boxes/{box.Index}");
        // The layer may have been closed while the figure was being dressed.
        if (this.IsAlive()) Play(AnimationStates.Enter, BeIdle);
    }

    private void BeIdle()
    {
        Play(AnimationStates.Idle);
        particlesFx?.SetActive(true);
        ShowButton(ButtonScene.Continue);
        boxBackground?.PlayChildrenAnimations("Idle");
    }

    private void Play(AnimationStates state, Action? then = null)
    {
        // Box 3 enters with "k3-ani01" and idles with "k3_ani02"; Christmas box 5 enters with
        // "k5-1".
        var name = _box.IsXMasBox ? $"k{_box.Index}-{(int)state}" : $"k{_box.Index}{(state == AnimationStates.Enter ? "-" : "_")}ani0{(int)state}";
        _figure!.Play(name, then);
    }

    private void ShowButton(ButtonScene button)
    {
        collectBtn?.SetActive(button == ButtonScene.Collect);
        continueBtn?.SetActive(button == ButtonScene.Continue);
    }

    // ---- opening

    public void OnTapContinue()
    {
        // A second tap would play the opening and start the rewards again.
        if (_isOpened) return;
        _isOpened = true;
        ShowButton(ButtonScene.HideAll);
        _ = Source.Components.Common.Jukebox.PlayOneShot("paymentbox/sounds/epic_hit");
        Play(AnimationStates.Open, () => Play(AnimationStates.Show));
        if (_box.Rewards.Count > rewards.Length) Log.Error($"A box shows {rewards.Length} rewards, not {_box.Rewards.Count}");
        // With three places, one reward takes the middle and two take the outer ones. Rewards
        // beyond the places are logged above and not shown.
        _shown = PlacesFor(_box.Rewards.Count);
        this.DelayAction(ShowRewards, 0.5);
    }

    /// <summary>Fewer rewards than places stand evenly about the middle.</summary>
    private BoxReward[] PlacesFor(int count) => rewards.Length == 3 && count < 3 ? count == 2 ? [rewards[0], rewards[2]] : [rewards[1]] : [.. rewards.Take(count)];

    private void ShowRewards()
    {
        foreach (var (view, reward) in _shown.Zip(_box.Rewards))
        {
            view.SceneObject.SetActive(true);
            view.Initialize(reward.ToReward());
        }
        this.DelayAction(() =>
        {
            ShowButton(ButtonScene.Collect);
            fountainAnimation?.Play();
        }, 0.35);
        // Places are read 0.3 seconds after the longest duration, 1.3 seconds for a duration of 1,
        // since an earlier reading would take a point in flight for the place of rest.
        if (playWavyAnimation)
            this.DelayAction(() => _resting = [.. _shown.Select(view => view.Box.AnchoredPosition)], 0.3 + _shown.Max(view => view.GetComponent<CurvedAnimator>()!.duration));
    }

    /// <summary>They swing round the places where they rest, however many frames there are.</summary>
    protected override void OnFrame()
    {
        if (_resting == null) return;
        // Counted from the resting place and not from the last position, so nothing adds up over
        // time. A strength of 0.8 swings 8 units up and down, and place.X shifts the phase, so
        // neighbours move out of step.
        foreach (var (view, place) in _shown.Zip(_resting))
            view.Box.AnchoredPosition = place + new Vector2(0, 10 * strength * MathF.Sin(xVal * place.X + speed * (float)Time.Now / 2));
    }

    // ---- collecting

    public Task<bool> OnTapCollect() => Feature.Instance.SendCollectRequest();

    public void Celebrate()
    {
        // Stops the swinging, as OnFrame does nothing without places.
        _resting = null;
        ShowButton(ButtonScene.HideAll);
        chips?.MakeItRain(_box.Rewards.Select(reward => reward.ToReward()));
        // A second tap meets nothing below.
        this.DelayAction(CloseScene, chips?.time + 1 ?? 0);
    }
}
