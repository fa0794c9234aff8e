/*
 * Adds the popups of the boards to the shared list; callers open them by the number that Add
 * returns, not by path.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int LEAGUES_COUNTRY_RESULT_POPUP = Add("Popups/Lobby/Leagues/LeaguesCountryPopup");
    public static readonly int LEAGUES_FRIENDS_RESULT_POPUP = Add("Popups/Lobby/Leagues/LeaguesFriendsPopup");
    public static readonly int LEADERBOARD_RULES_POPUP = Add("Popups/Lobby/Leagues/Leaderboardinfopopup");
    public static readonly int LEADERBOARD_RANK_CHANGE = Add("Popups/Lobby/Leagues/LeaderboardRankChange");
}
