using Plugins.NativeLibrary;
using Source.Core.Data;
using Source.Core.KpiManagement;
using Source.Core.Network;
using static Source.Core.KpiManagement.KpiManager;

namespace Source.Core;

/// <summary>
/// Takes over what an older app of ours left on the device: the player's session and log-in, his favourites, and which milestones were
/// told already. Its own files stay as they are. Nothing happens where there never was such an app.
/// </summary>
public static class LegacyUserImporter
{
    private const string Tag = "session";

    private static LegacyFiles? _files;

    /// <summary>Read once.</summary>
    private static LegacyFiles? Files => new NativeBridge().GetInternalDataPath() is not { } folder ? null
        : _files?.Folder == folder ? _files
        : _files = LegacyFiles.Load(folder);

    /// <summary>The last log-in as the older app knew it, empty when it knew none. Never fails.</summary>
    public static LastSession Process()
    {
        var session = new LastSession();
        if (Files is not { } files) return session;
        Try("config values", () =>
        {
            if (!ProcessConfig(files)) Log.Print("[Solar2d] Legacy config not found or not able to deserialize", Tag);
        });
        if (ProcessSession(files, session))
        {
            Track(KpiEvent.Solar2dSessionRestored);
            Try("login data", () =>
            {
                if (!ProcessAutoLogin(files, session)) Log.Print("[Solar2d] Legacy auto login not found or not able to deserialize", Tag);
            });
        }
        else Log.Print("[Solar2d] Legacy session not found or not able to deserialize", Tag);
        return session;
    }

    public static void RestoreLocalSlotFavorites()
    {
        if (Files?.Config?.FavoriteGames is { Length: > 0 } games) LocalStorage.SetPlayerPref(GamesManager.FavoritesKey, games.Distinct());
    }

    /// <summary>The id that the older app gave this device, or an empty text.</summary>
    public static string ProcessDeviceId() => Files?.DeviceId?.UUId ?? "";

    private static bool ProcessConfig(LegacyFiles files)
    {
        if (files.Config is not { } config) return false;
        foreach (var flag in config.ToldMilestones) LocalStorage.SetPlayerPref(flag, true);
        if (config.NativeDeviceId != null) LocalStorage.SetPlayerPref("solar2DSavedDeviceId", config.NativeDeviceId);
        if (ProtectedText.Protect(config.KelvoMigrationToken) is { } token)
        {
            LocalStorage.Settings.Set(Session.MigrationTokenKey, token);
            LocalStorage.Settings.Save();
        }
        return true;
    }

    private static bool ProcessSession(LegacyFiles files, LastSession session)
    {
        if (files.Session is not { Session: { Id.Length: > 0 } known } legacy)
        {
            Track(KpiEvent.NoSolar2dSessionFound);
            return false;
        }
        Log.Breadcrumb("[Solar2d] Creating new session object from legacy data");
        (session.SessionId, session.ValidUntil) = (known.Id, known.ValidUntil);
        LocalStorage.SetPlayerPref(Session.RestoredUserKey, legacy.User?.Id ?? "");
        LocalStorage.SetPlayerPref(Session.RestoredKey, true);
        return true;
    }

    private static bool ProcessAutoLogin(LegacyFiles files, LastSession session)
    {
        if (files.AutoLogin is not { } login)
        {
            Track(KpiEvent.NoSolar2dLoginDataFound);
            return false;
        }
        switch (login.LastLoginType)
        {
            case "email":
                Log.Print("[Solar2d] AutoLogin Email", Tag);
                (session.LastLoginType, session.Email, session.Password) = (LoginType.Email, login.Email, login.Pass);
                break;
            case "quick":
                Log.Print("[Solar2d] AutoLogin Quick", Tag);
                (session.LastLoginType, session.Email, session.Password) = (LoginType.Device, login.Email, login.Pass);
                break;
            case "google":
                (session.LastLoginType, session.GoogleSsoToken) = (LoginType.Google, TokenOf("Google SignIn", "Google SignIn", files.Config?.GoogleSigninToken));
                break;
            case "facebook":
                (session.LastLoginType, session.FacebookSsoToken) = (LoginType.Facebook, TokenOf("Facebook", "Facebook", login.Token));
                break;
            case "apple":
                (session.LastLoginType, session.AppleSsoToken) = (LoginType.Apple, TokenOf("Apple", "Apple SignIn", login.AppleIdToken));
                break;
        }
        Track(KpiEvent.Solar2dLoginDataRestored);
        return true;
    }

    /// <summary>Without a token the player is asked to sign in once more.</summary>
    private static string? TokenOf(string kind, string kindInError, string? token)
    {
        if (string.IsNullOrEmpty(token)) Log.Error($"[Solar2d] AutoLogin {kindInError} without valid Token (too old Solar Version?)", Tag);
        Log.Print($"[Solar2d] AutoLogin {kind}", Tag);
        return token;
    }

    private static void Try(string what, Action read)
    {
        try
        {
            read();
        }
        catch (Exception e)
        {
            Log.Error($"[Solar2d] Exception while Reading Solar2D {what}", Tag);
            Log.Trace("[Solar2d] " + what, Secrets.Describe(e));
        }
    }

    private static void Track(KpiEvent kpiEvent) => App.Instance.KpiManager.Track(kpiEvent, new TrackingData());
}
