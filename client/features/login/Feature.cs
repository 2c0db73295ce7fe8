using Source.Network.Endpoints.Login;

namespace Source.Features.Login;

/// <summary>Signing in: which services the backend allows, and the codes that let a player in without a password.</summary>
public sealed class Feature() : BaseFeature<Feature>("login")
{
    public bool SSO_FacebookEnabled => IsOn("sso_facebook");
    public bool SSO_GoogleEnabled => IsOn("sso_google");
    public bool SSO_AppleEnabled => IsOn("sso_apple");

    private bool IsOn(string key) => App.Instance.Data.RemoteConfig.GetRemoteSetting(true, "features", FeatureName, key);

    protected override Task InitializeAsync() => Task.CompletedTask;

    /// <summary>Signs in with a code that the player was sent.</summary>
    public void DirectLogin(string loginHash, Action<RequestError>? onError = null) => new DirectLoginRequest(loginHash).Request(
        _ => App.Instance.Reload("SwitchUser Feature, login success."),
        error =>
        {
            Log.Error("Direct login failed: " + error.Message);
            onError?.Invoke(error);
        });
}
