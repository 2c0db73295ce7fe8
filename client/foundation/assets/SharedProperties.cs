namespace Source.AssetManagement;

/// <summary>What the asset system is told by others.</summary>
public static class SharedProperties
{
    /// <summary>The version of each file of the content host, by its path without the leading slash.</summary>
    public static Dictionary<string, string> CDNContentVersions { get; set; } = [];

    /// <summary>The address with the wanted version of its file, or nothing when the host names none.</summary>
    internal static Uri? WithVersion(Uri address)
    {
        var version = CDNContentVersions.GetValueOrDefault(address.AbsolutePath[1..]);
        return version == null ? null : new Uri($"{address.AbsoluteUri}?__cv={version}");
    }
}
