namespace ContentBuild;

/// <summary>Lets one program after the other do its work.</summary>
internal static class Turn
{
    public static async Task<FileStream> WaitAsync(string file)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        while (true)
        {
            try
            {
                return new FileStream(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException) when (File.Exists(file))
            {
                await Task.Delay(200);
            }
        }
    }
}
