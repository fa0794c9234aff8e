using Vantor;

namespace Duzu;

/// <summary>An event for some days: some players race to a finish by what their games bring, and the first ones win.</summary>
public sealed class RaceFeature : Feature
{
    private static RaceEventController Race => RaceEventController.Instance;
    private static Dictionary<string, string> Games => new() { ["NUM"] = $"{Race.Games}" };

    public override IEnumerable<object> Rows =>
    [
        new VantorFeatureEntry<RaceEventController> { featureId = FEATURE_URI.MINIRACE, featureName = FEATURE_NAME.MINIRACE, UITitle = "RACE_EVENT" },
        new EventHubUI
        {
            Name = "race_event", Place = LobbyPlace.Event, Priority = 9, Colour = "teal", FeatureSprite = "Art/race-event", TitleText = "RACE_EVENT",
            Face = () => Race.Assets.ArtOf("raceEventLobbyButton") ?? "Art/race-event", IsThere = () => Race.IsRaceEventActive, SecondsLeft = () => Race.EventSecondsLeft, Badge = () => Race.Event.result is { reward.Length: > 0 } ? 1 : 0,
            GetCardProgress = () => Race.GetCurrentMilestoneMeta(),
            RankText = () => Race.GetSelfRank() is > 0 and var rank ? $"#{rank}" : "", News = TellOfRace,
            OnCardClick = () => Race.OnEventHubRaceButtonClicked(),
        },
        // Newcomers find it among all events, with the games that open it.
        new EventHubUI
        {
            Name = "race_event_locked", Place = LobbyPlace.Hub, FeatureSprite = "Art/race-event", TitleText = "RACE_EVENT", IsThere = () => Race.IsLocked,
            Note = () => LanguageManager.Instance.GetText("RACE_AFTER_GAMES", Games), OnCardClick = () => Toast.Show("RACE_AFTER_GAMES", Games),
        },
        Announcements.Of("race_event_soon", () => RaceEventController.Instance, "Art/race-event", "RACE_EVENT", "RACE_RULE_COMPUTER"),
        // Whoever has flown all levels.
        new EventHubUI
        {
            Name = "race_event_done", Place = LobbyPlace.Hub, FeatureSprite = "Art/race-event", TitleText = "RACE_EVENT", IsThere = () => Race.HasCompletedAll,
            Note = () => LanguageManager.Instance.GetText("DONE_TOKEN"), OnCardClick = () => Toast.Show("RACE_ALL_DONE"),
        },
    ];

    public override void OnLobby(LobbyComponent lobby)
    {
        if (Race.IsRaceEventActive) TW.StatsController.CountV2("debug", 1, "race_icon_visibility", "event_hub_registered");
    }

    /// <summary>Only what is so at this moment.</summary>
    private static LobbyNews? TellOfRace()
    {
        var race = Race.Event;
        if (race.result is { } result) return new($"race_{race.seasonId}_over", "RACE_OVER");
        if (Race.Me is not { } me) return new($"race_{Race.GetIdWithSeason()}", "RACE_NEWS") { SecondsLeft = () => Race.EventSecondsLeft };
        if (Race.OvertakenBy is { } other) return new($"race_{race.seasonId}_{other.Pid}_{me.CachedProgress}", "RACE_OVERTAKEN") { Args = new() { ["NAME"] = Label.Quote(other.Name) } };
        return !RaceEventController.IsLastStretch(me.CurrentPoints, race.target) ? null
            : new($"race_{race.seasonId}_last_stretch", "RACE_LAST_STRETCH") { Args = new() { ["NUM"] = $"{race.target - me.CurrentPoints}" } };
    }
}

/// <summary>The race shows itself when somebody has come much further since the player last looked.</summary>
public sealed class RaceLobbyAutoShow : ILobbyAutoShow
{
    private static RaceEventController Controller => RaceEventController.Instance;
    private static RaceEventViewData Race => Controller.Event;

    public int GetPopUpId() => POPUPS.RACE_EVENT_POPUP;
    public int GetPriority() => 320;
    public bool CanShow() => Race.result == null && Controller.HasSeenIntro && (Controller.LevelController.HasAnyPlayerProgressedPastCache(Race) || Controller.LevelController.HasAnyPlayerCrossedFinish(Race));

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        if (shown) Controller.CountAutoOpen("raceEvent_popup");
    }
}

/// <summary>Whoever could race is asked now and then, until they have begun.</summary>
public sealed class RacePromoLobbyAutoShow : ILobbyAutoShow
{
    private static RaceEventController Race => RaceEventController.Instance;

    public int GetPopUpId() => POPUPS.RACE_EVENT_PROMO_POPUP;
    public int GetPriority() => 290;

    public bool CanShow() => Race is { IsRaceEventActive: true, HasSeenIntro: false, Event: { result: null, rules.OpenPromoPopupAfterGames: > 0 and var every } } && (Race.GameExitCount - 1) % every == 0;

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        if (shown) Race.CountAutoOpen("promp_popup");
    }
}
