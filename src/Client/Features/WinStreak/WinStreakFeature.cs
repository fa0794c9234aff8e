/*
 * Hooks the event of wins in a row into the lobby, its announcements and the game. Rows registers
 * the controller with its card, promo screen, announcement and reward source, and the overrides
 * below answer the lobby, the start of a game, its result and leaving it. Most questions go
 * through StreakService to whoever handles the streak; points, time left and opening come straight
 * from StreakEventController.
 */
using Vantor;

namespace Duzu;

/// <summary>The event of wins in a row. The streak of good moves within a game is another thing.</summary>
public sealed class WinStreakFeature : Feature
{
    private static StreakEventController Streaks => StreakEventController.Instance;
    private static StreakService Service => StreakService.Instance;
    private static StreakEventViewData Event => Streaks.Event;

    /// <summary>
    /// The lambdas look up controller and event anew at each call, while method groups such as
    /// Service.CanShowStreakPopup keep the service found when the rows are built. The reward source
    /// skips claimed milestones, so they must stand in the order of claiming: with 2 of 5 claimed,
    /// the last 3 are searched.
    /// </summary>
    public override IEnumerable<object> Rows =>
    [
        new VantorFeatureEntry<StreakEventController> { featureId = FEATURE_URI.Streak, featureName = FEATURE_NAME.Streak, UITitle = "STREAK_EVENT_TOKEN" },
        new EventHubUI
        {
            Name = "win_streak", Place = LobbyPlace.Event, Priority = 8, Colour = "berry", FeatureSprite = "Art/torch", TitleText = "STREAK_EVENT_TOKEN",
            IsThere = Service.CanShowStreakPopup, SecondsLeft = () => Streaks.SecondsLeft, Feature = DuzuFeature.STREAK_EVENT,
            Badge = () => Event.RedDotActive ? 1 : 0,
            GetCardProgress = Service.GetCurrentMilestoneMeta, RankText = () => $"<sprite name=\"torch-flame\"> {Event.currPoint}",
            News = () => Event.currPoint == 0
                ? new($"win_streak_{Streaks.GetIdWithSeason()}", "STREAK_NEWS") { SecondsLeft = () => Streaks.SecondsLeft }
                : null,
            OnCardClick = () =>
            {
                Streaks.Open();
                TW.StatsController.CountV2("button", 1, "streak_event", EventHubController.HasHub ? "event_hub" : "lobby", "open");
            },
        },
        new PromoScreen("winstreak", () => Service.CanShowStreakPopup(), Service.HandleDeepLink),
        Announcements.Of("win_streak_soon", () => StreakEventController.Instance, "Art/torch", "STREAK_EVENT_TOKEN", "STREAK_INFO"),
        // Items can be won with the milestones that the player hasn't reached yet.
        new GivesRewards(DuzuFeature.STREAK_EVENT, (type, id) =>
            StreakEventController.Instance is { IsStreakEventActive: true } streaks
                ? RewardSources.Among(streaks.Event.milestones.Skip(streaks.Event.claimed).Select(milestone => milestone.Reward), type, id,
                    new("Art/torch", "STREAK_EVENT_TOKEN", ActionShowStreakPopup.Create(RewardSources.FromItem(type, id)).RunAction))
                : null),
    ];

    public override void OnLobby(LobbyComponent lobby)
    {
        if (Streaks.IsStreakEventActive)
            TW.StatsController.CountV2("debug", 1, "streak_icon_visibility", EventHubController.HasHub ? "event_hub_registered" : "lobby");
    }

    /// <summary>
    /// Asks the controller directly, as IStreakEventHandler has no such question.
    /// </summary>
    public override Task<bool> AskBeforeGame(RuleType rule, GameType type, long bet) => Streaks.AskBeforeGame(rule, type, bet);

    /// <summary>Lets the streak delay a game's result.</summary>
    public override void OnSettled(UserGetResponse answer) => GameController.Instance.HoldResultWhile(Service.HasBlockedGameScene);
    /// <summary>
    /// The handler gets leave as its onLoseStreak; false means that nothing is at stake.
    /// </summary>
    public override bool WarnWhoLeaves(Action leave) => Service.OnUserGameLeave(leave);
}
