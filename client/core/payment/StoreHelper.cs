using System.Globalization;
using static Source.Core.Config;

namespace Source.Core.Payment;

/// <summary>The backend knows prices, stores know products: this turns a price tier (299) into the product of the running store and back.</summary>
public static class StoreHelper
{
    private const string Offer = "offer";

    public static string GetProductIdentifier(int pricePoint, bool isOffer)
    {
        if (pricePoint != 0) return GetProductIdentifier(pricePoint.ToString(CultureInfo.InvariantCulture), isOffer);
        Log.Error("GetProductIdentifier - pricePoint is 0", "payment");
        return "";
    }

    public static string GetProductIdentifier(string productIdentifier, bool isOffer)
    {
        var config = App.Instance.Config;
        return Name(isOffer ? $"{Offer}_{productIdentifier}" : productIdentifier, config.TargetStore, config.AppBundleId, Device.RunningOnIphone, GetIosProductExtension());
    }

    public static int GetPriceTier(string productIdentifier, bool isOffer) =>
        TierOf(productIdentifier, isOffer, App.Instance.Config.TargetStore, App.Instance.Config.AppBundleId);

    /// <summary>Most editions sell their second set of products on the iPhone.</summary>
    public static string GetIosProductExtension() => IosExtension(Device.RunningOnIphone, App.Instance.Config.AppBundle);

    internal static string Name(string tier, VendorStore store, string package, bool isIphone, string iosExtension) =>
        isIphone ? $"{tier}{iosExtension}_appstore_{package.Split('.')[2]}" : store switch
        {
            VendorStore.Google => tier + "_playstore",
            VendorStore.Amazon => $"{package}.{tier}_amazon_appstore",
            VendorStore.Huawai => tier + "_huawei",
            VendorStore.Windows => tier + "_windows",
            _ => tier,
        };

    internal static int TierOf(string product, bool isOffer, VendorStore store, string package)
    {
        if (store == VendorStore.Amazon) product = product.Length > package.Length ? product[(package.Length + 1)..] : "";
        var parts = product.Split('_');
        return (isOffer && parts is [Offer, var tier, ..] ? tier : parts[0]).ToInt();
    }

    internal static string IosExtension(bool isIphone, BundleName edition) =>
        isIphone && edition is not (BundleName.Tarnby or BundleName.Ostrel or BundleName.Velmoor777 or BundleName.Mirevale) ? "_2" : "";
}
