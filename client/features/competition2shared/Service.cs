using Competitions2;
using Source.Core.Network.Socket;

namespace Source.Events.Competition2Shared;

/// <summary>The client's side of one race: a stake, and rewards that lie on the way.</summary>
public sealed class Service(string? socketUrl, string logTag) : CompetitionSocket(socketUrl, logTag)
{
    public Action? StatusUnknown;
    public Action<ClientReward?, List<GameStepReward>>? StatusPending;

    /// <summary>The stake in chips; 0 for a free ride.</summary>
    public long WagerAmount { get; private set; }

    public void SendBetCommand(bool withWager) => Act(new { type = "bet", data = withWager ? "" : "free" });

    public override void Reset()
    {
        base.Reset();
        (StatusUnknown, StatusPending, NewPlayerAdded) = (null, null, null);
    }

    protected override ClientStatus ReadStatus(FlatTable table) => new RaceStatus(table);

    /// <summary>Who rode in the last race must not turn up in the next one, should its beginning get lost.</summary>
    protected override void OnNobody()
    {
        Players.Clear();
        StatusUnknown.InvokeEach();
    }

    protected override void Handle(ClientStatus status)
    {
        var race = (RaceStatus)status;
        WagerAmount = race.Amount.ToLong();
        if (status.Status == UserStatus.UNKNOWN) OnNobody();
        if (status.Status == UserStatus.PENDING)
        {
            Action<Action<ClientReward?, List<GameStepReward>>> tell = listener => listener(race.Reward, race.AdditionalRewards);
            foreach (var listener in Delegate.EnumerateInvocationList(StatusPending)) tell.InvokeEach(listener);
        }
        base.Handle(status);
    }

    protected override void OnGame(ClientGame game)
    {
        if (game.Status == GameStatus.PREPARING) Players.Clear();
    }

    protected override void UpdatePlayers(ClientGame game)
    {
        foreach (var user in game.Teams.SelectMany(team => team.Users))
        {
            if (user.UserId == null) continue;
            if (Players.TryGetValue(user.UserId, out var known)) PlayerUpdated.InvokeEach(known.Update(user));
            else NewPlayerAdded.InvokeEach(Players[user.UserId] = new Player(user.UserId).Update(user));
        }
        TellUpdated(game);
    }
}
