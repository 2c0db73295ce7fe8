using Source.Core.Network.Socket;

namespace Competitions2;

// What the races' backend tells, in the order of its schema. Numbers travel as texts.

public enum ClientType : byte { STATUS, GAME }

public enum ClientPayload : byte { NONE, ClientGame, ClientStatus, ClientClaim }

public enum GameStatus : byte { NONE, PREPARING, RUNNING, FINISHED, CANCELED }

public enum UserStatus : byte { UNKNOWN, MATCHING, RUNNING, PENDING, PAID, OPTIN }

public enum StepRewardStatus : byte { NONE, DEFAULT, BOOKED, REWARDED }

public sealed class ClientMessage(FlatTable table)
{
    public ClientType Type { get; } = (ClientType)table.Number(0);
    public ClientPayload PayloadType { get; } = (ClientPayload)table.Number(1);

    /// <summary>A <see cref="ClientGame"/>, a <see cref="ClientStatus"/> or a <see cref="ClientClaim"/>.</summary>
    public object? Payload { get; } = (ClientPayload)table.Number(1) switch
    {
        ClientPayload.ClientGame => table.Table(2, static game => new ClientGame(game)),
        ClientPayload.ClientStatus => table.Table(2, static status => new ClientStatus(status)),
        ClientPayload.ClientClaim => table.Table(2, static claim => new ClientClaim(claim)),
        _ => null,
    };

    public static ClientMessage Read(byte[] message) => FlatTable.Read(message, static table => new ClientMessage(table));
}

/// <summary>One race and everybody in it.</summary>
public sealed class ClientGame(FlatTable table)
{
    public string? GameId { get; } = table.Text(0);

    /// <summary>In milliseconds, as <see cref="End"/>.</summary>
    public string? Start { get; } = table.Text(1);
    public GameStatus Status { get; } = (GameStatus)table.Number(2);
    public List<ClientTeam> Teams { get; } = table.Tables(3, static team => new ClientTeam(team));
    public string? Avg { get; } = table.Text(4);
    public string? End { get; } = table.Text(5);
    public List<GameStepReward> AdditionalRewards { get; } = table.Tables(6, static step => new GameStepReward(step));
    public List<ClientCoinState> CoinStates { get; } = table.Tables(7, static state => new ClientCoinState(state));
}

public sealed class ClientTeam(FlatTable table)
{
    public string? TeamId { get; } = table.Text(0);
    public List<ClientUser> Users { get; } = table.Tables(1, static user => new ClientUser(user));
}

public sealed class ClientUser(FlatTable table)
{
    public string? UserId { get; } = table.Text(0);
    public string? Place { get; } = table.Text(1);
    public string? Reward { get; } = table.Text(2);

    /// <summary>In percent; points where there is no line to reach.</summary>
    public string? Progress { get; } = table.Text(3);
    public bool Active { get; } = table.Number(4) != 0;
    public string? Coins { get; } = table.Text(5);
    public string? Overtaken { get; } = table.Text(6);
    public string? Index { get; } = table.Text(7);
    public string? OneRound { get; } = table.Text(8);
    public string? EndTime { get; } = table.Text(9);
    public string? FrozenBy { get; } = table.Text(10);
    public string? StolenCoins { get; } = table.Text(11);
}

/// <summary>How the signed-in player stands.</summary>
public sealed class ClientStatus(FlatTable table)
{
    public UserStatus Status { get; } = (UserStatus)table.Number(0);
    public ClientReward? Reward { get; } = table.Table(1, static reward => new ClientReward(reward));
    public List<GameStepReward> AdditionalRewards { get; } = table.Tables(2, static step => new GameStepReward(step));

    /// <summary>The stake.</summary>
    public string? Amount { get; } = table.Text(3);
}

/// <summary>The player's result.</summary>
public sealed class ClientReward(FlatTable table)
{
    public string? Reward { get; } = table.Text(0);
    public string? Place { get; } = table.Text(1);
    public string? Progress { get; } = table.Text(2);
    public string? Coins { get; } = table.Text(3);
    public string? Overtaken { get; } = table.Text(4);
}

/// <summary>Something that lies on the way.</summary>
public sealed class GameStepReward(FlatTable table)
{
    /// <summary>After how many percent of the way.</summary>
    public string? Progress { get; } = table.Text(0);
    public Reward? Reward { get; } = table.Table(1, static reward => new Reward(reward));
    public StepRewardStatus Status { get; } = (StepRewardStatus)table.Number(2);
}

public sealed class Reward(FlatTable table)
{
    public string? Type { get; } = table.Text(0);
    public string? SubType { get; } = table.Text(1);
    public string? Amount { get; } = table.Text(2);

    /// <summary>How much is shown.</summary>
    public string? Value { get; } = table.Text(3);
}

public sealed class ClientCoinState(FlatTable table)
{
    public string? UserIndex { get; } = table.Text(0);
    public string? EndTime { get; } = table.Text(1);
}

public sealed class ClientClaim(FlatTable table)
{
    public string? Amount { get; } = table.Text(0);
}
