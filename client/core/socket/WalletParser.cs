/*
 * Copies a wallet's balances into the player's data, for messages of its own and for
 * PayloadParser, which calls Apply directly.
 */
using Newtonsoft.Json.Linq;

namespace Source.Core.Network.Socket;

/// <summary>A changed balance, whatever changed it.</summary>
public sealed class WalletParser : IMessageParser
{
    public void ParseMessage(JObject data)
    {
        if (data.SelectToken("payload.user.wallet") is JObject { Count: > 0 } wallet) Apply(wallet);
    }

    internal static void Apply(JObject wallet)
    {
        var user = App.Instance.Data.User;
        if (wallet.Read<long>("chips") is { } chips) user.WalletChips = chips;
        // Unlike chips, which keep their old amount when missing, this falls to 0.
        user.WalletReal = wallet.Read<int>("real") ?? 0;
    }
}
