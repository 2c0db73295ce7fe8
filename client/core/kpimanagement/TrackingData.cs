/*
 * Carries the extra values of one event, split by receiving service. The shorter constructors fill
 * the part not given with an empty one, while the full constructor also accepts null for either.
 * The AppsFlyer part is fixed once built; the Firebase part grows through chained AddParameter
 * calls until it is sent.
 */
using System.Globalization;

namespace Source.Core.KpiManagement;

/// <summary>What one event tells beside the values that all events carry: a part for each of the two services.</summary>
public sealed class TrackingData(TrackingData.AppsFlyerData? appsFlyer, TrackingData.FirebaseAnalyticsData? firebaseAnalytics)
{
    public TrackingData() : this(new AppsFlyerData(""), new FirebaseAnalyticsData()) { }
    public TrackingData(AppsFlyerData appsFlyer) : this(appsFlyer, new FirebaseAnalyticsData()) { }
    public TrackingData(FirebaseAnalyticsData firebaseAnalytics) : this(new AppsFlyerData(""), firebaseAnalytics) { }

    public AppsFlyerData? AppsFlyer { get; } = appsFlyer;
    public FirebaseAnalyticsData? FirebaseAnalytics { get; } = firebaseAnalytics;

    /// <summary>For the attribution service.</summary>
    /// <param name="additionalData">One free value.</param>
    public sealed class AppsFlyerData(string additionalData)
    {
        /// <summary>
        /// The only way to turn ContainsPaymentData on, which the sender checks before it reads
        /// these three values. The invariant culture keeps the decimal point: 4.99 becomes "4.99"
        /// even where the device writes a comma.
        /// </summary>
        public AppsFlyerData(decimal revenue, string currency, string productIdentifier, string additionalData) : this(additionalData)
        {
            ContainsPaymentData = true;
            (Revenue, Currency, ProductIdentifier) = (revenue.ToString(CultureInfo.InvariantCulture), currency, productIdentifier);
        }

        public string AdditionalData { get; } = additionalData;
        public bool ContainsPaymentData { get; }
        public string Revenue { get; } = "";

        /// <summary>ISO code.</summary>
        public string Currency { get; } = "";
        public string ProductIdentifier { get; } = "";
    }

    /// <summary>For the analytics service: named texts and numbers. The first value of a name stays.</summary>
    public sealed class FirebaseAnalyticsData
    {
        private readonly Dictionary<string, object> _parameters = [];

        /// <summary>
        /// Hands out the dictionary itself, not a copy, so later additions show in it and changes
        /// made by the receiver stay in this object.
        /// </summary>
        public Dictionary<string, object> GetParameters() => _parameters;

        public FirebaseAnalyticsData AddParameter(string key, string value) => Add(key, value);
        public FirebaseAnalyticsData AddParameter(string key, long value) => Add(key, value);
        public FirebaseAnalyticsData AddParameter(string key, double value) => Add(key, value);

        /// <summary>
        /// Returns this object even when the name is taken, so a chain of calls goes on after a
        /// duplicate; the second value is only logged.
        /// </summary>
        private FirebaseAnalyticsData Add(string key, object value)
        {
            if (!_parameters.TryAdd(key, value)) Log.Error($"Unable to add Firebase Analytics tracking parameter for {key}, {value}", "kpi");
            return this;
        }
    }
}
