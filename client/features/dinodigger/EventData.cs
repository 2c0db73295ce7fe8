/*
 * Keeps the newest record of each kind that the game server sends, so that screens can draw the
 * dig at any time. Each UpdateData replaces one record whole and notes its kind in ModifiedBy,
 * while the others stay. HasNews is worked out from the status and the last game whenever it is
 * asked.
 */
using Source.Events.DinoDigger.Network.Responses;

namespace Source.Events.DinoDigger;

/// <summary>Which record came last.</summary>
public enum ModifiedBy
{
    UserData = 0,
    DetectorData = 1,
    ShovelData = 2,
    GameData = 3,
    LastGameData = 4,
}

/// <summary>How the dig stands: the last record of each kind.</summary>
public sealed class EventData
{
    /// <summary>
    /// Starts as UserData, the zero value, so it says something only after a first record has come.
    /// </summary>
    public ModifiedBy ModifiedBy { get; private set; }
    public GameStatus Status { get; private set; }
    public UserData? UserData { get; private set; }
    public GameData? GameData { get; private set; }
    public LastGameData? LastGameData { get; private set; }
    public DetectorData? DetectorData { get; private set; }
    public ShovelData? ShovelData { get; private set; }

    /// <summary>A dig is on, or its rewards wait.</summary>
    public bool HasNews => Status switch
    {
        GameStatus.Inactive => false,
        GameStatus.Pending or GameStatus.Playing => true,
        _ => LastGameData is { HasReward: true },
    };

    /// <summary>
    /// Leaves ModifiedBy alone: a change of status does not count as a record.
    /// </summary>
    public void UpdateStatus(GameStatus status) => Status = status;
    public void UpdateData(UserData data) => (UserData, ModifiedBy) = (data, ModifiedBy.UserData);
    public void UpdateData(DetectorData data) => (DetectorData, ModifiedBy) = (data, ModifiedBy.DetectorData);
    public void UpdateData(ShovelData data) => (ShovelData, ModifiedBy) = (data, ModifiedBy.ShovelData);
    public void UpdateData(GameData data) => (GameData, ModifiedBy) = (data, ModifiedBy.GameData);
    public void UpdateData(LastGameData data) => (LastGameData, ModifiedBy) = (data, ModifiedBy.LastGameData);
}
