using Source.Network.Endpoints.Offers;

namespace Source.Core;

/// <summary>Tells the backend what may justify an offer; what it makes of that is its own affair.</summary>
public class OfferManager
{
    private Func<bool>? _isAwaited;

    /// <summary>Whether the player has tapped for an offer and waits for it where he did; true once for each tap.</summary>
    public bool TakeTap()
    {
        bool isAwaited = _isAwaited?.Invoke() == true;
        _isAwaited = null;
        return isAwaited;
    }

    /// <param name="slug">Which one the player has tapped for; none when nobody asked.</param>
    public void Trigger(string? slug, bool forceOffer, string? triggerZone, string? triggerAction, string? source)
    {
        bool globalDelay = !forceOffer;
        if (slug != null) _isAwaited = Conductor.Here();
        Log.Print($"Trigger offer with Slug: {slug} GlobalDelay: {globalDelay} Zone:{triggerZone} Action:{triggerAction} Source:{source}", "offer");
        _ = new OffersTriggerRequest(slug, globalDelay, triggerZone, triggerAction, source).RequestAsync();
    }

    /// <summary>The flag goes to the backend as it is: true asks it to keep its delay between offers.</summary>
    public void Trigger(bool forceOffer, string? triggerZone, string? triggerAction, string? source) =>
        Trigger(null, !forceOffer, triggerZone, triggerAction, source);

    public void TriggerWebOffer(string url) =>
        App.Instance.Scenes.ShowOverlayScene("weblayer/WebLayerScene", new SceneParameter("url", url));
}
