using Source.Core.Frameworks;
using Source.Core.Frameworks.VastrelAds;
using Source.Core.KpiManagement;
using Source.Core.L10n;
using Source.Network.Endpoints.Heartbeat;
using Source.Network.Endpoints.Video;
using Placement = Source.Core.Frameworks.VastrelAds.RewardedVideoAd.PlacementType;

namespace Source.Core;

/// <summary>
/// Shows advertising videos: one at a time, for whoever asks. Every rewarded video that began ends in one of its three events, on the
/// main thread; what it is worth is the business of those who hear them.
/// </summary>
public sealed class VideoAdManager
{
    private const string VideoAdSceneAddress = "common/scenes/VideoAd";
    private const string Tag = "adunit";

    private int _lastInterstitialShown = DateTime.Now.DayOfYear - 1;
    private bool _interstitialAllowed;

    /// <summary>From the tap until the outcome: a second tap must not start a second video.</summary>
    public bool IsBusy { get; private set; }

    public VideoAdManager() => App.Instance.Data.HeartbeatReceived += OnHeartbeatReceived;

    /// <summary>Watched to the reward and closed, or closed before.</summary>
    public event Action<Placement>? RewardedVideoSuccess, RewardedVideoCanceled;

    /// <summary>There was no video to be had, or it could not be displayed.</summary>
    public event Action? RewardedVideoFailed;

    /// <summary>The game may go on. After a failure both come.</summary>
    public event Action? InterstitialVideoSuccess, InterstitialVideoFailed;

    private static VastrelAds? Ads => FrameworkManager.Instance.VastrelAds;

    // ---- rewarded videos

    /// <param name="showLimitWarning">Tells the player when he may watch the next one, if it is too early.</param>
    public void StartRewardedVideo(Placement adUnit, bool showLimitWarning)
    {
        if (IsBusy) return;
        IsBusy = true;
        new VideoBookableRequest().ForceRequest(answer =>
        {
            // When the client begins anew meanwhile, nobody would take the cover away again.
            if (App.Instance is not { IsReloading: false } app || app.VideoAds != this) return;
            if (answer.Video.Video)
            {
                ShowPopup(new SceneParameter("adUnit", adUnit));
                ShowRewardedVideoAd(adUnit);
                return;
            }
            IsBusy = false;
            if (showLimitWarning) WarnOfLimit(answer.Video.NextVideo);
        }, _ => IsBusy = false);
    }

    private static void WarnOfLimit(int secondsToNext)
    {
        var texts = App.Instance.Localization;
        var text = texts.GetTranslatedText("videoads.alert_video_limit_text", new TextReplacement("timeValue", MinutesUntil(secondsToNext).ToString()));
        App.Instance.ShowError($"{texts.GetTranslatedText("videoads.alert_video_limit_head")}\n{text}", null, "");
    }

    /// <summary>Rather a little too many: who comes back then must not be turned away again.</summary>
    internal static int MinutesUntil(int seconds) => (int)MathF.Ceiling(seconds / 60f + 0.5f);

    public void ShowRewardedVideoAd(Placement adUnit)
    {
        IsBusy = true;
        if (Ads?.RewardedVideoAd is not { } ad)
        {
            OnRewardedVideoFailed("The ads have not started.");
            return;
        }
        ad.Rewarded += OnRewardedVideoSuccess;
        ad.Canceled += OnRewardedVideoCanceled;
        ad.ShowFailed += OnRewardedVideoFailed;
        ad.LoadFailed += OnRewardedVideoFailed;
        try
        {
            ad.Show(adUnit);
        }
        catch (Exception e)
        {
            OnRewardedVideoFailed(e.Message);
        }
    }

    public void HandleRewardedVideoReward(Placement placementType) => ClosePopup();

    public void OnRewardedVideoSuccess(Placement placementType) => End(() =>
    {
        HandleRewardedVideoReward(placementType);
        App.Instance.KpiManager.Track(KpiManager.KpiEvent.VideoRewarded);
        RewardedVideoSuccess.InvokeEach(placementType);
        Log.Breadcrumb("Rewarded Video Completed", new() { ["placement"] = placementType.ToString() });
    });

    public void OnRewardedVideoCanceled(Placement placementType) => End(() =>
    {
        ClosePopup();
        RewardedVideoCanceled.InvokeEach(placementType);
        Log.Breadcrumb("Rewarded Video Canceled", new() { ["placement"] = placementType.ToString() });
    });

    public void OnRewardedVideoFailed(string error) => End(() =>
    {
        Log.Error("OnRewardedVideoShowFailed: " + error, Tag);
        ClosePopup();
        App.Instance.ShowError(App.Instance.Localization.GetTranslatedText("videoads.failed"), null, "");
        RewardedVideoFailed.InvokeEach();
    });

    /// <summary>Comes on the thread of the advertising library; only the first outcome of a video counts.</summary>
    private void End(Action tell)
    {
        if (Ads?.RewardedVideoAd is { } ad)
        {
            ad.Rewarded -= OnRewardedVideoSuccess;
            ad.Canceled -= OnRewardedVideoCanceled;
            ad.ShowFailed -= OnRewardedVideoFailed;
            ad.LoadFailed -= OnRewardedVideoFailed;
        }
        OnMainThread(() =>
        {
            if (!IsBusy) return;
            IsBusy = false;
            tell();
        });
    }

    /// <summary>After a reload nobody waits for this manager's videos any more.</summary>
    private void OnMainThread(Action action) => Engine.MainThread.Post(() =>
    {
        if (App.Instance?.VideoAds == this) action();
    });

    // ---- interstitials

    /// <summary>One a day, before a game starts.</summary>
    public void StartInterstitialOnGameStart(Action? onComplete)
    {
        if (Device.CurrentPlatform == Device.Platform.Editor || _lastInterstitialShown == DateTime.Now.DayOfYear)
        {
            onComplete?.Invoke();
            return;
        }
        _lastInterstitialShown = DateTime.Now.DayOfYear;
        ShowInterstitial(onComplete);
    }

    public void ShowInterstitial(Action? onComplete)
    {
        if (!_interstitialAllowed || IsBusy || Ads?.InterstitialAd is not { } ad)
        {
            onComplete?.Invoke();
            return;
        }
        IsBusy = true;
        ShowPopup(null);
        ad.ShowSucceeded += Succeed;
        ad.ShowFailed += Fail;
        ad.LoadFailed += Fail;
        try
        {
            ad.Show();
        }
        catch (Exception e)
        {
            Fail(e.Message);
        }

        void Succeed() => OnMainThread(() => Complete());

        void Fail(string error) => OnMainThread(() =>
        {
            if (!IsBusy) return;
            Log.Error("OnInterstitialVideoShowFailed: " + error, Tag);
            Complete();
            InterstitialVideoFailed.InvokeEach();
        });

        void Complete()
        {
            if (!IsBusy) return;
            IsBusy = false;
            ad.ShowSucceeded -= Succeed;
            ad.ShowFailed -= Fail;
            ad.LoadFailed -= Fail;
            ClosePopup();
            onComplete?.Invoke();
            InterstitialVideoSuccess.InvokeEach();
        }
    }

    public void AllowInterstitial(bool enabled) => _interstitialAllowed = enabled;

    public void OnHeartbeatReceived(HeartbeatRequest request) => _interstitialAllowed = request.Response?.Advertisements?.Interstitials ?? false;

    // ---- the popup that covers the screen meanwhile

    /// <summary>A video that fails at once may end before its popup is there.</summary>
    private void ShowPopup(SceneParameter? parameter) => App.Instance.Scenes.ShowPopupScene(VideoAdSceneAddress, parameter, _ =>
    {
        if (!IsBusy) ClosePopup();
    });

    private static void ClosePopup() => App.Instance.Scenes.CloseScene(VideoAdSceneAddress, false);
}
