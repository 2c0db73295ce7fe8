/*
 * Reads the bytes of the font that the drawing tests use for labels, climbing from the program's
 * folder through its parents until one holds the built font.
 */
namespace Tests.Drawing;

/// <summary>Finds a font: that of the built content, else one of the system.</summary>
internal static class Fonts
{
    public static byte[] Read()
    {
        for (var at = new DirectoryInfo(AppContext.BaseDirectory); at != null; at = at.Parent)
        {
            string font = Path.Combine(at.FullName, "artifacts", "fonts", "Mulish-600.ttf");
            if (File.Exists(font)) return File.ReadAllBytes(font);
        }
        string folder = OperatingSystem.IsLinux() ? "/usr/share/fonts" : Environment.GetFolderPath(Environment.SpecialFolder.Fonts);
        // Names with "Sans" come first, then the order of the paths, so one machine picks the same
        // font each time.
        var found = Directory.EnumerateFiles(folder, "*.ttf", SearchOption.AllDirectories).OrderBy(f => f.Contains("Sans") ? 0 : 1).ThenBy(f => f);
        return File.ReadAllBytes(found.FirstOrDefault() ?? throw new FileNotFoundException("No font is installed to write labels with."));
    }
}
