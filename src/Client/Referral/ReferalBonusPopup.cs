/*
 * Shows the referral terms that came with the login answer, and lets the player enter, copy or
 * share a friend code. The login step puts the terms on the current user, from where both the
 * popup and its lobby entry read them through Terms. The entry opens the popup.
 */
namespace Duzu;

/// <summary>What it brings to bring somebody, and the code to do it with.</summary>
public sealed class ReferalBonusPopup : PopupBase, IPopupEnable
{
    [Bound] private Label NewcomerCoins = null!, HostCoins = null!, HostNote = null!, Count = null!, CodeText = null!;
    [Bound] private Button EnterButton = null!;

    /// <summary>
    /// Null without a user or before the login step has filled in the terms, so callers have to
    /// check.
    /// </summary>
    internal static ReferralTerms? Terms => UserController.GetCurrentUser()?.Referral;

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "refer_n_invite", "friends_tab", "", "", "show");
        // The view is counted even without terms; the labels and the button then stay as they
        // were.
        if (Terms is not { } terms) return;
        NewcomerCoins.Text = Utils.GetLocaleNumber(terms.newcomer);
        HostCoins.Text = Utils.GetLocaleNumber(terms.host);
        HostNote.UpdateTokenAndRefresh("REFERRAL_HOST_NOTE", new Dictionary<string, string> { ["NUM"] = $"{terms.games}" });
        Count.UpdateTokenAndRefresh("REFERRAL_COUNT", new Dictionary<string, string> { ["NUM"] = $"{terms.friends}", ["MAX_NUM"] = $"{terms.most}" });
        CodeText.Text = FriendCode.Shown;
        EnterButton.Object.SetActive(terms.canEnter);
    }

    private void OnEnterCode()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "refer_n_invite", "friends_tab", "enter_code");
        ActionShowPopup.Create(POPUPS.SEND_FRIEND_REQUEST_POPUP).RunAction();
    }

    private void OnCopy() => FriendCode.Copy();
    private void OnShare() => FriendCode.Share();
}

public static partial class POPUPS
{
    public static readonly int REFERAL_POPUP = Add("Popups/Lobby/ReferalPopup");
}

public sealed partial class UserModel
{
    /// <summary>
    /// Left out of serialization; the login step below sets it anew from each answer.
    /// </summary>
    [NonSerialized] public ReferralTerms? Referral;
}

public static partial class LoginSteps
{
    /// <summary>
    /// Needs the current user to exist by the time this step runs.
    /// </summary>
    public static readonly bool Referral = Login.Add(answer => UserController.GetCurrentUser()!.Referral = answer.user.Node["referral"].As(Records.Read<ReferralTerms>));
}

public static partial class LobbyEntries
{
    /// <summary>
    /// Offered only while more friends can count: with most = 5 it is there at 4 friends and gone
    /// at 5.
    /// </summary>
    public static readonly LobbyEntry Referral = new()
    {
        Name = "referral", Place = LobbyPlace.RewardHub, Priority = -1, Picture = "Art/invite", Token = "REFERRAL_TITLE",
        IsThere = () => ReferalBonusPopup.Terms is { } terms && terms.friends < terms.most, Amount = () => ReferalBonusPopup.Terms?.host ?? 0,
        Open = () => ActionShowPopup.Create(POPUPS.REFERAL_POPUP).RunAction(),
    };
}
