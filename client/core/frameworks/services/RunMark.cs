using System.Diagnostics;
using System.Globalization;

namespace Source.Core.Frameworks;

/// <summary>A small file that lies there while the program runs. Who finds an old one knows that the program before was killed.</summary>
internal sealed class RunMark
{
    private string _path = "";

    /// <param name="Began">As it is told in the logs.</param>
    public readonly record struct LostRun(string Began);

    /// <summary>Marks this run and yields the one before, if that never came to its end.</summary>
    public LostRun? Begin()
    {
        _path = LocalStorage.Root + "/Logs/running";
        try
        {
            var lines = File.Exists(_path) ? File.ReadAllLines(_path) : [];
            Directory.CreateDirectory(Path.GetDirectoryName(_path)!);
            var now = DateTime.UtcNow.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
            File.WriteAllLines(_path, [now, Environment.ProcessId.ToString(CultureInfo.InvariantCulture)]);
            return lines.Length == 2 && !IsRunning(lines[1]) ? new LostRun(lines[0]) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    public void End()
    {
        try
        {
            File.Delete(_path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // The next start reports a run too many.
        }
    }

    /// <summary>Numbers of processes are given anew; only one of our own name counts.</summary>
    private static bool IsRunning(string id)
    {
        if (!int.TryParse(id, CultureInfo.InvariantCulture, out int number)) return false;
        try
        {
            using var own = Process.GetCurrentProcess();
            using var other = Process.GetProcessById(number);
            return other.ProcessName == own.ProcessName;
        }
        catch (Exception e) when (e is ArgumentException or InvalidOperationException)
        {
            return false;
        }
    }
}
