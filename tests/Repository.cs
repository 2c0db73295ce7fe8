/*
 * Climbs from the folder of the test program to the first one that holds the solution file, once
 * per process, and throws when no parent is left.
 */
namespace Tests;

/// <summary>The repository in which the tests run.</summary>
internal static class Repository
{
    public static string Root { get; } = FindRoot();
    public static string Content => Path.Combine(Root, "content");

    private static string FindRoot()
    {
        var at = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(at.FullName, "Pellora.slnx"))) at = at.Parent ?? throw new InvalidOperationException("The tests run inside the repository.");
        return at.FullName;
    }
}
