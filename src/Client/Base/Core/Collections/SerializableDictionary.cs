using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Vantor;

/// <summary>Base of every dictionary that records can hold, whatever its types.</summary>
public abstract class DrawableDictionary;

/// <summary>
/// A dictionary that a record stores as two lists, so that keys of any type keep their form and order. Until the first
/// write it holds nothing at all.
/// </summary>
public class SerializableDictionary<TKey, TValue> : DrawableDictionary, IDictionary<TKey, TValue>, IReadOnlyDictionary<TKey, TValue>, ISerializationCallbacks
    where TKey : notnull
{
    private Dictionary<TKey, TValue>? _dict;
    private readonly IEqualityComparer<TKey>? _comparer;
    // Only set while the record is written or read.
    public TKey[]? _keys;
    public TValue[]? _values;

    public SerializableDictionary() { }
    public SerializableDictionary(IEqualityComparer<TKey>? comparer) => _comparer = comparer;

    public SerializableDictionary(IDictionary<TKey, TValue> source)
    {
        foreach (var (key, value) in source) this[key] = value;
    }

    private Dictionary<TKey, TValue> Made => _dict ??= new(_comparer);
    /// <summary>The inner dictionary itself; null before the first write.</summary>
    public Dictionary<TKey, TValue>? GetDictionary() => _dict;

    public TValue this[TKey key]
    {
        get => _dict != null ? _dict[key] : throw new KeyNotFoundException($"The given key '{key}' was not present in the dictionary.");
        set => Made[key] = value;
    }

    public ICollection<TKey> Keys => Made.Keys;
    public ICollection<TValue> Values => Made.Values;
    IEnumerable<TKey> IReadOnlyDictionary<TKey, TValue>.Keys => Keys;
    IEnumerable<TValue> IReadOnlyDictionary<TKey, TValue>.Values => Values;
    public int Count => _dict?.Count ?? 0;
    public bool IsReadOnly => false;

    public void Add(TKey key, TValue value) => Made.Add(key, value);
    public void Add(KeyValuePair<TKey, TValue> item) => Made.Add(item.Key, item.Value);
    public bool ContainsKey(TKey key) => _dict?.ContainsKey(key) == true;
    public bool Contains(KeyValuePair<TKey, TValue> item) => _dict?.Contains(item) == true;
    public bool Remove(TKey key) => _dict?.Remove(key) == true;
    public bool Remove(KeyValuePair<TKey, TValue> item) => (_dict as ICollection<KeyValuePair<TKey, TValue>>)?.Remove(item) == true;
    public void Clear() => _dict?.Clear();
    public void CopyTo(KeyValuePair<TKey, TValue>[] array, int arrayIndex) => (_dict as ICollection<KeyValuePair<TKey, TValue>>)?.CopyTo(array, arrayIndex);

    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value)
    {
        if (_dict != null) return _dict.TryGetValue(key, out value);
        value = default;
        return false;
    }

    public IEnumerator<KeyValuePair<TKey, TValue>> GetEnumerator() => (_dict ?? Enumerable.Empty<KeyValuePair<TKey, TValue>>()).GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public void OnBeforeSerialize()
    {
        _keys = Count > 0 ? [.. Made.Keys] : null;
        _values = Count > 0 ? [.. Made.Values] : null;
    }

    /// <summary>Of two equal keys the later one counts; a key without a value has the default one.</summary>
    public void OnAfterDeserialize()
    {
        if (_keys != null && _values != null)
        {
            Made.Clear();
            for (var i = 0; i < _keys.Length; i++) Made[_keys[i]] = i < _values.Length ? _values[i] : default!;
        }
        (_keys, _values) = (null, null);
    }
}

public sealed class StringIntDictionary : SerializableDictionary<string, int>
{
    public StringIntDictionary() { }
    public StringIntDictionary(IDictionary<string, int> source) : base(source) { }
}
