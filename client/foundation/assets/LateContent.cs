namespace Source.AssetManagement.Assets;

/// <summary>
/// Asks again for what could not be fetched when somebody wanted to show it: the line was bad, or it was still being made. Then it
/// comes to where it is missed, and no screen has to be opened anew.
/// </summary>
internal sealed class LateContent
{
    private const int LongestPause = 10;

    private readonly List<Func<Task<bool>>> _missing = [];
    private bool _isAsking;

    public static LateContent Instance { get; private set; } = new();

    /// <summary>Whoever missed something is gone.</summary>
    public static void Forget() => Instance = new();

    /// <summary>Tells once an asset can be loaded that the device lacks. Of one that is there and no good nothing more is to be expected.</summary>
    public static void Await(AssetLocation location, Action come)
    {
        if (IsMissing()) Instance.AskAgain(async () =>
        {
            await AssetSystem.Download(AssetSystem.GetMissingBundles([location])).Task;
            if (IsMissing()) return false;
            come();
            return true;
        });

        bool IsMissing() => AssetSystem.GetMissingBundles([location]).Count > 0;
    }

    /// <param name="ask">Tries it once more. True when it has come, or when nobody misses it any more.</param>
    public async void AskAgain(Func<Task<bool>> ask)
    {
        _missing.Add(ask);
        if (_isAsking) return;
        _isAsking = true;
        for (int failures = 1; _missing.Count > 0; failures++)
        {
            await AssetManager.WaitAfterFailure(Math.Min(failures, LongestPause));
            if (Instance != this) return;
            // One tells whether it makes sense to ask for the others, too.
            var first = _missing[0];
            _missing.RemoveAt(0);
            if (!await TryAsync(first))
            {
                _missing.Add(first);
                continue;
            }
            failures = 0;
            var others = _missing.ToArray();
            _missing.Clear();
            await Task.WhenAll(others.Select(async other =>
            {
                if (!await TryAsync(other)) _missing.Add(other);
            }));
        }
        _isAsking = false;
    }

    private static async Task<bool> TryAsync(Func<Task<bool>> ask)
    {
        try
        {
            return await ask();
        }
        catch (Exception e)
        {
            Log.Error(e, AssetManager.LogTag);
            return true;
        }
    }
}
