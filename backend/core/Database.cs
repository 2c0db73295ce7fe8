using Microsoft.Data.Sqlite;

namespace Backend.Core;

/// <summary>The one SQLite file. It serves one caller at a time.</summary>
public sealed class Database : IDisposable
{
    private readonly SqliteConnection _connection;
    private readonly Dictionary<string, SqliteCommand> _commands = [];
    private SqliteTransaction? _transaction;

    /// <summary>Work within work that was begun, and how much of that has a savepoint.</summary>
    private int _nested, _saved;
    private long _version;

    public Database(string file)
    {
        _connection = Open(file);
        Run("pragma journal_mode = wal");
        Run("pragma synchronous = normal");
        Run("pragma foreign_keys = on");
    }

    /// <summary>What had to be done, where the file was found damaged.</summary>
    public Damage? Damage { get; private set; }

    /// <summary>Rows are not as they were written or read before: a change was taken back, or came from another program.</summary>
    public event Action? Changed;

    /// <summary>Grows with every row that is written.</summary>
    public int Changes => SQLitePCL.raw.sqlite3_total_changes(_connection.Handle);

    public T Transact<T>(Func<T> work)
    {
        using var transaction = _transaction = _connection.BeginTransaction();
        try
        {
            var version = One("pragma data_version", row => row.GetInt64(0));
            if (version != _version) Changed?.Invoke();
            _version = version;
            var result = work();
            transaction.Commit();
            return result;
        }
        catch
        {
            Changed?.Invoke();
            throw;
        }
        finally
        {
            // Where even a savepoint failed, nobody has counted back.
            (_transaction, _nested, _saved) = (null, 0, 0);
        }
    }

    /// <summary>Work within a transaction whose own changes go when it fails, while the rest stays.</summary>
    public void Nest(Action work)
    {
        var level = ++_nested;
        try
        {
            work();
        }
        catch
        {
            if (_saved >= level) Prepare("rollback to nested", []).ExecuteNonQuery();
            Changed?.Invoke();
            throw;
        }
        finally
        {
            if (_saved >= level)
            {
                Prepare("release nested", []).ExecuteNonQuery();
                _saved--;
            }
            _nested--;
        }
    }

    /// <summary>Runs a statement whose parameters are called $1, $2 and so on; gives the number of changed rows.</summary>
    public int Run(string sql, params ReadOnlySpan<object?> values)
    {
        // Who only looks needs no savepoint.
        for (; _saved < _nested; _saved++) Prepare("savepoint nested", []).ExecuteNonQuery();
        return Prepare(sql, values).ExecuteNonQuery();
    }

    public List<T> All<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object?> values)
    {
        using var reader = Prepare(sql, values).ExecuteReader();
        var rows = new List<T>();
        while (reader.Read()) rows.Add(read(reader));
        return rows;
    }

    public T? One<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object?> values)
    {
        using var reader = Prepare(sql, values).ExecuteReader();
        return reader.Read() ? read(reader) : default;
    }

    public void Dispose()
    {
        foreach (var command in _commands.Values) command.Dispose();
        _connection.Dispose();
    }

    private SqliteCommand Prepare(string sql, ReadOnlySpan<object?> values)
    {
        if (!_commands.TryGetValue(sql, out var command))
        {
            _commands[sql] = command = _connection.CreateCommand();
            command.CommandText = sql;
        }
        command.Transaction = _transaction;
        for (var i = 0; i < values.Length; i++)
        {
            if (i == command.Parameters.Count) command.Parameters.AddWithValue("$" + (i + 1), null);
            command.Parameters[i].Value = values[i] ?? DBNull.Value;
        }
        return command;
    }

    private SqliteConnection Open(string file)
    {
        try
        {
            return DatabaseRepair.Connect(file);
        }
        catch (SqliteException e) when (e.SqliteErrorCode is 11 or 26)
        {
            Damage = DatabaseRepair.Run(file);
            return DatabaseRepair.Connect(file);
        }
    }
}
