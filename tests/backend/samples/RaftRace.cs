/*
 * Runs races of two minutes back to back, in which each bet moves the player's raft. A round or
 * the command "info" makes Show send his raft and three companions, the farthest first. No timer
 * ends a race: a stored Raft simply stops counting when Start moves on.
 */
using Backend.Core;

namespace Tests.Backend.Samples;

/// <summary>A race over a socket of its own, with company: a raft gets as far as its player bets within two minutes.</summary>
public sealed class RaftRace : IFeature
{
    private static readonly TimeSpan Length = TimeSpan.FromMinutes(2);

    public void Register(FeatureHost host)
    {
        const string name = "raft-race";
        // Declared before it is assigned, because the socket's own handler sends through it by way
        // of Show.
        FeatureSocket river = null!;
        river = host.OpenSocket(name, command =>
        {
            if (command.Text("type") != "info") throw new Refusal(Refusal.BadRequest, "Nobody here does that.");
            Show(command.Player);
        });
        host.Answer("raft-race/enter", call => new { socket = river.AddressFor(call) });
        host.RoundPlayed += round =>
        {
            host.Players.Remember(round.Player, name, new Raft(Start(), Way(round.Player) + round.Bet));
            Show(round.Player);
        };

        void Show(Player player) => river.Send(player.Id, Json.WriteBytes(host.Company.Pick($"{name}/{Start():O}", 3)
            .Select(who => new { userId = who.Id, way = host.Company.Score(who, Start(), host.Now, pace: 5000) })
            .Append(new { userId = player.Id, way = Way(player) })
            .OrderByDescending(raft => raft.way)));
        // Rounds down to a full two minutes: 12:03:30 belongs to the race of 12:02:00.
        DateTimeOffset Start() => new(host.Now.UtcTicks - host.Now.UtcTicks % Length.Ticks, TimeSpan.Zero);
        long Way(Player player) => host.Players.Recall<Raft>(player, name) is { } raft && raft.Race == Start() ? raft.Way : 0;
    }

    private sealed record Raft(DateTimeOffset Race, long Way);
}
