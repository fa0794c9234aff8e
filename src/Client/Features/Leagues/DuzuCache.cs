namespace Duzu;

public static partial class DuzuCache
{
    private sealed class LeagueRank
    {
        public string leagueId = "";
        public int lastKnownRank;
    }

    private static readonly CacheValue<LeagueRank?> leaguesLastKnownRank_ = Record<LeagueRank>(PerPlayer("tw:t:league_last_known_rank", wasShared: true));

    /// <summary>The place at which the lobby last showed the player; -1 in another group.</summary>
    public static int GetLeaguesLastKnownRank(string leagueId) =>
        leaguesLastKnownRank_.Value is { } kept && kept.leagueId == leagueId ? kept.lastKnownRank : -1;

    public static void SetLeaguesLastKnownRank(string leagueId, int lastKnownRank) => leaguesLastKnownRank_.Value = new()
    {
        leagueId = leagueId, lastKnownRank = lastKnownRank,
    };

    /// <summary>Whether the player's first game with leagues has begun: their league is to be shown.</summary>
    public static bool FirstTimeLeaguesUnlocked { get => firstTimeLeaguesUnlocked_.Value; set => firstTimeLeaguesUnlocked_.Value = value; }
    private static readonly CacheValue<bool> firstTimeLeaguesUnlocked_ = Flag(PerPlayer("tw:t:FirstUnlockOfLeagues", wasShared: true));

    /// <summary>Whether the player hasn't been told yet of the leagues that came later.</summary>
    public static bool canShowAdditionalTierFTUE { get => canShowAdditionalTierFTUE_.Value; set => canShowAdditionalTierFTUE_.Value = value; }
    private static readonly CacheValue<bool> canShowAdditionalTierFTUE_ = Flag(PerPlayer("tw:t:canShowAdditionalTierFTUE"), otherwise: true);

    /// <summary>Whether the player has been here when there were fewer leagues.</summary>
    public static bool KnowsFewerLeagues { get => knowsFewerLeagues_.Value; set => knowsFewerLeagues_.Value = value; }
    private static readonly CacheValue<bool> knowsFewerLeagues_ = Flag(PerPlayer("tw:t:knowsFewerLeagues"));

    /// <summary>Whether the player has read the rules.</summary>
    public static bool leagueInfoHelpSeen { get => leagueInfoHelpSeen_.Value; set => leagueInfoHelpSeen_.Value = value; }
    private static readonly CacheValue<bool> leagueInfoHelpSeen_ = Flag(PerPlayer(CacheKeys.LEAGUE_INFO_HELP_SEEN));

    /// <summary>Whether the player hasn't been told yet that there are leagues.</summary>
    public static bool CanShowRankingPointFTUE { get => canShowRankingPointFTUE_.Value; set => canShowRankingPointFTUE_.Value = value; }
    private static readonly CacheValue<bool> canShowRankingPointFTUE_ = Flag(PerPlayer("tw:t:canShowRankingPointFTUE"), otherwise: true);
}
