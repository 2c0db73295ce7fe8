using System.Security.Cryptography;

namespace Plugins.NativeLibrary;

/// <summary>What only the device itself can tell.</summary>
public class NativeBridge
{
    private const int IdLength = 32;

    /// <summary>Set by the program when the player brings an older app's files along: there was none for desktops.</summary>
    public static string? OldAppFolder { get; set; }

    /// <summary>Where an older app of ours kept its files, if there was one.</summary>
    public string? GetInternalDataPath() => OldAppFolder;

    /// <summary>Stays the same for an application on this device. Guests sign in with it, so nobody may guess it.</summary>
    public string GetDeviceId(string bundleId)
    {
        // A guest is lost with it, so it has a file of its own that is written only once.
        var name = "device_" + bundleId;
        if ((LocalStorage.LoadText(name) ?? LocalStorage.Settings.Get(name)) is { Length: IdLength } known) return known;
        var id = RandomNumberGenerator.GetHexString(IdLength, lowercase: true);
        // Without room for the file the guest at least outlives a reload.
        if (!SafeFile.TryKeep("the guest", () => LocalStorage.SaveAsText(id, name, overwrite: true), "startup")) LocalStorage.Settings.Set(name, id);
        return id;
    }
}
