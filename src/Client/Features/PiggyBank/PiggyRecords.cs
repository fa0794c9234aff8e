using System.Text.Json.Serialization;

namespace Duzu;

/// <summary>The factors for a game's share for the piggy bank, as players are told them. The server counts the share itself.</summary>
public sealed class TkPiggyContriMulResponse
{
    [JsonPropertyName("normalTkContri")] public float NormalTkPiggyContri { get; set; }
    /// <summary>The multiplier for games with a high bet.</summary>
    [JsonPropertyName("mandateRakeTkContri")] public float MandatedTkPiggyContri { get; set; }
}

public sealed partial class UserModel
{
    private TkPiggyContriMulResponse? tkPiggyContriMul_;
    public TkPiggyContriMulResponse TkPiggyContriMultipliers
    {
        get => tkPiggyContriMul_ ??= new() { NormalTkPiggyContri = 1.5f, MandatedTkPiggyContri = 3 };
        set => tkPiggyContriMul_ = value;
    }
}
