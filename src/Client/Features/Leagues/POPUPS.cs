/*
 * Registers the prefab paths of the leagues' popups and keeps the number that Add returns for
 * each, by which other code can name a popup. Registration happens when the static fields are
 * initialised, in the order written here.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int LEAGUES_POPUP = Add("Popups/Lobby/Leagues/LeaguesMainPopup");
    public static readonly int LEAGUES_NEW_POPUP = Add("Popups/Lobby/Leagues/LeaguesNewMainPopup");
    public static readonly int LEAGUES_RULES_POPUP = Add("Popups/Lobby/Leagues/LeaguesInfoPopup");
    public static readonly int LEAGUES_UNLOCKED_POPUP = Add("Popups/Lobby/Leagues/LeaguesUnlockedPopup");
    public static readonly int LEAGUES_RANKING_LOCKED_POPUP = Add("Popups/Lobby/Leagues/LeaguesLockedPopup");
    public static readonly int LEAGUES_RANKING_FTUE_POPUP = Add("Popups/Lobby/LeaguesFTUE");
    public static readonly int LEAGUE_NEW_TIERS_POPUP = Add("Popups/Lobby/Leagues/LeagueNewTiersPromo");
    public static readonly int LEAGUES_RESULT_POPUP = Add("Popups/Lobby/Leagues/LeaguesResultsPopup");
}
