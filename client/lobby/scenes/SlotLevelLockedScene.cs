using System.Globalization;

namespace Source.Features.Lobby.Scenes;

/// <summary>The game opens at a higher level of the player.</summary>
public sealed class SlotLevelLockedScene : LockedGameScene
{
    public SkinableText? lockLevel;
    public LocalizedText? levelNeeded;

    protected override void ShowLevel(int minLevel)
    {
        var level = minLevel.ToString(CultureInfo.InvariantCulture);
        lockLevel?.Value = level;
        levelNeeded?.SetReplacements("levelnumber", level, "", "");
    }
}
