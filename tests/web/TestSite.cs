using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Tests.Web;

/// <summary>A web site of a few pages on this machine.</summary>
public sealed class TestSite : IDisposable
{
    private readonly HttpListener _server = new();

    public TestSite()
    {
        using (var free = new TcpListener(IPAddress.Loopback, 0))
        {
            free.Start();
            Port = ((IPEndPoint)free.LocalEndpoint).Port;
        }
        _server.Prefixes.Add($"http://127.0.0.1:{Port}/");
        _server.Prefixes.Add($"http://localhost:{Port}/");
        _server.Start();
        _ = Task.Run(AnswerAsync);
    }

    public int Port { get; }
    public string Address => $"http://127.0.0.1:{Port}/";

    /// <summary>The body of each page by its path; any other answers that it is not there.</summary>
    public Dictionary<string, string> Pages { get; } = [];

    private async Task AnswerAsync()
    {
        while (_server.IsListening)
        {
            try
            {
                var call = await _server.GetContextAsync();
                if (Pages.TryGetValue(call.Request.Url!.AbsolutePath.Trim('/'), out var body))
                {
                    call.Response.ContentType = "text/html; charset=utf-8";
                    call.Response.OutputStream.Write(Encoding.UTF8.GetBytes($"<!doctype html><body style='margin:0;background:#f00'>{body}"));
                }
                else call.Response.StatusCode = 404;
                call.Response.Close();
            }
            catch (Exception e) when (e is HttpListenerException or ObjectDisposedException or IOException)
            {
                // The browser has given this page up, and asks for the next one.
            }
        }
    }

    public void Dispose() => _server.Close();
}
