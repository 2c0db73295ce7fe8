namespace Engine;

/// <summary>Files that spare a download the next time. The client goes on without them.</summary>
internal static class DeviceFile
{
    /// <summary>Writes beside the place and moves the file there, so that nobody ever finds half of it.</summary>
    public static bool TryWrite(string path, byte[] bytes)
    {
        var beside = path + ".new";
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllBytes(beside, bytes);
            File.Move(beside, path, overwrite: true);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            LogConsole.Error($"There is no room for downloaded content in {Path.GetDirectoryName(path)}, "
                + $"so it will be downloaded again at the next start. ({e.Message})");
            Delete(beside);
            return false;
        }
    }

    /// <summary>What cannot be deleted only takes room.</summary>
    public static void Delete(string path)
    {
        try
        {
            File.Delete(path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            LogConsole.Warning($"{path} cannot be deleted: {e.Message}");
        }
    }
}
