/*
 * Draws the inbox card for one day's cash, counts it down and claims it, and also offers the
 * subscription popup to the lobby. SetData fills the card, and ShowTime then runs each second
 * while it's enabled; at zero it has GemsDropInboxHandler mark the entry after a short delay. The
 * lobby offer leaves its decisions to GemsDropController.
 */
namespace Duzu;

/// <summary>A subscription's cash, waiting to be collected.</summary>
public sealed class GemsDropInboxItemView : Component, IInboxCardView
{
    private const float REMOVE_CARD_DELAY_SECONDS = .5f;

    [Bound] private Label Title = null!, timerText = null!, cashValue = null!;
    [Bound] private Frame cashImage = null!;
    private GemsDropInboxData data_ = null!;
    /// <summary>
    /// Set once the removal is scheduled, so that the ticks in the half second before it don't
    /// schedule another. SetData clears it for the next reward.
    /// </summary>
    private bool isRemoving_;

    private GemsDropDailyReward drop_ => data_.Payload;

    public void SetData(object data, Action onRemoveComplete)
    {
        (data_, isRemoving_) = ((GemsDropInboxData)data, false);
        Title.UpdateTokenAndRefresh(data_.Title);
        cashValue.Text = Utils.GetLocaleNumber(drop_.reward["cash"].Long);
        TW.StatsController.CountV2("mailbox", drop_.day, "subscription_drip", "updates");
        ShowTime();
    }

    protected override void OnEnabled() => Schedule(ShowTime, 1, 1);
    protected override void OnDisabled() => CancelAll();

    private void ShowTime()
    {
        // The timer starts with OnEnabled, which may come before SetData has given the card its
        // reward.
        if (data_ == null) return;
        timerText.Object.SetActive(drop_.HasEnd);
        if (!drop_.HasEnd) return;
        timerText.Text = LobbyCard.TimeText(data_.SecondsLeft);
        if (data_.SecondsLeft > 0 || isRemoving_) return;
        isRemoving_ = true;
        // Copied, because SetData may put another reward in this card before the delay is over,
        // and reading data_ then would mark the wrong one.
        var lapsed = data_.RewardInstanceId;
        Schedule(() => GemsDropInboxHandler.Instance.MarkDeletedByRewardInstanceId(lapsed), REMOVE_CARD_DELAY_SECONDS);
    }

    private async Task OnClaimClicked(Button button)
    {
        // Read before the await, since the card may hold another reward by the time the claim
        // returns.
        var day = drop_.day;
        TW.StatsController.CountV2("mailbox", day, "subscription_drip", "updates", "click");
        if (await GemsDropController.Instance.ClaimDailyReward(button, drop_, cashImage))
            TW.StatsController.CountV2("mailbox", day, "subscription_drip", "updates", "claimed");
    }
}

/// <summary>Offers subscriptions in the lobby now and then, before the first game of a visit, to players who have bought something before.</summary>
public sealed class SubscriptionLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.GEMS_DROP_SUBSCRIPTION_POPUP_V2;
    public int GetPriority() => 400;
    public bool Sells => true;
    public bool CanShow() => !Match.Last.Initialized && GemsDropController.Instance.CanShowSurfacingPopup;

    public void GetPopUp(Action<SceneObject?> onLoaded) => onLoaded(GemsDropController.Instance.TryShowSurfacingPopup("lobby_auto_show"));

    public void OnShowComplete(bool shown)
    {
        // Only a popup that was really shown is reported to the controller.
        if (shown) GemsDropController.Instance.OnSurfacingPopupShown();
    }
}
