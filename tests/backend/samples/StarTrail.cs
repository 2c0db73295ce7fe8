/*
 * Counts each player's rounds while the event runs, pushes a message at every tenth, and pays a
 * prize for thirty, either on request or when the event ends. The Progress note is the only state,
 * and forgetting it keeps the same rounds from paying twice.
 */
using Backend.Core;

namespace Tests.Backend.Samples;

/// <summary>Progress by rounds: every tenth one lights a star, and three stars are a prize.</summary>
public sealed class StarTrail : IFeature
{
    private const int RoundsForAStar = 10, Stars = 3;

    public void Register(FeatureHost host)
    {
        const string name = "star-trail";
        var trail = host.TakeTurns(name, _ => new { stars = Stars });
        host.RoundPlayed += round =>
        {
            if (!trail.IsRunning) return;
            var rounds = Rounds(round.Player) + 1;
            host.Players.Remember(round.Player, name, new Progress(rounds));
            if (rounds % RoundsForAStar == 0) host.Push.Send(round.Player.Id, "suite", name, new { stars = rounds / RoundsForAStar });
        };
        host.Answer("star-trail/collect", call =>
        {
            trail.Require();
            if (Rounds(call.Player) < RoundsForAStar * Stars) throw new Refusal(Refusal.NotAllowed, "Some stars are dark yet.");
            // The count starts again from zero, so thirty more rounds in the same event earn
            // another prize.
            host.Players.Forget(name, call.Player);
            return new { reward = Pay(call.Player) };
        });
        trail.Ended += () =>
        {
            // Pays those who had their stars but did not collect. Then all notes go, so the next
            // event starts from zero.
            foreach (var (player, progress) in host.Players.RecallAll<Progress>(name))
                if (progress.Rounds >= RoundsForAStar * Stars) Pay(player);
            host.Players.Forget(name);
        };

        int Rounds(Player player) => host.Players.Recall<Progress>(player, name)?.Rounds ?? 0;
        Reward Pay(Player player)
        {
            var prize = host.Goods.Offer(new Reward("golden-star-booster", 20), Reward.Chips(7000));
            host.Goods.Book(player, prize);
            return prize;
        }
    }

    private sealed record Progress(int Rounds);
}
