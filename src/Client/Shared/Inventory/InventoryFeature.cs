/*
 * Ties the inventory into the game: its lobby button, its section in the store, the ways the store
 * offers a thing, and its part in login, receipts and granted rewards. Rows hands over the lobby
 * entry, the store section and the other rows, while the On... overrides react to events. Nearly
 * all the work is passed to InventoryController, AssetController and the store's controllers, so
 * hardly any state is kept here. At login the settings are taken first, then the owned things,
 * then the art is fetched; the dice on offer follow in OnSettled.
 */
using System.Collections;

namespace Duzu;

public sealed class InventoryFeature : Feature
{
    /// <summary>
    /// Each read builds a new list with new rows, but the store section and the lobby entry are
    /// static fields, so these two stay the same objects. The GivesRewards functions answer null
    /// when the store has no way to the thing. The one for bundles looks for a thing sold alone
    /// first and asks for a pack only if there is none; an empty pack id counts as none.
    /// </summary>
    public override IEnumerable<object> Rows =>
    [
        fragmentsSection_,
        inventoryEntry_,
        new Configurations(all => all.Things),
        ConfigurationHandler.Of(() => ConfigurationController.Pawn, versions => versions.pawnConfigurationVersion),
        ConfigurationHandler.Of(() => ConfigurationController.TileTrail, versions => versions.trailConfigurationVersion),
        new OnConfiguration(type => ActionConfigLoaded.Create(type).RunAction()),
        // The store sells pieces of the thing today.
        new GivesRewards(DuzuFeature.STORE, (type, id) =>
            InventoryController.Instance.fragmentOnStoreConfig.fragments.Values.Any(rarity =>
                rarity.GetValueOrDefault($"{type}_{id}") is { isFragmentBuyLimitReached: false })
                && InventoryController.Instance.FragmentSecondsLeft > 0
                ? new("Art/shop", "STORE_FRAGMENTS", ActionShowStore.Create("fragments", source: RewardSources.FromItem(type, id)).RunAction) : null),
        // The store sells the thing alone or in a bundle.
        new GivesRewards(DuzuFeature.STORE_BUNDLES, (type, id) =>
            StoreController.Instance.SoldAlone(type, id) is { } precious
                ? new("Art/crown", "PROMO_LEGENDARY", ActionShowStore.Create(ItemTypes.Exclusive, source: RewardSources.FromItem(type, id)).RunAction)
                {
                    Price = BundleController.PriceOf(precious.Pkg_Id, precious.Price),
                }
                : BundleController.Instance.GetPackIdForInventoryItem(type, id) is { Length: > 0 } pack
                ? new("Art/gift", BundleController.Instance.Find(pack)!.TitleText,
                    ActionShowStore.Create(bundlePackId: pack, source: RewardSources.FromItem(type, id)).RunAction) : null),
    ];

    /// <summary>Handles a login before other features do, as they ask what the player owns.</summary>
    public override int LoginOrder => -1;

    /// <summary>
    /// The upgrade settings and the overrides are set before InventoryController.OnLogin runs, so
    /// it finds those of this login and not older ones. Keep that order.
    /// </summary>
    public override void OnLogin(UserGetResponse answer)
    {
        InventoryController.Instance.parseAndSetUpgradeInfo(answer.user.Node["assetUpgradeConfig"]);
        ConfigurationController.Instance.TakeOverrides(answer.user.Node["inventoryPackOverride"]);
        // An offline answer skips only this step: the settings above are still taken, and the
        // checks of the art below still start.
        if (!answer.OfflineUser) InventoryController.Instance.OnLogin(answer.user);
        AssetController.Instance.StartRoutine(AssetController.Instance.CheckAndDownloadInventoryAssets());
        AssetController.Instance.CheckAndDownloadGiftAssets();
    }

    public override void OnLobby(LobbyComponent lobby)
    {
        // Counted at each call for a lobby while the tip is due, so one player can add to it
        // several times.
        if (InventoryController.Instance.shouldShowFragmentOnStoreToolTip) TW.StatsController.CountV2("debug", 1, "store_reddot", "fragment_chest_reddot");
    }

    public override void OnSettled(UserGetResponse answer)
    {
        AssetController.Instance.CheckAndDownloadStoreAssets();
        // OfferedDice is an iterator, so it reads the store's packs while this loop runs; what is
        // called here must not change them meanwhile. A die that is both sold and lent, or is in
        // two packs, comes up more than once.
        foreach (var id in OfferedDice()) AssetController.Instance.CheckAndDownloadDiceId(id);
    }

    /// <summary>The dice that the store sells or lends now: their art is fetched before anybody looks.</summary>
    private static IEnumerable<string> OfferedDice()
    {
        var (store, rentals) = (StoreController.Instance, RentItemController.Instance);
        // A pack without a configuration, or one that grants no dice, is passed over.
        foreach (var pack in store.StoreShowItems)
            if (store.NewStoreConfigs.GetValueOrDefault(pack)?.GrantItems.GetValueOrDefault(REWARD_TYPE.DICE) is { } sold) yield return sold;
        // Ends the sequence when nothing can be lent; the sold dice have been handed out by then
        // and still count. The rental settings are read only for a player who is eligible.
        if (!RentItemController.EligibleForRentPacks || rentals.getUserRentConfig().assets.GetValueOrDefault(REWARD_TYPE.DICE) is not { } lent) yield break;
        // Being in the rental settings isn't enough: each die must also be one that the player is
        // to be shown now.
        foreach (var id in lent.packs.Keys.Where(id => rentals.ShouldShowRentItem(REWARD_TYPE.DICE, id))) yield return id;
    }

    /// <summary>Sorts the lists of things anew, as other events may give things by now.</summary>
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => InventoryController.Instance.RearrangeOrders();
    public override void OnReceipt(ReceiptGetResponse receipt) => InventoryController.Instance.UpdateInventory(receipt.Part<OwnedItems>());
    public override void OnGranted(DuzuRewards rewards) => InventoryController.Instance.GrantRewaredItems(rewards);

    /// <summary>
    /// Built once, but the red dot and the news are functions, so InventoryController is asked
    /// again at each call and the entry never holds an old answer.
    /// </summary>
    private static readonly LobbyEntry inventoryEntry_ = new()
    {
        Name = "inventory", Place = LobbyPlace.Footer, KeptPlace = 2, FeatureSprite = "Art/backpack", TitleText = "FOOTER_ITEMS",
        CanShowRedDot = () => InventoryController.Instance.canShowInventoryRedDot(), News = () => InventoryController.Instance.RentToolTip(),
        OnCardClick = OnInventoryButtonClicked,
    };

    private static void OnInventoryButtonClicked()
    {
        // Counted before the check below, so presses without a connection are in the number, too.
        TW.StatsController.CountV2("button", 1, "inventory_popup");
        // A true answer means that the player is offline, and the inventory stays closed.
        // Otherwise it opens with the dice, in the category that InventoryController puts first.
        if (!Utils.CheckAndShowOfflinePopup()) ActionShowInventoryPopup.Create(InventoryCardType.DICE, InventoryController.Instance.FirstCategory).RunAction();
    }

    /// <summary>The store's section with pieces of a few things that the player lacks, others every day.</summary>
    private static readonly StoreSection fragmentsSection_ = new()
    {
        Name = "fragments", CardView = "Widgets/FragmentCard", Tab = StoreSectionType.Looks, Token = "STORE_FRAGMENTS", Rules = () => "STORE_FRAGMENTS_RULES",
        News = "STORE_FRAGMENTS_NEWS", NewsAction = new FragmentOnStoreButtonAction(),
        HasNews = () => InventoryController.Instance.shouldShowFragmentOnStoreToolTip,
        IsThere = () => InventoryController.Instance.FragmentSecondsLeft > 0,
        SecondsLeft = () => InventoryController.Instance.FragmentSecondsLeft,
        GetCardsData = () =>
            from rarity in InventoryController.Instance.fragmentOnStoreConfig.fragments.Values
            from offer in rarity
            let card = InventoryController.Instance.FindCard(offer.Key)
            where card != null
            select Pieces(card, offer.Value, InventoryController.Instance.Sold(card, offer.Value)),
    };

    /// <summary>
    /// The store's card for pieces of a thing. It stays when the player has bought the last ones, until there are others: nothing moves up under a finger.
    /// </summary>
    private static StoreFeatureCardData Pieces(InventoryCardInfo card, FragmentCardProperties offer, (int Count, ItemPrice Price) sold) => new()
    {
        title = LanguageManager.Instance.GetText(card.Item.Title), Thing = card, Kind = card.Kind, Picture = card.Picture, Rarity = card.rarity,
        Badge = sold.Count > 0 ? $"x{sold.Count}" : "", IsOwned = sold.Count == 0 || offer.isFragmentBuyLimitReached,
        Currency = sold.Price.Currency == ItemTypes.Cash ? "Art/cash" : "Art/coin", price = Utils.GetLocaleNumber(sold.Price.amount),
        OnCardClicked = button => Log.Watch(InventoryController.Instance.BuyFragments(button, card, offer)),
        Show = () =>
        {
            // Showing is apart from buying, which hangs on OnCardClicked. One look raises two
            // counters, this one and the next, so adding them up would count it twice.
            TW.StatsController.CountV2("button", 1, "asset_preview", card.Kind, card.assetId, "inventory");
            TW.StatsController.CountV2("button", 1, "pack_clicked", "", card.Kind, card.assetId, card.PiecesName);
            // The source tells the preview that the player came from the store; the inventory's
            // own list passes another one.
            ActionShowAssetPreviewPopup.Create(card.type, card.assetId, source: "store").RunAction();
        },
    };

    /// <summary>
    /// Only passes on what the popup for rentals returns, which may be null. Adding the rewards to
    /// the inventory is the work of OnGranted.
    /// </summary>
    public override IEnumerator? Show(DuzuRewards rewards) => RentItemCongoPopup.Show(rewards);
    public override int GrantOrder => 1;
}
