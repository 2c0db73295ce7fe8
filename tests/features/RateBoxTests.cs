/*
 * Tests the box that asks for a rating and the reminder to update, both opened as popups in a
 * running client. Open shows a popup and returns its controller once it has settled. IsAsked
 * fetches a new heartbeat and looks in it for the rating teaser, so the backend decides whether a
 * player is asked.
 */
using Backend.Core;
using Engine;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Features.RateBox;
using Source.Features.UpdateReminder;
using Tests.Core;
using Tests.Play;

namespace Tests.Features;

public class RateBoxTests
{
    private static T Open<T>(string address, SceneParameter? parameter = null) where T : SceneController
    {
        App.Instance.Scenes.ShowPopupScene(address, parameter);
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<T>() != null);
        // Twenty frames of 0.05 make one second, so the popup is past its opening before a test
        // touches it.
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame(0.05);
        return ClientWorld.FindScreen<T>()!;
    }

    private static bool IsAsked()
    {
        var before = App.Instance.Data.CurrentHeartbeat;
        App.Instance.Session.Reload(true);
        // Waits for another heartbeat object; without this the old answer would be searched.
        ClientWorld.RunUntil(() => App.Instance.Data.CurrentHeartbeat != before);
        return App.Instance.Data.CurrentHeartbeat!.JsonResponse.Contains("ratebox/teaser/rate");
    }

    [Fact]
    public void WhoKnowsTheGameIsAskedUntilHeHasAnswered()
    {
        using var world = new PlayWorld();
        Assert.False(IsAsked());
        world.Client.Backend.Change(App.Instance.UserId, player => player.Reach(5));
        Assert.True(IsAsked());

        var box = Open<RateBoxScene>("ratebox/scenes/ratebox");
        // Index 3 is the fourth star, so four light up and the feedback is logged with [4].
        ScriptedInput.Click(box.stars[3].Parent!.Box);
        ClientWorld.RunFrame();
        Assert.Equal([true, true, true, true, false], box.stars.Select(star => star.ActiveSelf));
        box.input!.Value = "More owls";
        box.OnSendFeedbackInput();
        ClientWorld.RunUntil(() => !App.Instance.Api.IsBusy);
        Assert.Contains(world.Client.Lines, line => line.Contains("[4]: More owls"));
        Assert.False(IsAsked());
    }

    [Fact]
    public void AVersionThatThePlayerMustHaveCannotBePutOff()
    {
        using var world = new PlayWorld();
        var popup = Open<UpdateReminderScene>("update-reminder/scenes/UpdateReminder", new SceneParameter { ["reward"] = null, ["closeable"] = false });
        Assert.Equal((false, false), (popup.closeButton.IsAlive(), popup.reward!.ActiveSelf));
        ScriptedInput.Press(Key.Escape);
        // Gives Escape a full second to take effect, so that the check cannot pass merely by
        // coming too early.
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame(0.05);
        Assert.False(popup.IsClosing);
    }
}
