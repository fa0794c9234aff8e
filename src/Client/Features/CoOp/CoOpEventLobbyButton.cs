/*
 * Feeds the event's card in the lobby and counts when it is shown or pressed. The card holds
 * functions instead of values, so its face, texts and dots are read from CoOpController at each
 * call and need no refresh here. Both counters take the event's phase and remaining time from one
 * method. The only thing stored here is the cached mark that the live news has been shown.
 */
namespace Duzu;

/// <summary>The event's card in the lobby, and the news that the lobby tells of the event.</summary>
internal static class CoOpEventLobbyButton
{
    private static CoOpController CoOp => CoOpController.Instance;

    /// <summary>
    /// News takes the first that applies: a waiting reward, the live news, then the call for
    /// teammates. Showing the live news sets its mark, so a running event with free seats moves on
    /// to that call. Unseen progress alone brings the red dot, while unseen invitations count only
    /// until completion.
    /// </summary>
    public static EventHubUI Card { get; } = new()
    {
        Name = CoOpFeature.Entry, Place = LobbyPlace.Event, Priority = 11, Colour = "teal", FeatureSprite = "Art/team", TitleText = "EVENTHUB_COOP",
        Feature = DuzuFeature.CO_OP_EVENT,
        Face = () => CoOp.Base.LobbyArt, Title = () => CoOp.Theme.TitleToken, IsThere = () => CoOp.IsThere, SecondsLeft = () => CoOp.SecondsLeft,
        Badge = () => CoOp.HasUncollectedReward() ? 1 : 0,
        CanShowRedDot = () => CoOp.HasUnseenProgress || !IsCompleted && CoOp.GetUnSeenInvitesCount() > 0,
        GetCardProgress = () => CoOp.HasBegun ? CoOp.GetCardProgress() : null,
        Note = () => IsCompleted ? LanguageManager.Instance.GetText("COOP_COMPLETED") : LobbyCard.TimeText(CoOp.SecondsLeft),
        News = () => canShowTaskSlider
            ? new EventHubTaskTryMeta($"coop_reward_{CoOp.GetFeatureIdWithSeason()}_{DuzuCache.GetCoOpEventCRI()}", "EVENT_REWARD_WAITS")
            : CanShowCoopEventLiveSlide
                ? new LobbyNews("coop_live", "COOP_RULE_TURN") { SecondsLeft = () => CoOp.SecondsLeft, OnShowAction = SaveShownTaskTray }
            : CanShowInviteSlider ? new LobbyNews($"coop_{CoOp.GetCurrentEventUniqueKey()}", "COOP_NEWS") : null,
        OnCardClick = OnButtonClicked,
    };

    /// <summary>Whether the team has reached all milestones, and the player has seen it.</summary>
    private static bool IsCompleted => CoOp is { State: TournamentState.USER_COMPLETED, HasUnseenProgress: false };
    private static bool canShowTaskSlider => CoOp.HasUncollectedReward();
    private static bool CanShowCoopEventLiveSlide =>
        CoOp.State is >= TournamentState.TOURNAMENT_STARTED and <= TournamentState.TOURNAMENT_END && !DuzuCache.CoopEventLiveSlider;
    /// <summary>
    /// With 2 of 4 seats taken this holds before and during the event; without a team both counts
    /// are 0, which rules it out.
    /// </summary>
    private static bool CanShowInviteSlider => CoOp.State <= TournamentState.TOURNAMENT_STARTED && CoOp.GetTeammatesCount() < CoOp.GetMaxTeamSize();

    private static void SaveShownTaskTray() => DuzuCache.CoopEventLiveSlider = true;

    private static void OnButtonClicked()
    {
        new CoOpEventPopupOpener("lobby_button").LoadAndOpenPopup();
        var (state, time) = GetStateAndTimeForStats();
        TW.StatsController.CountV2("button", 1, "lobby_enter_vantor", state, time, CoOp.GetTeam()?.TeamId ?? "", CoOp.Config?.EventUniqueId ?? "");
    }

    /// <param name="source">The reason why the card is shown now.</param>
    public static void CountShown(string source)
    {
        var (state, time) = GetStateAndTimeForStats();
        TW.StatsController.CountV2("button_state", 1, "lobby_show_vantor", $"{state},{time}", source, CoOp.GetTeam()?.TeamId ?? "",
            CoOp.Config?.EventUniqueId ?? "");
    }

    /// <summary>
    /// The clock decides before the state, so a team that finishes early still counts as
    /// active_event until EndTime. With StartTime 1000 and EndTime 5000, second 2000 gives
    /// active_event with 3000 seconds left.
    /// </summary>
    private static (string State, string Time) GetStateAndTimeForStats()
    {
        var now = Vantor.VantorController.SecondsNow;
        if (CoOp.Config is { } config && config.PublishTime < now && now < config.StartTime)
            return ("promo_event", Utils.FormatTwoTime(config.StartTime - now));
        if (CoOp.Config is { } running && running.StartTime < now && now < running.EndTime) return ("active_event", Utils.FormatTwoTime(running.EndTime - now));
        return (CoOp.State == TournamentState.USER_COMPLETED ? "completed_event" : "", "0");
    }
}
