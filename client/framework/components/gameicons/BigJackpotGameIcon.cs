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
        // The list's order depends on where it came from; the largest is always the mega jackpot.
        var jackpots = Game!.Jackpots.OrderByDescending(jackpot => jackpot.Amount).ToArray();
        foreach (var (label, jackpot) in new[] { megaLabel, superLabel, turboLabel }.Zip(jackpots)) label?.Init(jackpot);
    }
}
