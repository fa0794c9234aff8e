/*
 * Brings the race event into the lobby: as entries for its different states, as short news, and as
 * popups that open by themselves. Everything is read from RaceEventController through lambdas and
 * properties when it is needed, so nothing here has to be updated when the event changes. The
 * entries' conditions decide which of them appear, and the two auto-show classes decide by CanShow
 * whether their popup is due.
 */
namespace Duzu;

public static partial class LobbyEntries
{
    private static RaceEventController Race => RaceEventController.Instance;

    /// <summary>
    /// The badge appears only for a finished race that brings a reward. Progress is a share and the
    /// target: 30 points of 120 give 0.25, and the cast to float keeps the division from dropping
    /// the fraction. Between two races the share is 0.
    /// </summary>
    public static readonly LobbyEntry RaceEvent = new()
    {
        Name = "race_event", Place = LobbyPlace.Event, Priority = 9, Colour = "teal", Picture = "Art/race-event", Token = "RACE_EVENT",
        IsThere = () => Race.IsRaceEventActive, SecondsLeft = () => Race.SecondsLeft, Badge = () => Race.Event.result is { reward.Exists: true } ? 1 : 0,
        Progress = () => Race.Me is { } me ? ((float)me.CurrentPoints / Race.Event.target, Race.Event.target) : (0, Race.Event.target),
        News = TellOfRace, Open = RaceEventController.ShowPopup,
    };

    /// <summary>Only what is so at this moment.</summary>
    private static LobbyNews? TellOfRace()
    {
        // The cases go by urgency and the first one wins: a finished race, one not yet joined,
        // being overtaken, then the last stretch. The first argument tells one piece of news from
        // another, so it carries the race and what makes the case distinct.
        var race = Race.Event;
        if (race.result is { } result) return new($"race_{result.raceId}_over", "RACE_OVER");
        if (Race.Me is not { } me) return new($"race_{race.id}", "RACE_NEWS") { SecondsLeft = () => Race.SecondsLeft };
        // Holds the other player and the points the player had at the last look, so being
        // overtaken by somebody else, or again after further progress, makes a different key.
        if (Race.OvertakenBy is { } other) return new($"race_{race.raceId}_{other.Pid}_{DuzuCache.RaceSeen.playerProgress[me.Pid]}", "RACE_OVERTAKEN") { Args = new() { ["NAME"] = Label.Quote(other.Name) } };
        // With a target of 100, 80 points are past the 70 percent mark and the text names the 20
        // still missing; 50 points give no news.
        return !RaceEventController.IsLastStretch(me.CurrentPoints, race.target) ? null
            : new($"race_{race.raceId}_last_stretch", "RACE_LAST_STRETCH") { Args = new() { ["NUM"] = $"{race.target - me.CurrentPoints}" } };
    }

    /// <summary>Newcomers find it among all events, with the games that open it.</summary>
    public static readonly LobbyEntry LockedRace = new()
    {
        Name = "race_event_locked", Place = LobbyPlace.Hub, Picture = "Art/race-event", Token = "RACE_EVENT", IsThere = () => Race.IsLocked,
        Note = () => LanguageManager.Instance.GetText("RACE_AFTER_GAMES", RaceGames), Open = () => Toast.Show("RACE_AFTER_GAMES", RaceGames),
    };

    /// <summary>
    /// Built anew on each read, so the number of games follows the present event.
    /// </summary>
    private static Dictionary<string, string> RaceGames => new() { ["NUM"] = $"{Race.Event.games}" };

    public static readonly LobbyEntry NextRace = new()
    {
        Name = "race_event_soon", Place = LobbyPlace.Hub, Picture = "Art/race-event", Token = "RACE_EVENT", IsThere = () => Race.IsAnnounced,
        Note = () => LanguageManager.Instance.GetText("START_TIMER_TOKEN", new Dictionary<string, string> { ["NUM"] = Utils.FormatOneTime(Race.SecondsToNext) }),
        Open = () => ActionShowPopup.Create(POPUPS.RACE_EVENT_INFO).RunAction(),
    };

    /// <summary>Whoever has flown all levels.</summary>
    public static readonly LobbyEntry FinishedRace = new()
    {
        Name = "race_event_done", Place = LobbyPlace.Hub, Picture = "Art/race-event", Token = "RACE_EVENT", IsThere = () => Race.HasCompletedAll,
        Note = () => LanguageManager.Instance.GetText("DONE_TOKEN"), Open = () => Toast.Show("RACE_ALL_DONE"),
    };
}

/// <summary>The race shows itself when it's over for the player, or when somebody has come much further since they last looked.</summary>
public sealed class RaceLobbyAutoShow : ILobbyAutoShow
{
    private static RaceEventInfo Race => RaceEventController.Instance.Event;

    public int GetPopUpId() => POPUPS.RACE_EVENT;
    public int GetPriority() => 320;
    /// <summary>
    /// A race that ended without a reward still shows itself through CanShow, but doesn't count as
    /// earned.
    /// </summary>
    public bool IsEarned => Race.result is { reward.Exists: true };

    /// <summary>
    /// A finished race is always shown. Otherwise one racer's gain since the last look must reach
    /// the event's threshold: from 10 to 45 points is 35, enough for a threshold of 30. What was
    /// seen of another race doesn't count, so there, as for a racer not seen before, the gain is
    /// measured from 0.
    /// </summary>
    public bool CanShow() => Race.result != null || DuzuCache.RaceSeen is var seen && Race.racers.Any(racer =>
        racer.CurrentPoints - (seen.raceId == Race.raceId ? seen.playerProgress.GetValueOrDefault(racer.Pid) : 0) >= Race.OpenPopupAfterDeltaProgress);

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);
    public void OnShowComplete(bool shown) { }
}

/// <summary>Whoever could race is asked now and then, until they have seen the invitation.</summary>
public sealed class RacePromoLobbyAutoShow : ILobbyAutoShow
{
    private int visits_;

    private static RaceEventInfo Race => RaceEventController.Instance.Event;

    public int GetPopUpId() => POPUPS.RACE_EVENT_PROMO;
    public int GetPriority() => 290;

    /// <summary>
    /// The visit is counted last, so only calls that pass the other tests count. With a value of 3,
    /// the 1st, 4th and 7th of them show the popup. Calling this has an effect, so an extra call
    /// would shift the rhythm. The test for more than 0 also keeps the remainder from dividing by
    /// zero.
    /// </summary>
    public bool CanShow() => Race is { state: FeatureUserState.USER_PAUSED, result: null, OpenPromoPopupAfterGames: > 0 } && DuzuCache.RaceIntroSeen != RaceEventController.IntroOf(Race) && visits_++ % Race.OpenPromoPopupAfterGames == 0;

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);
    public void OnShowComplete(bool shown) { }
}
