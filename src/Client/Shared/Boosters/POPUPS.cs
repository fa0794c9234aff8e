/*
 * Gives the booster popups the numbers by which PopupController is asked about them, set once from
 * Add's results.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int BOOSTER_PREVIEW_POPUP = Add("Popups/Lobby/BoosterPreviewPopUp_v2");
    public static readonly int BOOSTER_QUICK_ACCESS_POPUP = Add("Popups/Lobby/BoosterQuickAccessPopUp");
    public static readonly int BOOSTER_CONGRATS_POPUP = Add("Popups/Lobby/BoosterCongratsPopup_v2", "BoosterCongratsPopup_v2");
}
