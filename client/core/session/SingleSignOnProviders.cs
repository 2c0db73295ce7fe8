using Source.Core.Network.Request;
using TavoNative;

namespace Source.Core.SingleSignOn;

/// <summary>Asks an identity service who the player is.</summary>
public interface ISingleSignOnProvider
{
    /// <summary>Calls back only when the player signed in, with at least a "token" that proves it.</summary>
    void SignIn(Action<Dictionary<string, string>> callback);
}

/// <summary>The identity services a player can sign in with.</summary>
public sealed class SingleSignOnProviders
{
    public ISingleSignOnProvider Google { get; set; } = new LocalSignIn("google");
    public ISingleSignOnProvider Facebook { get; set; } = new LocalSignIn("facebook");
    public ISingleSignOnProvider Apple { get; set; } = new LocalSignIn("apple");
}

/// <summary>Signs in without the service itself: the local backend vouches for the person at this device.</summary>
public sealed class LocalSignIn(string service) : ISingleSignOnProvider
{
    public void SignIn(Action<Dictionary<string, string>> callback) => new IdentityRequest(service).Request(identity =>
    {
        Log.Print($"{service}: signed in, token ******", "sso");
        var loginData = new Dictionary<string, string> { ["token"] = identity.Token! };
        if (service == "apple") loginData["appleUserId"] = identity.UserId!;
        callback(loginData);
    }, error => Log.Error($"{service}: sign-in failed: {error.Message}", "sso"));

    private sealed class IdentityRequest : GenericRequest<IdentityResponse>
    {
        public IdentityRequest(string service) : base("identity/token", false, true, false) => AddField("service", service);
    }

    private sealed class IdentityResponse : BaseResponse
    {
        public string? Token { get; set; }
        public string? UserId { get; set; }
    }
}
