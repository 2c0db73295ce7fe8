using Backend.Core;
using Backend.Games;

namespace Backend.Features;

/// <summary>What the slot page shows of a packet of spins: which one comes next, at which bet, and what they have won together.</summary>
public sealed record FreeSpins(long Id, long Bet, long Left, long Total, long Won);

/// <summary>
/// Spins that a player owns, from the shop, as a prize or as a reward. The slot page offers them before it takes chips, each
/// packet at its own bet, and names the one from which it plays: none is ever used that the player doesn't see.
/// </summary>
public sealed class SpecialSpins : IFeature
{
    public const string Free = "freespins", Special = "special-spins";

    /// <summary>Among rewards this marks what came unasked: the client tells of it.</summary>
    public const string Prize = "prize";

    private FeatureHost _host = null!;

    private sealed record Packet(long Id, string Kind, string Source, string Game, long Bet, long Amount);

    public void Register(FeatureHost host)
    {
        _host = host;
        host.Database.Run("""
            create table if not exists spin_packets (
                id integer primary key, player text not null references players (id), kind text not null, source text not null,
                game text not null, bet integer not null, amount integer not null, total integer not null default 0, won integer not null default 0
            )
            """);
        // Older files don't have them.
        if (host.Database.One("select count(*) from pragma_table_info('spin_packets') where name = 'total'", row => row.GetInt64(0)) == 0)
        {
            host.Database.Run("alter table spin_packets add column total integer not null default 0");
            host.Database.Run("alter table spin_packets add column won integer not null default 0");
            host.Database.Run("update spin_packets set total = amount");
        }
        host.Database.Run("create index if not exists spin_packets_player on spin_packets (player, game)");
        TakeOverOldSpins();
        host.Players.Deleting += player => host.Database.Run("delete from spin_packets where player = $1", player.Id);
        host.Goods.Own(Free, Book, Enlarge);
        host.Goods.Own(Special, Book, Enlarge);
        host.RoundStarting += Take;
        host.RoundPlayed += round =>
        {
            if (round.FreeSpins != 0) host.Database.Run("update spin_packets set won = won + $2 where id = $1", round.FreeSpins, round.Win);
        };
        host.Answer("freespins/get", call => new { freespins = Describe(Find(call.Player)) });
    }

    /// <summary>They used to be kept without their kind.</summary>
    private void TakeOverOldSpins()
    {
        if (_host.Database.One("select count(*) from sqlite_master where name = 'spins'", row => row.GetInt64(0)) == 0) return;
        _host.Database.Run($"""
            insert into spin_packets (player, kind, source, game, bet, amount, total)
            select player, '{Free}', '', game, bet, amount, amount from spins where amount > 0
            """);
        _host.Database.Run("drop table spins");
    }

    /// <param name="game">Where they can be played; everywhere when none is named.</param>
    /// <param name="source">What they are from; <see cref="Prize"/> is told to the player.</param>
    public Reward Spins(int count, long bet, string kind = Free, string? game = null, string? source = null) =>
        new(kind, count) { Extra = bet.ToString(), Slug = game, SubType = game, Theme = kind == Free ? "spins" : kind, Value = source };

    private List<Packet> Find(Player player) => _host.Database.All("select id, kind, source, game, bet, amount from spin_packets where player = $1 and amount > 0",
        row => new Packet(row.GetInt64(0), row.GetString(1), row.GetString(2), row.GetString(3), row.GetInt64(4), row.GetInt64(5)), player.Id);

    /// <summary>In which games spins wait that can be played nowhere else.</summary>
    public HashSet<string> GamesOf(Player player) => [.. Find(player).Select(packet => packet.Game).Where(game => game != "")];

    /// <summary>Only spins for a certain game can be shown on its icon.</summary>
    private static Dictionary<string, object> Describe(IEnumerable<Packet> packets) =>
        packets.Where(packet => packet.Game != "").ToDictionary(packet => $"{packet.Id}", packet => (object)new
        {
            _id = $"{packet.Id}",
            variant = packet.Kind == Free ? "spins" : packet.Kind,
            type = packet.Source,
            value = packet.Game,
            packet.Amount,
            betAmount = packet.Bet,
        });

    /// <summary>As many spins, each at a larger bet.</summary>
    private static Reward Enlarge(Reward reward, long size) =>
        long.TryParse(reward.Extra, out var bet) ? reward with { Extra = $"{SlotMachine.NearestBet(bet * size)}" } : reward;

    private void Book(Player player, Reward reward)
    {
        var packet = new Packet(0, reward.Kind, reward.Value ?? "", reward.Slug ?? "",
            long.TryParse(reward.Extra, out var bet) ? SlotMachine.NearestBet(bet) : SlotMachine.Bets[0], reward.Amount);
        _host.Database.Run("insert into spin_packets (player, kind, source, game, bet, amount, total) values ($1, $2, $3, $4, $5, $6, $6)",
            player.Id, packet.Kind, packet.Source, packet.Game, packet.Bet, packet.Amount);
        var id = _host.Database.One("select last_insert_rowid()", row => row.GetInt64(0));
        if (packet.Game != "") _host.Push.Send(player.Id, "suite", "freespins-booked", Describe([packet with { Id = id }]));
    }

    /// <summary>What the player plays next in this game: what he has begun, then what is only for this game, and the dearest of it.</summary>
    public FreeSpins? Next(Player player, Game game) => Read("""
        player = $1 and game in ($2, '') and amount > 0 order by amount < total desc, game desc, bet desc, id limit 1
        """, player.Id, game.Slug);

    /// <summary>What has become of a packet, also of one that is used up.</summary>
    public FreeSpins? Find(Player player, long id) => Read("player = $1 and id = $2", player.Id, id);

    private FreeSpins? Read(string condition, params object[] values) => _host.Database.One($"select id, bet, amount, total, won from spin_packets where {condition}",
        row => new FreeSpins(row.GetInt64(0), row.GetInt64(1), row.GetInt64(2), row.GetInt64(3), row.GetInt64(4)), values);

    private void Take(SlotRound round)
    {
        if (round.IsFree || round.FreeSpins == 0) return;
        if (Find(round.Player).Find(packet => packet.Id == round.FreeSpins && (packet.Game == "" || packet.Game == round.Game.Slug)) is not { } packet) return;
        _host.Database.Run("update spin_packets set amount = amount - 1 where id = $1", packet.Id);
        (round.IsFree, round.Bet) = (true, packet.Bet);
        if (packet.Game != "") _host.Push.Send(round.Player.Id, "suite", "freespins-reload", new { });
    }
}
