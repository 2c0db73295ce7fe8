using Source.Network.Endpoints.Login;

namespace Source.Features.Login;

/// <summary>Signing in: which services the backend allows, and the codes that let a player in without a password.</summary>
public sealed class Feature() : BaseFeature<Feature>("login")
{
    /// <summary>The parameter with which a link brings a code.</summary>
    internal const string CodeKey = "dl";

    public bool SSO_FacebookEnabled => IsOn("sso_facebook");
    public bool SSO_GoogleEnabled => IsOn("sso_google");
    public bool SSO_AppleEnabled => IsOn("sso_apple");

    private bool IsOn(string key) => App.Instance.Data.RemoteConfig.GetRemoteSetting(true, "features", FeatureName, key);

    protected override Task InitializeAsync()
    {
        DeepLinkManager.DeepLinkActivated += OnDeepLinkActivated;
        return Task.CompletedTask;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        DeepLinkManager.DeepLinkActivated -= OnDeepLinkActivated;
    }

    /// <summary>Any web page may hold such a link, so it is the player who logs in with it.</summary>
    private static void OnDeepLinkActivated(string key, string value)
    {
        // Not as a parameter: those are logged.
        if (key == CodeKey) App.Instance.Scenes.ShowPopupScene("login/loginscene", null, screen => screen?.GetSceneController<LoginScene>()?.TakeCode(value));
    }

    /// <summary>Signs in with a code that the player was sent.</summary>
    public void DirectLogin(string loginHash, Action<RequestError>? onError = null) => new DirectLoginRequest(loginHash).Request(
        _ => App.Instance.Reload("SwitchUser Feature, login success."),
        error =>
        {
            Log.Error("Direct login failed: " + error.Message);
            onError?.Invoke(error);
        });
}
