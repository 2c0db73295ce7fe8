using System.Globalization;
using Newtonsoft.Json.Linq;
using Source.Core.Network.Socket;
using Source.Events.Competition2Shared;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Events.HighrollerDuel;

/// <summary>High rollers duel for a minute, in a window of time that comes back every day.</summary>
public sealed class Event() : ServedEvent<Event, Service.Service>("highrollerduel", url => new Service.Service(url, LogTag))
{
    public const string LogTag = "event_duel";
    public const string GameTeaserAddress = "highrollerduel/Teasers/GameView Teaser", TabTeaserAddress = "highrollerduel/Teasers/Tab Teaser";
    public const string InfoSceneAddress = "highrollerduel/Scenes/InfoScene", WinSceneAddress = "highrollerduel/Scenes/WinScene",
        LostSceneAddress = "highrollerduel/Scenes/LoseScene";

    /// <summary>The next ones: while the window is open the start is that of tomorrow.</summary>
    public DateTime StartEventTime { get; private set; }
    public DateTime EndEventTime { get; private set; }

    /// <summary>The same words as for the gift of the house; none while others duel.</summary>
    public string TimeUntilStart
    {
        get
        {
            var wait = StartEventTime - App.Instance.Data.ServerTime;
            return wait < TimeSpan.Zero || EndEventTime < StartEventTime ? ""
                : $"{App.Instance.Localization.GetTranslatedText("highroller.available_in")} {wait.Formatted(true, true)}";
        }
    }

    public static void PlaySound(string name) => _ = Jukebox.PlayOneShot("highrollerduel/sounds/" + name);

    protected override bool IsEvent(EventConfigResponseData config)
    {
        if (config.EventType != "highrollerduell") return false;
        var data = JObject.Parse(config.OutputDataAsJson!);
        if (ConvertToDate(data.ReadText("start_interval")) is not { } start || ConvertToDate(data.ReadText("end_interval")) is not { } end) return false;
        (StartEventTime, EndEventTime) = (start, end);
        return end > App.Instance.Data.ServerTime && end < start && App.Instance.Data.User.IsHighroller;
    }

    /// <summary>When a clock on the player's wall shows that time next ("20:00"); nothing when none ever does.</summary>
    private static DateTime? ConvertToDate(string? time)
    {
        if (!TimeOnly.TryParseExact(time, "H:m", CultureInfo.InvariantCulture, DateTimeStyles.None, out var wanted)) return null;
        var now = App.Instance.Data.ServerTime;
        var wait = wanted.ToTimeSpan() - UnixTime.ToWallClock(now).TimeOfDay;
        return now + (wait < TimeSpan.Zero ? wait + TimeSpan.FromDays(1) : wait);
    }

    public override List<Teaser> GetGameTeaser() => CreateTeaserList(TeaserType.Game, GameTeaserAddress);
    public override List<Teaser> GetTabTeaser() => CreateTeaserList(TeaserType.Tab, TabTeaserAddress);

    /// <param name="isGameScene">It is read beside a running duel, so nobody has to be led there.</param>
    public void OpenInfoScene(bool isGameScene) => App.Instance.Scenes.ShowOverlayScene(InfoSceneAddress, new SceneParameter("isGame", isGameScene));

    public void OpenWinScene(string chipsAmount, string loyaltyAmount) =>
        App.Instance.Scenes.ShowOverlayScene(WinSceneAddress, new SceneParameter("chips", chipsAmount) { ["loyalty"] = loyaltyAmount });

    public void OpenLoseScene() => App.Instance.Scenes.ShowOverlayScene(LostSceneAddress);

    /// <summary>Calls back with a player's looks, unless they cannot be had.</summary>
    public void GetAvatar(string userId, Action<Avatar.AvatarData> callback) => AvatarDataCache.Load([userId], looks =>
    {
        if (looks.GetValueOrDefault(userId) is { } look) callback(look);
    });
}
