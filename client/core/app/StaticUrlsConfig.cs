namespace Source.Core;

/// <summary>Where pictures, content and texts come from.</summary>
public sealed class StaticUrlsConfig
{
    public static StaticUrlsConfig Current { get; set; } = new();

    public string cdnUrl = "https://cdn.pellora.example";
    public string s3Url = "https://content.pellora.example/";

    /// <summary>Where pictures of players lie whose address is not absolute.</summary>
    public string websiteUrl = "https://www.pellora.example";

    /// <summary>Where the legal pages lie; empty: on the edition's own website.</summary>
    public string siteUrl = "";
}
