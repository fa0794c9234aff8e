using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using System.Text.RegularExpressions;

namespace Duzu.Backend.Store;

/// <summary>Reads content strictly: a misspelt or missing value is a fault, not a default. Whoever keeps it is told where the fault stands.</summary>
internal static partial class ContentReader
{
    private static readonly JsonDocumentOptions notes_ = new()
    {
        CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true, AllowDuplicateProperties = false,
    };

    private static readonly JsonSerializerOptions strict_ = new(JsonSerializerDefaults.Web)
    {
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow, RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true,
        IncludeFields = true, NumberHandling = JsonNumberHandling.Strict,
        Converters = { new NodeConverter(), new Amount<int>(), new Amount<uint>(), new Amount<long>(), new Amount<float>(), new Amount<double>() },
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { RequireAllOfStructs } },
    };

    /// <summary>A record of a file, with the time for which it holds.</summary>
    /// <param name="Text">The text of the value alone.</param>
    internal sealed record Entry<T>(DateTimeOffset From, DateTimeOffset Until, T Value, string Text)
    {
        public JSONNode Told => field ??= JSONNode.Parse(Text).Fix();
        public string Version => field ??= DocumentVersion.Of(Text, 24);
    }

    /// <summary>Throws an <see cref="InvalidDataException"/> that says what is wrong, and where.</summary>
    public static Entry<T>[] Read<T>(string text)
    {
        var place = "";
        try
        {
            var root = JsonNode.Parse(text, documentOptions: notes_);
            return [.. (root is JsonArray list ? list.Select(entry => entry) : [root]).Select((entry, index) =>
            {
                place = root is JsonArray ? $"$[{index}]" : "$";
                if (entry is not JsonObject values) throw new JsonException("Content is an object or a list of objects");
                var (from, until) = (Time(values, "from", DateTimeOffset.MinValue), Time(values, "until", DateTimeOffset.MaxValue));
                if (from >= until) throw new JsonException($"It ends at {until:O} before it begins");
                return new Entry<T>(from, until, values.Deserialize<T>(strict_)!, values.ToJsonString());
            })];
        }
        // A record's own check may fail otherwise at what it didn't expect.
        catch (Exception fault) { throw new InvalidDataException(Explain(text, place, fault as JsonException ?? new(fault.Message, fault)), fault); }
    }

    private static DateTimeOffset Time(JsonObject values, string key, DateTimeOffset otherwise) =>
        !values.Remove(key, out var time) ? otherwise
        : time?.GetValueKind() == JsonValueKind.String
            && DateTimeOffset.TryParse((string?)time, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var moment) ? moment
        : throw new JsonException($"\"{key}\" isn't a time");

    /// <summary>A fault in a value that was read by itself, with the place of that value before the fault's own.</summary>
    /// <param name="place">The place of the value: "$.coins".</param>
    public static JsonException Within(string place, JsonException fault) =>
        new(fault.Message, new JsonException(fault.Message, place + fault.Path?[1..], null, null, fault.InnerException));

    /// <summary>A fault in words: "$.days[2].rewards[0] (line 14): There is no reward "coin"".</summary>
    private static string Explain(string text, string place, JsonException fault)
    {
        // Without a place the text itself is damaged.
        if (place.Length == 0) return $"line {fault.LineNumber + 1}: {Plain(fault)}";
        for (var inner = fault; inner != null; inner = inner.InnerException as JsonException) place += inner.Path?[1..];
        return $"{place} (line {LineOf(text, place)}): {Plain(fault)}";
    }

    /// <summary>A fault without the place as the serializer writes it, which counts lines of something else.</summary>
    private static string Plain(JsonException fault) => Place().Replace(fault.Message, "");

    [GeneratedRegex(@" (Path: .* \| )?LineNumber: \d+ \| BytePositionInLine: \d+\.$")]
    private static partial Regex Place();

    [GeneratedRegex(@"\.(?<key>[^.\[]+)|\['(?<key>.*?)'\]|\[(?<index>\d+)\]")]
    private static partial Regex Steps();

    /// <summary>The line of a place, counted from 1, as editors do. What is missing stands nowhere: then it's the line of what lacks it.</summary>
    private static int LineOf(string text, string place)
    {
        ReadOnlyMemory<byte> bytes = Encoding.UTF8.GetBytes(text);
        using var document = JsonDocument.Parse(bytes, notes_);
        var found = document.RootElement;
        foreach (Match step in Steps().Matches(place))
            if (found.ValueKind == JsonValueKind.Array) found = found[int.Parse(step.Groups["index"].Value, CultureInfo.InvariantCulture)];
            else if (found.ValueKind == JsonValueKind.Object && found.TryGetProperty(step.Groups["key"].Value, out var next)) found = next;
            else break;
        bytes.Span.Overlaps(JsonMarshal.GetRawUtf8Value(found), out var start);
        return 1 + bytes.Span[..start].Count((byte)'\n');
    }

    /// <summary>Requires all values of structs: the serializer makes a struct without its constructor, and wouldn't mind a missing value.</summary>
    private static void RequireAllOfStructs(JsonTypeInfo info)
    {
        if (info is not { Kind: JsonTypeInfoKind.Object, Type.IsValueType: true }) return;
        foreach (var property in info.Properties.Where(property => property is { Set: not null, AssociatedParameter: null })) property.IsRequired = true;
    }

    /// <summary>Reads prices, counts and hours: none of them can be below 0.</summary>
    private sealed class Amount<T> : JsonConverter<T> where T : struct
    {
        private static readonly JsonConverter<T> plain_ = (JsonConverter<T>)JsonSerializerOptions.Default.GetConverter(typeof(T));

        public override T Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options)
        {
            if (reader.TokenType != JsonTokenType.Number) throw new JsonException("This is to be a number");
            return reader.GetDouble() >= 0 ? plain_.Read(ref reader, type, options) : throw new JsonException("A number below zero means nothing here");
        }
        public override void Write(Utf8JsonWriter writer, T value, JsonSerializerOptions options) => plain_.Write(writer, value, options);
    }

    /// <summary>Reads what goes to clients as it is.</summary>
    private sealed class NodeConverter : JsonConverter<JSONNode>
    {
        public override JSONNode Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            JSONNode.Parse(JsonElement.ParseValue(ref reader).GetRawText()).Fix();
        public override void Write(Utf8JsonWriter writer, JSONNode value, JsonSerializerOptions options) => writer.WriteRawValue(value.ToString());
    }
}
