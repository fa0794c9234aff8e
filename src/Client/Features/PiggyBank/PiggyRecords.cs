using System.Text.Json.Serialization;

namespace Duzu;

/// <summary>By how much a game's share for the piggy bank is said to be multiplied. The server does the sums.</summary>
public sealed class TkPiggyContriMulResponse
{
    [JsonPropertyName("normalTkContri")] public float NormalTkPiggyContri { get; set; }
    /// <summary>Of games with a high bet.</summary>
    [JsonPropertyName("mandateRakeTkContri")] public float MandatedTkPiggyContri { get; set; }
}
