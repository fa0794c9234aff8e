namespace Duzu;

/// <summary>
/// The league that the player is in. As yet it knows what a login tells: the tiers, the season and its result; the players of the
/// division and the popups are still to come.
/// </summary>
public sealed class LeagueController : AbstractController<LeagueController>
{
    private List<LeagueDef> defs_ = [];

    public int MyLeague { get; private set; }
    public string MyLeagueId { get; private set; } = "";
    public int LeagueEnableLevel { get; private set; }
    public bool IsRankingPointsLeague { get; private set; }
    public bool AdditionalTiersExpOn { get; private set; }
    public bool WasUserInactive { get; private set; }
    /// <summary>Seconds since 1970: when the season ends, and when the pause after it does.</summary>
    public long SeasonEndTimer { get; private set; }
    public long CoolDownExpiry { get; private set; }
    public bool IsInCooldown { get; private set; }
    public LeagueHistoryStats HistoryStats { get; private set; } = new();

    private bool canJoinLeagues_;
    private LeagueResults? results_;

    public bool IsLeagueEnabled() => UserController.GetCurrentUser()?.Level >= LeagueEnableLevel;
    public bool CanAssignLeagues() => canJoinLeagues_;
    /// <summary>Of the last season, when it waits; never during the pause.</summary>
    public LeagueResults? GetResults() => IsInCooldown ? null : results_;

    public void OnOnlineLogin(UserGetResponse data)
    {
        if (SessionController.Instance.ShowNotParseOfflineUserDoc()) return;
        var (user, now) = (data.user, Utils.SecondsNow());
        (LeagueEnableLevel, canJoinLeagues_, AdditionalTiersExpOn) = (user.league_enable_level, user.canJoinLeagues, user.additionalTiersExpOn);
        (defs_, IsRankingPointsLeague, WasUserInactive, HistoryStats) = (user.ldefs, user.isRankingPointsLeague, user.wasUserInactive, user.historyStats_);
        (MyLeagueId, MyLeague, SeasonEndTimer, results_) = (user.leagues.id, user.leagues.league, now + user.leagues.expiry, user.leagues.result);
        IsInCooldown = false;
        // Of the last login, perhaps another player's.
        Cancel(nameof(EnterCooldown));
        Cancel(nameof(IsInCooldown));
        if (user.league_in_cooldown) EnterCooldown(user.league_cooldown_timer);
        else if (user.league_season_timer > 0) Schedule(nameof(EnterCooldown), () => EnterCooldown(user.league_cooldown_timer), user.league_season_timer);
    }

    private void EnterCooldown(long seconds)
    {
        (IsInCooldown, CoolDownExpiry) = (true, Utils.SecondsNow() + Math.Max(0, seconds));
        Schedule(nameof(IsInCooldown), () => IsInCooldown = false, Math.Max(0, seconds));
    }

    /// <param name="league">Counted from 1.</param>
    public LeagueDef? GetLeagueDef(int league) => defs_.ElementAtOrDefault(league - 1);
    public LeagueDef? GetCurrentLeagueDef() => GetLeagueDef(MyLeague);
    public LeagueDef? GetNextLeagueDef() => GetLeagueDef(GetNextLeague());
    public int GetNextLeague() => MyLeague < 1 ? 2 : Math.Min(MyLeague + 1, defs_.Count);
    public string GetLeagueNameForLeague(int league) => GetLeagueDef(league)?.Name ?? "";
    public string GetLeagueName() => GetLeagueNameForLeague(MyLeague);
    public long GetLeagueRewardForLeagueAndRank(int league, int rank) => GetLeagueDef(league)?.TopRewards.ElementAtOrDefault(rank - 1) ?? 0;
}

public static partial class LoginSteps
{
    public static readonly bool Leagues = Login.Add(answer => LeagueController.Instance.OnOnlineLogin(answer));
}
