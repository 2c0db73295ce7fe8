/*
 * Drives the client against a test backend and checks what a heartbeat changes: how often one is
 * requested, who hears of it, which answers still count, and how loosely written members are read.
 * Each test builds its own ClientWorld and signs in first, since the session and user data it
 * looks at hang on App.Instance. Tests that need certain members go through Beat, which plants a
 * fixed answer and waits for the client to load it; the others delay or alter real answers with a
 * Fault. PlayerTests uses Beat as well.
 */
using Backend.Core;
using Source.Core;
using Source.Network.Endpoints.Heartbeat;
using Source.Network.Endpoints.User;

namespace Tests.Core;

public class HeartbeatTests
{
    /// <summary>The client receives a heartbeat with these members.</summary>
    internal static HeartbeatResponse Beat(ClientWorld world, string members)
    {
        // Without the clearing, a second Beat in the same test would leave the body of the first
        // one planted beside its own.
        world.Backend.Faults.Clear();
        // The members are pasted in as raw JSON between two commas, so the text must hold at least
        // one member and no comma at its end; "nothing":0 serves as filler. The template has an
        // empty "events" before that place, so a list given by the caller comes second and is the
        // one the tests count on.
        world.Backend.Faults.Add(new Fault("heartbeat")
        {
            Body = """{"status":200,"events":[],MEMBERS,"user":{"id":"u","level":2,"locale":"en_GB","inventory":{"active":[],"available":{"slot-race":3}}}}""".Replace("MEMBERS", members),
        });
        // Requests still running from the sign-in are let out first, so that the load below is one
        // of its own and gets the planted body.
        ClientWorld.RunUntil(() => !App.Instance.Api.IsBusy);
        var answer = ClientWorld.Await(App.Instance.Session.LoadSessionDataAsync())!.Response;
        Assert.NotNull(answer);
        return answer;
    }

    [Fact]
    public void Wishes_for_fresh_data_are_granted_every_four_seconds()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        // Ten seconds put the load of the sign-in well behind, so the first wish at 0 seconds is
        // due at once.
        world.Clock.Advance(TimeSpan.FromSeconds(10));
        int before = world.CountRequests("heartbeat");
        // The seconds are steps, not points in time. The wish at 0 is sent, at 3.9 it is refused,
        // at 4.0 sent again. The forced one at 5.0 goes out after a single second and starts the
        // wait anew: at 8.9 the last unforced request is 4.9 seconds old but the forced one just
        // 3.9, so the count stays at 3.
        foreach (var (seconds, force, expected) in new[] { (0, false, 1), (3.9, false, 1), (0.1, false, 2), (1, true, 3), (3.9, false, 3) })
        {
            world.Clock.Advance(TimeSpan.FromSeconds(seconds));
            App.Instance.Session.Reload(force);
            ClientWorld.RunUntil(() => !App.Instance.Api.IsBusy);
            Assert.Equal(expected, world.CountRequests("heartbeat") - before);
        }
    }

    [Fact]
    public void Who_stumbles_over_a_heartbeat_keeps_nobody_else_from_it()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        HeartbeatResponse? heard = null;
        // The planted user has level 2 and a new inventory item, so these handlers do run and
        // throw while the answer is being applied.
        App.Instance.Data.User.LevelChanged += () => throw new FormatException();
        App.Instance.Data.User.Inventory.ItemAdded += _ => throw new FormatException();
        App.Instance.Data.HeartbeatReceived += _ => throw new FormatException();
        // Added after the throwing handler on purpose: it hears the heartbeat only if an exception
        // does not end the round of listeners.
        App.Instance.Data.HeartbeatReceived += heartbeat => heard = heartbeat.Response;
        Assert.Same(Beat(world, "\"nothing\":0"), heard);
    }

    [Fact]
    public void A_heartbeat_of_the_account_before_changes_nothing()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        // The delay keeps the answer under way until the client has started anew, and the added
        // reminder gives it something that would show if it were still applied.
        world.Backend.Faults.Add(new Fault("heartbeat")
        {
            Delay = TimeSpan.FromSeconds(0.3),
            Spoil = answer => answer.Replace("\"events\"", "\"signUpReminder\":{\"chips\":5},\"events\""),
        });
        var late = App.Instance.Session.LoadSessionDataAsync();
        // The new start has to come between sending and answer; awaiting the request first would
        // test an ordinary heartbeat.
        ClientWorld.Start();
        ClientWorld.Await(late);
        Assert.Empty(ClientWorld.Scenes.Shown);
    }

    [Theory]
    [InlineData("heartbeat")]
    [InlineData("user/setNewsletter")]
    public void An_older_answer_takes_back_nothing_newer(string path)
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        var user = App.Instance.Data.User;
        // Times = 1 spends the delay on the older request, so the load at the end is answered
        // normally.
        world.Backend.Faults.Add(new Fault(path) { Times = 1, Delay = TimeSpan.FromSeconds(0.2) });
        Task older = path == "heartbeat" ? App.Instance.Session.LoadSessionDataAsync() : new UserSetNewsLetterRequest(true).RequestAsync();
        // Set after the request went out and before its answer is handled, which makes 7 the newer
        // value. The late answer must leave it alone, whichever endpoint it comes from.
        user.WalletChips = 7;
        ClientWorld.RunUntil(() => older.IsCompleted);
        Assert.Equal(7, user.WalletChips);
        // A request sent after the change does count: its answer brings back the 100,000 chips
        // that the backend has on record.
        ClientWorld.Await(App.Instance.Session.LoadSessionDataAsync());
        Assert.Equal(100_000, user.WalletChips);
    }

    [Fact]
    public void Events_are_read_one_by_one()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        // Events a and b say the same in different ways: an unreadable start against null, 5
        // against "5", a null order against none, an empty list against an empty object. Event c,
        // with the higher minVersion, is the one that does not come through. In featureList the
        // plain number under "odd" must be passed over without spoiling its neighbour.
        var answer = Beat(world, """
            "featureList":{"odd":5,"shop":{"unlockLevel":5,"flagLevel":8}},"eventList":{"shop":{"unlockLevel":1},"race":{"unlockLevel":2}},"paymentMulti":{"value":2,"expire":2000000000},
            "events":[
              {"slug":"a","event_type":"race","sub_type":"fast","start":"abc","end":5,"order":null,"outputData":{"levels":[],"minVersion":"1.0.0"},REST},
              {"slug":"b","event_type":"race","sub_type":"fast","start":null,"end":"5","outputData":{"levels":{},"minVersion":"1.0.0"},REST},
              {"slug":"c","event_type":"new","sub_type":"","start":1,"end":5,"outputData":{"minVersion":"1.0.1"},REST}],
            "nothing":0
            """.Replace("REST", "\"settings\":null,\"mobileTeasers\":{}"));
        Assert.Equal(2, answer.Events.Count);
        // They are equal although their slugs differ, so the slug has no part in the comparison.
        Assert.Equal(answer.Events[0], answer.Events[1]);
        // The Id is type and subtype joined. A start that cannot be read becomes the largest int,
        // which puts the event off instead of starting it at once, and a missing order becomes 1.
        Assert.Equal(("racefast", int.MaxValue, 5, 1L), (answer.Events[0].Id, answer.Events[0].Start, answer.Events[0].End, answer.Events[0].Order));
        // "shop" stands in both lists and keeps the 5 of featureList, not the 1 of eventList;
        // "race" is known from eventList alone and gets flag level 0.
        Assert.Equal([("shop", 5, 8), ("race", 2, 0)], answer.FeatureUnlockConfig!.Select(entry => (entry.Key, entry.Value.UnlockLevel, entry.Value.FlagLevel)));
        Assert.True(answer.PaymentMulti!.Active);
        Assert.Equal(3, App.Instance.Data.User.Inventory.GetAvailableAs<long>("slot-race"));
    }

    [Fact]
    public void The_client_reads_an_event_as_the_backend_writes_it()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        // The entry is written by the backend's own class, so a change of names or time format on
        // one side alone fails here. The times must arrive as Unix seconds, 5 and 9.
        var race = new RunningEvent("race", DateTimeOffset.FromUnixTimeSeconds(5), DateTimeOffset.FromUnixTimeSeconds(9), new { lap = 3 }) { SubType = "fast" };
        var entry = Assert.Single(Beat(world, $"\"events\":[{race.ToJson()!.ToJsonString()}]").Events);
        Assert.Equal(("race", "fast", 5, 9, """{"lap":3}"""), (entry.EventType, entry.SubType, entry.Start, entry.End, entry.OutputDataAsJson));
    }

    /// <summary>
    /// Two equal heartbeats are sent in each case. Version 1_0_0 and an unreadable one show
    /// nothing, 1_1_0 shows one popup for both, and a forced update shows one for each heartbeat,
    /// even at 1_0_0, and stops loading.
    /// </summary>
    [Theory]
    [InlineData("""{"currentVersion":"1_0_0"}""", 0, false)]
    [InlineData("""{"currentVersion":"nonsense"}""", 0, false)]
    [InlineData("""{"currentVersion":"1_1_0","versionUpgrade":{"reward":{"chips":9}}}""", 1, false)]
    [InlineData("""{"currentVersion":"1_0_0","force":true}""", 2, true)]
    public void A_newer_version_is_offered_once_and_a_needed_one_is_insisted_on(string update, int popups, bool blocksAll)
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        Beat(world, $"\"update\":{update}");
        Beat(world, $"\"update\":{update}");
        Assert.Equal(popups, ClientWorld.Scenes.Shown.Count);
        Assert.Equal(blocksAll, ClientWorld.Scenes.IsLoadingPrevented);
        // A forced popup must not be closeable. With no popups shown this holds by itself, so the
        // count above has to be checked too.
        Assert.All(ClientWorld.Scenes.Shown, popup => Assert.Equal(!blocksAll, popup.Parameter!["closeable"]));
    }
}
