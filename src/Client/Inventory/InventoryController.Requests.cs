namespace Duzu;

/// <summary>What the player does with things. The server decides, at its own prices; who can't have something is told why.</summary>
public sealed partial class InventoryController
{
    /// <summary>Seconds before the server is asked again for an offer that it didn't give.</summary>
    private const float OfferPause = 60;

    public Task Equip(Button button, InventoryCardInfo card) => Change(button, "/user/changeQuestAsset", card);
    public Task PutTogether(Button button, InventoryCardInfo card) => Change(button, "/user/completeCollectible", card);

    public Task Buy(Button button, InventoryCardInfo card) =>
        Pay(button, "/inventory/purchase", card, new() { purchaseWith = card.Item.Price.purchaseWithNew == PurchaseType.CASH ? "cash" : "coins", amount = card.Item.Price.amount });

    public Task<bool> Rent(Button button, InventoryCardInfo card) => Pay(button, "/inventory/rent", card, RentalPrice(card)!);
    public Task Upgrade(Button button, InventoryCardInfo card) => Pay(button, "/user/assetUpgrade", card, UpgradePrice(card)!, "UPGRADE_TOKEN");

    public ItemPrice? UpgradePrice(InventoryCardInfo card) => upgrades_.Cost(card.Kind, card.AssetId, card.Level + 1);
    /// <summary>Null for what can't be borrowed, or needn't be.</summary>
    public ItemPrice? RentalPrice(InventoryCardInfo card) => card.IsOwned ? null : Rentals.Price(card.Kind, card.AssetId, UserController.GetCurrentUser()?.Level ?? 1);

    /// <param name="replaced">Empty for a free place.</param>
    public async Task ChooseEmoji(Button button, string emoji, string replaced)
    {
        if (await Claim.Take<PlayerItems>(button, "/user/updateEmojiDeck", new ChosenEmoji { assetId = emoji, assetToReplace = replaced }, closes: false) is { } items) Take(items);
    }

    /// <summary>Shows a clip, and calls back at its end.</summary>
    public Action<Action>? ShowClip { get; set; }

    public bool IsLentForClips(InventoryCardInfo card) => LoanForClips is { } loan && (loan.assetType, loan.assetId) == (card.Kind, card.AssetId);
    /// <summary>Some things cost clips, and the loan of the day does.</summary>
    public bool CanWatchFor(InventoryCardInfo card) => ShowClip != null && (IsLentForClips(card) || card is { IsOwned: false, Item.Price.purchaseWithNew: PurchaseType.ADS });
    public void WatchFor(Button button, InventoryCardInfo card)
    {
        var path = IsLentForClips(card) ? "/inventory/watchedForLoan" : "/inventory/watched";
        ShowClip!(() => Log.Watch(Change(button, path, card)));
    }

    public async Task BuyFragments(Button button, InventoryCardInfo card, FragmentCardProperties offer)
    {
        if (await Pay(button, "/inventory/buyFragments", card, offer.purchaseInfo)) await RefreshFragmentOffer();
    }

    private async Task RefreshFragmentOffer()
    {
        if (await Server.Call<FragmentOnStoreConfig>("/user/refresh") is { Success: true, Payload: { } offer }) Take(offer);
        else Schedule(RefreshOffer, OfferPause);
        RearrangeOrders();
    }

    private void RefreshOffer() => Log.Watch(RefreshFragmentOffer());

    /// <summary>Asks first: a tap on a price is quickly done.</summary>
    private async Task<bool> Pay(Button button, string path, InventoryCardInfo card, ItemPrice price, string verb = "BUY")
    {
        if (UserController.Instance.IsInsufficientCurrency(price.purchaseWith, price.amount))
        {
            ActionShowInsufficientFundsPopup.Create(price.purchaseWith, price.amount, false, "inventory").RunAction();
            return false;
        }
        var answer = new TaskCompletionSource<bool>();
        ActionShowGenericPopup.Create(card.Item.Title, "CONFIRM_INVENTORY_PURCHASE", () => answer.TrySetResult(true), () => answer.TrySetResult(false), verb, "CANCEL_TOKEN", twoButtons: true, showClose: true,
            secondaryActionOnClose: true, bodyArgs: new() { ["PRICE"] = $"{Utils.GetLocaleNumber(price.amount)} <sprite name=\"{(price.purchaseWith == "cash" ? "cash" : "coin")}\">" }).RunAction();
        return await answer.Task && await Change(button, path, card);
    }

    private async Task<bool> Change(Button button, string path, InventoryCardInfo card)
    {
        TW.StatsController.CountV2("button", 1, "inventory", path.Split('/')[^1], card.Kind, card.AssetId);
        if (await Claim.Take<PlayerItems>(button, path, new ChosenItem { assetType = card.Kind, assetId = card.AssetId }, closes: false) is not { } items) return false;
        Take(items);
        // Whoever has just bought it knows it.
        if (GetInventoryCardInfo(card.Type, card.AssetId) is { } now) See(now);
        return true;
    }
}
