/*
 * Puts made-up store data into the shared controllers and then opens a promotion popup on the
 * given view. The base Fill goes through login, configuration and catalogue in turn and ends in
 * Open, which a subclass replaces when its popup takes other arguments. SmallPacksSample stands
 * apart from that base and feeds the starter ladder instead. The controllers are singletons, so
 * the samples share whatever state was stored in them last.
 */
namespace Gallery;

internal abstract class PromotionSample(PromoData promo) : ISample
{
    public virtual string View => "Popups/Promotions/" + promo.view;

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        StoreController.Instance.Take(new StoreLogin { viewData = new()
        {
            coinsPacksInfo = StoreSample.Packs("coins", 25, 2000), gemsPacksInfo = StoreSample.Packs("cash", 0, 20),
        } });
        // The id "legendary" and the type "exclusive" tie this pack to the catalogue below, where
        // the sale item and its view meta repeat them; change them together.
        StoreController.Instance.Take(new NewStoreConfiguration { packs = [new()
        {
            Type = "exclusive", Pkg_Id = "legendary", Purchase_Type = "money", Price = [1079, 12], GrantItems = new() { ["dice"] = "21" },
            ProductName = "PROMO_LEGENDARY",
        }] });
        StoreController.Instance.Take(new StoreCatalogueLogin
        {
            storeItems = ["legendary"], currentSaleItem = new() { SaleId = "legendary", PkgId = "legendary", StoreItemType = "exclusive" },
            storeItemViewMeta = new() { ["exclusive"] = new() { ["legendary"] = new() { SaleMeta = new() { SaleId = "legendary", TimeDelta = 300_000_000 } } } },
        });
        Open(view);
    }

    /// <summary>
    /// Runs after the store is filled, so an override may read the pack on sale from
    /// StoreController.
    /// </summary>
    protected virtual void Open(SceneObject view) => view.GetComponent<PromoPopup>()!.Init(promo);
}

internal sealed class AnnouncementSample()
    : PromotionSample(new() { title = "PROMO_TWO_DICE", message = "PROMO_TWO_DICE_TEXT", image = "Art/powerup-two", button_text = "PLAY_NOW_TOKEN" });
internal sealed class SaleSample() : PromotionSample(new() { view = "SalePopup", title = "PROMO_SALE_COINS", sale = "coins" });

internal sealed class LegendarySample() : PromotionSample(new())
{
    public override string View => "Popups/Lobby/LegendaryPromoPopup";

    protected override void Open(SceneObject view)
    {
        // The pack and its meta come from the store data that Fill has just put in, not from the
        // PromoData, which is empty here.
        view.GetComponent<LegendaryPromoPopup>()!.Init(StoreController.Instance.GetStoreConfigForItemInSale(out var meta)!, meta!.SaleMeta);
        view.GetComponent<LegendaryPromoPopup>()!.OnPopupEnable();
    }
}

internal sealed class SmallPacksSample : ISample
{
    public string View => "Popups/Lobby/ELPSurfacingPopup";

    public void Fill(SceneObject view)
    {
        ConfigurationController.Instance.PreloadConfigurations();
        // Kept in a variable because the ladder config below names the first coin pack and the
        // first cash pack by pkgId.
        var told = new IapPackages { coinsPacksInfo = StoreSample.Packs("coins", 0, 2000), gemsPacksInfo = StoreSample.Packs("cash", 0, 20) };
        StoreController.Instance.Take(new StoreLogin { viewData = told });
        StarterLadderPackController.Instance.ParseConfig(new() { packsConfig = new() { ["1"] = new() { packs = new()
        {
            coinPacks = [told.coinsPacksInfo[0].pkgId], cashPacks = [told.gemsPacksInfo[0].pkgId],
        } } } });
        view.GetComponent<ELPSurfacingPopup>()!.OnPopupInitialize(StarterLadderPackType.Starter);
    }
}
