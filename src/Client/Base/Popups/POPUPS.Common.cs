/*
 * Registers popup views that several features share; each field holds the hash of its path's last
 * part, which PathOf turns back into the path, so Add throws when two paths share that part.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int TOAST = Add("Popups/Common/Toast");
    public static readonly int GENERIC_IMAGE_POPUP = Add("Popups/Common/GenericImagePopUp");
    public static readonly int GENERIC_IMAGE_POPUP2 = Add("Popups/Common/GenericImagePopUp2");
    public static readonly int COMMON_POPUP = Add("Popups/Common/CommonPopup");
    public static readonly int DASH_COMING_SOON = Add("Popups/Common/DashPromoPopup");
    public static readonly int DYNAMIC_GENERIC_POPUP = Add("Popups/Common/DynamicGenericPopup");
    public static readonly int EXIT_CONFIRMATION = Add("Popups/Lobby/Exit");
}
