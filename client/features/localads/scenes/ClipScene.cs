using Source.Components.Touch;

namespace Source.Features.LocalAds.Scenes;

/// <summary>Plays a clip. Who watches a rewarded one to its end has earned the reward; who leaves before is asked once whether he means it.</summary>
public sealed class ClipScene : SceneController
{
    /// <summary>Seconds that a clip takes, and after which one without a reward may be left.</summary>
    private const int Length = 15, LengthWithoutReward = 5;

    public SceneObject? waiting, earned, leave, question;
    public SkinableText? secondsLeft;
    public Box? progress;

    private LocalAd? _ad;
    private double _length = 1, _end;
    private bool _isEarned;

    private bool HasReward => _ad?.HasReward ?? true;

    public override void Initialize(SceneParameter parameter)
    {
        _ad = parameter.GetValueAs<LocalAd>("ad");
        _length = HasReward ? Length : LengthWithoutReward;
        _end = Time.UnscaledNow + _length;
        leave!.SetActive(HasReward);
        this.DelayAction(Count, 0.2, loops: -1, instant: true);
    }

    protected override void OnFrame()
    {
        if (!_isEarned) progress!.AnchorMax = progress.AnchorMax with { X = (float)Math.Clamp(1 - (_end - Time.UnscaledNow) / _length, 0, 1) };
    }

    private void Count()
    {
        double left = Math.Ceiling(_end - Time.UnscaledNow);
        if (left > 0)
        {
            secondsLeft!.Value = ((int)left).ToString();
            return;
        }
        if (_isEarned) return;
        _isEarned = true;
        waiting!.SetActive(false);
        question!.SetActive(false);
        earned!.SetActive(HasReward);
        leave!.SetActive(true);
        if (!HasReward) return;
        _ad?.Earn();
        _ = Jukebox.PlayOneShot("sounds/sfx/win_small");
    }

    /// <summary>The cross, and the Escape key.</summary>
    public void Leave()
    {
        if (_isEarned) CloseScene();
        else question!.SetActive(!question.ActiveSelf);
    }

    public void LeaveForGood() => CloseScene();

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _ad?.End();
    }
}

/// <summary>Asks before it takes the player away from his reward.</summary>
public sealed class LeaveButton : CloseButton
{
    protected override void ActualClick() => SceneObject.GetComponentInParent<ClipScene>()?.Leave();
}
