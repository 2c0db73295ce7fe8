using System.Security.Cryptography;
using Source.Utils;

namespace Plugins.NativeLibrary;

/// <summary>What only the device itself can tell.</summary>
public class NativeBridge
{
    /// <summary>Where an older app of ours kept its files: nowhere, there was none for desktops.</summary>
    public string? GetInternalDataPath() => null;

    /// <summary>Stays the same for an application on this device. Guests sign in with it, so nobody may guess it.</summary>
    public string GetDeviceId(string bundleId)
    {
        var key = "device-id/" + bundleId;
        var id = LocalStorage.GetPlayerPref(key, "");
        if (id == "") LocalStorage.SetPlayerPref(key, id = RandomNumberGenerator.GetHexString(32, lowercase: true));
        return id;
    }
}
