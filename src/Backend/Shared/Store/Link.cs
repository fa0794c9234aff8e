using Microsoft.Data.Sqlite;

namespace Duzu.Backend.Store;

/// <summary>One connection to the file. It's used by one thread at a time.</summary>
internal sealed class Link(SqliteConnection connection) : IDisposable
{
    private readonly Dictionary<string, SqliteCommand> idle_ = [];

    public SqliteTransaction? Change { get; set; }

    public SqliteTransaction Begin() => Change = connection.BeginTransaction();

    /// <summary>Begins to read: all is as it stands at the first question.</summary>
    public SqliteTransaction BeginReading() => Change = connection.BeginTransaction(deferred: true);

    public int Run(string sql, params (string Name, object? Value)[] values)
    {
        var command = Command(sql, values);
        var changed = command.ExecuteNonQuery();
        Keep(command);
        return changed;
    }

    public List<T> Query<T>(string sql, Func<SqliteDataReader, T> read, (string Name, object? Value)[] values)
    {
        var command = Command(sql, values);
        var rows = new List<T>();
        using (var reader = command.ExecuteReader())
            while (reader.Read()) rows.Add(read(reader));
        Keep(command);
        return rows;
    }

    /// <summary>A command for a query. One that is still reading rows isn't among the idle ones, so the same query can be put once more meanwhile.</summary>
    private SqliteCommand Command(string sql, (string Name, object? Value)[] values)
    {
        if (!idle_.Remove(sql, out var command))
        {
            command = connection.CreateCommand();
            command.CommandText = sql;
        }
        command.Transaction = Change;
        command.Parameters.Clear();
        foreach (var (name, value) in values) command.Parameters.AddWithValue(name, value ?? DBNull.Value);
        return command;
    }

    /// <summary>
    /// Keeps a command for the same query: most of what a short one costs is its compilation, which SQLite keeps with the command. One that fails
    /// isn't kept.
    /// </summary>
    private void Keep(SqliteCommand command)
    {
        if (!idle_.TryAdd(command.CommandText, command)) command.Dispose();
    }

    public void Dispose() => connection.Dispose();
}
