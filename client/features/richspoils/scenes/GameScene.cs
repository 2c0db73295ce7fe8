using Source.Events.RichSpoils.Network;
using Source.Events.RichSpoils.Scenes.Audio;
using Source.Events.RichSpoils.Scenes.GameSceneViews;
using Source.Events.RichSpoils.Scenes.GameSceneViews.Claim;
using Source.Events.RichSpoils.Scenes.GameSceneViews.Collect;
using Source.Events.RichSpoils.Scenes.GameSceneViews.Offer;

namespace Source.Events.RichSpoils.Scenes;

/// <summary>The quay where the suitcases are opened. What is seen follows the state of the deal: suitcases, the banker's offer, the chips won.</summary>
public sealed class GameScene : SceneController
{
    private static GameScene? _instance;

    public SceneObject? viewPort, soundOn, soundOff;
    public WhiteList? whiteList;
    public Jukebox? jukebox;
    public CollectView? collectableView;
    public OfferView? offerView;
    public ClaimView? claimView;

    private Event _deal = null!;
    private DateTime _end;
    private bool _wasMuted;

    /// <summary>What is shown, or about to be; nothing of the game while it is running.</summary>
    private GameStatus _gameStatus;

    /// <summary>The sounds of the open screen.</summary>
    public static Jukebox? JBox => _instance.IsAlive() ? _instance!.jukebox : null;

    public override void Initialize(SceneParameter parameter)
    {
        _deal = Event.Instance;
        if (_deal is not { IsActive: true })
        {
            CloseScene();
            return;
        }
        (_instance, _end) = (this, _deal.EventEndTime);
        _wasMuted = AudioManager.Instance.Muted;
        UpdateSoundStatus(!_wasMuted);
        collectableView!.manager!.ActionFinished += () => UpdateData(_deal);
        claimView!.OnClaim += CloseScene;
        _deal.KeepInformed(this, UpdateData);
        UpdateData(_deal);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (_instance != this) return;
        _instance = null;
        AudioManager.Instance.Muted = _wasMuted;
    }

    private void UpdateData(Event deal)
    {
        // Its end has paid everything, also when the next event has begun by now.
        if (!deal.IsActive || deal.EventEndTime != _end) CloseScene();
        else if (deal.Data is { } data)
        {
            whiteList!.UpdateItems(data);
            collectableView!.UpdateView(data);
            // A suitcase that is being opened is looked at first.
            if (!collectableView.manager!.IsBusy) ShowView(data.Status);
        }
    }

    private void ShowView(GameStatus status)
    {
        if (status == GameStatus.Running || status == _gameStatus) return;
        _gameStatus = status;
        CustomSwitchViewController? before = offerView!.IsOpen ? offerView : collectableView!.IsOpen ? collectableView : null;
        if (before != null) before.Close(OpenView);
        else OpenView();
    }

    private void OpenView()
    {
        SoundController.Stop(_gameStatus == GameStatus.Collectable ? SfxMapping.DealMusic : SfxMapping.CaseSelectMusic);
        switch (_gameStatus)
        {
            case GameStatus.Collectable:
                SoundController.Play(SfxMapping.CaseSelectMusic);
                collectableView!.Open();
                break;
            case GameStatus.Offer:
                SoundController.Play(SfxMapping.DealMusic);
                offerView!.Open();
                break;
            default:
                SoundController.Stop(SfxMapping.DealMusic);
                viewPort!.SetActive(false);
                claimView!.Open();
                break;
        }
    }

    /// <summary>For the whole program, until this screen closes.</summary>
    public void UpdateSoundStatus(bool status)
    {
        AudioManager.Instance.Muted = !status;
        soundOn!.SetActive(status);
        soundOff!.SetActive(!status);
    }
}
