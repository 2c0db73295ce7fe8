using System.Reflection;
using Microsoft.Data.Sqlite;

namespace Backend.Core;

/// <summary>
/// All players, as rows of the database. During one piece of work everybody gets the same object for a player, and its
/// changes are saved at the end.
/// </summary>
public sealed class Players
{
    private const string Columns = "id, name, created, email, password, locale, avatar, newsletter, status, purge, "
        + "facebook, google, apple, chips, jokers, level, experience";

    private const int MostNotes = 5000;

    private readonly Database _database;
    private readonly TimeProvider _clock;
    private readonly Dictionary<string, (Player Now, Player Before)> _inUse = [];

    /// <summary>Notes as they stand in the database, none where there is none: every round asks for those of many features.</summary>
    private readonly Dictionary<(string Player, string Name), string?> _notes = [];

    public Players(Database database, TimeProvider clock)
    {
        (_database, _clock) = (database, clock);
        database.Changed += _notes.Clear;
        database.Run("""
            create table if not exists players (
                id text primary key, name text not null unique collate nocase, created integer not null,
                email text unique collate nocase, password text, locale text not null, avatar text not null,
                newsletter integer not null, status text not null, purge integer,
                facebook text unique, google text unique, apple text unique,
                chips integer not null check (chips >= 0), jokers integer not null check (jokers >= 0),
                level integer not null, experience integer not null
            ) without rowid
            """);
        database.Run("""
            create table if not exists notes (
                player text not null references players (id), name text not null, note text not null,
                primary key (player, name)
            ) without rowid
            """);
    }

    /// <summary>Somebody new is there, with what all begin with.</summary>
    public event Action<Player>? Created;

    /// <summary>Whoever keeps something of a person elsewhere forgets it now.</summary>
    public event Action<Player>? Deleting;

    public Player Create(string locale)
    {
        var player = new Player { Id = Tokens.Random(12), Name = FreeName(locale), Created = _clock.GetUtcNow(), Locale = locale };
        player.Earn(100_000);
        player.EarnJokers(10);
        var unknown = string.Join(", ", Enumerable.Range(1, 17).Select(i => "$" + i));
        _database.Run($"insert into players ({Columns}) values ({unknown})", Values(player));
        Use(player);
        Created?.Invoke(player);
        return player;
    }

    public Player? Find(string? id) => _database.One($"select {Columns} from players where id = $1", Read, id);

    public Player? FindByEmail(string email) => _database.One($"select {Columns} from players where email = $1", Read, email);

    public Player? FindByName(string name) => _database.One($"select {Columns} from players where name = $1", Read, name);

    /// <summary>Forgets the person. The empty row stays, so that old sessions hear that the account is gone.</summary>
    public void Delete(Player player)
    {
        Deleting?.Invoke(player);
        _database.Run("delete from notes where player = $1", player.Id);
        _notes.Clear();
        player.Erase();
    }

    public Player? FindByIdentity(SignOnService service, string userId) => _database.One(
        $"select {Columns} from players where {service.ToString().ToLowerInvariant()} = $1", Read, userId);

    public List<Player> DueForDeletion() => _database.All(
        $"select {Columns} from players where purge <= $1", Read, _clock.GetUtcNow().ToUnixTimeSeconds());

    /// <summary>A feature's own memory of a player.</summary>
    public T? Recall<T>(Player player, string name) where T : class
    {
        if (!_notes.TryGetValue((player.Id, name), out var note))
        {
            note = _database.One("select note from notes where player = $1 and name = $2", row => row.GetString(0), player.Id, name);
            Keep(player, name, note);
        }
        return note == null ? null : Json.Read<T>(note);
    }

    public void Remember<T>(Player player, string name, T note) where T : class
    {
        var text = Json.Write(note);
        _database.Run("insert or replace into notes (player, name, note) values ($1, $2, $3)", player.Id, name, text);
        Keep(player, name, text);
    }

    /// <summary>All players of whom a feature remembers something.</summary>
    public List<(Player Player, T Note)> RecallAll<T>(string name) where T : class => _database
        .All("select player, note from notes where name = $1", row => (Id: row.GetString(0), Note: Json.Read<T>(row.GetString(1))!), name)
        .ConvertAll(found => (Find(found.Id)!, found.Note));

    /// <summary>Forgets what a feature remembers of all players, or of one.</summary>
    public void Forget(string name, Player? player = null)
    {
        _database.Run("delete from notes where name = $1 and ($2 is null or player = $2)", name, player?.Id);
        _notes.Clear();
    }

    /// <summary>Notes how all players in use are now; the result brings that back.</summary>
    internal Action Note()
    {
        var noted = _inUse.Values.Select(player => (player.Now, Copy: player.Now with { })).ToList();
        return () =>
        {
            foreach (var id in _inUse.Keys.Except(noted.Select(player => player.Now.Id)).ToList()) _inUse.Remove(id);
            foreach (var (now, copy) in noted)
                foreach (var field in typeof(Player).GetFields(BindingFlags.Instance | BindingFlags.NonPublic)) field.SetValue(now, field.GetValue(copy));
        };
    }

    /// <summary>Somebody in use is not as he was.</summary>
    internal bool HaveChanged => _inUse.Values.Any(player => player.Now != player.Before);

    internal void SaveChanges()
    {
        foreach (var (now, before) in _inUse.Values)
        {
            if (now == before) continue;
            // Nearly always only the purse and the level are new, and names and addresses have indexes to keep.
            if (Player.Restore(now, now.Facebook, now.Google, now.Apple, before.Chips, before.Jokers, before.Level, before.Experience) == before)
            {
                _database.Run("update players set chips = $2, jokers = $3, level = $4, experience = $5 where id = $1",
                    now.Id, now.Chips, now.Jokers, now.Level, now.Experience);
                continue;
            }
            _database.Run("""
                update players set name = $2, created = $3, email = $4, password = $5, locale = $6, avatar = $7, newsletter = $8,
                    status = $9, purge = $10, facebook = $11, google = $12, apple = $13,
                    chips = $14, jokers = $15, level = $16, experience = $17
                where id = $1
                """, Values(now));
        }
    }

    internal void Release() => _inUse.Clear();

    private void Keep(Player player, string name, string? note)
    {
        if (_notes.Count >= MostNotes) _notes.Clear();
        _notes[(player.Id, name)] = note;
    }

    private Player Use(Player player)
    {
        if (_inUse.TryGetValue(player.Id, out var known)) return known.Now;
        _inUse.Add(player.Id, (player, player with { }));
        return player;
    }

    private string FreeName(string locale)
    {
        while (true)
        {
            var name = $"{(locale.StartsWith("de", StringComparison.Ordinal) ? "Gast" : "Guest")} {System.Random.Shared.Next(100_000, 1_000_000)}";
            if (FindByName(name) == null) return name;
        }
    }

    private static object?[] Values(Player p) =>
    [
        p.Id, p.Name, p.Created.ToUnixTimeSeconds(), p.Email, p.PasswordHash, p.Locale, p.Avatar, p.Newsletter,
        p.Status.ToString(), p.PurgeAt?.ToUnixTimeSeconds(), p.Facebook, p.Google, p.Apple, p.Chips, p.Jokers, p.Level, p.Experience,
    ];

    private Player Read(SqliteDataReader row) => Use(Player.Restore(
        new Player
        {
            Id = row.GetString(0),
            Name = row.GetString(1),
            Created = DateTimeOffset.FromUnixTimeSeconds(row.GetInt64(2)),
            Email = Text(row, 3),
            PasswordHash = Text(row, 4),
            Locale = row.GetString(5),
            Avatar = row.GetString(6),
            Newsletter = row.GetBoolean(7),
            Status = Enum.Parse<PlayerStatus>(row.GetString(8)),
            PurgeAt = row.IsDBNull(9) ? null : DateTimeOffset.FromUnixTimeSeconds(row.GetInt64(9)),
        },
        facebook: Text(row, 10), google: Text(row, 11), apple: Text(row, 12),
        chips: row.GetInt64(13), jokers: row.GetInt32(14), level: row.GetInt32(15), experience: row.GetInt64(16)));

    private static string? Text(SqliteDataReader row, int column) => row.IsDBNull(column) ? null : row.GetString(column);
}
