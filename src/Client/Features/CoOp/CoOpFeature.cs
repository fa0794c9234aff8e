using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>An event for some days: friends turn a wheel together, and what they build grows.</summary>
public sealed class CoOpFeature : Feature
{
    /// <summary>In the lobby.</summary>
    internal const string Entry = "coop";
    /// <summary>The key of a link into somebody's team.</summary>
    internal const string Link = "coop";

    private static CoOpController CoOp => CoOpController.Instance;

    public override IEnumerable<object> Rows =>
    [
        new LinkRoute(CoOpFeature.Link, (data, _) => CoOpController.Instance.SetDeepLinkData(data)) { NeedsLobby = true },
        new VantorFeatureEntry<GlobalTeamController> { featureId = FEATURE_URI.GlobalTeam, featureName = "team" },
        new EventHubUI
        {
            Name = Entry, Place = LobbyPlace.Event, Priority = 11, Colour = "teal", FeatureSprite = "Art/team", TitleText = "EVENTHUB_COOP", Feature = DuzuFeature.CO_OP_EVENT,
            Face = () => CoOp.Base.LobbyArt, Title = () => CoOp.Theme.TitleToken, IsThere = () => CoOp.IsThere, SecondsLeft = () => CoOp.SecondsLeft,
            Badge = () => CoOp.GetUnSeenInvitesCount() + (CoOp.HasUnseenProgress || CoOp.HasUncollectedReward() ? 1 : 0),
            GetCardProgress = () => CoOp.HasBegun ? CoOp.GetCardProgress() : null, Note = () => IsCompleted ? LanguageManager.Instance.GetText("COOP_COMPLETED") : LobbyCard.TimeText(CoOp.SecondsLeft),
            News = () => CoOp.HasUncollectedReward() ? new EventHubTaskTryMeta($"coop_reward_{CoOp.GetFeatureIdWithSeason()}_{DuzuCache.GetCoOpEventCRI()}", "EVENT_REWARD_WAITS")
                : CanShowCoopEventLiveSlide ? new LobbyNews("coop_live", "COOP_RULE_TURN") { SecondsLeft = () => CoOp.SecondsLeft, OnShowAction = SaveShownTaskTray }
                : CoOp.State <= TournamentState.TOURNAMENT_STARTED && CoOp.GetTeammatesCount() < CoOp.GetMaxTeamSize() ? new LobbyNews($"coop_{CoOp.GetCurrentEventUniqueKey()}", "COOP_NEWS") : null,
            OnCardClick = OnButtonClicked,
        },
        new AtTable<TaskProgressNotificationPacket>(ShowCurrency),
        // A milestone that the team hasn't reached yet brings it.
        new GivesRewards(DuzuFeature.CO_OP_EVENT, (type, id) => CoOpController.Instance is { IsThere: true, Config: { } config } coOp
            && config.GetMilestoneTargets().Any(target => target > coOp.EventProgress && RewardSources.Holds(config.GetRewardsForMilestone(target), type, id)) ? new("Art/team", "EVENTHUB_COOP", () => coOp.OpenCoOpEventPopup("source")) : null),
    ];

    /// <summary>All is done and seen.</summary>
    private static bool IsCompleted => CoOp is { State: TournamentState.USER_COMPLETED, HasUnseenProgress: false };
    private static bool CanShowCoopEventLiveSlide => CoOp.State is >= TournamentState.TOURNAMENT_STARTED and <= TournamentState.TOURNAMENT_END && !DuzuCache.CoopEventLiveSlider;

    private static void SaveShownTaskTray() => DuzuCache.CoopEventLiveSlider = true;

    private static void OnButtonClicked()
    {
        var (state, time) = GetStateAndTimeForStats();
        TW.StatsController.CountV2("button", 1, "lobby_enter_vantor", state, time, CoOp.GetTeam()?.TeamId ?? "", CoOp.Config?.EventUniqueId ?? "");
        CoOp.OpenCoOpEventPopup("lobby_button");
    }

    private static (string State, string Time) GetStateAndTimeForStats() =>
        CoOp.State == TournamentState.USER_COMPLETED ? ("completed_event", "0") : (CoOp.HasBegun ? "active_event" : "promo_event", LobbyCard.TimeText(CoOp.SecondsLeft));

    private static void ShowCurrency(TaskProgressNotificationPacket news)
    {
        if (news.pid != CoOpController.Me || news.Progress.coOpCurrencyProgress?.GetValueOrDefault(CoOpController.EventType)?.Values.Sum(won => won.progress) is not (> 0 and var won)) return;
        GameGratification.Init(GameGratificationType.CO_OP_CURRENCY, CoOp.Base.CurrencyArt, $"+{won}");
    }

    /// <summary>A game may have changed how the team stands.</summary>
    public override void OnLobby(LobbyComponent lobby)
    {
        if (SceneController.Instance.IsLastScene("Game")) GlobalTeamController.Instance.HandleTeamUpdateOnEventTrigger();
    }

    public override int ResultOrder => 5;

    public override IEnumerator? Show(FinishedGame game) => game.MyRank == 1 && !GameController.Instance.IsOffline() && CoOp.ShouldShowCoOpEventInResultScreen() ? ShowCard(game) : null;

    private static IEnumerator ShowCard(FinishedGame game)
    {
        if (game.Cards == 0 && game.Result.RewardsMeta.Count <= 2) game.AddCard("Widgets/CoOpEventResultScreen");
        yield break;
    }
}
