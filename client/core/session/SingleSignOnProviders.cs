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

/// <summary>Signs in without the service itself: the player says which of its accounts is his, and the local backend vouches for him.</summary>
public sealed class LocalSignIn(string service) : ISingleSignOnProvider
{
    /// <summary>Asks for the full name of the account at a service. There is no answer from a player who would rather not.</summary>
    public static Action<string, Action<string>> AskForAccount { get; set; } = ShowAccounts;

    public static void ShowAccounts(string service, Action<string> choose) =>
        App.Instance.Scenes.ShowPopupScene("login/accounts", new SceneParameter { ["service"] = service, ["choose"] = choose });

    public void SignIn(Action<Dictionary<string, string>> callback) => AskForAccount(service, name =>
        new IdentityRequest(service, name).Request(identity =>
        {
            Log.Print($"{service}: signed in, token ******", "sso");
            callback(service == "apple" ? AppleData(identity, name) : new() { ["token"] = identity.Token! });
        }, error => Log.Error($"{service}: sign-in failed: {error.Message}", "sso")));

    private static Dictionary<string, string> AppleData(IdentityResponse identity, string name)
    {
        var names = name.Split(' ');
        return new()
        {
            ["token"] = identity.Token!,
            ["appleUserId"] = identity.UserId!,
            ["givenName"] = names[0],
            ["familyName"] = names[Math.Min(1, names.Length - 1)],
        };
    }

    private sealed class IdentityRequest : GenericRequest<IdentityResponse>
    {
        public IdentityRequest(string service, string account) : base("identity/token", addSession: false)
        {
            AddField("service", service);
            AddField("account", account);
        }
    }

    private sealed class IdentityResponse : BaseResponse
    {
        public string? Token { get; set; }
        public string? UserId { get; set; }
    }
}
