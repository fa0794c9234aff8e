/*
 * Registers the popups of the mini event; each field keeps the number that Add returns for a path.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int MINI_EVENT_TASK_POPUP = Add("Popups/Lobby/MiniEvents/MinieventPopup");
    public static readonly int MINI_EVENT_PROMO_POPUP = Add("Popups/Lobby/MiniEvents/MiniEventPromoPopup");
    public static readonly int MINI_EVENT_RULES_INFO = Add("Popups/Lobby/MiniEventRulesInfo");
}
