/*
 * Turns pushed messages into changes of the feature, between the full answers of GetRequest. Each
 * case also demands its value, so an event without it changes nothing, just like an unknown one.
 */
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;

namespace Source.Features.Orvanta.Network;

/// <summary>Hears that the jackpot grows and that a new number came.</summary>
public sealed class OrvantaParser : IMessageParser
{
    private Feature Jackpot => field ??= Feature.Instance;

    public void ParseMessage(JObject data)
    {
        if (data["payload"] is not JObject payload) return;
        switch (payload.ReadText("event"))
        {
            case "jackpot-increased" when payload.Read<long>("amount") is { } amount:
                Jackpot.JackpotSize = amount;
                // Without a text the amount is formatted here, so that the text doesn't stay
                // behind the size.
                Jackpot.JackpotSizeText = payload.ReadText("amountText") ?? amount.ToChipString();
                break;
            case "number-collected" when payload["numbersCollected"] is JArray numbers:
                // The message brings the whole set, which replaces the old one and isn't added to
                // it.
                Jackpot.NumbersCollected = numbers.ToObject<int[]>();
                break;
            case "progress" when payload.Read<int>("progress") is { } progress:
                Jackpot.Progress = progress.ToFloatPercent();
                break;
        }
    }
}
