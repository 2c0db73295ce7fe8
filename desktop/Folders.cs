namespace Desktop;

/// <summary>Where the program finds its own files.</summary>
internal static class Folders
{
    /// <summary>The repository that the program was built in; nothing for an installed program.</summary>
    public static string? Repository { get; } = FindRepository();

    /// <summary>The built content: "shipped" comes with the program, "content" is what the own backend serves.</summary>
    public static string Built(string name) =>
        Path.Combine(Repository is { } root ? Path.Combine(root, "artifacts") : AppContext.BaseDirectory, name);

    /// <summary>Whoever has not built the content yet reads at the terminal how to do it.</summary>
    public static bool HaveContent()
    {
        // A build that failed leaves the other folder behind.
        if (Directory.Exists(Built("shipped"))) return true;
        Console.Error.WriteLine("Pictures and fonts are not built yet: run 'dotnet run -c Release --project contentbuild' first.");
        return false;
    }

    public static string Icon { get; } = Path.Combine(Built("shipped"), "icon.png");

    private static string? FindRepository()
    {
        for (var at = new DirectoryInfo(AppContext.BaseDirectory); at != null; at = at.Parent)
            if (File.Exists(Path.Combine(at.FullName, "Pellora.slnx"))) return at.FullName;
        return null;
    }
}
