/*
 * Carries the state of a game as the bingo2 requests return it: progress, payouts, the ticket and
 * the balls drawn. Data and the lists are nullable, so a reader has to expect an answer without
 * them.
 */
namespace Source.Events.BlitzBingo.Network;

public sealed class Bingo2GameGetResponse : BaseResponse
{
    public BingoData? Data { get; set; }

    public sealed class BingoData
    {
        public string? Status { get; set; }
        public int BallsMin { get; set; }

        /// <summary>So many balls are collected for a game, and so many are drawn in it.</summary>
        public int BallsMax { get; set; }
        public int BallsCurrent { get; set; }
        public int Progress { get; set; }
        public int Round { get; set; }

        /// <summary>Seconds between two balls.</summary>
        public int BallDrawOffset { get; set; }
        public int TicketRows { get; set; }
        public int TicketColumns { get; set; }
        public List<PayoutField>? PayoutField { get; set; }
        public List<PayoutBingo>? PayoutBingo { get; set; }
        public List<TicketBall>? TicketBalls { get; set; }

        /// <summary>Oldest first.</summary>
        public List<Drawing>? Drawing { get; set; }
        public bool HasBingo { get; set; }
        public bool HasUpgraded { get; set; }
        public Upgrade? Upgrade { get; set; }
    }

    /// <summary>
    /// Field and bingo payouts have the same shape; the separate subclasses keep a list of one from
    /// being passed for a list of the other.
    /// </summary>
    public abstract class Payout
    {
        public string? Type { get; set; }
        public long Amount { get; set; }
    }

    public sealed class PayoutField : Payout;

    public sealed class PayoutBingo : Payout;

    /// <summary>
    /// Column and Row count from 1: BingoScene puts column 1, row 5 at [0, 4] of its matrix, so a 0
    /// would fall outside the array. A field counts towards a full line only when both Clicked and
    /// Drawn are set.
    /// </summary>
    public sealed class TicketBall
    {
        public int Number { get; set; }
        public int Column { get; set; }
        public int Row { get; set; }

        /// <summary>The player tapped it, and the backend took it for a hit.</summary>
        public bool Clicked { get; set; }
        public bool Drawn { get; set; }
    }

    public sealed class Drawing
    {
        public int Number { get; set; }
        public int Column { get; set; }
    }

    public sealed class Upgrade
    {
        public string? UpgradeCostType { get; set; }
        public long UpgradeCostAmount { get; set; }
        public List<PayoutField>? PayoutField { get; set; }
        public List<PayoutBingo>? PayoutBingo { get; set; }
    }
}
