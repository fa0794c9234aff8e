namespace Duzu;

/// <summary>In which order the server wants each kind of item shown.</summary>
public sealed class InventoryOrdering
{
    public string dice = "", frame = "", emojiPack = "", board = "", pawn = "", trail = "";
}

/// <summary>Items that a player can borrow by watching ads, by id.</summary>
public sealed class UserLTVConfig
{
    public Dictionary<string, ItemDetails>? Pawn { get; set; }
    public Dictionary<string, ItemDetails>? Board { get; set; }
    public Dictionary<string, ItemDetails>? Emoji { get; set; }
    public Dictionary<string, ItemDetails>? EmojiPack { get; set; }
    public Dictionary<string, ItemDetails>? Dice { get; set; }

    public sealed class ItemDetails
    {
        public int MaxAdsCount { get; set; }
        public string PackId { get; set; } = "";
        public string Rarity { get; set; } = "";
        /// <summary>Milliseconds.</summary>
        public long RentalTime { get; set; }
    }
}

/// <summary>How many of those ads were watched.</summary>
public sealed class LTVProgressMeta
{
    public Dictionary<string, int> Pawn { get; set; } = [];
    public Dictionary<string, int>? Dice { get; set; }
    public Dictionary<string, int>? Frame { get; set; }
    public Dictionary<string, int>? Board { get; set; }
    public Dictionary<string, int>? Emoji { get; set; }
    public Dictionary<string, int>? EmojiPack { get; set; }
}
