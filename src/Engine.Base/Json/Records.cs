using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.RegularExpressions;

namespace Engine;

/// <summary>A record that stores itself in another form than it is used in.</summary>
public interface ISerializationCallbacks
{
    void OnBeforeSerialize();
    void OnAfterDeserialize();
}

/// <summary>
/// JSON for plain records: public fields by their exact names, or by their <see cref="KeyAttribute"/>. Absent keys leave a field alone,
/// and what is null isn't written.
/// </summary>
public static partial class Records
{
    /// <summary>Reads a value into the old one, or makes a new one in its place.</summary>
    private delegate object? Reader(JSONNode node, object? old);

    private sealed class Field(FieldInfo info)
    {
        private readonly Reader read_ = ReaderOf(info.FieldType);
        private readonly string[] names_ = [.. info.GetCustomAttribute<KeyAttribute>()?.Names ?? [], info.Name];
        private readonly JSONKind strictly_ = !info.IsDefined(typeof(StrictAttribute)) ? JSONKind.None
            : info.FieldType == typeof(string) ? JSONKind.Text
            : info.FieldType == typeof(bool) ? JSONKind.Bool
            : JSONKind.Number;

        public FieldInfo Info => info;
        public IReadOnlyList<string> Names => names_;
        public string Key => names_[0];
        public bool IsText { get; } = info.IsDefined(typeof(AsTextAttribute));

        public void Fill(object record, JSONNode node)
        {
            var isEmpty = false;
            foreach (var name in names_)
            {
                if (node[name] is not { Exists: true } value || strictly_ != JSONKind.None && value.Kind != strictly_) continue;
                // Another name may say more.
                isEmpty |= info.FieldType == typeof(string) && value is { Kind: JSONKind.Text, Text: "" };
                if (isEmpty && value.Text.Length == 0) continue;
                info.SetValue(record, read_(value, info.GetValue(record)));
                return;
            }
            if (isEmpty) info.SetValue(record, "");
        }
    }

    private static readonly ConcurrentDictionary<Type, Field[]> fields_ = new();
    private static readonly ConcurrentDictionary<Type, Reader> readers_ = new();
    private static readonly ConcurrentDictionary<Type, (Func<object, JSONNode> Write, Func<JSONNode, object> Read)> forms_ = new();

    /// <summary>Says how a type of another library is written to JSON and read from it.</summary>
    public static void AddForm<T>(Func<T, JSONNode> write, Func<JSONNode, T> read) where T : struct =>
        forms_[typeof(T)] = (value => write((T)value), node => read(node));

    private static readonly JsonSerializerOptions typed_ = new()
    {
        IncludeFields = true,
        PropertyNameCaseInsensitive = true,
        NumberHandling = JsonNumberHandling.AllowReadingFromString,
        AllowTrailingCommas = true,
        Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };

    private static readonly JsonSerializerOptions told_ = new(typed_) { RespectNullableAnnotations = true };

    /// <summary>Reads with .NET's own serializer: properties too, names in any case.</summary>
    public static T? ReadTyped<T>(string text) => JsonSerializer.Deserialize<T>(text, typed_);

    /// <summary>
    /// Reads what servers send. A field that can't be read, or is null and mustn't be, keeps the value it has in a new record; all others are read.
    /// </summary>
    public static T? ReadTyped<T>(JSONNode node)
    {
        for (node = node.Copy(); ;)
        {
            try { return JsonSerializer.Deserialize<T>(node.ToString(), told_); }
            catch (JsonException fault) when (Remove(node, fault.Path ?? "")) { }
        }
    }

    /// <param name="path">The value's place, such as "$.nudges.preLevel", "$.packs[2].price", "$['a name']". Of something in a list the whole list is
    /// removed.</param>
    private static bool Remove(JSONNode node, string path)
    {
        var steps = PathStep().Matches(path).Select(step => step.Groups.Values.Skip(1).First(way => way.Success)).ToList();
        while (steps is [.., { Name: "index" }]) steps.RemoveAt(steps.Count - 1);
        if (steps.Count == 0) return false;
        foreach (var step in steps[..^1]) node = step.Name == "index" ? node[int.Parse(step.Value)] : node[step.Value];
        return node.Remove(steps[^1].Value);
    }

    [GeneratedRegex(@"\.(?<key>[^.\[]+)|\['(?<name>[^']+)'\]|\[(?<index>\d+)\]")] private static partial Regex PathStep();

    public static string WriteTyped<T>(T value) => JsonSerializer.Serialize(value, typed_);

    public static T Read<T>(string text) where T : new() => Read<T>(JSONNode.Parse(text));
    public static T Read<T>(JSONNode node) where T : new() => (T)(ReaderOf(typeof(T))(node, null) ?? new T());

    /// <summary>Sets the fields that the node has a value for.</summary>
    public static void Fill(object record, JSONNode node)
    {
        foreach (var field in FieldsOf(record.GetType())) field.Fill(record, node);
        (record as ISerializationCallbacks)?.OnAfterDeserialize();
    }

    /// <summary>What becomes of fields that were never set.</summary>
    private enum Unset { LeftOut, Null, Default }

    /// <param name="whole">Fields that were never set are written too: empty text, an empty list, a record of defaults.</param>
    public static JSONNode ToNode(object? value, bool whole = false) => ToNode(value, whole ? Unset.Default : Unset.LeftOut);

    private static JSONNode ToNode(object? value, Unset unset)
    {
        switch (value)
        {
            case null: return JSONNode.Null();
            case JSONNode node: return node;
            case string text: return text;
            case bool flag: return flag;
            case float number: return number;
            case double number: return number;
            case ulong number: return JSONNode.Parse(number.ToString());
            case Enum e: return Convert.ToInt64(e);
            case IConvertible number: return Convert.ToInt64(number);
            case ISerializationCallbacks record: record.OnBeforeSerialize(); break;
            case IDictionary map:
                var entries = JSONNode.Object();
                foreach (DictionaryEntry entry in map) entries[entry.Key.ToString()!] = ToNode(entry.Value, unset);
                return entries;
            case IEnumerable list:
                var items = JSONNode.Array();
                foreach (var item in list) items.Add(ToNode(item, unset));
                return items;
        }
        if (forms_.TryGetValue(value.GetType(), out var form)) return form.Write(value);
        var result = JSONNode.Object();
        foreach (var field in FieldsOf(value.GetType()))
        {
            var part = field.Info.GetValue(value);
            if (part is null or JSONNode { Exists: false })
            {
                if (unset == Unset.Null) result[field.Key] = JSONNode.Null();
                if (unset != Unset.Default || Nullable.GetUnderlyingType(field.Info.FieldType) != null || field.Info.FieldType == typeof(JSONNode)) continue;
                part = DefaultOf(field.Info.FieldType);
            }
            var node = ToNode(part, unset);
            result[field.Key] = !field.IsText || node.Kind == JSONKind.Text ? node : node.IsObject || node.IsArray ? node.ToString() : node.Text;
        }
        return result;
    }

    private static object DefaultOf(Type type) =>
        type == typeof(string) ? "" : type.IsArray ? Array.CreateInstance(type.GetElementType()!, 0) : Activator.CreateInstance(type)!;

    public static string Write(object record) => ToNode(record).ToString();

    /// <summary>JSON for peers that expect every key: what is null is written, too.</summary>
    public static string WriteWithNulls(object record) => ToNode(record, Unset.Null).ToString();

    /// <summary>JSON for peers that expect every field: text, lists and records that were never set are written as empty ones.</summary>
    public static string WriteWhole(object record) => ToNode(record, whole: true).ToString();

    private static Field[] FieldsOf(Type type) => fields_.GetOrAdd(type, static t =>
        [.. t.GetFields(BindingFlags.Instance | BindingFlags.Public)
            .Where(f => !f.IsInitOnly && f.GetCustomAttribute<NonSerializedAttribute>() == null)
            .OrderBy(f => Depth(f.DeclaringType!)).ThenBy(f => f.MetadataToken)
            .Select(f => new Field(f))]);

    /// <summary>Reads a record from the fields of a web form, where every value is text.</summary>
    /// <param name="find">The text under a key; null when the form doesn't have it.</param>
    public static T ReadForm<T>(Func<string, string?> find) where T : new()
    {
        var node = JSONNode.Object();
        foreach (var field in FieldsOf(typeof(T)))
            foreach (var name in field.Names)
                if (find(name) is { } text)
                    node[name] = field.Info.FieldType != typeof(string) && JSONNode.ParseOrNone(text) is { Exists: true } value ? value : text;
        return Read<T>(node);
    }

    private static int Depth(Type type) => type.BaseType == null ? 0 : 1 + Depth(type.BaseType);

    private static Reader ReaderOf(Type type) => readers_.GetOrAdd(type, static t => MakeReader(t));

    private static Reader MakeReader(Type type)
    {
        if (Nullable.GetUnderlyingType(type) is { } optional)
        {
            var read = ReaderOf(optional);
            // Text that is no number leaves an optional number as it is: nonsense must not read as a balance of 0.
            return !optional.IsPrimitive || optional == typeof(bool) ? read : (node, old) => IsNumber(node.Text) ? read(node, old) : old;
        }
        if (type == typeof(JSONNode)) return (node, _) => node;
        if (type == typeof(string)) return (node, _) => node.Kind is JSONKind.Object or JSONKind.Array ? node.ToString() : node.Text;
        if (type == typeof(bool)) return (node, _) => node.Bool;
        if (type == typeof(int)) return (node, _) => node.Int;
        if (type == typeof(long)) return (node, _) => node.Long;
        if (type == typeof(float)) return (node, _) => node.Float;
        if (type == typeof(double)) return (node, _) => node.Double;
        if (type.IsEnum)
            return (node, _) => node.Kind == JSONKind.Text && Enum.TryParse(type, node.Text, ignoreCase: true, out var named)
                ? named
                : Enum.ToObject(type, node.Long);
        if (type == typeof(uint)) return (node, _) => (uint)Math.Clamp(node.Long, 0, uint.MaxValue);
        if (type.IsPrimitive) return (node, _) => Convert.ChangeType(node.Long, type);
        var whole = MakeReaderOfParts(type);
        return (node, old) => whole(node.Kind == JSONKind.Text && node.Text is ['{' or '[', ..] ? JSONNode.ParseOrNone(node.Text) : node, old);
    }

    private static bool IsNumber(string text) => double.TryParse(text, System.Globalization.CultureInfo.InvariantCulture, out _);

    private static Reader MakeReaderOfParts(Type type)
    {
        if (type.IsArray) return (node, _) => ReadArray(ItemsOf(node), type.GetElementType()!);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            return (node, _) => Activator.CreateInstance(type, ReadArray(ItemsOf(node), type.GetGenericArguments()[0]));
        // A map may be a class of its own, derived from a dictionary.
        var map = type.BaseType is { IsGenericType: true } named ? named : type;
        if (map.IsGenericType && map.GetGenericTypeDefinition() == typeof(Dictionary<,>)) return (node, _) => ReadMap(node, type, map.GetGenericArguments());
        return (node, old) =>
        {
            if (forms_.TryGetValue(type, out var form)) return form.Read(node);
            if (!node.IsObject) return old;
            var record = old ?? Activator.CreateInstance(type)!;
            Fill(record, node);
            return record;
        };
    }

    /// <summary>One number where a list is expected is a list of one.</summary>
    private static JSONNode ItemsOf(JSONNode node) => node.Kind == JSONKind.Number ? JSONNode.Array([node]) : node;

    /// <summary>
    /// Reads an item of a list or a map. One that can't be read becomes a new, empty one. A record
    /// that is null stays null in a list, and is left out of a map.
    /// </summary>
    private static Func<JSONNode, object?> ReaderOfItems(Type type)
    {
        var (read, isOptional) = (ReaderOf(type), Nullable.GetUnderlyingType(type) != null || type.IsAbstract);
        return node => read(node, null) ?? (isOptional || !node.Exists ? null : DefaultOf(type));
    }

    private static Array ReadArray(JSONNode node, Type element)
    {
        var (array, read) = (Array.CreateInstance(element, node.IsArray ? node.Count : 0), ReaderOfItems(element));
        for (var i = 0; i < array.Length; i++) array.SetValue(read(node[i]), i);
        return array;
    }

    private static IDictionary ReadMap(JSONNode node, Type type, Type[] arguments)
    {
        var (map, readKey, read, isOptional) =
            ((IDictionary)Activator.CreateInstance(type)!, ReaderOf(arguments[0]), ReaderOfItems(arguments[1]),
                Nullable.GetUnderlyingType(arguments[1]) != null);
        foreach (var (key, value) in node.Entries)
            // Where keys are numbers, an entry under any other key is left out.
            if ((arguments[0] != typeof(int) || int.TryParse(key, out _)) && (read(value) is var item && item != null || isOptional))
                map[readKey(key, null)!] = item;
        return map;
    }
}
