namespace Duzu;

/// <summary>Offers the reward for the first link to the social network, where friends are found.</summary>
public sealed class GetConnectedPopup : PopupBase, IPopupEnable
{
    private const string statCounter = "fb_connect", statKingdom = "guest_invite";

    [Bound] private Label popupTitle = null!, fbRewardTitleText = null!, fbRewardBodyText = null!;
    [Bound] private Picture rewardCenter = null!;
    [Bound] private Button FbConnect = null!;

    /// <summary>The reward; null when nothing is offered, or it has been taken.</summary>
    internal static TokkaraPassReward? Reward => LoginAccountController.IsFacebookLoginBypassed() || Accounts.HasConnectedFacebookBefore()
        ? null : SnConnectIncentiveController.Reward;

    private static LoginAccountController Accounts => LoginAccountController.Instance;

    public void OnPopupEnable() => UpdateFbRewardText();

    private void UpdateFbRewardText()
    {
        if (Reward is not { } reward) return;
        var (isCash, seen, named) =
            (reward.type == TokkaraPassReward.RewardType.cash, RewardRendererHelper.GetRenderValues(reward),
                LoginAccountController.Named(LoginAccountProviders.Facebook));
        (fbRewardTitleText.Text, rewardCenter.Art) = (seen.Text, seen.Art);
        popupTitle.UpdateTokenAndRefresh(isCash ? "FREE_CASH_AWAITS_TOKEN" : "FREE_COINS_AWAITS_TOKEN");
        FbConnect.Label!.UpdateTokenAndRefresh("SIGN_IN_WITH", named);
        fbRewardBodyText.UpdateTokenAndRefresh(isCash ? "CASH_FREE_MSG" : "COINS_FREE_MSG",
            new Dictionary<string, string>(named) { ["NUM"] = Utils.GetLocaleNumber((long)reward.point) });
    }

    private async Task ConnectFb(Button button)
    {
        SoundManager.Instance.PlayClickSound();
        Count("start");
        var isLinked = await Accounts.RequestLink(LoginAccountProviders.Facebook, button, rewardCenter.Frame, () => Count("timeout"));
        Count(isLinked ? "success" : "failure");
        if (isLinked)
            LoginAccountController.ShowSuccessPopup("LOGIN_ACCOUNT_ACCOUNT_LINKED_BODY", LoginAccountController.Named(LoginAccountProviders.Facebook));
    }

    /// <summary>Counts what was pressed, by the names with which the popup was opened, or else by the usual ones.</summary>
    private void Count(string what)
    {
        var (counter, kingdom) = PopupComponent.PopUpTrackingData is { counter.Length: > 0 } opened
            ? (opened.counter, opened.kingdom!)
            : (statCounter, statKingdom);
        TW.StatsController.CountV2(counter, 1, kingdom, what);
    }
}

/// <summary>Shows the offer by itself after a game, when the server says so.</summary>
public sealed class FbLoginLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.GET_CONNECTED_POPUP;
    public int GetPriority() => 0;

    /// <summary>Whether to show the offer after a game. True once a login: asking uses it up, even if something more important is shown.</summary>
    public bool CanShow()
    {
        if (!Match.Last.Initialized || GetConnectedPopup.Reward == null || !LoginAccountController.Instance.ShowFbPopup)
            return false;
        LoginAccountController.Instance.ShowFbPopup = false;
        return true;
    }

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), popup =>
    {
        popup?.GetComponent<PopupComponent>()!.setTrackingData(new("popup", 1, "fbconnect_autopop", null, null, null, null));
        onLoaded(popup);
    });
}
