/*
 * Carries out what the player does with a card: equip, put together, buy, upgrade, borrow, watch
 * clips. Most methods build a request and send it through Ask, which takes the changes over from
 * the answer, or through PayFor, which first asks for consent and then pays a price from the
 * purse. A purchase for money goes to PaymentController instead, and clips go through
 * AdsController and are counted in OnWatched. RearrangeOrders comes after a change of state, so
 * that the lists are built from the new one. A null or false on the way means that nothing was
 * done, and the caller stops there.
 */
namespace Duzu;

/// <summary>What the player does with things. The server decides, at its own prices; who can't have something is told why.</summary>
public sealed partial class InventoryController
{
    /// <summary>Seconds before the server is asked again for an offer that it didn't give.</summary>
    private const float OfferPause = 60;

    /// <summary>One after the other: of two taps the first counts.</summary>
    private bool isEquipping_;

    /// <summary>
    /// Ask has already rearranged the orders by the time it returns, but Use changes what is in use
    /// only after that, so they are rearranged once more here.
    /// </summary>
    public async Task Equip(Button button, InventoryCardInfo card)
    {
        if (isEquipping_) return;
        isEquipping_ = true;
        // The finally gives the flag back after a refusal and after an exception too. Otherwise
        // one failed request would block equipping from then on.
        try
        {
            var request = new EquipAsset { assetId = card.AssetId, assetName = card.Kind, packId = card.Item.PackId, isLtv = !card.IsOwned };
            if (await Ask<AssetEquipResponse>(button, "/user/changeQuestAsset", request, card) == null) return;
            Use(card.Kind, card.AssetId);
            RearrangeOrders();
        }
        finally { isEquipping_ = false; }
    }

    /// <summary>
    /// Ask has put the finished thing into the inventory before the sound and the congratulations
    /// start; with no answer neither of them comes.
    /// </summary>
    public async Task PutTogether(Button button, InventoryCardInfo card)
    {
        if (await Ask<ChestCompleteCollectibleResponse>(button, "/user/completeCollectible", new CompleteCollectible { collectible_type = card.Kind, collectible_id = card.AssetId }, card) == null) return;
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CARD_CONVERSION, SOUNDPOOL.COMMON);
        ShowCongratulations(card);
    }

    /// <summary>
    /// For money the payment is only started here: the method returns without waiting for its
    /// outcome and shows no congratulations. For coins and cash the order is consent, request,
    /// congratulations, and a no at any step ends it.
    /// </summary>
    public async Task Buy(Button button, InventoryCardInfo card)
    {
        var price = card.Item.Price;
        if (price.purchaseWithNew == PurchaseType.MONEY)
        {
            PaymentController.Instance.Purchase(price.packageId, "inventory");
            return;
        }
        // The currency is spelled in two ways: the request carries the name of the enum value,
        // such as CASH, while the ItemPrice made for Agree has "cash" or "coins" in small letters.
        var request = new PurchaseAsset { assetId = card.AssetId, assetType = card.Kind, packId = card.Item.PackId, purchaseWith = $"{price.purchaseWithNew}" };
        if (await Agree(card, new() { purchaseWith = price.purchaseWithNew == PurchaseType.CASH ? "cash" : "coins", amount = price.amount }) && await Ask<AssetPurchaseResponse>(button, "/inventory/purchase", request, card) != null)
            ShowCongratulations(card);
    }

    /// <summary>As it's written on a button; in coins, in cash or in money.</summary>
    public static string PriceOf(PurchaseInfo price) => price.purchaseWithNew != PurchaseType.MONEY ? Utils.GetLocaleNumber(price.amount)
        : BundleController.PriceOf(price.packageId, price.packagePrices.Length > 0 ? Utils.ParseDouble(price.packagePrices[^1]) : 0);

    /// <summary>
    /// Needs a card with a price for its next level, because Agree reads the price at once and
    /// UpgradePrice can give null. The answer is dropped, as Ask has already taken over what
    /// changed.
    /// </summary>
    public async Task Upgrade(Button button, InventoryCardInfo card)
    {
        if (await Agree(card, UpgradePrice(card)!, "UPGRADE_TOKEN")) _ = await Ask<AssetUpgradeResponse>(button, "/user/assetUpgrade", new UpgradeAsset { assetType = card.Kind, assetId = card.AssetId }, card);
    }

    /// <summary>
    /// Costs are asked for by the level to be reached: a card at level 3 asks for level 4. Null
    /// means that there is no price for it.
    /// </summary>
    public ItemPrice? UpgradePrice(InventoryCardInfo card) => upgrades_.Cost(card.Kind, card.AssetId, card.Level + 1);

    /// <param name="replaced">Empty for a free place.</param>
    public async Task ChooseEmoji(Button button, string emoji, string replaced) =>
        _ = await Ask<EmojiUpdateResponse>(button, "/user/updateEmojiDeck", new UpdateEmojiDeck { assetId = emoji, assetToReplace = replaced });

    /// <summary>
    /// True only when the server has accepted the payment and the loan has been granted here.
    /// </summary>
    public async Task<bool> Rent(Button button, InventoryCardInfo card)
    {
        var request = new PurchaseWithGameCurrency { purchaseItem = PurchaseItems.RENT_ITEMS, assetId = card.AssetId, assetType = card.Kind, rentSource = $"{RentSource.Store}" };
        if (!await PayFor(button, card, RentalPrice(card)!, request)) return false;
        // The length of the loan is read from the rental configuration, in milliseconds, and not
        // from the answer. So the card needs an entry in Rentals.
        ShowLoan(card, Rentals.Find(card.Kind, card.AssetId)!.rentalDuration);
        return true;
    }

    public async Task BuyFragments(Button button, InventoryCardInfo card, FragmentCardProperties offer)
    {
        if (!await PayFor(button, card, offer.purchaseInfo, new() { purchaseItem = PurchaseItems.FRAGMENT_ON_STORE, assetId = card.AssetId, assetType = card.Kind, rarity = card.Rarity })) return;
        // Counted only after the payment went through, so that a refused or cancelled purchase
        // doesn't use up the offer.
        offer.openCount++;
        // Pieces are filed by rarity, then by kind and id joined with an underscore: kind X with
        // id 7 becomes X_7.
        Show(new() { fragments = new() { [card.Rarity] = new() { [$"{card.Kind}_{card.AssetId}"] = offer.fragments } } });
    }

    /// <summary>
    /// Unlike the answers in Ask, this one has a status of its own, so a no can also come inside an
    /// answer that arrived. Both cases give false, and the purse is untouched until the status has
    /// been checked.
    /// </summary>
    private async Task<bool> PayFor(Button button, InventoryCardInfo card, ItemPrice price, PurchaseWithGameCurrency request)
    {
        // The order matters: without consent the right side isn't evaluated, and no request goes
        // out.
        if (!await Agree(card, price) || await Claim.Take<RentItemPurchaseStatus>(button, "/payment/purchaseWithGameCurrencyNew", request, closes: false) is not { } answer) return false;
        if (!answer.status)
        {
            Claim.Explain(0, "");
            return false;
        }
        // The purse is charged with the price that the player agreed to. The deck is replaced only
        // by one with something in it; an empty one leaves the present deck as it is.
        UserController.Instance.Purse.Pay(price);
        if (answer.emojiDeck.Count > 0) PlayerEmojiDeck = answer.emojiDeck;
        return true;
    }

    /// <summary>
    /// Without an offer it schedules itself again, and so goes on until one comes. The orders are
    /// rearranged in both cases.
    /// </summary>
    private async Task RefreshFragmentOffer()
    {
        if (await Server.Call<FragmentOnStoreConfig>("/user/refresh", new RefreshOffer()) is { Success: true, Payload: { } offer }) Take(offer);
        else Schedule(RefreshOffer, OfferPause);
        RearrangeOrders();
    }

    /// <summary>
    /// The timer takes a plain method and can't await, so the task is handed to Log.Watch.
    /// </summary>
    private void RefreshOffer() => Log.Watch(RefreshFragmentOffer());

    /// <summary>Asks first: a tap on a price is quickly done.</summary>
    private static async Task<bool> Agree(InventoryCardInfo card, ItemPrice price, string verb = "BUY")
    {
        // Who can't afford it isn't asked at all: the popup about the missing currency appears,
        // and the answer is no.
        if (UserController.Instance.IsInsufficientCurrency(price.Currency, price.amount))
        {
            ActionShowInsufficientFundsPopup.Create(price.Currency, price.amount, false, "inventory").RunAction();
            return false;
        }
        // Turns the two callbacks of the popup into one result to await. TrySetResult ignores a
        // second callback where SetResult would throw. If neither callback ran, the await would
        // never end, which is why closing has to count as a no.
        var answer = new TaskCompletionSource<bool>();
        ActionShowGenericPopup.Create(card.Item.Title, "CONFIRM_INVENTORY_PURCHASE", () => answer.TrySetResult(true), () => answer.TrySetResult(false), verb, "CANCEL_TOKEN", twoButtons: true, showClose: true,
            secondaryActionOnClose: true, bodyArgs: new() { ["PRICE"] = $"{Utils.GetLocaleNumber(price.amount)} <sprite name=\"{(price.Currency == "cash" ? "cash" : "coin")}\">" }).RunAction();
        return await answer.Task;
    }

    /// <summary>
    /// The common way for requests whose answer lists changed items. Gives null when there is no
    /// answer, and then nothing here has changed; otherwise the changes are in place before the
    /// caller goes on.
    /// </summary>
    private async Task<T?> Ask<T>(Button button, string path, object request, InventoryCardInfo? card = null) where T : ChangedItems, new()
    {
        // Counts the last part of the path, so "/user/assetUpgrade" becomes "assetUpgrade". It's
        // counted before the request, refused ones included; without a card nothing is counted.
        if (card != null) TW.StatsController.CountV2("button", 1, "inventory", path.Split('/')[^1], card.Kind, card.AssetId);
        if (await Claim.Take<T>(button, path, request, closes: false) is not { } changed) return null;
        // Coins and coins are two different members. Only when the first is null is the purse
        // charged with coins and cash.
        if (changed.Coins == null) UserController.Instance.Purse.Pay(changed.coins, changed.cash);
        Take(changed.questInventory, changed.fragmentAssetProgress, changed.emojiDeck);
        RearrangeOrders();
        // Whoever has just bought it knows it.
        if (card != null && GetInventoryCardInfo(card.Type, card.AssetId) is { } now) See(now);
        return changed;
    }

    /// <summary>The thing is there already.</summary>
    private static void ShowCongratulations(InventoryCardInfo card) =>
        DuzuRewardController.Instance.TriggerRewardFlow(new() { assets = new() { [card.Kind] = new() { assetType = card.Kind, assetId = [int.Parse(card.AssetId.Split('_')[^1])] } } });

    private void ShowLoan(InventoryCardInfo card, long milliseconds) => Show(new() { rentAssets = new() { [card.Kind] = new() { assetsRented = [new() { assetId = card.AssetId, rentDur = milliseconds }] } } });

    /// <summary>Something new that the server has only said yes to.</summary>
    private static void Show(DuzuRewards rewards)
    {
        // Granted first and shown afterwards. ShowCongratulations leaves out the first step, since
        // its callers have already put the thing into the inventory.
        RewardSteps.Granted.Run(rewards);
        DuzuRewardController.Instance.TriggerRewardFlow(rewards);
    }

    /// <summary>Some things cost clips, and some loans do.</summary>
    public bool CanWatchFor(InventoryCardInfo card) => LoanForClips(card) != null || card is { IsOwned: false, Item.Price.purchaseWithNew: PurchaseType.ADS };

    /// <summary>
    /// A loan goes before a purchase by clips: it's sent with isLtv and has a placement for each
    /// kind, with dice for whatever is neither frame nor pawn. The loan found here is handed on, so
    /// that the clip counts for the same one.
    /// </summary>
    public void WatchFor(InventoryCardInfo card)
    {
        var loan = LoanForClips(card);
        var parameters = new Dictionary<string, string> { ["packId"] = card.Item.PackId, ["AssetType"] = card.Kind };
        if (loan != null) parameters["isLtv"] = "true";
        AdsController.Instance.ShowRewardedVideo(loan == null ? AdsController.RewardedPlacements.COLLECTABLE : card.Kind switch
        {
            FRAMESTRING => AdsController.RewardedPlacements.FRAME_RENT, PAWNSTRING => AdsController.RewardedPlacements.PAWN_RENT, _ => AdsController.RewardedPlacements.DICE_RENT,
        }, parameters, () => OnWatched(card, loan));
    }

    /// <summary>The server counts, too.</summary>
    private void OnWatched(InventoryCardInfo card, ClipLoan? loan)
    {
        if (loan != null)
        {
            // Counted up before comparing: with 2 of 3 watched, this clip makes 3 and the loan is
            // granted. As the comparison is for equality, a further clip doesn't grant it again.
            if (++loan.Watched == loan.Clips) ShowLoan(card, loan.Duration);
        }
        else
        {
            ClipsLeft--;
            // A thing without an entry starts at MaxFragments: with 5, the first clip stores 4 and
            // the fifth stores 0, which makes it the player's.
            var left = Of(ProgressLeft, card.Kind)[card.AssetId] = Of(ProgressLeft, card.Kind).GetValueOrDefault(card.AssetId, card.MaxFragments) - 1;
            if (left == 0)
            {
                // Has to come before the congratulations, which only show the thing and don't add
                // it.
                Own(card.Kind, card.AssetId);
                ShowCongratulations(card);
            }
        }
        RearrangeOrders();
    }
}
