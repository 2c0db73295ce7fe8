using System.Collections;
using System.Globalization;
using System.Text.RegularExpressions;
using Newtonsoft.Json;
using Source.Core.Network;

namespace Source.Core.Frameworks;

/// <summary>What a local service was told, one line for each event, beside the log of the program. Without credentials and e-mail addresses.</summary>
internal sealed partial class ServiceFile(string name)
{
    private const int LongestLine = 2000;

    private readonly LineFile _file = new(() => $"{LocalStorage.Root}/Logs/{name}.log", Clean);

    /// <param name="facts">Names and values.</param>
    /// <param name="joinsRepeats">For errors, which may come with every frame.</param>
    public void Write(string text, IDictionary? facts = null, bool joinsRepeats = false)
    {
        // What is told of may look different a moment later, so it is put into words now.
        if (facts is { Count: > 0 })
            text += $" {{{string.Join(", ", facts.Keys.Cast<object>().Select(key => $"\"{key}\": {Text(facts[key])}"))}}}";
        _file.Write(text, joinsRepeats);
    }

    private static string Clean(string text)
    {
        // Quoted answers are masked only when they look like answers.
        text = LineEnds().Replace(text.Replace("\\\"", "\"").Replace("\n   at ", " | at "), " ");
        // Cut only after masking: half an address would not be known as one. Of a sent picture, which is far longer, the beginning will do.
        text = Secrets.MaskReport(text.Length > 4 * LongestLine ? text[..(4 * LongestLine)] : text);
        return text.Length > LongestLine ? text[..LongestLine] + "…" : text;
    }

    private static string Text(object? value) => value switch
    {
        string or null => $"\"{value}\"",
        IEnumerable => JsonConvert.SerializeObject(value),
        _ => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "",
    };

    [GeneratedRegex(@"\s*[\r\n]+\s*")]
    private static partial Regex LineEnds();
}
