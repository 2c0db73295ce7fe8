namespace Source.Events.RamsesBug.Network;

public sealed class DataResponse : BaseResponse
{
    public Data? BallData { get; set; }

    /// <summary>Also what pushed news bring.</summary>
    public sealed class Data
    {
        public string? Type { get; set; }
        public int BallsMin { get; set; }
        public int BallsMax { get; set; }
        public int BallsRiskMin { get; set; }
        public int BallsRiskMax { get; set; }
        public int BallsCollected { get; set; }
        public List<long>? Prizes { get; set; }
        public List<long>? RiskPrizes { get; set; }

        /// <summary>In percent.</summary>
        public float BallProgress { get; set; }
        public Wallet? Wallet { get; set; }

        /// <summary>The name of the last request that let bugs fall, and what they won.</summary>
        public string? LastDrop { get; set; }
        public long LastWin { get; set; }
    }

    public sealed class Wallet
    {
        public long Chips { get; set; }
    }
}

/// <summary>How the bugs have fallen.</summary>
public sealed class PlayResponse : BaseResponse
{
    public Root? BallData { get; set; }

    public sealed class Root
    {
        public List<int>? StartPositions { get; set; }
        public List<int>? EndPositions { get; set; }

        /// <summary>JSON inside a text, as are the collisions.</summary>
        public string? Paths { get; set; }
        public string? Collisions { get; set; }
        public List<Prize>? Prizes { get; set; }
        public long PrizeSum { get; set; }
    }

    public sealed class Prize
    {
        public long Chips { get; set; }
        public int Slot { get; set; }
    }
}

/// <summary>What the doors hold for a stake.</summary>
public sealed class SetRiskBetResponse : BaseResponse
{
    public Root? BallData { get; set; }

    public sealed class Root
    {
        public long BetAmount { get; set; }
        public List<Steps>? Steps { get; set; }
    }

    public sealed class Steps
    {
        public long Chips { get; set; }
    }
}
