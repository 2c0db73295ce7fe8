/*
 * Asks the backend for the answers of the feature and event requests, damages them one member at a
 * time and lets the client read the result again. The messages that the socket brought meanwhile
 * are treated the same way. Look runs such a reading and writes what goes wrong into _faults,
 * which has to be empty at the end. The class is a feature of the backend itself, as that gives it
 * the host through which it can play rounds.
 */
using System.Reflection;
using Backend.Core;
using Backend.Features;
using Newtonsoft.Json.Linq;
using Source.Core;
using Source.Core.Network.Request;
using Tests.Core;

namespace Tests.Features;

/// <summary>Whatever the backend tells features, a damaged part of it costs that part. Who asks for something new is tested by that.</summary>
public class DamagedAnswersTests : IFeature
{
    /// <summary>What stands so deep in an answer is one of many things that it tells.</summary>
    private const int Deep = 3;

    /// <summary>
    /// Gathered instead of thrown, so that one run names the damaged places that cause trouble, not
    /// just the first.
    /// </summary>
    private readonly List<string> _faults = [];
    private FeatureHost _host = null!;
    private ClientWorld _world = null!;
    /// <summary>
    /// Counts the requests that got an answer. Without this count a backend that refuses everything
    /// would leave no faults and pass.
    /// </summary>
    private int _sound;

    void IFeature.Register(FeatureHost host) => _host = host;

    [Fact]
    public void A_damaged_part_costs_itself()
    {
        using var world = _world = new ClientWorld(null, this) { Mode = StartUp.Mode.AwakeAfterStartup };
        // Let finds the player by the client's user id, so the client starts once before level and
        // jokers are given, and again with the features added.
        Start();
        Let(player =>
        {
            player.Reach(200);
            _host.Goods.Book(player, [Reward.Jokers(500)]);
        });
        world.Features.AddRange(AppScene.Features);
        Start();
        ClientWorld.RunUntilConnected();
        var news = new List<JObject>();
        App.Instance.Socket.MessageReceived += news.Add;
        // Some of them win, as all kinds of news need it.
        for (int round = 0; round < 60; round++) Let(player => Play(player, round % 3 == 0 ? 20_000 : 0));
        world.Listen(() => ClientWorld.RunFrame(3));

        foreach (var request in typeof(App).Assembly.GetTypes().Where(IsOfFeature)) SweepAnswer(request);
        Assert.True(_sound > 60, "The backend refuses nearly everything.");
        App.Instance.Socket.MessageReceived -= news.Add;
        Assert.True(news.Count > 60, "The backend tells nothing.");
        // One message of a kind is enough, told apart by "s", type and event. Only places inside
        // the payload are damaged, not the envelope around it.
        foreach (var message in news.DistinctBy(message => $"{message["s"]} {message["type"]} {message["payload"]?["event"]}").ToList())
            foreach (var (place, damaged) in DamageTests.DamageEachMember(message))
                if (place.StartsWith("payload.")) Look($"{message["type"]} {place}", () => App.Instance.Socket.Handle(damaged));
        Assert.Empty(_faults);
    }

    private static void Start()
    {
        ClientWorld.Start();
        ClientWorld.RunUntilStarted();
    }

    private void Let(Action<Player> happen) => _world.Backend.Change(App.Instance.UserId, happen);

    private void Play(Player player, long win)
    {
        var round = new SlotRound(player, _host.Feature<Games>().All.First(), 1000) { Win = win };
        _host.TellStart(round);
        _host.TellRound(round);
    }

    /// <summary>
    /// Abstract and open generic types are left out, as reflection could not construct them.
    /// </summary>
    private static bool IsOfFeature(Type type) =>
        type is { IsAbstract: false, IsGenericType: false, Namespace: { } room } && type.IsAssignableTo(typeof(BaseRequest))
            && (room.StartsWith("Source.Events") || room.StartsWith("Source.Features"));

    private void SweepAnswer(Type request)
    {
        // What the backend can't understand it refuses.
        var made = request.GetConstructors().MinBy(constructor => constructor.GetParameters().Length)!;
        // An object can't be made up here, so such a request is skipped; strings become empty and
        // values their default, such as 0 or false.
        if (made.GetParameters().Any(wish => wish.ParameterType is { IsValueType: false } type && type != typeof(string))) return;
        var wishes = made.GetParameters().Select(wish => wish.ParameterType == typeof(string) ? "" : Activator.CreateInstance(wish.ParameterType)).ToArray();
        // Climbs to the first generic base, whose type argument is the answer type that Sweep
        // needs. A request without a generic base would end in an exception here.
        var kind = request;
        while (!kind.IsGenericType) kind = kind.BaseType!;
        GetType().GetMethod(nameof(Sweep), BindingFlags.Instance | BindingFlags.NonPublic)!.MakeGenericMethod(kind.GenericTypeArguments).Invoke(this, [() => made.Invoke(wishes)]);
    }

    private void Sweep<TAnswer>(Func<object> make) where TAnswer : BaseResponse
    {
        GenericRequest<TAnswer> asked = null!;
        // No answer means refused: the request is neither counted nor damaged.
        if (ClientWorld.Await(BaseRequest.SendUnaskedAsync(() => (asked = (GenericRequest<TAnswer>)make()).ForceRequestAsync())) == null) return;
        _sound++;
        foreach (var (place, damaged) in DamageTests.DamageEachMember(asked.ObjectResponse!))
            Look($"{asked.Path} {place}", () =>
            {
                // A fresh request for each damage, so that nothing read from the one before
                // remains. Losing the whole answer is accepted for a place like "a.b", but is a
                // fault from three parts on, like "a.b.c".
                var request = (GenericRequest<TAnswer>)make();
                request.SetRawJson(damaged.ToString());
                if (request.GetFinalizedResponse() is { } answer) request.SetResponse(answer);
                else if (place.Split('.').Length >= Deep) _faults.Add($"{asked.Path} {place}: the answer is lost");
            });
    }

    /// <summary>Also at what comes of it in the next frame.</summary>
    private void Look(string what, Action read)
    {
        // Forgets earlier lines first, so that a failure is put down to the place that caused it.
        ClientWorld.ForgetLines();
        try
        {
            read();
            ClientWorld.RunFrame();
            _faults.AddRange(_world.Failures.Take(1).Select(line => $"{what}: {line}"));
        }
        catch (Exception e)
        {
            _faults.Add($"{what}: {e}");
        }
    }
}
