namespace Duzu.Backend.Store;

/// <param name="Number">Counted from 1.</param>
public readonly record struct Turn<T>(int Number, DateTimeOffset From, DateTimeOffset Until, T Value);

public static class Turn
{
    /// <summary>Which one is on; 0 and less before the first.</summary>
    public static int NumberAt(DateTimeOffset time, DateTimeOffset begins, double days) => (int)Math.Floor((time - begins).TotalDays / days) + 1;
}

/// <summary>Content of which one takes the other's place by itself; after the last the first comes again.</summary>
public sealed class Rotation<T>(ContentFiles content) where T : class
{
    private readonly Dictionary<string, Content<T>> all_ = [];

    /// <param name="begins">The first one.</param>
    /// <param name="order">Their files.</param>
    public Turn<T> Find(DateTimeOffset begins, double days, string[] order, int number)
    {
        var before = Math.Max(0, number - 1);
        var name = order[before % order.Length];
        lock (all_)
        {
            if (!all_.TryGetValue(name, out var found)) all_[name] = found = content.Open<T>(name);
            return new(before + 1, begins.AddDays(days * before), begins.AddDays(days * (before + 1)), found.Always);
        }
    }
}
