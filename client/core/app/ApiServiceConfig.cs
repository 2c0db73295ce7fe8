namespace Source.Core;

/// <summary>Which backend the client talks to. The program may replace it before the application object is made.</summary>
public sealed class ApiServiceConfig
{
    public enum Server
    {
        LIVE, Staging1, Staging2, Staging3, Staging4, Staging5, Staging6, Staging7, Staging8, Staging9, Staging10, Staging11, Staging12,
        Staging13, Staging14, Staging15, Staging16, Staging17, Staging18,
    }

    public static ApiServiceConfig Current { get; set; } = new();

    public Server ServerEndpoint { get; init; } = Server.LIVE;
    public string LiveUrl { get; init; } = "https://api.pellora.example";
    public string LiveFallbackUrl { get; init; } = "https://api-fallback.pellora.example";

    /// <summary>Agreed with the backend for guest accounts, which are told apart by their device.</summary>
    public string QuickPlayPassword { get; init; } = "mossy-fin-orb";

    public string AddressOf(Server server, bool fallback) => server != Server.LIVE
        ? $"http://staging{(int)server}.pellora.example"
        : (fallback ? LiveFallbackUrl : LiveUrl).TrimEnd('/');
}
