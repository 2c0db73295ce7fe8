namespace ContentBuild;

/// <summary>The folder that the program was built in, wherever it is started from.</summary>
public static class Repository
{
    public static string Root { get; } = Find();

    private static string Find()
    {
        var at = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(at.FullName, "Pellora.slnx")))
            at = at.Parent ?? throw new InvalidOperationException("This works only inside the repository.");
        return at.FullName;
    }
}
