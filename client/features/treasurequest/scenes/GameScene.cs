using Source.Events.TreasureQuest.Components;
using Source.Events.TreasureQuest.Components.Rewards;
using Source.Events.TreasureQuest.Network;

namespace Source.Events.TreasureQuest.Scenes;

/// <summary>
/// The board. Who throws the dice sees what the answer to this throw brought; everything else only shows how the game stands, so
/// nothing is played twice.
/// </summary>
public sealed class GameScene : SceneController
{
    private const string OpenTreasureTimer = "OpenTreasure";

    /// <summary>Seconds in which the player may tap the open chest before it shows by itself what is in it.</summary>
    private const double ChestWaits = 5;

    public GameMap? gameMap;
    public ScenePanel? gameBoard;
    public Figure? shakeAndThrow;
    public Dice? dice1, dice2, throwDice1, throwDice2;
    public SceneObject? header, treasure, soundOn, soundOff;

    /// <summary>Shown when the event ended meanwhile.</summary>
    public SceneObject? over;
    public SkinableText? rollsAmountTxt, timeLeft;
    public AudioController? sounds;

    private Event _quest = null!;
    private bool _isPending, _isTreasureOpen, _wasMuted;

    /// <summary>From the tap until the token stands on its new field.</summary>
    public bool IsRolling { get; private set; }

    public override void Initialize(SceneParameter parameter)
    {
        _quest = Event.Instance;
        _wasMuted = AudioManager.Instance.Muted;
        if (_quest is not { IsActive: true })
        {
            CloseScene();
            return;
        }
        _quest.Updated += UpdateScene;
        RewardLayer.OnSceneClosed += GoOn;
        NextStageLayer.OnTapNextEvent += ShowGameBoard;
        this.DelayAction(CountDown, 1, loops: -1, instant: true);
        UpdateSoundStatus(!_wasMuted);
        sounds?.Play("boardintro");
        sounds?.Play("introtitle");
        if (_quest.Data == null) _ = _quest.SendGetGameInfoRequest();
        UpdateScene(_quest);
        if (_isTreasureOpen) GoOn();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (_quest == null) return;
        _quest.Updated -= UpdateScene;
        RewardLayer.OnSceneClosed -= GoOn;
        NextStageLayer.OnTapNextEvent -= ShowGameBoard;
        AudioManager.Instance.Muted = _wasMuted;
    }

    private void CountDown()
    {
        // A throw is played to its end: the backend has booked what it brought.
        if (!_quest.IsActive && !IsRolling) over!.SetActive(true);
        timeLeft!.Value = (_quest.EventEndTime - App.Instance.Data.ServerTime).Formatted(true, true);
    }

    private void UpdateScene(Event quest)
    {
        if (quest.Data is not { } game) return;
        rollsAmountTxt!.Value = $"{game.AmountThrows}";
        if (IsRolling) return; // the token is still on its way there
        bool wasPending = _isPending;
        _isPending = game.Status == GameStatus.Pending;
        if (_isPending && !wasPending) _ = quest.SendRunPendingGameRequest();
        gameMap!.ShowStage(game.Stage);
        bool isOpen = game.Status == GameStatus.Collectable;
        if (!isOpen) gameMap.UpdatePlayerPosition(game.FieldPosition);
        if (isOpen != _isTreasureOpen) ShowTreasure(isOpen);
    }

    // ---- a throw

    public async Task<bool> RollDice()
    {
        if (IsRolling || _isTreasureOpen || _quest.Data is not { } before) return true;
        if (before.AmountThrows <= 0)
        {
            _quest.OpenNoDiceLayer();
            return true;
        }
        IsRolling = true;
        bool isThrown = await _quest.SendDiceRollRequest();
        if (!this.IsAlive()) return isThrown;
        if (isThrown) Throw(_quest.Data!);
        else IsRolling = false;
        return isThrown;
    }

    private void Throw(DataResponse thrown)
    {
        HideGameBoard();
        throwDice1?.Show(thrown.RolledDices?.Dice1);
        throwDice2?.Show(thrown.RolledDices?.Dice2);
        shakeAndThrow!.SceneObject.SetActive(true);
        shakeAndThrow.Play("throw", then: () =>
        {
            shakeAndThrow.SceneObject.SetActive(false);
            dice1?.Show(thrown.RolledDices?.Dice1); // those in the tray, which has left by now: nobody sees the outcome before the throw
            dice2?.Show(thrown.RolledDices?.Dice2);
            gameMap!.StartJumpSequence([.. (thrown.Movement ?? []).Select(step => step.NewFieldPosition)], () => OnPlayerReachedPosition(thrown));
        });
    }

    private void OnPlayerReachedPosition(DataResponse thrown)
    {
        IsRolling = false;
        var (rewards, type) = GetRewardsInfo(thrown);
        if (type != RewardType.None) _quest.OpenRewardLayer(type, rewards);
        UpdateScene(_quest);
        GoOn();
    }

    /// <summary>Those of the dice first, that of the field last.</summary>
    public static (List<SerializedReward> Rewards, RewardType Type) GetRewardsInfo(DataResponse thrown)
    {
        List<SerializedReward> rewards = [.. thrown.DiceRewards ?? []];
        var type = rewards.Count > 0 ? RewardType.DiceReward : RewardType.None;
        if (thrown.FieldReward is not { } found) return (rewards, type);
        rewards.Add(found);
        return (rewards, type | RewardType.FieldReward);
    }

    /// <summary>After the rewards of a throw: to the treasure, or to the next throw.</summary>
    private void GoOn()
    {
        if (RewardLayer.IsOpen || !_quest.IsActive) return;
        if (_isTreasureOpen) this.DelayActionWithId(OpenTreasureTimer, OpenTreasure, ChestWaits);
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

    // ---- the treasure

    private void ShowTreasure(bool isOpen)
    {
        _isTreasureOpen = isOpen;
        treasure!.SetActive(isOpen);
        if (isOpen)
        {
            gameBoard!.Close();
            header!.SetActive(false);
            gameMap!.SetMapAsOpen();
            sounds?.Play("treasureopen");
        }
        else
        {
            this.ClearDelayedActionWithId(OpenTreasureTimer);
            gameMap!.SetMapAsIdle();
            sounds?.Play("treasureopennewround");
            // Who closed the treasure before the answer came hears of no next one first.
            if (!App.Instance.Scenes.IsSceneOpen(Event.NextStageLayer)) ShowGameBoard();
        }
    }

    public void OpenTreasure()
    {
        this.ClearDelayedActionWithId(OpenTreasureTimer);
        _quest.OpenFinalRewardLayer();
    }

    public void OnTapBuyRolls() => _quest.OpenBuyDiceLayer();
    public void OnTapHelp() => _quest.OpenInfoLayer();

    /// <summary>For the whole program, until this screen closes.</summary>
    public void UpdateSoundStatus(bool status)
    {
        AudioManager.Instance.Muted = !status;
        soundOn!.SetActive(status);
        soundOff!.SetActive(!status);
    }
}
