/*
 * Shows the result of a finished race and claims its reward. Opening copies the result out of the
 * controller and picks trophy, texts and cards from it; collecting sends that race's id to the
 * server, passes the answer back to the controller and, if a race is active, queues its popup.
 */
using Vantor;

namespace Duzu;

/// <summary>How a race has ended for the player: the cup of their place, and what it brings. Then the next race waits.</summary>
public sealed class RaceEndResultPopup : PopupBase, IPopupEnable
{
    [Bound] private Picture Trophy = null!;
    [Bound] private Label subHeaderText1 = null!, subHeaderText2 = null!;
    [Bound] private RewardCards Cards = null!;
    [Bound] private Button CollectButton = null!;
    private RaceResult result_ = new();

    private static RaceEventController Race => RaceEventController.Instance;

    public void OnPopupEnable()
    {
        // Held for as long as the popup is open, so that the claim names the race shown even if
        // the controller's event changes. Without a result, an empty one counts as not won.
        result_ = Race.Event.result ?? new();
        var hasWon = result_.reward.Exists;
        TW.StatsController.CountV2("button", 1, "race_event", "uncollected_collect");
        Trophy.Art = hasWon ? $"Art/race-trophy-{result_.rank}" : "Art/race-event";
        subHeaderText1.UpdateTokenAndRefresh("YOU_FINISHED_TOKENS", new Dictionary<string, string> { ["NUM"] = $"{result_.rank}" });
        // The first match wins: a level-up at level 3 of 5 announces the next level, at 5 of 5
        // that all are done, and either goes before the time being over.
        subHeaderText2.UpdateTokenAndRefresh(result_ switch
        {
            { hasLevelUp: true } when result_.level < result_.levels => "RACE_LEVEL_UP",
            { hasLevelUp: true } => "RACE_ALL_DONE",
            { isTimeOver: true } => "RACE_TIME_OVER",
            _ => "RACE_TRY_AGAIN",
        });
        Cards.Object.SetActive(Cards.Show(hasWon ? TokkaraPassReward.DeserializeBulk(result_.reward) : []));
        if (hasWon) Cards.Deal();
        CollectButton.Label!.UpdateTokenAndRefresh(hasWon ? "COLLECT_TEXT_TOKEN" : "PRIVACY_OKAY");
        CollectButton.Interactable = true;
    }

    /// <summary>Whoever just wants to go on gets it, too.</summary>
    public override bool OnBack()
    {
        // While the button can't be pressed, going back does nothing, so a second claim isn't
        // started.
        if (CollectButton.Interactable) CollectButton.Click();
        return true;
    }

    private async Task OnCollectPressed(Button button)
    {
        if (await Claim.Take<RaceAnswer>(button, "/vantor/minirace/grantReward", new CollectRaceReward { raceId = result_.raceId }) is { } answer) Race.Take(answer.race);
        else
        {
            // Collected on another device, or without a connection: nobody is kept here.
            Hide();
            Log.Watch(Race.Refresh());
        }
        PopupController.Instance.HidePopup(POPUPS.RACE_EVENT);
        // Read after Take, so a successful claim decides by the new race; its popup waits until
        // the lobby is free.
        if (Race.IsRaceEventActive) ActionController.Instance.RunActionOnCondition(RaceEventController.PopupAction, LobbyAction.IsLobbyFree);
    }
}
