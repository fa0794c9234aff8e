/*
 * Chooses and opens the promotions that the lobby shows by itself. Take stores the server's list
 * and requests its pictures, IsThere and IsDue filter that list for Next, and Open counts the
 * showing before it creates the popup. PromoPopUpLobbyAutoShow asks ShouldShowPromo first, so an
 * announcement goes before a promotion from the list. PromotionsFeature ties the incoming data to
 * Take and TakeAnnouncements, and starts the download of an announcement's picture on entering the
 * lobby.
 */
using SkiaSharp;

namespace Duzu;

/// <summary>Shows the server's announcements to a player in the lobby, one after the other, as offers are shown.</summary>
public static partial class Promotions
{
    private static readonly PerSession<List<PromoData>> current_ = new(() => []);

    /// <summary>By a promotion's id, the visit to the lobby in which it was last shown.</summary>
    private static readonly PerSession<Dictionary<string, int>> lastVisits_ = new(() => []);

    /// <summary>
    /// By image name. A null value means that the picture has been requested but hasn't come, so
    /// the key alone keeps it from being requested again.
    /// </summary>
    private static readonly PerSession<Dictionary<string, SKImage?>> pictures_ = new(() => []);

    public static void Take(List<PromoData> promotions)
    {
        current_.Value.Clear();
        current_.Value.AddRange(promotions);
        var pictures = pictures_.Value;
        foreach (var name in promotions.Select(promo => promo.image_url).Where(name => name.Length > 0 && pictures.TryAdd(name, null)))
            AssetBundleRequestController.Instance.RequestAsset<SKImage>(new() { name = name, type = "promo", version = 1 }, "picture", null,
                picture => pictures[name] = picture);
    }

    /// <summary>The picture of an announcement; null until it has come.</summary>
    internal static SKImage? PictureOf(PromoData promo) =>
        promo.type == PromoData.Picture && File.Exists(FileOf(promo))
            ? SKImage.FromEncodedData(FileOf(promo))
            : pictures_.Value.GetValueOrDefault(promo.image_url);

    /// <summary>The smallest pack of "coins" or "cash", as the store has it now.</summary>
    internal static MoneyPack? SmallestPack(string currency) => StoreController.Instance.PacksOf(currency).FirstOrDefault();

    /// <summary>
    /// Whether everything the promotion needs is in place. Zero and empty fields set no condition:
    /// a showCount of 0 has no lifetime limit, while 3 allows it as long as fewer than three
    /// showings are counted.
    /// </summary>
    private static bool IsThere(PromoData promo) =>
        (promo.image_url.Length == 0 || PictureOf(promo) != null) && Utils.IsUserPassingClientConditions(promo.clientConditions)
            && (promo.sale.Length == 0 || SmallestPack(promo.sale) is { SecondsLeft: > 0 })
        && (promo.powerup.Length == 0 || !DuzuCache.PowerupsSeen.used.Contains(promo.powerup))
        && (promo.showCount == 0 || DuzuCache.GetPromoCountLifeTime(promo.id) < promo.showCount);

    internal static string Next => current_.Value.Where(IsThere).FirstOrDefault(IsDue)?.id ?? "";

    /// <summary>
    /// Without a daily limit, a promotion is due until its popup is marked as shown. With a limit
    /// of 3, one showing today and the last one in visit 7, it isn't due again in visit 7, but is
    /// in visit 8.
    /// </summary>
    private static bool IsDue(PromoData promo) => promo.showCountPerDay == 0 ? !BundleController.isPopupShownForBundleId(promo.id)
        : DuzuCache.GetPromoCountPerDay(promo.id) < promo.showCountPerDay && lastVisits_.Value.GetValueOrDefault(promo.id, -1) != DuzuCache.LobbyVisitCount;

    internal static SceneObject? Open(string id)
    {
        if (current_.Value.Find(promo => promo.id == id) is not { } promo) return null;
        // All the marks that IsThere and IsDue read are set before the popup is created, so Next
        // already passes on to another promotion where these limits apply.
        DuzuCache.SetPromoCountLifeTime(id, DuzuCache.GetPromoCountLifeTime(id) + 1);
        if (promo.showCountPerDay > 0) DuzuCache.CountPromoOfDay(id);
        lastVisits_.Value[id] = DuzuCache.LobbyVisitCount;
        BundleController.MarkPopupShownForBundleId(id);
        return PromoPopup.Create(promo);
    }
}

/// <summary>Shows the next announcement by itself.</summary>
public sealed class PromoPopUpLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.Promotion("PromoPopup");
    public int GetPriority() => 492;
    public bool Sells => true;
    public bool CanShow() => Promotions.ShouldShowPromo() || Promotions.Next.Length > 0;
    public void GetPopUp(Action<SceneObject?> onLoaded) =>
        onLoaded(Promotions.ShouldShowPromo() ? PromoPopup.Create(Promotions.SelectPopup()!) : Promotions.Open(Promotions.Next));
}

public sealed class PromotionsFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new Told<List<PromoData>>("promotions", promotions => Duzu.Promotions.Take(promotions)),
        new ServerDocument("PromoPopupConfiguration", "PromoPopupVersion", "tw:t:PromoPopupVersion")
        {
            Document = "promoPopupConfig", Version = "promoPopupVersion", Take = announcements => Duzu.Promotions.TakeAnnouncements(announcements),
        },
    ];

    public override void OnLobby(LobbyComponent lobby) => Duzu.Promotions.CheckForDlcContent();
    /// <summary>
    /// The length check matters because every string contains the empty one: without it, an
    /// announcement with no picture would match any file.
    /// </summary>
    public override bool Shows(string file) => Duzu.Promotions.SelectPopup() is { image_url.Length: > 0 } promo && file.Contains(promo.image_url);
    public override void OnRefused(PromoData announcement) => ActionController.Instance.RunAction(ActionShowPromoPopup.Create(announcement));
}
