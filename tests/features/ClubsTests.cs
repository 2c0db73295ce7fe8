using System.Text.Json.Nodes;
using Backend.Core;
using Source.Core;
using Source.Features.Clubs;
using Source.Features.Clubs.Scenes;
using Tests.Backend;
using Tests.Core;
using static Tests.Backend.TestBackend;

namespace Tests.Features;

public class ClubsTests
{
    private static Feature Clubs => Feature.Instance;

    private static string[] Popups => [.. ClientWorld.Scenes.Shown.Where(shown => shown.Address == Feature.PopupScene).Select(shown => ((PopupLayouts.PopupData)shown.Parameter!["popupData"]!).Message.Trim('#'))];

    [Fact]
    public void APlayerJoinsWritesAndLeaves()
    {
        using var world = ClientWorld.WithFeatures(typeof(Feature));
        ClientWorld.RunUntil(() => Clubs.AvailableLogos.Length > 0 && Clubs.AllRanks.Length > 1);
        Assert.Equal((Member.UserStatus.Pending, null), (Clubs.MyStatus, Clubs.MyClub));
        Clubs.JoinClub();
        ClientWorld.RunUntil(() => Clubs.IsUserInClub, 0.1);
        ClientWorld.RunUntil(() => Clubs.Messages!.Length > 0);
        Assert.Contains(Clubs.ClubMembers, member => member.userId == App.Instance.Data.User.Id);
        Assert.False(Clubs.IsUserClubLeader);
        Assert.Equal(8, Clubs.Challenge!.tasks.Count);

        var before = Clubs.Messages!.Length;
        new Source.Features.Clubs.Network.Request.PostMessageRequest("<size=900%>Hello", false).Request();
        ClientWorld.RunUntil(() => Clubs.Messages!.Length > before);
        Assert.Equal("<size=900%>Hello", Clubs.Messages![before].text);

        Clubs.LeaveClub(noConfirm: true);
        ClientWorld.RunUntil(() => Clubs.MyStatus == Member.UserStatus.Pending);
        Assert.Equal(["clubs.search_for_a_club", "clubs.popup_notification_joined", "clubs.popup_notification_left_club"], Popups);
        Assert.Empty(world.Failures);
    }
}
