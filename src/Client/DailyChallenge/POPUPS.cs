/*
 * Registers the challenge popup and its rules, keeping their numbers for ActionShowPopup.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int DAILY_CHALLENGE_POPUP = Add("Popups/Lobby/DailyChallengePopup");
    public static readonly int DAILY_CHALLENGE_RULES = Add("Popups/Lobby/DCRulesPopup");
}
