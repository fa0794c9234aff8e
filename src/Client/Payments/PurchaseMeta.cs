namespace Duzu;

/// <summary>A purchase that was granted while the player was away.</summary>
public sealed class PurchaseMeta
{
    public string PackageId = "", Type = "", TransactionId = "";
    public PurchasedAssets Assets = new();

    public sealed class PurchasedAssets
    {
        public double Chips, Gems, Hearts;
        /// <summary>Items by id.</summary>
        public string Dice = "", Frame = "", Board = "", Pawn = "", EmojiPack = "";
    }
}
