using System.Runtime.CompilerServices;
using Source.Utils;

namespace Tests.Foundation;

/// <summary>Keeps every test away from the files of a real player.</summary>
internal static class TestStorage
{
    [ModuleInitializer]
    internal static void UseFreshFolder()
    {
        var folder = Directory.CreateTempSubdirectory("pellora-tests-").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(folder, recursive: true);
        LocalStorage.Root = folder + "/player";
    }
}
