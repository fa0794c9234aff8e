using System.Text.Json.Serialization;

namespace Duzu;

/// <summary>By how much a game's share for the piggy bank is said to be multiplied. The server does the sums.</summary>
public sealed class TkPiggyContriMulResponse
{
    [JsonPropertyName("normalTkContri")] public float NormalTkPiggyContri { get; set; }
    /// <summary>Of games with a high bet.</summary>
    [JsonPropertyName("mandateRakeTkContri")] public float MandatedTkPiggyContri { get; set; }
}

/// <summary>The piggy bank of some levels of players.</summary>
public sealed class PiggyWalletConfig
{
    public int minLevel, maxLevel;
    public long defaultVal, maxVal;
    /// <summary>The package that breaks it, with its price in rupees and in dollars.</summary>
    public string pkgId = "";
    public List<string> price = [];
}
