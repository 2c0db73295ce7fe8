/*
 * Adds a background picture to the base icon's load and, once loading has ended, hands the game's
 * listed jackpots to three labels.
 */
namespace Source.Components.GameIcons;

/// <summary>The tall icon of a game with three jackpots.</summary>
public class BigJackpotGameIcon : GameIcon
{
    public JackpotLabel? superLabel, turboLabel, megaLabel;
    public RemoteImage? background;

    public override string? IconUrl => Game?.ForegroundTowerThumbnailUrl;

    public override List<string>? GetOverlaysTemplateAddresses(Game game) => null;

    // Both pictures appear as one.
    protected override Task LoadPicturesAsync(Game game) =>
        Task.WhenAll(base.LoadPicturesAsync(game), background?.LoadUrl(game.BackgroundTowerThumbnailUrl) ?? Task.CompletedTask);

    protected override void ContentLoaded()
    {
        // Pairs go by position and stop at the shorter list: with two jackpots, megaLabel is left
        // uninitialized.
        foreach (var (label, jackpot) in new[] { superLabel, turboLabel, megaLabel }.Zip(Game!.JackpotsAsListed)) label?.Init(jackpot);
    }
}
