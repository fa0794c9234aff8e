namespace Duzu;

public static partial class DuzuCache
{
    /// <summary>Whether the shine of the two-against-two button was shown.</summary>
    public static bool Is2v2ButtonShine { get => is2v2ButtonShine_.Value; set => is2v2ButtonShine_.Value = value; }
    private static readonly CacheValue<bool> is2v2ButtonShine_ = Flag(PerPlayer("tw:t:2v2ButtonShine", wasShared: true));

    /// <summary>When the player last came into the lobby, in seconds since 1970.</summary>
    public static long FirstLoginOfDayNew { get => firstLoginOfDayNew_.Value; set => firstLoginOfDayNew_.Value = value; }
    private static readonly CacheValue<long> firstLoginOfDayNew_ = Long(PerPlayer("tw:t:firstLoginOfDayNew"));

    /// <summary>Number of lobby visits.</summary>
    public static int LobbyVisitCount { get => lobbyVisitCount_.Value; set => lobbyVisitCount_.Value = value; }
    private static readonly CacheValue<int> lobbyVisitCount_ = Number(PerPlayer("lobbyVisit", wasShared: true), when: When.Positive);

    /// <summary>The entries that stood in each place of the lobby.</summary>
    internal static Dictionary<string, List<SeenEntry>> LastLobby { get => lastLobby_.Value ?? []; set => lastLobby_.Value = value; }
    private static readonly CacheValue<Dictionary<string, List<SeenEntry>>?> lastLobby_ =
        Record<Dictionary<string, List<SeenEntry>>>(PerPlayer("tw:t:lastLobby"));

    /// <summary>Whether the button for online games has the newer one of its two titles.</summary>
    internal static bool HasNewOnlineTitle { get => hasNewOnlineTitle_.Value; set => hasNewOnlineTitle_.Value = value; }
    private static readonly CacheValue<bool> hasNewOnlineTitle_ = Flag(PerPlayer("tw:t:newOnlineTitle"));

    /// <summary>The ids of the news that the lobby has told the player; the last comes last.</summary>
    public static List<string> LobbyNewsSeen { get => lobbyNewsSeen_.Value ?? []; set => lobbyNewsSeen_.Value = value; }
    private static readonly CacheValue<List<string>?> lobbyNewsSeen_ = Record<List<string>>(PerPlayer("tw:t:lobbyNewsSeen"));

    /// <summary>The popups with news that have shown themselves, by their ids; the last comes last.</summary>
    internal static List<int> LobbyPopupsSeen { get => lobbyPopupsSeen_.Value ?? []; set => lobbyPopupsSeen_.Value = value; }
    private static readonly CacheValue<List<int>?> lobbyPopupsSeen_ = Record<List<int>>(PerPlayer("tw:t:lobbyPopupsSeen"));
}
