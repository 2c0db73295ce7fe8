using Competitions2;
using Source.Core.Network.Socket;
using Source.Events.Competition2Shared.Endpoints;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Events.Competition2Shared;

/// <summary>A competition with a service, as long as it runs.</summary>
/// <param name="create">Makes the service for an address.</param>
public abstract class ServedEvent<T, TService>(string name, Func<string?, TService> create) : BaseEvent<T>(name, activateLevel: 1)
    where T : ServedEvent<T, TService> where TService : CompetitionSocket
{
    /// <summary>Another one with each activation. The competition's panel connects it.</summary>
    public TService? Service { get; private set; }

    protected override bool HasUserNotification() => Service is { HasResult: true };

    protected override void Activate(bool addTeaserable)
    {
        base.Activate(addTeaserable);
        bool isLive = App.Instance.Config.ApiServer == ApiServiceConfig.Server.LIVE;
        Service = create(OutputData.ReadText(isLive ? "socket" : "socket_dev"));
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        Service?.Close();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Service?.Reset();
        Service?.Close();
    }
}

/// <summary>What all races do: once the backend shows one to the player, it has teasers.</summary>
public abstract class CompetitionEvent<T>(string name, string subType, string logTag) : ServedEvent<T, Service>(name, url => new Service(url, logTag))
    where T : CompetitionEvent<T>
{
    protected override bool IsEvent(EventConfigResponseData config) => config.EventType == "competitions2" && config.SubType == subType;

    protected override void Activate(bool addTeaserable)
    {
        base.Activate(addTeaserable: false);
        Learn(RequestInitialData);
    }

    private async Task<bool> RequestInitialData()
    {
        // Several races ask the same in one moment.
        if (await new InitDataRequest().ShareAsync() is not { } answer) return false;
        if (!answer.Visible || !IsActive) return true;
        // He may have gone in the middle of a race.
        if (answer.Waiting.Contains(subType)) Service!.Status = UserStatus.PENDING;
        OnInitialData(answer);
        App.Instance.Teasers.Add(this);
        return true;
    }

    protected virtual void OnInitialData(InitDataResponse answer) { }
}
