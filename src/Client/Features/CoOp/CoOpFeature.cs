using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>An event for some days: friends turn a wheel together, and what they build grows.</summary>
public sealed class CoOpFeature : Feature
{
    /// <summary>The name of the event's entry in the lobby.</summary>
    internal const string Entry = "coop";
    /// <summary>The key of a link into somebody's team.</summary>
    internal const string Link = "coop";
    /// <summary>The number by which all copies of the game know the event's sealed links.</summary>
    internal const int SealedAs = 38;

    private static CoOpController CoOp => CoOpController.Instance;

    public override IEnumerable<object> Rows =>
    [
        new LinkRoute(CoOpFeature.Link, (data, _) => CoOpController.Instance.SetDeepLinkData(data)) { NeedsLobby = true },
        new SecureLink(SealedAs, Link),
        new VantorFeatureEntry<GlobalTeamController> { featureId = FEATURE_URI.GlobalTeam, featureName = "team" },
        CoOpEventLobbyButton.Card,
        // Teammates' reminders name it so.
        new PromoScreen("coopevent", static () => true, () => CoOpController.Instance.SetAutoOpen()),
        new AtTable<TaskProgressNotificationPacket>(ShowCurrency),
        // Items can be won with the milestones that the team hasn't reached yet.
        new GivesRewards(DuzuFeature.CO_OP_EVENT, (type, id) => CoOpController.Instance is { IsThere: true, Config: { } config } coOp
            ? RewardSources.Among(config.GetMilestoneTargets().Where(target => target > coOp.EventProgress).Select(config.GetRewardsForMilestone), type, id,
                new("Art/team", "EVENTHUB_COOP", () => new CoOpEventPopupOpener(RewardSources.FromItem(type, id)).LoadAndOpenPopup()))
            : null),
    ];

    private static void ShowCurrency(TaskProgressNotificationPacket news)
    {
        if (news.pid != CoOpController.Me
            || news.Progress.coOpCurrencyProgress?.GetValueOrDefault(CoOpController.EventType)?.Values.Sum(won => won.progress) is not (> 0 and var won))
            return;
        GameGratification.Init(GameGratificationType.CO_OP_CURRENCY, CoOp.Base.CurrencyArt, $"+{won}");
    }

    /// <summary>Asks how the team stands: a game may have changed it.</summary>
    public override void OnLobby(LobbyComponent lobby)
    {
        if (SceneController.Instance.IsLastScene("Game")) GlobalTeamController.Instance.HandleTeamUpdateOnEventTrigger();
    }

    public override IEnumerator? Show(FinishedGame game) =>
        game.MyRank == 1 && !GameController.Instance.IsOffline() && !GameController.Instance.isTournamentRoom() && CoOp.ShouldShowCoOpEventInResultScreen()
            ? ShowCard(game)
            : null;

    private static IEnumerator ShowCard(FinishedGame game)
    {
        game.Offer(new(20, "Widgets/CoOpEventResultScreen"));
        yield break;
    }
}
