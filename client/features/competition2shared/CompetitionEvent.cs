using Competitions2;
using Source.Core.Network.Socket;
using Source.Events.Competition2Shared.Endpoints;
using Source.Network.Endpoints.Heartbeat.Response;

namespace Source.Events.Competition2Shared;

/// <summary>What all races do: as long as one runs it has a service, and once the backend shows it to the player, its teasers.</summary>
public abstract class CompetitionEvent<T>(string name, string subType, string logTag) : BaseEvent<T>(name, activateLevel: 1) where T : CompetitionEvent<T>
{
    /// <summary>Another one with each activation. Its race's panel connects it.</summary>
    public Service? Service { get; private set; }

    protected override bool HasUserNotification() => Service is { HasResult: true };

    protected override bool IsEvent(EventConfigResponseData config) => config.EventType == "competitions2" && config.SubType == subType;

    protected override void Activate(bool addTeaserable)
    {
        base.Activate(addTeaserable: false);
        bool isLive = App.Instance.Config.ApiServer == ApiServiceConfig.Server.LIVE;
        Service = new Service(OutputData.ReadText(isLive ? "socket" : "socket_dev"), logTag);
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
