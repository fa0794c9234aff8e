namespace Duzu;

/// <summary>What the player has for a while, and could have. Emojis are borrowed alone or by the pack.</summary>
public sealed partial class RentItemController
{
    private const string Emoji = "emoji", EmojiPack = "emojiPack";

    private RentItemConfig _rentItemConfig = new();

    /// <summary>What the server lets this player borrow, by kind.</summary>
    public Dictionary<string, string[]> rentableAssets { get; private set; } = [];
    /// <summary>When loans end, by kind and id: milliseconds since 1970.</summary>
    public Dictionary<string, Dictionary<string, long>> rentedItems { get; } = [];

    public void LoadRentConfigAction(RentItemConfig config)
    {
        _rentItemConfig = config;
        InventoryController.Instance.RearrangeOrders();
    }

    public void DeserializeRentableAssets(Dictionary<string, string[]> assets) => rentableAssets = assets;

    /// <summary>What the store lends in the player's variant of the experiment; empty when it lends nothing.</summary>
    public RentItemPackList getUserRentConfig() =>
        _rentItemConfig.experiments.GetValueOrDefault($"{ExperimentController.Variant(ExperimentNames.DUZU_INVENTORY_ON_RENT_LTV)}")
            ?? new();

    /// <summary>For how many milliseconds the store lends a thing; 0 when it doesn't.</summary>
    public long GetExpiry(string assetType, string assetId) => getUserRentConfig().Find(assetType, assetId)?.rentalDuration ?? 0;

    /// <summary>For how long the store lends a thing, as players read it.</summary>
    internal string TimeOf(InventoryCardInfo card) => Utils.FormatOneTime(GetExpiry(card.Kind, card.assetId) / 1000);

    /// <summary>The price of a loan; null for what can't be borrowed, or is the player's own.</summary>
    public ItemPrice? GetPurchaseInfo(string assetType, string assetId) => InventoryController.Instance.IsInventoryIdOwned(assetType, assetId)
        || !rentableAssets.GetValueOrDefault(assetType, []).Contains(assetId)
        ? null
        : getUserRentConfig().Price(assetType, assetId, UserController.GetCurrentUser()?.Level ?? 1);

    public bool ShouldShowRentItem(string assetType, string assetId) => !AssetInRentPeriod(assetType, assetId) && GetPurchaseInfo(assetType, assetId) != null;

    public bool AssetInRentPeriod(string assetType, string assetId) => SecondsLeft(assetType, assetId) > 0;

    /// <summary>When a loan ends, or has ended; 0 for what was never borrowed.</summary>
    public long getAssetExpiryTime(string assetType, string assetId)
    {
        long Of(string type, string id) => rentedItems.GetValueOrDefault(type)?.GetValueOrDefault(id) ?? 0;
        return assetType != Emoji ? Of(assetType, assetId)
            : ConfigurationController.Instance.EmojiPackConfiguration.EmojiPackList.Values.Where(pack => pack.emojis.Contains(assetId))
                .Select(pack => Of(EmojiPack, pack.Id)).Append(Of(Emoji, assetId)).Max();
    }

    /// <summary>Seconds that a loan still lasts; 0 for what isn't borrowed, or not any more.</summary>
    public long SecondsLeft(string assetType, string assetId) => Math.Max(0, (getAssetExpiryTime(assetType, assetId) - Utils.MillisecondsNow() + 999) / 1000);

    /// <summary>Lends a thing, or adds time to its loan. The player will hear when it's over, even if they heard of the end of an earlier loan.</summary>
    public void UpdateRentalTimeForAsset(string assetType, string assetId, long duration)
    {
        DuzuCache.RentNewsSeen = DuzuCache.RentNewsSeen.Where(seen => seen.Key != EndOf(assetType, assetId)).ToDictionary();
        SetExpiry(assetType, assetId, Math.Max(Utils.MillisecondsNow(), rentedItems.GetValueOrDefault(assetType)?.GetValueOrDefault(assetId) ?? 0) + duration);
    }

    internal void SetExpiry(string assetType, string assetId, long until)
    {
        (rentedItems.TryGetValue(assetType, out var things) ? things : rentedItems[assetType] = [])[assetId] = until;
        AwaitLoanEnd();
    }

    /// <param name="rented">Milliseconds that are left, by kind and id. Kinds that aren't named keep what there is.</param>
    internal void UpdateRentInventory(Dictionary<string, Dictionary<string, long>> rented)
    {
        foreach (var (kind, things) in rented)
            rentedItems[kind] = InventoryController.Sanitize(kind, things).ToDictionary(thing => thing.Key, thing => Utils.MillisecondsNow() + thing.Value);
        AwaitLoanEnd();
    }

    private void AwaitLoanEnd()
    {
        Cancel(nameof(ResetRentedOffer));
        if (rentedItems.Values.SelectMany(kind => kind.Values).Where(until => until > Utils.MillisecondsNow()).ToArray() is { Length: > 0 } ends)
            Schedule(ResetRentedOffer, Utils.ConvertMsTimestampToDate(ends.Min() + 1));
    }

    private void ResetRentedOffer()
    {
        AwaitLoanEnd();
        InventoryController.Instance.OnLoanEnded();
    }
}

public static partial class ExperimentNames
{
    /// <summary>The experiment whose variant decides what the store lends: something from 2 on.</summary>
    public const string DUZU_INVENTORY_ON_RENT_LTV = "duzu_inventory_on_rent_ltv";
    /// <summary>The experiment in which players are told, from 2 on, when a loan is over, also when the store lends nothing.</summary>
    public const string DUZU_PAWN_RENT = "duzu_pawn_rent";
}
