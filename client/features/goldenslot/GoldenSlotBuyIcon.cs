using Engine;
using Source.AssetManagement.Assets.Skinable;
using Source.Components.Common;
using Source.Data;

namespace Source.Features.GoldenSlot;

/// <summary>The game for which the player chooses a bet.</summary>
public sealed class GoldenSlotBuyIcon : Component
{
    public RemoteImage? gameIcon;
    public SkinableText? title;

    private Game? _game;

    public Game? Game
    {
        get => _game;
        set
        {
            _game = value;
            Refresh();
        }
    }

    private void Refresh()
    {
        if (Game == null) return;
        _ = gameIcon?.LoadUrl(Game.RoundThumbnailUrl);
        title?.Value = Game.Name;
    }
}
