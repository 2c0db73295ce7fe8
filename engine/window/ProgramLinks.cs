namespace Engine;

/// <summary>Links with which the system starts this program, or turns to it while it runs.</summary>
public static class ProgramLinks
{
    /// <summary>The link that started the program; empty when it was started in another way.</summary>
    public static string Launch { get; set; } = "";

    /// <summary>A link arrived while the program runs.</summary>
    public static event Action<string>? Opened;

    public static void Open(string link) => Opened?.Invoke(link);
}
