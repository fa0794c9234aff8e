namespace Duzu;

// What views ask about leagues, and about who is in the player's.
public sealed partial class LeagueController
{
    public static bool IsMe(LeaguePlayerInfo player) => player.Pid == UserController.GetCurrentUser()?.Pid;

    public IReadOnlyList<LeagueDef> GetLeagueDefs() => leagueConfig_.Defs;
    public LeagueDef? GetLeagueDef(int league) => leagueConfig_.Defs.ElementAtOrDefault(league - 1);
    /// <summary>The player's league. Whoever isn't placed yet begins in the lowest.</summary>
    public LeagueDef? GetCurrentLeagueDef() => GetLeagueDef(Math.Max(1, myLeague_));
    /// <summary>The league above the player's; in the highest league, that one itself.</summary>
    public LeagueDef? GetNextLeagueDef() => GetLeagueDef(Math.Min(Math.Max(1, myLeague_) + 1, leagueConfig_.Defs.Count));
    public string GetLeagueName() => GetLeagueDef(myLeague_)?.Name ?? "";
    /// <summary>The coins that a place brings; 0 for the last ranks.</summary>
    public long GetLeagueRewardForLeagueAndRank(int league, long rank) => GetLeagueDef(league)?.RewardFor(rank) ?? 0;
    public bool CanShowNextLeagueInfo() => myLeague_ < leagueConfig_.Defs.Count;

    /// <summary>The last rank that goes up; 0 for none.</summary>
    public int GetPromotionIndex() =>
        GetLeagueDef(myLeague_) is not { } league ? 0 : myLeague_ == leagueConfig_.Defs.Count ? leagueConfig_.PromotionIndex : league.PromotionIndex;
    /// <summary>The first rank that goes down; 0 for none.</summary>
    public int GetDemotionIndex() => GetLeagueDef(myLeague_) is not { } league ? 0 : myLeague_ == 1 ? leagueConfig_.DemotionIndex : league.DemotionIndex;

    public LeagueZoneType ZoneOf(long rank) =>
        rank <= GetPromotionIndex() ? LeagueZoneType.PromotedZone
            : GetDemotionIndex() is > 0 and var down && rank >= down ? LeagueZoneType.DemotedZone
            : LeagueZoneType.SafeZone;

    public LeaguePlayerInfo? GetMyPlayerInfo() => leaguePlayersInfo_.GetValueOrDefault(UserController.GetCurrentUser()?.Pid ?? "");
    /// <summary>The players in the order of their ranks.</summary>
    public IReadOnlyList<LeaguePlayerInfo> GetLeaguesLeaderBoardData() => [.. leaguePlayersInfo_.Values.OrderBy(player => player.Rank)];

    public static string BadgeOf(LeagueDef? league) =>
        Art.Pictures.Named("Sprite/Leagues/" + (league?.Icon ?? "")) ?? Art.Pictures.Find("league", league?.Name ?? "1") ?? "Art/league-bronze";
    /// <summary>The token of a league's name; for a league that this version doesn't know, its name as the server says it.</summary>
    public static string TokenOf(LeagueDef? league) =>
        league == null ? "" : Enum.TryParse<LeagueTier>(league.Name, true, out _) ? $"LEAGUES_{league.Name}_TOKEN".ToUpperInvariant() : league.Name;
}
