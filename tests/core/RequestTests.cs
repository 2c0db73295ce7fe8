/*
 * Follows requests from the body they send to the answer or error their caller gets, with broken
 * connections, damaged answers and repeats in between. Most tests build a ClientWorld and add a
 * Fault for a path, which drops, delays, replaces or spoils the answer of the backend. The outcome
 * is then read from Response and Error, from callbacks or from the number of requests counted.
 * Purchases at JokerStall show in the jokers left whether something was done twice. The tests of
 * request bodies and of masking need no world.
 */
using System.Net;
using Backend.Core;
using Engine;
using Source.Components.Scenes;
using Source.Core;
using Source.Core.Network;
using Source.Core.Network.Request;
using Source.Network.Endpoints.Purchase.Response;
using Tests.Backend.Samples;
using Tests.Play;

namespace Tests.Core;

public class RequestTests
{
    private sealed class Answer : BaseResponse
    {
        public int Number { get; set; }
        public string? Text { get; set; }
        public int[]? List { get; set; }
    }

    /// <summary>
    /// With handleBadConnection a request is sent again after a broken connection. With showsError
    /// a failure such as a bad status goes to the player first, and the caller hears of it
    /// afterwards.
    /// </summary>
    private sealed class Question(bool handleBadConnection = true, bool showsError = false)
        : GenericRequest<Answer>("test/question", false, handleBadConnection, showsError);

    /// <summary>
    /// Clearing first leaves one fault in force, so the cases of a loop do not mix. The path is
    /// overwritten here, which is why callers can pass new Fault("").
    /// </summary>
    private static Question Ask(ClientWorld world, Fault fault, Question? question = null)
    {
        world.Backend.Faults.Clear();
        world.Backend.Faults.Add(fault with { Path = "test/question" });
        return ClientWorld.Send<Question, Answer>(question ?? new Question());
    }

    [Fact]
    public void The_envelope_decides_what_is_a_success()
    {
        using var world = new ClientWorld();
        // A bad HTTP status outweighs a good body and becomes the error code, as with 500. Within
        // the body, 200 is enough even with r false, 201 needs R true, and 406 means maintenance
        // although R is true. The first entry of errors goes before error, which counts when the
        // list is empty: codes 7 and 9.
        foreach (var (status, body, message, code) in new (int, string, string?, int)[]
        {
            (200, """{"status":200,"r":false,"number":5}""", null, 0),
            (200, """{"status":201,"R":true,"number":5}""", null, 0),
            (200, """{"status":201}""", "Response status failed", 201),
            (200, """{"status":400,"errors":[{"code":7,"message":"first"},{"code":8}],"error":{"code":9}}""", "first", 7),
            (200, """{"status":400,"errors":[],"error":{"code":9,"message":"single"}}""", "single", 9),
            (200, """{"status":406,"R":true}""", "Maintenance", 406),
            (500, """{"status":200}""", "Request failed", 500),
        })
        {
            var question = Ask(world, new Fault("") { Status = status, Body = body });
            // The body stands on both sides so that a failing assertion names the case it came
            // from.
            Assert.Equal((body, message, code), (body, question.Error?.Message, question.Error?.ErrorStatusCode ?? 0));
            Assert.Equal(message == null, question.Response?.Number == 5);
        }
    }

    /// <summary>
    /// The line runs between valid JSON with members of the wrong type and text that is not one
    /// whole JSON object. The first kind loses just those members, so text is still read; the
    /// second fails the request, even where a good object is followed by more. A null text marks
    /// the cases of the second kind.
    /// </summary>
    [Theory]
    [InlineData("""{"status":200,"number":"many","text":"read","list":[1,"x",3]}""", "read")]
    [InlineData("""{"status":200,"number":{},"text":"read","list":{}}""", "read")]
    [InlineData("""{"status":200,"number":99999999999999999999,"text":"read"}""", "read")]
    [InlineData("""{"status":200,"number":5,"text":"rea""", null)]
    [InlineData("""{"status":200,"number":5,"text":"read"} and more""", null)]
    [InlineData("""{"status":200,"number":5,\u0000"text":"read"}""", null)]
    [InlineData("""[{"status":200}]""", null)]
    [InlineData("<html>Bad gateway</html>", null)]
    [InlineData("null", null)]
    [InlineData("", null)]
    public void A_damaged_answer_costs_its_bad_members_or_the_request_and_nothing_else(string body, string? text)
    {
        using var world = new ClientWorld();
        var question = Ask(world, new Fault("") { Body = body });
        Assert.Equal(text, question.Response?.Text);
        Assert.Equal(text == null ? "(Mapi)Response is invalid" : null, question.Error?.Message);
    }

    [Fact]
    public void Everything_that_is_a_text_in_json_can_be_sent()
    {
        var body = new RequestPostData();
        // A decimal loses its trailing zeros, so 1099.00 is sent as 1099. A DateTimeOffset ends in
        // its offset and a UTC DateTime in Z, and the member in_ keeps its underscore.
        object[] fields = [TimeSpan.FromSeconds(90), Guid.Empty, new Uri("http://a/b"), DateTimeOffset.UnixEpoch,
            DateTime.UnixEpoch, 1099.00m, new { in_ = new[] { TimeSpan.Zero } }];
        body.Add("fields", fields);
        Assert.Equal("""
            {"fields":["00:01:30","00000000-0000-0000-0000-000000000000","http://a/b","1970-01-01T00:00:00+00:00","1970-01-01T00:00:00Z",1099,{"in_":["00:00:00"]}]}
            """, body.ToJson());
    }

    /// <summary>
    /// Assert.Empty refuses null, so this also proves that Goods is a list although the JSON says
    /// null.
    /// </summary>
    [Fact]
    public void An_empty_list_may_come_as_null() =>
        Assert.Empty(Newtonsoft.Json.JsonConvert.DeserializeObject<ClosePurchaseResponse>("{\"goods\":null}")!.Goods);

    [Fact]
    public void A_proxy_does_not_stand_between_the_client_and_its_own_machine()
    {
        using var world = new ClientWorld();
        // The default proxy belongs to the whole process. Without the finally block, the tests
        // that run later would inherit this one.
        var proxy = HttpClient.DefaultProxy;
        HttpClient.DefaultProxy = new WebProxy("http://127.0.0.1:9");
        try
        {
            // Http is created after the proxy is set, or it could miss it. Any HTTP status will
            // do, since even an error page proves that the backend was reached.
            Assert.True(ClientWorld.Await(new Http(TimeSpan.FromMinutes(1)).GetAsync(world.Backend.Address)).Status > 0);
        }
        finally
        {
            HttpClient.DefaultProxy = proxy;
        }
    }

    [Fact]
    public void Broken_connections_are_tried_three_times_and_then_explained()
    {
        using var world = new ClientWorld();
        world.Backend.Faults.Add(new Fault("test/question") { Drop = Drop.BeforeWork });
        var question = new Question();
        var answered = question.RequestAsync();

        // RetryCount goes up when an attempt fails, and the next one waits 2 and then 5. So 1.9
        // still counts one request and 2.1 brings the second; 4.9 still counts two and 5.1 brings
        // the third, whose failure ends the tries.
        ClientWorld.RunUntil(() => question.RetryCount == 1);
        Assert.Contains(world.Lines, line => line.Contains("Bad Internet Notification"));
        ClientWorld.RunFrame(1.9);
        Assert.Equal(1, world.CountRequests("test/question"));
        ClientWorld.RunFrame(0.2);
        ClientWorld.RunUntil(() => question.RetryCount == 2);
        ClientWorld.RunFrame(4.9);
        Assert.Equal(2, world.CountRequests("test/question"));
        ClientWorld.RunFrame(0.2);
        ClientWorld.RunUntil(() => question.RetryCount == 3);

        // The caller is kept waiting until the player has continued past the error. The result is
        // then null and the reason is in Error, with an HttpStatus of -1 because no HTTP answer
        // came.
        Assert.False(answered.IsCompleted);
        Assert.Equal("Request Server closing the connection", ClientWorld.Scenes.ContinueAfterError());
        Assert.Null(ClientWorld.Await(answered));
        Assert.Equal((-1, 0), (question.Error!.HttpStatus, question.Error.ErrorStatusCode));
        Assert.Equal(3, world.CountRequests("test/question"));
    }

    [Fact]
    public void Who_does_not_want_resends_hears_at_once()
    {
        using var world = new ClientWorld();
        Assert.Equal("Request Error", Ask(world, new Fault("") { Drop = Drop.BeforeWork }, new Question(handleBadConnection: false)).Error!.Message);

        // The connection stands already: only the answer is late.
        Assert.Null(Ask(world, new Fault("") { Body = """{"status":200}""" }).Error);
        // One second against a delay of five makes the answer late. The request asks for
        // showsError, yet a timeout goes to the caller without a popup.
        ApiManager.TimeLimit = TimeSpan.FromSeconds(1);
        Assert.Equal("Request TimedOut", Ask(world, new Fault("") { Delay = TimeSpan.FromSeconds(5) }, new Question(false, showsError: true)).Error!.Message);
        Assert.Empty(ClientWorld.Scenes.Shown);
    }

    [Fact]
    public void A_failure_for_the_player_reaches_the_caller_when_he_continues()
    {
        using var world = new ClientWorld();
        world.Backend.Faults.Add(new Fault("test/question") { Body = """{"status":1}""" });
        RequestError? error = null;
        new Question(showsError: true).Request(null, e => error = e);
        ClientWorld.RunUntil(() => ClientWorld.Scenes.Shown.Count > 0);
        // The popup is already up, but the callback must not have run yet; ContinueAfterError sets
        // it free.
        Assert.Null(error);
        Assert.Equal("Response status failed", ClientWorld.Scenes.ContinueAfterError());
        Assert.Equal(1, error!.ErrorStatusCode);
    }

    [Fact]
    public void The_news_of_a_lost_connection_goes_when_it_is_back()
    {
        using var world = new PlayWorld();
        var faults = world.Client.Backend.Faults;
        faults.Add(new Fault("*") { Drop = Drop.BeforeWork });
        bool isOver = false;
        new Question(false, showsError: true).Request(null, _ => isOver = true);
        ClientWorld.RunUntil(() => ClientWorld.FindScreen<ErrorScene>() != null);
        // Time alone must not end the request while the connection is down. Once the faults are
        // cleared, the popup closes and the callback runs without the player doing anything.
        for (int i = 0; i < 10; i++) ClientWorld.RunFrame(1);
        Assert.False(isOver);
        faults.Clear();
        ClientWorld.RunUntil(() => isOver && ClientWorld.FindScreen<ErrorScene>() == null, 0.5);
    }

    [Fact]
    public void Identical_requests_are_sent_once_at_a_time()
    {
        using var world = new ClientWorld();
        world.Backend.Faults.Add(new Fault("test/question") { Body = """{"status":200}""" });
        var answers = new List<string>();
        new Question().Request(_ => answers.Add("first"));
        // The twin equals a request still under way, so it is not sent and its callback does not
        // run; the awaited third one gets null for the same reason. Force, another body or a
        // finished predecessor each allow sending, which makes four requests: first, forced, other
        // and later.
        new Question().Request(_ => answers.Add("twin"));
        Assert.Null(ClientWorld.Await(new Question().RequestAsync()));
        new Question().ForceRequest(_ => answers.Add("forced"));
        var other = new Question();
        other.AddField("more", 1);
        other.Request(_ => answers.Add("other"));
        ClientWorld.RunUntil(() => answers.Count == 3);
        new Question().Request(_ => answers.Add("later"));
        ClientWorld.RunUntil(() => answers.Count == 4);
        Assert.Equal(["first", "forced", "later", "other"], answers.Order());
        Assert.Equal(4, world.CountRequests("test/question"));
    }

    /// <param name="minutes">Later, or earlier where somebody puts the clock back.</param>
    [Theory]
    [InlineData(2)]
    [InlineData(-60)]
    public void What_is_asked_for_again_after_a_lost_answer_is_done_once_and_what_is_wanted_twice_is_done_twice(int minutes)
    {
        using var world = new ClientWorld(null, new JokerStall());
        ClientWorld.SignIn();
        world.Backend.Faults.Add(new Fault("joker-stall/buy") { Drop = Drop.AfterWork, Times = 1 });
        // The stall leaves two jokers fewer after each purchase, from ten at the start. The first
        // one is done, but its answer is lost; asking again returns that result, 8, and the next
        // purchase gives 6.
        Assert.Null(Buy());
        Assert.Equal([8, 6], new[] { Buy(), Buy() });
        // A gateway that gave up says nothing of what was done behind it.
        world.Backend.Faults.Add(new Fault("joker-stall/buy") { Spoil = _ => "<html>Gateway time-out</html>", Times = 1 });
        Assert.Null(Buy());
        Assert.Equal(4, Buy());
        // Much later the player has seen what he has, and wants more.
        world.Backend.Faults.Add(new Fault("joker-stall/buy") { Drop = Drop.AfterWork, Times = 1 });
        Assert.Null(Buy());
        // The lost purchase has left 2 jokers. After the clock has moved, forwards or backwards,
        // the next one is no longer taken for its repetition, so it is carried out and leaves 0.
        world.Clock.Advance(TimeSpan.FromMinutes(minutes));
        Assert.Equal(0, Buy());

        static int? Buy() => ClientWorld.Send<Purchase, Bag>(new Purchase()).Response?.Jokers;
    }

    [Fact]
    public void Who_insists_while_a_lost_purchase_is_tried_again_gets_a_second_one()
    {
        using var world = new ClientWorld(null, new JokerStall());
        ClientWorld.SignIn();
        world.Backend.Faults.Add(new Fault("joker-stall/buy") { Drop = Drop.AfterWork, Times = 1 });
        var first = new Purchase(tries: true);
        var answer = first.ForceRequestAsync();
        // By now the first purchase is done, 10 to 8, and waits for its second try. The forced one
        // counts as new and gets 6; after the wait of 2 the first still receives 8, its own
        // result, and buys nothing more.
        ClientWorld.RunUntil(() => first.RetryCount == 1);
        Assert.Equal(6, ClientWorld.Await(new Purchase(tries: true).ForceRequestAsync())?.Jokers);
        ClientWorld.RunFrame(2.1);
        Assert.Equal(8, ClientWorld.Await(answer)?.Jokers);
    }

    private sealed class Bag : BaseResponse
    {
        public int Jokers { get; set; }
    }

    private sealed class Purchase(bool tries = false) : GenericRequest<Bag>("joker-stall/buy", true, tries, false);

    [Fact]
    public void An_endpoint_that_fails_on_its_answer_still_ends_its_request()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        var (player, chips) = (App.Instance.Data.User.Id, App.Instance.Data.User.WalletChips);
        // Each of these makes the whole answer unusable: a missing part, an empty player id or a
        // text cut in half. The request must end with an error and leave the player as he was,
        // with nothing half applied.
        foreach (var spoil in new Func<string, string>[]
        {
            answer => answer.Replace("\"events\"", "\"nothing\""),
            answer => answer.Replace("\"inventory\"", "\"nothing\""),
            answer => answer.Replace($"\"id\":\"{player}\"", "\"id\":\"\""),
            answer => answer[..(answer.Length / 2)],
        })
        {
            world.Backend.Faults.Clear();
            world.Backend.Faults.Add(new Fault("heartbeat") { Spoil = spoil });
            var request = ClientWorld.Await(App.Instance.Session.LoadSessionDataAsync())!;
            Assert.NotNull(request.Error);
            Assert.Equal((player, chips), (App.Instance.Data.User.Id, App.Instance.Data.User.WalletChips));
        }
        world.Backend.Faults.Clear();
        // Here single members are damaged instead. Level and chips keep their old values, while
        // the jokers go from 10 to 11, which proves that the rest of the answer was still applied.
        world.Backend.Faults.Add(new Fault("heartbeat")
        {
            Spoil = answer => answer.Replace("\"level\":1,", "\"level\":\"one\",").Replace("\"chips\":100000", "\"chips\":{}").Replace("\"jackpotJoker\":10", "\"jackpotJoker\":11")
                .Replace("""{"active":{},"available":{}}""", "[]"),
        });
        ClientWorld.Await(App.Instance.Session.LoadSessionDataAsync());
        Assert.Equal((1, chips, 11), (App.Instance.Data.User.Level, App.Instance.Data.User.WalletChips, App.Instance.Data.User.WalletJoker));
    }

    [Fact]
    public void Flipped_letters_in_answers_are_survived()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        // The fixed seed keeps the choice of letters repeatable. Characters 32 to 126 are
        // printable, so the damage hits names, values and punctuation alike.
        var random = new Random(5);
        world.Backend.Faults.Add(new Fault("heartbeat")
        {
            Spoil = answer =>
            {
                var letters = answer.ToCharArray();
                for (int i = 0; i < 3; i++) letters[random.Next(letters.Length)] = (char)random.Next(32, 127);
                return new string(letters);
            },
        });
        for (int i = 0; i < 300; i++)
        {
            // The result is not checked, because a flipped letter may or may not ruin the answer.
            // What counts is that the request ends, the player stays set and no failure is
            // recorded.
            ClientWorld.Await(App.Instance.Session.LoadSessionDataAsync());
            ClientWorld.RunUntil(() => !App.Instance.Api.IsBusy);
        }
        Assert.True(App.Instance.Data.User.IsSet);
        Assert.Empty(world.Failures);
    }

    [Fact]
    public void A_body_keeps_its_order_and_hides_its_secrets_in_logs()
    {
        var body = new RequestPostData();
        foreach (var (key, value) in new (string, object?)[]
        {
            ("deviceId", "0123456789abcdef"), ("password", "se\"cret"), ("sessionId", "abc"), ("email", "bobby@mail.test"), ("price", 1099.00m), ("cents", 10.99m),
            ("big", 1234567890123456L), ("flag", true), ("ids", new List<int> { 1, 2 }), ("none", null), ("more", new Dictionary<string, object> { ["token"] = "t" }),
        }) body.Add(key, value);
        // Setting a key again replaces its value and keeps its place, so sessionId stays third,
        // now as null. A key whose first value is null, like none, is left out.
        body.Add("sessionId", null);
        Assert.Equal("""{"deviceId":"0123456789abcdef","password":"se\"cret","sessionId":null,"email":"bobby@mail.test","price":1099,"cents":10.99,"big":1.23456789012346E+15,"flag":true,"ids":[1,2],"more":{"token":"t"}}""", body.ToJson());
        // For the logs deviceId keeps four characters and the email a part of its name, while
        // password and the nested token vanish. Even the null of sessionId is masked, so the log
        // does not tell whether it was set.
        Assert.Equal("""{"deviceId":"0123******","password":"******","sessionId":"******","email":"**obb**@mail.test","price":1099,"cents":10.99,"big":1.23456789012346E+15,"flag":true,"ids":[1,2],"more":{"token":"******"}}""", body.ToJsonDataSave());
    }

    /// <summary>
    /// Masking works on text that need not be whole JSON, as the cut accessToken shows. The id
    /// inside session is hidden while the outer one stays, and a URL loses all after its question
    /// mark. TrimEnd removes the space that keeps a closing quote apart from the end of the raw
    /// string.
    /// </summary>
    [Theory]
    [InlineData("""{"session": {"validUntil":1, "id":"abc"},"id":"seen"}""", """{"session": {"validUntil":1, "id":"******"},"id":"seen"}""")]
    [InlineData("""{"url":"https://games.test/play?token=abc&x=1","email":"ab@c.test"}""", """{"url":"https://games.test/play?******","email":"ab@c.test"}""")]
    [InlineData("""{"accessToken":"cut o""", """{"accessToken":"******" """)]
    [InlineData("""{"path":"/socket.io/race/0a1b2c/"}""", """{"path":"/socket.io/race/******/"}""")]
    public void Answers_are_masked_however_they_look(string answer, string masked) => Assert.Equal(masked.TrimEnd(), Secrets.Mask(answer));
}
