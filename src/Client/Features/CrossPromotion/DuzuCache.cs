namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The number of quests when the player last looked.</summary>
    public static int XPromoCountViewed { get => xPromoCountViewed_.Value; set => xPromoCountViewed_.Value = value; }
    private static readonly CacheValue<int> xPromoCountViewed_ = Number(PerPlayer("xPromoQuestCount"));

    /// <summary>What has brought the player here, until the server knows.</summary>
    public static string CrossPromoAttributionData { get => crossPromoAttributionData_.Value; set => crossPromoAttributionData_.Value = value; }
    private static readonly CacheValue<string> crossPromoAttributionData_ = Text("tw:crossPromoAttributionData");

    private static string XPromoKey(long quest) => $"xPromoLastViewedQuestTimestamp${Pid}${quest}";
    /// <summary>When the player last looked at a quest.</summary>
    public static DateTime GetXPromoLastViewedQuestTimestamp(long quest) =>
        DuzuCacheReaderWriter.Instance.GetDateTimeFromCache(XPromoKey(quest), DateTime.MinValue);
    public static void SetXPromoLastViewedQuestTimestamp(long quest, DateTime time) => DuzuCacheReaderWriter.Instance.SaveDateTime(XPromoKey(quest), time);
}
