using System.ComponentModel;
using System.Diagnostics;
using TavoNative;

namespace Desktop;

/// <summary>Makes "pellora://" links of web pages and mails lead to this program. Only Linux is told by the program itself; elsewhere an installer does it.</summary>
internal static class LinkScheme
{
    public const string Name = "pellora";

    private const string FileName = Name + ".desktop";

    public static void Register()
    {
        if (!OperatingSystem.IsLinux() || Environment.ProcessPath is not { } host) return;
        var folder = Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), "applications");
        var program = Path.Combine(AppContext.BaseDirectory, "pellora.dll");
        var entry = $"""
            [Desktop Entry]
            Type=Application
            Name=Pellora
            Exec={Quote(host)} {Quote(program)} %u
            MimeType=x-scheme-handler/{Name};
            NoDisplay=true

            """;
        try
        {
            var path = Path.Combine(folder, FileName);
            if (File.Exists(path) && File.ReadAllText(path) == entry) return;
            Directory.CreateDirectory(folder);
            File.WriteAllText(path, entry);
            Process.Start("xdg-mime", ["default", FileName, "x-scheme-handler/" + Name])?.Dispose();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or Win32Exception)
        {
            Log.Print($"Links cannot be registered: {e.Message}", "startup");
        }
    }

    /// <summary>As desktop entries want it: some signs are special within quotes, and a percent sign everywhere.</summary>
    private static string Quote(string path) =>
        // Small desktops take the quotes for a part of the name, so a path that needs none has none.
        path.All(static sign => char.IsAsciiLetterOrDigit(sign) || "/._-+".Contains(sign)) ? path
        : '"' + string.Concat(path.Select(sign => sign switch { '\\' => @"\\\\", '"' or '`' or '$' => @"\\" + sign, '%' => "%%", _ => sign.ToString() })) + '"';
}
