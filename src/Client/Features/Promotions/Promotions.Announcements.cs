namespace Duzu;

// What other servers announce: one promotion by itself, or the names of some that the device keeps.
public static partial class Promotions
{
    private static readonly PerSession<List<PromoData>> announcements_ = new(() => []);

    internal static void TakeAnnouncements(JSONNode announcements)
    {
        announcements_.Value.Clear();
        announcements_.Value.AddRange(announcements.Where(promo => promo.IsObject).Select(Records.Read<PromoData>));
    }

    /// <summary>The announcement that comes next; null when there is nothing to tell.</summary>
    internal static PromoData? SelectPopup()
    {
        if (UserController.GetCurrentUser() is not { } user) return null;
        if (user.GetPopupData() is { } told && told.id.Length + told.name.Length > 0) return told;
        return announcements_.Value.Find(promo => user.GetPopupDataV2().Contains(promo.uniqueId) && IsValidToShow(promo));
    }

    private static bool IsValidToShow(PromoData promo) => promo.uniqueId.Length > 0
        && (promo.showCount == 0 || DuzuCache.GetPromoCountLifeTime(promo.uniqueId) < promo.showCount)
        && (promo.showCountPerDay == 0 || DuzuCache.GetPromoCountPerDay(promo.uniqueId) < promo.showCountPerDay);

    /// <summary>Whether there is an announcement to show: its picture must be there first.</summary>
    internal static bool ShouldShowPromo() => SelectPopup() is { } promo
        && (promo.type == PromoData.TextAlone || promo.type == PromoData.Picture && IsPlain(promo) && File.Exists(FileOf(promo)));

    /// <summary>Whether the picture's name is a plain one: it comes from outside, and becomes part of a path.</summary>
    private static bool IsPlain(PromoData promo) => ProfilePicDownloadController.IsPlain(promo.image_url);
    private static string FileOf(PromoData promo) => DownloadManager.GeneratePath(promo.image_url + ".png");

    internal static void CheckForDlcContent()
    {
        if (SelectPopup() is not { type: PromoData.Picture } promo || !IsPlain(promo) || File.Exists(FileOf(promo))) return;
        var request = DownloadManager.CreateDownloadRequest();
        (request.Url, request.FileDestination, request.Priority, request.Retries, request.MetaInfo) =
            ($"{ConfigurationController.Instance.BaseConfiguration.CloudfrontBaseAddress}/assets/base/resources-hd/{promo.image_url}.png", FileOf(promo),
                DownloadPriority.SUPPORT, 1, promo.image_url);
        DownloadManager.Instance.Enqueue(request);
    }

    /// <summary>Counts that an announcement was shown; the server says anew what is still to be told.</summary>
    internal static void CountShown(PromoData promo)
    {
        if (promo.uniqueId.Length > 0 && promo.showCount > 0)
            DuzuCache.SetPromoCountLifeTime(promo.uniqueId, DuzuCache.GetPromoCountLifeTime(promo.uniqueId) + 1);
        if (promo.uniqueId.Length > 0 && promo.showCountPerDay > 0) DuzuCache.CountPromoOfDay(promo.uniqueId);
        UserController.GetCurrentUser()?.SetPopupData(new());
        UserController.GetCurrentUser()?.SetPopupDataV2([]);
    }
}
