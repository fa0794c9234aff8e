namespace Duzu;

/// <summary>For this run of the game only.</summary>
public static partial class DuzuCache
{
    /// <summary>Private-table code taken from a link.</summary>
    public static string PrivateRoomCode { get; set; } = "";

    /// <summary>Id of the old room whose rejoin was last offered.</summary>
    public static string lastGameRoom { get; set; } = "";

    /// <summary>The next game start rejoins the old room.</summary>
    public static bool shouldJoinOldRoom { get; set; }
}
