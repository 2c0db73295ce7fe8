/*
 * Turns analytics events with optional named values into single log lines under the kpi tag, and
 * sends nothing anywhere else.
 */
using System.Globalization;
using TavoNative;

namespace Source.Core.KpiManagement;

/// <summary>The one entry for analytics. On the desktop no service listens, so events end in the log.</summary>
public sealed class KpiManager
{
    public enum KpiEvent
    {
        AppStarted, AppStartedFirstTime, AppClosed, AppResumed, Level, Payment, PaymentBackendCloseFailed, PaymentOpenRequestSent,
        PaymentControllerNotInitializedYet, PaymentControllerInitialized, DeviceLogin, LoginSuccess, LoginFailed, TryingFacebookRegistration,
        RegisteredWithFacebook, TryingEmailLoginRegistration, RegisteredWithEmail, VideoRewarded, NoKelvoSession, SessionDataSet,
        Solar2dSessionRestored, NoSolar2dSessionFound, NoSolar2dLoginDataFound, Solar2dLoginDataRestored, SessionDataDeleted,
        Solar2dUserIdMatchSuccess, Solar2dUserIdMatchFailed, Solar2dMigrationTokenUsed, PasswordRecoverSend,
    }

    /// <summary>
    /// Without data the text would end in the space between the two parts; TrimEnd takes it away,
    /// so AppStarted logs as just its name.
    /// </summary>
    public void Track(KpiEvent kpiEvent, TrackingData? data = null) => Log.Print($"{kpiEvent} {data}".TrimEnd(), "kpi");
}

/// <summary>Named values of one analytics event.</summary>
public sealed class TrackingData(params (string Name, object Value)[] parameters)
{
    /// <summary>
    /// The invariant culture keeps a value of 1.5 from becoming 1,5 on a German system; two values
    /// read as a=1, b=2.
    /// </summary>
    public override string ToString() =>
        string.Join(", ", parameters.Select(p => string.Create(CultureInfo.InvariantCulture, $"{p.Name}={p.Value}")));
}
