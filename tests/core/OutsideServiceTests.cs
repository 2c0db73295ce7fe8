/*
 * Checks what the client tells outside services and its own reports: which events go to
 * attribution or analytics, in what order, how many times, and without secrets. The services of
 * the test world write to log files, which Read flushes and returns; Events picks the service and
 * event names out of the text. The files keep growing during a test, so most checks take a count
 * first and then look at what came after it. The store reports when it is ready at a moment of its
 * own, which is why tests either wait for it or leave its event out.
 */
using System.Text.RegularExpressions;
using Backend.Core;
using Engine;
using Source.Core;
using Source.Core.Frameworks;
using Source.Core.KpiManagement;
using Source.Core.Payment;
using Source.Data;
using Source.Utils;
using TavoNative;
using Tests.Backend.Samples;
using static Source.Core.KpiManagement.KpiManager;

namespace Tests.Core;

public class OutsideServiceTests
{
    internal static string Read(string name)
    {
        // Lines may still be waiting in memory; without writing them out first the file would lack
        // the latest events.
        LineFile.WriteAll();
        return File.ReadAllText($"{LocalStorage.Root}/Logs/{name}.log");
    }

    /// <summary>"attribution appStarted", "analytics set_session" …, in the order in which the services heard of them.</summary>
    private static string[] Events() =>
        [.. Regex.Matches(Read("events"), "(attribution|analytics) \\w+(?= \\{)").Select(match => match.Value)];

    /// <summary>The store comes up at its own time.</summary>
    private static string[] WithoutStore() => [.. Events().Where(told => told != "analytics dev_pc_init")];

    [Fact]
    public void The_first_start_and_the_next_tell_their_events_in_order()
    {
        using var world = ClientWorld.WithFeatures();
        Assert.Equal(["analytics no_kelvo_session", "attribution af_complete_registration", "analytics set_session", "attribution clickOnQuickPlay"], WithoutStore());

        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        // The log still holds the four events of the first start, so they are skipped. A known
        // player is neither registered nor given a new session event.
        Assert.Equal(["attribution appStarted"], WithoutStore()[4..]);
        Assert.Contains("\"af_param_1\": \"1\"", Read("events"));
    }

    [Fact]
    public void What_happens_before_the_service_is_ready_is_told_afterwards_with_the_values_of_then()
    {
        using var world = new ClientWorld();
        // The service in place is kept, because OutsideServices.Analytics is static and must be
        // put back for other tests.
        var (before, ready) = (OutsideServices.Analytics, new TaskCompletionSource<bool>());
        try
        {
            OutsideServices.Analytics = new SlowAnalytics(before, ready.Task);
            ClientWorld.Start();
            ClientWorld.SignIn();
            // The store's own event has to be in the count before it is taken, or it could slip in
            // among the three below.
            ClientWorld.RunUntil(() => App.Instance.Payment.IsInitialized);
            int told = Events().Length;
            // Login failures go to attribution and the recovery mail to analytics. Taking turns
            // between them shows that the order holds across both services, not just within one.
            App.Instance.KpiManager.Track(KpiEvent.LoginFailed);
            App.Instance.KpiManager.Track(KpiEvent.PasswordRecoverSend);
            App.Instance.KpiManager.Track(KpiEvent.LoginFailed);
            ClientWorld.RunFrame();
            // Even the attribution events wait, although only the analytics service is slow.
            Assert.Equal(told, Events().Length);

            // Completes the task that StartAsync handed out, which lets the client finish its
            // start and send what it had kept.
            ready.SetResult(true);
            ClientWorld.RunUntil(() => FrameworkManager.Instance.Firebase!.FinishedInitializing);
            Assert.Equal(["attribution loginError", "analytics recover_password_send", "attribution loginError"], Events()[^3..]);
            Assert.Contains($"\"af_customer_user_id\": \"{App.Instance.UserId}\"", Read("events"));
        }
        finally
        {
            OutsideServices.Analytics = before;
        }
    }

    /// <summary>
    /// Passes everything on to the real service except the start, which lasts until the test
    /// completes the given task.
    /// </summary>
    private sealed class SlowAnalytics(IAnalyticsService other, Task<bool> ready) : IAnalyticsService
    {
        public Task<bool> StartAsync() => ready;
        public void LogEvent(string name, Dictionary<string, object> parameters) => other.LogEvent(name, parameters);
        public void SetUserId(string id) => other.SetUserId(id);
        public void LogLine(string line) => other.LogLine(line);
        public void RecordException(Exception error) => other.RecordException(error);
    }

    [Fact]
    public void Every_event_reaches_a_service()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        ClientWorld.RunUntil(() => App.Instance.Payment.IsInitialized);
        App.Instance.Data.User.Level = 5;
        // Reaching level 5 has just told that milestone and marked it as told. Taking the mark
        // back lets KpiEvent.Level report once more in the loop.
        LocalStorage.SetPlayerPref("appsFlyerEventLevelGreater5", false);
        foreach (var kpiEvent in Enum.GetValues<KpiEvent>())
        {
            int told = Events().Length;
            App.Instance.KpiManager.Track(kpiEvent, new TrackingData(new TrackingData.AppsFlyerData(2.5m, "EUR", "offer_299_windows", "3")));
            // Payment and Level go to both services and so add two lines; every other value must
            // add exactly one. A new KpiEvent that is not wired to a service fails here with 0.
            Assert.Equal(kpiEvent is KpiEvent.Payment or KpiEvent.Level ? 2 : 1, Events().Length - told);
        }
        Assert.Contains("\"af_revenue\": \"2.5\", \"af_currency\": \"EUR\", \"af_content_id\": \"offer_299_windows\", \"af_content_type\": \"Shop\"", Read("events"));
    }

    [Fact]
    public void What_players_do_is_told_in_its_order()
    {
        using var world = new ClientWorld(null, new CloverStall()) { Mode = StartUp.Mode.AwakeAfterStartup };
        LocalStore.Ask = static (_, tell) => tell(StoreAnswer.Pay);
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        ClientWorld.RunUntil(() => App.Instance.Payment.IsInitialized);
        // Runs one action and compares the names of the events it caused, without their service.
        // It waits until the last expected name is also the last one told, then compares the whole
        // list, so a missing, extra or misplaced event before it is noticed.
        void Expect(string expected, Action act)
        {
            // Taken before the action, since some events are told while it is still running.
            int before = WithoutStore().Length;
            string Told() => string.Join(", ", WithoutStore()[before..].Select(told => told.Split(' ')[1]));
            act();
            ClientWorld.RunUntil(() => Told().EndsWith(expected.Split(", ")[^1]), 0.2);
            Assert.Equal(expected, Told());
        }

        // The first attempt to close the purchase fails and a later one succeeds, so the failure
        // is told between the opening and the purchase itself.
        world.Backend.Faults.Add(Fault.Parse("purchase/playstore/close status=503 times=1"));
        Expect("payment_open_request_sent, payment_backend_close_failed, af_purchase, payment_completed",
            () => App.Instance.Payment.Purchase("offer_299_windows", "stall-bag", "", true, false));
        Expect("loginError", () => App.Instance.Session.SwitchUserWithEmail("ann@mail.example", "wrong", null));
        Expect("clickOnEmailRegistration, emailConnectedToAccount, set_session, appStarted",
            () => ClientWorld.RunUntilReload(() => App.Instance.Session.ConnectWithEmail("ann@mail.example", "Annabel", "pass-word-1", false, null)));
        // Connecting an account reloads the client; the next step needs it fully started again.
        ClientWorld.RunUntilStarted();
        Expect("clickOnFacebookRegistration, set_session, facebookConnectedToAccount, appStarted",
            () => ClientWorld.RunUntilReload(() => App.Instance.Session.ConnectWithFacebook(null, showError: true)));
    }

    /// <summary>
    /// The level jumps at once, and one milestone at most is told: 99 gives level50 but not
    /// level10. Level 7 counts as level 6 within 48 hours after 47 hours and gives nothing after
    /// 49, not even level5.
    /// </summary>
    [Theory]
    [InlineData(4, 0, "")]
    [InlineData(5, 1000, "level5")]
    [InlineData(7, 47, "level6in48hours")]
    [InlineData(7, 49, "")]
    [InlineData(12, 1, "level10")]
    [InlineData(99, 1, "level50")]
    [InlineData(251, 1, "level250")]
    public void A_milestone_is_told_once(int level, int hours, string expected)
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        world.Clock.Advance(TimeSpan.FromHours(hours));
        string[] Told() => [.. Events().Where(line => line.Contains("level"))];
        App.Instance.Data.User.Level = level;
        Assert.Equal(expected == "" ? [] : ["attribution " + expected, "analytics " + expected], Told());
        // Asking again at the same level must add nothing, so the count stays at the two lines,
        // one for each service.
        App.Instance.KpiManager.Track(KpiEvent.Level);
        Assert.Equal(expected == "" ? 0 : 2, Told().Length);
    }

    [Fact]
    public void A_report_tells_what_was_going_on_but_no_secret()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        Log.Breadcrumb("Mapi-request", new() { ["post-data"] = """{"email":"ann@mail.example","password":"pass-word-1"}""", ["token"] = "tok-en-2" });
        // Thrown inside the frame below, where the client catches and reports it, so the test
        // itself goes on.
        MainThread.Post(() => throw new InvalidOperationException("broke for ann@mail.example at https://a.b/c?session=ses-sion-3"));
        ClientWorld.RunFrame();
        Log.Trace("Shop", "No prices");
        // A list as value must be written out with its contents, not as a type name.
        Log.Breadcrumb("Purchase Product Done", new() { ["goods"] = new List<SerializedReward> { new() { Type = "chips" } } });

        var reports = Read("crashes");
        // The address and the query are gone while the rest of the message, the place in the code
        // and the player's status remain.
        Assert.Matches("ERROR .*broke for \\*+ at https://a.b/c.* at Tests.*Status \\{.*\"casino\": \"WindowsPellora\", \"level\": \"1\", \"chips\": \"100 000\"", reports);
        Assert.Matches("REPORT Shop: .*No prices.*player " + App.Instance.UserId, reports);
        Assert.Matches("Purchase Product Done .*\"goods\": .*\"chips\"", reports);
        foreach (var file in new[] { reports, Read("errors"), Read("events") })
            Assert.DoesNotMatch("@mail|pass-word-1|tok-en-2|ses-sion-3", file);
    }

    [Fact]
    public void A_killed_run_is_noticed_at_the_next_start()
    {
        using var world = new ClientWorld();
        var path = LocalStorage.Root + "/Logs/running";
        var mark = new RunMark();
        // The mark found here carries the id of this process, so it does not count as a killed
        // run.
        Assert.Null(mark.Begin()); // a reload of this very program
        // Turns the mark into one of another process by exchanging the process id, with a number
        // that stands for no running program.
        var left = File.ReadAllText(path).Replace($"{Environment.ProcessId}", $"{int.MaxValue}");
        mark.End();
        // After an orderly End there is nothing to report, and this Begin leaves a mark of its own
        // that is overwritten next.
        Assert.Null(mark.Begin());

        File.WriteAllText(path, left);
        // The first line of the mark is the time or text that Began gives back.
        Assert.Equal(left.Split('\n')[0], mark.Begin()?.Began);
        // The call before has replaced the foreign mark, so a killed run is reported once.
        Assert.Null(mark.Begin());
    }
}
