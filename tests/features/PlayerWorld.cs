using Backend.Core;
using Backend.Features;
using Engine;
using Newtonsoft.Json.Linq;
using Source.Components.Touch;
using Source.Core;
using Source.Core.SceneManagement;
using Tests.Core;
using Tests.Play;
using CompetitionSocket = Source.Events.Competition2Shared.CompetitionSocket;

namespace Tests.Features;

/// <summary>A client with the real screens whose player has the level and the bets that a test gives him.</summary>
public sealed class PlayerWorld : IFeature, IDisposable
{
    private FeatureHost _host = null!;

    public PlayerWorld(int level, params Type[] features)
    {
        Client = new ClientWorld(PlayWorld.ReadLayouts(), this) { Mode = StartUp.Mode.AutoLoadLobby };
        Client.Features.AddRange(features);
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
        Client.Backend.Change(App.Instance.UserId, player => player.Reach(level));
        Refresh();
        // What the backend tells before somebody listens is not told again.
        RunUntil(() => App.Instance.Data.User.Level >= level && App.Instance.Socket.SocketState == PushState.Open);
    }

    public ClientWorld Client { get; }
    public FaultSwitch Faults => Client.Backend.Faults;
    public long Chips => Client.Backend.FindPlayer(App.Instance.UserId)!.Chips;

    public void Register(FeatureHost host) => _host = host;

    /// <summary>Lets something happen to the player at the backend.</summary>
    public void Let(Action<FeatureHost, Player> happen) => Client.Backend.Change(App.Instance.UserId, player => happen(_host, player));

    /// <summary>Plays one round, with the outcome that matters here.</summary>
    public void Bet(long chips, long win = 0) => Let((host, player) =>
    {
        var round = new SlotRound(player, host.Feature<Games>().All.First(), chips) { Win = win };
        host.TellStart(round);
        host.TellRound(round);
    });

    public void Give(params Reward[] rewards) => Client.Backend.Change(App.Instance.UserId, player => _host.Goods.Book(player, rewards));

    /// <summary>Lets a moment pass at the backend of a race, unless the client has yet to hear where he stands in it: no view may be missed.</summary>
    /// <returns>Whether it has passed.</returns>
    public bool PassTime(CompetitionSocket? race)
    {
        if (race?.SocketState is not (null or PushState.Closed))
        {
            var phase = Client.Backend.Recall<Ride>(App.Instance.UserId, race.SocketUri!.Segments[2].Trim('/'))?.Phase ?? RacePhase.Free;
            bool isKnown = phase == RacePhase.Preparing ? race.FixedRoundEndTime > App.Instance.Data.ServerTime : (int)phase == (int)race.Status;
            if (race.SocketState != PushState.Open || !isKnown) return false;
        }
        Client.Clock.Advance(TimeSpan.FromSeconds(0.1));
        return true;
    }

    public void Advance(double minutes) => Client.Clock.Advance(TimeSpan.FromMinutes(minutes));

    /// <summary>Sends a request whose answer is made before something else happens to the player, and comes only after it.</summary>
    public void Overtake(string path, Action ask, Action happen)
    {
        // An identical one on its way would swallow it.
        RunUntil(() => !App.Instance.Api.IsBusy);
        using (var answer = new HeldAnswer(Client.Backend, path))
        {
            ask();
            RunUntil(() => answer.IsMade);
            happen();
        }
        RunUntil(() => !App.Instance.Api.IsBusy);
    }

    /// <summary>Waits until all has come that was pushed so far: when it is late, it replaces what a newer answer tells. No time passes meanwhile.</summary>
    public void HearAll()
    {
        const string mark = "mark";
        bool isHeard = false;
        var (socket, player) = (App.Instance.Socket, App.Instance.UserId);
        if (socket.SocketState != PushState.Open) return;
        socket.MessageReceived += Listen;
        _host.After(TimeSpan.Zero, () => _host.Push.Send(player, "test", mark, new { }));
        Client.Clock.Advance(TimeSpan.Zero);
        ClientWorld.RunUntil(() => isHeard || socket.SocketState != PushState.Open, 0);
        socket.MessageReceived -= Listen;

        void Listen(JObject message) => isHeard |= (string?)message["type"] == mark;
    }

    /// <summary>Gets the next heartbeat at once.</summary>
    public void Refresh()
    {
        HearAll();
        // An identical one on its way would swallow it.
        RunUntil(() => !App.Instance.Api.IsBusy);
        ClientWorld.Await(App.Instance.Session.LoadSessionDataAsync());
    }

    /// <summary>News of others are lost on a player who has just come in.</summary>
    public static void ComeToRest()
    {
        for (int i = 0; i < 20; i++) ClientWorld.RunFrame(0.1);
    }

    /// <summary>The screen, once it is open.</summary>
    public static T Wait<T>() where T : SceneController
    {
        RunUntil(() => ClientWorld.FindScreen<T>() != null);
        ClientWorld.RunFrame(0.05);
        return ClientWorld.FindScreen<T>()!;
    }

    public static void WaitForEnd<T>() where T : SceneController => RunUntil(() => ClientWorld.FindScreen<T>() == null);

    public static void RunUntil(Func<bool> condition) => ClientWorld.RunUntil(condition, 0.1);

    /// <summary>A button of a screen, or of a part of it, that asks the backend.</summary>
    public static AskButton Button(Component part, string name) =>
        part.SceneObject.GetComponentsInChildren<AskButton>(includeInactive: true).Single(button => button.SceneObject.Name == name);

    public void Dispose() => Client.Dispose();
}
