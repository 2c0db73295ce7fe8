/*
 * Checks the community event between flight, landing and reward: what progress is shown, when the
 * collect popup comes, and how it ends. The tests drive the event's DataController with requests,
 * move the world's clock so that flights end, and then look at the popup or the chips. GetData
 * must have arrived before anything else is asked.
 */
using Backend.Core;
using Source.Events.CommunityEvent;
using Tests.Core;

namespace Tests.Features;

public class CommunityEventPopupTests
{
    /// <summary>The next island's progress comes before the player has seen this one.</summary>
    [Fact]
    public void ALandingIsSeenUntilTheNextFlight()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var data = Event.Instance.DataController;
        PlayerWorld.RunUntil(() => data.GetData != null);
        data.Land();
        // This progress already belongs to the next island. It must not replace the 100 of the
        // landing until the data is requested again.
        data.SetProgress(1);
        Assert.Equal(100, data.MilestoneProgress());
        Assert.True(ClientWorld.Await(data.RequestGet()));
        Assert.True(data.MilestoneProgress() < 100);
    }

    /// <summary>The islands that the screen shows may all lie behind the one that pays.</summary>
    [Fact]
    public void ATapOnTheSignBringsTheRewardThatWaits()
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var data = Event.Instance.DataController;
        PlayerWorld.RunUntil(() => data.GetData != null);
        world.Give(new Reward("dbcurrency", 6));
        Assert.True(ClientWorld.Await(data.RequestParticipate(6)));
        world.Advance(10.2);
        // This one call has to open the main scene and then the popup with the waiting reward,
        // even though the current milestone is already 3.
        Event.Instance.ShowMainView();
        PlayerWorld.Wait<CommunityEventScene>();
        PlayerWorld.Wait<CommunityEventCollectPopup>();
        Assert.Equal(3, data.CurrentMilestone());
    }

    /// <summary>The popup stays for another try and for the other island's reward, but not when the event has booked what was left.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoCannotCollectIsNeverLockedIn(bool endsFirst)
    {
        using var world = new PlayerWorld(level: 3, typeof(Event));
        var data = Event.Instance.DataController;
        PlayerWorld.RunUntil(() => data.GetData != null);
        world.Give(new Reward("dbcurrency", 20));
        for (int island = 1; island <= 2; island++)
        {
            Assert.True(ClientWorld.Await(data.RequestParticipate(6)));
            world.Advance(5.1);
            // Nothing is announced after the first island, only after the second.
            Assert.Equal(island > 1, Event.Instance.HasNotification);
        }
        Assert.True(ClientWorld.Await(data.RequestGet()));
        Assert.True(Event.Instance.HasNotification);
        var popup = PlayerWorld.Wait<CommunityEventCollectPopup>();

        long before = world.Chips;
        // Refuses the first attempt only, so the button shows trouble and the popup stays.
        world.Faults.Add(new Fault("community-event/event/reward/collect") { Body = """{"status":1}""", Times = 1 });
        PlayerWorld.Button(popup, "collect").Ask();
        PlayerWorld.RunUntil(() => PlayerWorld.Button(popup, "collect").HasTrouble);
        if (endsFirst)
        {
            // The event ends and pays what was left, so the popup has to close without another
            // tap.
            world.Advance(21);
            world.Refresh();
        }
        else
        {
            PlayerWorld.Button(popup, "collect").Ask();
            // The same popup goes on to the other island's reward, and only the next tap finishes
            // it.
            PlayerWorld.RunUntil(() => popup.reward!.Reward?.Amount == 1500);
            PlayerWorld.Button(popup, "collect").Ask();
        }
        PlayerWorld.WaitForEnd<CommunityEventCollectPopup>();
        // Both ways lead to the same sum: 3000 for one island and 1500 for the other, each paid
        // once.
        Assert.Equal(before + 4500, world.Chips);
    }
}
