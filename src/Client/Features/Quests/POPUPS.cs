namespace Duzu;

public static partial class POPUPS
{
    public static readonly int QUEST_POPUP = Add("Popups/Lobby/Quests/QuestPopup");
    public static readonly int QUEST_RULES_POPUP = Add("Popups/Lobby/Quests/QuestRulesPopup", "QuestRulesPopUp");
    public static readonly int QUEST_PASS_CONGRATS_POPUP = Add("Popups/Lobby/Quests/QuestPassCongratsPopup");
    public static readonly int EVENT_PASS_INFO_POPUP = Add("Popups/Lobby/Quests/EventPassInfoPopup");
    public static readonly int QUEST_SKIP_POPUP = Add("Popups/Lobby/Quests/QuestSkipTask");
    public static readonly int QUEST_EARLY_UNLOCK_SKIP_POPUP = Add("Popups/Lobby/Quests/QuestEarlyUnlockSkip");
    public static readonly int QUEST_PASS_PROMO = Add("Popups/Lobby/Quests/QuestEventPassPromoPopup");
}
