using System.Collections.Concurrent;
using System.Security.Cryptography;

namespace Duzu.Backend.Accounts;

/// <summary>Random words that stand for something, for a while.</summary>
internal sealed class Tickets<T>(TimeSpan lifetime) where T : class
{
    private readonly ConcurrentDictionary<string, (T Value, DateTimeOffset End)> open_ = new();

    public string Issue(T value)
    {
        var ticket = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(24));
        _ = FindOrAdd(ticket, () => value);
        return ticket;
    }

    /// <summary>What a word stands for that others have chosen.</summary>
    /// <param name="ticket">The word.</param>
    /// <param name="make">Makes what it stands for from now on, when it's new.</param>
    public T FindOrAdd(string ticket, Func<T> make)
    {
        foreach (var (old, entry) in open_)
            if (entry.End < ServerTime.Now) open_.TryRemove(old, out _);
        return open_.GetOrAdd(ticket, _ => (make(), ServerTime.Now + lifetime)).Value;
    }

    public T? Find(string ticket) => open_.TryGetValue(ticket, out var entry) && entry.End > ServerTime.Now ? entry.Value : null;

    /// <summary>What a word stands for, which nobody gets again.</summary>
    public T? Take(string ticket) => open_.TryRemove(ticket, out var entry) && entry.End > ServerTime.Now ? entry.Value : null;
}
