namespace Duzu;

/// <summary>When and how often the lobby has told of a sale.</summary>
internal static class SalePopupCache
{
    private static DuzuCacheReaderWriter Cache => DuzuCacheReaderWriter.Instance;

    /// <summary>Where there is a limit, <see cref="CurrentSaleMeta.PromoDayFreq"/> has it; the other number only says whether there is one.</summary>
    public static bool CanShow(CurrentSaleMeta sale) =>
        (sale.ByPassDayCheck || !WasPopupShownToday(sale.SaleId)) && (sale.PromoMaxShowCount == -1 || GetPopupShowCount(sale.SaleId) < sale.PromoDayFreq);

    private static bool WasPopupShownToday(string saleId) =>
        Cache.HasKeyInCache(LastShown(saleId)) && Cache.GetDateTimeFromCache(LastShown(saleId), Clock.UtcNow).Date == Clock.UtcNow.Date;
    private static int GetPopupShowCount(string saleId) => Cache.GetIntFromCache(ShowCount(saleId));

    public static void SavePopupShown(string saleId)
    {
        Cache.SaveDateTime(LastShown(saleId), Clock.UtcNow);
        Cache.SaveIntToCache(ShowCount(saleId), GetPopupShowCount(saleId) + 1);
    }

    private static string LastShown(string saleId) => "PopupLastShown_" + saleId;
    private static string ShowCount(string saleId) => "PopupShowCount_" + saleId;
}
