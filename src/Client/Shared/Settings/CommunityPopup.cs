namespace Duzu;

/// <summary>Invites the player to the pages where players meet.</summary>
public sealed class CommunityPopup : PopupBase, IPopupEnable, IPopupDisable
{
    public void OnPopupEnable() => TW.StatsController.CountV2("popup", 1, "community_popup", "show");
    public void OnPopupDisable() => TW.StatsController.CountV2("popup", 1, "community_popup", "close");

    private void OnClickTakeMeButton()
    {
        TW.StatsController.CountV2("button", 1, "community_popup", "take_me_there");
        SoundManager.Instance.PlayClickSound();
        Hide();
        CommunityController.ShowCommunityTab();
    }
}

/// <summary>Shows the invitation now and then, while there is a page that the player hasn't visited.</summary>
public sealed class CommunityPopUpLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.COMMUNITY_POPUP;
    public int GetPriority() => 97;
    public bool CanShow() => CommunityController.Instance.CanAutoShow();

    public void OnShowComplete(bool shown)
    {
        if (!shown) return;
        TW.StatsController.CountV2("popup", 1, "community_open", "show", "auto");
        (DuzuCache.ShowCommunityPopup, DuzuCache.CommunityPopupShownTime) = (false, Utils.SecondsNow());
    }
}
