namespace Source.Network.Endpoints.User;

/// <summary>The player's balances as the backend sends them. An unreadable balance is none, not 0.</summary>
public sealed class Wallet
{
    public long? Chips { get; set; }
    public int Real { get; set; }
}
