using Source.Network.Endpoints.Heartbeat;

namespace Source.Core;

// Keeps the picture of the player fresh while the client runs.
public sealed partial class Session
{
    private static readonly TimeSpan ShortestPause = TimeSpan.FromSeconds(4);

    private DateTime? _lastReloadTime;

    /// <summary>A heartbeat was answered with the player's data.</summary>
    public event Action<HeartbeatRequest>? SessionUpdated;

    public void StartSessionReloadInterval()
    {
        App.Instance.DelayAction(() => Reload(true), App.Instance.SessionRefreshRate, loops: -1);
        App.Instance.DelayAction(LeaveDeletedAccount, ShortestPause.TotalSeconds, loops: -1);
    }

    /// <summary>Once the account is gone the client begins anew, and lets the player log in or start as a new guest.</summary>
    private async void LeaveDeletedAccount()
    {
        var data = App.Instance.Data;
        if (data.User.PurgeDate <= data.ServerTime
            && ValidateResult(await BaseRequest.SendUnaskedAsync(() => LoadSessionDataAsync(AccountDeleted))) == SessionResultType.Deleted)
            App.Instance.Reload("The account was deleted");
    }

    /// <summary>Asks for fresh data. Unforced wishes soon after another one are refused.</summary>
    public async void Reload(bool force)
    {
        var now = App.Instance.Data.ServerTime;
        if (!force && now - _lastReloadTime < ShortestPause)
        {
            Log.Warning("Reload session was called to fast.");
            return;
        }
        _lastReloadTime = now;
        var request = await LoadSessionDataAsync();
        if (ValidateResult(request) == SessionResultType.Banned)
            App.Instance.ShowError(App.Instance.Localization.GetTranslatedText("login.error_banned_title"),
                () => App.Instance.Reload("Session: LoadSessionDataAsync. User Banned"), "");
    }

    /// <summary>Sends one heartbeat; none without a session, or when the application has begun anew meanwhile.</summary>
    public async Task<HeartbeatRequest?> LoadSessionDataAsync(params int[] ignoreErrorCodes)
    {
        if (!HasSession) return null;
        var request = new HeartbeatRequest(ignoreErrorCodes);
        await request.RequestAsync();
        // The answer may be about the account that the player has just left.
        if (App.Instance.Session != this) return null;
        if (request.HasResponse) SessionUpdated?.Invoke(request);
        return request;
    }
}
