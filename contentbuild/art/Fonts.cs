/*
 * Fetches TrueType files with npm into a folder and hands out the typefaces loaded from there.
 * Fetch holds a Turn for the folder, skips packages whose files are all present, and otherwise
 * lets Download get the archive and Unpack take out what is wanted. Load then opens a face on
 * first use and keeps it in a table under a lock. A failing npm or an incomplete package ends in
 * an exception.
 */
using System.ComponentModel;
using System.Diagnostics;
using System.Formats.Tar;
using System.IO.Compression;
using SkiaSharp;

namespace ContentBuild.Art;

/// <summary>The typefaces of the client. They come from two npm packages, fetched once and kept below artifacts/.</summary>
public static class Fonts
{
    /// <summary>
    /// The version is part of the licence's file name, so a new version makes the files count as
    /// missing and the faces are replaced. ShortName needs faces of this form, with three digits
    /// after the underscore.
    /// </summary>
    private static readonly (string Package, string Version, string[] Faces)[] Packages =
    [
        ("sansita", "0.4.1", ["400Regular/Sansita_400Regular", "800ExtraBold/Sansita_800ExtraBold"]),
        ("mulish", "0.4.2", ["600SemiBold/Mulish_600SemiBold", "800ExtraBold/Mulish_800ExtraBold"]),
    ];

    /// <summary>
    /// Keyed by the name without the folder, so the first folder asked for a name decides for the
    /// whole run. The typefaces are shared: callers must not dispose them.
    /// </summary>
    private static readonly Dictionary<string, SKTypeface> Loaded = [];

    /// <summary>Makes sure that all faces lie in <paramref name="folder"/> as "Sansita-800.ttf" and so on, each family with its licence text.</summary>
    /// <returns>The paths of the TrueType files.</returns>
    public static IReadOnlyList<string> Fetch(string folder)
    {
        Directory.CreateDirectory(folder);
        // Several builds at once fetch each package once.
        using var turn = new Turn(folder);
        var files = new List<string>();
        foreach (var (package, version, faces) in Packages)
        {
            // From the name inside the archive to the path on disk. Unpack removes what it finds,
            // so what remains is missing.
            var wanted = faces.ToDictionary(face => $"package/{face}.ttf", face => Path.Combine(folder, ShortName(face)));
            var licence = Path.Combine(folder, $"{package}-{version}-licence.txt");
            // Copied before the licence joins the table and before Unpack empties it; faces that
            // are there already are listed too.
            files.AddRange(wanted.Values);
            if (File.Exists(licence) && wanted.Values.All(File.Exists))
                continue;
            wanted["package/LICENSE_FONT"] = licence;
            Unpack(Download(package, version, folder), wanted);
        }
        return files;
    }

    /// <summary>A face by its short name, such as "Sansita-800"; <see cref="Fetch"/> must have run for the folder.</summary>
    public static SKTypeface Load(string folder, string name)
    {
        lock (Loaded)
        {
            if (!Loaded.TryGetValue(name, out var face))
            {
                var file = Path.Combine(folder, name + ".ttf");
                face = SKTypeface.FromFile(file) ?? throw new InvalidDataException($"{file} is no readable font; delete it and build again.");
                Loaded.Add(name, face);
            }
            return face;
        }
    }

    // "800ExtraBold/Sansita_800ExtraBold" → "Sansita-800.ttf"
    private static string ShortName(string face)
    {
        var parts = face[(face.IndexOf('/') + 1)..].Split('_');
        return $"{parts[0]}-{parts[1][..3]}.ttf";
    }

    private static string Download(string package, string version, string folder)
    {
        var command = $"pack @expo-google-fonts/{package}@{version} --silent";
        var start = new ProcessStartInfo(OperatingSystem.IsWindows() ? "npm.cmd" : "npm", command)
        {
            WorkingDirectory = folder,
            RedirectStandardOutput = true,
            RedirectStandardError = true,
        };
        try
        {
            using var npm = Process.Start(start)!;
            // Read alongside the output: one after the other, npm could fill the pipe that nobody
            // reads, and both programs would wait for ever.
            var errors = npm.StandardError.ReadToEndAsync();
            var output = npm.StandardOutput.ReadToEnd();
            npm.WaitForExit();
            // npm prints the archive's name last, so lines before it do no harm.
            var archive = Path.Combine(folder, output.Trim().Split('\n')[^1].Trim());
            if (npm.ExitCode == 0 && File.Exists(archive))
                return archive;
            throw new InvalidOperationException($"npm could not fetch the font package {package} {version}: {errors.Result.Trim()}");
        }
        catch (Win32Exception)
        {
            throw new InvalidOperationException("The fonts come from npm packages, and npm was not found. Install Node.js (on Debian: apt-get install npm) and build again.");
        }
    }

    private static void Unpack(string archive, Dictionary<string, string> wanted)
    {
        // The braces close the archive before it is deleted below; Windows refuses to delete a
        // file that is open here.
        using (var packed = File.OpenRead(archive))
        using (var tar = new TarReader(new GZipStream(packed, CompressionMode.Decompress)))
            while (tar.GetNextEntry() is { } entry)
                if (wanted.Remove(entry.Name, out var target))
                {
                    // Moved into place only when complete, since Fetch takes a file's mere
                    // presence as proof that it is done.
                    entry.ExtractToFile(target + ".part", overwrite: true);
                    File.Move(target + ".part", target, overwrite: true);
                }
        File.Delete(archive);
        if (wanted.Count > 0)
            throw new InvalidDataException($"The font package {Path.GetFileName(archive)} lacks {string.Join(", ", wanted.Keys)}.");
    }
}
