using System.Text;
using Engine;

namespace ContentBuild;

/// <summary>Puts files into the output in one step: clients may be reading the former ones at that moment, and other builds, too. Everybody on the machine may play from them.</summary>
internal static class OutputFile
{
    public static void Write(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    public static void Write(string path, byte[] bytes) => DeviceFile.Write(path, bytes, lasting: false, isPrivate: false);

    public static void Copy(string from, string to)
    {
        var beside = to + ".new";
        File.Copy(from, beside, overwrite: true);
        File.Move(beside, to, overwrite: true);
    }
}
