/*
 * Holds the country board, the friends' board, the results of past seasons and the offset of the
 * server's clock. Three login steps fill it: two take the clock and the eligibility from the login
 * answer, the third replaces both boards and the results together from the extended one. Readers
 * then ask by type, "COUNTRY" or "FRIENDS".
 */
namespace Duzu;

/// <summary>The leaderboards of countries and friends. As yet it keeps what the server tells; their popups are still to come.</summary>
public sealed class LeaderboardController : AbstractController<LeaderboardController>
{
    private const string Country = "COUNTRY", Friends = "FRIENDS";

    public CountryLeaderboard? CountryLeaderboard { get; private set; }
    public FriendLeaderboard? FriendLeaderboard { get; private set; }
    /// <summary>Seasons whose result waits to be shown.</summary>
    public Dictionary<string, LbResult> ResultData { get; private set; } = [];
    public bool IsEligibleForCountry { get; private set; }
    public bool IsEligibleForFriend { get; private set; }
    /// <summary>By how many milliseconds the server's clock is ahead.</summary>
    public long ServerTimeDiff { get; private set; }

    /// <summary>
    /// A server time of 5,000 against 4,200 here gives 800. Zero or less counts as not told, and
    /// the offset is then 0 instead of a huge negative number.
    /// </summary>
    public void SetServerTime(long serverTime) => ServerTimeDiff = serverTime > 0 ? serverTime - Utils.MillisecondsNow() : 0;

    public void SetLeaderboardEligibility()
    {
        // Without a user or a list of types, neither board is offered.
        var offered = UserController.GetCurrentUser()?.AvailableLBTypes ?? [];
        (IsEligibleForCountry, IsEligibleForFriend) = (offered.Contains(Country), offered.Contains(Friends));
        TW.StatsController.CountV2("debug", 0, "Leaderboard", "SetEligibility", $"{IsEligibleForCountry}", $"{IsEligibleForFriend}");
    }

    public void SetLeaderboardData(CountryLeaderboard? country, FriendLeaderboard? friends, Dictionary<string, LbResult> results)
    {
        (CountryLeaderboard, FriendLeaderboard, ResultData) = (country, friends, results);
        // The flags say what is missing: "True" stands for a board that is null.
        TW.StatsController.CountV2("debug", 0, "Leaderboard", "SetLeaderboardData", $"{country == null}", $"{friends == null}");
    }

    public LeaguePlayerInfo? GetMyPlayerInfo(string type) => type switch { Country => CountryLeaderboard?.GetMyInfo(), Friends => FriendLeaderboard?.GetMyInfo(), _ => null };
    /// <summary>
    /// Goes by lbType, not by the key in ResultData; null when no result has that type.
    /// </summary>
    public LbResult? GetResult(string type) => ResultData.Values.FirstOrDefault(result => result.lbType == type);
    public Dictionary<string, long>? GetCountryRewards() => GetResult(Country)?.rewards;
}

public static partial class LoginSteps
{
    public static readonly bool LeaderboardTime = Login.Add(answer => LeaderboardController.Instance.SetServerTime(answer.user.Node["currentServerTime"].Long));
    public static readonly bool LeaderboardTypes = Login.Add(_ => LeaderboardController.Instance.SetLeaderboardEligibility());
    public static readonly bool Leaderboards = Extended.Add(answer =>
    {
        var (data, player) = (answer.dataNode, UserController.GetCurrentUser());
        // The country board copies avatar and network ids from the current user; the friends'
        // board needs the user's Pid to find their row.
        LeaderboardController.Instance.SetLeaderboardData(data["countryLBData"].As(node => new CountryLeaderboard(node, player)), data["friendLBData"].As(node => new FriendLeaderboard(node, player)),
            Maps.Of(data["lbResult"], Records.Read<LbResult>));
    });
}
