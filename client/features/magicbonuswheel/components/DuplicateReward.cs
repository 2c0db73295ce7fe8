using Placement = Source.Core.Frameworks.VastrelAds.RewardedVideoAd.PlacementType;

namespace Source.Features.MagicBonusWheel.Components;

/// <summary>The player doubles his prize with a video, or takes it as it is.</summary>
[Requires(typeof(CanvasGroup))]
public sealed class DuplicateReward : Component
{
    public Prize? prize;
    public DefaultButton? acceptBtn, refuseBtn;

    /// <summary>Where it stands while it is hidden.</summary>
    public float startPos = -60;

    /// <summary>Seconds.</summary>
    public float speed = 1;
    public Curve ease = Ease.OutQuad;

    private bool _isChosen, _isWatching, _isShown;

    public event Action<bool>? OnCollect, VideoAdFailedToShow;

    private static VideoAdManager Videos => App.Instance.VideoAds;

    public void Initialize()
    {
        Box.AnchoredPosition = Box.AnchoredPosition with { Y = startPos };
        GetComponent<CanvasGroup>()!.Alpha = 0;
        acceptBtn!.Clicked += Accept;
        refuseBtn!.Clicked += Refuse;
        Videos.RewardedVideoSuccess += OnSuccess;
        Videos.RewardedVideoCanceled += OnCanceled;
        Videos.RewardedVideoFailed += OnFailed;
    }

    public void Show()
    {
        if (_isShown) return;
        _isShown = true;
        _isChosen = false;
        Move(0, 1);
    }

    public void Hide()
    {
        if (!_isShown) return;
        _isShown = false;
        Move(startPos, 0);
    }

    private void Move(float place, float alpha)
    {
        var group = GetComponent<CanvasGroup>()!;
        Tween.KillAll(group);
        Tween.KillAll(Box);
        group.BlocksInput = alpha > 0;
        Box.MoveYTo(place, speed).SetEase(ease);
        group.FadeTo(alpha, speed);
    }

    /// <summary>The panel stays until a video has ended: when there is none to be had the player still needs its buttons.</summary>
    private void Accept()
    {
        if (_isChosen || Videos.IsBusy) return;
        _isWatching = true;
        Videos.StartRewardedVideo(Placement.Double, true);
    }

    private void Refuse()
    {
        if (_isChosen || Videos.IsBusy) return;
        Choose();
        OnCollect.InvokeEach(false);
    }

    private void Choose()
    {
        _isChosen = true;
        _isWatching = false;
        Hide();
    }

    private void OnSuccess(Placement placement)
    {
        if (placement != Placement.Double || _isChosen) return;
        Choose();
        _ = Jukebox.PlayOneShot("magicbonuswheel/sounds/double");
        prize!.DuplicatePrize(() => OnCollect.InvokeEach(true));
    }

    private void OnCanceled(Placement placement)
    {
        if (placement == Placement.Double) OnFailed();
    }

    private void OnFailed()
    {
        if (!_isWatching || _isChosen) return;
        Choose();
        VideoAdFailedToShow.InvokeEach(false);
    }

    /// <summary>The screen calls this when it goes: a panel that was never seen hears nothing of its own end.</summary>
    public void Leave()
    {
        if (App.Instance is not { } app) return;
        app.VideoAds.RewardedVideoSuccess -= OnSuccess;
        app.VideoAds.RewardedVideoCanceled -= OnCanceled;
        app.VideoAds.RewardedVideoFailed -= OnFailed;
    }
}
