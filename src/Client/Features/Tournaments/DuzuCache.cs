namespace Duzu;

public static partial class DuzuCache
{
    public static int ZederuPromoShownCount { get => zederuPromoShownCount_.Value; set => zederuPromoShownCount_.Value = value; }
    private static readonly CacheValue<int> zederuPromoShownCount_ = Number(PerPlayer(CacheKeys.ZEDERU_PROMO_SHOWN_COUNT));

    /// <summary>Names of cups that the player has read of in the inbox: some begin anew every hour.</summary>
    public static List<string> ZederuInboxSeen { get => zederuInboxSeen_.Value ?? []; set => zederuInboxSeen_.Value = value; }
    private static readonly CacheValue<List<string>?> zederuInboxSeen_ = Record<List<string>>(PerPlayer("tw:t:zederuInboxSeen"));

    /// <summary>When the tournaments last introduced themselves, in seconds since 1970; empty for never.</summary>
    public static string ZederuPromoPopupLastShownTime { get => zederuPromoPopupLastShownTime_.Value; set => zederuPromoPopupLastShownTime_.Value = value; }
    private static readonly CacheValue<string> zederuPromoPopupLastShownTime_ = Text(PerPlayer(CacheKeys.ZEDERU_PROMO_POPUP_LAST_SHOWN_TIME));
}
