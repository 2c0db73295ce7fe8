using Backend.Core;

namespace Tests;

internal static class PlayerLevels
{
    /// <summary>Gives him the bets that a level takes.</summary>
    public static void Reach(this Player player, int level)
    {
        while (player.Level < level) player.Advance(Levels.Cost(player.Level));
    }
}
