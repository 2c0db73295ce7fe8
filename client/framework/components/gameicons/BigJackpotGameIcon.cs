using Source.Components.Common;
using Source.Data;

namespace Source.Components.GameIcons;

/// <summary>The tall icon of a game with three jackpots.</summary>
public class BigJackpotGameIcon : GameIcon
{
    public JackpotLabel? superLabel, turboLabel, megaLabel;
    public RemoteImage? background;

    public override string? IconUrl => Game?.ForegroundTowerThumbnailUrl;

    public override List<string>? GetOverlaysTemplateAddresses(Game game) => null;

    protected override void ContentLoaded()
    {
        _ = background?.LoadUrl(Game!.BackgroundTowerThumbnailUrl);
        foreach (var (label, jackpot) in new[] { superLabel, turboLabel, megaLabel }.Zip(Game!.JackpotsAsListed)) label?.Init(jackpot);
    }
}
