using Source.Core.Data;
using Source.Core.KpiManagement;
using Source.Core.Localization;
using Source.Network.Endpoints.Heartbeat;
using Source.Network.Endpoints.Login;
using static Source.Core.KpiManagement.KpiManager;

namespace Source.Core;

/// <summary>
/// Owns the player's session: finds the stored one valid or makes a new one at the start, refreshes it by heartbeats,
/// and lets the player change accounts. Every change of account ends in a reload of the application.
/// </summary>
public sealed partial class Session
{
    /// <summary>What came of looking for a session, and what start-up has to do next.</summary>
    public enum SessionResultType { Error, Banned, Expired, Loaded, UserLogin, Deleted }

    /// <summary>A result and the request that decided it, if one was sent.</summary>
    public readonly record struct SessionResult(SessionResultType Type, BaseRequest? Request);

    public const string KelvoLocalStorageName = "LastLogin";

    // The backend's error codes that decide about sessions and accounts.
    internal const int AccountDeleted = 4, SessionExpired = 6, MailLogInRefused = 100, FacebookRefused = 110, LinkedToAnotherPlayer = 111,
        AccountBanned = 115, NameTaken = 212, MailTaken = 221, SignOnRefused = 422;

    private const string Tag = "session";
    internal const string MigrationTokenKey = "kelvoMigrationToken", RestoredKey = "solar2d_session_restored", RestoredUserKey = "solar2d_userid";
    private const string KnownGuestKey = "guest_known";

    public Session()
    {
        if (LocalStorage.LoadJson(KelvoLocalStorageName) is { } stored)
        {
            Log.Print("Session: Kelvo Session Found", Tag);
            LastSession = LastSession.FromJson(stored);
        }
        else
        {
            Log.Print("Session: No Kelvo Session Found", Tag);
            Track(KpiEvent.NoKelvoSession);
            LastSession = LegacyUserImporter.Process();
            PersistSession();
        }
    }

    /// <summary>Validations in a row that found no player. Counts on over reloads.</summary>
    public static int NumSessionLoadErrors { get; set; }

    public LastSession LastSession { get; }
    public string? SessionId => LastSession.SessionId;
    public bool HasSession => !string.IsNullOrEmpty(SessionId);
    public static bool HasUserData => App.Instance.Data.User.IsSet;
    public DateTime SessionStartedAt { get; } = UnixTime.Now;
    public TimeSpan SessionLength => UnixTime.Now - SessionStartedAt.AddSeconds(0.5);

    // ---- the stored record

    public void PersistSession()
    {
        if (SafeFile.TryKeep("the log-in", () => LocalStorage.SaveAsJson(LastSession.ToJson(), KelvoLocalStorageName, overwrite: true), Tag))
            Log.Print($"New session data stored: ****** ({LastSession.LastLoginType})", Tag);
    }

    public void SetSession(string sessionId, long validUntil, LoginType loginType, bool persist)
    {
        LastSession.Clear();
        (LastSession.SessionId, LastSession.ValidUntil, LastSession.LastLoginType) = (sessionId, validUntil, loginType);
        Track(KpiEvent.SessionDataSet, new TrackingData(new TrackingData.FirebaseAnalyticsData().AddParameter("login_type", loginType.ToString())));
        if (persist) PersistSession();
    }

    public void SetEmailSession(string sessionId, long validUntil, string email, string password)
    {
        SetSession(sessionId, validUntil, LoginType.Email, false);
        (LastSession.Email, LastSession.Password) = (email, password);
        PersistSession();
    }

    public void SetFacebookSession(string sessionId, long validUntil, string facebookToken)
    {
        SetSession(sessionId, validUntil, LoginType.Facebook, false);
        LastSession.FacebookSsoToken = facebookToken;
        PersistSession();
    }

    public void SetGoogleSession(string sessionId, long validUntil, string idToken)
    {
        SetSession(sessionId, validUntil, LoginType.Google, false);
        LastSession.GoogleSsoToken = idToken;
        PersistSession();
    }

    public void SetAppleSession(string sessionId, long validUntil, string idToken)
    {
        SetSession(sessionId, validUntil, LoginType.Apple, false);
        LastSession.AppleSsoToken = idToken;
        PersistSession();
    }

    public void ClearSession()
    {
        LastSession.Clear();
        Track(KpiEvent.SessionDataDeleted);
        PersistSession();
    }

    /// <summary>Forgets how the player signed in; the session itself goes on.</summary>
    public void ClearCredentials()
    {
        Track(KpiEvent.SessionDataDeleted);
        LastSession.ClearCredentials();
        PersistSession();
    }

    // ---- at the start

    /// <summary>Asks the backend whether the stored session still holds.</summary>
    public async Task<SessionResult> LoadInitialSessionDataAsync(params int[] ignoreErrorCodes)
    {
        var request = await LoadSessionDataAsync(ignoreErrorCodes);
        if (HasUserData)
        {
            CheckRestoredUser();
            NumSessionLoadErrors = 0;
            return new(SessionResultType.Loaded, request);
        }
        return new(HasToManySessionError() ? SessionResultType.UserLogin : ValidateResult(request), request);
    }

    /// <summary>After an import from an earlier app: is this the player whom that app knew?</summary>
    private static void CheckRestoredUser()
    {
        if (!LocalStorage.GetPlayerPref(RestoredKey, false)) return;
        var (before, now) = (LocalStorage.GetPlayerPref(RestoredUserKey, ""), App.Instance.Data.User.Id);
        Log.Breadcrumb("Solar 2d restore", new() { ["solar2d_userid"] = before, ["kelvo_userid"] = now });
        if (before == now) Track(KpiEvent.Solar2dUserIdMatchSuccess);
        else
        {
            Track(KpiEvent.Solar2dUserIdMatchFailed, new TrackingData(new TrackingData.FirebaseAnalyticsData()
                .AddParameter("solar2d_userid", before).AddParameter("kelvo_userid", now)));
            Log.Error("Solar2d Session Restore Failed. User Ids does not match.");
        }
        LocalStorage.SetPlayerPref(RestoredKey, false);
    }

    public static SessionResultType ValidateResult(HeartbeatRequest? request) => request switch
    {
        null => SessionResultType.Expired,
        { Error: null } => SessionResultType.Loaded,
        { Error.HttpStatus: -1 or 500 } => SessionResultType.Error,
        { Error.ErrorStatusCode: AccountDeleted } => SessionResultType.Deleted,
        { Error.ErrorStatusCode: SessionExpired } => SessionResultType.Expired,
        { Error.ErrorStatusCode: AccountBanned } => SessionResultType.Banned,
        _ => SessionResultType.Error,
    };

    /// <summary>Counts a validation without a player. The third in a row asks him to sign in instead of trying for ever.</summary>
    public static bool HasToManySessionError()
    {
        if (++NumSessionLoadErrors < 3) return false;
        Log.Error("To many session load errors", Tag);
        NumSessionLoadErrors = 0;
        return true;
    }

    /// <summary>Signs in again the way the player did last time; a new player becomes a guest of this device.</summary>
    public async Task<SessionResult> CreateSessionAsync()
    {
        try
        {
            if (!await TryMigrationTokenAsync() && await RenewAsync() is { } refused) return refused;
        }
        catch (Exception e)
        {
            Log.Error($"CreateSessionAsync LastSession data seems corrupt. {Network.Secrets.Describe(e)}", Tag);
        }
        return await LoadInitialSessionDataAsync();
    }

    /// <summary>Takes over the account of an earlier app on this device, once.</summary>
    private async Task<bool> TryMigrationTokenAsync()
    {
        if (ProtectedText.Unprotect(LocalStorage.Settings.Get(MigrationTokenKey)) is not { Length: > 0 } token) return false;
        Log.Print("Using migration token", "Startup");
        if (await new KelvoMigrationLoginRequest(token).RequestAsync() is not { Session: { } session }) return false;
        (LastSession.SessionId, LastSession.ValidUntil) = (session.Id, session.ValidUntil);
        PersistSession();
        LocalStorage.Settings.Delete(MigrationTokenKey);
        LocalStorage.Settings.Save();
        Track(KpiEvent.NoSolar2dSessionFound);
        return true;
    }

    /// <summary>None when a new session is stored, else why there is none.</summary>
    private async Task<SessionResult?> RenewAsync()
    {
        switch (LastSession.LastLoginType)
        {
            case LoginType.Email:
                return await SignInAsync(new EmailLoginRequest(LastSession.Email, LastSession.Password), MailLogInRefused);
            case LoginType.Facebook:
                return await RenewSignOnAsync(LastSession.FacebookSsoToken, data => new FacebookLoginRequest(data),
                    FacebookRefused, SwitchUserWithFacebook);
            case LoginType.Google:
                return await RenewSignOnAsync(LastSession.GoogleSsoToken, data => new GoogleLoginRequest(data),
                    SignOnRefused, SwitchUserWithGoogle);
            case LoginType.Apple:
                return await RenewSignOnAsync(LastSession.AppleSsoToken, data => new AppleSignInRequest(data),
                    SignOnRefused, SwitchUserWithApple);
            default:
                // A guest who comes back keeps the language that he chose.
                bool isNew = !HasSession && !LocalStorage.GetPlayerPref(KnownGuestKey, false);
                var login = new DeviceLoginRequest();
                await login.RequestAsync();
                if (!login.HasResponse) return new(SessionResultType.UserLogin, login);
                Track(KpiEvent.DeviceLogin);
                if (isNew) await LocalizationManager.ChangeLanguageAsync(Device.LocaleLong);
                LocalStorage.SetPlayerPref(KnownGuestKey, true);
                return null;
        }
    }

    private Task<SessionResult?> RenewSignOnAsync(string? token, Func<Dictionary<string, string>, LoginRequest> login,
        int refusedCode, Action<Action<RequestError>?> askPlayer)
    {
        if (!string.IsNullOrEmpty(token)) return SignInAsync(login(new() { ["token"] = token }), refusedCode);
        askPlayer(null);
        return Task.FromResult<SessionResult?>(new(SessionResultType.UserLogin, null));
    }

    private async Task<SessionResult?> SignInAsync(LoginRequest login, int refusedCode)
    {
        await login.RequestAsync();
        if (login.HasResponse) return null;
        if (login.Error?.ErrorStatusCode == refusedCode) ClearSession();
        return new(SessionResultType.UserLogin, login);
    }

    private static void Track(KpiEvent kpiEvent, TrackingData? data = null) => App.Instance.KpiManager.Track(kpiEvent, data);
}
