namespace Duzu;

/// <summary>How often offers were shown.</summary>
public static partial class DuzuCache
{
    /// <summary>Number of lobby visits.</summary>
    public static int LobbyVisitCount { get => lobbyVisitCount_.Value; set => lobbyVisitCount_.Value = value; }
    private static readonly CacheValue<int> lobbyVisitCount_ = Number("lobbyVisit", when: When.Positive);
}
