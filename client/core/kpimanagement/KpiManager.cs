/*
 * Receives game events and passes them on to AppsFlyer and Firebase Analytics. Track holds an
 * event back until Firebase has finished initializing, whichever service it is meant for, and
 * OnFirebaseInitialized later runs the held ones through Track again in their order. A ready event
 * is looked up in a table; the handler found there gets the two sending methods as delegates and
 * so decides on the event name and on which service hears of it. Those methods add the player's
 * level and chips just before they hand over.
 */
using System.Globalization;
using Source.Core.Frameworks;
using Source.Core.Network;
using static Source.Core.Frameworks.AppsFlyer.AppsFlyer;

namespace Source.Core.KpiManagement;

/// <summary>The one entry for events of the analytics and the attribution service. They wait, in order, until the services are ready.</summary>
public sealed class KpiManager
{
    /// <summary>
    /// A new name also needs an entry in _kpiEvents. Without one, Track logs an error and sends
    /// nothing, and that shows only once Firebase is ready, because the lookup comes after the
    /// waiting.
    /// </summary>
    public enum KpiEvent
    {
        AppStarted, AppStartedFirstTime, AppClosed, AppResumed, Level, Payment, PaymentBackendCloseFailed, PaymentOpenRequestSent,
        PaymentControllerNotInitializedYet, PaymentControllerInitialized, DeviceLogin, LoginSuccess, LoginFailed, TryingFacebookRegistration,
        RegisteredWithFacebook, TryingEmailLoginRegistration, RegisteredWithEmail, VideoRewarded, NoKelvoSession, SessionDataSet,
        Solar2dSessionRestored, NoSolar2dSessionFound, NoSolar2dLoginDataFound, Solar2dLoginDataRestored, SessionDataDeleted,
        Solar2dUserIdMatchSuccess, Solar2dUserIdMatchFailed, Solar2dMigrationTokenUsed, PasswordRecoverSend,
    }

    private const string Tag = "kpi";

    /// <summary>
    /// One handler object serves all events of its kind, so anything a handler stored in itself
    /// would carry over to the next event.
    /// </summary>
    private readonly Dictionary<KpiEvent, IKpiEvent> _kpiEvents = new()
    {
        [KpiEvent.AppStarted] = new AppStartedKpiEvent(),
        [KpiEvent.AppStartedFirstTime] = new AppStartedFirstTime(),
        [KpiEvent.AppClosed] = new AppClosedKpiEvent(),
        [KpiEvent.AppResumed] = new AppResumedKpiEvent(),
        [KpiEvent.Level] = new LevelKpiEvent(),
        [KpiEvent.Payment] = new PaymentKpiEvent(),
        [KpiEvent.PaymentBackendCloseFailed] = new PaymentBackendCloseFailedKpiEvent(),
        [KpiEvent.PaymentOpenRequestSent] = new PaymentOpenRequestSentKpiEvent(),
        [KpiEvent.PaymentControllerNotInitializedYet] = new PaymentControllerNotInitializedYetKpiEvent(),
        [KpiEvent.PaymentControllerInitialized] = new PaymentControllerInitializedKpiEvent(),
        [KpiEvent.DeviceLogin] = new DeviceLoginKpiEvent(),
        [KpiEvent.LoginSuccess] = new LoginSuccessKpiEvent(),
        [KpiEvent.LoginFailed] = new LoginFailedKpiEvent(),
        [KpiEvent.TryingFacebookRegistration] = new TryingFacebookRegistrationKpiEvent(),
        [KpiEvent.RegisteredWithFacebook] = new RegisteredWithFacebookKpiEvent(),
        [KpiEvent.TryingEmailLoginRegistration] = new TryingEmailRegistrationKpiEvent(),
        [KpiEvent.RegisteredWithEmail] = new RegisteredWithEmailKpiEvent(),
        [KpiEvent.VideoRewarded] = new VideoRewardedKpiEvent(),
        [KpiEvent.NoKelvoSession] = new NoKelvoSessionKpiEvent(),
        [KpiEvent.SessionDataSet] = new SessionDataSetKpiEvent(),
        [KpiEvent.Solar2dSessionRestored] = new Solar2dSessionRestoredKpiEvent(),
        [KpiEvent.NoSolar2dSessionFound] = new NoSolar2dSessionFoundKpiEvent(),
        [KpiEvent.NoSolar2dLoginDataFound] = new NoSolar2dLoginDataFound(),
        [KpiEvent.Solar2dLoginDataRestored] = new Solar2dLoginDataRestoredKpiEvent(),
        [KpiEvent.SessionDataDeleted] = new SessionDataDeletedKpiEvent(),
        [KpiEvent.Solar2dUserIdMatchSuccess] = new Solar2dUserIdMatchSuccessKpiEvent(),
        [KpiEvent.Solar2dUserIdMatchFailed] = new Solar2dUserIdMatchFailedKpiEvent(),
        [KpiEvent.Solar2dMigrationTokenUsed] = new Solar2dMigrationTokenUsedKpiEvent(),
        [KpiEvent.PasswordRecoverSend] = new RecoverPasswordSendKpiEvent(),
    };

    /// <summary>
    /// Holds the event with its data only. Level and chips are read at sending, so an event queued
    /// at level 4 and sent at level 5 reports level 5.
    /// </summary>
    private List<(KpiEvent Event, TrackingData Data)> _preInitQueueFirebaseAnalytics = [];

    /// <summary>Never fails for the caller.</summary>
    public void Track(KpiEvent kpiEvent, TrackingData? data = null)
    {
        data ??= new TrackingData();
        var firebase = FrameworkManager.Instance.Firebase;
        // The pattern fails both for a missing Firebase object and for one that is still
        // initializing, so both cases lead into the queue.
        if (firebase is not { FinishedInitializing: true })
        {
            Log.Print("Firebase Tracking frameworks not initialized yet.", Tag);
            // Removing the handler before adding it keeps a single subscription however many
            // events arrive early: after three of them OnFirebaseInitialized still runs once per
            // signal, not three times.
            firebase?.Initialized -= OnFirebaseInitialized;
            firebase?.Initialized += OnFirebaseInitialized;
            _preInitQueueFirebaseAnalytics.Add((kpiEvent, data));
            return;
        }
        Log.Print($"Requested to track kpi event type: {kpiEvent}", Tag);
        if (!_kpiEvents.TryGetValue(kpiEvent, out var found))
        {
            Log.Error($"Requested  kpi event type {kpiEvent} implementation not found", Tag);
            return;
        }
        try
        {
            // The handler may call either delegate, both or none. An exception from it or from a
            // sending method ends this event only, so the loop over the waiting events goes on
            // with the next one.
            found.Execute(data, TrackWithAppsFlyer, TrackWithFirebaseAnalytics);
        }
        catch (Exception e)
        {
            Log.Error($"The event {kpiEvent} is lost: {Secrets.Describe(e)}", Tag);
        }
    }

    private void OnFirebaseInitialized()
    {
        FrameworkManager.Instance.Firebase?.Initialized -= OnFirebaseInitialized;
        // Emptied first: whatever must wait again begins a new list.
        var (waiting, _) = (_preInitQueueFirebaseAnalytics, _preInitQueueFirebaseAnalytics = []);
        // Track may put an event back if Firebase still does not report itself finished. It then
        // lands in the new list; adding to the list being looped over would make the enumeration
        // throw.
        foreach (var (kpiEvent, data) in waiting)
        {
            Log.Print($"Dequeuing Firebase {kpiEvent}", Tag);
            Track(kpiEvent, data);
        }
    }

    private static void TrackWithAppsFlyer(string eventName, TrackingData.AppsFlyerData? data)
    {
        var user = App.Instance.Data.User;
        var parameters = new Dictionary<string, string>();
        // Leaves out null and empty values, so a parameter without content is absent instead of
        // blank. Dictionary.Add throws on a repeated name, so a name may be filled only once per
        // event.
        void Add(string name, string? value)
        {
            if (!string.IsNullOrEmpty(value)) parameters.Add(name, value);
        }
        Add(Parameter.ParamCustomerUserId, user.Id);
        Add(Parameter.ParamLevel, user.Level.ToString(CultureInfo.InvariantCulture));
        Add(Parameter.ParamChips, user.WalletChips.ToString(CultureInfo.InvariantCulture));
        Add(Parameter.ParamAppVersion, App.Instance.Config.AppVersion.ToString());
        Add(Parameter.ParamPremium, "false");
        Add(Parameter.PayingUser, user.IsPayUser ? "true" : "false");
        // Revenue and currency go along only for data built with the payment constructor; other
        // events would have nothing but empty texts here.
        if (data is { ContainsPaymentData: true })
        {
            Add(Parameter.ParamRevenue, data.Revenue);
            Add(Parameter.ParamCurrency, data.Currency);
            Add(Parameter.ParamContentId, data.ProductIdentifier);
            Add(Parameter.ParamContentType, "Shop");
        }
        Add(Parameter.Param1, data?.AdditionalData);
        FrameworkManager.Instance.AppsFlyer?.Track(eventName, parameters);
    }

    /// <summary>
    /// Writes the shared values into the data object it was given, so that object should serve one
    /// event only: on a second use these names are already taken and the old values stay.
    /// </summary>
    private static void TrackWithFirebaseAnalytics(string eventName, string category, TrackingData.FirebaseAnalyticsData? data)
    {
        data ??= new TrackingData.FirebaseAnalyticsData();
        if (category.Length > 0) data.AddParameter("category", category);
        // Added after the event's own parameters. As the first value of a name stays, a "level"
        // set by the event wins over the player's current one.
        data.AddParameter("level", App.Instance.Data.User.Level).AddParameter("wallet", App.Instance.Data.User.WalletChips);
        FrameworkManager.Instance.Firebase?.Track(eventName, data.GetParameters());
    }
}
