namespace Source.Network.Endpoints.Heartbeat.Response;

/// <summary>Where the push socket connects to.</summary>
public sealed class SocketConfigsResponseData
{
    public SocketConfig? CasinoSocket { get; set; }

    public sealed class SocketConfig
    {
        public bool Ssl { get; set; }
        public string? Host { get; set; }
        public int Port { get; set; }

        /// <summary>Proves to the server who is listening; some ask for none.</summary>
        public string? Key { get; set; }
    }
}
