using Backend.Core;

namespace Backend.Features;

/// <summary>Chips for guests who make an account of their own. Once a week a guest with something to lose is offered more.</summary>
public sealed class SignUpBonus : IFeature
{
    private const long Chips = 1_000_000;
    private const int Extra = 500_000, FirstLevel = 3;

    private static readonly TimeSpan Pause = TimeSpan.FromDays(7), Absence = TimeSpan.FromMinutes(5);

    private readonly Dictionary<string, DateTimeOffset> _lastSeen = [];
    private FeatureHost _host = null!;

    public void Register(FeatureHost host)
    {
        _host = host;
        host.WritingHeartbeat += (call, heartbeat) =>
        {
            // Only when he comes back: nobody wants to be asked during a game.
            var isBack = _lastSeen.GetValueOrDefault(call.Player.Id) < _host.Now - Absence;
            _lastSeen[call.Player.Id] = _host.Now;
            if (isBack && call.Player is { IsGuest: true, Level: >= FirstLevel } && !(Invited(call.Player) is { } last && _host.Due(last + Pause, Pause) > _host.Now))
            {
                _host.Players.Remember(call.Player, nameof(SignUpBonus), new Memory(_host.Now));
                heartbeat["signUpReminder"] = Json.ToNode(new { chips = Extra });
            }
            heartbeat["signUpExtra"] = ExtraFor(call.Player);
        };
    }

    public void Pay(Player player) => player.Earn(Chips + ExtraFor(player));

    /// <summary>What he was promised once holds whenever he signs up.</summary>
    private int ExtraFor(Player player) => Invited(player) == null ? 0 : Extra;

    private DateTimeOffset? Invited(Player player) => _host.Players.Recall<Memory>(player, nameof(SignUpBonus))?.Invited;

    private sealed record Memory(DateTimeOffset Invited);
}
