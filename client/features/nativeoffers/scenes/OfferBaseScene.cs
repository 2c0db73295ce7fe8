/*
 * Builds the screen of one offer from the bundle that its template names. Initialize starts the
 * loading and reports the impression without waiting for it; LoadAsync copies the prefab into the
 * canvas, and SetUp fills it. From the end of SetUp on, the payment's Success event closes the
 * scene. The handler is removed both on a close request and on destruction.
 */
using Newtonsoft.Json;
using Source.AssetManagement.DLC;
using Source.Core.Payment;
using Source.Features.NativeOffers.Components;
using Source.Features.NativeOffers.Network.Requests;
using Source.Features.NativeOffers.Network.Responses;

namespace Source.Features.NativeOffers.Scenes;

/// <summary>Shows one offer in the look that it names, and closes when it runs out or anything was bought.</summary>
public sealed class OfferBaseScene : SceneController
{
    private const string Tag = "offer";

    public override void Initialize(SceneParameter parameter)
    {
        if (parameter.GetValueOrDefault("data") is not NativeOfferResponse offer)
        {
            CloseScene();
            return;
        }
        Log.Print(JsonConvert.SerializeObject(offer), Tag);
        _ = LoadAsync(offer);
        _ = new TrackOfferImpressionRequest(offer.UniqueOfferSetId).RequestAsync();
    }

    private async Task LoadAsync(NativeOfferResponse offer)
    {
        var bundle = await DLCManager.GetAssetBundleAsync(offer.TemplateAddress);
        try
        {
            // The scene may have been closed or destroyed during the await. The finally block
            // releases the bundle on this way out, too.
            if (!this.IsAlive() || IsClosing) return;
            if (bundle?.LoadAsset<SceneObject>("offer_prefab") is { } template) SetUp(template.Copy(Canvas!.SceneObject).GetComponent<OfferPrefab>()!, offer);
            else CloseScene();
        }
        catch (Exception e)
        {
            Log.Print(JsonConvert.SerializeObject(offer), Tag);
            Log.Error($"NativeOffer error while setting offer data: {offer.TemplateSlug}_{offer.TemplateTheme}: {e}", Tag);
            CloseScene();
        }
        finally
        {
            if (bundle != null) DLCManager.ReleaseBundle(bundle);
        }
    }

    private void SetUp(OfferPrefab look, NativeOfferResponse offer)
    {
        var points = offer.PricePoints!;
        // The point with the highest total speaks for the whole offer: of 10, 40 and 25 the parts
        // of the 40 are shown.
        var best = points.Select(point => point.Multipliers!).MaxBy(multipliers => multipliers.Total)!;
        look.multipliers!.IsVisible = best.Total > 0;
        if (best.Total > 0) look.multipliers.Initialize(best);
        // The first point with an expiry, in the order received, sets the clock for all.
        var expiring = points.Find(point => point.Multipliers!.HasExpire);
        look.offerTime!.SetVisibility = expiring != null;
        if (expiring != null) look.offerTime.Initialize(expiring.Multipliers!.ExpireValue, CloseScene);
        // The loop below pairs both lists by index, so they must be equally long.
        if (look.pricePoints.Count != points.Count)
        {
            Log.Error("Offer template pricePoints do not match server count! " + offer.TemplateTheme, Tag);
            CloseScene();
            return;
        }
        long largest = points.Max(point => point.Primary!.ToReward().Amount);
        // Main goods of 100, 500 and 500 give the indices 0, 1 and 1.
        for (int i = 0; i < points.Count; i++)
            look.pricePoints[i].Initialize(points[i], points.Count == 1 || points[i].Primary!.ToReward().Amount == largest ? 1 : 0);
        App.Instance.Payment.LoadProducts(points.Select(point => (point.PriceMobile, true)), null, null);
        App.Instance.Payment.Success += OnPurchased;
    }

    private void OnPurchased(StoreProduct product) => CloseScene();

    protected override void OnRequestCloseScene()
    {
        // Removing a handler that was never added does nothing, so this also works if SetUp did
        // not get to its end, and OnDestroy may repeat it.
        App.Instance.Payment.Success -= OnPurchased;
        base.OnRequestCloseScene();
    }

    protected override void OnDestroy()
    {
        // Covers a scene that is destroyed without a close request, and an app instance that is
        // already gone.
        App.Instance?.Payment.Success -= OnPurchased;
        base.OnDestroy();
    }
}
