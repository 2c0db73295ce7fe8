/*
 * Keeps the outside services' settings in public fields, each with a read-only property that
 * returns it. The properties keep no copy, so a change to a field shows on the next read.
 */
namespace Source.Core.Frameworks;

/// <summary>The keys and switches with which a build uses the outside services.</summary>
public sealed class RuntimeFrameworkSettings : SettingsAsset
{
    /// <summary>
    /// The texts start as empty strings, so a setting that nobody filled reads as empty and not as
    /// null.
    /// </summary>
    public string applicationIdentifier = "";
    public string applicationIdentifierNumeric = "";
    public string appsFlyerAppDevKey = "";
    public string buildNumber = "";
    public string rewardedVideoAdUnit = "";
    public string interstitialVastAdUnit = "";
    public string interstitialStaticAdUnit = "";
    /// <summary>
    /// Both video modes are off unless they are set.
    /// </summary>
    public bool isVideoTestModeEnabled;
    public bool isVideoDebugModeEnabled;

    public string ApplicationIdentifier => applicationIdentifier;
    public string ApplicationIdentifierNumeric => applicationIdentifierNumeric;
    public string AppsFlyerAppDevKey => appsFlyerAppDevKey;
    public string BuildNumber => buildNumber;
    public string RewardedVideoAdUnit => rewardedVideoAdUnit;
    public string InterstitialVastAdUnit => interstitialVastAdUnit;
    public string InterstitialStaticAdUnit => interstitialStaticAdUnit;
    public bool IsVideoTestModeEnabled => isVideoTestModeEnabled;
    public bool IsVideoDebugModeEnabled => isVideoDebugModeEnabled;
}
