using System.Text.RegularExpressions;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.StaticFiles;
using Microsoft.Extensions.FileProviders;

namespace Backend.Core;

/// <summary>Serves files: the features' own folders, and the built content that clients download.</summary>
internal static partial class ContentHost
{
    private const string Text = "text/plain; charset=utf-8";

    public static void UseContent(this IApplicationBuilder server, string? contentFolder, List<(string Path, IFileProvider Files)> folders)
    {
        foreach (var (path, files) in folders) server.UseStaticFiles(Options(path, files));
        if (contentFolder == null) return;
        if (!Directory.Exists(contentFolder)) throw new DirectoryNotFoundException($"There is no content folder {contentFolder}.");

        server.Use((http, next) =>
        {
            // A copied game shows the pictures of its original.
            http.Request.Path = CopiedGame().Replace(http.Request.Path.Value!, "$1/");
            return next(http);
        });
        server.UseStaticFiles(Options("", new PhysicalFileProvider(Path.GetFullPath(contentFolder))));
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
