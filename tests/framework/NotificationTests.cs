/*
 * Checks which messages become notifications and how a banner shares the screen with popups and
 * full screens. The first test feeds raw messages to the parser and counts the events raised. The
 * others register a small carrier scene and banner templates in a ScreenWorld, show notifications
 * by template address and run frames until the banner appears or has gone. A banner that may not
 * be shown yet is kept and comes once the screen is free.
 */
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Notifications;
using Tests.Core;
using static Tests.Framework.ScreenWorld;

namespace Tests.Framework;

public class NotificationTests
{
    /// <summary>
    /// The carrier puts banners into the box "v", which both of its components refer to, so the
    /// name has to stay the same in all three places.
    /// </summary>
    private const string Carrier = """
        <scene><box name="root"><SceneLoader canvas="#v" /><NotificationScene notificationParent="#v" /><box name="v"><Canvas /></box></box></scene>
        """;

    private static bool IsShown => Manager.IsSceneOpen("notifications/scenes/Notification");

    [Fact]
    public void NewsOfOthersComeOnceInAWhileAndOnesOwnAlways()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        var user = App.Instance.Data.User;
        int heard = 0;
        App.Instance.Notifications.NotificationReceived += (_, _) => heard++;
        // Returns how many notifications this one message raised. It compares the counter directly
        // before and after, so it relies on the event being raised during ParseMessage.
        int Hear(string type, string player)
        {
            int before = heard;
            App.Instance.Notifications.ParseMessage(new JObject { ["payload"] = new JObject { ["type"] = type, ["winner"] = new JObject { ["name"] = player } } });
            return heard - before;
        }
        Assert.Equal(1, Hear("jackpot", "Ottilie"));
        // After 420 seconds news of another player is still held back; 61 seconds later, at 481,
        // it passes. The player's own news in between does not start the wait anew, and "items" is
        // not held back by the jackpot before it.
        ClientWorld.RunFrame(7 * 60);
        Assert.Equal(0, Hear("jackpot", "Marlene"));
        Assert.Equal(1, Hear("jackpot", user.Id));
        // A name that merely contains the player's name belongs to somebody else.
        Assert.Equal(0, Hear("jackpot", $"Not {user.UserName}"));
        Assert.Equal(1, Hear("items", "Marlene"));
        ClientWorld.RunFrame(61);
        Assert.Equal(1, Hear("jackpot", "Marlene"));
        Assert.Equal(0, Hear("jackpot", ""));
        // Neither a payload without a type nor one that is a plain number may throw, which would
        // fail the test here.
        App.Instance.Notifications.ParseMessage(JObject.Parse("""{"payload":{"text":"no type"}}"""));
        App.Instance.Notifications.ParseMessage(JObject.Parse("""{"payload":5}"""));
    }

    [Fact]
    public void ABannerStaysForItsTimeOrUntilItIsSentAway()
    {
        using var world = new ScreenWorld(more:
        [
            ("notifications/scenes/notification", Carrier),
            ("banner", """<template><box size="400 60" at="top"><DefaultNotificationPrefab /><image name="x" size="40"><CloseNotificationButton /></image></box></template>"""),
            ("no banner", "<template><box /></template>"),
            ("broken banner", "<template><box><BrokenBanner /></box></template>"),
        ]);
        var notifications = App.Instance.Notifications;
        // With an unknown address the carrier scene is not even opened.
        notifications.ShowNotification(new NotificationBase { PrefabAddress = "unknown" });
        Assert.False(IsShown);
        // One template lacks the banner component, the other throws while it is set up. In both
        // cases the carrier has to close again, or it would stay open with nothing in it.
        foreach (var broken in new[] { "no banner", "broken banner" })
        {
            notifications.ShowNotification(new NotificationBase { PrefabAddress = broken });
            ClientWorld.RunUntil(() => !IsShown);
        }

        notifications.ShowNotification(new NotificationBase { PrefabAddress = "banner", DisplayTime = 5 });
        // This one waits behind the good banner and must not keep the carrier open after it.
        notifications.ShowNotification(new NotificationBase { PrefabAddress = "no banner" });
        ClientWorld.RunUntil(() => Banner != null);
        // After 4.8 of its 5 seconds the banner still rests in its place; a second later, at 5.8,
        // it has left and the carrier is closed.
        for (int i = 0; i < 48; i++) ClientWorld.RunFrame(0.1);
        Assert.Equal(0, Banner!.Box.AnchoredPosition.Y);
        for (int i = 0; i < 10; i++) ClientWorld.RunFrame(0.1);
        Assert.False(IsShown);

        // It lies down on no popup, unless it must.
        Manager.ShowPopupScene("p");
        Expect("p");
        notifications.ShowNotification(new NotificationBase { PrefabAddress = "banner", IsUrgent = true });
        ClientWorld.RunUntil(() => Banner != null);
        Banner!.RemoveNotification();
        Expect("p");
        // Without the urgent mark the banner waits, and appears only when the popup has closed.
        notifications.ShowNotification(new NotificationBase { PrefabAddress = "banner" });
        Expect("p");
        Manager.CloseCurrentPopupScene();
        ClientWorld.RunUntil(() => Banner != null);
        Pointers.Click(Banner!.SceneObject.Find("x")!);
        for (int i = 0; i < 4; i++) ClientWorld.RunFrame(0.1);
        Assert.False(IsShown);
    }

    [Fact]
    public void ABannerWaitsUntilTheFullScreenHasClosed()
    {
        using var world = new ScreenWorld(more:
        [
            ("notifications/scenes/notification", Carrier),
            ("banner", """<template><box size="400 60" at="top"><DefaultNotificationPrefab /></box></template>"""),
        ]);
        App.Instance.Notifications.ShowNotification(new NotificationBase { PrefabAddress = "banner" });
        ClientWorld.RunUntil(() => Banner != null);
        // The full screen takes the visible banner away, but it has not been answered and
        // therefore returns afterwards.
        Manager.ShowOverlayScene("a");
        Expect("a");
        Manager.CloseCurrentOverlayScene();
        ClientWorld.RunUntil(() => Banner != null);
        Banner!.RemoveNotification();
        Expect("");

        // It waited behind a popup while the full screen came.
        Manager.ShowPopupScene("p");
        Expect("p");
        App.Instance.Notifications.ShowNotification(new NotificationBase { PrefabAddress = "banner" });
        Manager.ShowOverlayScene("a");
        Expect("a p");
        // Closing the popup is not enough, because the full screen is still open.
        Manager.CloseCurrentPopupScene();
        Expect("a");
        Manager.CloseCurrentOverlayScene();
        ClientWorld.RunUntil(() => Banner != null);

        // The player has answered it, and that opened the full screen.
        Banner!.CloseNotification();
        Manager.ShowOverlayScene("a");
        Expect("a");
        Manager.CloseCurrentOverlayScene();
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame(0.1);
        Assert.Equal("", Open);
    }

    /// <summary>
    /// Null as long as no banner exists, which is why the tests poll it while the carrier and the
    /// template load.
    /// </summary>
    private static DefaultNotificationPrefab? Banner => Scene.FindAnywhere<DefaultNotificationPrefab>();
}

/// <summary>A banner that cannot deal with what it was sent.</summary>
public sealed class BrokenBanner : DefaultNotificationPrefab
{
    protected override void SetupPrefab(NotificationBase notificationBase) => throw new InvalidOperationException("This banner is broken.");
}
