using System.Numerics;
using Source.Events.MegaFlashWin.Network;

namespace Source.Events.MegaFlashWin.Components;

/// <summary>All games of the storm together; when there are many, they drift past.</summary>
public sealed class BuyViewBundle : BuyView
{
    /// <summary>As many stand side by side.</summary>
    private const int GamesInView = 3;

    public SkinableText? priceBundle;

    /// <summary>Units a second.</summary>
    public int scrollSpeed = 50;
    public ScrollView? scrollRect;
    public RemoteImage? slotIconPrefab;

    private int _availableGames;

    public override void Setup(Game game)
    {
        base.Setup(game);
        priceBundle?.Value = Price(Storm.BundleJokerPrice);
        SetPeriod(timeBundle, new Week());
        var games = Storm.AvailableGames;
        _availableGames = games.Count;
        // Twice, so that the row can begin anew before its end is seen.
        if (_availableGames > GamesInView) games = [.. games, .. games];
        foreach (var other in games)
        {
            var icon = slotIconPrefab!.Copy(scrollRect!.Content!.SceneObject);
            icon.SceneObject.SetActive(true);
            _ = icon.LoadUrl(other.RoundThumbnailUrl);
        }
        scrollRect!.Enabled = _availableGames > GamesInView;
    }

    public void BuyBundle() => Buy(new UnlockBundleRequest(UnlockRequest.PaymentType.Joker), Storm.BundleJokerPrice, "Bundle");

    protected override void OnFrame()
    {
        if (scrollRect is not { Enabled: true, Content: { } row } || scrollRect.IsDragging) return;
        if (scrollRect.Velocity.Length() < scrollSpeed) scrollRect.Velocity = new Vector2(scrollRect.Velocity.X < 0 ? -scrollSpeed : scrollSpeed, 0);
        // Half a row further stands the same game.
        float half = row.Rect.Width / 2;
        if (half <= 0) return;
        float place = row.AnchoredPosition.X;
        if (place > 0) row.AnchoredPosition = new Vector2(place - half, row.AnchoredPosition.Y);
        else if (place < -half) row.AnchoredPosition = new Vector2(place + half, row.AnchoredPosition.Y);
    }
}
