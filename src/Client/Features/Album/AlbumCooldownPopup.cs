namespace Duzu;

/// <summary>Invites the player once to each album.</summary>
public sealed class AlbumPromoLobbyAutoShow()
    : Vantor.DynamicLobbyAutoShow(POPUPS.ALBUM_PROMO_POPUP, 10_401, static () => AlbumController.Instance.AlbumUiManager);

/// <summary>Tells that the album is over, and when the next one begins.</summary>
public sealed class AlbumCooldownPopup : PopupBase, IPopupEnable
{
    [Bound] private Label Found = null!, Next = null!;
    [Bound] private SceneObject Watch = null!;

    public void OnPopupEnable()
    {
        Found.UpdateTokenAndRefresh("ALBUM_CLOSED_FOUND", ("NUM", $"{AlbumCacheHelper.EarnedStickerCount}"));
        Watch.SetActive(AlbumController.Instance.IsAnnounced);
        Next.UpdateTokenAndRefresh("START_TIMER_TOKEN", ("NUM", Utils.FormatOneTime(AlbumController.Instance.SecondsLeft)));
    }
}

/// <summary>Tells players once that the album they were in is over.</summary>
public sealed class AlbumCooldownLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.ALBUM_COOLDOWN_POPUP;
    public int GetPriority() => 294;
    public bool CanShow() => AlbumController.Instance.CanShowCooldownPopup;

    public void OnShowComplete(bool shown)
    {
        if (shown) AlbumCacheHelper.PendingCooldown = "";
    }
}
