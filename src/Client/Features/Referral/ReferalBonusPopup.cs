/*
 * Shows the player's friend code and what a referral brings, with buttons to enter, copy or share
 * a code. Opening subscribes Refresh to the promo controller and runs it once, so the enter button
 * follows the player's eligibility until closing takes the subscription away.
 */
namespace Duzu;

/// <summary>What it brings to bring somebody, and the code to do it with.</summary>
public sealed class ReferalBonusPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Picture[] RewardImage = null!;
    [Bound] private Label[] RewardAmount = null!;
    [Bound] private Label CodeText = null!;
    [Bound] private Button EnterButton = null!;

    private static PromoController Promo => PromoController.Instance;

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "refer_n_invite", "friends_tab", Promo.CanPlayerEnterPromoCode() ? "w_input" : "wo_input", "", "show");
        Promo.ReferralEligibilityChanged += Refresh;
        Refresh();
    }

    public void OnPopupDisable()
    {
        // Goes through NullableInstance, not Promo, so closing without a controller just skips
        // this.
        if (PromoController.NullableInstance is { } promo) promo.ReferralEligibilityChanged -= Refresh;
    }

    private void Refresh()
    {
        CodeText.Text = FriendCode.Shown;
        EnterButton.Object.SetActive(Promo.CanPlayerEnterPromoCode());
        // Without rewards there is no first entry to read: the pictures and amounts stay as they
        // were, while code and button are already up to date.
        if (Promo.Rewards.Count == 0) return;
        var look = RewardRendererHelper.GetRenderValues(Promo.Rewards[0]);
        // Only the first reward counts; every picture and amount repeats it.
        foreach (var picture in RewardImage) picture.Art = look.Art;
        foreach (var amount in RewardAmount) amount.Text = look.Text;
    }

    private void OnEnterCode()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "refer_n_invite", "friends_tab", "enter_code");
        ActionShowPopup.Create(POPUPS.SEND_FRIEND_REQUEST_POPUP).RunAction();
    }

    private void OnCopy() => FriendCode.Copy();
    private void OnShare() => PromoController.ShareReferralCode("friends_tab");
}

public static partial class POPUPS
{
    public static readonly int REFERAL_POPUP = Add("Popups/Lobby/ReferalPopup");
}
