namespace Duzu;

/// <summary>When a value that is set is also stored.</summary>
internal enum When
{
    Always,
    /// <summary>When it differs from the present value, so that an untouched value follows its default.</summary>
    Changed,
    /// <summary>When it isn't null.</summary>
    Given,
    /// <summary>When it's neither null nor empty.</summary>
    Filled,
    Positive,
}

/// <summary>The key of a stored value: a fixed text, and what follows it at the moment of use, such as the player's id.</summary>
/// <param name="shared">The key under which earlier versions kept one value for the whole device: its first player goes on with that.</param>
internal readonly struct CacheKey(string text, Func<string>? rest = null, Func<string>? shared = null)
{
    public string? Shared => shared != null && DuzuCache.IsFirstPlayer ? shared() : null;
    public string Text => rest == null ? text : text + rest();
    public static implicit operator CacheKey(string text) => new(text);
}

/// <summary>One named value of this device. The settings are in memory: there is no copy to keep in step.</summary>
internal sealed class CacheValue<T>(CacheKey key, T otherwise, When when, Func<string, T, T> read, Action<string, T> write)
{
    public T Value
    {
        get => read(key.Text, key.Shared is { } shared ? read(shared, otherwise) : otherwise);
        set
        {
            var stores = when switch
            {
                When.Changed => !EqualityComparer<T>.Default.Equals(Value, value),
                When.Given => value is not null,
                When.Filled => value is not (null or ""),
                When.Positive => value is > 0,
                _ => true,
            };
            if (stores) write(key.Text, value);
        }
    }

    /// <summary>Reads a value that earlier versions have put elsewhere, until a new one is stored.</summary>
    public CacheValue<T> OnceUnder(CacheKey earlier) => new(key, otherwise, when, (text, fallback) => read(text, read(earlier.Text, fallback)), write);

    /// <summary>Stores the default value, whatever <see cref="When"/> says.</summary>
    public void Clear() => write(key.Text, otherwise);
}
