/*
 * Plays the club rooms from the player's side: the chat, the challenge with its safe, and the
 * jackpot. Enter joins a club and Open shows a room; a test then acts on the components and lets
 * RunUntil turn frames until the client has caught up. State comes in two ways: real rounds go
 * through world.Let and Play to the backend, while hand-written JSON is set straight on Clubs.
 * Everything shares the singletons Feature.Instance and App.Instance, so the world from Enter must
 * exist first and be disposed at the end. Time is the world's clock, which tests push forward by
 * hand.
 */
using Backend.Core;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.SceneManagement;
using Source.Data;
using Source.Features.Clubs;
using Source.Features.Clubs.Components.Challenges;
using Source.Features.Clubs.Components.ChatSystem;
using Source.Features.Clubs.Network.Request;
using Source.Features.Clubs.Scenes;
using Source.Utils;
using Tests.Core;
using static Tests.Features.PlayerWorld;
using Challenges = Source.Features.Clubs.Components.Challenges.ClubChallenges;

namespace Tests.Features;

/// <summary>The chat, the cellar and what is celebrated, in a club that the player has just joined.</summary>
public class ClubRoomsTests
{
    private static Feature Clubs => Feature.Instance;

    /// <summary>
    /// The waits build on each other: joining starts only when the logos are there, and a test may
    /// read Clubs.Challenge without a null check because Enter does not return before it is set.
    /// The caller owns the world and disposes it.
    /// </summary>
    private static PlayerWorld Enter()
    {
        var world = new PlayerWorld(level: 5, typeof(Feature));
        RunUntil(() => Clubs.AvailableLogos.Length > 0);
        Clubs.JoinClub();
        RunUntil(() => Clubs.IsUserInClub && Clubs.Challenge != null);
        // The search has a window, which may still be on its way to the screen.
        RunUntil(() => !App.Instance.Scenes.IsComing(Feature.PopupScene));
        return world;
    }

    /// <summary>
    /// The room is looked up with includeInactive because its tab may not be showing yet when the
    /// scene arrives. Waiting for IsActiveAndEnabled then makes sure that a test never acts on a
    /// room that is still hidden.
    /// </summary>
    private static T Open<T>(string tab) where T : global::Engine.Component
    {
        App.Instance.Scenes.ShowOverlayScene(Feature.MainScene, new SceneParameter("goto", tab));
        var room = Wait<ClubsScene>().SceneObject.GetComponentInChildren<T>(includeInactive: true)!;
        RunUntil(() => room.IsActiveAndEnabled);
        return room;
    }

    /// <summary>
    /// Server time in seconds, not the machine's clock, so that dates written into test JSON agree
    /// with a clock that the test has pushed forward.
    /// </summary>
    private static long Now => UnixTime.ToTimestamp(App.Instance.Data.ServerTime);

    private static Message Read(string json) => JsonConvert.DeserializeObject<Message>(json);

    [Fact]
    public void AMessageThatDoesNotGetThroughStaysInTheField()
    {
        using var world = Enter();
        var chat = Open<ClubMessages>("messages");
        chat.inputField!.Value = "  ";
        chat.PostMessage();
        chat.inputField.Value = "<b>Hello</b>";
        // Only one request meets this fault. The first post is refused and must leave the text
        // alone; the posts after it get through.
        world.Faults.Add(new Fault("clubs/user/message/post") { Times = 1, Status = 503 });
        chat.PostMessage();
        Wait<ClubsPopupScene>();
        Assert.Equal("<b>Hello</b>", chat.inputField.Value);
        WaitForEnd<ClubsPopupScene>();
        // Two posts with no frame between them stand for a double tap, and must give one message.
        chat.PostMessage();
        chat.PostMessage();
        RunUntil(() => chat.inputField.Value == "");
        int Own() => chat.SceneObject.GetComponentsInChildren<MemberMessage>().Count(row => row.message!.Value.Contains("Hello"));
        RunUntil(() => Own() > 0);
        // RunUntil stops at the first row it sees. This further frame gives a second copy the
        // chance to appear before the rows are counted.
        ClientWorld.RunFrame(1);
        Assert.Equal(1, Own());
        // The field is empty again, so the counter has to show the whole allowance.
        Assert.Equal("300", chat.charactersLeft!.Value);
    }

    [Fact]
    public void TheColumnIsDividedAndKeepsWhatStays()
    {
        using var world = Enter();
        var chat = Open<ClubMessages>("messages");
        // Integer division cuts the time down to midnight, and 43200 seconds lead on to noon:
        // 200000 becomes 172800, then 216000. Around noon, a message 60 seconds later surely falls
        // on the same day, and one 86400 seconds earlier on the day before.
        long noon = Now / 86400 * 86400 + 43200;
        Message Say(int id, long created, bool isNew = false) =>
            Read($$"""{ "messageId": {{id}}, "userId": "companion-001", "text": "{{id}}", "created": {{created}}, "isNew": {{(isNew ? "true" : "false")}} }""");
        // Writes the column as text, one piece for each child from top to bottom: a message gives
        // its id, with "-" behind it when its row is hidden; a divider gives "|" when its text has
        // a slash, as a date does, and "*" otherwise.
        string Column() => string.Concat(chat.chatScrollRect!.Content!.SceneObject.Children.Select(row =>
            row.GetComponent<MessagePrefabBase>() is { } message ? $"{message.MessageData.messageId}{(row.ActiveSelf ? "" : "-")}"
                : row.GetComponent<Divider>()!.Text.Contains('/') ? "|" : "*"));
        Clubs.Messages = [Say(1, noon - 86400), Say(2, noon, isNew: true) with { pinned = true },
            Say(3, noon + 60, isNew: true), Read("""{ "messageId": 4, "type": 1, "slug": "never-heard-of", "created": 2 }""")];
        // Message 1 stands under its own day and 3 under the next, with "*" before it because it
        // is new. Message 4 has an unknown slug but still gets a row, and a date of its own, since
        // it was created at second 2. Message 2 is pinned and therefore goes to the very end,
        // without a divider.
        Assert.Equal("|1|*3|42", Column());
        // Child 0 is the date divider, so child 1 is the row of message 1. It must be the same
        // object after the next change: rows that stay are kept, not built anew.
        var kept = chat.chatScrollRect!.Content!.SceneObject.Children[1];
        Clubs.Messages = [.. Clubs.Messages![..1], Say(5, noon)];
        Assert.Equal("|1|5", Column());
        Assert.Same(kept, chat.chatScrollRect.Content.SceneObject.Children[1]);
        // The filter hides rows and does not remove them, so both ids remain with "-" and the date
        // dividers stay visible.
        chat.SetFilterUserMessages(false);
        Assert.Equal("|1-|5-", Column());
    }

    /// <summary>So much happens to the player that his club talks of nothing else.</summary>
    private static Message[] HearNews(PlayerWorld world)
    {
        // Counted first, because the club may already hold messages. Callers get the full list and
        // put shortened copies of it into Clubs.Messages, to see whether the rest is fetched
        // again.
        int before = Clubs.Messages!.Length;
        for (int i = 0; i < 25; i++)
        {
            world.Let((host, player) => host.Feature<global::Backend.Features.Clubs>().Report(player, "league-promotion", new { }));
            world.Client.Clock.Advance(TimeSpan.FromSeconds(1));
        }
        RunUntil(() => Clubs.Messages!.Length >= before + 25);
        return Clubs.Messages!;
    }

    [Fact]
    public void AnOldPinnedMessageHidesNoneOfThoseAfterIt()
    {
        using var world = Enter();
        var chat = Open<ClubMessages>("messages");
        var all = HearNews(world);
        // Leaves a gap between the pinned first message and the last 12. If 26 were known, 13 are
        // held and 13 are missing. Asking for what is older than the first one held would find
        // nothing, so the search must start from the oldest message that is not pinned.
        Clubs.Messages = [all[0] with { pinned = true }, .. all[^12..]];
        ClientWorld.RunFrame(0.1);
        chat.ChatScrolled(new(0, 1));
        RunUntil(() => Clubs.Messages!.Length >= all.Length);
        // Comparing the ids in order shows that the gap was filled in the right place; the length
        // alone would also accept duplicates or a wrong order.
        Assert.Equal(all.Select(message => message.messageId), Clubs.Messages!.Take(all.Length).Select(message => message.messageId));
    }

    [Fact]
    public void OlderMessagesComeAlsoAfterAVisitToAnotherRoomAndWhereAFilterLeavesNothingToPull()
    {
        using var world = Enter();
        var chat = Open<ClubMessages>("messages");
        var all = HearNews(world);
        // The second pass starts from the same 12 messages after the chat was switched off and on,
        // so a load that worked only on the first visit would hang here.
        for (int visits = 0; visits < 2; visits++)
        {
            Clubs.Messages = all[^12..];
            RunUntil(() =>
            {
                chat.ChatScrolled(new(0, 1));
                return Clubs.Messages!.Length >= all.Length;
            });
            ClientWorld.RunFrame(); // the hall has heard of them, too
            chat.SceneObject.SetActive(false);
            chat.SceneObject.SetActive(true);
        }
        // Nothing calls ChatScrolled this time. With two messages left and the players' own
        // filtered out, the chat has to fetch older ones by itself.
        Clubs.Messages = all[^2..];
        chat.SetFilterUserMessages(false);
        RunUntil(() => Clubs.Messages!.Length >= all.Length);
    }

    [Fact]
    public void TheClubHearsWhoCameFirstInTheLeague()
    {
        using var world = Enter();
        // So many points that nobody else in the league can plausibly be ahead when the day's
        // winner is named.
        world.Give(new Reward("leaguepoints", 1_000_000_000));
        world.Advance(21);
        RunUntil(() => Clubs.Messages!.Any(message => message.Slug == "league_daily_winner"));
    }

    [Fact]
    public void AGiftIsUnwrappedWaitsAndRunsOut()
    {
        using var world = Enter();
        var chat = Open<ClubMessages>("messages");
        // It comes while the player is in another room, and he leaves the chat again and again.
        chat.SceneObject.SetActive(false);
        // Blocked for 5 seconds from now and expired after 90. The three flags in State are read
        // in the order blocked, collectable, expired, and just one of them may be true at a time.
        Clubs.Messages = [Read($$"""{ "messageId": 1001, "type": 1, "slug": "purchase-chips", "created": {{Now}}, "rewardBlocked": {{Now + 5}}, "rewardExpired": {{Now + 90}}, "rewardStatus": 3, "rewards": [{ "type": "chips", "amount": 500 }] }""")];
        chat.SceneObject.SetActive(true);
        var gift = chat.SceneObject.GetComponentInChildren<ChipsShareMessage>()!;
        string State() => $"{gift.blocked!.ActiveSelf} {gift.collectable!.ActiveSelf} {gift.expired!.ActiveSelf}";
        Assert.Equal("True False False", State());
        world.Client.Clock.Advance(TimeSpan.FromSeconds(6));
        RunUntil(() => State() == "False True False");
        // Leaving and coming back between the two changes checks that the countdown goes on
        // afterwards. The clock then stands at 6 + 90 = 96 seconds, past the 90.
        chat.SceneObject.SetActive(false);
        chat.SceneObject.SetActive(true);
        world.Client.Clock.Advance(TimeSpan.FromSeconds(90));
        RunUntil(() => State() == "False False True");
    }

    [Fact]
    public void TheSafeOpensOnlyWhenItHasPaid()
    {
        using var world = Enter();
        var cellar = Open<Challenges>("challenges");
        // Odd tasks pay a joker and even ones a key, so tasks 2 and 4 carry the keys. Task 2 has
        // status 3 and task 4 has status 4, which is why the two KeyFields are expected as
        // Achieved and Failed.
        var tasks = string.Join(',', Enumerable.Range(1, 4).Select(i => $$"""{ "taskId": {{i}}, "status": {{(i < 3 ? 3 : 4)}}, "rewards": [{ "type": "{{(i % 2 == 0 ? "clubsvaultsymbol" : "joker")}}", "amount": 1 }] }"""));
        // Replaces the whole challenge as if the backend had sent it. With one key of two the safe
        // lacks one and the buy button is due; with two it is complete.
        void Show(int status, int keys) => Clubs.Challenge = JsonConvert.DeserializeObject<ClubChallenge>($$"""
            { "status": {{status}}, "taskTotal": 4, "taskFinished": 2, "closeAt": {{Now + 100}}, "tasks": [{{tasks}}],
              "vault": { "status": {{(keys == 2 ? 1 : 0)}}, "symbolTotal": 2, "unlockJokerPrice": 500, "symbolCollected": [{{(keys == 2 ? "{}, {}" : "{}")}}], "rewards": [{ "type": "chips", "amount": 700 }] } }
            """);
        Show(1, keys: 1);
        RunUntil(() => cellar.buyKeysButton!.SceneObject.ActiveSelf);
        Assert.Equal([KeyField.FieldState.Achieved, KeyField.FieldState.Failed], cellar.SceneObject.GetComponentsInChildren<KeyField>().Select(key => key.State));
        cellar.BuyKeys();
        var shop = Wait<BuyMissingKeysScene>();
        Button(shop, "buy").Ask(); // too few jokers
        RunUntil(() => App.Instance.Scenes.IsSceneOpen("jokerbailout/scenes/JokerBailout"));
        // The bailout lies on top of the shop, so it is closed first. The shop must be gone before
        // the challenge changes below.
        App.Instance.Scenes.CloseCurrentPopupScene();
        shop.CloseScene();
        WaitForEnd<BuyMissingKeysScene>();

        Show(3, keys: 2);
        RunUntil(() => cellar.openButton!.SceneObject.ActiveSelf);
        cellar.OpenVault();
        var safe = Wait<OpenVaultScene>();
        long before = world.Chips;
        Button(safe, "collect").Ask(); // the backend knows of no such keys
        RunUntil(() => Button(safe, "collect").HasTrouble);
        // The refused request must neither pay nor start the party.
        Assert.Equal((before, false), (world.Chips, safe.party!.ActiveSelf));

        // A jackpot that falls now would come under the player's finger.
        Clubs.ClubJackpot = JsonConvert.DeserializeObject<Jackpot>("""{ "openWin": { "winner": "somebody", "rewards": [{ "type": "Chips", "amount": 50 }] } }""");
        // Several frames, because a single one might end before a wrongly opened jackpot scene
        // shows up.
        for (int i = 0; i < 5; i++) ClientWorld.RunFrame(0.1);
        Assert.False(App.Instance.Scenes.IsSceneOpen("clubs/scenes/JackpotWin"));

        // The next challenge is near: nothing can be taken here any more.
        Show(2, keys: 2);
        WaitForEnd<OpenVaultScene>();
        // The jackpot was held back, not dropped: it appears once the safe is closed.
        Wait<JackpotWinScene>();
    }

    /// <summary>All tasks with their keys, the safe, and the jackpot: each pays once, however often it is tapped.</summary>
    [Fact]
    public void AWholeChallengeEndsAtTheOpenSafe()
    {
        using var world = Enter();
        var tasks = Open<TaskPanel>("challenges");
        // The bound of 300 keeps a challenge that makes no progress from looping forever; the wait
        // after the loop then reports it.
        for (int round = 0; round < 300 && Clubs.Challenge!.status == ClubChallenge.ChallengeStatus.Running; round++)
        {
            if (Clubs.Challenge.HasCollectableRewards) Take(Button(tasks, "collect").Ask);
            else Work(world);
        }
        RunUntil(() => Clubs.Challenge!.status == ClubChallenge.ChallengeStatus.Finished);
        while (Clubs.Challenge!.HasCollectableRewards) Take(Button(tasks, "collect").Ask);
        var cellar = tasks.SceneObject.Scene!.GetSceneController<ClubsScene>()!.SceneObject.GetComponentInChildren<Challenges>()!;
        RunUntil(() => cellar.openButton!.SceneObject.ActiveSelf);
        cellar.OpenVault();
        var safe = Wait<OpenVaultScene>();
        // Both are read before the taps. The balance must afterwards be exactly the sum, so a
        // second payment for the second tap would show.
        long before = world.Chips, inSafe = Clubs.Challenge.vault!.ChipsReward;
        Button(safe, "collect").Ask();
        Button(safe, "collect").Ask();
        RunUntil(() => safe.party!.ActiveSelf);
        WaitForEnd<OpenVaultScene>();
        Assert.Equal((before + inSafe, true), (world.Chips, cellar.collectedView!.ActiveSelf));

        while (Clubs.ClubJackpot!.openWin == null)
        {
            // With each round it grows or falls, unless it rests.
            var (size, rests) = (Clubs.ClubJackpot.amount, Clubs.ClubJackpot.BlockedUntil > App.Instance.Data.ServerTime);
            world.Let((host, player) => Play(host, player, game => game.Jackpots.ContainsKey(global::Backend.Features.Clubs.Jackpot)));
            world.Client.Clock.Advance(TimeSpan.FromSeconds(20));
            RunUntil(() => rests || Clubs.ClubJackpot.amount != size || Clubs.ClubJackpot.openWin != null);
        }
        RunUntil(() =>
        {
            // The club may have risen: one thing is celebrated after the other.
            ClientWorld.FindScreen<LevelUpScene>()?.CloseScene();
            ClientWorld.FindScreen<RankUpScene>()?.CloseScene();
            return ClientWorld.FindScreen<JackpotWinScene>() != null;
        });
        var win = Wait<JackpotWinScene>();
        (before, long share) = (world.Chips, Clubs.ClubJackpot!.openWin!.rewards[0].ToReward().Amount);
        Button(win, "collect").Ask();
        Button(win, "collect").Ask();
        WaitForEnd<JackpotWinScene>();
        Assert.Equal((before + share, null), (world.Chips, Clubs.ClubJackpot.openWin));
        // Joined into one text so that a failing test prints the failures themselves.
        Assert.Equal("", string.Join("\n", world.Client.Failures));

        void Take(Action collect)
        {
            // The id is kept because CurrentTask may move on once the reward is collected. Exactly
            // 1000 chips more proves that two taps paid once.
            var (id, chips) = (Clubs.Challenge!.CurrentTask!.taskId, world.Chips);
            collect();
            collect();
            RunUntil(() => Clubs.Challenge.GetTaskById(id)!.status == Source.Features.Clubs.Task.TaskStatus.Collected);
            Assert.Equal(chips + 1000, world.Chips);
        }
    }

    /// <summary>The news of a round is written at once, and comes when its reels stand still.</summary>
    [Fact]
    public void WhatIsCollectedWhileTheReelsTurnIsNotOfferedAgain()
    {
        using var world = Enter();
        while (!Clubs.Challenge!.HasCollectableRewards) Work(world);
        var (first, second) = (Clubs.Challenge.tasks[0], Clubs.Challenge.tasks[1]);
        // The clock does not move between these rounds and the collection, so their news is still
        // held back when the first task is collected. It arrives afterwards and must not bring the
        // first task back as collectable.
        for (int i = 0; i < 2; i++) world.Let((host, player) => Play(host, player, game => game.Slug == second.Game!.Slug));
        ClientWorld.Await(new CollectTaskRewardRequest(first).RequestAsync());
        world.Client.Clock.Advance(FeatureHost.TimeForReels);
        RunUntil(() => Clubs.Challenge.HasCollectableRewards);
        Assert.Equal(second.taskId, Clubs.Challenge.CurrentTask!.taskId);
    }

    [Fact]
    public void WhatIsDoneWhileTheClubIsAskedForIsOffered()
    {
        using var world = Enter();
        // The rounds are played while the answer to the get request is under way. That answer may
        // know less than the pushed news, and must not undo the progress.
        world.Overtake("clubs/user/get", () => new ClubGetRequest().Request(), () =>
        {
            while (!Clubs.Challenge!.HasCollectableRewards) Work(world);
        });
        Assert.True(Clubs.Challenge!.HasCollectableRewards);
    }

    /// <summary>The end is told at once, and the round before it only when its reels stand still.</summary>
    [Fact]
    public void AChallengeThatIsOverDoesNotRunAgain()
    {
        using var world = Enter();
        world.HearAll();
        // Stops half a reel time before the end. The rounds played here are told one reel time
        // later, thus half a reel time after the challenge has expired.
        world.Client.Clock.Advance(Clubs.Challenge!.ExpireAt - App.Instance.Data.ServerTime - FeatureHost.TimeForReels / 2);
        world.HearAll();
        var task = Clubs.Challenge.tasks.Find(task => task.status == Source.Features.Clubs.Task.TaskStatus.Running)!;
        world.Let((host, player) =>
        {
            for (int i = 0; i < 40; i++) Play(host, player, game => game.Slug == task.Game!.Slug);
        });
        // Six quarters make one and a half reel times: the end passes with the second step, the
        // late news falls due with the fourth, and two steps remain in which it could do harm.
        for (int i = 0; i < 6; i++)
        {
            world.Client.Clock.Advance(FeatureHost.TimeForReels / 4);
            world.HearAll();
        }
        Assert.Equal(ClubChallenge.ChallengeStatus.Expired, Clubs.Challenge.status);
    }

    [Fact]
    public void WhatHappensWhileTheLineIsCutIsKnownWhenItIsBack()
    {
        using var world = Enter();
        world.Client.Backend.CutSockets();
        // Work returns only when the progress has reached the client, so this call is itself the
        // check.
        Work(world);
    }

    /// <summary>Plays a round for the task that is open, and waits for what it has brought.</summary>
    private static void Work(PlayerWorld world)
    {
        var task = Clubs.Challenge!.CurrentTask!;
        int before = task.progress;
        world.Let((host, player) => Play(host, player, game => game.Slug == task.Game!.Slug));
        world.Client.Clock.Advance(FeatureHost.TimeForReels);
        // Ends when no task is open, another one is, or the progress has changed. The task is read
        // afresh at each check, as the challenge may have been replaced meanwhile.
        RunUntil(() => Clubs.Challenge.CurrentTask is not { } now || now.taskId != task.taskId || now.progress != before);
    }

    private static void Play(FeatureHost host, Player player, Func<global::Backend.Features.Game, bool> where)
    {
        // First throws when no game fits the condition. The round always wins, and its start is
        // told before the round itself.
        var round = new SlotRound(player, host.Feature<global::Backend.Features.Games>().All.First(where), 10_000) { Win = 50_000 };
        host.TellStart(round);
        host.TellRound(round);
    }
}
