using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Serialization;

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
public static class Records
{
    private sealed record Field(FieldInfo Info, string[] Names, bool IsText)
    {
        public string Key => Names[0];

        public JSONNode Find(JSONNode node)
        {
            foreach (var name in Names)
                if (node[name] is { Exists: true } value) return value;
            return JSONNode.None;
        }
    }

    private static readonly ConcurrentDictionary<Type, Field[]> fields_ = new();
    private static readonly ConcurrentDictionary<Type, (Func<object, JSONNode> Write, Func<JSONNode, object> Read)> forms_ = new();

    /// <summary>Gives a value of another library its form in JSON.</summary>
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

    /// <summary>The typed serializer: properties too, names in any case.</summary>
    public static T? ReadTyped<T>(string text) => JsonSerializer.Deserialize<T>(text, typed_);
    public static string WriteTyped<T>(T value) => JsonSerializer.Serialize(value, typed_);

    public static T Read<T>(string text) where T : new() => Read<T>(JSONNode.Parse(text));
    public static T Read<T>(JSONNode node) where T : new() => (T)(Value(node, typeof(T), null) ?? new T());

    /// <summary>Sets the fields that the node has a value for.</summary>
    public static void Fill(object record, JSONNode node)
    {
        foreach (var field in FieldsOf(record.GetType()))
        {
            var value = field.Find(node);
            if (value.Exists) field.Info.SetValue(record, Value(value, field.Info.FieldType, field.Info.GetValue(record)));
        }
        (record as ISerializationCallbacks)?.OnAfterDeserialize();
    }

    /// <param name="whole">Fields that were never set are written too: empty text, an empty list, a record of defaults.</param>
    public static JSONNode ToNode(object? value, bool whole = false)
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
                foreach (DictionaryEntry entry in map) entries[entry.Key.ToString()!] = ToNode(entry.Value, whole);
                return entries;
            case IEnumerable list:
                var items = JSONNode.Array();
                foreach (var item in list) items.Add(ToNode(item, whole));
                return items;
        }
        if (forms_.TryGetValue(value.GetType(), out var form)) return form.Write(value);
        var result = JSONNode.Object();
        foreach (var field in FieldsOf(value.GetType()))
        {
            var part = field.Info.GetValue(value);
            if (part is null or JSONNode { Exists: false })
            {
                if (!whole || Nullable.GetUnderlyingType(field.Info.FieldType) != null || field.Info.FieldType == typeof(JSONNode)) continue;
                part = Unset(field.Info.FieldType);
            }
            var node = ToNode(part, whole);
            result[field.Key] = !field.IsText || node.Kind == JSONKind.Text ? node : node.IsObject || node.IsArray ? node.ToString() : node.Text;
        }
        return result;
    }

    private static object Unset(Type type) =>
        type == typeof(string) ? "" : type.IsArray ? Array.CreateInstance(type.GetElementType()!, 0) : Activator.CreateInstance(type)!;

    public static string Write(object record) => ToNode(record).ToString();

    /// <summary>The form for peers that expect every field: nothing is left out and nothing is null.</summary>
    public static string WriteWhole(object record) => ToNode(record, whole: true).ToString();

    private static Field[] FieldsOf(Type type) => fields_.GetOrAdd(type, static t =>
        [.. t.GetFields(BindingFlags.Instance | BindingFlags.Public)
            .Where(f => !f.IsInitOnly && f.GetCustomAttribute<NonSerializedAttribute>() == null)
            .OrderBy(f => Depth(f.DeclaringType!)).ThenBy(f => f.MetadataToken)
            .Select(f => new Field(f, [.. f.GetCustomAttribute<KeyAttribute>()?.Names ?? [], f.Name], f.IsDefined(typeof(AsTextAttribute))))]);

    /// <summary>A record from a form, in which everything is text.</summary>
    /// <param name="find">The text under a key; null when the form doesn't have it.</param>
    public static T ReadForm<T>(Func<string, string?> find) where T : new()
    {
        var node = JSONNode.Object();
        foreach (var field in FieldsOf(typeof(T)))
            foreach (var name in field.Names)
                if (find(name) is { } text) node[name] = field.Info.FieldType != typeof(string) && JSONNode.ParseOrNone(text) is { Exists: true } value ? value : text;
        return Read<T>(node);
    }

    private static int Depth(Type type) => type.BaseType == null ? 0 : 1 + Depth(type.BaseType);

    private static object? Value(JSONNode node, Type type, object? old)
    {
        // A balance that may be absent is one only when it's a number: nonsense must not read as 0.
        if (Nullable.GetUnderlyingType(type) is { } optional)
        {
            if (optional.IsPrimitive && optional != typeof(bool) && !double.TryParse(node.Text, System.Globalization.CultureInfo.InvariantCulture, out _)) return old;
            type = optional;
        }
        if (type == typeof(JSONNode)) return node;
        if (type == typeof(string)) return node.Kind is JSONKind.Object or JSONKind.Array ? node.ToString() : node.Text;
        if (type == typeof(bool)) return node.Bool;
        if (type == typeof(int)) return node.Int;
        if (type == typeof(long)) return node.Long;
        if (type == typeof(float)) return node.Float;
        if (type == typeof(double)) return node.Double;
        if (type.IsEnum) return node.Kind == JSONKind.Text && Enum.TryParse(type, node.Text, out var named) ? named : Enum.ToObject(type, node.Long);
        if (type == typeof(uint)) return (uint)Math.Clamp(node.Long, 0, uint.MaxValue);
        if (type.IsPrimitive) return Convert.ChangeType(node.Long, type);
        if (node.Kind == JSONKind.Text && node.Text is ['{' or '[', ..]) node = JSONNode.ParseOrNone(node.Text);
        if (type.IsArray)
        {
            var element = type.GetElementType()!;
            var array = Array.CreateInstance(element, node.IsArray ? node.Count : 0);
            for (var i = 0; i < array.Length; i++) array.SetValue(Value(node[i], element, null), i);
            return array;
        }
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
        {
            var element = type.GetGenericArguments()[0];
            var list = (IList)Activator.CreateInstance(type)!;
            if (node.IsArray)
                foreach (var item in node) list.Add(Value(item, element, null));
            return list;
        }
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Dictionary<,>))
        {
            var arguments = type.GetGenericArguments();
            var map = (IDictionary)Activator.CreateInstance(type)!;
            foreach (var (key, value) in node.Entries) map[Value(key, arguments[0], null)!] = Value(value, arguments[1], null);
            return map;
        }
        if (forms_.TryGetValue(type, out var form)) return form.Read(node);
        if (!node.IsObject) return old;
        var record = old ?? Activator.CreateInstance(type)!;
        Fill(record, node);
        return record;
    }
}
