/*
 * Answers the calls with which players equip, buy, put together and upgrade things, and adds what
 * they own to logins and receipts. Calls that change something follow one pattern: find the thing
 * in the catalogue, refuse what isn't allowed, compare what the client has seen with the present
 * values, take the payment, give the thing, and fill the answer last. The feature keeps no player
 * data itself; the injected services do, and answers are read from them anew after a change.
 * Rentals, clips and pieces have their own services, to which this one passes the calls on.
 */
namespace Duzu.Backend.Inventory;

/// <summary>Tells players what they own, and does with it what they want. Prices and rules are those of the catalogue and the content.</summary>
public sealed class InventoryFeature(Items items, EmojiDecks decks, FragmentOffers offers, ItemClips clips, Rentals rentals, Purses purses, Grants grants,
    GameServer games, Features features, ContentFiles content) : Feature
{
    private readonly Content<Dictionary<string, int>> experiments_ = content.Open<Dictionary<string, int>>("inventory.experiments");

    /// <summary>The price for putting a thing together; null when it's free.</summary>
    private ItemPrice? ClaimPrice(Item item) => experiments_.Always.GetValueOrDefault("duzu_chest_claim_cost") < 2 ? null
        : items.Upgrades.GetUpgradeCostInfo(item.Kind, item.Id, 1);

    public override void Map(Routes routes)
    {
        routes.Choose("/user/changeQuestAsset", call =>
        {
            var asked = call.Read<EquipAsset>();
            if (!items.Equip(call.Pid, Find(asked.assetName, asked.assetId))) throw Refusal("ITEM_NOT_YOURS");
            games.ShowLooks(call.Pid);
            return Fill(new AssetEquipResponse { assetId = asked.assetId, assetType = asked.assetName }, call.Pid);
        });
        routes.Change("/inventory/purchase", Buy);
        routes.Change("/user/completeCollectible", PutTogether);
        routes.Change("/user/assetUpgrade", Upgrade);
        routes.Choose("/user/updateEmojiDeck", call =>
        {
            decks.Choose(call.Pid, call.Read<UpdateEmojiDeck>());
            return new EmojiUpdateResponse { emojiDeck = decks.Of(call.Pid) };
        });
        // Reading the offers can draw and save a new set, so this is a change although it only
        // seems to ask.
        routes.Change("/user/refresh", call => offers.Of(call.Pid));
        // Serves each bundle under its own path; OnLoginAnswer tells clients the versions under
        // the same configurations' keys.
        foreach (var records in LaterItems.Configurations)
            routes.Endpoints.MapGet(records.Path, () => Results.File(records.Bundle, "application/octet-stream"));
    }

    public override object? Sell(ApiCall call, PurchaseWithGameCurrency asked)
    {
        if (asked.purchaseItem is not (PurchaseItems.FRAGMENT_ON_STORE or PurchaseItems.RENT_ITEMS)) return null;
        var item = Find(asked.assetType ?? "", asked.assetId ?? "");
        // Set in advance, because whatever goes wrong below leaves by an exception and never
        // reaches the answer.
        var answer = new RentItemPurchaseStatus { status = true };
        // The right side is evaluated from left to right: the pieces are bought first, so the
        // progress that is collected after that includes them.
        if (asked.purchaseItem == PurchaseItems.FRAGMENT_ON_STORE)
            (answer.fragments, answer.fragmentAssetProgress) = (offers.Buy(call, asked, item), Collected(call.Pid).Pieces);
        else rentals.Buy(call, asked, item);
        answer.emojiDeck = decks.Of(call.Pid);
        return answer;
    }

    /// <summary>
    /// An unknown thing is a bad call, not a refusal with a text for the player. The catalogue also
    /// accepts an emoji pack's id without its beginning, so the item's own id can differ from the
    /// one that was asked for.
    /// </summary>
    private static Item Find(string kind, string id) =>
        Catalogue.Shipped.Find(kind, id) ?? throw new ApiException(ReturnCode.BadParams, "There is no such thing");

    // Clients show a reason that is the name of a text.
    private static ApiException Refusal(string text) => new(ReturnCode.Error, text);

    /// <summary>
    /// Reads levels, pieces and deck as they are now, so it must run after the change that the
    /// answer tells of. It returns the same object, which lets callers nest it.
    /// </summary>
    private T Fill<T>(T answer, string pid) where T : ChangedItems
    {
        (answer.questInventory, answer.fragmentAssetProgress, answer.emojiDeck) = (items.Levels(pid), Collected(pid).Pieces, decks.Of(pid));
        return answer;
    }

    /// <summary>The pieces that the player has; and of things that cost clips, how many are still to be watched.</summary>
    private (Dictionary<string, Dictionary<string, int>> Pieces, Dictionary<string, Dictionary<string, int>> ClipsLeft) Collected(string pid)
    {
        var priceOf = items.Prices.For(pid);
        // Watched clips are stored as pieces, so they have to be moved out of them here. With a
        // price of 10 clips and 3 watched, the thing leaves the pieces and 7 goes into clipsLeft.
        // A thing sold for pieces gets a 0 if the player has none yet, and pieces of things with
        // other prices stay as they are.
        var (pieces, clipsLeft) = (items.Fragments(pid), new Dictionary<string, Dictionary<string, int>>());
        foreach (var item in Catalogue.Shipped.All)
        {
            var price = priceOf(item);
            // What isn't told is closed to the player.
            if (price.purchaseWithNew == PurchaseType.FRAGMENTS) Of(pieces, item).TryAdd(item.Id, 0);
            else if (price.purchaseWithNew == PurchaseType.ADS && pieces.TryGetValue(item.Kind, out var kind) && kind.Remove(item.Id, out var watched))
                Of(clipsLeft, item)[item.Id] = price.amount - watched;
        }
        return (pieces, clipsLeft);

        // Makes the inner dictionary for a kind when it is first needed, and hands it back for
        // writing.
        static Dictionary<string, int> Of(Dictionary<string, Dictionary<string, int>> all, Item item) =>
            all.TryGetValue(item.Kind, out var kind) ? kind : all[item.Kind] = [];
    }

    /// <summary>Adds what the player owns, when all features have given what a login brings.</summary>
    public override void OnLoginAnswer(ApiCall call, JSONNode answer)
    {
        var (pid, user) = (call.Pid, answer["user"]);
        // Some find that something was lent to them.
        var news = rentals.OfferFor(call.Player);
        var (lent, version) = rentals.Described;
        // OfferFor has run before this, so that a thing lent just now is already among what Owned
        // reads. The rent configuration is left out when the client names the current version.
        var login = Owned(new InventoryLogin
        {
            inventoryDefaultSelection = (int)InventoryFilter.Owned, assetUpgradeConfig = items.Upgrades, fragment_on_store_meta = offers.Of(pid),
            rentConfigVersion = version,
            rentConfig = call["rentConfigVersion"] == version ? null : new() { experiments = { [$"{Rentals.Variant}"] = lent } },
            rentalableAssets = lent.assets.ToDictionary(kind => kind.Key, kind => kind.Value.packs.Keys.ToArray()),
        }, pid);
        // Owned has put the plain list of loans here, so this has to come after it to take its
        // place.
        login.rentItemData = news;
        user.AddPart(login);
        // One that was published by hand goes first.
        var versions = user["tolvi_config_versions"];
        foreach (var records in LaterItems.Configurations)
            if (!versions.Has(records.Key)) versions[records.Key] = records.Version;
    }

    /// <summary>
    /// Fills what logins and receipts have in common. What the player owns and what is borrowed are
    /// told apart, each in a field of its own.
    /// </summary>
    private T Owned<T>(T told, string pid) where T : OwnedItems
    {
        var (own, borrowed) = items.InUse(pid);
        (told.questInventory, told.emojiData) = (items.Levels(pid), EmojiData.Of(decks.Of(pid), EmojiDecks.Places));
        (told.fragmentAssetProgress, told.inventoryAssetProgressLeft) = Collected(pid);
        (told.questAssetUsed, told.ltvAssetUsed) =
            (Records.Read<InventoryAssetUsed>(Records.ToNode(own)), Records.Read<InventoryAssetUsed>(Records.ToNode(borrowed)));
        told.rentItemData = new() { rentedItems = rentals.LoansOf(pid) };
        clips.AddClips(pid, told);
        return told;
    }

    /// <summary>Gives things that are sold for money.</summary>
    public override IReadOnlyList<Reward>? Sell(Order order) => items.Prices.Find(order) is { } item ? [ItemReward.Of(item)] : null;

    public override void OnOrderGiven(ApiCall call, string pack) => rentals.Thank(call);

    public override void OnPurchase(ApiCall call, string pack, JSONNode result)
    {
        result.AddPart(rentals.ThanksFor(call));
        // Some things are sold at a higher level than the first.
        result["questInventory"] = Records.ToNode(items.Levels(call.Pid));
    }

    public override void OnExtendedLogin(ApiCall call, JSONNode answer) =>
        answer.AddPart(new PayerGratificationLogin { payerGratification = rentals.ForeseeThanks(call.Pid) });

    public override void OnReceipt(ApiCall call, JSONNode receipt) => receipt.AddPart(Owned(new OwnedItems(), call.Pid));

    /// <summary>
    /// False means that the clip was shown for something else; a clip that belongs here but can't
    /// be counted throws instead.
    /// </summary>
    public override bool OnClip(ApiCall call, string placement, IReadOnlyDictionary<string, string> parameters) => clips.Watch(call, placement, parameters);

    /// <summary>Gives the player a thing, of which the call's own answer tells.</summary>
    private T Give<T>(ApiCall call, T answer, string reason, Item item) where T : ChangedItems
    {
        grants.Give(call.Pid, reason, ItemReward.Of(item));
        return Fill(answer, call.Pid);
    }

    /// <summary>
    /// Spends the price and notes it in the answer under one currency, with 0 for the other: 500
    /// coins become coins 500 and cash 0. Any currency but "cash" is told as coins.
    /// </summary>
    private T Pay<T>(ApiCall call, T answer, string reason, ItemPrice price) where T : ChangedItems
    {
        purses.Spend(call.Pid, reason, price);
        (answer.coins, answer.cash) = price.Currency == "cash" ? (0, price.amount) : (price.amount, 0L);
        return answer;
    }

    private AssetPurchaseResponse Buy(ApiCall call)
    {
        var asked = call.Read<PurchaseAsset>();
        var item = Find(asked.assetType, asked.assetId);
        var price = items.Prices.For(call.Pid)(item);
        // An emoji has the price of its pack, which brings all of them.
        if (item.Kind == "emoji" || price.purchaseWithNew is not (PurchaseType.COINS or PurchaseType.CASH)) throw Refusal("ITEM_NOT_FOR_SALE");
        if (items.Has(call.Pid, item)) throw Refusal("ITEM_OWNED_ALREADY");
        call.MustHaveSeen(asked.price, price.amount);
        var answer = new AssetPurchaseResponse { assetId = asked.assetId, assetType = asked.assetType, packId = asked.packId };
        // Pay is an argument of Give, so the price is spent before the thing is granted. Both work
        // on the same answer object, which is why the result can be dropped.
        _ = Give(call, Pay(call, answer, "inventory", new()
        {
            purchaseWith = price.purchaseWithNew == PurchaseType.COINS ? "coins" : "cash", amount = price.amount,
        }), "inventory", item);
        answer.Node = JSONNode.Object();
        // Told only after payment and grant, so that features find the thing already bought; what
        // they add goes into the node made above.
        features.Tell(feature => feature.OnThingBought(call, answer.Node));
        return answer;
    }

    private ChestCompleteCollectibleResponse PutTogether(ApiCall call)
    {
        var asked = call.Read<CompleteCollectible>();
        var item = Find(asked.collectible_type, asked.collectible_id);
        if (items.Has(call.Pid, item)) throw Refusal("ITEM_OWNED_ALREADY");
        // Null, and so compared as 0 below, while the experiment's number is missing or less than
        // 2.
        var price = ClaimPrice(item);
        call.MustHaveSeen(asked.price, price?.amount ?? 0);
        // The kind of price is tested first, and pieces are taken only if it fits. Without that
        // test, clips watched for a thing would be spent as pieces, since both are stored
        // together.
        if (items.Prices.For(call.Pid)(item) is not { purchaseWithNew: PurchaseType.FRAGMENTS, amount: var pieces }
            || !items.TakeFragments(call.Pid, item, pieces))
            throw Refusal("FRAGMENTS_MISSING");
        var answer = new ChestCompleteCollectibleResponse();
        return Give(call, price != null ? Pay(call, answer, "fragments", price) : answer, "fragments", item);
    }

    private AssetUpgradeResponse Upgrade(ApiCall call)
    {
        var asked = call.Read<UpgradeAsset>();
        var item = Find(asked.assetType, asked.assetId);
        // A thing that isn't among the levels counts as 0, so a next level of 1 means that the
        // player doesn't own it. From level 2, next is 3, and price and pieces are those for
        // reaching 3.
        var next = items.Levels(call.Pid)[item.Kind].GetValueOrDefault(item.Id) + 1;
        if (next == 1) throw Refusal("ITEM_NOT_YOURS");
        var upgrades = items.Upgrades;
        // Some levels cost nothing but the pieces.
        var price = upgrades.GetUpgradeCostInfo(item.Kind, item.Id, next);
        call.MustHaveSeen(asked.level, next);
        call.MustHaveSeen(asked.price, price?.amount ?? 0);
        var pieces = upgrades.GetFragmentForUpgrade(item.Kind, item.Rarity, next);
        // No pieces for a level means that it can't be reached, even if the highest level would
        // allow it. This stands before TakeFragments, so a refusal here costs nothing.
        if (next > upgrades.GetAssetMaxLevel(item.Kind, item.Id) || pieces == 0) throw Refusal("ITEM_TOP_LEVEL");
        if (!items.TakeFragments(call.Pid, item, pieces)) throw Refusal("FRAGMENTS_MISSING");
        var answer = new AssetUpgradeResponse();
        if (price != null) Pay(call, answer, "upgrade", price);
        // Must come before Fill, which would otherwise tell the old level.
        items.Raise(call.Pid, item);
        return Fill(answer, call.Pid);
    }
}
