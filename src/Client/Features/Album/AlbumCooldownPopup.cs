namespace Duzu;

/// <summary>Once an album.</summary>
public sealed class AlbumPromoLobbyAutoShow() : Vantor.EventPromoAutoShow(POPUPS.ALBUM_PROMO_POPUP, 296, static () => AlbumController.Instance.AlbumUiManager);

/// <summary>The album is over, and the next one is on its way.</summary>
public sealed class AlbumCooldownPopup : PopupBase, IPopupEnable
{
    [Bound] private Label Found = null!, Next = null!;

    public void OnPopupEnable()
    {
        Found.UpdateTokenAndRefresh("ALBUM_CLOSED_FOUND", new Dictionary<string, string> { ["NUM"] = $"{AlbumController.Instance.FoundBefore}" });
        Next.UpdateTokenAndRefresh("START_TIMER_TOKEN", new Dictionary<string, string> { ["NUM"] = Utils.FormatOneTime(AlbumController.Instance.SecondsLeft) });
    }
}

/// <summary>Once, for whoever has filled it.</summary>
public sealed class AlbumCooldownLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.ALBUM_COOLDOWN_POPUP;
    public int GetPriority() => 294;
    public bool CanShow() => AlbumController.Instance is { IsAnnounced: true, FoundBefore: > 0 };
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        if (shown) AlbumController.Instance.SeeEnd();
    }
}
