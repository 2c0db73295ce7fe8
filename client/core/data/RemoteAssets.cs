namespace Source.Core;

/// <summary>Pictures and files from the content host, kept on the device in the version that the host lists.</summary>
public sealed class RemoteAssets
{
    private string _checksum = "";

    /// <summary>Takes the content host that the backend names. It is used from the next reload on.</summary>
    public void SetConfig(string? cdnAddress, string? checksum)
    {
        if (!string.IsNullOrEmpty(cdnAddress)) App.Instance.Config.CdnUrl = "https://" + cdnAddress;
        _checksum = checksum ?? "";
    }
}
