namespace Backend.Core;

/// <summary>
/// A feature's own connection with its players, for what moves too fast for the main one: races, duels, digging together.
/// Messages leave when the work that sends them is kept.
/// </summary>
public sealed class FeatureSocket
{
    private readonly FeatureHost _host;
    private readonly string _name;

    internal FeatureSocket(FeatureHost host, string name, Action<Call> obey) => (_host, _name, Obey) = (host, name, obey);

    /// <summary>Players with at least one open connection.</summary>
    public IReadOnlyCollection<string> Listeners => _host.Push.ListenersOf(_name);

    internal Action<Call> Obey { get; }

    /// <summary>
    /// Where the caller's client connects. A secret in it tells the backend who it is; it stays the same while his session
    /// lasts, so it may stand in an event's state.
    /// </summary>
    public Uri AddressFor(Call call)
    {
        var secret = _host.Tokens.PushSecret(call, _name);
        return new UriBuilder(new Uri(call.Address, PushServer.PathOf(_name, secret))) { Scheme = call.Address.Scheme == "https" ? "wss" : "ws" }.Uri;
    }

    public void Send(string playerId, object message) => _host.Push.Add(_name, playerId, PushServer.Event(message));

    public void Send(string playerId, byte[] message) => _host.Push.Add(_name, playerId, PushServer.Event(message));

    public void Broadcast(object message) => _host.Push.Add(_name, null, PushServer.Event(message));

    public void Broadcast(byte[] message) => _host.Push.Add(_name, null, PushServer.Event(message));
}
