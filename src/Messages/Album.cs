namespace Duzu;

/// <summary>What players may know of one kind of sticker pack.</summary>
public sealed class GachaPack
{
    [Key("sc")] public int slotCount;
    /// <summary>The fewest stars that the pack's best sticker has.</summary>
    [Key("gu")] public int guaranteeRarity;
    /// <summary>How many of the pack's stickers are new to the player, as long as the album isn't full.</summary>
    public int newCount;
    /// <summary>How many of a hundred stickers have one star, two, and so on.</summary>
    public double[] odds = [];
}

/// <summary>A pack that has just been opened, and its stickers.</summary>
public sealed class OpenedCardPack
{
    public string id = "";
    public Content grants = new();

    public sealed class Content
    {
        /// <summary>The stickers by page and number: "kitchen-1".</summary>
        public Dictionary<string, PlayerSpecificData.CurrencyData> cards = [];
    }
}
