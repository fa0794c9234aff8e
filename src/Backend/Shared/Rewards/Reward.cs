using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Duzu.Backend.Rewards;

/// <summary>
/// What a feature promises, as its content says it and the client reads it: { "coins": 100, "assets": { "reward": { "dice": { "id": ["7"] } } } }.
/// Each key is a kind of reward. What no kind knows, or can't give, is a fault in the content.
/// </summary>
[JsonConverter(typeof(Converter))]
public sealed partial class Reward
{
    private readonly JsonObject json_;
    private readonly JSONNode node_;
    internal IReadOnlyList<(string Key, object Value)> Parts { get; }

    private Reward(JsonObject json, JsonSerializerOptions options)
    {
        json_ = json;
        node_ = JSONNode.Parse(json.ToJsonString());
        Parts = [.. json.Select(part => (part.Key, Read(part.Key, part.Value, options)))];
    }

    private static object Read(string key, JsonNode? value, JsonSerializerOptions options)
    {
        try { return value.Deserialize(RewardKind.ValueOf(key), options) ?? throw new JsonException(key + " is empty"); }
        catch (JsonException fault) { throw ContentReader.Within($"$.{key}", fault); }
    }

    /// <summary>Takes out the rewards that an event which is over has kept for a player. Save the state that held them before giving them.</summary>
    public static Reward[] TakeAll(List<JSONNode> left)
    {
        if (left.Count == 0) throw new ApiException(ReturnCode.Error, "COLLECTED_ALREADY");
        Reward[] all = [.. left.Select(reward => Parse(reward.ToString()))];
        left.Clear();
        return all;
    }

    /// <summary>Reads a reward that was written down, or that is known only when it's given.</summary>
    public static Reward Parse(string json) =>
        JsonSerializer.Deserialize<Reward>(json, JsonSerializerOptions.Web) ?? throw new JsonException("A reward is an object");

    public static Reward Of(long coins = 0, long cash = 0, long xp = 0)
    {
        var json = new JsonObject();
        foreach (var (key, amount) in new[] { ("coins", coins), ("cash", cash), ("xp", xp) })
            if (amount > 0) json[key] = amount;
        return new(json, JsonSerializerOptions.Web);
    }

    /// <summary>The reward with the given percentage of its coins, in round numbers.</summary>
    public Reward Worth(int percent)
    {
        const int step = 10;
        if (Coins == 0 || percent == 100) return this;
        var json = json_.DeepClone().AsObject();
        json["coins"] = (Coins * percent / 100 + step / 2) / step * step;
        return new(json, JsonSerializerOptions.Web);
    }

    /// <summary>The level beyond which daily coins don't grow: free coins would soon be more than anybody can spend.</summary>
    private const int LastLevel = 10;
    public static int LevelOf(Player player) => Math.Min(LastLevel, player.Level);

    /// <summary>The percentage for <see cref="Worth"/> of the coins that every day brings: they grow with the player's level.</summary>
    /// <param name="player">Null for nobody, who has the beginners' coins.</param>
    public static int WorthFor(Player? player) => player == null ? 100 : Math.Max(100, 25 * LevelOf(player));

    public long Coins => node_["coins"].Long;
    public long Cash => node_["cash"].Long;

    /// <summary>The reward as clients show what can be won: all in one object. <see cref="ToMap"/> is another spelling.</summary>
    public JSONNode ToNode() => node_.Copy();

    private sealed class Converter : JsonConverter<Reward>
    {
        public override Reward Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            new(JsonNode.Parse(ref reader) as JsonObject ?? throw new JsonException("A reward is an object"), options);
        public override void Write(Utf8JsonWriter writer, Reward value, JsonSerializerOptions options) => value.json_.WriteTo(writer, options);
    }
}
