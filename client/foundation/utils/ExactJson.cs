using System.Globalization;
using Newtonsoft.Json;

namespace Source.Utils;

/// <summary>JSON that counts as a whole or not at all. The tolerance that servers' answers need would pass damaged files as good ones.</summary>
internal static class ExactJson
{
    // Lists that a constructor fills are replaced, else every reading back would make them longer.
    private static readonly JsonSerializer Serializer = JsonSerializer.Create(new JsonSerializerSettings
    {
        ObjectCreationHandling = ObjectCreationHandling.Replace,
        DateParseHandling = DateParseHandling.None,
        CheckAdditionalContent = true,
    });

    public static string Write(object? value, Formatting formatting = Formatting.None)
    {
        var text = new StringWriter(CultureInfo.InvariantCulture);
        using var writer = new JsonTextWriter(text) { Formatting = formatting };
        Serializer.Serialize(writer, value);
        return text.ToString();
    }

    /// <exception cref="JsonException">The text is no such value.</exception>
    public static T? Read<T>(string text) => (T?)Read(text, typeof(T));

    public static object? Read(string text, Type type)
    {
        using var reader = new JsonTextReader(new StringReader(text));
        return Serializer.Deserialize(reader, type);
    }
}
