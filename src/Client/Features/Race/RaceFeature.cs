/*
 * Presents the race in the lobby and holds no race state itself: all of it is read from
 * RaceEventController, RaceLevelController and RaceEventService. RaceFeature declares the entries,
 * whose delegates are asked for the current state, and TellOfRace picks one piece of news for the
 * main entry. The two auto-show classes decide whether a popup opens unasked. One needs the intro
 * seen and the other needs it unseen, so their conditions never hold together.
 */
using Vantor;

namespace Duzu;

/// <summary>An event for some days: some players race to a finish by what their games bring, and the first ones win.</summary>
public sealed class RaceFeature : Feature
{
    private static RaceEventController Live => RaceEventController.Instance;
    private static RaceLevelController Race => RaceLevelController.Instance;
    private static RaceEventService Service => RaceEventService.Instance;
    private static Dictionary<string, string> Games => new() { ["NUM"] = $"{Live.Games}" };

    /// <summary>
    /// Lambdas look up Race and Live only when called, but method groups such as
    /// Service.CanShowRaceEventPopup bind the service as soon as Rows is read.
    /// </summary>
    public override IEnumerable<object> Rows =>
    [
        new VantorFeatureEntry<RaceEventController>
        {
            featureId = FEATURE_URI.MINIRACE, featureName = FEATURE_NAME.MINIRACE, UITitle = "RACE_EVENT", showCaseValue = CHEST_TYPE.COLLECTIBLE_CHEST,
        },
        new EventHubUI
        {
            Name = "race_event", Place = LobbyPlace.Event, Priority = 9, Colour = "teal", FeatureSprite = "Art/race-event", TitleText = "RACE_EVENT",
            Face = () => Race.Assets.ArtOf("raceEventLobbyButton") ?? "Art/race-event", IsThere = Service.CanShowRaceEventPopup,
            SecondsLeft = () => Live.EventSecondsLeft, Feature = DuzuFeature.RACE_EVENT,
            Badge = () => Race.Event.result is { reward.Length: > 0 } ? 1 : 0, CanShowRedDot = () => Race.canShowRedDot(),
            GetCardProgress = Service.GetCurrentMilestoneMeta,
            RankText = () => Service.GetSelfRank() is > 0 and var rank ? $"#{rank}" : "", News = TellOfRace,
            OnCardClick = () => Race.OnEventHubRaceButtonClicked(),
        },
        // Newcomers find it among all events, with the games that open it.
        new EventHubUI
        {
            Name = "race_event_locked", Place = LobbyPlace.Hub, FeatureSprite = "Art/race-event", TitleText = "RACE_EVENT", IsThere = () => Live.IsLocked,
            Lock = () => LanguageManager.Instance.GetText("RACE_GAMES", Games), OnCardClick = () => Toast.Show("RACE_AFTER_GAMES", Games),
        },
        new PromoScreen("raceevent", () => Service.CanShowRaceEventPopup(), Service.HandleDeepLink),
        Announcements.Of("race_event_soon", () => RaceEventController.Instance, "Art/race-event", "RACE_EVENT", "RACE_SOON"),
        // Whoever has flown all levels.
        new EventHubUI
        {
            Name = "race_event_done", Place = LobbyPlace.Hub, FeatureSprite = "Art/race-event", TitleText = "RACE_EVENT", IsThere = () => Live.HasCompletedAll,
            Lock = () => LanguageManager.Instance.GetText("DONE_TOKEN"), OnCardClick = () => Toast.Show("RACE_ALL_DONE"),
        },
    ];

    public override void OnLobby(LobbyComponent lobby)
    {
        if (Service.CanShowRaceEventPopup()) TW.StatsController.CountV2("debug", 1, "race_icon_visibility", "event_hub_registered");
    }

    /// <summary>The race's latest news for the lobby; null when there is none.</summary>
    private static LobbyNews? TellOfRace()
    {
        var race = Race.Event;
        // The result goes first because the player can still be among the racers of a race that is
        // over, and the checks below would then report on it.
        if (race.result is { } result) return new($"race_{race.seasonId}_over", "RACE_OVER");
        if (Race.Me is not { } me) return new($"race_{Live.GetIdWithSeason()}", "RACE_NEWS") { SecondsLeft = () => Live.EventSecondsLeft };
        // Seen 2nd and now 3rd, the player hears of the racer seen 3rd who is now 2nd. Once
        // OnRankOrderChanged stores the new places, this no longer matches.
        if (Race.OvertakenBy is { } other)
            return new($"race_{race.seasonId}_{other.Pid}_{me.CachedProgress}", "RACE_OVERTAKEN") { Args = new() { ["NAME"] = Label.Quote(other.Name) } };
        // Begins at 0.7 of the way: with a target of 100 and 80 points, NUM is 20. A target of 0
        // gives no news.
        return !RaceLevelController.IsLastStretch(me.CurrentPoints, race.target) ? null
            : new($"race_{race.seasonId}_last_stretch", "RACE_LAST_STRETCH") { Args = new() { ["NUM"] = $"{race.target - me.CurrentPoints}" } };
    }
}

/// <summary>Shows the race by itself when somebody has come much further since the player last looked.</summary>
public sealed class RaceLobbyAutoShow : ILobbyAutoShow
{
    private static RaceLevelController Race => RaceLevelController.Instance;

    public int GetPopUpId() => POPUPS.RACE_EVENT_POPUP;
    public int GetPriority() => 320;
    /// <summary>
    /// With a gap of 30 and a racer last seen at 40, 70 points suffice; fewer do only if they reach
    /// the finish. The player's own progress counts too.
    /// </summary>
    public bool CanShow() => Race.Event.result == null && Race.HasSeenIntro() && (Race.HasAnyPlayerProgressedPastCache() || Race.HasAnyPlayerCrossedFinish());

    public void OnShowComplete(bool shown)
    {
        if (shown) Race.CountAutoOpen("raceEvent_popup");
    }
}

/// <summary>Invites whoever could race now and then, until they have begun.</summary>
public sealed class RacePromoLobbyAutoShow : ILobbyAutoShow
{
    private static RaceLevelController Race => RaceLevelController.Instance;

    public int GetPopUpId() => POPUPS.RACE_EVENT_PROMO_POPUP;
    public int GetPriority() => 290;

    /// <summary>
    /// A new level invites until the promo popup has been shown. After that, a
    /// PromoPopupOpenPostGameEnd of 3 lets visits 1, 4 and 7 invite, until MarkIntroSeen ends it.
    /// </summary>
    public bool CanShow() => Race.IsIntroDue;

    public void OnShowComplete(bool shown)
    {
        if (shown) Race.CountAutoOpen("promp_popup");
    }
}
