using System.Globalization;
using Competitions2;
using Source.Core.Network.Socket;
using Source.Events.Competition2Shared;

namespace Source.Events.HighrollerDuel.Service;

/// <summary>With his status the player learns for which stakes he may duel.</summary>
public sealed class DuelStatus(FlatTable table) : ClientStatus(table)
{
    public string? PaidAmount { get; } = table.Text(2);
    public List<string> Amounts { get; } = table.Texts(3);
}

/// <summary>The client's side of a duel. Nobody shows before it is known what he looks like: a duel needs two faces.</summary>
public sealed class Service(string? socketUrl, string logTag) : CompetitionSocket(socketUrl, logTag)
{
    private List<long>? _bets;

    /// <summary>Tells the stakes on offer; none before the backend has named any.</summary>
    public Action<List<long>?>? StatusUnknown;
    public Action<ClientReward?>? StatusPending;
    public Action<DateTime?>? OnRoundEndTimeReceived;

    public void SendBetCommand(long amount) => Act(new { type = "bet", data = amount });

    public override void Reset()
    {
        base.Reset();
        (StatusUnknown, StatusPending) = (null, null);
    }

    protected override ClientStatus ReadStatus(FlatTable table) => new DuelStatus(table);

    protected override void OnNobody() => StatusUnknown.InvokeEach(_bets);

    protected override void Handle(ClientStatus status)
    {
        if (status.Status == UserStatus.UNKNOWN)
        {
            _bets = ((DuelStatus)status).Amounts.ConvertAll(ReadNumber);
            StatusUnknown.InvokeEach(_bets);
        }
        if (status.Status == UserStatus.PENDING) StatusPending.InvokeEach(status.Reward);
        base.Handle(status);
    }

    /// <summary>A plain number, or 0.</summary>
    public static long ReadNumber(string? text) =>
        long.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out long number) ? number : 0;

    protected override void OnGame(ClientGame game) => OnRoundEndTimeReceived.InvokeEach(FixedRoundEndTime);

    protected override void UpdatePlayers(ClientGame game)
    {
        var users = game.Teams.SelectMany(team => team.Users).Where(user => user.UserId != null).ToList();
        // The rival of the last duel would stand in the place of this one's.
        if (users.Count > 0)
            foreach (var gone in Players.Keys.Except(users.Select(user => user.UserId!)).ToList()) Players.Remove(gone);
        foreach (var user in users)
        {
            if (!Players.TryGetValue(user.UserId!, out var player)) player = Players[user.UserId!] = new Player(user.UserId!);
            player.Update(user);
            if (!player.IsReady && AvatarDataCache.TryGet(player.UserId, out var look) && look != null) Introduce(player, look);
            if (player.IsReady) PlayerUpdated.InvokeEach(player);
        }
        if (Players.Values.All(player => player.IsReady)) TellUpdated(game);
        else AvatarDataCache.Load(Players.Values.Where(player => !player.IsReady).Select(player => player.UserId), looks =>
        {
            foreach (var (id, look) in looks)
            {
                if (!Players.TryGetValue(id, out var player) || player.IsReady) continue;
                // Of whom nothing can be had shows the picture for nobody: his duel is paid for.
                Introduce(player, look ?? new Avatar.AvatarData { Id = id });
                PlayerUpdated.InvokeEach(player);
            }
            if (Players.Values.All(player => player.IsReady)) TellUpdated(game);
        });
    }

    private void Introduce(Player player, Avatar.AvatarData look)
    {
        player.Avatar = look;
        NewPlayerAdded.InvokeEach(player);
    }
}
