using System.Numerics;
using Source.Events.TreasureQuest.Components.Audio;
using Source.Events.TreasureQuest.Components.Map.Fields;
using Source.Events.TreasureQuest.Network;

namespace Source.Events.TreasureQuest.Components.Map;

/// <summary>The way through the jungle, and the treasure at its end.</summary>
public sealed class GameMap : ScenePanel
{
    private const string OpenTreasureTimer = "OpenTreasure";

    /// <summary>Seconds in which the player may tap the open chest before it shows by itself what is in it.</summary>
    private const double ChestWaits = 5;

    public FieldsController? fieldsController;
    public Figure? chest;
    public DefaultButton? openTreasureBtn;
    public SceneObject? soundOn, soundOff;

    /// <summary>How the map lies, and where the token waits, while the treasure is open.</summary>
    public Vector2 treasurePosition, besideTreasure;
    public float treasureScale = 1;

    private int _stage;
    private bool _wasMuted;

    public bool IsTreasureOpen { get; private set; }

    public override void Initialize()
    {
        base.Initialize();
        fieldsController!.Initialize();
        _wasMuted = AudioManager.Instance.Muted;
        UpdateVolume(!_wasMuted);
    }

    public void ClearPanel() => AudioManager.Instance.Muted = _wasMuted;

    public override void UpdateView(DataResponse game)
    {
        bool staysOpen = IsTreasureOpen && game.Status == GameStatus.Collectable; // the token waits beside it
        if (!staysOpen) fieldsController!.UpdatePlayerPosition(game.FieldPosition);
        if (_stage == game.Stage) return;
        _stage = game.Stage;
        _ = chest!.DressAsync($"treasurequest/chest{_stage}"); // each stage has one of its own
    }

    public void InterpolatePlayerPosition(DataResponse thrown, Action callback) => fieldsController!.StartJumpSequence(thrown.Movement ?? [], callback);

    /// <summary>True when the treasure has just opened or closed.</summary>
    public bool UpdateTreasureStatus(GameStatus status)
    {
        if (IsTreasureOpen == (status == GameStatus.Collectable)) return false;
        IsTreasureOpen = !IsTreasureOpen;
        if (IsTreasureOpen) SetMapAsOpen();
        else SetMapAsIdle();
        return true;
    }

    private void SetMapAsOpen()
    {
        GoTo(treasurePosition, treasureScale);
        fieldsController!.player!.JumpTo(besideTreasure);
        chest!.Play("open");
        openTreasureBtn!.Interactable = true;
        AudioController.Play(SfxNames.treasureOpen);
    }

    private void SetMapAsIdle()
    {
        this.ClearDelayedActionWithId(OpenTreasureTimer);
        chest!.Play("idle");
        openTreasureBtn!.Interactable = false;
        AudioController.Play(SfxNames.treasureOpenNewRound);
    }

    public void WaitAndOpenFinalReward() => this.DelayActionWithId(OpenTreasureTimer, OpenTreasure, ChestWaits);

    public void OpenTreasure()
    {
        this.ClearDelayedActionWithId(OpenTreasureTimer);
        Event.Instance.OpenFinalRewardLayer();
    }

    /// <summary>For the whole program, until this screen closes. The board's music begins anew.</summary>
    public void UpdateVolume(bool status)
    {
        AudioManager.Instance.Muted = !status;
        soundOn!.SetActive(status);
        soundOff!.SetActive(!status);
        if (status) AudioController.PlayMusicBackground();
        else AudioController.StopMusicBackground();
    }

    public void OnTapHelp() => Event.Instance.OpenInfoLayer();
}
