/*
 * Promotes linking an account with a reward. LinkProgressPromoAutoShow decides in CanShow whether
 * the popup is due, and notes the time once it was shown. The popup draws the same Reward and
 * leads on to the popup for linking.
 */
namespace Duzu;

/// <summary>Reminds players who would lose everything with this device that they can keep it.</summary>
public sealed class LinkProgressPromoPopup : PopupBase, IPopupEnable
{
    [Bound] private Label Amount = null!;
    [Bound] private Picture RewardPicture = null!;

    public void OnPopupEnable()
    {
        if (LinkProgressPromoAutoShow.Reward is not { } reward) return;
        var seen = RewardRendererHelper.GetRenderValues(reward);
        (Amount.Text, RewardPicture.Art) = (seen.Text, seen.Art);
    }

    private void OnConnectClicked()
    {
        TW.StatsController.CountV2("button", 1, "auth", "connect", "get_connected");
        SoundManager.Instance.PlayClickSound();
        // Offline the popup stays open, so the player can try again.
        if (Utils.CheckAndShowOfflinePopup()) return;
        Hide();
        ActionShowPopup.Create(POPUPS.LOGIN_ACCOUNT_LINK_POPUP).RunAction();
    }
}

/// <summary>Now and then, and only while nothing is linked and there is something to get.</summary>
public sealed class LinkProgressPromoAutoShow : ILobbyAutoShow
{
    private const long Hour = 3_600_000;

    /// <summary>
    /// The first provider in the order that still has a reward decides; null when none has.
    /// </summary>
    internal static TokkaraPassReward? Reward => LoginAccountController.GetProviderOrder().Select(LoginAccountController.Instance.RewardOf).FirstOrDefault(reward => reward != null);

    public int GetPopUpId() => POPUPS.LOGIN_ACCOUNT_LINK_PROMO_POPUP;
    public int GetPriority() => 291;

    public bool CanShow()
    {
        var accounts = LoginAccountController.Instance;
        if (accounts.HasAnyLinkedProviders() || Reward == null || accounts.GetConfig()?.nudges is not { } nudges || UserController.GetCurrentUser() is not { } player) return false;
        var rhythm = player.Level < nudges.levelThreshold ? nudges.preLevel : nudges.postLevel;
        // With 3 sessions the popup is due at logins 3, 6 and 9; without a rhythm or with 0
        // sessions it isn't shown. A cooldown of 0 hours still counts as 1, that is 3,600,000
        // milliseconds.
        return rhythm is { sessions: > 0 } && player.GetLoginCount() is > 0 and var logins && logins % rhythm.sessions == 0
            && Utils.MillisecondsNow() - DuzuCache.LoginAccountPromoLastShown >= Math.Max(1, rhythm.cooldownHours) * Hour;
    }

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    /// <summary>
    /// A popup that didn't appear leaves the cooldown as it was.
    /// </summary>
    public void OnShowComplete(bool shown)
    {
        if (shown) DuzuCache.LoginAccountPromoLastShown = Utils.MillisecondsNow();
    }
}
