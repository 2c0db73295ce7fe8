/*
 * Follows a club from the outside: joining, writing and leaving, a late start, popups that wait
 * their turn, and a leader's work on his members. The last two tests feed hand-written JSON to the
 * models and to ClubsParser, and check how it is read, sorted and merged. All of them look at the
 * one Feature.Instance, which belongs to the world created at the top of each test. Requests and
 * pushes are answered over several frames, so each step waits with RunUntil before the next one
 * builds on it.
 */
using Backend.Core;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Features.Clubs;
using Source.Features.Clubs.Components;
using Source.Features.Clubs.Network;
using Source.Features.Clubs.Network.Request;
using Source.Features.Clubs.Scenes;
using Tests.Core;

namespace Tests.Features;

public class ClubsTests
{
    private static Feature Clubs => Feature.Instance;

    /// <summary>
    /// The messages of the club popups shown so far, in order, without the "#" around their slugs:
    /// "#clubs.x#" becomes "clubs.x". Other scenes are left out by their address.
    /// </summary>
    private static string[] Popups => [.. ClientWorld.Scenes.Shown.Where(shown => shown.Address == Feature.PopupScene)
        .Select(shown => ((PopupLayouts.PopupData)shown.Parameter!["popupData"]!).Message.Trim('#'))];

    [Fact]
    public void APlayerJoinsWritesAndLeaves()
    {
        using var world = ClientWorld.WithFeatures(typeof(Feature));
        // One rank is there even without an answer from the backend, so only more than one shows
        // that the real list has arrived.
        ClientWorld.RunUntil(() => Clubs.AvailableLogos.Length > 0 && Clubs.AllRanks.Length > 1);
        Assert.Equal((Member.UserStatus.Pending, null), (Clubs.MyStatus, Clubs.MyClub));
        Clubs.JoinClub();
        ClientWorld.RunUntil(() => Clubs.IsUserInClub, 0.1);
        ClientWorld.RunUntil(() => Clubs.Messages!.Length > 0);
        Assert.Contains(Clubs.ClubMembers, member => member.userId == App.Instance.Data.User.Id);
        Assert.False(Clubs.IsUserClubLeader);
        Assert.Equal(8, Clubs.Challenge!.tasks.Count);

        // The old length is also the index of the next message, which is how the posted text is
        // found below.
        var before = Clubs.Messages!.Length;
        new PostMessageRequest("<size=900%>Hello", false).Request();
        ClientWorld.RunUntil(() => Clubs.Messages!.Length > before);
        // The text is kept as it was typed, markup included.
        Assert.Equal("<size=900%>Hello", Clubs.Messages![before].text);

        // Somebody replies, and the backend hears that it was read.
        world.Clock.Advance(TimeSpan.FromSeconds(10));
        ClientWorld.RunUntil(() => Clubs.HasNewMessages);
        Clubs.MarkMessagesAsRead();
        // Exactly one request is expected: a mark repeated for the same messages would pass the
        // count.
        ClientWorld.RunUntil(() => world.CountRequests("clubs/user/messages/read") == 1);

        Clubs.LeaveClub(noConfirm: true);
        ClientWorld.RunUntil(() => Clubs.MyStatus == Member.UserStatus.Pending);
        // The whole list is compared, so any additional popup fails the test. No question about
        // leaving appears in it, because noConfirm was set.
        Assert.Equal(["clubs.search_for_a_club", "clubs.popup_notification_joined", "clubs.popup_notification_left_club"], Popups);
        Assert.Empty(world.Failures);
    }

    [Fact]
    public void ClubsComeLaterWhenTheBackendWasAwayAtTheStart()
    {
        using var world = new ClientWorld { Mode = StartUp.Mode.AwakeAfterStartup };
        world.Features.Add(typeof(Feature));
        // Without a limit on its uses this fault stays until it is cleared, and every attempt
        // fails until then.
        world.Backend.Faults.Add(new Fault("clubs/user/get") { Status = 503 });
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        // A request must have been made and the line be idle again. Otherwise the single rank
        // below could merely mean that nothing had been tried yet.
        ClientWorld.RunUntil(() => world.CountRequests("clubs/user/get") > 0 && !App.Instance.Api.IsBusy);
        Assert.Single(Clubs.AllRanks);
        world.Backend.Faults.Clear();
        // Loading the session data again has to be enough to make up for the failed start; nothing
        // else asks for the clubs here.
        ClientWorld.Await(App.Instance.Session.LoadSessionDataAsync());
        ClientWorld.RunUntil(() => Clubs.AllRanks.Length > 1);
    }

    [Fact]
    public void TheQuestionAboutAPresentWaitsForOtherPopupsAndHoldsUpNoAnswer()
    {
        using var world = new PlayerWorld(level: 5, typeof(Feature));
        PlayerWorld.RunUntil(() => Clubs.AvailableLogos.Length > 0);
        // A foreign popup is open. The question about the present must wait behind it, while the
        // notice, though asked for later, comes at once.
        App.Instance.Scenes.ShowPopupScene("common/scenes/message");
        Feature.ShowPopup(PopupLayouts.ShowPurchase(() => { }, () => { }, _ => { }));
        Feature.ShowPopup(PopupLayouts.NotificationNotSent());
        var answer = PlayerWorld.Wait<ClubsPopupScene>();
        Assert.True(answer.notificationPopup!.ActiveSelf);

        answer.CloseScene();
        PlayerWorld.WaitForEnd<ClubsPopupScene>();
        // Only with the foreign popup gone may the waiting question appear, recognised by its
        // title.
        App.Instance.Scenes.CloseCurrentPopupScene();
        Assert.Equal("clubs.coin_share_title", PlayerWorld.Wait<ClubsPopupScene>().actionTitle!.TranslationSlug);
    }

    /// <summary>He founds a club, lets one in and sends another away; what he wrote survives a refusal.</summary>
    [Fact]
    public void ALeaderDealsWithTheOneWhoseNameHeReads()
    {
        using var world = new PlayerWorld(level: 5, typeof(Feature));
        PlayerWorld.RunUntil(() => Clubs.AvailableLogos.Length > 0);
        Feature.OpenFeature();
        var scene = PlayerWorld.Wait<ClubsScene>();
        scene.CreateClub();
        var form = scene.SceneObject.GetComponentInChildren<CreateClub>(includeInactive: true)!;
        PlayerWorld.RunUntil(() => form.IsActiveAndEnabled);
        // Without a name there is nothing to create, so the button starts disabled and a name has
        // to release it.
        Assert.True(form.createButton!.Disabled);
        form.clubNameInput!.Value = "Late Larks";
        form.privateToggle!.IsOn = true;
        Assert.False(form.createButton.Disabled);
        // Called twice as by a double tap. The emptied name field afterwards shows that the form
        // was reset once the club existed.
        form.ClubCreate();
        form.ClubCreate();
        PlayerWorld.RunUntil(() => Clubs.IsUserClubLeader);
        Assert.Equal("", form.clubNameInput.Value);

        // The first guest is accepted and the second declined, so afterwards the club has two
        // confirmed members, the leader included.
        for (int guests = 0; guests < 2; guests++)
        {
            var popup = WaitForGuest();
            var card = popup.cardHolder!.SceneObject.GetComponentInChildren<MemberCard>()!;
            // Taken from the card on screen, so that the check concerns the person whose name was
            // read, and not whoever happens to be next in the list.
            var asked = card.Member!.userId;
            Assert.Equal(card.Member.AvatarData!.Name, card.username!.Value);
            if (guests == 0) popup.ConfirmClicked();
            else popup.DeclineClicked();
            // An accepted guest becomes confirmed, while a declined one must vanish from the
            // members altogether.
            PlayerWorld.RunUntil(() => guests == 0 ? Clubs.GetClubMember(asked)?.status == Member.UserStatus.Confirmed : Clubs.GetClubMember(asked) == null);
        }
        PlayerWorld.WaitForEnd<ClubsPopupScene>();

        var overview = scene.SceneObject.GetComponentInChildren<ClubOverview>(includeInactive: true)!;
        overview.ManageClub();
        var edit = overview.editPanel!.GetComponent<EditClub>()!;
        // This name is refused. The popup must leave the panel open with the typed text still in
        // it.
        edit.clubName!.Value = "abc";
        edit.clubDescription!.Value = "All new";
        edit.SaveChanges();
        PlayerWorld.RunUntil(() => ClientWorld.FindScreen<ClubsPopupScene>() != null);
        Assert.Equal(("abc", true), (edit.clubName.Value, edit.IsActiveAndEnabled));
        edit.clubName.Value = "Early Larks";
        edit.SaveChanges();
        PlayerWorld.RunUntil(() => Clubs.MyClub!.name == "Early Larks");
        PlayerWorld.RunUntil(() => !edit.IsActiveAndEnabled);
        // The description was typed only once, before the refusal, and was therefore saved from
        // what the panel had kept.
        Assert.Equal("All new", Clubs.MyClub!.description);
        // Guests who still wait for an answer do not count as members of the club.
        Assert.Equal(Clubs.ClubMembers.Count(member => member.status == Member.UserStatus.Confirmed), Clubs.MyClub.userCurrent);

        // Sends one member away, and makes the other one the leader.
        WaitForGuest().ConfirmClicked();
        // The leader, the first guest and this one make three.
        PlayerWorld.RunUntil(() => Clubs.ClubMembers.Count(member => member.status == Member.UserStatus.Confirmed) > 2);
        PlayerWorld.WaitForEnd<ClubsPopupScene>();
        overview.ManageClub();
        // Both ids are taken before anything happens, because the list moves up once a member is
        // gone. Index 0 is the leader himself.
        var (kicked, heir) = (Clubs.ClubMembers[1].userId, Clubs.ClubMembers[2].userId);
        CardOf(kicked).KickMember();
        Confirm(kicked);
        PlayerWorld.RunUntil(() => Clubs.GetClubMember(kicked) == null);
        CardOf(heir).MakeClubLeader();
        Confirm(heir);
        // The new leader moves to the front of the list, and the player loses his rights.
        PlayerWorld.RunUntil(() => Clubs.ClubMembers[0].userId == heir && !Clubs.IsUserClubLeader);
        // Someone who no longer leads must not be left on the edit panel.
        PlayerWorld.RunUntil(() => overview.overviewPanel!.ActiveSelf && !overview.editPanel!.ActiveSelf);
        Assert.Equal("", string.Join("\n", world.Client.Failures));

        // One comes within a minute. Then the clock stands still: a second one's question would stay open for want of an answer.
        ClubsPopupScene WaitForGuest()
        {
            world.Advance(1);
            // That of the guest before him may still be on its way out.
            PlayerWorld.RunUntil(() => ClientWorld.FindScreen<ClubsPopupScene>() is { IsClosing: false } open
                && open.cardHolder!.SceneObject.GetComponentInChildren<MemberCard>() != null);
            return ClientWorld.FindScreen<ClubsPopupScene>()!;
        }

        // What was said before may still be open.
        void Confirm(string id) => PlayerWorld.RunUntil(() =>
        {
            // Each check confirms whatever club popup is open and then looks at whose card it
            // carried. Older notices without that card are thus clicked away, and the wait ends
            // with the question about this member. While no popup is open it simply goes on.
            var popup = ClientWorld.FindScreen<ClubsPopupScene>();
            popup?.ConfirmClicked();
            return popup?.cardHolder!.SceneObject.GetComponentInChildren<MemberCard>()?.Member?.userId == id;
        });

        // Single throws unless exactly one visible card bears the id, so a member listed twice
        // fails here.
        MemberCard CardOf(string id) => overview.SceneObject.GetComponentsInChildren<MemberCard>().Single(card => card.Member!.userId == id);
    }

    [Fact]
    public void WhatTheBackendWritesIsReadAsItIsMeant()
    {
        using var world = ClientWorld.WithFeatures(typeof(Feature));
        // Mixes the notations that have to be understood: a status as a number or as a word, task
        // types with hyphens, and reward types in either case.
        var challenge = JsonConvert.DeserializeObject<ClubChallenge>("""
            { "status": 0, "taskTotal": 4, "taskFinished": 3, "tasks": [
                { "taskId": 1, "type": "spin-count", "status": 3 }, { "taskId": 2, "type": "win-sum", "status": "running" },
                { "taskId": 3, "type": "spin-min-bet-count", "status": 2, "rewards": [{ "type": "chips", "amount": 50 }, { "type": "clubsvaultsymbol", "amount": 1 }] }],
              "vault": { "symbolTotal": 4, "symbolCollected": [{ "position": 1, "symbol": "key" }], "rewards": [{ "type": "Chips", "amount": 700 }] } }
            """)!;
        // Task 3 is the current one although task 2 stands before it and is running: status 2
        // takes precedence.
        Assert.Equal((3, Source.Features.Clubs.Task.TaskTypes.SpinMinBetCount, "clubsvaultsymbol"),
            (challenge.CurrentTask!.taskId, challenge.CurrentTask.type, challenge.CurrentTask.Rewards[1].Key));
        // Four keys are needed and one is collected, which leaves 3. The 700 are found although
        // their type is written "Chips".
        Assert.Equal(("clubs/challenge/vault/img_safe_4_open", 3, 700), (challenge.OpenVaultImageAddress, challenge.vault!.MissingKeys, challenge.vault.ChipsReward));
        Assert.Equal(1, new ClubChallenge().VaultStyling);
        // Null lists must read as empty: no current task, no keys, and an array of length 0.
        var empty = JsonConvert.DeserializeObject<ClubChallenge>("""{ "tasks": null, "bestContributors": null, "vault": { "symbolCollected": null } }""")!;
        Assert.Equal((null, 0, 0), (empty.CurrentTask, empty.vault!.CollectedKeys, empty.bestContributors.Length));

        var jackpot = JsonConvert.DeserializeObject<Jackpot>("""{ "payout": { "userShares": [{ "userId": "a", "chipAmount": 500, "winner": false }, { "userId": "b", "chipAmount": 900 }, { "userId": "c", "chipAmount": 100, "winner": true }] } }""")!;
        // The winner's share of 100 is written last but read first. The second share names no
        // winner at all and is still accepted.
        Assert.Equal([100, 500, 900], jackpot.payout!.UserShares.Select(share => share.chipAmount));
        var club = JsonConvert.DeserializeObject<Club>("""{ "logo": "owls", "description": "RVPlim and Quenbrik", "rankUnlockNext": { "type": "club-logo-set", "logoSetLogos": ["a"] } }""")!;
        // PureLogoSlug gives the logo as written, while LogoSlug gives a different one for this
        // description.
        Assert.Equal(("logo_qnb", "owls", UnlockFeature.FeatureType.NewLogoSet), (club.LogoSlug, club.PureLogoSlug, club.rankUnlockNext!.type));
        // One that names no language must not end the list of those that were found.
        Assert.Equal("en-GB", new Club { locale = "no language" }.Language.Name);
    }

    [Fact]
    public void MembersStandInTheirOrderAndNobodyTwice()
    {
        using var world = ClientWorld.WithFeatures(typeof(Feature));
        ClientWorld.RunUntil(() => Clubs.AllRanks.Length > 1);
        // The order of the members depends on the best contributors, so these are set first.
        Clubs.Challenge = new ClubChallenge { bestContributors = ["a"] };
        Clubs.ClubMembers = [Who("c", 10), Who("e", 1, status: 1), Who("d", 20), Who("a", 5), Who("l", 0, role: 0)];
        // The leader l comes first, then a as best contributor despite its 5, then d with 20 and c
        // with 10 by last activity, and last e, whose status is not yet confirmed.
        Assert.Equal("ladce", Order());
        Push("""{ "event": "user-joined", "user": { "userId": "e", "status": "confirmed", "role": "member", "lastActive": 15 } }""");
        // The member e was known already and is replaced, not added. Confirmed and with 15, it now
        // stands between d with 20 and c with 10.
        Assert.Equal("ladec", Order());
        Push("""{ "event": "user-left", "user": { "userId": "a" } }""");
        Assert.Equal("ldec", Order());

        Clubs.Messages = [new Message { messageId = 3 }];
        for (int twice = 0; twice < 2; twice++) Push("""{ "event": "message-new", "message": { "messageId": 4, "slug": "club-member-join" } }""");
        // Message 3 is in both lists and must appear once, with the older message 2 placed before
        // it.
        Clubs.AddOlderMessages([new Message { messageId = 2 }, new Message { messageId = 3 }]);
        Assert.Equal([2, 3, 4], Clubs.Messages!.Select(message => message.messageId));
        // Hyphens in a slug are turned into underscores when it is read.
        Assert.Equal("club_member_join", Clubs.Messages![2].Slug);
        // What concerns something that is not there changes nothing.
        foreach (var news in new[] { "challenge-task-progress", "challenge-vault-updated", "club-level-progress", "jackpot-updated", "nobody knows it" })
            Push($$"""{ "event": "{{news}}" }""");

        string Order() => string.Concat(Clubs.ClubMembers.Select(member => member.userId));
        // Wraps the payload as the parser expects it. Each call uses a new parser, so what is
        // remembered between pushes can only lie in the feature.
        static void Push(string payload) => new ClubsParser().ParseMessage(new JObject { ["payload"] = JObject.Parse(payload) });
        // Goes through JSON so that the numbers for status and role are read as in a real answer.
        // The defaults make a confirmed ordinary member; role 0 is the leader.
        static Member Who(string id, int active, int status = 0, int role = 1) => JObject.FromObject(new { userId = id, lastActive = active, status, role }).ToObject<Member>()!;
    }
}
