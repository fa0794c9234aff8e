using System.Globalization;

namespace Duzu;

/// <summary>What the player does with things. The server decides, at its own prices; who can't have something is told why.</summary>
public sealed partial class InventoryController
{
    /// <summary>Seconds until the pieces of a card have come together.</summary>
    private const float ConvertTime = 1.5f;

    /// <summary>Whether a thing is being taken into use: of two taps the first counts.</summary>
    private bool m_equipInProgress;

    // Boards have statistics of their own.
    internal static void CountBoardCard(InventoryCardInfo card, bool isFromInventory) => TW.StatsController.CountV2("debug", 1, "board_card",
        card.Item.viewName, $"{card.Item.purchaseInfo.purchaseWithNew}_{card.Item.purchaseInfo.amount}", $"{card.state}", $"{isFromInventory}");

    internal static void CountBoardEquipped(InventoryCardInfo card, string where)
    {
        if (card.type != InventoryCardType.BOARD) return;
        TW.StatsController.CountV2("button", 1, "collectable_equipped", card.Kind, card.assetId, where);
        TW.StatsController.CountV2("button", 1, "pack_equipped", "", card.Kind, card.assetId, card.Item.viewName);
    }

    public async Task OnEquipClicked(Button button, InventoryCardInfo card)
    {
        if (m_equipInProgress || Utils.CheckAndShowOfflinePopup()) return;
        m_equipInProgress = true;
        try
        {
            var request = new EquipAsset { assetId = card.assetId, assetName = card.Kind, packId = card.Item.viewName, isLtv = !card.IsOwned };
            if (await Ask<AssetEquipResponse>(button, "/user/changeQuestAsset", request, card) == null) return;
            UpdateEquippedItem(card.Kind, card.assetId);
            RearrangeOrders();
        }
        finally { m_equipInProgress = false; }
    }

    /// <param name="converted">Starts the animation in which the pieces become the thing; the congratulation waits for it.</param>
    public async Task OnCompleteCollectibleClicked(Button button, InventoryCardInfo card, Action? converted = null)
    {
        var price = GetUpgradeCostInfo(card);
        if (price != null && !await Agree(card, price, "asset_claim", "CLAIM_NOW_TOKEN")) return;
        async Task Convert()
        {
            SoundManager.Instance.PlaySound(SOUNDS.DUZU_CARD_CONVERSION, SOUNDPOOL.COMMON);
            if (converted == null) return;
            converted();
            await Tween.Call(ConvertTime, static () => { });
        }

        var askedAt = Match.Here;
        if (await Ask<ChestCompleteCollectibleResponse>(button, "/user/completeCollectible",
            new CompleteCollectible { collectible_type = card.Kind, collectible_id = card.assetId, price = price?.amount ?? 0 }, card, Convert) != null)
            ShowCongratulations(card, askedAt);
        else CountRefused();
    }

    private static void CountRefused() => TW.StatsController.CountV2("debug", 1, "chest_debug", "convert_fail", DuzuCache.Pid);

    /// <param name="source">Where the player has found it, for statistics.</param>
    public async Task OnPurchaseClicked(Button button, InventoryCardInfo card, string source = "inventory_purchase")
    {
        var price = card.Item.purchaseInfo;
        if (card.type == InventoryCardType.BOARD) TW.StatsController.CountV2("button", 1, "pack_clicked", "", card.Kind, card.assetId, card.Item.viewName);
        if (price.purchaseWithNew == PurchaseType.MONEY)
        {
            PaymentController.Instance.Purchase(price.packageId, "inventory");
            return;
        }
        if (await Agree(card, new() { purchaseWith = price.purchaseWithNew == PurchaseType.CASH ? "cash" : "coins", amount = price.amount }, source))
            await onPurchaseConfirmed(button, card);
    }

    private async Task onPurchaseConfirmed(Button button, InventoryCardInfo card)
    {
        var request = new PurchaseAsset
        {
            assetId = card.assetId, assetType = card.Kind, packId = card.Item.viewName,
            purchaseWith = $"{card.Item.purchaseInfo.purchaseWithNew}", price = card.Item.purchaseInfo.amount,
        };
        var askedAt = Match.Here;
        var bought = await Purchase(button, request, card);
        if (bought == null) return;
        TWLogger.LogAnalyticsEvent(ConstantsDuzu.ANALYTICS_SPEND_VIRTUAL_CURRENCY, new TWLogger.Parameter("coins", $"{bought.coins}"),
            new TWLogger.Parameter("cash", $"{bought.cash}"));
        if (card.type == InventoryCardType.BOARD)
        {
            var show = ActionShowBoardRewardPopup.Create(card.Item.viewName, card.assetId).RunAction;
            LobbyTurn.ShowUnlessPlaying(show, askedAt);
        }
        else ShowCongratulations(card, askedAt, card.Item.viewName);
    }

    private async Task<AssetPurchaseResponse?> Purchase(Button button, object request, InventoryCardInfo? card = null)
    {
        var bought = await Ask<AssetPurchaseResponse>(button, "/inventory/purchase", request, card);
        TW.StatsController.CountV2("debug", 1, "quest_debug", "purchase_response", bought != null ? "True" : "False");
        if (bought != null) FeatureList.Tell(feature => feature.OnThingBought(bought));
        return bought;
    }

    /// <summary>Buys an entry of the store's catalogue, which says what is in it.</summary>
    /// <param name="contents">What is in the pack: the server's answer names only things of the inventory.</param>
    internal async Task<bool> BuyPack(Button button, string packId, List<TokkaraPassReward> contents)
    {
        var askedAt = Match.Here;
        if (await Purchase(button, new PurchaseStoreItem { packId = packId }) is not { } bought) return false;
        if (GetInventoryCardInfo(GetTypeFromString(bought.assetType), bought.assetId) is { } card) ShowCongratulations(card, askedAt, packId);
        else
        {
            DuzuRewardController.Instance.TriggerRewardFlow(new() { perks = contents, Source = packId, ShownBy = ActionShowStoreRewardPopup.Show },
                askedAt: askedAt);
            UserController.Instance.FetchPlayerReceipt(false);
        }
        return true;
    }

    /// <summary>A price as it's written on a button; in coins, in cash or in money.</summary>
    public static string PriceOf(PurchaseInfo price) => price.purchaseWithNew != PurchaseType.MONEY ? Utils.GetLocaleNumber(price.amount)
        : BundleController.PriceOf(price.packageId, price.packagePrices.Length > 0 ? Array.ConvertAll(price.packagePrices, Utils.ParseDouble) : [0]);

    public async Task OnUpgradeAssetClicked(Button button, InventoryCardInfo card)
    {
        // Some levels cost nothing but the pieces.
        var (price, level) = (GetUpgradeCostInfo(card), card.Level + 1);
        if (price != null && !await Agree(card, price, "asset_upgrade", "UPGRADE_TOKEN")) return;
        TW.StatsController.CountV2("button", 1, "popup_preview_buttons", $"upgrade_{price?.Currency}", card.Kind, card.assetId);
        var request = new UpgradeAsset { assetType = card.Kind, assetId = card.assetId, level = level, price = price?.amount ?? 0 };
        if (await Ask<AssetUpgradeResponse>(button, "/user/assetUpgrade", request, card) != null) return;
        TW.StatsController.CountV2("debug", 1, "popup_preview_buttons", "upgrade_failed", card.Kind, card.assetId);
        CountRefused();
    }

    /// <summary>The price of a thing's next level, or of putting it together when the player lacks it; null when there is none to pay.</summary>
    public ItemPrice? GetUpgradeCostInfo(InventoryCardInfo card) =>
        !CanUpgrade || !card.IsOwned && ExperimentController.Variant(ExperimentNames.DUZU_CHEST_CLAIM_COST) < 2
            ? null
            : upgrades_.GetUpgradeCostInfo(card.Kind, card.assetId, card.Level + 1);

    /// <param name="replaced">The emoji that leaves the deck; empty for a free place.</param>
    /// <returns>False when everything stays as it was.</returns>
    public async Task<bool> OnEmojiReplace(Button button, string emoji, string replaced) =>
        await Ask<EmojiUpdateResponse>(button, "/user/updateEmojiDeck", new UpdateEmojiDeck { assetId = emoji, assetToReplace = replaced }) != null;

    public async Task<bool> Rent(Button button, InventoryCardInfo card)
    {
        var askedAt = Match.Here;
        var (request, price) = (new PurchaseWithGameCurrency
        {
            purchaseItem = PurchaseItems.RENT_ITEMS, assetId = card.assetId, assetType = card.Kind, rentSource = $"{RentSource.Store}",
            lasts = RentItemController.Instance.GetExpiry(card.Kind, card.assetId),
        }, RentItemController.Instance.GetPurchaseInfo(card.Kind, card.assetId)!);
        if (await PayFor(button, card, price, request) == null) return false;
        TW.StatsController.CountV2(price.Currency == "cash" ? "economy_cash" : "economy_coin", price.amount, "ltv_rental", card.Kind, card.assetId);
        AddAssetsToRent(card, RentItemController.Instance.GetExpiry(card.Kind, card.assetId), askedAt);
        return true;
    }

    /// <summary>
    /// How many pieces the player gets for one purchase, and its price. Where the server sells by need, it's no more than they can still use.
    /// </summary>
    internal (int Count, ItemPrice Price) Sold(InventoryCardInfo card, FragmentCardProperties offer) => !fragmentOnStoreConfig.soldByNeed
        ? (offer.fragments, offer.purchaseInfo)
        : offer.For((card.IsOwned ? upgrades_.GetFragmentsToTop(card.Kind, card.assetId, card.rarity, card.Level) : card.MaxFragments) - card.Fragments);

    public async Task BuyFragments(Button button, InventoryCardInfo card, FragmentCardProperties offer)
    {
        var ((count, price), askedAt) = (Sold(card, offer), Match.Here);
        if (UserController.Instance.IsInsufficientCurrency(price.Currency, price.amount))
            TW.StatsController.CountV2("popup", 1, "insufficent_cash_fragment", "open", card.Kind, card.PiecesName);
        else
            TW.StatsController.CountV2("popup", price.amount, "fragments_buynow_confirmation", "show", "purchase_Card_store",
                card.PiecesName, "store");
        var pieces = LanguageManager.Instance.GetText("PIECES_OF_THING", ("THING", LanguageManager.Instance.GetText(card.Item.Title)), ("NUM", $"{count}"));
        if (await PayFor(button, card, price, new()
        {
            purchaseItem = PurchaseItems.FRAGMENT_ON_STORE, assetId = card.assetId, assetType = card.Kind, rarity = card.rarity, had = card.Fragments,
        }, pieces) is not { } answer)
            return;
        count = answer.fragments ?? count;
        TW.StatsController.CountV2("button", price.amount, "purchase_Card_store", "confirm", card.PiecesName,
            price.purchaseWith, $"{count}");
        TW.StatsController.CountV2("button", 1, "store_purchase_collected", "fragments", card.assetId, price.purchaseWith, $"{card.Fragments}");
        offer.incrementFragmentBuyCount();
        Show(new()
        {
            fragments = new() { [card.rarity] = new() { [$"{card.Kind}_{card.assetId}"] = count } },
            Source = card.PiecesName, ShownBy = ActionShowStoreRewardPopup.Show,
        }, askedAt, answer.fragmentAssetProgress);
    }

    /// <param name="button">The button, which waits.</param>
    /// <param name="card">The thing.</param>
    /// <param name="price">What the player sees.</param>
    /// <param name="request">What is asked for.</param>
    /// <param name="title">Names what is bought; null for the thing itself.</param>
    /// <returns>Null when nothing was bought.</returns>
    private async Task<RentItemPurchaseStatus?> PayFor(Button button, InventoryCardInfo card, ItemPrice price, PurchaseWithGameCurrency request,
        string? title = null)
    {
        request.price = price.amount;
        var (source, verb) = request.purchaseItem == PurchaseItems.RENT_ITEMS
            ? ("rental_purchase", LanguageManager.Instance.GetText("BORROW_TOKEN", ("TIME", RentItemController.Instance.TimeOf(card))))
            : ("fragment_purchase", "BUY");
        var askedAt = Match.Here;
        if (!await Agree(card, price, source, verb, title)
            || await Take<RentItemPurchaseStatus>(button, "/payment/purchaseWithGameCurrencyNew", request) is not { } answer)
            return null;
        if (!answer.status)
        {
            LobbyTurn.ShowUnlessPlaying(static () => Claim.Explain(0, ""), askedAt);
            return null;
        }
        UserController.Instance.Purse.Pay(price);
        if (answer.emojiDeck.Count > 0) PlayerEmojiDeck = answer.emojiDeck;
        return answer;
    }

    /// <summary>Asks the server for a thing. What is refused may be the player's already: the receipt says what the shop can still sell.</summary>
    private async Task<T?> Take<T>(Button button, string path, object request) where T : class, new()
    {
        var answer = await Claim.Take<T>(button, path, request, closes: false);
        if (answer == null) UserController.Instance.FetchPlayerReceipt(false);
        return answer;
    }

    private async Task AskForFragments()
    {
        if (await Server.Learn<FragmentOnStoreConfig>("/user/refresh", new RefreshOffer()) is { Success: true, Payload: { } offer })
        {
            loadFragmentOnStoreConfig(offer);
            TW.StatsController.CountV2("debug", 1, "fragments_refresh");
        }
        RearrangeOrders();
    }

    private static Task<bool> Agree(InventoryCardInfo card, ItemPrice price, string source, string verb = "BUY", string? title = null)
    {
        if (card.type == InventoryCardType.BOARD && !UserController.Instance.IsInsufficientCurrency(price.Currency, price.amount))
            TW.StatsController.CountV2("popup", 1, "confirm_buy", card.Kind);
        return PurchaseConfirmation.Ask(price.Currency, price.amount, source, title ?? card.Item.Title, verb);
    }

    /// <param name="shown">What is to be seen on the card itself, before the lists are sorted anew.</param>
    private async Task<T?> Ask<T>(Button button, string path, object request, InventoryCardInfo? card = null, Func<Task>? shown = null)
        where T : ChangedItems, new()
    {
        if (await Take<T>(button, path, request) is not { } changed) return null;
        if (changed.Coins == null) UserController.Instance.Purse.Pay(changed.coins, changed.cash);
        UpdateInventory(changed.questInventory, changed.fragmentAssetProgress, changed.emojiDeck);
        UpdateCurrentAssetUsed();
        if (shown != null)
        {
            button.Interactable = false;
            await shown();
            if (button.Exists()) button.Interactable = true;
        }
        RearrangeOrders();
        // Whoever has just bought it knows it.
        if (card != null && GetInventoryCardInfo(card.type, card.assetId) is { } now) See(now);
        return changed;
    }

    /// <summary>Shows a thing that is the player's already.</summary>
    /// <param name="askedAt"><see cref="Match.Here"/> when the player asked for the thing.</param>
    /// <param name="packId">The pack as which the thing was bought; empty when it wasn't bought.</param>
    private void ShowCongratulations(InventoryCardInfo card, string? askedAt, string packId = "")
    {
        TW.StatsController.CountV2("popup", 1, "reward_collect", card.Kind, card.assetId, card.Item.viewName);
        DuzuRewardController.Instance.TriggerRewardFlow(new()
        {
            assets = new() { [card.Kind] = new() { assetType = card.Kind, assetId = [int.Parse(card.assetId.Split('_')[^1], CultureInfo.InvariantCulture)] } },
            Source = packId, ShownBy = packId.Length > 0 ? ActionShowStoreRewardPopup.Show : null,
        }, askedAt: askedAt);
    }

    private void AddAssetsToRent(InventoryCardInfo card, long milliseconds, string? askedAt) =>
        Show(new() { rentAssets = new() { [card.Kind] = new() { assetsRented = [new() { assetId = card.assetId, rentDur = milliseconds }] } } }, askedAt);

    /// <summary>Grants and shows something to which the server has agreed without listing it.</summary>
    /// <param name="pieces">All pieces that the player has now; null when the server hasn't told them.</param>
    private void Show(DuzuRewards rewards, string? askedAt, Dictionary<string, Dictionary<string, int>>? pieces = null)
    {
        DuzuRewardController.ApplyAllRewards(rewards);
        if (pieces != null)
        {
            UpdateInventory(null, pieces, null);
            RearrangeOrders();
        }
        DuzuRewardController.Instance.TriggerRewardFlow(rewards, askedAt: askedAt);
    }
}
