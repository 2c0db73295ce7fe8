using System.Text.RegularExpressions;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.StaticFiles;
using Microsoft.Extensions.FileProviders;

namespace Backend.Core;

/// <summary>Serves files: the features' own folders, and the built content that clients download.</summary>
internal static partial class ContentHost
{
    /// <summary>Clients ask for pictures, bundles and their versions below this path, for texts directly below the root.</summary>
    private const string Production = "/app_production";

    public static void UseContent(this IApplicationBuilder server, BackendOptions options, List<(string Path, IFileProvider Files)> folders)
    {
        foreach (var (path, files) in folders) server.UseStaticFiles(Options(path, files));
        if (options.ContentFolder == null) return;

        var content = new PhysicalFileProvider(Path.GetFullPath(options.ContentFolder));
        server.Use((http, next) =>
        {
            // A copied game shows the pictures of its original.
            var path = http.Request.Path.Value!;
            if (CopiedGame().Match(path) is { Success: true } copy) http.Request.Path = path.Remove(copy.Groups[1].Index, copy.Groups[1].Length);
            return next(http);
        });
        server.UseStaticFiles(Options("", content));
        server.UseStaticFiles(Options(Production, content));
        server.Use((http, next) => http.Request.Path == Production + "/cv.json" ? http.Response.WriteAsJsonAsync(Versions(content.Root)) : next(http));
    }

    /// <summary>Each file's version, by which clients know whether the copy they keep is still good.</summary>
    private static Dictionary<string, string> Versions(string root) => new DirectoryInfo(root)
        .EnumerateFiles("*", new EnumerationOptions { RecurseSubdirectories = true })
        .ToDictionary(
            file => $"{Production[1..]}/{Path.GetRelativePath(root, file.FullName).Replace('\\', '/')}",
            file => (file.LastWriteTimeUtc.Ticks ^ file.Length).ToString("x"));

    private static StaticFileOptions Options(string path, IFileProvider files) => new()
    {
        RequestPath = path,
        FileProvider = files,
        ServeUnknownFileTypes = true,
        ContentTypeProvider = new FileExtensionContentTypeProvider { Mappings = { [".ini"] = "text/plain; charset=utf-8", [".po"] = "text/plain; charset=utf-8" } },
        OnPrepareResponse = file => file.Context.Response.Headers.XContentTypeOptions = "nosniff",
    };

    [GeneratedRegex("/games-live/[^/]+?(-[0-9]+)/")]
    private static partial Regex CopiedGame();
}
