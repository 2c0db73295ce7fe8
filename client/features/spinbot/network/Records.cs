namespace Source.Features.SpinBot.Network;

/// <summary>What the player may choose from.</summary>
public sealed class Config
{
    public List<long> Bets { get; set; } = [];
    public long DefaultBet { get; set; }
    public List<long> Spins { get; set; } = [];
    public long DefaultSpin { get; set; }
}

/// <summary>What the player has chosen for a run.</summary>
public sealed class Conditions
{
    public long Bet { get; set; }
    public long? Spins { get; set; }
    public int? Chips { get; set; }

    /// <summary>The bot stops before the wallet falls below it.</summary>
    public long? Wallet { get; set; }
    public bool UseBoosters { get; set; }

    /// <summary>His free spins come first, each at its own bet; else the bot leaves them alone.</summary>
    public bool UseFreeSpins { get; set; }
}

/// <summary>A run as answers describe it.</summary>
public sealed class SpinBotStatus
{
    public string? Id { get; set; }
    public string? Status { get; set; } = "inactive";
    public long Bet { get; set; }
    public long ChipsWon { get; set; }
    public long Spins { get; set; }
    public int SpinsRemaining { get; set; }

    public bool IsActive => Status == "active";
}

/// <summary>A run as pushes describe it.</summary>
public sealed class SpinBotStatusSocket
{
    public long Won { get; set; }
    public long Spins { get; set; }
    public long FreeSpins { get; set; }
    public string? Status { get; set; }
    public Wins? Wins { get; set; }
    public int? SpinsRemaining { get; set; }

    public bool IsActive => Status == "active";
}

/// <summary>What the last or present run has brought.</summary>
public sealed class Stats
{
    public long Won { get; set; }
    public long Spins { get; set; }

    /// <summary>How many of the spins were free ones of the player's.</summary>
    public long FreeSpins { get; set; }
    public Wins? Wins { get; set; }
}

/// <summary>How many wins there were of each size.</summary>
public sealed class Wins
{
    public long Big { get; set; }
    public long Mega { get; set; }
    public long Legendary { get; set; }
    public long Normal { get; set; }
}

public sealed class ConfigResponse : BaseResponse
{
    public Config? Data { get; set; }
}

public sealed class GetResponse : BaseResponse
{
    public ResponseData? Data { get; set; }

    public sealed class ResponseData
    {
        public SpinBotStatus? Slot { get; set; }
        public Stats? Stats { get; set; }
    }
}

public sealed class StartResponse : BaseResponse
{
    public SpinBotStatus? Data { get; set; }
}

public sealed class StopResponse : BaseResponse
{
    public SpinBotStatus? Data { get; set; }
}

public sealed class StatsResponse : BaseResponse
{
    public Stats? Data { get; set; }
}
