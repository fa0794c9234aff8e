using System.Collections.Concurrent;
using System.Security.Cryptography;

namespace Duzu.Backend.Accounts;

/// <summary>Random words that stand for something, for a while.</summary>
internal sealed class Tickets<T>(TimeSpan lifetime) where T : class
{
    private readonly ConcurrentDictionary<string, (T Value, DateTimeOffset End)> open_ = new();

    public string Issue(T value)
    {
        foreach (var (old, entry) in open_)
            if (entry.End < ServerTime.Now) open_.TryRemove(old, out _);
        var ticket = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(24));
        open_[ticket] = (value, ServerTime.Now + lifetime);
        return ticket;
    }

    public T? Find(string ticket) => open_.TryGetValue(ticket, out var entry) && entry.End > ServerTime.Now ? entry.Value : null;

    /// <summary>Nobody gets it again.</summary>
    public T? Take(string ticket) => open_.TryRemove(ticket, out var entry) && entry.End > ServerTime.Now ? entry.Value : null;
}
