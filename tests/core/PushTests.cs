/*
 * Checks how the client takes in what the backend pushes: wallet changes, round results, level-ups
 * and the messages of a feature's own socket. Some tests let the backend of a ClientWorld send
 * over a connection; others hand a message straight to the app's socket through Push, which skips
 * the connection. Each test creates its ClientWorld before it touches App.Instance, where most
 * results are read. Work that takes several frames is moved on with RunUntil or RunFrame before it
 * is checked.
 */
using System.Text;
using Backend.Core;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Data;
using Source.Core.Network.Request;
using Source.Core.Network.Socket;
using Source.Data;
using Tests.Backend.Samples;

namespace Tests.Core;

public class PushTests
{
    private static UserData User => App.Instance.Data.User;

    /// <summary>
    /// The JSON becomes the only argument of the event, without attachments. It must parse, or
    /// JToken.Parse throws before the client sees anything, so bad messages here are well-formed
    /// JSON of the wrong shape.
    /// </summary>
    private static void Push(string message) => App.Instance.Socket.Receive(new PushEvent("message", [JToken.Parse(message)], []));

    [Fact]
    public void The_wallet_follows_the_backend_also_over_a_broken_connection()
    {
        using var world = new ClientWorld { Mode = StartUp.Mode.AutoLoadLobby };
        ClientWorld.Start();
        ClientWorld.RunUntil(() => App.Instance.StartUp.IsStarted && App.Instance.Socket.SocketState == PushState.Open);
        world.Backend.Change(User.Id, player => player.Earn(1));
        ClientWorld.RunUntil(() => User.WalletChips == 100_001);

        int connections = 0;
        App.Instance.Socket.SocketConnected += () => connections++;
        world.Backend.CutSockets();
        // The client has to notice the cut before the second Earn, so that this chip is earned
        // while its socket is down. The balance of 100_002 then shows that reconnecting also
        // brings what was missed.
        ClientWorld.RunUntil(() => App.Instance.Socket.SocketState != PushState.Open);
        world.Backend.Change(User.Id, player => player.Earn(1));
        ClientWorld.RunUntil(() => connections == 1 && User.WalletChips == 100_002);
    }

    /// <summary>Some events write the query themselves, and the player's id a second time.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("?EIO=4&transport=websocket&userId=ID")]
    public void A_feature_and_its_player_talk_over_a_socket_of_their_own(string query)
    {
        using var world = new ClientWorld(null, new RaftRace());
        ClientWorld.SignIn();
        var address = ClientWorld.Send<Enter, Entry>(new Enter()).Response!.Socket;
        using var race = new Race(address + query.Replace("ID", User.Id));
        race.Connect(false);
        ClientWorld.RunUntil(() => race.SocketState == PushState.Open);
        race.SendCommand(new { type = "sink" });
        race.SendCommand(new { type = "info" });
        ClientWorld.RunUntil(() => race.Board != null);
        Assert.Equal(4, race.Board!.Count);
        Assert.Contains(race.Board, raft => (string?)raft["userId"] == User.Id);
        // Neither log nor faults get to see the secret.
        race.Close();
        ClientWorld.RunUntil(() => world.CountRequests("socket.io/raft-race") == 1);
    }

    /// <summary>Neither a message that is too long nor a damaged one ends the connection.</summary>
    [Fact]
    public void What_cannot_be_read_is_passed_over()
    {
        var flood = new Flood();
        using var world = new ClientWorld(null, flood);
        ClientWorld.SignIn();
        using var race = new Race(ClientWorld.Send<Enter, Entry>(new Enter()).Response!.Socket);
        int connections = 0;
        race.SocketConnected += () => connections++;
        race.Connect(false);
        ClientWorld.RunUntil(() => race.SocketState == PushState.Open);
        // An empty command is enough to set off the three messages of Flood. Only the last, [5],
        // can fill Board with 5, and a count of 1 shows that no reconnect was needed to get it.
        race.SendCommand(new { });
        ClientWorld.RunUntil(() => race.Board != null);
        Assert.Equal((1, 5), (connections, (int)race.Board![0]));
    }

    private sealed class Flood : IFeature
    {
        public void Register(FeatureHost host)
        {
            // The handler captures the variable, not its value, so it may name river before
            // OpenSocket has returned. It uses river when a command arrives, after the assignment.
            FeatureSocket river = null!;
            river = host.OpenSocket("flood", command =>
            {
                // 17 << 20 makes 17,825,792 spaces, the message that is too long. The packet after
                // it is damaged: a binary event carries its number of attachments before the dash,
                // and here stands a letter.
                river.Send(command.Player.Id, new string(' ', 17 << 20));
                host.Push.Add("flood", command.Player.Id, new Packet("45a-[]", [1]));
                river.Send(command.Player.Id, "[5]"u8.ToArray());
            });
            host.Answer("raft-race/enter", call => new { socket = river.AddressFor(call) });
        }
    }

    private sealed class Entry : BaseResponse
    {
        public string? Socket { get; set; }
    }

    private sealed class Enter() : GenericRequest<Entry>("raft-race/enter");

    /// <summary>
    /// Dispose lets using end the connection even when an assertion fails. A test that closes by
    /// itself runs Close twice, so Close has to bear that.
    /// </summary>
    private sealed class Race(string? address) : BaseSocket(address, "race"), IDisposable
    {
        public JArray? Board { get; private set; }
        protected override void OnBinaryMessageReceived(PushEvent message) => Board = JArray.Parse(Encoding.UTF8.GetString(message.Attachments[0]));
        public void Dispose() => Close();
    }

    [Fact]
    public void A_message_finds_its_parser_by_source_target_and_type()
    {
        using var world = new ClientWorld();
        var (socket, parser) = (App.Instance.Socket, new Listener());
        // The key joins source, target and type with underscores. A message without "s" has an
        // empty source, so user and news give _user_news, while the same news from suite does not
        // reach this parser. A second parser under the key does not displace the first, which
        // still hears its one message.
        socket.AddParser("_user_news", parser);
        socket.AddParser("_user_news", new Listener());
        Push("""{"target":"user","type":"news","payload":1}""");
        Push("""{"s":"suite","target":"user","type":"news"}""");
        Push("""{"s":"suite","target":"user","type":"wallet","payload":{"user":{"wallet":"broken"}}}""");
        Push("5");
        Push("""{"s":"suite","target":"user","type":"payload","payload":{"user":{"level":null,"levelUp":null,"wallet":{"chips":7}},"round":null}}""");
        Assert.Equal(7, User.WalletChips);
        Assert.Equal(1, (int)Assert.Single(parser.Heard)["payload"]!);
    }

    [Fact]
    public void A_member_that_makes_no_sense_costs_only_itself()
    {
        using var world = new ClientWorld();
        ClientWorld.SignIn();
        // A level other than a new player's 1 shows that the unreadable "high" leaves the old
        // value alone, and that the popup falls back to it when newLevel is null.
        User.Level = 4;
        Push("""
            {"s":"suite","target":"user","type":"payload","payload":{"winAmount":"much","round":{"betAmount":[]},"user":{
            "level":"high","levelProgress":0.5,"maxLevel":{},"jackpotJoker":3,"jackpotData":{"jackpots":[{"slug":"a","amount":null},5]},
            "levelUp":{"newLevel":null,"cards":{"newCards":[null,{"amount":"x"}]}},"wallet":{"chips":7,"real":"none"}}}}
            """);
        Assert.Equal((7L, 4, 0.5f, 3), (User.WalletChips, User.Level, User.LevelProgress, User.WalletJoker));
        Assert.Equal(4, Assert.Single(ClientWorld.Scenes.Shown).Parameter!["level"]);
    }

    [Fact]
    public void A_command_waits_for_the_connection()
    {
        using var world = new ClientWorld { Mode = StartUp.Mode.AutoLoadLobby };
        ClientWorld.SignIn();
        App.Instance.Socket.SendCommand(new { hello = 1 });
        Assert.DoesNotContain(world.Lines, line => line.Contains("Command send"));
        App.Instance.Socket.Connect(false);
        ClientWorld.RunUntil(() => world.Lines.Exists(line => line.Contains("Command send") && line.Contains("hello")));
    }

    private sealed class Listener : IMessageParser
    {
        public List<JObject> Heard { get; } = [];
        public void ParseMessage(JObject data) => Heard.Add(data);
    }

    [Fact]
    public void A_win_shows_in_the_wallet_when_the_game_has_shown_it()
    {
        using var world = new ClientWorld();
        var rounds = new List<string>();
        App.Instance.Data.Games.GameRoundWinReceived += win => rounds.Add("win " + win);
        App.Instance.Data.Games.GameRoundBetReceived += bet => rounds.Add("bet " + bet);
        void Round(long? win, long chips) => Push("""{"s":"suite","target":"user","type":"payload","payload":{"user":{"wallet":{"chips":CHIPS}},"round":{"betAmount":5}WIN}}"""
            .Replace("CHIPS", chips.ToString()).Replace("WIN", win == null ? "" : $",\"winAmount\":{win}"));

        Round(null, 95);
        Assert.Equal(95, User.WalletChips);
        // A win is held back for a while, and another win starts the wait anew: after 2 + 2 the
        // wallet still shows 95, though the first win has waited 4. After 0.6 more it goes
        // straight to 600, the newest balance.
        Round(500, 590);
        ClientWorld.RunFrame(2);
        Round(10, 600);
        ClientWorld.RunFrame(2);
        Assert.Equal(95, User.WalletChips);
        ClientWorld.RunFrame(0.6);
        Assert.Equal(600, User.WalletChips);

        // A balance that is newer than a waiting win stays.
        Round(7, 602);
        Round(-1, 597);
        Round(0, 592);
        ClientWorld.RunFrame(3);
        Assert.Equal(592, User.WalletChips);
        // A positive win is reported without its bet: 500, 10 and 7. The rounds with -1 and 0 add
        // no win and together a single bet 5.
        Assert.Equal(["bet 5", "win 500", "win 10", "win 7", "bet 5"], rounds);
    }

    [Theory]
    [InlineData(false, "levelup/scenes/LevelUp")]
    [InlineData(true, "levelup/scenes/MaxLevel")]
    public void A_new_level_is_celebrated(bool isLast, string popup)
    {
        using var world = new ClientWorld();
        Push("""
            {"s":"suite","target":"user","type":"payload","payload":{"user":{"maxLevel":LAST,
            "levelUp":{"newLevel":7,"cards":{"newCards":[{"type":"feature","slug":"shop","bonusPct":5},{"type":"?","amount":9,"diffAbs":3}]}}}}}
            """.Replace("LAST", isLast ? "true" : "false"));
        var (address, parameter) = Assert.Single(ClientWorld.Scenes.Shown);
        var cards = (List<RewardHelper.LevelUpRewardParams>)parameter!["rewardParams"]!;
        Assert.Equal((popup, 7), (address, parameter["level"]));
        // Members that a card lacks become "" or 0, and the unknown type "?" counts as a plain
        // Reward. bonusPct arrives as diffPercentage, diffAbs as difference.
        Assert.Equal([(RewardHelper.RewardType.Feature, "shop", 0L, 0L, 5), (RewardHelper.RewardType.Reward, "", 9L, 3L, 0)],
            cards.Select(card => (card.rewardType, card.slug, card.amount, card.difference, card.diffPercentage)));
    }
}
