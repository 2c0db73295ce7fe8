/*
 * Serves HTML bodies from a dictionary over HTTP on the loopback address. Pages is looked up at
 * each request, so a test can add a body while the server runs.
 */
using System.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;

namespace Tests.Web;

/// <summary>A web site of a few pages on this machine.</summary>
public sealed class TestSite : IDisposable
{
    private readonly WebApplication _server;

    public TestSite()
    {
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(static kestrel => kestrel.Listen(IPAddress.Loopback, 0));
        _server = builder.Build();
        _server.Run(Answer);
        // Runs on the thread pool, so that the blocking Wait cannot hold up a continuation that
        // needs the caller's context. Port 0 lets the system choose, so the real port is known
        // only after the start.
        Task.Run(() => _server.StartAsync()).Wait();
        Port = new Uri(_server.Urls.Single()).Port;
    }

    public int Port { get; }
    public string Address => $"http://127.0.0.1:{Port}/";

    /// <summary>The body of each page by its path; any other answers that it is not there.</summary>
    public Dictionary<string, string> Pages { get; } = [];

    private Task Answer(HttpContext call)
    {
        // Without its slashes the path '/game' finds the key 'game'.
        if (Pages.TryGetValue(call.Request.Path.Value!.Trim('/'), out var body))
        {
            call.Response.ContentType = "text/html; charset=utf-8";
            return call.Response.WriteAsync($"<!doctype html><body style='margin:0;background:#f00'>{body}");
        }
        call.Response.StatusCode = 404;
        return Task.CompletedTask;
    }

    public void Dispose() => Task.Run(async () => await _server.DisposeAsync()).Wait();
}
