namespace Source.Utils;

/// <summary>Reads lines of "key=value"; keys below a "[section]" line become "section.key".</summary>
public static class IniReader
{
    public const string LineSeparator = "\n";
    public const string KeyValueSeparator = "=";
    public static readonly char[] CommentChars = [';', '#'];

    /// <summary>The first value of a key counts; lines without exactly one "=" are passed over.</summary>
    public static Dictionary<string, string> Read(string config)
    {
        var values = new Dictionary<string, string>();
        var section = "";
        foreach (var piece in config.Split(LineSeparator))
        {
            var line = piece.Trim();
            if (line.Length == 0 || CommentChars.Contains(line[0])) continue;
            if (line[0] == '[')
            {
                if (line.Length > 1) section = line[1..^1] + ".";
                continue;
            }
            var parts = line.Split(KeyValueSeparator);
            if (parts.Length == 2) values.TryAdd(section + parts[0].Trim(), parts[1].Trim());
        }
        return values;
    }
}
