/*
 * Gives each event of the game its fixed name and decides which service hears of it. Execute gets
 * the data and one callback for each service, and calls those that the event is meant for. The two
 * abstract classes cover events for a single service, so most events are only a name with a log
 * text or a category. PaymentKpiEvent tells both services, and AppStartedKpiEvent checks its data
 * before it sends.
 */
using System.Globalization;

namespace Source.Core.KpiManagement;

/// <summary>An event for the attribution service alone.</summary>
/// <param name="line">For the log.</param>
public abstract class AttributionKpiEvent(string name, string line) : IKpiEvent
{
    /// <summary>
    /// Virtual because AppStartedKpiEvent puts a check in front of it; the other events take it as
    /// it is.
    /// </summary>
    public virtual void Execute(TrackingData data, Action<string, TrackingData.AppsFlyerData?> appsFlyer,
        Action<string, string, TrackingData.FirebaseAnalyticsData?> firebase)
    {
        // The extra data is joined to the text as it stands, so a line that expects some ends in
        // ": ". A count of "3" gives "Start counter: 3"; missing data adds nothing.
        Log.Print(line + data.AppsFlyer?.AdditionalData, "kpi");
        // Missing data is passed on as null and the event is still sent, so the callback must be
        // able to take null.
        appsFlyer(name, data.AppsFlyer);
    }
}

/// <summary>An event for the analytics service alone.</summary>
public abstract class AnalyticsKpiEvent(string name, string category) : IKpiEvent
{
    /// <summary>
    /// Hands on only the analytics part of the data, null included. Unlike the attribution events,
    /// it writes no log line.
    /// </summary>
    public void Execute(TrackingData data, Action<string, TrackingData.AppsFlyerData?> appsFlyer,
        Action<string, string, TrackingData.FirebaseAnalyticsData?> firebase) => firebase(name, category, data.FirebaseAnalytics);
}

// ---- the program

/// <summary>Its data is the count of starts.</summary>
public sealed class AppStartedKpiEvent() : AttributionKpiEvent("appStarted", "Sending app started to AppsFlyer SDK -> Start counter: ")
{
    public override void Execute(TrackingData data, Action<string, TrackingData.AppsFlyerData?> appsFlyer,
        Action<string, string, TrackingData.FirebaseAnalyticsData?> firebase)
    {
        // Only a whole number passes: "7" is sent, while a missing count, an empty text or "7.5"
        // leads to an error in the log and no event.
        if (int.TryParse(data.AppsFlyer?.AdditionalData, CultureInfo.InvariantCulture, out _)) base.Execute(data, appsFlyer, firebase);
        else Log.Error("Invalid arguments send to AppStartedKpiEvent", "kpi");
    }
}

/// <summary>
/// Sent under the service's name for a completed registration, though the log text speaks of the
/// first start of the app.
/// </summary>
public sealed class AppStartedFirstTime() : AttributionKpiEvent("af_complete_registration",
    "Sending af_complete_registration (started App for the first time) to AppsFlyer SDK");

/// <summary>Its data is the length of the session.</summary>
public sealed class AppClosedKpiEvent() : AttributionKpiEvent("appClosedSessionLength", "Sending app closed to AppsFlyer SDK -> Session length in seconds: ");

/// <summary>
/// Shares the name "appStarted" with AppStartedKpiEvent, so the service cannot tell the two apart
/// by name. The count is not checked here: the event goes out even without one.
/// </summary>
public sealed class AppResumedKpiEvent() : AttributionKpiEvent("appStarted", "Sending app started to AppsFlyer SDK -> Start counter: ");

// ---- purchases

public sealed class PaymentKpiEvent : IKpiEvent
{
    /// <summary>
    /// Implements the interface directly, since each of the two base classes serves one service
    /// only.
    /// </summary>
    public void Execute(TrackingData data, Action<string, TrackingData.AppsFlyerData?> appsFlyer,
        Action<string, string, TrackingData.FirebaseAnalyticsData?> firebase)
    {
        Log.Print("Sending af_purchase to AppsFlyer SDK", "kpi");
        // Each service gets its own part of the data and its own name for the purchase. A caller
        // has to fill both parts, or one service hears of a purchase without details.
        appsFlyer("af_purchase", data.AppsFlyer);
        firebase("payment_completed", "payment", data.FirebaseAnalytics);
    }
}

/// <summary>
/// The category "payment" is shared with "payment_completed" and the three events below, so the
/// name alone tells the steps apart.
/// </summary>
public sealed class PaymentBackendCloseFailedKpiEvent() : AnalyticsKpiEvent("payment_backend_close_failed", "payment");
public sealed class PaymentOpenRequestSentKpiEvent() : AnalyticsKpiEvent("payment_open_request_sent", "payment");
/// <summary>
/// The counterpart of "dev_pc_init" below: the state is told by the choice of class, not by a
/// parameter.
/// </summary>
public sealed class PaymentControllerNotInitializedYetKpiEvent() : AnalyticsKpiEvent("dev_pc_not_init", "payment");
public sealed class PaymentControllerInitializedKpiEvent() : AnalyticsKpiEvent("dev_pc_init", "payment");
/// <summary>
/// Goes out as "ad_shown", and to the attribution service alone; the name says nothing of a reward.
/// </summary>
public sealed class VideoRewardedKpiEvent() : AttributionKpiEvent("ad_shown", "Sending ad_shown to AppsFlyer SDK");

// ---- accounts

public sealed class DeviceLoginKpiEvent() : AttributionKpiEvent("clickOnQuickPlay", "Sending clickOnQuickPlay (Device Login) to AppsFlyer SDK");
public sealed class LoginSuccessKpiEvent() : AttributionKpiEvent("af_login", "Sending af_login to AppsFlyer SDK");
/// <summary>
/// The name tells only that a login failed; a reason would have to come with the data.
/// </summary>
public sealed class LoginFailedKpiEvent() : AttributionKpiEvent("loginError", "Sending loginError to AppsFlyer SDK");

/// <summary>
/// Reports the attempt. The connected account has an event of its own below, so an attempt that
/// leads nowhere leaves only this one.
/// </summary>
public sealed class TryingFacebookRegistrationKpiEvent() : AttributionKpiEvent("clickOnFacebookRegistration",
    "Sending clickOnFacebookRegistration (Trying Facebook registration) to AppsFlyer SDK");

public sealed class RegisteredWithFacebookKpiEvent() : AttributionKpiEvent("facebookConnectedToAccount",
    "Sending facebookConnectedToAccount to AppsFlyer SDK");

/// <summary>
/// The attempt again, apart from "emailConnectedToAccount", as with Facebook above.
/// </summary>
public sealed class TryingEmailRegistrationKpiEvent() : AttributionKpiEvent("clickOnEmailRegistration",
    "Sending clickOnEmailRegistration (Trying Email registration) to AppsFlyer SDK");

public sealed class RegisteredWithEmailKpiEvent() : AttributionKpiEvent("emailConnectedToAccount",
    "Sending emailConnectedToAccount to AppsFlyer SDK");

/// <summary>
/// Goes to the analytics service, unlike the other account events here, so it is counted under
/// "session" and leaves no log line.
/// </summary>
public sealed class RecoverPasswordSendKpiEvent() : AnalyticsKpiEvent("recover_password_send", "session");

// ---- the session

public sealed class NoKelvoSessionKpiEvent() : AnalyticsKpiEvent("no_kelvo_session", "session");
/// <summary>
/// Setting and deleting the session are two events with separate names, so a caller picks the class
/// that fits the change.
/// </summary>
public sealed class SessionDataSetKpiEvent() : AnalyticsKpiEvent("set_session", "session");
public sealed class SessionDataDeletedKpiEvent() : AnalyticsKpiEvent("delete_session", "session");

// ---- an earlier app's player comes over

public sealed class Solar2dSessionRestoredKpiEvent() : AnalyticsKpiEvent("solar2d_session_restored", "session");
/// <summary>
/// These events share the category "session" with the ordinary ones above; the "solar2d" in each
/// name is what sets them apart.
/// </summary>
public sealed class NoSolar2dSessionFoundKpiEvent() : AnalyticsKpiEvent("no_solar2d_session", "session");
public sealed class NoSolar2dLoginDataFound() : AnalyticsKpiEvent("no_solar2d_login_data", "session");
public sealed class Solar2dLoginDataRestoredKpiEvent() : AnalyticsKpiEvent("solar2d_login_data_restored", "session");
/// <summary>
/// Success and failure of the match are separate events, so a caller sends one or the other for
/// each comparison.
/// </summary>
public sealed class Solar2dUserIdMatchSuccessKpiEvent() : AnalyticsKpiEvent("solar2d_userid_match_success", "session");
public sealed class Solar2dUserIdMatchFailedKpiEvent() : AnalyticsKpiEvent("solar2d_userid_match_failed", "session");
public sealed class Solar2dMigrationTokenUsedKpiEvent() : AnalyticsKpiEvent("solar2d_migration_token_used", "session");
