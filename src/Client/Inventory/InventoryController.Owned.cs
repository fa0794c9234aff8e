namespace Duzu;

/// <summary>The server's word for what the player owns; it always tells all of it.</summary>
public sealed partial class InventoryController
{
    private readonly Dictionary<(string Kind, string Id), long> rentedUntil_ = [];

    /// <summary>The level of each thing, by kind and id: Inventory["dice"]["7"].</summary>
    public Dictionary<string, Dictionary<string, int>> Inventory { get; private set; } = [];
    /// <summary>How many pieces the player has of things that are put together.</summary>
    public Dictionary<string, Dictionary<string, int>> FragmentProgress { get; private set; } = [];
    /// <summary>The emojis at hand in games.</summary>
    public IReadOnlyList<string> PlayerEmojiDeck { get; private set; } = [];
    public const int EmojiDeckPlaces = 8;
    public RentItemPackList Rentals { get; private set; } = new();
    /// <summary>Pieces that are sold to this player today.</summary>
    public FragmentOnStoreConfig FragmentOffer { get; private set; } = new();
    private long fragmentOfferEnd_;
    public long FragmentOfferSecondsLeft => Math.Max(0, (fragmentOfferEnd_ - Utils.MillisecondsNow()) / 1000);

    public int GetAssetLevel(string kind, string id) => Inventory.GetValueOrDefault(kind)?.GetValueOrDefault(id) ?? 0;
    public bool IsInventoryIdOwned(string kind, string id) => GetAssetLevel(kind, id) > 0;
    /// <summary>0 for what isn't borrowed, or not any more. Emojis are borrowed by the pack.</summary>
    public long RentalSecondsLeft(string kind, string id) => kind == "emoji"
        ? rentedUntil_.Keys.Where(loan => loan.Kind == "emojiPack" && ConfigurationController.Instance.EmojiPackConfiguration.EmojiPackList.GetValueOrDefault(loan.Id)?.emojis.Contains(id) == true).Select(loan => RentalSecondsLeft(loan.Kind, loan.Id)).DefaultIfEmpty().Max()
        : Math.Max(0, (rentedUntil_.GetValueOrDefault((kind, id)) - Utils.MillisecondsNow() + 999) / 1000);

    public void UpdateInventory(JSONNode questInventory, JSONNode fragmentAssetProgress)
    {
        if (questInventory.IsObject) Inventory = Maps.Of(questInventory, Maps.Ints);
        if (fragmentAssetProgress.IsObject) FragmentProgress = Maps.Of(fragmentAssetProgress, Maps.Ints);
        RearrangeOrders();
    }

    /// <summary>Clips that are paid for things today.</summary>
    public int ClipsLeft { get; private set; }
    /// <summary>What is lent for some clips today.</summary>
    public LoanForClips? LoanForClips { get; private set; }
    private long clipsEnd_;
    public long LoanForClipsSecondsLeft => Math.Max(0, (clipsEnd_ - Utils.MillisecondsNow()) / 1000);

    /// <summary>Which of the catalogue's orders this player sees, by kind.</summary>
    private Dictionary<string, string> ordering_ = [];
    /// <summary>Of all things, in the order that the server thinks best for the player.</summary>
    public InventoryOrder First { get; private set; }

    private void TakeClips(int left, LoanForClips? loan)
    {
        (ClipsLeft, LoanForClips) = (left, loan);
        Cancel(nameof(OnNewDay));
        if (loan == null) return;
        clipsEnd_ = Utils.MillisecondsNow() + loan.timeLeft;
        Schedule(OnNewDay, loan.timeLeft / 1000f + 1);
    }

    /// <summary>Something else is lent then.</summary>
    private void OnNewDay() => OnLoanEnds();

    /// <summary>After something that the player did.</summary>
    public void Take(PlayerItems items)
    {
        (Inventory, FragmentProgress) = (items.questInventory, items.fragmentAssetProgress);
        TakeClips(items.clipsLeft, items.loanForClips);
        TakeUse(items.rentedItems, items.emojiDeck);
        UserController.GetCurrentUser()?.SetItemsInUse(items.questAssetUsed);
        RearrangeOrders();
    }

    internal void TakeUse(Dictionary<string, Dictionary<string, long>> rented, IReadOnlyList<string> emojis)
    {
        PlayerEmojiDeck = emojis;
        rentedUntil_.Clear();
        foreach (var (kind, things) in rented)
            foreach (var (id, left) in things) rentedUntil_[(kind, id)] = Utils.MillisecondsNow() + left;
        AwaitLoanEnd();
    }

    /// <summary>More time for what is borrowed already.</summary>
    private void Borrow(string kind, string id, long milliseconds)
    {
        rentedUntil_[(kind, id)] = Math.Max(Utils.MillisecondsNow(), rentedUntil_.GetValueOrDefault((kind, id))) + milliseconds;
        AwaitLoanEnd();
    }

    private void AwaitLoanEnd()
    {
        Cancel(nameof(OnLoanEnds));
        if (rentedUntil_.Count > 0) Schedule(OnLoanEnds, (rentedUntil_.Values.Min() - Utils.MillisecondsNow()) / 1000f + 1);
    }

    /// <summary>The player has their own thing again. Games tell it at their end.</summary>
    private void OnLoanEnds()
    {
        if (SceneController.Instance.IsLobbyLoaded()) UserController.Instance.FetchPlayerReceipt(false);
        RearrangeOrders();
    }

    public void OnLogin(UserGetResponseData user)
    {
        var (items, told) = (user.Part<PlayerItems>(), user.Part<InventoryLogin>());
        TakeUse(items.rentedItems, items.emojiDeck);
        TakeClips(items.clipsLeft, items.loanForClips);
        (Rentals, ordering_, First) = (told.rentConfig, told.inventoryOrdering, (InventoryOrder)told.inventoryDefaultSelection);
        Take(told.fragment_on_store_meta);
        UpdateInventory(user.Node["questInventory"], user.Node["fragmentAssetProgress"]);
    }

    /// <summary>When its time is over the server has another one.</summary>
    private void Take(FragmentOnStoreConfig offer)
    {
        (FragmentOffer, fragmentOfferEnd_) = (offer, Utils.MillisecondsNow() + offer.expiry);
        Cancel(nameof(RefreshOffer));
        if (offer.expiry > 0) Schedule(RefreshOffer, offer.expiry / 1000f + 1);
    }
}

/// <summary>What a login tells besides.</summary>
public sealed class InventoryLogin
{
    public RentItemPackList rentConfig = new();
    public Dictionary<string, string> inventoryOrdering = [];
    public int inventoryDefaultSelection;
    public FragmentOnStoreConfig fragment_on_store_meta = new();
}
