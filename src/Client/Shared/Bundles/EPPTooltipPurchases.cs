namespace Duzu;

/// <summary>An invented number of purchases, which a hint at the table names where the server wants that. It grows once a day.</summary>
public sealed class EPPTooltipPurchases
{
    public long eppAmt;
    /// <summary>When the number last grew, in seconds since 1970.</summary>
    public long lastShownTime;

    internal static long Today(ClientNudgeConfigGameScene config)
    {
        var last = DuzuCache.EPPTooltipPurchaseCache;
        if (last != null && last.lastShownTime / TIME_IN_SECONDS.DAY >= Utils.SecondsNow() / TIME_IN_SECONDS.DAY) return last.eppAmt;
        DuzuCache.EPPTooltipPurchaseCache = last = new()
        {
            eppAmt = (last?.eppAmt ?? config.baseAmount) + Random.Shared.Next(Math.Max(1, config.numberOffset)),
            lastShownTime = Utils.SecondsNow(),
        };
        return last.eppAmt;
    }
}
