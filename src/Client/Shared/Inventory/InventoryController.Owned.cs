using Vantor;

namespace Duzu;

/// <summary>What the player owns, as the server has told it.</summary>
public sealed partial class InventoryController
{
    private const string DICESTRING = "dice", FRAMESTRING = "frame", PAWNSTRING = "pawn", EMOJISTRING = "emoji", EMOJIPACKSTRING = "emojiPack",
        BOARDSTRING = "board", TRAILSTRING = "trail";

    /// <summary>The level of each thing, by kind and id: Inventory["dice"]["7"].</summary>
    public Dictionary<string, Dictionary<string, int>> Inventory { get; private set; } = [];
    /// <summary>How many pieces the player has of things that are put together.</summary>
    public Dictionary<string, Dictionary<string, int>> FragmentProgress { get; private set; } = [];
    /// <summary>How many clips the player still has to watch for each thing that costs clips, by kind and id.</summary>
    public Dictionary<string, Dictionary<string, int>> ProgressLeft { get; private set; } = [];
    /// <summary>The emojis at hand in games.</summary>
    public IReadOnlyList<string> PlayerEmojiDeck { get; private set; } = [];
    public int emojiDeckSlotCount { get; private set; } = 8;
    private bool eligibleForEmojiRevamp;
    /// <summary>Whether the player chooses a deck of emojis for games; others have all their emojis at hand.</summary>
    public bool IsEligibleForEmojiRevamp() =>
        eligibleForEmojiRevamp && ExperimentController.Variant(ExperimentNames.DUZU_EMOJI_REDESIGN) == 2;
    /// <summary>The emojis in the player's deck; none for players who have all their emojis at hand.</summary>
    public IReadOnlyList<string> ChosenEmojis => IsEligibleForEmojiRevamp() ? PlayerEmojiDeck : [];
    /// <summary>Pieces that are sold to this player today.</summary>
    public FragmentOnStoreConfig fragmentOnStoreConfig { get; private set; } = new();
    /// <summary>Whether the lobby tells of the pieces on sale: it does until the player has followed that once.</summary>
    public bool shouldShowFragmentOnStoreToolTip => fragmentOnStoreConfig.toolTip;
    public void disableFragmentOnStoreToolTip() => fragmentOnStoreConfig.toolTip = false;
    private long fragmentOfferEnd_;
    public long FragmentSecondsLeft => Math.Max(0, Utils.GetTimeRemaining(fragmentOfferEnd_) / 1000);
    /// <summary>How many more clips count for things today; null when there is no limit.</summary>
    public int? ClipsLeft { get; private set; }

    /// <summary>Which of the catalogue's orders this player sees, by kind.</summary>
    public Dictionary<string, string> InventoryOrdering { get; private set; } = [];
    /// <summary>What the server wants this player to see first in the inventory.</summary>
    private InventoryFilter defaultFilter_;

    /// <summary>
    /// The level of a thing: at least 1 when the player owns it, otherwise 0. Everybody owns the default. Before the server has told what the player owns,
    /// only the things in use are known.
    /// </summary>
    public int GetAssetLevel(string kind, string id) =>
        Inventory.GetValueOrDefault(kind)?.TryGetValue(id, out var level) == true ? Math.Max(1, level)
            : id == "default" ? 1
            : UserController.GetCurrentUser()?.LevelInUse(GetTypeFromString(kind), id) ?? 0;
    public bool IsInventoryIdOwned(string kind, string id) => GetAssetLevel(kind, id) > 0;

    public void OnLogin(UserGetResponseData user)
    {
        var login = user.Part<InventoryLogin>();
        (InventoryOrdering, defaultFilter_) = (login.inventoryOrdering, (InventoryFilter)login.inventoryDefaultSelection);
        if (login.emojiPopupArrangement.Length > 0) InventoryOrdering[EMOJISTRING] = login.emojiPopupArrangement;
        loadFragmentOnStoreConfig(login.fragment_on_store_meta);
        RentItemController.Instance.DeserializeRentableAssets(login.rentalableAssets);
        UpdateRentInventory(login);
        UpdateInventory(login);
    }

    /// <summary>Stores what the server tells of the player's things; what it leaves out stays as it was.</summary>
    public void UpdateInventory(OwnedItems owned)
    {
        UpdateInventory(owned.questInventory, owned.fragmentAssetProgress, owned.emojiData?.Deck);
        eligibleForEmojiRevamp = owned.emojiData?.eligibleForEmojiRevamp ?? eligibleForEmojiRevamp;
        if (owned.emojiData is { emojiDeckSlotCount: > 0 } emojis) emojiDeckSlotCount = emojis.emojiDeckSlotCount;
        ProgressLeft = owned.inventoryAssetProgressLeft ?? ProgressLeft;
        UpdateClips(owned);
        if (owned.rentItemData?.rentedItems is { } rented) RentItemController.Instance.UpdateRentInventory(rented);
        KeepLentForClips();
        // "-1" is no thing.
        if (owned.questAssetUsed is { } used)
            PrevInventoryAsset = Records.ToNode(used).Entries.Where(thing => thing.Value.Text == "-1")
                .Aggregate(used, (all, thing) => With(all, thing.Key, ""));
        if (owned.ltvAssetUsed != null) CurrentRentAsset = owned.ltvAssetUsed;
        UpdateCurrentAssetUsed();
        RearrangeOrders();
    }

    /// <summary>Stores the emoji deck from an answer that tells nothing else of the player's things.</summary>
    internal void UpdateEmojiDeck(IReadOnlyList<string> emojis) => UpdateInventory(null, null, emojis);

    private void UpdateInventory(Dictionary<string, Dictionary<string, int>>? things, Dictionary<string, Dictionary<string, int>>? pieces,
        IReadOnlyList<string>? emojis)
    {
        (Inventory, FragmentProgress, PlayerEmojiDeck) = (things?.ToDictionary(kind => kind.Key, kind => Sanitize(kind.Key, kind.Value)) ?? Inventory,
            pieces ?? FragmentProgress, emojis ?? PlayerEmojiDeck);
        // Some servers tell only the emojis.
        foreach (var pack in ConfigurationController.Instance.EmojiPackConfiguration.EmojiPackList.Values.Where(pack => pack.emojis.Length > 0
            && Array.TrueForAll(pack.emojis, id => IsInventoryIdOwned(EMOJISTRING, id))))
            _ = Of(Inventory, EMOJIPACKSTRING).TryAdd(pack.Id, 1);
    }

    /// <summary>Stores which pieces are on sale, and when that offer ends.</summary>
    private void loadFragmentOnStoreConfig(FragmentOnStoreConfig offer)
    {
        (fragmentOnStoreConfig, fragmentOfferEnd_) = (offer, Utils.MillisecondsNow() + offer.expiry);
    }

    /// <summary>The things in use that are the player's own. Each is in use again as soon as the borrowed one in its place has gone back.</summary>
    public InventoryAssetUsed PrevInventoryAsset { get; private set; } = new();
    /// <summary>The borrowed things in use; as long as a loan lasts, its thing takes the place of the player's own.</summary>
    public InventoryAssetUsed CurrentRentAsset { get; private set; } = new();

    /// <summary>The things in use that everybody sees.</summary>
    private InventoryAssetUsed CurrentInventoryAsset
    {
        get
        {
            var used = Records.ToNode(PrevInventoryAsset);
            // What the player has bought meanwhile stays in use.
            foreach (var (kind, id) in Records.ToNode(CurrentRentAsset).Entries)
                if (IsHeld(kind, id.Text)) used[kind] = id;
            return Records.Read<InventoryAssetUsed>(used);
        }
    }

    internal bool IsHeld(string kind, string id) => IsInventoryIdOwned(kind, id) || RentItemController.Instance.AssetInRentPeriod(kind, id);

    /// <summary>
    /// Puts the player's own things to use again in place of those whose loan has ended, and takes emojis that were only lent out of the deck.
    /// </summary>
    internal void OnLoanEnded()
    {
        foreach (var (kind, id) in Records.ToNode(CurrentRentAsset).Entries)
            if (!IsHeld(kind, id.Text)) CurrentRentAsset = With(CurrentRentAsset, kind, "");
        PlayerEmojiDeck = [.. PlayerEmojiDeck.Where(id => IsHeld(EMOJISTRING, id))];
        UpdateCurrentAssetUsed();
        RearrangeOrders();
    }

    internal void UpdateEquippedItem(string kind, string id)
    {
        if (IsInventoryIdOwned(kind, id)) (PrevInventoryAsset, CurrentRentAsset) = (With(PrevInventoryAsset, kind, id), With(CurrentRentAsset, kind, ""));
        else CurrentRentAsset = With(CurrentRentAsset, kind, id);
        UpdateCurrentAssetUsed();
    }

    private static InventoryAssetUsed With(InventoryAssetUsed used, string kind, string id)
    {
        var node = Records.ToNode(used);
        node[kind] = id;
        return Records.Read<InventoryAssetUsed>(node);
    }

    private void UpdateCurrentAssetUsed()
    {
        var (used, levels) = (CurrentInventoryAsset, new StringIntDictionary());
        foreach (var (kind, id) in Records.ToNode(used).Entries) levels[kind] = GetAssetLevel(kind, id.Text);
        UserController.GetCurrentUser()?.SetItemsInUse(used, levels);
    }
}
