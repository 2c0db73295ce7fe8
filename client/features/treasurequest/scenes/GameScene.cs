using Source.Events.TreasureQuest.Components.Animations.ThrowDice;
using Source.Events.TreasureQuest.Components.Audio;
using Source.Events.TreasureQuest.Components.Board;
using Source.Events.TreasureQuest.Components.Map;
using Source.Events.TreasureQuest.Components.Rewards;
using Source.Events.TreasureQuest.Network;

namespace Source.Events.TreasureQuest.Scenes;

/// <summary>
/// The board. Who throws the dice sees what the answer to this throw brought; everything else only shows how the game stands, so
/// nothing is played twice.
/// </summary>
public sealed class GameScene : SceneController
{
    public readonly record struct RewardsInfo(List<SerializedReward> Rewards, RewardType Type);

    private static GameScene? _instance;

    public GameMap? gameMap;
    public GameBoard? gameBoard;
    public ThrowResultAnimation? shakeAndThrowAnimation;
    public Jukebox? jukebox;
    public SceneObject? header, treasure;

    /// <summary>Shown when the event ended meanwhile.</summary>
    public SceneObject? over;
    public SkinableText? timeLeft;

    private Event _quest = null!;
    private bool _isPending;

    /// <summary>The sounds of the open screen.</summary>
    public static Jukebox? JBox => _instance.IsAlive() ? _instance!.jukebox : null;

    public override void Initialize(SceneParameter parameter)
    {
        if (Event.Instance is not { IsActive: true } quest)
        {
            CloseScene();
            return;
        }
        (_instance, _quest) = (this, quest);
        gameMap!.Initialize();
        gameBoard!.Initialize();
        gameBoard.OnRolled += PlayThrow;
        _quest.KeepInformed(this, UpdateScene);
        RewardLayer.OnSceneClosed += GoOn;
        NextStageLayer.OnTapNextEvent += ShowGameBoard;
        this.DelayAction(CountDown, 1, loops: -1, instant: true);
        AudioController.StopLoop(); // that of the last visit has ended with its screen
        AudioController.Play(SfxNames.introtitle);
        if (_quest.Data == null) _ = _quest.SendGetGameInfoRequest();
        UpdateScene(_quest);
        GoOn();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (_quest == null) return;
        if (_instance == this) _instance = null;
        RewardLayer.OnSceneClosed -= GoOn;
        NextStageLayer.OnTapNextEvent -= ShowGameBoard;
        gameMap!.ClearPanel();
    }

    private void CountDown()
    {
        // A throw is played to its end: the backend has booked what it brought.
        if (!_quest.IsActive && !gameBoard!.IsRolling) over!.SetActive(true);
        timeLeft!.Value = (_quest.EventEndTime - App.Instance.Data.ServerTime).Formatted(true, true);
    }

    private void UpdateScene(Event quest)
    {
        if (quest.Data is not { } game || gameBoard!.IsRolling) return; // the token is still on its way there
        bool wasPending = _isPending;
        _isPending = game.Status == GameStatus.Pending;
        if (_isPending && !wasPending) _ = quest.SendRunPendingGameRequest();
        gameMap!.UpdateView(game);
        gameBoard.UpdateView(game);
        if (!gameMap.UpdateTreasureStatus(game.Status)) return;
        treasure!.SetActive(gameMap.IsTreasureOpen);
        if (gameMap.IsTreasureOpen)
        {
            gameBoard.Close();
            header!.SetActive(false);
        }
        // Who closed the treasure before the answer came hears of no next one first.
        if (!App.Instance.Scenes.IsSceneOpen(Event.NextStageLayer)) GoOn();
    }

    // ---- a throw

    private void PlayThrow(DataResponse thrown)
    {
        HideGameBoard();
        shakeAndThrowAnimation!.Play(thrown.RolledDices, () => MovePlayerToTarget(thrown));
    }

    private void MovePlayerToTarget(DataResponse thrown) => gameMap!.InterpolatePlayerPosition(thrown, () => OnPlayerReachedPosition(thrown));

    private void OnPlayerReachedPosition(DataResponse thrown)
    {
        gameBoard!.IsRolling = false;
        var found = GetRewardsInfo(thrown);
        if (found.Type != RewardType.None) _quest.OpenRewardLayer(found.Type, found.Rewards);
        UpdateScene(_quest);
        GoOn();
    }

    /// <summary>Those of the dice first, that of the field last.</summary>
    public static RewardsInfo GetRewardsInfo(DataResponse thrown)
    {
        List<SerializedReward> rewards = [.. thrown.DiceRewards ?? []];
        var type = rewards.Count > 0 ? RewardType.DiceReward : RewardType.None;
        if (thrown.FieldReward is not { } found) return new RewardsInfo(rewards, type);
        rewards.Add(found);
        return new RewardsInfo(rewards, type | RewardType.FieldReward);
    }

    /// <summary>After the rewards of a throw: to the treasure, or to the next throw.</summary>
    private void GoOn()
    {
        if (RewardLayer.IsOpen || !_quest.IsActive) return;
        if (gameMap!.IsTreasureOpen) gameMap.WaitAndOpenFinalReward();
        else ShowGameBoard();
    }

    private void ShowGameBoard()
    {
        gameMap!.Open();
        gameBoard!.Open();
        header!.SetActive(true);
    }

    private void HideGameBoard()
    {
        gameMap!.Close();
        gameBoard!.Close();
    }
}
