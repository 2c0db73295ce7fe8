namespace Engine;

/// <summary>What tags inside texts can name: sheets of small sprites, and colour gradients.</summary>
public static class TextAssets
{
    private static readonly Dictionary<string, Dictionary<string, Sprite>> Sheets = new(StringComparer.OrdinalIgnoreCase);
    private static readonly Dictionary<string, TextGradient> Gradients = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Texts that were laid out before the last change are laid out again.</summary>
    internal static int Version { get; private set; }

    public static void SetSheet(string sheet, IEnumerable<Sprite>? sprites)
    {
        if (sprites == null) Sheets.Remove(sheet);
        else Sheets[sheet] = sprites.DistinctBy(s => s.Name).ToDictionary(s => s.Name);
        Changed();
    }

    public static void SetGradient(string name, TextGradient? gradient)
    {
        if (gradient == null) Gradients.Remove(name);
        else Gradients[name] = gradient;
        Changed();
    }

    internal static Sprite? FindSprite(string sheet, string name) => Sheets.GetValueOrDefault(sheet)?.GetValueOrDefault(name);

    internal static TextGradient? FindGradient(string name) => Gradients.GetValueOrDefault(name);

    private static void Changed()
    {
        Version++;
        Redraw.Request();
    }
}
