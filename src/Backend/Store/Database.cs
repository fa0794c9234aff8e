using Microsoft.Data.Sqlite;

namespace Duzu.Backend.Store;

/// <summary>The SQLite file. One writer at a time; every change runs in a transaction.</summary>
public sealed class Database : IDisposable
{
    private readonly SqliteConnection connection_;
    private readonly Lock lock_ = new();
    private bool isChanging_;

    public Database(string path)
    {
        connection_ = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        connection_.Open();
        Execute("PRAGMA journal_mode=WAL; PRAGMA synchronous=NORMAL; PRAGMA foreign_keys=ON");
    }

    /// <summary>Creates what a feature keeps, if it isn't there: "CREATE TABLE IF NOT EXISTS ...".</summary>
    public void Ensure(string schema) => Execute(schema);

    /// <summary>Runs the work as one transaction: all of it happens or, when it throws, nothing. A change within a change is part of it.</summary>
    public T Change<T>(Func<T> work)
    {
        lock (lock_)
        {
            if (isChanging_) return work();
            using var transaction = connection_.BeginTransaction();
            isChanging_ = true;
            try
            {
                var result = work();
                transaction.Commit();
                return result;
            }
            finally { isChanging_ = false; }
        }
    }

    public void Change(Action work) => Change(() => { work(); return true; });

    public int Execute(string sql, params (string Name, object? Value)[] values)
    {
        lock (lock_)
        {
            using var command = Command(sql, values);
            return command.ExecuteNonQuery();
        }
    }

    public List<T> Query<T>(string sql, Func<SqliteDataReader, T> read, params (string Name, object? Value)[] values)
    {
        lock (lock_)
        {
            using var command = Command(sql, values);
            using var reader = command.ExecuteReader();
            var rows = new List<T>();
            while (reader.Read()) rows.Add(read(reader));
            return rows;
        }
    }

    private SqliteCommand Command(string sql, (string Name, object? Value)[] values)
    {
        var command = connection_.CreateCommand();
        command.CommandText = sql;
        foreach (var (name, value) in values) command.Parameters.AddWithValue(name, value ?? DBNull.Value);
        return command;
    }

    public void Dispose()
    {
        lock (lock_) connection_.Dispose();
    }
}
