namespace ContentBuild;

/// <summary>A file that the content host promises. An existing one is right: whatever changes gives it another name, or removes it.</summary>
/// <param name="Version">Changes with its content.</param>
internal sealed record PendingFile(string Path, string Version, Action Make)
{
    /// <summary>Stands in for a file that is made behind the running client. Who wants the file touches it, and waits until it goes.</summary>
    public const string Placeholder = ".later";

    public bool Exists => File.Exists(Path);

    /// <summary>Makes all these files, and those first that somebody waits for.</summary>
    /// <param name="isOutdated">Ends the work early.</param>
    public static void MakeAll(IEnumerable<PendingFile> files, Func<bool> isOutdated)
    {
        var left = files.ToList();
        var start = DateTime.UtcNow;
        Parallel.For(0, Environment.ProcessorCount, new ParallelOptions { MaxDegreeOfParallelism = Environment.ProcessorCount }, _ =>
        {
            while (!isOutdated() && Next() is { } file)
            {
                file.Make();
                File.Delete(file.Path + Placeholder);
            }
        });

        PendingFile? Next()
        {
            lock (left)
            {
                if (left.Count == 0) return null;
                var next = Math.Max(0, left.FindIndex(file => File.GetLastWriteTimeUtc(file.Path + Placeholder) > start));
                var file = left[next];
                left.RemoveAt(next);
                return file;
            }
        }
    }

    public void Postpone() => File.WriteAllBytes(Path + Placeholder, []);
}
