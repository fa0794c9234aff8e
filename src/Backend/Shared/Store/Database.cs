using System.Collections.Concurrent;
using System.Collections.Immutable;
using Microsoft.Data.Sqlite;

namespace Duzu.Backend.Store;

/// <summary>
/// An SQLite file. One writer at a time, and whatever writes does so within a <see cref="Change{T}"/>. Whoever reads outside of one waits
/// for nobody, and sees what has last been written.
/// </summary>
public sealed class Database : IDisposable
{
    private static readonly TimeSpan tidies_ = TimeSpan.FromSeconds(1);

    private readonly Link writer_;
    private readonly ConcurrentBag<Link> readers_ = [];
    private readonly Lock lock_ = new();
    private ImmutableArray<Lock> awaited_ = [];
    private readonly List<Action> afterChange_ = [];
    /// <summary>The parts of the change that run, from the outermost, and whether each has written by now.</summary>
    private readonly List<bool> parts_ = [];
    private readonly bool isAlone_;
    private readonly Timer? tidy_;
    private long written_, tidied_;

    /// <summary>The transaction in which this thread reads; null outside of one.</summary>
    [ThreadStatic]
    private static Reading? reading_;

    private sealed record Reading(Database Of, Link Link)
    {
        public List<Action> After { get; } = [];
        public bool Writes { get; set; }
    }

    /// <summary>Thrown when something is to be written within <see cref="TryRead{T}"/>.</summary>
    public sealed class NeedsChange : Exception;

    public string File { get; }

    /// <exception cref="DamagedFileException">Much can be read from such a file, and written to it, until all is lost.</exception>
    public Database(string file)
    {
        File = file;
        var connection = Open(SqliteOpenMode.ReadWriteCreate);
        writer_ = new(connection);
        try { SetUp(); }
        catch (DamagedFileException)
        {
            writer_.Dispose();
            throw;
        }
        catch (SqliteException exception) when (IsFull(exception))
        {
            // SQLite needs no room beside a file that nobody else may open; it has to know before it first looks.
            connection.Close();
            connection.Open();
            SetUp("PRAGMA locking_mode=EXCLUSIVE; ");
            isAlone_ = true;
            return;
        }
        tidy_ = new(_ => Tidy(), null, tidies_, tidies_);
    }

    private SqliteConnection Open(SqliteOpenMode mode)
    {
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = File, Pooling = false, Mode = mode }.ToString());
        connection.Open();
        return connection;
    }

    /// <summary>Opens a connection for reading. There are as many as have read at the same moment, so each has a small cache.</summary>
    private Link NewReader()
    {
        var reader = new Link(Open(SqliteOpenMode.ReadWrite));
        reader.Run("PRAGMA cache_size=-400");
        return reader;
    }

    /// <summary>
    /// Checks and sets up the file. Changes first go into a log beside the database, which the writer moves into it only when the log has grown large.
    /// </summary>
    private void SetUp(string first = "")
    {
        string state;
        try
        {
            writer_.Run(first + "PRAGMA journal_mode=WAL; PRAGMA synchronous=NORMAL; PRAGMA wal_autocheckpoint=16000; PRAGMA foreign_keys=ON");
            state = writer_.Query("PRAGMA quick_check(1)", row => row.GetString(0), [])[0];
        }
        catch (SqliteException exception) when (exception.SqliteErrorCode is SQLitePCL.raw.SQLITE_CORRUPT or SQLitePCL.raw.SQLITE_NOTADB)
        {
            state = exception.Message;
        }
        if (state != "ok") throw new DamagedFileException(File, state.Split('\n')[^1]);
    }

    /// <summary>
    /// Moves what was written from the log into the database, on a connection of its own: a writer that waited for the disk would hold up everybody.
    /// </summary>
    private void Tidy()
    {
        var written = Volatile.Read(ref written_);
        if (written == tidied_ || !readers_.TryTake(out var reader)) return;
        try
        {
            reader.Run("PRAGMA wal_checkpoint(PASSIVE)");
            tidied_ = written;
        }
        // Whoever writes hears of a disk that is full.
        catch (SqliteException) { }
        finally { readers_.Add(reader); }
    }

    /// <summary>Whether the disk has no room left.</summary>
    public static bool IsFull(SqliteException exception) => exception.SqliteErrorCode is SQLitePCL.raw.SQLITE_FULL or SQLitePCL.raw.SQLITE_IOERR;

    /// <summary>
    /// Makes a lock for a service that is asked within changes. Whoever holds such a lock can't ask the store, which throws each time: otherwise the two would
    /// wait for each other one day, and everybody for them.
    /// </summary>
    public Lock NewLock()
    {
        var made = new Lock();
        ImmutableInterlocked.Update(ref awaited_, all => all.Add(made));
        return made;
    }

    private void MustNotBeAwaited()
    {
        foreach (var one in awaited_)
            if (one.IsHeldByCurrentThread) throw new InvalidOperationException("The store is asked under a lock that changes wait for");
    }

    private bool IsInChange => lock_.IsHeldByCurrentThread && writer_.Change != null;
    private Reading? Now => reading_ is { } reading && reading.Of == this ? reading : null;

    /// <summary>
    /// Does work that may change something, but seldom does: it waits for nobody, and sees everything as it stood at one moment. False as soon as there is
    /// something to write: then nothing has happened, and it has to be done as a <see cref="Change{T}"/>.
    /// </summary>
    public bool TryRead<T>(Func<T> work, out T? result)
    {
        MustNotBeAwaited();
        result = default;
        if (isAlone_ || IsInChange || Now != null) return false;
        if (!readers_.TryTake(out var link)) link = NewReader();
        var reading = reading_ = new(this, link);
        try
        {
            using var transaction = link.BeginReading();
            result = work();
        }
        catch (Exception) when (reading.Writes) { }
        finally
        {
            link.Change = null;
            reading_ = null;
            readers_.Add(link);
        }
        if (reading.Writes)
        {
            result = default;
            return false;
        }
        foreach (var follow in reading.After) follow();
        return true;
    }

    /// <summary>Runs the work as one transaction: all of it happens or, when it throws, nothing. A change within a change is part of it.</summary>
    public T Change<T>(Func<T> work)
    {
        MustNotBeAwaited();
        if (Now != null) return work();
        lock (lock_)
        {
            if (writer_.Change != null) return work();
            T result;
            using (var transaction = writer_.Begin())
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
                finally { writer_.Change = null; }
            Action[] after = [.. afterChange_];
            afterChange_.Clear();
            foreach (var follow in after) follow();
            return result;
        }
    }

    /// <summary>
    /// Does work, such as telling others, only once the present change has happened, and never when it was taken back. Outside of a change it's done at once.
    /// </summary>
    public void AfterChange(Action work)
    {
        if (Now is { } reading) reading.After.Add(work);
        else if (IsInChange) afterChange_.Add(work);
        else work();
    }

    /// <summary>
    /// Does work as a part of the change that runs. Within <see cref="TryRead{T}"/>, which has found nothing else to change, the work becomes a change of its
    /// own, afterwards.
    /// </summary>
    public void ChangeAlso(Action work)
    {
        if (Now is { } reading) reading.After.Add(() =>
        {
            try { Change(work); }
            // What was read is worth more than this.
            catch (SqliteException exception) when (IsFull(exception)) { }
        });
        else Change(work);
    }

    public void Change(Action work) => Change(() => { work(); return true; });

    /// <summary>
    /// Does a change. When the disk has no room for it, the work is done once more with <see cref="CanWrite"/> false: what writes all the same throws, for
    /// nothing of it would last.
    /// </summary>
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

    /// <summary>Does a piece of a change: when it throws, only the piece is taken back.</summary>
    public void Part(Action work)
    {
        if (Now != null)
        {
            work();
            return;
        }
        if (!IsInChange) throw new InvalidOperationException("A part of no change");
        var before = afterChange_.Count;
        parts_.Add(false);
        try { work(); }
        catch
        {
            afterChange_.RemoveRange(before, afterChange_.Count - before);
            if (parts_[^1]) writer_.Run("ROLLBACK TO part");
            throw;
        }
        finally
        {
            if (parts_[^1]) writer_.Run("RELEASE part");
            parts_.RemoveAt(parts_.Count - 1);
        }
    }

    public int Execute(string sql, params (string Name, object? Value)[] values)
    {
        if (Now is { } reading)
        {
            reading.Writes = true;
            throw new NeedsChange();
        }
        // Written alone, it would stay when what belongs to it fails.
        if (!IsInChange) throw new InvalidOperationException("Written outside of a change: " + sql);
        if (!CanWrite) throw new IOException("The disk is full");
        // Most parts only read: there is nothing to take back before the first that writes.
        for (var part = parts_.IndexOf(false); part >= 0 && part < parts_.Count; part++)
        {
            writer_.Run("SAVEPOINT part");
            parts_[part] = true;
        }
        Volatile.Write(ref written_, written_ + 1);
        return writer_.Run(sql, values);
    }

    public List<T> Query<T>(string sql, Func<SqliteDataReader, T> read, params (string Name, object? Value)[] values)
    {
        MustNotBeAwaited();
        if (Now is { } reading) return reading.Link.Query(sql, read, values);
        if (isAlone_ || IsInChange)
            lock (lock_) return writer_.Query(sql, read, values);
        if (!readers_.TryTake(out var reader)) reader = NewReader();
        try { return reader.Query(sql, read, values); }
        finally { readers_.Add(reader); }
    }

    public void Dispose()
    {
        using var hasTidied = new ManualResetEvent(false);
        if (tidy_?.Dispose(hasTidied) == true) hasTidied.WaitOne();
        lock (lock_)
        {
            foreach (var reader in readers_) reader.Dispose();
            writer_.Dispose();
        }
    }
}

public sealed class DamagedFileException(string path, string fault) : Exception($"{path} is damaged: {fault}");
