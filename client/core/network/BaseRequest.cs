namespace Source.Core.Network.Request;

/// <summary>What all backend requests have in common, whatever their answer is.</summary>
public abstract class BaseRequest(string path)
{
    public string Path { get; } = path.StartsWith('/') ? path : "/" + path;
    public RequestPostData PostData { get; } = new();

    /// <summary>None until the request failed.</summary>
    public RequestError? Error { get; set; }

    /// <summary>Equal for requests that ask for the same thing. Holds the readable body: not for logs.</summary>
    public string ID => Path + PostData.ToJson();
}
