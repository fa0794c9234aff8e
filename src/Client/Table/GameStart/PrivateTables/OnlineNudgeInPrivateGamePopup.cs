namespace Duzu;

/// <summary>Lets a newcomer play with strangers at once, when no friend joins their table.</summary>
public sealed class OnlineNudgeInPrivateGamePopup : PopupBase
{
    [Bound] private SceneObject fullScreen = null!;
    [Bound] private SceneObject toast = null!;
    [Bound] private Label[] Question = null!;

    /// <param name="showToast">Whether the popup lies beside the table's code; otherwise it takes its place.</param>
    /// <param name="hasTable">Whether the player has a table; the popup then speaks of it.</param>
    public static void Show(bool showToast, bool hasTable = true) => PopupController.Instance.CreateAndGetPopupAsync(POPUPS.PRIVATE_ONLINE_NUDGE, popup =>
    {
        popup?.GetComponent<OnlineNudgeInPrivateGamePopup>()?.Init(showToast, hasTable);
        PopupController.Instance.ShowPopup(popup);
    });

    public void Init(bool showToast, bool hasTable = true)
    {
        foreach (var label in Question)
            label.UpdateTokenAndRefresh(hasTable ? "PRIVATE_ONLINE_NUDGE" : "FRIEND_ONLINE_NUDGE", ("COINS", Utils.GetLocaleNumber(OnlineNudgeContainer.Bet)));
        toast.SetActive(showToast);
        fullScreen.SetActive(!showToast);
        TW.StatsController.CountV2("popup", 1, "ftue_online_nudge");
    }

    private void OnCloseClicked()
    {
        Hide();
        TW.StatsController.CountV2("button", 1, "ftue_online_nudge", "closed");
    }

    public override bool OnBack()
    {
        OnCloseClicked();
        return true;
    }
}

/// <summary>The ways out of a table where nobody comes.</summary>
public sealed class OnlineNudgeContainer : Component
{
    internal const long Bet = 500;
    private const float SpinnerStays = 7;

    [Bound(Optional = true)] private Button? LobbyButton = null;
    [Bound] private Button twoPOnlineButton = null!;

    protected override void OnEnabled()
    {
        Utils.HideSpinner(twoPOnlineButton.Object);
        if (LobbyButton != null) LobbyButton.Interactable = true;
    }

    private void OnLobbyClicked()
    {
        TW.StatsController.CountV2("button", 1, "ftue_online_nudge", "lobby_clicked");
        Utils.ShowSpinner(LobbyButton!.Object, SpinnerStays, 1);
        ActionReturnToStartScreen.Leave(withFriends: false);
    }

    private void On2pClicked()
    {
        if (!PurchaseConfirmation.CanPay(ItemTypes.Coins, Bet, "ftue_online_nudge", isBet: true)) return;
        if (NetworkController.Instance.IsUserOffline())
            ActionShowGenericPopup.Create("OFFLINE_TOKEN", "PRIVATE_MSG_TOKEN", primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction();
        else
        {
            TW.StatsController.CountV2("button", 1, "ftue_online_nudge", "2p_clicked");
            if (LobbyButton != null) LobbyButton.Interactable = false;
            Utils.ShowSpinner(twoPOnlineButton.Object, SpinnerStays, 1);
            // The private table is left first: its host would seem to wait at it.
            GameController.Instance.CheckAndSwitchRooms("", "", Bet, RuleType.CLASSIC, GameType.TYPE_1v1, RoomJoinFlow.Online);
        }
    }
}
