using System.Text.Json;

namespace Engine;

/// <summary>Pictures that the browser sends as JPEG files. Works on every system and costs more than shared memory.</summary>
internal sealed class ScreenCast : IPictureSource
{
    private const int Quality = 80, MostUnanswered = 3;

    /// <summary>Milliseconds without a picture after which a page stands still.</summary>
    private const int Rest = 200;

    private readonly DevTools _tools;
    private readonly string _session;
    private readonly Lock _gate = new();
    private readonly Queue<int> _unanswered = new();
    private Texture? _next, _shown;
    private Haste _haste;
    private int _received, _newest, _receivedBefore;
    private long _lastReceived;
    private bool _isDisposed;

    public ScreenCast(DevTools tools, string session, int width, int height)
    {
        (_tools, _session) = (tools, session);
        tools.Happened += OnHappened;
        Resize(width, height);
        Start();
    }

    private void Start() => _tools.Post("Page.startScreencast", new { format = "jpeg", quality = Quality, maxWidth = 8192, maxHeight = 8192 }, _session);

    public void Resize(int width, int height) =>
        _tools.Post("Emulation.setDeviceMetricsOverride", new { width, height, deviceScaleFactor = 1, mobile = false }, _session);

    private void OnHappened(string method, string? session, JsonElement parameters)
    {
        if (method != "Page.screencastFrame" || session != _session) return;
        byte[] file = parameters.GetProperty("data").GetBytesFromBase64();
        int number = parameters.GetProperty("sessionId").GetInt32(), place;
        lock (_gate) (place, _lastReceived) = (++_received, Environment.TickCount64);
        Task.Run(() =>
        {
            var picture = Texture.Decode(file);
            lock (_gate)
            {
                _unanswered.Enqueue(number);
                if (_haste.IsOn) Answer();
                // The browser sends two without waiting. The older one may take longer, and a page that stands still sends no more.
                bool isWanted = !_isDisposed && place > _newest;
                var old = isWanted ? _next : picture;
                if (isWanted) (_next, _newest) = (picture, place);
                old?.Dispose();
            }
        });
    }

    public void Hurry() => _haste.Begin();

    public void Skip()
    {
        lock (_gate) Answer();
    }

    private void Answer()
    {
        while (_unanswered.TryDequeue(out int number)) _tools.Post("Page.screencastFrameAck", new { sessionId = number }, _session);
    }

    /// <summary>
    /// While three pictures are unanswered, the browser throws away what the page draws. If the page then stands still, its last look would
    /// never come. The browser sends it when it begins anew: a single picture, so a page at rest is not asked again.
    /// </summary>
    private void LookAgain()
    {
        if (_received - _receivedBefore < MostUnanswered || Environment.TickCount64 - _lastReceived < Rest) return;
        _receivedBefore = _received;
        _tools.Post("Page.stopScreencast", null, _session);
        Start();
    }

    /// <summary>The browser sends the next picture when one was answered, so it draws as often as the client.</summary>
    public bool TryTake(out Texture? picture)
    {
        lock (_gate)
        {
            Answer();
            LookAgain();
            picture = _shown;
            if (_next == null) return false;
            _shown?.Dispose();
            (picture, _shown, _next) = (_next, _next, null);
            return true;
        }
    }

    public void Dispose()
    {
        _tools.Happened -= OnHappened;
        lock (_gate)
        {
            _isDisposed = true;
            _next?.Dispose();
            _shown?.Dispose();
            (_next, _shown) = (null, null);
        }
    }
}
