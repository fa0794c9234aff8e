/*
 * Builds the store's sections for things to own, one per kind that is sold, and one for rentals.
 * The sections are set up once, but their goods come from lambdas that ask the controllers at each
 * call, so prices, ownership and loans are current. Looks and Rentals both turn inventory cards
 * into store cards through Goods; rentals that can be had for clips go through LoanForClips
 * instead.
 */
namespace Duzu;

/// <summary>The store's sections of things to own, for coins and cash. What has to be won or put together isn't sold here.</summary>
public static partial class StoreSections
{
    /// <summary>
    /// The last argument is the place within the tab; Rentals follows with 7, so a section put in
    /// between needs the later numbers moved up.
    /// </summary>
    public static readonly StoreSection Dice = Looks(InventoryCardType.DICE, "INVENTORY_DICE", 1);
    public static readonly StoreSection Frames = Looks(InventoryCardType.FRAME, "INVENTORY_FRAMES", 2);
    public static readonly StoreSection Boards = Looks(InventoryCardType.BOARD, "INVENTORY_BOARDS", 3);
    public static readonly StoreSection Pawns = Looks(InventoryCardType.PAWN, "INVENTORY_PAWNS", 4);
    public static readonly StoreSection Trails = Looks(InventoryCardType.TRAIL, "INVENTORY_TRAILS", 5);
    public static readonly StoreSection Emojis = Looks(InventoryCardType.EMOJIPACK, "INVENTORY_EMOJIS", 6);

    /// <summary>
    /// A thing is listed only if it has a rental price and no rental time left, even when clips
    /// could pay for it. In the sorting false comes before true, so cards with a loan lead, and
    /// within both groups the order of the kinds above remains because the sort is stable. Single
    /// emojis appear here though they have no section of their own.
    /// </summary>
    public static readonly StoreSection Rentals = new()
    {
        Name = "rentals", CardView = "Widgets/RentItemCard", Tab = StoreSectionType.Looks, Token = "STORE_RENTALS", Rules = () => "RENT_RULES", Order = 7,
        GetCardsData = () =>
            from kind in new[]
            {
                InventoryCardType.DICE, InventoryCardType.FRAME, InventoryCardType.BOARD, InventoryCardType.PAWN, InventoryCardType.TRAIL,
                InventoryCardType.EMOJIPACK, InventoryCardType.EMOJI,
            }
            from card in InventoryController.Instance.GetOrders(kind, isAsSold: true)
            let price = RentItemController.Instance.GetPurchaseInfo(card.Kind, card.assetId)
            where price != null && RentItemController.Instance.SecondsLeft(card.Kind, card.assetId) == 0
            let loan = InventoryController.Instance.LoanForClips(card)
            // Things that cost only a few clips come first.
            orderby loan == null
            select loan != null ? LoanForClips(card, loan)
                : Goods(card, price, button => InventoryController.Instance.Rent(button, card), show: null),
    };

    /// <summary>
    /// The price is the progress so far: 1 clip watched of 3 reads "1/3".
    /// </summary>
    private static StoreFeatureCardData LoanForClips(InventoryCardInfo card, ClipLoan loan) => new()
    {
        title = LanguageManager.Instance.GetText(card.Item.Title), Kind = card.Kind, Picture = card.Picture, Rarity = card.rarity, Thing = card,
        Currency = "Art/free-video", price = $"{loan.Watched}/{loan.Clips}", OnCardClicked = _ => InventoryAdsController.TriggerAd(card),
        Show = () => ActionShowAssetPreviewPopup.Create(card.type, card.assetId, source: "store").RunAction(),
    };

    /// <summary>
    /// Cards are sorted by WasOwned, then by currency, then by amount, so amounts are only compared
    /// within one currency. Taking whatever isn't CASH as coins holds because ForSale lets only
    /// those two through. The experiment is asked at each call of IsThere: at variant 1 the boards
    /// are absent, from 2 on they are there.
    /// </summary>
    private static StoreSection Looks(InventoryCardType kind, string token, int order) => new()
    {
        Name = InventoryController.GetTypeString(kind), Tab = StoreSectionType.Looks, Token = token, Order = order,
        Opened = kind == InventoryCardType.BOARD ? CountBoards : null,
        // Boards are only sold while they can be played on.
        IsThere = () => kind != InventoryCardType.BOARD || ExperimentController.Variant(ExperimentNames.DUZU_BOARD) >= 2,
        GetCardsData = () => ForSale(kind)
            .OrderBy(StoreController.Instance.WasOwned).ThenBy(card => card.Item.purchaseInfo.purchaseWithNew).ThenBy(card => card.Item.purchaseInfo.amount)
            .Select(card => Goods(card,
                new()
                {
                    purchaseWith = card.Item.purchaseInfo.purchaseWithNew == PurchaseType.CASH ? ItemTypes.Cash : ItemTypes.Coins,
                    amount = card.Item.purchaseInfo.amount,
                },
                button => Buy(button, card),
                () => ActionShowAssetPreviewPopup.Create(card.type, card.assetId, source: "store").RunAction())),
    };

    /// <summary>
    /// The tap is counted before the purchase starts, so it counts whatever comes of the purchase.
    /// </summary>
    private static Task Buy(Button button, InventoryCardInfo card)
    {
        if (card.type == InventoryCardType.BOARD) TW.StatsController.CountV2("button", 1, "board", card.assetId);
        return InventoryController.Instance.OnPurchaseClicked(button, card);
    }

    /// <summary>
    /// Things with any other way of purchase are dropped here, for the cards as well as for the
    /// statistics in CountBoards.
    /// </summary>
    private static IEnumerable<InventoryCardInfo> ForSale(InventoryCardType kind) =>
        InventoryController.Instance.GetOrders(kind, isAsSold: true)
            .Where(card => card.Item.purchaseInfo.purchaseWithNew is PurchaseType.COINS or PurchaseType.CASH);

    /// <summary>
    /// Runs when the store has opened with the boards, and goes through the same list that the
    /// cards are made from. Boards not yet owned are counted a second time, under their view's
    /// name.
    /// </summary>
    private static void CountBoards()
    {
        TW.StatsController.CountV2("popup", 1, "store", "board");
        foreach (var board in ForSale(InventoryCardType.BOARD))
        {
            InventoryController.CountBoardCard(board, isFromInventory: false);
            if (!board.IsOwned) TW.StatsController.CountV2("debug", 1, "store", "", "board", "", board.Item.viewName);
        }
    }

    /// <summary>
    /// Shared by sales and rentals, which differ in the price, the action and the closer look;
    /// rentals pass null for the last. Any currency but cash gets the coin's picture. The click
    /// handler can't await the purchase, so its task is handed to Log.Watch.
    /// </summary>
    private static StoreFeatureCardData Goods(InventoryCardInfo card, ItemPrice price, Func<Button, Task> buy, Action? show) => new()
    {
        title = LanguageManager.Instance.GetText(card.Item.Title), Kind = card.Kind, Picture = card.Picture, Rarity = card.rarity,
        IsOwned = card.IsOwned, Thing = card,
        Currency = price.purchaseWith == ItemTypes.Cash ? "Art/cash" : "Art/coin", price = Utils.GetLocaleNumber(price.amount),
        OnCardClicked = button => Log.Watch(buy(button)), Show = show,
    };
}
