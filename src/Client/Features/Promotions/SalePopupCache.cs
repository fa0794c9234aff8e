namespace Duzu;

/// <summary>When and how often the lobby has told of a sale.</summary>
internal static class SalePopupCache
{
    /// <summary>Whether the lobby may tell of a sale. <c>PromoDayFreq</c> has the limit, and <c>PromoMaxShowCount</c> only says whether it counts.</summary>
    public static bool CanShow(CurrentSaleMeta sale) =>
        (sale.ByPassDayCheck || !WasPopupShownToday(sale.SaleId)) && (sale.PromoMaxShowCount == -1 || GetPopupShowCount(sale.SaleId) < sale.PromoDayFreq);

    private static bool WasPopupShownToday(string saleId) => DuzuCache.SaleShown(saleId).Value.Date == Clock.UtcNow.Date;
    private static int GetPopupShowCount(string saleId) => DuzuCache.SaleShowCount(saleId).Value;

    public static void SavePopupShown(string saleId)
    {
        DuzuCache.SaleShown(saleId).Value = Clock.UtcNow;
        DuzuCache.SaleShowCount(saleId).Value++;
    }
}

public static partial class DuzuCache
{
    internal static CacheValue<DateTime> SaleShown(string saleId) => Minute(PerPlayer("PopupLastShown_" + saleId, wasShared: true));
    internal static CacheValue<int> SaleShowCount(string saleId) => Number(PerPlayer("PopupShowCount_" + saleId, wasShared: true));
}
