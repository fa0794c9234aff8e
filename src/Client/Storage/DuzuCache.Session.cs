namespace Duzu;

/// <summary>For this run of the game only.</summary>
public static partial class DuzuCache
{
    /// <summary>Private-table code taken from a link.</summary>
    public static string PrivateRoomCode { get; set; } = "";

    /// <summary>Referral code taken from a link.</summary>
    public static string ReferralCode { get; set; } = "";

    /// <summary>Campaign id taken from a link.</summary>
    public static string CampaignID { get; set; } = "";

    /// <summary>Friends leaderboard text.</summary>
    public static string FriendLeaderboard { get; set; } = "";

    /// <summary>Id of the old room whose rejoin was last offered.</summary>
    public static string lastGameRoom { get; set; } = "";

    /// <summary>The next game start rejoins the old room.</summary>
    public static bool shouldJoinOldRoom { get; set; }

    /// <summary>The lobby's full-text animation is enabled.</summary>
    public static bool EnableLobbyFullTxtAnim { get; set; } = true;

    /// <summary>Ad transaction ids of this process.</summary>
    public static string AdsTransactionIds { get; set; } = "";
}
