/*
 * Offers a reward for linking an account, and decides when the lobby may make the offer.
 * LinkProgressPromoAutoShow checks links, reward, login count and cooldown in CanShow, has the
 * popup created by GetPopUp, and notes the time in OnShowComplete. LinkProgressPromoPopup then
 * draws the same Reward and leads on to the popup for linking.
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
        // Offline this returns before Hide, so the offer stays open.
        if (Utils.CheckAndShowOfflinePopup()) return;
        Hide();
        ActionShowPopup.Create(POPUPS.LOGIN_ACCOUNT_LINK_POPUP).RunAction();
    }
}

/// <summary>Now and then, and only while there is no account to find the player by and something to get.</summary>
public sealed class LinkProgressPromoAutoShow : ILobbyAutoShow
{
    private const long Hour = 3_600_000;
    private const int UsualCooldown = 24;

    internal static TokkaraPassReward? Reward => LoginAccountRewardResolver.ResolvePromoReward(LoginAccountController.Instance.GetConfig());

    public int GetPopUpId() => POPUPS.LOGIN_ACCOUNT_LINK_PROMO_POPUP;
    public int GetPriority() => 291;

    public bool CanShow()
    {
        var accounts = LoginAccountController.Instance;
        if (accounts.IsProviderLinked("google") || accounts.IsProviderLinked("apple") || Reward == null || accounts.GetConfig()?.nudges is not { } nudges || UserController.GetCurrentUser() is not { } player) return false;
        // With sessions at 3, logins 3, 6 and 9 qualify. A count of 0 is ruled out first, since 0
        // % 3 is 0, too. A cooldown below 1 hour becomes 24 hours, or 86,400,000 ms.
        return nudges.RhythmAt(player.Level) is { sessions: > 0 } rhythm && player.GetLoginCount() is > 0 and var logins && logins % rhythm.sessions == 0
            && Utils.MillisecondsNow() - DuzuCache.LoginAccountPromoLastShown >= (rhythm.cooldownHours < 1 ? UsualCooldown : rhythm.cooldownHours) * Hour;
    }

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), onLoaded);

    public void OnShowComplete(bool shown)
    {
        // Only a popup that was really shown starts the cooldown.
        if (shown) DuzuCache.LoginAccountPromoLastShown = Utils.MillisecondsNow();
    }
}
