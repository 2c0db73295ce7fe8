/*
 * Follows the key of ProtectedText from its file into the desktop's store, which is played by a
 * shell script called secret-tool at the front of PATH. ProtectedText.Forget is called before each
 * read so that the key has to be fetched again.
 */
using Source.Utils;

namespace Tests.Foundation;

public class SecretStoreTests
{
    /// <summary>Whoever copies the player's folder must not find the key beside what it locks.</summary>
    [Fact]
    public void TheKeyMovesFromItsFileIntoTheDesktopsStore()
    {
        if (!OperatingSystem.IsLinux()) return;
        var key = LocalStorage.Root + "/device.key";
        // Encrypted before the store is switched on, so that its key still lies in the file.
        var old = ProtectedText.Protect("correct horse")!;

        var (path, store) = (Environment.GetEnvironmentVariable("PATH"), Directory.CreateTempSubdirectory("pellora-store-").FullName);
        // Keeps what it reads from its input in a file named by the sixth argument, and otherwise
        // prints the file named by the fifth.
        File.WriteAllText(store + "/secret-tool", $"""
            #!/bin/sh
            if [ "$1" = store ]; then cat > "{store}/$6"; else cat "{store}/$5"; fi
            """);
        File.SetUnixFileMode(store + "/secret-tool", UnixFileMode.UserRead | UnixFileMode.UserExecute);
        Environment.SetEnvironmentVariable("PATH", $"{store}:{path}");
        SecretStore.IsUsed = true;
        try
        {
            ProtectedText.Forget();
            Assert.Equal("correct horse", ProtectedText.Unprotect(old));
            // The read above has moved the key; the file now only refers to the store.
            Assert.StartsWith("store:", File.ReadAllText(key));
            ProtectedText.Forget();
            Assert.Equal("correct horse", ProtectedText.Unprotect(old));

            // With the stored secrets gone but the script still there, the text must be
            // unreadable, which proves that no usable key was left in the file.
            foreach (var secret in Directory.GetFiles(store).Where(file => !file.EndsWith("tool"))) File.Delete(secret);
            ProtectedText.Forget();
            Assert.Null(ProtectedText.Unprotect(old));
        }
        finally
        {
            SecretStore.IsUsed = false;
            Environment.SetEnvironmentVariable("PATH", path);
            Directory.Delete(store, recursive: true);
        }
    }
}
