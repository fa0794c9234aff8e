/*
 * Holds JSON as a tree of nodes that can be read leniently, changed, and written back as text.
 * Parse builds the tree through From, and the implicit operators turn plain C# values into nodes.
 * Reading a wrong kind or a missing place gives a default, while changing a wrong kind throws.
 * Output has two ways: Write gives ordinary JSON, and WriteQuoted gives the same tree escaped once
 * more, to stand as a string inside other JSON. Fix locks a tree with all its children, after
 * which its quoted bytes are kept; Copy gives a changeable one again.
 */
using System.Buffers;
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Engine;

/// <summary>
/// None means absent, Null means present with the value null. Both are written as null, but only a
/// Null is ever stored in an array or object.
/// </summary>
public enum JSONKind : byte { None, Null, Bool, Number, Text, Array, Object }

/// <summary>
/// A JSON tree that keeps the order of its keys. An absent key reads as a node of kind None,
/// which in turn reads as 0, false or empty text, so callers never test before they read.
/// </summary>
public sealed class JSONNode : IEnumerable<JSONNode>
{
    /// <summary>
    /// One instance shared by all failed lookups. It has no lists, so nothing can be set on it or
    /// added to it.
    /// </summary>
    public static readonly JSONNode None = new(JSONKind.None, null);

    /// <summary>
    /// The value of a Text, Number or Bool as text, numbers in the digits they came with; null for
    /// the other kinds.
    /// </summary>
    private readonly string? text_;
    private readonly List<JSONNode>? items_;
    /// <summary>
    /// Runs parallel to items_: keys_[i] names items_[i], so both must change together. It is null
    /// for an array, which is how the code tells the two apart.
    /// </summary>
    private readonly List<string>? keys_;
    /// <summary>
    /// Places by key, only for objects of more than 12 keys. Null means not built yet, or out of
    /// date after a removal.
    /// </summary>
    private Dictionary<string, int>? index_;
    private bool isFixed_;
    /// <summary>
    /// The finished bytes of WriteQuoted. They are kept only for a fixed node, as any later change
    /// would make them wrong.
    /// </summary>
    private byte[]? quoted_;

    private JSONNode(JSONKind kind, string? text)
    {
        Kind = kind;
        text_ = text;
        if (kind is JSONKind.Array or JSONKind.Object) items_ = [];
        if (kind is JSONKind.Object) keys_ = [];
    }

    public JSONKind Kind { get; }
    public static JSONNode Object() => new(JSONKind.Object, null);
    public static JSONNode Array() => new(JSONKind.Array, null);
    public static JSONNode Array(IEnumerable<JSONNode> items)
    {
        var node = Array();
        foreach (var item in items) node.Add(item);
        return node;
    }
    public static JSONNode Null() => new(JSONKind.Null, null);

    public bool Exists => Kind is not (JSONKind.None or JSONKind.Null);
    public bool IsObject => Kind == JSONKind.Object;
    public bool IsArray => Kind == JSONKind.Array;
    public int Count => items_?.Count ?? 0;
    public IReadOnlyList<string> Keys => keys_ ?? (IReadOnlyList<string>)[];

    public JSONNode this[int i] => items_ != null && i >= 0 && i < items_.Count ? items_[i] : None;

    [AllowNull]
    public JSONNode this[string key]
    {
        get => Find(key) is var i && i >= 0 ? items_![i] : None;
        set
        {
            // This also stops writing through a missing key: node["a"]["b"] = 1 throws when "a" is
            // absent, because node["a"] is then None.
            if (keys_ == null || isFixed_) throw new InvalidOperationException($"'{key}' set on a {(isFixed_ ? "fixed " : "")}JSON {Kind}");
            // None is stored as Null, so a key that was set still counts for Has.
            value = value is null || value.Kind == JSONKind.None ? Null() : value;
            var i = Find(key);
            // A key set again keeps its first place and takes the new value: a, b, a gives a, b
            // with the last a.
            if (i >= 0) { items_![i] = value; return; }
            keys_.Add(key);
            items_!.Add(value);
            // Without an index there is nothing to keep up: Find builds it from all keys when it
            // needs it.
            index_?.Add(key, keys_.Count - 1);
        }
    }

    public bool Has(string key) => Find(key) >= 0;

    public bool Remove(string key)
    {
        // An absent key gives false even on a fixed node; only a real removal throws there.
        var i = Find(key);
        if (i < 0) return false;
        if (isFixed_) throw new InvalidOperationException($"'{key}' removed from a fixed JSON {Kind}");
        keys_!.RemoveAt(i);
        items_!.RemoveAt(i);
        // The keys behind the removed one have all moved down by one, so the old places no longer
        // hold.
        index_ = null;
        return true;
    }

    public JSONNode Add(JSONNode? item)
    {
        if (Kind != JSONKind.Array || isFixed_) throw new InvalidOperationException($"item added to a {(isFixed_ ? "fixed " : "")}JSON {Kind}");
        items_!.Add(item is null || item.Kind == JSONKind.None ? Null() : item);
        return this;
    }

    /// <summary>The place of a key in the object; -1 when it has no such key. Short objects are scanned, long ones get an index on first use.</summary>
    private int Find(string key)
    {
        if (keys_ == null) return -1;
        if (keys_.Count <= 12)
        {
            for (var i = 0; i < keys_.Count; i++)
                if (keys_[i] == key) return i;
            return -1;
        }
        // The 13th key is the first to lead here. Later keys are added to the index by the setter.
        if (index_ == null)
        {
            var index = new Dictionary<string, int>(keys_.Count);
            for (var i = 0; i < keys_.Count; i++) index[keys_[i]] = i;
            index_ = index;
        }
        return index_.GetValueOrDefault(key, -1);
    }

    /// <summary>
    /// A number gives its own text, so 1.50 stays "1.50". Null, arrays and objects give empty text.
    /// </summary>
    public string Text => Kind is JSONKind.Text or JSONKind.Number or JSONKind.Bool ? text_! : "";
    public bool Bool => Kind switch
    {
        JSONKind.Bool => text_ == "true",
        JSONKind.Number => Double != 0,
        JSONKind.Text => text_!.Equals("true", StringComparison.OrdinalIgnoreCase) || text_ == "1",
        _ => false,
    };
    /// <summary>
    /// Text counts like a number: "12" gives 12, and text that is no number gives 0.
    /// </summary>
    public long Long
    {
        get
        {
            if (Kind == JSONKind.Bool) return text_ == "true" ? 1 : 0;
            if (Kind is not (JSONKind.Number or JSONKind.Text)) return 0;
            // Whole numbers are read directly, since a double would lose digits beyond 2^53:
            // 9007199254740993 would become 9007199254740992.
            if (long.TryParse(text_, NumberStyles.Integer, CultureInfo.InvariantCulture, out var whole)) return whole;
            var value = Double;
            // Fractions and exponents come here: 2.9 gives 2, -2.9 gives -2 and 1e3 gives 1000.
            // Values too large for a long stop at its limits before the cast.
            return double.IsNaN(value) ? 0 : value >= long.MaxValue ? long.MaxValue : value <= long.MinValue ? long.MinValue : (long)value;
        }
    }
    /// <summary>
    /// Stops at the limits instead of wrapping round: 3000000000 gives 2147483647.
    /// </summary>
    public int Int => (int)Math.Clamp(Long, int.MinValue, int.MaxValue);
    /// <summary>
    /// Text such as "NaN" gives 0, and a number too large for a double, such as 1e999, becomes the
    /// largest double.
    /// </summary>
    public double Double => Kind == JSONKind.Bool ? Long
        : Kind is JSONKind.Number or JSONKind.Text && double.TryParse(text_, NumberStyles.Float, CultureInfo.InvariantCulture, out var value)
            && !double.IsNaN(value)
            ? Math.Clamp(value, double.MinValue, double.MaxValue) : 0;
    // Whatever was read can be written again: JSON has no infinity.
    public float Float => (float)Math.Clamp(Double, float.MinValue, float.MaxValue);

    /// <summary>The values with their keys, in order; empty for anything but an object.</summary>
    public IEnumerable<KeyValuePair<string, JSONNode>> Entries
    {
        get
        {
            // Goes by index while the caller loops: a key added meanwhile is still visited, and
            // removing the current one skips the next.
            for (var i = 0; i < (keys_?.Count ?? 0); i++) yield return new(keys_![i], items_![i]);
        }
    }

    public IEnumerator<JSONNode> GetEnumerator() => (items_ ?? (IEnumerable<JSONNode>)[]).GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public int[] Ints() => [.. this.Select(n => n.Int)];
    public string[] Texts() => [.. this.Select(n => n.Text)];

    public static implicit operator JSONNode(string? value) => value == null ? Null() : new(JSONKind.Text, value);
    public static implicit operator JSONNode(bool value) => new(JSONKind.Bool, value ? "true" : "false");
    public static implicit operator JSONNode(int value) => new(JSONKind.Number, value.ToString(CultureInfo.InvariantCulture));
    public static implicit operator JSONNode(long value) => new(JSONKind.Number, value.ToString(CultureInfo.InvariantCulture));
    /// <summary>
    /// The text is made from the float itself: 0.1f gives "0.1", where going through double would
    /// give 0.10000000149011612.
    /// </summary>
    public static implicit operator JSONNode(float value) => Number(value, value.ToString("R", CultureInfo.InvariantCulture));
    public static implicit operator JSONNode(double value) => Number(value, value.ToString("R", CultureInfo.InvariantCulture));
    public static implicit operator JSONNode(int[]? values) => values == null ? Null() : Array(values.Select(v => (JSONNode)v));
    public static implicit operator JSONNode(string[]? values) => values == null ? Null() : Array(values.Select(v => (JSONNode)v));

    /// <summary>
    /// Refuses NaN and infinity when the node is made, so writing a tree can't fail on them later.
    /// </summary>
    private static JSONNode Number(double value, string text) =>
        double.IsFinite(value) ? new(JSONKind.Number, text) : throw new ArgumentException("JSON has no " + text);

    /// <summary>Reads JSON; throws <see cref="JsonException"/> on anything else.</summary>
    public static JSONNode Parse(string text)
    {
        using var document = JsonDocument.Parse(text, new JsonDocumentOptions
        {
            AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip, MaxDepth = 128,
        });
        // The elements are only valid until the document is disposed. From takes strings out of
        // them, so the tree outlives it.
        try { return From(document.RootElement); }
        // The text has half of a surrogate pair.
        catch (InvalidOperationException exception) { throw new JsonException(exception.Message, exception); }
    }

    /// <summary>Reads JSON; None when the text is empty or not JSON.</summary>
    public static JSONNode ParseOrNone(string? text)
    {
        if (string.IsNullOrWhiteSpace(text)) return None;
        try { return Parse(text); }
        catch (JsonException) { return None; }
    }

    private static JSONNode From(JsonElement element)
    {
        switch (element.ValueKind)
        {
            case JsonValueKind.Object:
                var node = Object();
                // Goes through the setter, so of a key that occurs twice the last value wins.
                foreach (var property in element.EnumerateObject()) node[property.Name] = From(property.Value);
                return node;
            case JsonValueKind.Array:
                var list = Array();
                foreach (var item in element.EnumerateArray()) list.items_!.Add(From(item));
                return list;
            case JsonValueKind.String: return element.GetString();
            // Keeps the digits as they were written: a long number or 1.10 comes out again
            // unchanged.
            case JsonValueKind.Number: return new(JSONKind.Number, element.GetRawText());
            case JsonValueKind.True: return true;
            case JsonValueKind.False: return false;
            default: return Null();
        }
    }

    /// <summary>
    /// Makes the node unchangeable. <see cref="WriteQuoted(IBufferWriter{byte})"/> then works out its text only once: for what is sent to many.
    /// </summary>
    public JSONNode Fix()
    {
        // Single values can't change anyway, so they are never marked. In a fixed node the
        // children are fixed already.
        if (items_ == null || isFixed_) return this;
        isFixed_ = true;
        // Makes the index of keys now: readers on several threads would do it at once.
        Find("");
        // Children are fixed in place, not copied: one that also sits in another tree is fixed
        // there too.
        foreach (var item in items_) item.Fix();
        return this;
    }

    public bool IsFixed => isFixed_;

    /// <summary>A copy that can be changed.</summary>
    public JSONNode Copy()
    {
        // A single value never changes.
        if (items_ == null) return this;
        // Starts unfixed, without index or kept bytes, even when this node is fixed.
        var copy = new JSONNode(Kind, null);
        if (keys_ != null) copy.keys_!.AddRange(keys_);
        foreach (var item in items_) copy.items_!.Add(item.Copy());
        return copy;
    }

    public override string ToString() => Write(false);

    /// <param name="ascii">Writes everything beyond ASCII as \u escapes.</param>
    public string Write(bool ascii)
    {
        var text = new StringBuilder();
        Write(text, ascii);
        return text.ToString();
    }

    private void Write(StringBuilder text, bool ascii)
    {
        switch (Kind)
        {
            case JSONKind.Object:
                text.Append('{');
                for (var i = 0; i < items_!.Count; i++)
                {
                    if (i > 0) text.Append(',');
                    // Keys are escaped like values, so with ascii set they too hold only ASCII.
                    WriteText(text, keys_![i], ascii);
                    text.Append(':');
                    items_[i].Write(text, ascii);
                }
                text.Append('}');
                break;
            case JSONKind.Array:
                text.Append('[');
                for (var i = 0; i < items_!.Count; i++)
                {
                    if (i > 0) text.Append(',');
                    items_[i].Write(text, ascii);
                }
                text.Append(']');
                break;
            case JSONKind.Text: WriteText(text, text_!, ascii); break;
            case JSONKind.Number or JSONKind.Bool: text.Append(text_); break;
            default: text.Append("null"); break;
        }
    }

    /// <summary>Writes the node as a string within other JSON, in UTF-8: the quotes around it are the caller's.</summary>
    public void WriteQuoted(IBufferWriter<byte> text)
    {
        // Only arrays and objects can be fixed, so WriteItems has its list here.
        if (isFixed_)
        {
            if (quoted_ == null)
            {
                // Written to a buffer of its own first, because the caller's may already hold
                // other text. Two threads may both get here; they then store equal bytes.
                var own = new ArrayBufferWriter<byte>();
                WriteItems(own);
                quoted_ = own.WrittenSpan.ToArray();
            }
            text.Write(quoted_);
        }
        else if (items_ != null) WriteItems(text);
        else if (Kind == JSONKind.Text) WriteQuoted(text, text_!);
        else WritePlain(text, text_ ?? "null");
    }

    /// <summary>
    /// The whole tree becomes one string, so nesting adds no further backslashes: {"a":["b"]} gives
    /// {\"a\":[\"b\"]}.
    /// </summary>
    private void WriteItems(IBufferWriter<byte> text)
    {
        text.Write(keys_ == null ? "["u8 : "{"u8);
        for (var i = 0; i < items_!.Count; i++)
        {
            if (i > 0) text.Write(","u8);
            if (keys_ != null)
            {
                WriteQuoted(text, keys_[i]);
                text.Write(":"u8);
            }
            // A fixed child puts in its kept bytes, even when this node isn't fixed.
            items_[i].WriteQuoted(text);
        }
        text.Write(keys_ == null ? "]"u8 : "}"u8);
    }

    /// <summary>
    /// Takes ASCII only: the space asked for is one byte for each character, and other characters
    /// need more.
    /// </summary>
    private static void WritePlain(IBufferWriter<byte> text, ReadOnlySpan<char> plain) =>
        text.Advance(Encoding.UTF8.GetBytes(plain, text.GetSpan(plain.Length)));

    private static void WriteQuoted(IBufferWriter<byte> text, string value)
    {
        text.Write("\\\""u8);
        for (var i = 0; i < value.Length; i++)
        {
            var plain = LengthOfPlain(value, i);
            WritePlain(text, value.AsSpan(i, plain));
            // The index now stands on the character to be escaped, and the loop's own step passes
            // it. When the run reached the end, there is none.
            if ((i += plain) == value.Length) break;
            // Escapes twice, for the inner JSON and for the string around it: a line break becomes
            // \n, then \\n, and a quote becomes \", then \\\".
            foreach (var c in Escape(value, i, false))
            {
                if (c is '"' or '\\') text.Write("\\"u8);
                Encoding.UTF8.GetBytes([c], text);
            }
        }
        text.Write("\\\""u8);
    }

    /// <summary>Characters that a JSON string holds without an escape.</summary>
    private static readonly SearchValues<char> plain_ = SearchValues.Create([.. Enumerable.Range(0x20, 0x7f - 0x20).Select(c => (char)c).Except("\"\\")]);

    /// <summary>
    /// Copies runs that need no escape in one go, then escapes the single character that ended the
    /// run.
    /// </summary>
    private static void WriteText(StringBuilder text, string value, bool ascii)
    {
        text.Append('"');
        for (var i = 0; i < value.Length; i++)
        {
            var plain = LengthOfPlain(value, i);
            text.Append(value, i, plain);
            if ((i += plain) == value.Length) break;
            text.Append(Escape(value, i, ascii));
        }
        text.Append('"');
    }

    /// <summary>How many characters, from an index on, need no escape: they are written at once.</summary>
    private static int LengthOfPlain(string value, int from)
    {
        // Gives 0 when the first character already needs an escape.
        var plain = value.AsSpan(from).IndexOfAnyExcept(plain_);
        return plain < 0 ? value.Length - from : plain;
    }

    private static string Escape(string value, int index, bool ascii) => value[index] switch
    {
        '"' => "\\\"",
        '\\' => "\\\\",
        '\n' => "\\n",
        '\r' => "\\r",
        '\t' => "\\t",
        // Half of a pair could never be read again.
        var c when char.IsSurrogate(c) && !IsPaired(value, index) => "\\ufffd",
        var c when c < 0x20 || ascii || char.IsSurrogate(c) => "\\u" + ((int)c).ToString("x4"),
        var c => c.ToString(),
    };

    /// <summary>
    /// Expects a surrogate at the index. A high half looks at the next character, a low half at the
    /// one before, so both halves of a pair get the same answer.
    /// </summary>
    private static bool IsPaired(string text, int index) =>
        char.IsHighSurrogate(text[index])
            ? index + 1 < text.Length && char.IsLowSurrogate(text[index + 1])
            : index > 0 && char.IsHighSurrogate(text[index - 1]);
}
