namespace Source.Core.Network.Request;

/// <summary>What all backend requests have in common, whatever their answer is.</summary>
public abstract class BaseRequest(string path)
{
    private static readonly AsyncLocal<bool> Unasked = new();

    public string Path { get; } = path.StartsWith('/') ? path : "/" + path;
    public RequestPostData PostData { get; } = new();

    /// <summary>None until the request failed.</summary>
    public RequestError? Error { get; set; }

    /// <summary>The player has not asked for it, or somebody else tells him: no popup speaks of its failure.</summary>
    public bool IsUnasked { get; } = Unasked.Value;

    /// <summary>Done once the caller has heard how it ended.</summary>
    internal TaskCompletionSource Over { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);

    /// <summary>All requests that come of this fail without a word: they are the client's own wish, or the caller speaks for them.</summary>
    public static async Task<TAnswer> SendUnaskedAsync<TAnswer>(Func<Task<TAnswer>> ask)
    {
        Unasked.Value = true; // until this method returns
        return await ask();
    }

    /// <summary>Equal for requests that ask for the same thing. Holds the readable body: not for logs.</summary>
    public string ID => Path + PostData.ToJson();
}
