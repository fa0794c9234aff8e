namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>The name of the pawn colour that the player likes.</summary>
    public static string SelectedPawnColor { get => selectedPawnColor_.Value; set => selectedPawnColor_.Value = value; }
    private static readonly CacheValue<string> selectedPawnColor_ = Text(PerPlayer("tw:t:selected_pawn_color", wasShared: true));

    /// <summary>The last online table, and the name of the player's colour there.</summary>
    public static string LastTableColor { get => lastTableColor_.Value; set => lastTableColor_.Value = value; }
    private static readonly CacheValue<string> lastTableColor_ = Text(PerPlayer("tw:t:last_table_color", wasShared: true));

    /// <summary>Version of the bet selection interface configuration.</summary>
    internal static readonly CacheValue<string> BetSelectionUIConfigVersion = Of("BetSelectionUIConfiguration", Text("tw:t:BetSelectionUIConfigVersion"));

    /// <summary>How often the player has chosen a table for four among the bets on cards.</summary>
    public static int Nudge4pTabSelectedCount { get => nudge4pTabSelectedCount_.Value; set => nudge4pTabSelectedCount_.Value = value; }
    private static readonly CacheValue<int> nudge4pTabSelectedCount_ = Number(PerPlayer("tw:t:Nudge4pTabSelectedCount_"));

    /// <summary>How many games the player has begun. Once in every so many, the start popup proposes a bet above what they can afford.</summary>
    public static int nPlusBucketCooldown { get => nPlusBucketCooldown_.Value; set => nPlusBucketCooldown_.Value = value; }
    private static readonly CacheValue<int> nPlusBucketCooldown_ = Number(PerPlayer("tw:t:nPlusBucketCooldown"));

    /// <summary>How many games against the computer, or in turns at one screen, were played to their end. No server counts them.</summary>
    public static int GamesOnDevice { get => gamesOnDevice_.Value; set => gamesOnDevice_.Value = value; }
    private static readonly CacheValue<int> gamesOnDevice_ = Number(PerPlayer("tw:t:gamesOnDevice"));

    /// <summary>Private-table code taken from a link.</summary>
    public static string PrivateRoomCode { get; set; } = "";

    /// <summary>Id of the interrupted game that the player was last asked about: once is enough until the program ends.</summary>
    public static string LastGameRoom { get; set; } = "";
}
