/*
 * Turns a task's cta into an action: texts that start with the game prefix open the online game
 * popup with the task's minimum bet, and others go to PopupSurfacingHelper.
 */
namespace Duzu;

/// <summary>Leads to where a task can be done.</summary>
public static class ChallengeRoute
{
    private const string Game = "onlineGameStartPopUp";

    public static void Follow(ChallengeTask task)
    {
        // The second part, "2v2" or "private", is tried before the third is read as a rule; an
        // unknown or missing rule becomes NONE.
        if (!task.cta.StartsWith(Game, StringComparison.Ordinal)) PopupSurfacingHelper.OnPromoUIActionTrigger(task.cta);
        else (task.cta.Split('.') switch
        {
            [_, "2v2", ..] => ActionShowOnlineGamePopup.Create(GameType.TYPE_2v2, TeamPartnerType.STRANGERS, RuleType.NONE, task.minBet),
            [_, "private", ..] => ActionShowOnlineGamePopup.CreatePrivate("", RuleType.NONE, task.minBet),
            [_, _, var rule, ..] when Enum.TryParse<RuleType>(rule, ignoreCase: true, out var known) => ActionShowOnlineGamePopup.Create(known, task.playerNum, task.minBet),
            _ => ActionShowOnlineGamePopup.Create(RuleType.NONE, task.playerNum, task.minBet),
        }).RunAction();
    }
}
