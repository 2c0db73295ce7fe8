using Source.Core.Network;
using Source.Network.Endpoints.Heartbeat;

namespace Source.Core.Feature;

/// <summary>Something that a feature lives on, asked for until it is known: an answer that fails or is late costs nobody the feature.</summary>
/// <param name="ask">Whether the answer came.</param>
/// <param name="isOutdated">Whether what is known is of yesterday.</param>
/// <param name="isInWords">Whether the answer speaks the player's language.</param>
/// <param name="isPushed">Whether later news are only pushed, and so missed while the line is cut.</param>
internal sealed class Lesson(IFeature feature, Func<Task<bool>> ask, Func<bool>? isOutdated, bool isInWords, bool isPushed)
{
    /// <summary>In seconds: so soon after the first question comes the first connection.</summary>
    private const double AtOnce = 2;

    private bool _isAsking, _isKnown, _isOver, _wasConnected, _hasMissedNews;
    private double _askedAt;
    private string? _language;

    private bool IsForeign => isInWords && _language != App.Instance.Localization.LocaleLong;

    /// <summary>Now, and with each heartbeat or change of the language that finds it unknown or outdated.</summary>
    public void Begin()
    {
        App.Instance.Data.HeartbeatReceived += OnHeartbeat;
        App.Instance.Localization.OnLocaleChanged += OnLocaleChanged;
        _wasConnected = App.Instance.Socket.SocketState is PushState.Open or PushState.Reconnecting;
        if (isPushed) App.Instance.Socket.SocketConnected += OnConnected;
        _ = AskAsync();
    }

    public void End()
    {
        _isOver = true;
        App.Instance.Data.HeartbeatReceived -= OnHeartbeat;
        App.Instance.Localization.OnLocaleChanged -= OnLocaleChanged;
        App.Instance.Socket.SocketConnected -= OnConnected;
    }

    private void OnHeartbeat(HeartbeatRequest heartbeat) => AskAgain();
    private void OnLocaleChanged(string locale) => AskAgain();

    /// <summary>The first connection follows the first question at once; asking again would only slow the start.</summary>
    private void OnConnected()
    {
        (_hasMissedNews, _wasConnected) = (_wasConnected || Time.UnscaledNow - _askedAt > AtOnce, true);
        AskForNews();
    }

    /// <summary>Who got no answer waits for the next heartbeat: when his session is over, he is let in and sent away again without end.</summary>
    private void AskForNews()
    {
        if (_isKnown && _hasMissedNews) AskAgain();
    }

    private void AskAgain()
    {
        // The list of who hears this heartbeat may be older than the end.
        if (!_isOver && !_isAsking && feature.IsEnabled && (!_isKnown || _hasMissedNews || IsForeign || isOutdated?.Invoke() == true)) _ = AskAsync();
    }

    private async Task AskAsync()
    {
        (_isAsking, _hasMissedNews, _askedAt) = (true, false, Time.UnscaledNow);
        _language = App.Instance.Localization.LocaleLong;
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
        AskForNews();
    }
}
