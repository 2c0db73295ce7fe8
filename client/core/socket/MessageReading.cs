using System.Globalization;
using Newtonsoft.Json.Linq;

namespace Source.Core.Network.Socket;

public static class MessageReading
{
    /// <summary>A number or flag of a message or answer; none when it is missing, null or something else.</summary>
    /// <param name="path">The member's name, or the way to it: "user.wallet.chips".</param>
    public static T? Read<T>(this JToken data, string path) where T : struct
    {
        if (data.SelectToken(path) is not { Type: not JTokenType.Null } value) return null;
        try
        {
            return value.Value<T>();
        }
        catch (Exception e) when (e is FormatException or InvalidCastException or OverflowException or ArgumentException)
        {
            Log.Warning($"Unexpected value at '{value.Path}'", "mainsocket");
            return null;
        }
    }

    /// <summary>The same for a text.</summary>
    public static string? ReadText(this JToken data, string path) =>
        data.SelectToken(path) is JValue { Value: { } value } ? Convert.ToString(value, CultureInfo.InvariantCulture) : null;
}
