using Engine;
using Source.Components.SwitchView;
using Source.Core.Teasers;
using Source.Events.Competition2Shared;

namespace Tests.Features;

/// <summary>A player with a race's panel open, as it stands beside a game.</summary>
public sealed class RaceWorld<T> : IDisposable where T : DefaultGameTeaser
{
    private readonly Func<CompetitionSocket> _service;

    public RaceWorld(Type race, Func<CompetitionSocket> service, string panel, Action<PlayerWorld>? before = null)
    {
        _service = service;
        World = new PlayerWorld(level: 3, race);
        before?.Invoke(World);
        Panel = SceneFiles.Instantiate(panel, new SceneObject("panel")).GetComponent<T>()!;
        Panel.Activate();
    }

    public PlayerWorld World { get; }
    public T Panel { get; }
    public long Chips => World.Chips;

    /// <summary>Lets time pass at the backend, too, and plays a round in each second if wanted.</summary>
    public void Ride(Func<bool> until, long bet = 0)
    {
        int frames = 0;
        PlayerWorld.RunUntil(() =>
        {
            if (World.PassTime(_service()) && bet > 0 && ++frames % 10 == 0) World.Bet(bet);
            return until();
        });
    }

    /// <summary>Waits for a view. Then the line is cut: wherever that happens, the race has to be found where it stands.</summary>
    /// <param name="away">So many seconds pass before it is back.</param>
    public void Expect(SwitchViewController? view, long bet = 0, double away = 0)
    {
        Ride(() => view!.IsActive, bet);
        World.Client.Backend.CutSockets();
        PlayerWorld.RunUntil(() => _service().SocketState != PushState.Open);
        World.Client.Clock.Advance(TimeSpan.FromSeconds(away));
        PlayerWorld.RunUntil(() => _service().SocketState == PushState.Open);
    }

    public void Dispose() => World.Dispose();
}
