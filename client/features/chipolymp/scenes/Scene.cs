using Source.Events.ChipOlymp.Components;
using Source.Events.ChipOlymp.Network;

namespace Source.Events.ChipOlymp.Scenes;

/// <summary>The whole ladder. A step up or down is told first, then the player is seen to take it.</summary>
public sealed class Scene : SceneController
{
    private const string Telling = "telling";
    private const double TellingTime = 4;

    public Ladder? ladder;
    public StageUpView? stageUp;
    public SceneObject? stageDown, failed;
    public Jukebox? jukebox;

    private Event _event = null!;

    public override void Initialize(SceneParameter parameter)
    {
        _event = Event.Instance;
        if (!_event.IsActive)
        {
            CloseScene();
            return;
        }
        _event.KeepInformed(this, OnUpdated);
        _event.StageUpTriggered += OnStageUp;
        _event.StageDownTriggered += OnStageDown;
        ladder!.SceneObject.SetActive(false);
        Load(0);
    }

    public void Retry() => Load(0);

    private async void Load(int from)
    {
        failed!.SetActive(false);
        bool isLoaded = await _event.SendGetLadderDataRequest();
        // A step that was taken meanwhile is told first, and loads the ladder again.
        if (!this.IsAlive() || stageUp!.SceneObject.ActiveSelf || stageDown!.ActiveSelf) return;
        failed.SetActive(!isLoaded);
        ladder!.SceneObject.SetActive(isLoaded);
        if (isLoaded) ladder.Show(_event.Data!.Steps, from);
    }

    private void OnUpdated(Event ladderEvent)
    {
        if (ladderEvent.IsActive) Load(0);
        else CloseScene(); // over while the player was looking
    }

    private void OnStageUp(StageUpResponse data)
    {
        jukebox?.PlayTrack("chipolymp/audio/summit");
        Tell(1);
        stageDown!.SetActive(false);
        stageUp!.Show(data);
    }

    private void OnStageDown()
    {
        Tell(-1);
        stageUp!.SceneObject.SetActive(false);
        stageDown!.SetActive(true);
    }

    /// <summary>News in the place of older ones get their own time.</summary>
    private void Tell(int from)
    {
        failed!.SetActive(false);
        ladder!.SceneObject.SetActive(false);
        this.DelayActionWithId(Telling, () =>
        {
            stageUp!.SceneObject.SetActive(false);
            stageDown!.SetActive(false);
            Load(from);
        }, TellingTime);
    }

    public void ShowInfo() => App.Instance.Scenes.ShowOverlayScene(Event.InfoPath);

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (_event == null) return;
        _event.StageUpTriggered -= OnStageUp;
        _event.StageDownTriggered -= OnStageDown;
    }
}
