using Newtonsoft.Json.Linq;

namespace Source.Core.Network.Socket;

public static class MessageReading
{
    /// <summary>A number or flag of a pushed message; none when it is missing, null or something else.</summary>
    public static T? Read<T>(this JObject data, string member) where T : struct
    {
        if (data[member] is not { Type: not JTokenType.Null } value) return null;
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
}
