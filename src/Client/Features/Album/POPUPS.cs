/*
 * Registers the path of each album popup through Add and keeps the returned ids, by which the
 * album's code has PopupController create, find and hide them.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int
        ALBUM_POPUP = Add("Popups/Lobby/Album/AlbumPopup"), ALBUM_SET_POPUP = Add("Popups/Lobby/Album/AlbumSetPopup"),
        ALBUM_STICKER_PREVIEW_POPUP = Add("Popups/Lobby/Album/StickerPreview"),
        ALBUM_INFO_POPUP = Add("Popups/Lobby/Album/AlbumInfoPopup"), ALBUM_PROMO_POPUP = Add("Popups/Lobby/Album/AlbumPromoPopup"),
        ALBUM_COOLDOWN_POPUP = Add("Popups/Lobby/Album/AlbumCooldownPopup"),
        ALBUM_PACK_REWARDS_POPUP = Add("Popups/Common/AlbumPackRewardsPopup");
}
