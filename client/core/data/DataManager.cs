using Plugins.NativeLibrary;
using Source.Core.Data;
using Source.Core.Frameworks;
using Source.Core.Network;
using Source.Network.Endpoints.Heartbeat;
using Source.Network.Endpoints.Init;

namespace Source.Core;

/// <summary>The data that the whole client shares: the player, the remote settings, the backend's clock, the last heartbeat.</summary>
public sealed class DataManager : Component
{
    private const string UpdateReminder = "update-reminder/scenes/UpdateReminder";

    public UserData User { get; } = new();
    public RemoteConfig RemoteConfig { get; } = new();
    public GamesManager Games { get; } = new();
    public ContentControlManager ContentControl { get; } = new();

    /// <summary>The backend's clock minus the device's, in seconds.</summary>
    public int ServerTimeDifference { get; set; }

    /// <summary>The backend's time in the device's time zone. Countdowns and expiry tests use it.</summary>
    public DateTime ServerTime => UnixTime.Now.AddSeconds(ServerTimeDifference);

    /// <summary>The heartbeat whose answer was applied last.</summary>
    public HeartbeatRequest? CurrentHeartbeat { get; set; }

    /// <summary>A heartbeat was applied: features and events read their own parts of it.</summary>
    public event Action<HeartbeatRequest>? HeartbeatReceived;

    protected override void OnCreate() => User.Updated += AvatarDataCache.Follow;

    /// <summary>The first call of a start. Yields why it failed, or none.</summary>
    public async Task<RequestError?> LoadInitialAndRemoteConfigAsync()
    {
        App.Instance.Session.SessionUpdated += OnSessionUpdated;
        var deviceId = new NativeBridge().GetDeviceId(App.Instance.Config.AppBundleId);
        Log.Print("SolarUniqueId" + Secrets.Shorten(deviceId));
        var request = new InitRequest(deviceId);
        await request.RequestAsync();
        return request.Error;
    }

    public void TriggerHeartbeatReceived()
    {
        if (CurrentHeartbeat != null) HeartbeatReceived.InvokeEach(CurrentHeartbeat);
    }

    /// <summary>Applies a heartbeat. Blocks that the answer leaves out keep their old values.</summary>
    public void OnSessionUpdated(HeartbeatRequest request)
    {
        CurrentHeartbeat = request;
        var answer = request.Response!;
        User.Set(answer.User!, request.NewsBefore);
        FrameworkManager.Instance.Bugsnag?.SetUser(User.Id, User.UserName);
        if (answer.UserCosmetics != null) User.SetCosmetics(answer.UserCosmetics);
        User.SetDailyShopBonus(answer.DailyShopBonus, request.NewsBefore);
        User.SetInventory(answer.Inventory);
        if (answer.Highroller != null) User.SetHighroller(answer.Highroller.Active);
        if (answer.Subscriptions?.Chips is { } chips) User.SetChipsSubscription(chips);
        if (answer.Subscriptions?.Jokers is { } jokers) User.SetJokersSubscription(jokers);
        if (answer.SignUpReminder is { } reminder)
            App.Instance.Scenes.Conductor.Suggest(Unasked.Notice, "singlesignonlayer/SSOLayer", new SceneParameter("ExtraChips", reminder.Chips),
                () => !User.HasAccount, ScenesManager.SceneType.Overlay);
        if (answer.Update != null) CheckForUpdateReminder(answer.Update);
        HeartbeatReceived.InvokeEach(request);
    }

    /// <summary>Offers a newer version every half hour, or insists on it.</summary>
    public static void CheckForUpdateReminder(HeartbeatResponse.UpdateReminderStatus updateStatus)
    {
        var scenes = App.Instance.Scenes;
        var numbers = (updateStatus.CurrentVersion ?? "").Split('_').Take(3);
        bool isNewer = Version.TryParse(string.Join('.', numbers), out var newest) && newest > App.Instance.Config.AppVersion;
        if (!isNewer && !updateStatus.Force) return;
        var parameter = new SceneParameter
        {
            ["reward"] = updateStatus.VersionUpgrade?.Reward?.Chips,
            ["closeable"] = !updateStatus.Force,
        };
        if (!updateStatus.Force)
        {
            scenes.Conductor.Suggest(Unasked.Notice, UpdateReminder, parameter, shown: _ => scenes.BlockSceneForSeconds(UpdateReminder, 1800));
            return;
        }
        scenes.ShowPopupScene(UpdateReminder, parameter);
        scenes.PreventSceneLoading();
    }
}
