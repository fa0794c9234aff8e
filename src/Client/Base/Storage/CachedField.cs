/*
 * Ties one key to one type and picks the matching cache method from the value on Set and from the
 * fallback on Get, so callers needn't choose.
 */
using Vantor.ExposedInterface;

namespace Vantor.Common;

/// <summary>One typed value under a fixed key.</summary>
public sealed class CachedField<T>(string key, ICacheHelper cache)
{
    public void Set(T value)
    {
        // Goes by the value at run time, so a null string matches no case and throws.
        switch (value)
        {
            case int whole: cache.SaveIntToCache(key, whole); break;
            case float number: cache.SaveFloatToCache(key, number); break;
            case bool flag: cache.SaveBoolToCache(key, flag); break;
            case string text: cache.SaveStringToCache(key, text); break;
            case DateTime date: cache.SaveDateTime(key, date); break;
            case long large: cache.SaveLong(key, large); break;
            default: throw Unsupported();
        }
    }

    /// <summary>
    /// The arms share no common type, so each result is boxed unconverted and the cast back to T
    /// fits. Strings are told by T, which lets a null fallback through.
    /// </summary>
    public T Get(T fallback) => (T)(object)(fallback switch
    {
        int whole => cache.GetIntFromCache(key, whole),
        float number => cache.GetFloatFromCache(key, number),
        bool flag => cache.GetBoolFromCache(key, flag),
        DateTime date => cache.GetDateTimeFromCache(key, date),
        long large => cache.GetLong(key, large),
        _ when typeof(T) == typeof(string) => cache.GetStringFromCache(key, (string)(object)fallback!),
        _ => throw Unsupported(),
    });

    private static NotSupportedException Unsupported() => new($"Type {typeof(T)} is not supported by ICacheHelper.");
}
