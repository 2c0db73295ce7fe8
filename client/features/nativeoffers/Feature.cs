/*
 * Takes offers from the socket or from a tap and brings them to the screen. ParseMessage and
 * OpenOffer meet in Open, which drops incomplete offers. ShowAsync then preloads the bundle with
 * the offer's look and only afterwards asks for the popup, handing the offer on as the scene
 * parameter "data".
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Source.AssetManagement.DLC;
using Source.Core.Network.Socket;
using Source.Features.NativeOffers.Network.Responses;

namespace Source.Features.NativeOffers;

/// <summary>Shows offers that the backend makes for this player, once their look is on the device.</summary>
public sealed class Feature() : BaseFeature<Feature>("nativeoffers"), IMessageParser
{
    public const string SocketMatcher = "suite_user_offer";
    private const string Tag = "offer", Address = "nativeoffers/OfferScene";

    protected override Task InitializeAsync()
    {
        App.Instance.Socket.AddParser(SocketMatcher, this);
        return Task.CompletedTask;
    }

    public void ParseMessage(JObject data)
    {
        // Messages for the web and those without a payload are dropped silently.
        if (data["device"]?.ToString() == "web" || data["payload"] is not { } payload) return;
        NativeOfferResponse? offer;
        try
        {
            offer = JsonConvert.DeserializeObject<NativeOfferResponse>(payload.ToString());
        }
        catch (JsonException e)
        {
            Log.Error(e.Message, Tag);
            return;
        }
        // TakeTap is asked only when payment is initialized; before that a pushed offer is
        // dropped, not kept for later.
        if (App.Instance.Payment.IsInitialized) Open(offer, isWanted: App.Instance.Offer.TakeTap());
    }

    /// <summary>The player has tapped on it, wherever he is.</summary>
    public void OpenOffer(NativeOfferResponse? data) => Open(data, isWanted: true);

    private static void Open(NativeOfferResponse? data, bool isWanted)
    {
        if (data == null || !ValidateOfferData(data)) return;
        Log.Print($"Received Offer: {data.OfferName} Template: {data.TemplateSlug}/{data.TemplateTheme}", Tag);
        _ = ShowAsync(data, isWanted);
    }

    private static async Task ShowAsync(NativeOfferResponse offer, bool isWanted)
    {
        // The app can go away while the bundle loads, so it is checked after the await.
        if (!await DLCManager.PreloadAssetBundleAsync(offer.TemplateAddress) || !App.Instance.IsAlive()) return;
        var parameter = new SceneParameter("data", offer);
        // A wanted offer is queued without a look at its time. An unasked one carries IsOpen as a
        // condition, and there a single expired price point out of three is enough for false,
        // while points without an expiry don't count against it.
        if (isWanted) App.Instance.Scenes.QueuePopupScene(Address, parameter);
        else App.Instance.Scenes.Conductor.Suggest(Unasked.Offer, Address, parameter, () => IsOpen(offer));
    }

    /// <summary>One that has run out while the player was busy would close as soon as it opens.</summary>
    private static bool IsOpen(NativeOfferResponse offer) => offer.PricePoints!.TrueForAll(point =>
        point.Multipliers is not { HasExpire: true } time || UnixTime.ToDateTime((int)time.ExpireValue) > App.Instance.Data.ServerTime);

    /// <summary>
    /// Missing and empty texts both become "null", so one search finds a gap and the breadcrumb
    /// shows where it is. IsOpen and the scene use PricePoints without a null check because of this
    /// test.
    /// </summary>
    private static bool ValidateOfferData(NativeOfferResponse od)
    {
        static string Named(string? value) => string.IsNullOrEmpty(value) ? "null" : value;
        var properties = new Dictionary<string, object?>
        {
            ["OfferName"] = Named(od.OfferName), ["PriceFormat"] = Named(od.PriceFormat), ["TemplateSlug"] = Named(od.TemplateSlug),
            ["TemplateTheme"] = Named(od.TemplateTheme), ["UniqueOfferSetId"] = Named(od.UniqueOfferSetId), ["PricePoints"] = od.PricePoints == null ? "null" : "not null",
        };
        if (!properties.ContainsValue("null")) return true;
        Log.Breadcrumb("Missing Offer Properties!", properties);
        Log.Error("Not all offer properties set! (See previous Breadcrumb)", Tag);
        return false;
    }
}
