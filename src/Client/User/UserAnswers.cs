using System.Text.Json.Serialization;

namespace Duzu;

/// <summary>An answer that says nothing.</summary>
public sealed class DefaultResponse
{
    public void Deserialize(JSONNode node) { }
}

/// <summary>A link to a place where players meet.</summary>
public sealed class CommunityInfo
{
    public string? name, title, description, icon_url, app_url, browser_url;
    public bool is_special;

    public void Deserialize(JSONNode node) => Records.Fill(this, node);
}

/// <summary>A profile kept on the device, under short keys.</summary>
public sealed class CacheRecord
{
    [JsonPropertyName("k")] public string Key { get; set; } = "";
    [JsonPropertyName("d")] public Dictionary<string, string>? Data { get; set; }
    [JsonPropertyName("v")] public int Version { get; set; }
    /// <summary>Seconds since 1970.</summary>
    [JsonPropertyName("t")] public long FetchedAtUnix { get; set; }
    [JsonPropertyName("nf")] public bool NotFound { get; set; }

    /// <summary>A value by its short name: "n" the name, "sa" the avatar, "c" the coins, "la" last active.</summary>
    public string? Get(string field) => Data?.GetValueOrDefault(field);
}
