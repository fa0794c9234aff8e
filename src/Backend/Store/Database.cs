using Microsoft.Data.Sqlite;

namespace Duzu.Backend.Store;

/// <summary>An SQLite file. One writer at a time, and whatever writes does so within a <see cref="Change{T}"/>.</summary>
public sealed class Database : IDisposable
{
    private readonly SqliteConnection connection_;
    private readonly Lock lock_ = new();
    private SqliteTransaction? change_;
    private readonly List<Action> afterChange_ = [];
    private readonly Dictionary<string, SqliteCommand> idle_ = [];

    public Database(string path)
    {
        connection_ = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        connection_.Open();
        try { SetUp(); }
        catch (SqliteException exception) when (IsFull(exception))
        {
            // SQLite needs no room beside a file that nobody else may open; it has to know before it first looks.
            connection_.Close();
            connection_.Open();
            SetUp("PRAGMA locking_mode=EXCLUSIVE; ");
        }
    }

    private void SetUp(string first = "")
    {
        using var settings = Command(first + "PRAGMA journal_mode=WAL; PRAGMA synchronous=NORMAL; PRAGMA foreign_keys=ON; SELECT 1 FROM sqlite_master", []);
        settings.ExecuteNonQuery();
    }

    /// <summary>The disk has no room left.</summary>
    public static bool IsFull(SqliteException exception) => exception.SqliteErrorCode is SQLitePCL.raw.SQLITE_FULL or SQLitePCL.raw.SQLITE_IOERR;

    /// <summary>Runs the work as one transaction: all of it happens or, when it throws, nothing. A change within a change is part of it.</summary>
    public T Change<T>(Func<T> work)
    {
        lock (lock_)
        {
            if (change_ != null) return work();
            using var transaction = connection_.BeginTransaction();
            change_ = transaction;
            T result;
            try
            {
                result = work();
                transaction.Commit();
            }
            catch
            {
                afterChange_.Clear();
                throw;
            }
            finally { change_ = null; }
            Action[] after = [.. afterChange_];
            afterChange_.Clear();
            foreach (var follow in after) follow();
            return result;
        }
    }

    /// <summary>For what others are told: only once it has happened, and never when it was taken back. Outside of a change at once.</summary>
    public void AfterChange(Action work)
    {
        if (change_ != null && lock_.IsHeldByCurrentThread) afterChange_.Add(work);
        else work();
    }

    public void Change(Action work) => Change(() => { work(); return true; });

    /// <summary>A change that the disk has no room for is done once more without writing: what would write throws, for nothing of it would last.</summary>
    public T ChangeOrRead<T>(Func<T> work)
    {
        try { return Change(work); }
        catch (SqliteException exception) when (IsFull(exception))
        {
            return Change(() =>
            {
                CanWrite = false;
                try { return work(); }
                finally { CanWrite = true; }
            });
        }
    }

    public bool CanWrite { get; private set; } = true;

    /// <summary>A piece of a change: when it throws, only the piece is taken back.</summary>
    public void Part(Action work)
    {
        if (change_ == null || !lock_.IsHeldByCurrentThread) throw new InvalidOperationException("A part of no change");
        Run("SAVEPOINT part");
        var before = afterChange_.Count;
        try { work(); }
        catch
        {
            afterChange_.RemoveRange(before, afterChange_.Count - before);
            Run("ROLLBACK TO part");
            throw;
        }
        finally { Run("RELEASE part"); }
    }

    public int Execute(string sql, params (string Name, object? Value)[] values)
    {
        // Written alone, it would stay when what belongs to it fails.
        if (!lock_.IsHeldByCurrentThread || change_ == null) throw new InvalidOperationException("Written outside of a change: " + sql);
        if (!CanWrite) throw new IOException("The disk is full");
        return Run(sql, values);
    }

    private int Run(string sql, params (string Name, object? Value)[] values)
    {
        var command = Command(sql, values);
        var changed = command.ExecuteNonQuery();
        Keep(command);
        return changed;
    }

    public List<T> Query<T>(string sql, Func<SqliteDataReader, T> read, params (string Name, object? Value)[] values)
    {
        lock (lock_)
        {
            var command = Command(sql, values);
            var rows = new List<T>();
            using (var reader = command.ExecuteReader())
                while (reader.Read()) rows.Add(read(reader));
            Keep(command);
            return rows;
        }
    }

    /// <summary>One that is in use, for rows that lead to the same question, isn't among the idle ones.</summary>
    private SqliteCommand Command(string sql, (string Name, object? Value)[] values)
    {
        if (!idle_.Remove(sql, out var command))
        {
            command = connection_.CreateCommand();
            command.CommandText = sql;
        }
        command.Transaction = change_;
        command.Parameters.Clear();
        foreach (var (name, value) in values) command.Parameters.AddWithValue(name, value ?? DBNull.Value);
        return command;
    }

    /// <summary>Most of what a short command costs is its translation: SQLite remembers it with the command. One that fails is left behind.</summary>
    private void Keep(SqliteCommand command)
    {
        if (!idle_.TryAdd(command.CommandText, command)) command.Dispose();
    }

    public void Dispose()
    {
        lock (lock_) connection_.Dispose();
    }
}
