/*
 * Registers the quest's popups by their paths as the class is initialised, and keeps the number
 * that Add returns for each, which callers pass to PopupController to create, find or hide that
 * popup.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int QUEST_POPUP = Add("Popups/Lobby/QuestPopup");
    public static readonly int QUEST_RULES_POPUP = Add("Popups/Lobby/QuestRulesPopUp");
    public static readonly int QUEST_PASS_CONGRATS_POPUP = Add("Popups/Lobby/QuestPassCongratsPopup");
    public static readonly int EVENT_PASS_INFO_POPUP = Add("Popups/Lobby/Quests/EventPassInfoPopup");
    public static readonly int QUEST_SKIP_POPUP = Add("Popups/Lobby/QuestSkipTask");
    public static readonly int QUEST_EARLY_UNLOCK_SKIP_POPUP = Add("Popups/Lobby/QuestEarlyUnlockSkip");
    public static readonly int QUEST_PASS_PROMO = Add("Popups/Lobby/QuestEventPassPromoPopup");
}
