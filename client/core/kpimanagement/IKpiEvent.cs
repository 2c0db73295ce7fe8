namespace Source.Core.KpiManagement;

/// <summary>Knows which services hear of an event, and under which names.</summary>
public interface IKpiEvent
{
    /// <param name="appsFlyer">Tells the attribution service: name and data.</param>
    /// <param name="firebase">Tells the analytics service: name, category and data.</param>
    void Execute(TrackingData data, Action<string, TrackingData.AppsFlyerData?> appsFlyer,
        Action<string, string, TrackingData.FirebaseAnalyticsData?> firebase);
}
