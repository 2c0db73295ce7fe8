using System.Xml;
using System.Xml.Linq;

namespace Engine;

/// <summary>Something wrong in a content file, and where.</summary>
public sealed record Mistake(string File, int Line, int Column, string Text)
{
    public override string ToString() => $"{File}({Line},{Column}): {Text}";
}

/// <summary>A content file whose text cannot be used at all.</summary>
public sealed class ContentException(string message) : Exception(message);

/// <summary>Collects the mistakes of any number of files; what many screens share is reported once.</summary>
internal sealed class MistakeList
{
    private readonly HashSet<Mistake> _mistakes = [];

    public IEnumerable<Mistake> Sorted => _mistakes.OrderBy(m => m.File, StringComparer.Ordinal).ThenBy(m => m.Line).ThenBy(m => m.Column);
    public bool IsEmpty => _mistakes.Count == 0;

    public void Add(XObject at, string text)
    {
        var place = (IXmlLineInfo)at;
        Add(at.Document!.Annotation<Sheet>()!.File, place.LineNumber, place.LinePosition, text);
    }

    public void Add(string file, int line, int column, string text) => _mistakes.Add(new Mistake(file, line, column, text));
}

internal static class Nearest
{
    /// <summary>" Did you mean 'x'?" with the most similar of the known names, or nothing when none is similar.</summary>
    public static string Hint(string name, IEnumerable<string> known)
    {
        string? best = null;
        int least = Math.Max(2, name.Length / 3) + 1;
        foreach (var candidate in known)
        {
            if (Math.Abs(candidate.Length - name.Length) >= least) continue;
            int distance = Distance(name.ToLowerInvariant(), candidate.ToLowerInvariant());
            if (distance < least) (best, least) = (candidate, distance);
        }
        return best == null ? "" : $" Did you mean '{best}'?";
    }

    /// <summary>How many letters must be put in, taken out, changed or swapped with their neighbour.</summary>
    private static int Distance(string a, string b)
    {
        int[] older = new int[b.Length + 1], last = new int[b.Length + 1], row = new int[b.Length + 1];
        for (int j = 0; j <= b.Length; j++) last[j] = j;
        for (int i = 1; i <= a.Length; i++)
        {
            row[0] = i;
            for (int j = 1; j <= b.Length; j++)
            {
                row[j] = Math.Min(Math.Min(last[j], row[j - 1]) + 1, last[j - 1] + (a[i - 1] == b[j - 1] ? 0 : 1));
                if (i > 1 && j > 1 && a[i - 1] == b[j - 2] && a[i - 2] == b[j - 1]) row[j] = Math.Min(row[j], older[j - 2] + 1);
            }
            (older, last, row) = (last, row, older);
        }
        return last[b.Length];
    }
}
