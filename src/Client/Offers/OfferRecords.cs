using System.Text.Json.Serialization;

namespace Duzu;

/// <summary>The sale of coins and cash that a player may be shown.</summary>
public sealed class EligibleOfferMeta
{
    [JsonPropertyName("eligibleFeatures")] public List<string> EligibleOfferFeatures { get; set; } = [];
    [JsonPropertyName("lobbySalePromotion")] public bool LobbySalePromotion { get; set; }
    [JsonPropertyName("endTimeWarningValue")] public int EndTimeWarningValue { get; set; }
    /// <summary>The part of the store: "/store/cash" or "/store/coin".</summary>
    public string offerPackType { get; set; } = "";
    /// <summary>Milliseconds since 1970.</summary>
    public long offerEndTime { get; set; }

    public static EligibleOfferMeta? Deserialize(JSONNode node)
    {
        var meta = Maps.Typed<EligibleOfferMeta>(node);
        // The server says how long it still lasts.
        if (meta is { offerEndTime: > 0 }) meta.offerEndTime += Utils.MillisecondsNow();
        return meta;
    }
}
