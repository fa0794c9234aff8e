/*
 * Checks the store's rules for threads, each test on a database file of its own: a read goes on
 * beside an open change and sees what was there before it, work given to TryRead is dropped if it
 * wants to write, and whoever holds a lock from NewLock is refused.
 */
namespace Duzu.Backend.Tests;

public sealed class DatabaseTests : IDisposable
{
    private readonly string folder_ = Directory.CreateTempSubdirectory("duzu-database").FullName;
    private readonly Database database_;

    public DatabaseTests()
    {
        database_ = new(Path.Combine(folder_, "a.db"));
        database_.Change(() => database_.Execute("CREATE TABLE coins (n INTEGER)"));
    }

    public void Dispose()
    {
        database_.Dispose();
        Directory.Delete(folder_, true);
    }

    private int Coins => database_.Query("SELECT count(*) FROM coins", row => row.GetInt32(0))[0];

    [Fact]
    public void Who_only_reads_doesnt_wait_for_who_writes()
    {
        using var hasRead = new ManualResetEventSlim();
        var told = new List<int>();
        var reader = new Thread(() =>
        {
            // The Change in here only reads, so TryRead lets it pass and hands out the count.
            Assert.True(database_.TryRead(() => database_.Change(() => Coins), out var coins));
            told.Add(coins);
            hasRead.Set();
        });
        database_.Change(() =>
        {
            database_.Execute("INSERT INTO coins VALUES (1)");
            reader.Start();
            // Holding the change open until the reader is done proves that the two overlap; the
            // time limit makes a blocked reader fail the test instead of hanging it.
            Assert.True(hasRead.Wait(TimeSpan.FromSeconds(30)));
        });
        Assert.Equal([0], told);
        Assert.Equal(1, Coins);
    }

    [Fact]
    public void Work_that_wanted_to_write_has_done_nothing_even_when_it_hides_that()
    {
        var told = 0;
        Assert.False(database_.TryRead(() =>
        {
            database_.AfterChange(() => told++);
            database_.ChangeAlso(() => database_.Execute("INSERT INTO coins VALUES (1)"));
            try { database_.Change(() => database_.Execute("INSERT INTO coins VALUES (1)")); }
            catch (Exception) { }
            return true;
        }, out _));
        // Swallowing the exception doesn't help: TryRead still says false, and neither the
        // callback nor either of the two inserts has left a trace.
        Assert.Equal((0, 0), (told, Coins));

        // With nothing else to write, what belongs to it is written afterwards.
        Assert.True(database_.TryRead(() => { database_.ChangeAlso(() => database_.Execute("INSERT INTO coins VALUES (1)")); return true; }, out _));
        Assert.Equal(1, Coins);
    }
    [Fact]
    public void Whoever_holds_a_lock_that_changes_wait_for_cant_ask_the_store()
    {
        // Services are made while others change something.
        var made = database_.Change(() => Task.Run(database_.NewLock).WaitAsync(TimeSpan.FromSeconds(30)).Result);
        foreach (Action ask in new Action[] { () => _ = Coins, () => database_.Change(() => { }), () => database_.TryRead(() => true, out _) })
        {
            // If the holder waited for the store while a change in it waited for this lock,
            // neither would ever go on, so it's refused at once. The same call passes when the
            // lock is free.
            lock (made) Assert.Throws<InvalidOperationException>(ask);
            ask();
        }
    }
}
