using System.Diagnostics;
using System.Text.RegularExpressions;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.StaticFiles;
using Microsoft.Extensions.FileProviders;

namespace Backend.Core;

/// <summary>Serves files: the features' own folders, and the built content that clients download.</summary>
internal static partial class ContentHost
{
    private const string Text = "text/plain; charset=utf-8";

    /// <summary>Added to the name of a file that is still to be made.</summary>
    private const string Placeholder = ".later";

    /// <summary>Nobody makes it any more.</summary>
    private static readonly TimeSpan LongestWait = TimeSpan.FromMinutes(1);

    public static void UseContent(this IApplicationBuilder server, string? contentFolder, List<(string Path, IFileProvider Files)> folders)
    {
        foreach (var (path, files) in folders)
        {
            server.UseDefaultFiles(new DefaultFilesOptions { RequestPath = path, FileProvider = files, DefaultFileNames = ["index.html"] });
            server.UseStaticFiles(Options(path, files));
        }
        if (contentFolder == null) return;
        if (!Directory.Exists(contentFolder)) throw new DirectoryNotFoundException($"There is no content folder {contentFolder}.");

        server.Use((http, next) =>
        {
            // A copied game shows the pictures of its original.
            http.Request.Path = CopiedGame().Replace(http.Request.Path.Value!, "$1/");
            return next(http);
        });
        var content = new PhysicalFileProvider(Path.GetFullPath(contentFolder));
        server.Use(async (http, next) =>
        {
            var patience = PatienceOf(http.Request);
            if (content.GetFileInfo(http.Request.Path.Value + Placeholder).PhysicalPath is { } placeholder && File.Exists(placeholder)
                && !await IsMadeWithin(patience ?? LongestWait, placeholder, http.RequestAborted) && patience != null)
            {
                http.Response.StatusCode = StatusCodes.Status503ServiceUnavailable;
                http.Response.Headers.RetryAfter = "0";
                return;
            }
            await next(http);
        });
        server.UseStaticFiles(Options("", content));
    }

    /// <summary>How long the client wants to wait for a first sign. Who says nothing waits for the file itself.</summary>
    private static TimeSpan? PatienceOf(HttpRequest request) =>
        request.Headers["Prefer"].ToString() is ['w', 'a', 'i', 't', '=', .. var seconds] && byte.TryParse(seconds, out var wait) ? TimeSpan.FromSeconds(wait) : null;

    /// <summary>The build goes on behind the first clients. It makes next whatever has a fresh placeholder.</summary>
    private static async Task<bool> IsMadeWithin(TimeSpan longest, string placeholder, CancellationToken cancel)
    {
        try
        {
            File.SetLastWriteTimeUtc(placeholder, DateTime.UtcNow);
            for (var wait = Stopwatch.StartNew(); File.Exists(placeholder); await Task.Delay(50, cancel))
                if (wait.Elapsed >= longest) return false;
        }
        catch (Exception e) when (e is IOException or OperationCanceledException)
        {
            // It was made this very moment, or nobody waits any more.
        }
        return true;
    }

    private static StaticFileOptions Options(string path, IFileProvider files) => new()
    {
        RequestPath = path,
        FileProvider = files,
        ServeUnknownFileTypes = true,
        ContentTypeProvider = new FileExtensionContentTypeProvider { Mappings = { [".ini"] = Text, [".po"] = Text } },
        OnPrepareResponse = file => file.Context.Response.Headers.XContentTypeOptions = "nosniff",
    };

    [GeneratedRegex("(/games-live/[^/]+?)-[0-9]+/")]
    private static partial Regex CopiedGame();
}
