using Engine;
using Source.Core;
using Source.Core.Feature;
using Source.Core.Network.Request;
using Source.Data;
using Source.Network.Endpoints.Login;
using TavoNative;

namespace Source.Features.Login;

/// <summary>Signing in: which services the backend allows, and the codes that let a player in without a password.</summary>
public sealed class Feature : Component, IFeature
{
    public static Feature Instance { get; private set; } = null!;

    public bool SSO_FacebookEnabled => IsOn("sso_facebook");
    public bool SSO_GoogleEnabled => IsOn("sso_google");
    public bool SSO_AppleEnabled => IsOn("sso_apple");

    private bool IsOn(string key) => App.Instance.Data.RemoteConfig.GetRemoteSetting(true, "features", FeatureName, key);

    public bool HasNotification => false;
    public string FeatureName => "login";
    public int RemotePriority => -1;
    public int ActivateLevel => 0;
    public int UnlockLevel => 0;
    public bool IsActive => true;
    public bool IsUnlocked => true;
    public bool IsEnabled => true;
    public Task InitializeOnStartUpAsync() => Task.CompletedTask;
    public void HandleReward(ref string key, SerializedReward serializedReward) { }
    public string GetRewardExtension(string modifiedType, string serializedRewardOriginType) => "";

    protected override void OnCreate() => Instance = this;

    /// <summary>Signs in with a code that the player was sent.</summary>
    public void DirectLogin(string loginHash, Action<RequestError>? onError = null) => new DirectLoginRequest(loginHash).Request(
        _ => App.Instance.Reload("SwitchUser Feature, login success."),
        error =>
        {
            Log.Error("Direct login failed: " + error.Message);
            onError?.Invoke(error);
        });
}
