/*
 * Announces a new album and, later, the end of one, each with a popup and a lobby auto-show that
 * decides when it appears. CanShow reads the controller's state, GetPopUp has PopupController
 * create the popup, and OnShowComplete reports back to the controller only if the popup was really
 * shown.
 */
namespace Duzu;

/// <summary>A new album: what it looks like, and what there is for all of it.</summary>
public sealed class AlbumPromoPopup : PopupBase, IPopupEnable
{
    [Bound] private Label EventName = null!;
    [Bound] private Picture ThemeImage = null!;
    [Bound] private RewardCards FinalReward = null!;

    public void OnPopupEnable()
    {
        AlbumController.Count("popup", "show", "promo");
        EventName.UpdateTokenAndRefresh(AlbumController.Instance.Assets.EventNameToken);
        ThemeImage.Image = AlbumController.Instance.Assets.GetSprite("scene");
        if (FinalReward.Show(TokkaraPassReward.DeserializeBulk(AlbumController.Instance.Album.reward))) FinalReward.Deal();
    }

    private void OnStartBtnClicked()
    {
        SoundManager.Instance.PlayClickSound();
        AlbumController.Count("button", "open", "promo");
        // The promo is hidden before the album is asked for, since the album's bars run only while
        // it is on top.
        Hide();
        AlbumController.Instance.Open();
    }
}

/// <summary>Once an album.</summary>
public sealed class AlbumPromoLobbyAutoShow : ILobbyAutoShow
{
    private static AlbumController Album => AlbumController.Instance;

    public int GetPopUpId() => POPUPS.ALBUM_PROMO_POPUP;
    public int GetPriority() => 296;
    /// <summary>
    /// The assets must be loaded first, because the popup takes the album's name and its scene
    /// picture from them as it opens.
    /// </summary>
    public bool CanShow() => Album.IsFeatureActive && Album.Assets.AssetBundleLoaded && !Album.HasSeenIntro;
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        // A popup that didn't come up leaves the intro unseen, so CanShow can still pass on a
        // later try.
        if (shown) Album.SeeIntro();
    }
}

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
    /// <summary>
    /// One sticker is enough: a FoundBefore of 1 passes and 0 doesn't. The pattern also fails,
    /// without throwing, when there is no controller instance.
    /// </summary>
    public bool CanShow() => AlbumController.Instance is { IsAnnounced: true, FoundBefore: > 0 };
    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        if (shown) AlbumController.Instance.SeeEnd();
    }
}
