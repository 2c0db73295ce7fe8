using Backend.Core;
using Engine;
using Source.Components.Scenes;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Features.Login;
using Source.Features.Support;
using Tests.Core;
using Tests.Play;

namespace Tests.Features;

public class SupportTests
{
    private static DeleteAccountScene? Popup => ClientWorld.FindScreen<DeleteAccountScene>();

    private static void Rest()
    {
        for (int i = 0; i < 40; i++) ClientWorld.RunFrame(0.05);
        ClientWorld.RunUntil(() => !App.Instance.Api.IsBusy);
        ClientWorld.RunFrame();
    }

    private static void Tap(Box box)
    {
        ScriptedInput.Click(box);
        Rest();
    }

    private static DeleteAccountScene OpenPopup()
    {
        OpenSupport().OpenDeleteAccountPopup();
        ClientWorld.RunUntil(() => Popup != null);
        Rest();
        return Popup!;
    }

    private static SupportScene OpenSupport()
    {
        App.Instance.Scenes.ShowOverlayScene("support/scenes/Support");
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<SupportScene>() != null);
        Rest();
        return ClientWorld.FindScreen<SupportScene>()!;
    }

    [Fact]
    public void ADeletionIsPlannedRevokedAndCarriedOutAtItsTime()
    {
        using var world = LoginTests.Open();
        var user = App.Instance.Data.User;
        var popup = OpenPopup();

        // Unanswered: nothing is planned, and the player hears it.
        world.Backend.Faults.Add(new Fault("user/deleteAccount") { Body = """{"status":1}""", Times = 1 });
        Tap(popup.button!.Box);
        Assert.Equal((true, null), (popup.failed!.ActiveSelf, user.PurgeDate));

        Tap(popup.button.Box);
        Assert.Equal("delete_account.close_app", popup.buttonText!.TranslationSlug);
        Assert.Equal("delete_account.delete_stats_btn", ClientWorld.FindScreen<SupportScene>()!.deleteButtonText!.GetSlug());
        Assert.NotNull(user.PurgeDate);
        // The only way on is to leave.
        ScriptedInput.Press(Key.Escape);
        Tap(popup.backgroundCloseButton!.Box);
        Assert.NotNull(Popup);

        // He starts the game again, and is asked at once: before he gets what he has won meanwhile.
        ClientWorld.RunUntilReload(() => App.Instance.Reload("test"));
        App.Instance.Scenes.Conductor.Suggest(Unasked.Win, "common/scenes/Error", isWanted: () => Popup == null);
        ClientWorld.RunUntilStarted();
        ClientWorld.RunUntil(() => Popup != null);
        Rest();
        Tap(Popup!.keepButton!.Box);
        ClientWorld.RunUntil(() => Popup == null);
        Assert.Null(App.Instance.Data.User.PurgeDate);

        // The second time he means it. He looks in once more, and reads something else when the time is over.
        Tap(OpenPopup().button!.Box);
        ClientWorld.RunUntilReload(() => App.Instance.Reload("test"));
        ClientWorld.RunUntilStarted();
        OpenSupport();
        Assert.Null(Popup);
        var before = App.Instance.UserId;
        // A backend that is silent just then is asked again, without a word to him each time.
        world.Backend.Faults.Add(new Fault("heartbeat") { Drop = Drop.BeforeWork });
        int asked = world.CountRequests("heartbeat");
        world.Clock.Advance(TimeSpan.FromDays(8));
        ClientWorld.RunUntil(() => world.CountRequests("heartbeat") > asked + 9, 0.05);
        Assert.Null(ClientWorld.FindScreen<ErrorScene>());
        world.Backend.Faults.Clear();
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<LoginScene>() != null, 0.05);
        ClientWorld.RunUntilReload(() => ClientWorld.FindScreen<LoginScene>()!.PlayAsGuest());
        ClientWorld.RunUntilStarted();
        Assert.NotEqual(before, App.Instance.UserId);
    }
}
