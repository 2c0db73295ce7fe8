namespace Engine;

/// <summary>Reads every scene, template and settings file of a source and reports all their mistakes in one go.</summary>
public static class ContentCheck
{
    private static readonly string[] Kinds = ["scene", "template", "settings"];

    /// <param name="names">The assets and texts that exist; without them such names are not checked.</param>
    public static List<Mistake> Run(IContentSource source, ContentNames? names = null)
    {
        var mistakes = new MistakeList();
        var sheets = new SheetStore(source);
        foreach (var address in source.Addresses)
        {
            if (sheets.Get(address, mistakes) is not { } sheet) continue;
            if (!Kinds.Contains(sheet.Kind))
            {
                // Other rooms keep lists of their own as XML and check those themselves; here only a slip of the pen counts.
                var hint = Nearest.Hint(sheet.Kind, Kinds);
                if (hint != "") mistakes.Add(sheet.Root, $"'{sheet.Kind}' is no kind of file.{hint}");
                continue;
            }
            if (sheet.Kind == "settings") new BlueprintWriter(sheets, mistakes, names).ReadSettings(sheet);
            else
                foreach (var sample in SceneReader.Samples(sheet, sheets, mistakes).Prepend(null))
                    new SceneReader(sheets, mistakes, names).Read(sheet, sample);
        }
        return [.. mistakes.Sorted];
    }
}
