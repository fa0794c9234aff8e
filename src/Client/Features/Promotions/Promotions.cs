using SkiaSharp;

namespace Duzu;

/// <summary>What the server has for the player to know. One after the other comes when the player is in the lobby, as offers do.</summary>
public static class Promotions
{
    private static readonly PerSession<List<PromoData>> current_ = new(() => []);

    private static readonly PerSession<Dictionary<string, SKImage?>> pictures_ = new(() => []);

    public static void Take(List<PromoData> promotions)
    {
        current_.Value.Clear();
        current_.Value.AddRange(promotions);
        var pictures = pictures_.Value;
        foreach (var name in promotions.Select(promo => promo.image_url).Where(name => name.Length > 0 && pictures.TryAdd(name, null)))
            AssetBundleRequestController.Instance.RequestAsset<SKImage>(new() { name = name, type = "promo", version = 1 }, "picture", null, picture => pictures[name] = picture);
    }

    /// <summary>Null until it has come.</summary>
    internal static SKImage? PictureOf(PromoData promo) => pictures_.Value.GetValueOrDefault(promo.image_url);

    /// <summary>The thing that is sold with it: what is there only for a while comes first.</summary>
    internal static NewStoreConfig? PackOf(PromoData promo) => promo.place.Length == 0 ? null
        : StoreController.Instance.GetStoreConfigForItemInSale(out _) is { } sale && StoreController.CheckToShowItems(sale.GrantItems) ? sale : StoreController.Instance.Shown(ItemTypes.Exclusive).FirstOrDefault(StoreController.Instance.canBuyBtnIntractable);

    internal static PromoData? Legendary => current_.Value.Find(promo => promo.place == "legendary");

    /// <summary>The smallest pack of "coins" or "cash", as the store has it now.</summary>
    internal static MoneyPack? SmallestPack(string currency) => StoreController.Instance.PacksOf(currency).FirstOrDefault();

    /// <summary>Each bundle is a promotion of its own.</summary>
    private static string IdOf(PromoData promo) => PackOf(promo) is { } pack ? $"{promo.id} {pack.Pkg_Id}" : promo.id;

    private static bool Sells(PromoData promo) => promo.place.Length + promo.sale.Length > 0;

    private static bool IsThere(PromoData promo) =>
        (promo.image_url.Length == 0 || PictureOf(promo) != null) && (!Sells(promo) || BundleController.HasRoomToday) && Utils.IsUserPassingClientConditions(promo.clientConditions) && (promo.place.Length == 0 || PackOf(promo) != null) && (promo.sale.Length == 0 || SmallestPack(promo.sale) is { SecondsLeft: > 0 })
        && (promo.powerup.Length == 0 || !DuzuCache.PowerupsSeen.used.Contains(promo.powerup)) && (promo.showCount == 0 || DuzuCache.GetPromoCountLifeTime(IdOf(promo)) < promo.showCount);

    /// <summary>The server says how often it's told of.</summary>
    private static CurrentSaleMeta? SaleOf(PromoData promo) => StoreController.Instance.CurrentSaleMeta_ is { SaleId.Length: > 0 } sale && PackOf(promo)?.Pkg_Id == sale.PkgId ? sale : null;

    private static bool WasShown(PromoData promo) => SaleOf(promo) is { } sale ? !SalePopupCache.CanShow(sale) : BundleController.isPopupShownForBundleId(IdOf(promo));

    internal static string Next => current_.Value.Where(IsThere).FirstOrDefault(promo => !WasShown(promo)) is { } next ? IdOf(next) : "";

    internal static SceneObject? Open(string id)
    {
        if (current_.Value.Find(promo => IdOf(promo) == id) is not { } promo) return null;
        DuzuCache.SetPromoCountLifeTime(id, DuzuCache.GetPromoCountLifeTime(id) + 1);
        if (SaleOf(promo) is { } sale) SalePopupCache.SavePopupShown(sale.SaleId);
        else BundleController.MarkPopupShownForBundleId(id);
        if (Sells(promo)) BundleController.CountOffer();
        return PromoPopup.Create(promo);
    }
}

/// <summary>The first that there is to tell.</summary>
public sealed class PromoPopUpLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.Promotion("PromoPopup");
    public int GetPriority() => 492;
    public bool CanShow() => Promotions.Next.Length > 0;
    public void GetPopUp(Action<SceneObject?> onLoaded) => onLoaded(Promotions.Open(Promotions.Next));
    public void OnShowComplete(bool shown) { }
}

public sealed class PromotionsFeature : Feature
{
    public override IEnumerable<object> Rows => [legendaryEntry_, new Told<List<PromoData>>("promotions", promotions => Duzu.Promotions.Take(promotions))];

    private static readonly LobbyEntry legendaryEntry_ = new()
    {
        Name = "legendary", Place = LobbyPlace.Offer, FeatureSprite = "Art/crown", TitleText = "PROMO_LEGENDARY", Colour = "berry",
        IsThere = () => Promotions.Legendary is { } promo && Promotions.PackOf(promo) != null,
        SecondsLeft = () => Promotions.Legendary is { } promo && Promotions.PackOf(promo) is { } pack ? StoreController.Instance.SecondsLeft(pack) : 0,
        OnCardClick = () => ActionShowPromoPopup.Create(Promotions.Legendary!).RunAction(),
    };
}
