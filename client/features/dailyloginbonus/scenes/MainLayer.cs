using Source.Components.Touch;
using Source.Features.DailyLoginBonus.Components;
using Source.Features.DailyLoginBonus.Network.Responses;

namespace Source.Features.DailyLoginBonus.Scenes;

/// <summary>The days in a row and what they bring. It closes by itself when today's chips have flown.</summary>
public sealed class MainLayer : SceneController
{
    private const double TimeToReadTrouble = 2.5;

    /// <summary>Of two layers, while one takes the other's place, only this one counts.</summary>
    private static MainLayer? _instance;

    public MainHeader? layerHeader;
    public MainLayerBody? layerBody;

    /// <summary>Stand in for the days while nothing is known of them.</summary>
    public SceneObject? loader, failed;

    /// <summary>Says that something did not come through.</summary>
    public SceneObject? trouble;

    private DataResponse? _seen;
    private bool _readyToUpdate, _isLeaving;

    /// <summary>Today's reward is to be collected without a tap.</summary>
    public static event Action? OnAutoCollect;

    /// <summary>The days have changed, and may show it now.</summary>
    public static event Action? OnLateUpdate;

    private static Feature Feature => Feature.Instance;

    public static bool IsCurrent(Component part) => _instance is { } layer && layer.SceneObject.Scene == part.SceneObject.Scene;

    public override void Initialize(SceneParameter parameter)
    {
        _instance = this;
        _seen = Feature.Data;
        Feature.KeepInformed(this, OnFeatureDataUpdated);
    }

    protected override void OnStart() => StartRoutine(Begin());

    private IEnumerator<Wait> Begin()
    {
        // Pictures come first.
        while (_instance != this || !layerBody!.SceneObject.ActiveInHierarchy) yield return Wait.Frame;
        layerHeader!.Initialize();
        if (Feature.Data == null)
        {
            Load();
            yield break;
        }
        ShowDays();
        if (Feature.Data.BrokenChain) Feature.OpenBrokenChainPopup(null);
        if (!Feature.HasCollectableReward || !Feature.IsAutoCollect) yield break;
        Feature.IsAutoCollect = false;
        // The days have to stand in their places before chips fly from them.
        this.DelayAction(() => OnAutoCollect?.Invoke(), 0.4);
    }

    public void Load()
    {
        loader?.SetActive(true);
        failed?.SetActive(false);
        _ = Feature.SendUserLoginRequest(_ =>
        {
            if (this.IsAlive()) ShowDays();
        }, () =>
        {
            if (!this.IsAlive()) return;
            loader?.SetActive(false);
            failed?.SetActive(true);
        });
    }

    private void ShowDays()
    {
        loader?.SetActive(false);
        _seen = Feature.Data;
        // Time to see what came together.
        layerBody!.Initialize(() => this.DelayAction(CloseScene, 0.7));
        layerHeader!.UpdateMessage();
    }

    private void OnFeatureDataUpdated(Feature feature)
    {
        if (feature.Data == _seen || feature.Data is not { } data) return;
        _seen = data;
        // The layer opens anew after that.
        if (data.ModifiedBy == ModifiedBy.RefuseUnlock) return;
        _readyToUpdate = true;
        // Nothing turns over when a new day begins.
        if (data.ModifiedBy == ModifiedBy.Login) LateUpdateData();
    }

    /// <summary>Days call it when they are seen from the side, so that they turn up as they are now.</summary>
    public static void LateUpdateData()
    {
        if (_instance is not { _readyToUpdate: true } layer) return;
        layer._readyToUpdate = false;
        OnLateUpdate?.Invoke();
    }

    /// <summary>Something that the player asked for did not come through. Whoever wanted to leave does so.</summary>
    public static void TellTrouble()
    {
        if (_instance is not { } layer) return;
        layer.trouble?.SetActive(true);
        layer.DelayActionWithId("trouble", layer._isLeaving ? layer.CloseScene : () => layer.trouble?.SetActive(false), TimeToReadTrouble);
    }

    public void OnTapInfo()
    {
        layerHeader!.ShowBackBtn();
        layerBody!.ShowPage(layerBody.infoPage!);
    }

    public void OnTapBackToHome()
    {
        layerHeader!.ShowInfoBtn();
        layerBody!.ShowPage(layerBody.homePage!);
    }

    /// <summary>Nobody leaves his chips behind, or a missed day without a word. Who taps again wants only to leave.</summary>
    public void OnTapClose()
    {
        if (_isLeaving || Feature.IsBusy) CloseScene();
        else if (Feature.HasCollectableReward)
        {
            _isLeaving = true;
            OnTapBackToHome();
            OnAutoCollect?.Invoke();
        }
        else if (Feature.Data?.DayMissed == true) Feature.OpenRefuseUnlockLayer(GiveUpDay, null);
        else CloseScene();
    }

    private void GiveUpDay()
    {
        _isLeaving = true;
        _ = Feature.SendRefuseUnlockRequest(ReloadAndAutoCollect, TellTrouble);
    }

    /// <summary>The chain has begun again: the layer comes anew and collects its first day.</summary>
    public static void ReloadAndAutoCollect(DataResponse response)
    {
        if (_instance == null) return;
        Feature.IsAutoCollect = true;
        App.Instance.Scenes.ReloadCurrentOverlayScene();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (_instance == this) _instance = null;
    }
}

/// <summary>Asks the layer before it goes; so does the Escape key.</summary>
public sealed class LayerCloseButton : CloseButton
{
    protected override void ActualClick() => SceneObject.GetComponentInParent<MainLayer>()?.OnTapClose();
}
