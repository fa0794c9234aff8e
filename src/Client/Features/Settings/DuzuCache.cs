namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Names of the pages that the player has been to, with spaces between them.</summary>
    public static string CommunitiesVisited { get => communitiesVisited_.Value; set => communitiesVisited_.Value = value; }
    private static readonly CacheValue<string> communitiesVisited_ = Text(PerPlayer("tw:t:c:"));

    /// <summary>When the player was first asked how they like the game; the other days are counted from it.</summary>
    public static DateTime RateUsFirstLaunch { get => rateUsFirstLaunch_.Value; set => rateUsFirstLaunch_.Value = value; }
    private static readonly CacheValue<DateTime> rateUsFirstLaunch_ = BinaryDate("tw:t:user_rateus_firstTime");

    /// <summary>When the player was last led to where others meet, in seconds.</summary>
    public static long CommunityPopupShownTime { get => communityPopupShownTime_.Value; set => communityPopupShownTime_.Value = value; }
    private static readonly CacheValue<long> communityPopupShownTime_ = Long(PerPlayer("tw:t:communityPopupShownTime"));
}
