namespace Source.Core.Frameworks;

public sealed partial class FrameworkManager
{
    /// <summary>None until the player is signed in.</summary>
    public VastrelAds.VastrelAds? VastrelAds { get; private set; }

    partial void InitVastrelAds() => VastrelAds = new VastrelAds.VastrelAds();
}
