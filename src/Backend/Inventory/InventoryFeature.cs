/*
 * Answers the calls by which a player buys, rents, equips, assembles and upgrades things, and adds
 * the same picture of what they own to logins and receipts. Map sends the routes that name one
 * thing through its local Change, which finds the thing in the catalogue, runs the work and then
 * builds the answer with All, so the answer shows the result. A rule that isn't met is thrown as a
 * Refusal. No player's state is kept here: Items, Rentals, Purses and the others hold it, and the
 * methods put their steps in order.
 */
using System.Text.Json.Serialization;
using Duzu.Backend.Api;
using Duzu.Backend.Games;
using Duzu.Backend.Players;
using Duzu.Backend.Rewards;
using Duzu.Backend.Store;
using Engine;

namespace Duzu.Backend.Inventory;

/// <summary>Tells players what they own, and does with it what they want. Prices and rules are those of the catalogue and the content.</summary>
public sealed class InventoryFeature(Items items, EmojiDecks decks, FragmentOffers offers, ItemClips clips, Rentals rentals, Purses purses, Grants grants, GameServer games, ContentFiles content) : Feature
{
    /// <param name="FromLevel">For whom it is: from that level on,</param>
    /// <param name="PoorerThan">with fewer coins,</param>
    /// <param name="Pieces">with at least so many pieces of things.</param>
    private sealed record Order([property: JsonConverter(typeof(JsonStringEnumConverter<InventoryOrder>))] InventoryOrder First, int FromLevel = 0, long PoorerThan = long.MaxValue, int Pieces = 0);

    /// <summary>
    /// OrderFor takes the first entry that fits, so narrow ones must stand before broad ones. An
    /// entry that names only First keeps the defaults, fits practically everybody and hides
    /// whatever follows it.
    /// </summary>
    private sealed record Choice(Order[] Orders);

    private readonly Content<Choice> choice_ = content.Open<Choice>("inventoryOrder");

    public override void Map(Routes routes)
    {
        Change("/inventory/purchase", Buy);
        Change("/inventory/rent", rentals.Buy);
        Change("/inventory/buyFragments", offers.Buy);
        Change("/inventory/watched", clips.Watch);
        Change("/inventory/watchedForLoan", clips.WatchForLoan);
        Change("/user/changeQuestAsset", Equip);
        Change("/user/completeCollectible", PutTogether);
        Change("/user/assetUpgrade", Upgrade);
        // These are plain downloads of bundles by path; they involve no player and so don't go
        // through Change.
        foreach (var records in LaterItems.Configurations) routes.Endpoints.MapGet(records.Path, () => Results.File(records.Bundle, "application/octet-stream"));
        // Its body is a ChosenEmoji and not a ChosenItem, so it can't use the local Change below.
        routes.Change("/user/updateEmojiDeck", call =>
        {
            decks.Choose(call.Pid, call.Read<ChosenEmoji>());
            return All(call.Pid);
        });
        routes.Change("/user/refresh", call => offers.Of(call.Pid));

        // A kind and id that the catalogue doesn't know end the call before the work starts, so
        // the handlers can rely on a real Item.
        void Change(string path, Action<ApiCall, Item> work) => routes.Change(path, call =>
        {
            var chosen = call.Read<ChosenItem>();
            work(call, Catalogue.Shipped.Find(chosen.assetType, chosen.assetId) ?? throw new ApiException(ReturnCode.BadParams, "There is no such thing"));
            return All(call.Pid);
        });
    }

    // Clients show a reason that is the name of a text.
    private static ApiException Refusal(string text) => new(ReturnCode.Error, text);

    private PlayerItems All(string pid) => new()
    {
        questInventory = items.Levels(pid), fragmentAssetProgress = items.Fragments(pid), questAssetUsed = items.Equipped(pid), rentedItems = items.Rented(pid), emojiDeck = decks.Of(pid), clipsLeft = clips.LeftOf(pid), loanForClips = clips.LoanOf(pid),
    };

    /// <summary>All features have given by then what a login brings.</summary>
    public override void OnLoginAnswer(ApiCall call, JSONNode answer)
    {
        var user = answer["user"];
        user["rentItemData"] = Records.ToNode(rentals.Tell(call.Player));
        Tell(call.Pid, user);
        user["assetUpgradeConfig"] = Records.ToNode(items.Upgrades);
        user["fragment_on_store_meta"] = Records.ToNode(offers.Of(call.Pid));
        user["rentConfig"] = Records.ToNode(rentals.Offer);
        // Sent as a number, whereas the content file gives the order by its name.
        user["inventoryDefaultSelection"] = (int)OrderFor(call.Player);
        // One that was published by hand goes first.
        var versions = user["tolvi_config_versions"];
        foreach (var records in LaterItems.Configurations)
            if (!versions.Has(records.Key)) versions[records.Key] = records.Version;
    }

    private InventoryOrder OrderFor(Player player)
    {
        // Pieces are added up over all kinds and things: 3 and 2 of two dice and 4 of a frame make
        // 9.
        var (level, pieces) = (PlayerLevelsConfig.Shipped.GetLevelForXp(player.Xp), items.Fragments(player.Pid).Values.Sum(kind => kind.Values.Sum()));
        // With entries { FromLevel 10, Pieces 5 } and { PoorerThan 500 }, a player of level 12
        // with 300 coins and 2 pieces fails the first and gets the second. With 500 coins neither
        // fits, as the limit itself is excluded, and Own is the answer.
        return Array.Find(choice_.Always.Orders, order => level >= order.FromLevel && player.Coins < order.PoorerThan && pieces >= order.Pieces)?.First ?? InventoryOrder.Own;
    }

    public override void OnOrderGiven(ApiCall call, string pack) => rentals.Thank(call);

    public override void OnReceipt(ApiCall call, JSONNode receipt) => Tell(call.Pid, receipt);

    private void Tell(string pid, JSONNode answer)
    {
        // The entries are laid into the node itself, not under a key of their own: one of the same
        // name is replaced, others stay.
        foreach (var (key, value) in Records.ToNode(All(pid)).Entries) answer[key] = value;
    }

    private void Equip(ApiCall call, Item item)
    {
        if (!items.Equip(call.Pid, item)) throw Refusal("ITEM_NOT_YOURS");
        // Only after the choice is stored, and not at all when it was refused.
        games.ShowLooks(call.Pid);
    }

    private void Buy(ApiCall call, Item item)
    {
        if (item.Price.purchaseWithNew is not (PurchaseType.COINS or PurchaseType.CASH)) throw Refusal("ITEM_NOT_FOR_SALE");
        // Must come before the payment: ItemReward gives a substitute for a thing that is owned
        // already, so the player would pay for something else.
        if (items.Has(call.Pid, item)) throw Refusal("ITEM_OWNED_ALREADY");
        purses.Spend(call.Pid, "inventory", new() { purchaseWith = item.Price.purchaseWithNew == PurchaseType.COINS ? "coins" : "cash", amount = item.Price.amount });
        grants.Give(call, "inventory", ItemReward.Of(item));
    }

    private void PutTogether(ApiCall call, Item item)
    {
        if (items.Has(call.Pid, item)) throw Refusal("ITEM_OWNED_ALREADY");
        // The kind of price is tested first, because amount counts pieces only when the price is
        // in fragments. For other things TakeFragments isn't even called.
        if (item.Price.purchaseWithNew != PurchaseType.FRAGMENTS || !items.TakeFragments(call.Pid, item, item.Price.amount)) throw Refusal("FRAGMENTS_MISSING");
        grants.Give(call, "fragments", ItemReward.Of(item));
    }

    private void Upgrade(ApiCall call, Item item)
    {
        // A thing that isn't owned has no entry and counts as level 0, so next is 1; one at level
        // 3 gives 4. The index by kind holds because Levels has an entry for each kind in the
        // catalogue, even an empty one.
        var next = items.Levels(call.Pid)[item.Kind].GetValueOrDefault(item.Id) + 1;
        if (next == 1) throw Refusal("ITEM_NOT_YOURS");
        // Either the highest level or a missing cost ends the upgrades; otherwise price is set for
        // the payment below.
        if (next > items.Upgrades.MaxLevel(item.Kind, item.Id) || items.Upgrades.Cost(item.Kind, item.Id, next) is not { } price) throw Refusal("ITEM_TOP_LEVEL");
        if (!items.TakeFragments(call.Pid, item, items.Upgrades.Fragments(item.Kind, item.Rarity, next))) throw Refusal("FRAGMENTS_MISSING");
        purses.Spend(call.Pid, "upgrade", price);
        // Raised last, when both the pieces and the price have been dealt with.
        items.Raise(call.Pid, item);
    }
}
