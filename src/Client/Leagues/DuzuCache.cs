/*
 * Keeps a rank together with its league id as one JSON text, so that reading can tell whether the
 * rank belongs to the league asked for. There is room for one pair: storing a rank for another
 * league replaces the former.
 */
using Engine;

namespace Duzu;

public static partial class DuzuCache
{
    private static readonly CacheValue<string> leaguesLastKnownRank_ = Text("tw:t:league_last_known_rank");

    /// <summary>Where the player stood when the lobby last showed it; -1 in another group.</summary>
    public static int GetLeaguesLastKnownRank(string leagueId) => JSONNode.ParseOrNone(leaguesLastKnownRank_.Value) is var kept && kept["leagueId"].Text == leagueId && kept.Has("lastKnownRank") ? kept["lastKnownRank"].Int : -1;

    public static void SetLeaguesLastKnownRank(string leagueId, int lastKnownRank)
    {
        var kept = JSONNode.Object();
        (kept["leagueId"], kept["lastKnownRank"]) = (leagueId, lastKnownRank);
        leaguesLastKnownRank_.Value = $"{kept}";
    }
}
