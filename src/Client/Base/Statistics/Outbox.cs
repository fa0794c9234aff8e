namespace TW;

/// <summary>Rows that are sent at once, those of each sender together. What the server doesn't take stays until the next try.</summary>
internal sealed class Outbox(Func<string, Task<bool>> post)
{
    private readonly List<(string Head, string Text)> rows_ = [];
    private readonly SemaphoreSlim sending_ = new(1);

    public void Add(string head, string text)
    {
        lock (rows_) rows_.Add((head, text));
    }

    /// <summary>Takes out the rows of the first sender.</summary>
    public (string Head, string Text)[] Take()
    {
        lock (rows_)
        {
            var taken = rows_.TakeWhile(row => row.Head == rows_[0].Head).ToArray();
            rows_.RemoveRange(0, taken.Length);
            return taken;
        }
    }

    /// <summary>Sends all rows, one sender after the other; false when the server doesn't take them.</summary>
    public async Task<bool> Send()
    {
        // A call that is still sending takes along what has come meanwhile, unless the server is away.
        if (!await sending_.WaitAsync(0)) return true;
        try
        {
            while (Take() is { Length: > 0 } rows)
            {
                if (await post(rows[0].Head + string.Concat(rows.Select(row => row.Text)))) continue;
                lock (rows_) rows_.InsertRange(0, rows);
                return false;
            }
            return true;
        }
        finally { sending_.Release(); }
    }
}
