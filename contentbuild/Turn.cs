namespace ContentBuild;

/// <summary>Lets one program after the other do its work.</summary>
internal static class Turn
{
    public static async Task<FileStream> WaitAsync(string file)
    {
        while (true)
        {
            if (Take(file) is { } turn) return turn;
            await Task.Delay(200);
        }
    }

    public static FileStream Wait(string file)
    {
        while (true)
        {
            if (Take(file) is { } turn) return turn;
            Thread.Sleep(200);
        }
    }

    private static FileStream? Take(string file)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        try
        {
            return new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException) when (File.Exists(file))
        {
            return null;
        }
    }
}
