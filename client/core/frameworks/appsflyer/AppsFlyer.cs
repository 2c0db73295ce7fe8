/*
 * Passes named events and their text parameters to the service behind OutsideServices.Attribution.
 * Creating the client starts that service with the developer key from the runtime settings, so
 * App.Instance and its settings have to exist by then. After that each call of Track names the
 * player and sends one event. The nested constants are names for the keys of the dictionary that
 * Track takes.
 */
namespace Source.Core.Frameworks.AppsFlyer;

/// <summary>The attribution client: tells where players come from and what they come to.</summary>
public sealed class AppsFlyer
{
    /// <summary>
    /// Taken once, when the client is created: a service put into OutsideServices later does not
    /// reach this object.
    /// </summary>
    private readonly IAttributionService _service = OutsideServices.Attribution;

    /// <summary>
    /// The field above is filled before this body runs, so the service is there to be started.
    /// </summary>
    public AppsFlyer() => _service.Start(App.Instance.runtimeFrameworkSettings.appsFlyerAppDevKey);

    public void Track(string eventName, Dictionary<string, string> parameters)
    {
        // The id is read anew for every event and set before the event goes out, so an event after
        // a change of account is sent under the new player.
        _service.SetCustomerUserId(App.Instance.UserId);
        _service.SendEvent(eventName, parameters);
    }

    /// <summary>The names that the service knows.</summary>
    public static class Parameter
    {
        public const string ParamContent = "af_content", ParamAchievementId = "af_achievement_id", ParamLevel = "af_level", ParamScore = "af_score",
            ParamSuccess = "af_success", ParamPrice = "af_price", ParamContentType = "af_content_type", ParamContentId = "af_content_id",
            ParamContentList = "af_content_list", ParamCurrency = "af_currency", ParamQuantity = "af_quantity",
            ParamRegistrationMethod = "af_registration_method", ParamPaymentInfoAvailable = "af_payment_info_available",
            ParamMaxRatingValue = "af_max_rating_value", ParamRatingValue = "af_rating_value", ParamSearchString = "af_search_string",
            ParamDateA = "af_date_a", ParamDateB = "af_date_b", ParamDestinationA = "af_destination_a", ParamDestinationB = "af_destination_b",
            ParamDescription = "af_description", ParamClass = "af_class", ParamEventStart = "af_event_start", ParamEventEnd = "af_event_end",
            ParamLat = "af_lat", ParamLong = "af_long", ParamCustomerUserId = "af_customer_user_id", ParamValidated = "af_validated",
            ParamRevenue = "af_revenue", ProjectedParamRevenue = "af_projected_revenue", ParamReceiptId = "af_receipt_id",
            ParamTutorialId = "af_tutorial_id", ParamVirtualCurrencyName = "af_virtual_currency_name", ParamDeepLink = "af_deep_link",
            ParamOldVersion = "af_old_version", ParamNewVersion = "af_new_version", ParamReviewText = "af_review_text",
            ParamCouponCode = "af_coupon_code", ParamOrderId = "af_order_id";

        public const string Param1 = "af_param_1", Param2 = "af_param_2", Param3 = "af_param_3", Param4 = "af_param_4", Param5 = "af_param_5",
            Param6 = "af_param_6", Param7 = "af_param_7", Param8 = "af_param_8", Param9 = "af_param_9", Param10 = "af_param_10";

        /// <summary>
        /// Unlike the names above, these go out without the "af_" prefix.
        /// </summary>
        public const string ParamChips = "chips", ParamAppVersion = "appversion", ParamPremium = "premium", PayingUser = "payuser";
    }
}
