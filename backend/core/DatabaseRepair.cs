using Microsoft.Data.Sqlite;

namespace Backend.Core;

/// <summary>A database was found damaged, and what could be read was saved.</summary>
/// <param name="KeptFile">The damaged file, set aside.</param>
public sealed record Damage(string KeptFile, int SavedRows);

/// <summary>
/// One wrong bit must not cost everybody everything: a damaged file is set aside, and all that can still be read is copied
/// into a new one. What cannot is begun anew, so that the backend starts instead of failing for ever.
/// </summary>
internal static class DatabaseRepair
{
    /// <summary>Opens a sound database; throws for a damaged one.</summary>
    public static SqliteConnection Connect(string file)
    {
        var connection = Open(file);
        try
        {
            using var check = connection.CreateCommand();
            check.CommandText = "pragma quick_check(1)";
            if (check.ExecuteScalar() is not "ok") throw new SqliteException("The file is damaged.", 11);
            return connection;
        }
        catch
        {
            connection.Dispose();
            throw;
        }
    }

    public static Damage Run(string file)
    {
        // The damaged file keeps its place until all is copied: who is interrupted begins again.
        var repaired = file + ".repaired";
        File.Delete(repaired);
        var saved = CopyAll(file, repaired);

        var kept = $"{file}.broken-{DateTime.UtcNow:yyyyMMddHHmmss}";
        // The latest changes may still lie beside the file.
        foreach (var part in new[] { "", "-wal" })
            if (File.Exists(file + part)) File.Move(file + part, kept + part, overwrite: true);
        File.Delete(file + "-shm");
        File.Move(repaired, file);
        return new Damage(kept, saved);
    }

    private static int CopyAll(string from, string to)
    {
        using var target = Open(to);
        using var transaction = target.BeginTransaction();
        var saved = 0;
        Try(() =>
        {
            using var source = Open(from, SqliteOpenMode.ReadOnly);
            var tables = new List<(string Name, string Sql)>();
            var others = new List<string>();
            Try(() => Read(source, "select type, name, sql from sqlite_schema where sql is not null and name not like 'sqlite_%'", row =>
            {
                if (row.GetString(0) == "table") tables.Add((row.GetString(1), row.GetString(2)));
                else others.Add(row.GetString(2));
            }));
            foreach (var (name, sql) in tables)
                Try(() =>
                {
                    Write(target, sql);
                    saved += Copy(source, target, name);
                });
            foreach (var sql in others) Try(() => Write(target, sql));
        });
        transaction.Commit();
        return saved;
    }

    /// <summary>Reads a table from both ends up to where it is damaged.</summary>
    private static int Copy(SqliteConnection source, SqliteConnection target, string table)
    {
        var name = $"\"{table.Replace("\"", "\"\"")}\"";
        var key = new List<string>();
        Read(source, $"select name from pragma_table_info('{table.Replace("'", "''")}') where pk > 0 order by pk", row => key.Add($"\"{row.GetString(0)}\""));
        var saved = 0;
        foreach (var direction in new[] { "asc", "desc" })
        {
            var order = string.Join(", ", key.DefaultIfEmpty("rowid").Select(column => $"{column} {direction}"));
            Try(() => Read(source, $"select * from {name} not indexed order by {order}", row =>
            {
                using var insert = target.CreateCommand();
                var places = Enumerable.Range(0, row.FieldCount).Select(column => "$" + column).ToList();
                insert.CommandText = $"insert or ignore into {name} values ({string.Join(", ", places)})";
                foreach (var place in places) insert.Parameters.AddWithValue(place, row.GetValue(insert.Parameters.Count));
                saved += insert.ExecuteNonQuery();
            }));
        }
        return saved;
    }

    private static SqliteConnection Open(string file, SqliteOpenMode mode = SqliteOpenMode.ReadWriteCreate)
    {
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Mode = mode, Pooling = false, ForeignKeys = false }.ToString());
        connection.Open();
        return connection;
    }

    private static void Read(SqliteConnection source, string sql, Action<SqliteDataReader> take)
    {
        using var command = source.CreateCommand();
        command.CommandText = sql;
        using var rows = command.ExecuteReader();
        while (rows.Read()) take(rows);
    }

    private static void Write(SqliteConnection target, string sql)
    {
        using var command = target.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }

    /// <summary>What fails here is lost, and the rest goes on.</summary>
    private static void Try(Action work)
    {
        try
        {
            work();
        }
        catch (SqliteException)
        {
        }
    }
}
