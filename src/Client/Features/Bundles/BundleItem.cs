/*
 * Describes an item of a bundle, read from the server's JSON or built from a type and its
 * parameters. Type decides which parameter serves as the id, and reading the JSON can change it,
 * so the id is worked out on demand. Amounts of the same kind can be merged into a new item, and a
 * reference can be exchanged for the reward it stands for. An exchanged item keeps the reference's
 * selection identity, so a choice made before still matches.
 */
using Vantor;

namespace Duzu;

/// <summary>One item of a bundle that is sold or shown.</summary>
public sealed class BundleItem
{
    private const string Reference = "rewardRef";

    /// <summary>Amounts of these add up.</summary>
    public static readonly IReadOnlyList<string> mergeableTypes = [REWARD_TYPE.COINS, REWARD_TYPE.CASH, REWARD_TYPE.GEMS, REWARD_TYPE.XP];

    /// <summary>
    /// Empty means not set: SelectionType and SelectionId then fall back to the item's own type and
    /// id, each for itself.
    /// </summary>
    private string selectionType_ = "", selectionId_ = "";

    public BundleItem(string type, Dictionary<string, JSONNode> parameters) => (Type, Params) = (type, parameters);

    /// <summary>
    /// Fallback items are read by this same constructor, so they can have fallbacks of their own.
    /// </summary>
    public BundleItem(JSONNode node)
    {
        Type = node["type"].Text;
        Params = node["params"].Entries.ToDictionary(entry => entry.Key, entry => entry.Value);
        if (node["fallback_items"].IsArray) FallbackItems = [.. node["fallback_items"].Select(item => new BundleItem(item))];
        Quantity = node["quantity"].Int;
        isItemAnimated = node["isAnimated"].Bool;
        shouldShowBuyPrice = node["showPrice"].Bool;
        // The duration is multiplied by 1000 on reading: 3600 becomes 3600000.
        if (Param("isRentable").Bool) rentalItemMeta = new() { assetId = Param("asset_id").Text, rentDur = Param("rentalDuration").Long * 1000 };
        if (Type != "vantor" || !Params.ContainsKey("rewards")) return;
        VantorRewardParams = [.. Param("rewards").Select(Records.Read<VantorRewardParams>)];
        // Looks at the first reward only. The change comes after the check for "vantor" and makes
        // GetId take the id of the card pack.
        if (VantorRewardParams is [{ album: not null }, ..]) Type = REWARD_TYPE.ALBUM_CARD;
    }

    public string Type { get; private set; }
    public Dictionary<string, JSONNode> Params { get; }
    /// <summary>What is shown instead when the player has this one already.</summary>
    public List<BundleItem> FallbackItems { get; } = [];
    public int Quantity { get; init; }
    public bool isItemAnimated { get; private set; }
    public bool shouldShowBuyPrice { get; set; }
    public RentedAsset? rentalItemMeta { get; set; }
    public List<VantorRewardParams>? VantorRewardParams { get; set; }

    /// <summary>The item as a choice of the player, or as the server's answer to a reference.</summary>
    public string SelectionType => selectionType_.Length > 0 ? selectionType_ : Type;
    public string SelectionId => selectionId_.Length > 0 ? selectionId_ : GetId();
    public void SetSelectionIdentity(string type, string id) => (selectionType_, selectionId_) = (type, id);

    /// <summary>
    /// A missing parameter gives JSONNode.None instead of null, so callers can read a value from it
    /// without a check.
    /// </summary>
    private JSONNode Param(string key) => Params.GetValueOrDefault(key) ?? JSONNode.None;

    /// <summary>
    /// The order of the cases counts: an album card takes its id from the rewards read before, and
    /// from its parameters only without them. A chest without "chest_value" and a reference without
    /// "rewardId" end at "asset_id".
    /// </summary>
    public string GetId() => Type switch
    {
        REWARD_TYPE.ALBUM_CARD when VantorRewardParams is [var first, ..] => first.album?.cardPack?.id ?? "",
        REWARD_TYPE.ALBUM_CARD => Param(REWARD_TYPE.ALBUM_CARD).Text,
        REWARD_TYPE.CHEST when Params.ContainsKey("chest_value") => Param("chest_value").Text,
        Reference when Params.ContainsKey("rewardId") => Param("rewardId").Text,
        _ => Param("asset_id").Text,
    };

    public bool IsMergable() => mergeableTypes.Contains(Type);
    /// <summary>
    /// The key alone decides; its value isn't read.
    /// </summary>
    public bool isRentItem() => Params.ContainsKey("isRent");

    /// <summary>
    /// Leaves both items as they are and returns a third: 100 and 50 give 150. Types aren't
    /// compared here, so the caller has to match them first. The new item shares this one's Params.
    /// </summary>
    public BundleItem MergedWith(BundleItem other) =>
        new(Type, Params) { isItemAnimated = isItemAnimated, shouldShowBuyPrice = shouldShowBuyPrice, Quantity = Quantity + other.Quantity };

    /// <summary>What the server says a reference stands for; the reference itself when it says nothing that can be shown.</summary>
    public BundleItem ResolveRewardRef(TokkaraPassReward? reward)
    {
        if (reward == null || !reward.TryConvert(out var item)) return this;
        item.isItemAnimated = isItemAnimated || reward.IsAssetReward;
        item.shouldShowBuyPrice = shouldShowBuyPrice;
        // A reference with rewardId "r7" that turns out to be coins still answers "rewardRef" and
        // "r7" as its selection.
        item.SetSelectionIdentity(SelectionType, SelectionId);
        return item;
    }
}
