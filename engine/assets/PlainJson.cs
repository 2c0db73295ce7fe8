using System.Text.Json;

namespace Engine;

/// <summary>
/// Reads the files that stand in the way of every start. Reading into records by their types takes far longer the first time:
/// it has code written and compiled for each of them.
/// </summary>
public static class PlainJson
{
    /// <summary>The names and texts of a flat object.</summary>
    public static Dictionary<string, string> ReadTexts(byte[] json)
    {
        using var document = JsonDocument.Parse(json);
        var texts = new Dictionary<string, string>();
        foreach (var property in document.RootElement.EnumerateObject()) texts[property.Name] = property.Value.GetString()!;
        return texts;
    }

    internal static string Text(this JsonElement parent, string name) => parent.GetProperty(name).GetString()!;

    internal static T[] List<T>(this JsonElement parent, string name, Func<JsonElement, T> read)
    {
        var list = parent.GetProperty(name);
        var items = new T[list.GetArrayLength()];
        int i = 0;
        foreach (var item in list.EnumerateArray()) items[i++] = read(item);
        return items;
    }
}
