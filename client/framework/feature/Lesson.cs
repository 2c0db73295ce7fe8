using Source.Core.Network;
using Source.Network.Endpoints.Heartbeat;

namespace Source.Core.Feature;

/// <summary>Something that a feature lives on, asked for until it is known: an answer that fails or is late costs nobody the feature.</summary>
/// <param name="ask">Whether the answer came.</param>
/// <param name="isOutdated">Whether what is known is of yesterday.</param>
internal sealed class Lesson(IFeature feature, Func<Task<bool>> ask, Func<bool>? isOutdated)
{
    private bool _isAsking, _isKnown, _isOver;

    /// <summary>Now, and with each heartbeat that finds it unknown or outdated.</summary>
    public void Begin()
    {
        App.Instance.Data.HeartbeatReceived += AskAgain;
        _ = AskAsync();
    }

    public void End()
    {
        _isOver = true;
        App.Instance.Data.HeartbeatReceived -= AskAgain;
    }

    private void AskAgain(HeartbeatRequest heartbeat)
    {
        // The list of who hears this heartbeat may be older than the end.
        if (!_isOver && !_isAsking && feature.IsEnabled && (!_isKnown || isOutdated?.Invoke() == true)) _ = AskAsync();
    }

    private async Task AskAsync()
    {
        _isAsking = true;
        try
        {
            _isKnown = await BaseRequest.SendUnaskedAsync(ask);
        }
        catch (Exception e)
        {
            _isKnown = false;
            Log.Error($"Feature '{feature.FeatureName}' could not learn what it needs: {Secrets.Describe(e)}", "startup");
        }
        _isAsking = false;
    }
}
