/*
 * Registers the paths of the settings popups with Add and keeps the numbers it returns, by which
 * PopupController creates and finds them.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int SETTING_POPUP = Add("Popups/Lobby/SettingsPopup");
    public static readonly int LANGUAGE_SELECT_MENU = Add("Popups/Lobby/LanguageSelectPopup");
    public static readonly int COMMUNITY_POPUP = Add("Popups/Lobby/CommunityPopup");
    public static readonly int RATE_US_POPUP = Add("Popups/Lobby/RateUsPopup");
    public static readonly int FEEDBACK_POPUP = Add("Popups/Lobby/FeedbackPopup");
}
