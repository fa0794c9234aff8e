/*
 * Ties the boards to the rest of the client. Its rows pass the season document and the router's
 * messages to LeaderboardController and describe two lobby entries, an open one and a locked one.
 * Both read the controller's state through callbacks, so they follow whichever board it shows at
 * that moment. The overrides feed the controller at login, in the lobby and after rewards.
 */
using static Duzu.LeaderboardType;

namespace Duzu;

/// <summary>Seasons among the players of a country, and among friends.</summary>
public sealed class LeaderboardsFeature : Feature
{
    internal const string Entry = "leaderboard";
    private const string Title = "LB_LEADERBOARD_TOKEN";

    private static LeaderboardController Boards => LeaderboardController.Instance;
    private static LbState State => Boards.GetState(Boards.ShownBoard);
    private static LeaderboardConfig? Season => Boards.ConfigOf(Boards.ShownBoard);

    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("LeaderboardConfiguration", "leaderboardConfigVersion", "tw:t:LeaderboardConfigVersion")
        {
            // The lambda looks the controller up when seasons arrive, not when the rows are built.
            Document = "leaderboardConfig.config", Version = "leaderboardConfig.version", Take = seasons => Boards.SetLeaderboardConfig(seasons),
        },
        new Hears<LeaderboardRouterPacket>(news => Boards.OnStatusUpdate(news)),
        new Hears<LeaderboardServiceAck>(_ => Boards.onStatusGetAck()),
        new Hears<RouterJoinAckPacket>(_ => Boards.OnReconnect()),
        new LobbyEntry
        {
            Name = Entry, Place = LobbyPlace.Event, Priority = 7, Colour = "plum", FeatureSprite = "Art/flag-world", TitleText = Title,
            Face = () => Boards.ShownBoard == COUNTRY ? "Art/" + CountryLBPopup.Own.icon : "Art/podium",
            IsThere = () => Boards.IsEligibleToShowLeaderboardUI() && !Boards.IsLevelLocked() && State != LbState.LOADING, Note = Note,
            SecondsLeft = () => Math.Max(0, SecondsLeft), News = Moved, OnCardClick = Open,
        },
        LobbyEntries.Locked(Entry, "Art/podium", Title,
            () => UnlockLevel, () => Boards.IsEligibleToShowLeaderboardUI() && Boards.IsLevelLocked(),
            () => ActionShowLeagueLockedPopup.Create(UnlockLevel, Season?.GetRewardFor(1) ?? 0, Boards.ShownBoard).RunAction()),
    ];

    /// <summary>
    /// IsLevelLocked holds while either season asks for more than the player's level, so the higher
    /// one counts: levels 5 and 8 give 8. A missing season counts as 0.
    /// </summary>
    private static int UnlockLevel =>
        Math.Max(Boards.CountryLeaderboardConfig?.EligiblePlayerLevel ?? 0, Boards.FriendLeaderboardConfig?.EligiblePlayerLevel ?? 0);

    /// <summary>
    /// In cooldown this counts to the start of the next season, otherwise to the end of scoring.
    /// Whole seconds only: 90,500 ms give 90. No season gives 0; a time that has passed can give
    /// less, which the lobby entry raises to 0.
    /// </summary>
    private static long SecondsLeft =>
        (State is LbState.COOLDOWN_ASSIGNED or LbState.COOLDOWN_UNASSIGNED ? Season?.GetTimeLeftForEventEnd() : Season?.GetTimeLeftForCooldown()) / 1000 ?? 0;

    /// <summary>The player's place, as long as it can change.</summary>
    private static string Note() => State switch
    {
        LbState.RUNNING => LanguageManager.Instance.GetText("LEAGUE_PLACE", ("RANK", $"{Boards.GetMyPlayerInfo(Boards.ShownBoard)?.Rank}")),
        LbState.UNASSIGNED => LanguageManager.Instance.GetText("LB_UNRANKED_TOKEN"),
        _ => "",
    };

    /// <summary>Tells the player that they have come up, or were passed.</summary>
    private static LobbyNews? Moved() => Boards.Moved is (not 0 and var places, var rank)
        ? new($"leaderboard_{rank}", places < 0 ? "LB_CLIMBED" : "LB_FELL")
        {
            Args = new() { ["NUM"] = $"{Math.Abs(places)}" }, OnShowAction = Boards.OnMoveTold,
        }
        : null;

    /// <summary>
    /// The fetch isn't awaited: the popup is built from the boards at hand, and the answer is
    /// announced later through Changed.
    /// </summary>
    private static void Open()
    {
        TW.StatsController.CountV2("button", 1, "league_button");
        Boards.FetchLeaderboardData();
        PopupController.Instance.ShowPopup(Boards.GetLeaguesPopup(Boards.ShownBoard));
    }

    /// <summary>
    /// A missing list counts as empty and makes the player eligible for neither board.
    /// </summary>
    public override void OnLogin(UserGetResponse answer) => Boards.SetLeaderboardEligibility(answer.user.Part<LeaderboardLogin>().availableLBTypes ?? []);
    /// <summary>
    /// Needs the eligibility from OnLogin: a board without it gets no time for its next sync.
    /// </summary>
    public override void OnExtendedLogin(UserGetExtendedResponse answer) => Boards.SetLeaderboardData(answer.Part<LeaderboardNews>());
    public override void OnLobby(LobbyComponent lobby) => Boards.FetchLeaderboardData();

    /// <summary>Asks for the boards again: opened chests may count.</summary>
    public override void OnGranted(DuzuRewards rewards) => Boards.CheckAndFetchForChests();
}
