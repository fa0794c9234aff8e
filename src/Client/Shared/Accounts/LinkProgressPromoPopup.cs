/*
 * Shows the reminder to link an account, with its reward, and leads on to the link popup. The
 * auto-show leaves both the decision to show it and the bookkeeping afterwards to
 * LoginAccountController. One flag tells a press on connect from a plain close.
 */
namespace Duzu;

/// <summary>Reminds players without a linked account that they lose everything with this device unless they link one.</summary>
public sealed class LinkProgressPromoPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label amountText = null!, playerCountText = null!;
    [Bound] private Picture RewardPicture = null!;
    private bool connectClicked;

    public void OnPopupEnable()
    {
        connectClicked = false;
        Count("popup", "show");
        var accounts = LoginAccountController.Instance;
        // Without a reward the picture, amount and player count are left untouched.
        if (accounts.GetUnifiedExperimentRewardData() is not { } reward) return;
        var seen = RewardRendererHelper.GetRenderValues(reward);
        (amountText.Text, RewardPicture.Art) = (seen.Text, seen.Art);
        // Needs a config with nudges whenever there is a reward.
        var count = accounts.GetConfig()!.nudges!.playerCount;
        // The line is hidden when the count is null or empty.
        playerCountText.Object.SetActive(!string.IsNullOrEmpty(count));
        playerCountText.UpdateTokenAndRefresh("JOIN_PLAYERS", ("NUM", count ?? ""));
    }

    public void OnPopupDisable()
    {
        Count("popup", "hide");
        if (!connectClicked) Count("button", "close");
    }

    private void OnConnectClicked()
    {
        SoundManager.Instance.PlayClickSound();
        if (Utils.CheckAndShowOfflinePopup()) return;
        // Set after the offline check, so a failed press still counts as a close later, and before
        // Hide, as OnPopupDisable reads it.
        connectClicked = true;
        Count("button", "connect");
        LoginAccountController.OpenLinkProgressPopup();
        Hide();
    }

    private static void Count(string what, string action) => TW.StatsController.CountV2(what, 1, "auth", action, "get_connected", "", DuzuCache.Duid);
}

public sealed class LinkProgressPromoAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.LOGIN_ACCOUNT_LINK_PROMO_POPUP;
    public int GetPriority() => 10_401;
    public bool CanShow() => LoginAccountController.Instance.CanShowLinkProgressPromoPopup();
    public void OnShowComplete(bool shown) => LoginAccountController.OnLinkProgressPromoAutoShowComplete(shown);
}
