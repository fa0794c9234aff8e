/*
 * Adds the cross-promotion popup's path and keeps the number that Add returns.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int CROSS_PROMO_POPUP = Add("Popups/Lobby/CrossPromoPopupNew");
}
