/*
 * Links the leagues to the lobby, the login and the results of a game. Rows lists what the feature
 * adds: a lobby entry, a locked entry for players who can't enter yet, and listeners that hand
 * packets on to LeagueController, which holds the state read here. Login and lobby events go to
 * that controller as well. After a game Show may start a routine that waits for the points won and
 * adds a line for them, and a tap on either entry leads to the leagues' popup or to the locked
 * one.
 */
using System.Collections;

namespace Duzu;

/// <summary>Groups of players who win points in their games; each week the first go up, and the last go down.</summary>
[ViewPart("LobbyHead", "Widgets/LeagueLobbyButton"), ViewPart("ProfilePicture", "Widgets/ProfileLeague")]
public sealed class LeaguesFeature : Feature
{
    private static LeagueController League => LeagueController.Instance;

    /// <summary>
    /// The conditions of the two lobby entries exclude each other: the locked one asks for leagues
    /// that are defined but not enabled, leaguesEntry_ for enabled ones.
    /// </summary>
    public override IEnumerable<object> Rows =>
    [
        leaguesEntry_,
        new Hears<LeagueServiceConnectAck>(packet => League.OnMessage(packet)),
        new Hears<LeagueInfoPacket>(packet => League.OnMessage(packet)),
        new Hears<LeagueUpdatePacket>(packet => League.OnMessage(packet)),
        new Hears<LeagueChangePacket>(packet => League.OnMessage(packet)),
        new Hears<LeagueRetryPacket>(packet => League.OnMessage(packet)),
        new Hears<LeagueCooldownPacket>(packet => League.OnMessage(packet)),
        new Hears<LeagueDetailsPacket>(packet => League.OnMessage(packet)),
        new Hears<RouterJoinAckPacket>(_ => League.OnRouterJoin()),
        LobbyEntries.Locked("league", "Art/league-bronze", "LEAGUES_TITLE", () => League.LeagueEnableLevel,
            () => League.GetLeagueDefs().Count > 0 && !League.IsLeagueEnabled(), OnLeaguesButtonClicked),
    ];

    public override void OnSettled(UserGetResponse answer)
    {
        // What this device remembers may be of a season that is long over.
        if (!answer.OfflineUser) League.OnOnlineLogin(answer.user.Part<LeagueLogin>());
    }

    public override void OnLobby(LobbyComponent lobby) => League.CheckAndShowLeagueAutoPopup();

    /// <summary>Shows the points for the league, and how many places they have brought.</summary>
    public override IEnumerator? Show(FinishedGame game) =>
        !League.IsInCooldown && League.IsLeagueEnabled() && !GameController.Instance.IsOffline() ? ShowPoints(game) : null;

    private static IEnumerator ShowPoints(FinishedGame game)
    {
        yield return game.Until(() => League.AddedByGame.Points > 0);
        // The points are tested again after the wait, so a wait that ends without any adds no
        // line.
        if (League.AddedByGame is (> 0 and var points, var places))
            game.Bring(new(30, LeagueController.BadgeOf(League.GetCurrentLeagueDef()), "+" + Utils.GetLocaleNumber(points),
                "LEAGUES_TITLE") { Rise = places, Event = EventMultiplierEvents.RANKINGPOINTS });
    }

    /// <summary>Seconds left of the season or, after it, until the next one.</summary>
    private static long SecondsLeft => Math.Max(0, League.IsInCooldown ? League.SecondsToNext : League.SecondsLeft);

    /// <summary>
    /// The values in functions are read from the controller at each call, not when this static
    /// field is set up. On the right-hand side SecondsLeft is the property above, not the entry's
    /// own.
    /// </summary>
    private static readonly LobbyEntry leaguesEntry_ = new()
    {
        Name = "league", Place = LobbyPlace.Event, Priority = 8, FeatureSprite = "Art/league-bronze",
        Face = () => LeagueController.BadgeOf(League.GetCurrentLeagueDef()), TitleText = "LEAGUES_TITLE",
        IsThere = () => League.IsLeagueEnabled(), SecondsLeft = () => SecondsLeft,
        Note = () => League.IsInCooldown || League.CanAssignLeagues() ? LobbyCard.TimeText(SecondsLeft) : LanguageManager.Instance.GetText("LB_UNRANKED_TOKEN"),
        OnCardClick = OnLeaguesButtonClicked,
    };

    /// <summary>
    /// Both entries come here, so the state at the time of the tap decides which popup opens.
    /// </summary>
    private static void OnLeaguesButtonClicked()
    {
        TW.StatsController.CountV2("button", 1, "league_button");
        if (League.IsLeagueEnabled()) OpenLeaguesPopup();
        else ActionShowLeagueLockedPopup.Create(League.LeagueEnableLevel, League.GetLeagueRewardForLeagueAndRank((int)LeagueTier.Legend, 1)).RunAction();
    }

    internal static void OpenLeaguesPopup()
    {
        var popup = LeaderboardController.Instance.GetLeaguesPopup(LeaderboardType.RANKING);
        PopupController.Instance.ShowPopup(popup);
        // Marks the league board as shown and fills it; without a popup this step is skipped.
        popup?.GetComponent<LeaguesPopup>()!.UpdateLeaguesPopupState(true);
        // Whoever has found them needn't be told that they are there.
        DuzuCache.FirstTimeLeaguesUnlocked = false;
    }
}
