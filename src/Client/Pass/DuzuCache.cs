namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Version of the pass configuration.</summary>
    public static string TokkaraPassConfigVersion { get => tokkaraPassConfigVersion_.Value; set => tokkaraPassConfigVersion_.Value = value; }
    private static readonly CacheValue<string> tokkaraPassConfigVersion_ = Of("TokkaraPassConfiguration", Text("tw:t:TokkaraPassConfigVersion", "0", When.Filled));

    /// <summary>The player has seen how points are earned.</summary>
    public static bool TokkaraPassFirstVist { get => tokkaraPassFirstVist_.Value; set => tokkaraPassFirstVist_.Value = value; }
    private static readonly CacheValue<bool> tokkaraPassFirstVist_ = Flag("tw:t:firstTokkaraPassVisit");

    /// <summary>The last season whose beginning the player has been shown.</summary>
    public static string GoldPassEventId { get => goldPassEventId_.Value; set => goldPassEventId_.Value = value; }
    private static readonly CacheValue<string> goldPassEventId_ = Text(PerPlayer("tw:t:gold_pass_season_id"));

    /// <summary>In seconds since 1970.</summary>
    public static long GoldPassValuePopUpLastShown { get => goldPassValuePopUpLastShown_.Value; set => goldPassValuePopUpLastShown_.Value = value; }
    private static readonly CacheValue<long> goldPassValuePopUpLastShown_ = Long(PerPlayer("tw:goldPassValuePopUpLastShown_"));

    /// <summary>The last letter that has shown itself because a friend bought a pass.</summary>
    public static int GoldPassFriendLetter { get => goldPassFriendLetter_.Value; set => goldPassFriendLetter_.Value = value; }
    private static readonly CacheValue<int> goldPassFriendLetter_ = Number(PerPlayer("tw:t:goldPassFriendLetter"));
}
