using System.Collections.Concurrent;
using System.Security.Cryptography;

namespace Duzu.Backend.Accounts;

/// <summary>Tickets: words that stand for a value for a while, most of them random.</summary>
internal sealed class Tickets<T>(TimeSpan lifetime) where T : class
{
    private readonly ConcurrentDictionary<string, (T Value, DateTimeOffset End)> open_ = new();

    public string Issue(T value)
    {
        var ticket = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(24));
        _ = FindOrAdd(ticket, () => value);
        return ticket;
    }

    /// <summary>The value of a ticket that the caller has chosen; a new ticket gets one.</summary>
    /// <param name="ticket">The ticket.</param>
    /// <param name="make">Makes the value of a new ticket.</param>
    public T FindOrAdd(string ticket, Func<T> make)
    {
        foreach (var (old, entry) in open_)
            if (entry.End < ServerTime.Now) open_.TryRemove(old, out _);
        return open_.GetOrAdd(ticket, _ => (make(), ServerTime.Now + lifetime)).Value;
    }

    public T? Find(string ticket) => open_.TryGetValue(ticket, out var entry) && entry.End > ServerTime.Now ? entry.Value : null;

    /// <summary>Uses up a ticket, and returns its value; null when there is no such ticket.</summary>
    public T? Take(string ticket) => open_.TryRemove(ticket, out var entry) && entry.End > ServerTime.Now ? entry.Value : null;
}
