namespace Engine;

/// <summary>The browser that draws web pages cannot be had.</summary>
public class BrowserException(string message) : Exception(message);

/// <summary>None is installed; <see cref="InstalledBrowser.Names"/> are the ones that would do.</summary>
public sealed class BrowserMissingException() : BrowserException($"No browser is installed that can draw web pages ({InstalledBrowser.Names}).");

/// <summary>The player's own browser, which draws the web pages of the client.</summary>
public static class InstalledBrowser
{
    /// <summary>What the player may install.</summary>
    public const string Names = "Chromium, Google Chrome or Microsoft Edge";

    private static readonly string[] OnPath =
        ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome", "microsoft-edge", "microsoft-edge-stable", "msedge"];

    private static readonly string[] OnWindows = [@"Google\Chrome\Application\chrome.exe", @"Microsoft\Edge\Application\msedge.exe", @"Chromium\Application\chrome.exe"];

    private static readonly string[] OnMac = ["Google Chrome", "Chromium", "Microsoft Edge"];

    /// <summary>A program chosen by hand; it goes before all others. The variable CHROME_PATH sets it from outside.</summary>
    public static string? Chosen { get; set; } = Environment.GetEnvironmentVariable("CHROME_PATH");

    /// <summary>The program's path, or nothing when no such browser is installed.</summary>
    public static string? Find() => string.IsNullOrEmpty(Chosen) ? Candidates().FirstOrDefault(File.Exists) : File.Exists(Chosen) ? Chosen : null;

    private static IEnumerable<string> Candidates()
    {
        string ending = OperatingSystem.IsWindows() ? ".exe" : "";
        var folders = (Environment.GetEnvironmentVariable("PATH") ?? "").Split(Path.PathSeparator, StringSplitOptions.RemoveEmptyEntries);
        foreach (var name in OnPath)
            foreach (var folder in folders) yield return Path.Combine(folder, name + ending);
        if (OperatingSystem.IsWindows())
            foreach (var place in new[] { Environment.SpecialFolder.ProgramFiles, Environment.SpecialFolder.ProgramFilesX86, Environment.SpecialFolder.LocalApplicationData })
                foreach (var program in OnWindows) yield return Path.Combine(Environment.GetFolderPath(place), program);
        if (OperatingSystem.IsMacOS())
            foreach (var name in OnMac) yield return $"/Applications/{name}.app/Contents/MacOS/{name}";
    }
}
