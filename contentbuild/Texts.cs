using System.Text;

namespace ContentBuild;

/// <summary>
/// Writes the files from which the client translates: one that names every text and gives its English wording, and one for
/// each language that turns the English wording into its own. The authors' files hold all languages side by side.
/// </summary>
internal static class Texts
{
    private static readonly string[] Locales = ["en_GB", "de_DE"];

    public static void Write(string contentFolder, string outputFolder, ICollection<string> problems)
    {
        var mapping = new SortedDictionary<string, string>(StringComparer.Ordinal);
        var translations = Locales.Select(_ => new SortedDictionary<string, string>(StringComparer.Ordinal)).ToArray();
        var files = Directory.EnumerateFiles(contentFolder, "texts.ini", SearchOption.AllDirectories);
        foreach (var file in files.Order(StringComparer.Ordinal))
            foreach (var (number, line) in File.ReadLines(file).Index())
            {
                if (line.Trim() is "" or [';', ..]) continue;
                var name = line.Split('=')[0].Trim();
                var wordings = line[(line.IndexOf('=') + 1)..].Split('|', StringSplitOptions.TrimEntries);
                var problem = name == "" || wordings.Length != Locales.Length || wordings.Contains("") ? "write name = English | German"
                    : wordings[0].Contains('=') ? "the English wording must do without \"=\""
                    : mapping.ContainsKey(name) ? $"\"{name}\" is there already" : null;
                if (problem != null)
                {
                    problems.Add($"{file}({number + 1}): {problem}.");
                    continue;
                }
                // Two texts may be one word in English and two in German: an invisible letter tells them apart.
                var source = wordings[0];
                bool IsTaken() => translations.Where((known, i) => known.TryGetValue(source, out var other) && other != wordings[i]).Any();
                while (IsTaken()) source += '\u200B';
                mapping.Add(name, source);
                for (var i = 0; i < Locales.Length; i++) translations[i][source] = wordings[i];
            }

        Directory.CreateDirectory(outputFolder);
        OutputFile.Write(Path.Combine(outputFolder, "textmapping.ini"), string.Concat(mapping.Select(text => $"{text.Key}={text.Value}\n")));
        foreach (var (locale, known) in Locales.Zip(translations))
        {
            var text = new StringBuilder();
            foreach (var (source, wording) in known) text.Append($"msgid \"{Escape(source)}\"\nmsgstr \"{Escape(wording)}\"\n\n");
            Directory.CreateDirectory(Path.Combine(outputFolder, locale));
            OutputFile.Write(Path.Combine(outputFolder, locale, "default.po"), text.ToString());
        }
    }

    private static string Escape(string text) => text.Replace("\"", "\\\"");
}
