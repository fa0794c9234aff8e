/*
 * Fills the rule texts whenever the popup is enabled, from the present race and the event's
 * GameConfig, so changed numbers show at the next opening.
 */
namespace Duzu;

/// <summary>Explains how to come further, and who the others are.</summary>
public sealed class RaceEventInfoPopup : PopupBase, IPopupEnable
{
    [Bound] private Label homeText = null!, collectableText = null!, trophyText = null!, computerText = null!;

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "open", "race_event", "info");
        var (race, rules) = (RaceLevelController.Instance, RaceEventController.Instance.GameConfig);
        // A race's bundle may bring its own wording here; otherwise TaskToken gives RACE_TASK.
        Say(homeText, race.Assets.TaskToken, rules.home);
        Say(collectableText, "COLLECTABLE_TEXT_TOKENS", rules.win);
        Say(trophyText, "TROPHY_TEXT_TOKENS", race.Event.HighestRewardRank);
        computerText.UpdateTokenAndRefresh("RACE_RULE_COMPUTER");
    }

    /// <summary>
    /// The number replaces NUM in the token's text.
    /// </summary>
    private static void Say(Label label, string token, int number) =>
        label.UpdateTokenAndRefresh(token, ("NUM", $"{number}"));
}
