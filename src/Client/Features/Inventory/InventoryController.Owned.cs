namespace Duzu;

/// <summary>The server's word for what the player owns.</summary>
public sealed partial class InventoryController
{
    private const string DICESTRING = "dice", FRAMESTRING = "frame", PAWNSTRING = "pawn", EMOJISTRING = "emoji", EMOJIPACKSTRING = "emojiPack";

    /// <summary>The level of each thing, by kind and id: Inventory["dice"]["7"].</summary>
    public Dictionary<string, Dictionary<string, int>> Inventory { get; private set; } = [];
    /// <summary>How many pieces the player has of things that are put together.</summary>
    public Dictionary<string, Dictionary<string, int>> FragmentProgress { get; private set; } = [];
    /// <summary>Clips that are still to be watched for what costs them.</summary>
    public Dictionary<string, Dictionary<string, int>> ProgressLeft { get; private set; } = [];
    /// <summary>The emojis at hand in games.</summary>
    public IReadOnlyList<string> PlayerEmojiDeck { get; private set; } = [];
    public int EmojiDeckPlaces { get; private set; } = 8;
    /// <summary>Pieces that are sold to this player today.</summary>
    public FragmentOnStoreConfig FragmentOffer { get; private set; } = new();
    private long fragmentOfferEnd_;
    public long FragmentOfferSecondsLeft => Math.Max(0, (fragmentOfferEnd_ - Utils.MillisecondsNow()) / 1000);
    /// <summary>Clips that are paid for things today.</summary>
    public int ClipsLeft { get; private set; }

    /// <summary>Which of the catalogue's orders this player sees, by kind.</summary>
    private Dictionary<string, string> ordering_ = [];
    /// <summary>Of all things, in the order that the server thinks best for the player.</summary>
    public InventoryOrder First { get; private set; }

    public int GetAssetLevel(string kind, string id) => Inventory.GetValueOrDefault(kind)?.GetValueOrDefault(id) ?? 0;
    public bool IsInventoryIdOwned(string kind, string id) => GetAssetLevel(kind, id) > 0;

    public void OnLogin(UserGetResponseData user)
    {
        var login = user.Part<InventoryLogin>();
        (ordering_, First, ClipsLeft) = (login.inventoryOrdering, (InventoryOrder)login.inventoryDefaultSelection, login.clipsLeft);
        if (login.emojiPopupArrangement.Length > 0) ordering_[EMOJISTRING] = login.emojiPopupArrangement;
        ConfigurationController.Instance.DiceConfiguration.UpdateWithOverridenPack(login.inventoryPackOverride.GetValueOrDefault(DICESTRING));
        ConfigurationController.Instance.FrameConfiguration.UpdateWithOverridenPack(login.inventoryPackOverride.GetValueOrDefault(FRAMESTRING));
        Take(login.fragment_on_store_meta);
        TakeRentals(login);
        Take(login);
    }

    /// <summary>What isn't told is as it was.</summary>
    public void Take(OwnedItems owned)
    {
        Take(owned.questInventory, owned.fragmentAssetProgress, owned.emojiData?.Deck);
        if (owned.emojiData is { emojiDeckSlotCount: > 0 } emojis) EmojiDeckPlaces = emojis.emojiDeckSlotCount;
        ProgressLeft = owned.inventoryAssetProgressLeft ?? ProgressLeft;
        if (owned.rentItemData?.rentedItems is { } rented) TakeRented(rented);
        if (owned.questAssetUsed != null) own_ = owned.questAssetUsed;
        if (owned.ltvAssetUsed != null) borrowed_ = owned.ltvAssetUsed;
        ShowUse();
        RearrangeOrders();
    }

    private void Take(Dictionary<string, Dictionary<string, int>>? things, Dictionary<string, Dictionary<string, int>>? pieces, IReadOnlyList<string>? emojis)
    {
        (Inventory, FragmentProgress, PlayerEmojiDeck) = (things ?? Inventory, pieces ?? FragmentProgress, emojis ?? PlayerEmojiDeck);
        // Some servers tell only the emojis.
        foreach (var pack in ConfigurationController.Instance.EmojiPackConfiguration.EmojiPackList.Values.Where(pack => pack.emojis.Length > 0 && Array.TrueForAll(pack.emojis, id => IsInventoryIdOwned(EMOJISTRING, id))))
            _ = Of(Inventory, EMOJIPACKSTRING).TryAdd(pack.Id, 1);
    }

    /// <summary>When its time is over the server has another one.</summary>
    private void Take(FragmentOnStoreConfig offer)
    {
        (FragmentOffer, fragmentOfferEnd_) = (offer, Utils.MillisecondsNow() + offer.expiry);
        Cancel(nameof(RefreshOffer));
        if (offer.expiry > 0) Schedule(RefreshOffer, offer.expiry / 1000f + 1);
    }

    // What is in use: of the player's own things, and of borrowed ones, which go before them as long as they are there.
    private InventoryAssetUsed own_ = new(), borrowed_ = new();

    private void Use(string kind, string id)
    {
        if (IsInventoryIdOwned(kind, id)) (own_, borrowed_) = (With(own_, kind, id), With(borrowed_, kind, ""));
        else borrowed_ = With(borrowed_, kind, id);
        ShowUse();
    }

    private static InventoryAssetUsed With(InventoryAssetUsed used, string kind, string id)
    {
        var node = Records.ToNode(used);
        node[kind] = id;
        return Records.Read<InventoryAssetUsed>(node);
    }

    private void ShowUse()
    {
        var (used, borrowed) = (Records.ToNode(own_), Records.ToNode(borrowed_));
        foreach (var (kind, id) in borrowed.Entries)
            if (RentalSecondsLeft(kind, id.Text) > 0) used[kind] = id;
        UserController.GetCurrentUser()?.SetItemsInUse(Records.Read<InventoryAssetUsed>(used));
    }
}
