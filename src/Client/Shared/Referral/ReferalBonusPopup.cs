namespace Duzu;

/// <summary>Tells what the player and a friend get when the friend comes by the player's code, and shares the code.</summary>
public sealed class ReferalBonusPopup : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>The rows with the rewards: one for the player, one for the friend.</summary>
    [Bound] private SceneObject[] RewardRow = null!;
    [Bound] private GenericRewardIconCard RewardCard = null!;
    [Bound] private Button EnterButton = null!;

    private static PromoController Promo => PromoController.Instance;

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "refer_n_invite", "friends_tab", Promo.CanPlayerEnterPromoCode() ? "w_input" : "wo_input", "", "show");
        Follow(Promo.ReferralEligibilityChanged, Refresh);
        Refresh();
    }

    public void OnPopupDisable()
    {
        TW.StatsController.CountV2("popup", 1, "refer_n_invite", "friends_tab", "", "", "dismiss");
    }

    private void Refresh()
    {
        EnterButton.Object.SetActive(Promo.CanPlayerEnterPromoCode());
        foreach (var row in RewardRow)
        {
            foreach (var before in row.Children.ToArray()) before.Destroy();
            foreach (var reward in Promo.Rewards) Views.Copy(RewardCard, row).SetReward(reward);
        }
    }

    private void FriendsCodeClicked()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "refer_n_invite", "friends_tab", "enter_code");
        ActionShowPopup.Create(POPUPS.SEND_FRIEND_REQUEST_POPUP).RunAction();
    }

    private void OnShare() => PromoController.ShareReferralCode("friends_tab");
}

/// <summary>Tells players of their code after a game, when the server says that it's time.</summary>
public sealed class ReferalLobbyAutoShow : ILobbyAutoShow
{
    private const int AfterGame = 2;

    public int GetPopUpId() => POPUPS.REFERAL_POPUP;
    public int GetPriority() => 95;
    public bool CanShow() =>
        DuzuCache.ReferralPopupPlacement == AfterGame && Match.Last.Initialized && !FriendsSyncController.IsFbFriendsPortOn()
            && PromoController.Instance.Rewards.Count > 0;

    public void OnShowComplete(bool shown)
    {
        if (shown) DuzuCache.ReferralPopupPlacement = 0;
    }
}

public static partial class POPUPS
{
    public static readonly int REFERAL_POPUP = Add("Popups/Lobby/ReferalPopup");
}
