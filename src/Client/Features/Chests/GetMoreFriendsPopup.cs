namespace Duzu;

/// <summary>Tells guests that friends from elsewhere can be friends here, too.</summary>
public sealed class GetMoreFriendsPopup : PopupBase
{
    private static void Count(string way) => TW.StatsController.CountV2("button", 1, "get_more_friends_popup", way, "tk_chest_opens");

    private void OnConfirmPressed()
    {
        Count("login");
        Hide();
        LoginAccountController.OpenLinkProgressPopup();
    }

    private void OnLaterPressed()
    {
        Count("maybe_later");
        SoundManager.Instance.PlayClickSound();
        Hide();
    }
}
