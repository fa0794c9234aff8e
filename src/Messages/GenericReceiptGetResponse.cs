using Engine;

namespace Duzu;

/// <summary>The light receipt, which many answers about the player carry: they derive from it.</summary>
public class GenericReceiptGetResponse
{
    /// <summary>Opaque: handed back as it came when a game is joined.</summary>
    [Key("rcpt")] public string? Receipt;
    [Key("rcptChips"), Balance(Balance.Coins)] public long? Coins;
    [Key("gemsCount"), Balance(Balance.Cash)] public long? Cash;
    public TaskProgress? taskProgress;
}
