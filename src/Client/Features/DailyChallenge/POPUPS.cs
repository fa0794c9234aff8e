/*
 * Registers the views of the daily challenge popups, keeping for each the number that Add returns,
 * by which other code asks for it.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int DAILY_CHALLENGE_POPUP = Add("Popups/Lobby/Dailychallenges/DailyChallengePopup");
    /// <summary>The tasks alone, as a table shows them.</summary>
    public static readonly int DAILY_CHALLENGE_POPUP_MINI = Add("Popups/Lobby/Dailychallenges/DailyChallengePopupMini");
    public static readonly int DAILY_CHALLENGE_GENERIC_POPUP = Add("Popups/Lobby/Dailychallenges/DCGenericPopUp");
    public static readonly int DAILY_CHALLENGE_RULES_POPUP = Add("Popups/Lobby/Dailychallenges/DCRulesPopup");
}
