using Source.Events.Competition2Shared.Endpoints;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Events.Competition2Shared;

/// <summary>What all races do: as long as one runs it has a service, and once the backend shows it to the player, its teasers.</summary>
public abstract class CompetitionEvent<T>(string name, string subType, string logTag) : BaseEvent<T>(name, activateLevel: 1) where T : CompetitionEvent<T>
{
    private const string InitialTimer = "initial";
    private const double BeforeNextTry = 10;

    /// <summary>Another one with each activation. Its race's panel connects it.</summary>
    public Service? Service { get; private set; }

    protected override bool IsEvent(EventConfigResponseData config) => config.EventType == "competitions2" && config.SubType == subType;

    protected override void Activate(bool addTeaserable)
    {
        base.Activate(addTeaserable: false);
        bool isLive = App.Instance.Config.ApiServer == ApiServiceConfig.Server.LIVE;
        Service = new Service((string?)OutputData[isLive ? "socket" : "socket_dev"], logTag);
        RequestInitialData();
    }

    /// <summary>Several races ask the same in one moment, and each one needs its answer.</summary>
    private void RequestInitialData() => new InitDataRequest().ForceRequest(answer =>
    {
        if (!answer.Visible || !IsActive) return;
        OnInitialData(answer);
        App.Instance.Teasers.Add(this);
    }, _ =>
    {
        if (IsActive) this.DelayActionWithId(InitialTimer, RequestInitialData, BeforeNextTry);
    });

    protected virtual void OnInitialData(InitDataResponse answer) { }

    protected override void Deactivate()
    {
        base.Deactivate();
        this.ClearDelayedActionWithId(InitialTimer);
        Service?.Close();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Service?.Reset();
        Service?.Close();
    }
}
