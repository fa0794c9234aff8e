namespace Duzu;

/// <summary>Tells players without a linked account that linking one finds their friends.</summary>
public sealed class GetMoreFriendsPopup : PopupBase
{
    /// <summary>Whether the player has neither friends nor a linked account, though a provider could tell some.</summary>
    public static bool IsDue =>
        !LoginAccountController.Instance.HasAnyLinkedProviders() && FriendsSyncController.Instance.BannerModel.Provider.Length > 0
            && FriendController.People.GetTotalFriendsCount() == 0;

    private void OnConfirmPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Count("login");
        Hide();
        LoginAccountController.OpenLinkProgressPopup();
    }

    private void OnLaterPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Count("maybe_later");
        Hide();
    }

    private static void Count(string answer) => TW.StatsController.CountV2("button", 1, "get_more_friends_popup", answer, "tk_chest_opens");
}
