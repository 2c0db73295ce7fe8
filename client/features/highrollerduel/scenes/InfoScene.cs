namespace Source.Events.HighrollerDuel.Scenes;

/// <summary>How a duel goes, and when the next ones begin.</summary>
public sealed class InfoScene : SceneController
{
    public LocalizedText? infoLine;

    /// <summary>Shown while duels are open, and while they are not.</summary>
    public SceneObject? activeInfo, inactiveInfo;
    public SceneObject? playBtn, okBtn, comingSoonBtn;
    public SkinableText? timeRemainingTxt;

    private bool _isGame;

    public override void Initialize(SceneParameter parameter)
    {
        _isGame = parameter.GetValueAs<bool>("isGame");
        // It may open or close while somebody reads.
        this.DelayAction(Show, 1, loops: -1, instant: true);
    }

    private void Show()
    {
        var duel = Event.Instance;
        bool isOpen = duel.IsActive;
        activeInfo!.SetActive(isOpen);
        inactiveInfo!.SetActive(!isOpen);
        timeRemainingTxt!.SceneObject.SetActive(!isOpen);
        comingSoonBtn!.SetActive(!isOpen);
        okBtn!.SetActive(isOpen && _isGame);
        playBtn!.SetActive(isOpen && !_isGame);
        if (isOpen) infoLine!.SetReplacements("startTime", duel.StartEventTime.TimeFormatted(), "endTime", duel.EndEventTime.TimeFormatted());
        else timeRemainingTxt.Value = duel.TimeUntilStart;
    }

    public void OnTapPlayNow()
    {
        CloseScene();
        var games = App.Instance.Data.Games;
        (games.LastPlayedGame ?? games.Games.FirstOrDefault())?.Play(Event.Instance);
    }
}
