namespace Duzu;

/// <summary>A subscription's cash, waiting to be collected.</summary>
public sealed class GemsDropInboxItemView : Component, IInboxCardView
{
    [Bound] private Label timerText = null!, cashValue = null!;
    [Bound] private Frame cashImage = null!;
    private GemsDropDailyReward drop_ = new();

    public void SetData(object data)
    {
        drop_ = (GemsDropDailyReward)data;
        cashValue.Text = Utils.GetLocaleNumber(drop_.reward["cash"].Long);
        ShowTime();
    }

    protected override void OnEnabled() => Schedule(ShowTime, 1, 1);
    protected override void OnDisabled() => CancelAll();

    private void ShowTime()
    {
        timerText.Object.SetActive(drop_.deltaTimeMs > 0);
        if (drop_.deltaTimeMs > 0) timerText.Text = LobbyCard.TimeText(GemsDropController.Instance.SecondsLeft(drop_.deltaTimeMs));
    }

    private Task OnClaimClicked(Button button) => GemsDropController.Instance.ClaimDailyReward(button, drop_, cashImage);
}

/// <summary>Offers them to who has bought before, now and then.</summary>
public sealed class SubscriptionLobbyAutoShow : ILobbyAutoShow
{
    public int GetPopUpId() => POPUPS.GEMS_DROP_SUBSCRIPTION_POPUP;
    public int GetPriority() => 400;
    public bool CanShow() => GemsDropController.Instance.CanShowSurfacingPopup;

    public void GetPopUp(Action<SceneObject?> onLoaded) => PopupController.Instance.CreateAndGetPopupAsync(GetPopUpId(), popup =>
    {
        // Meanwhile they may have subscribed.
        var isWanted = popup != null && CanShow();
        if (isWanted) popup!.GetComponent<GemsDropSubscriptionPopup>()!.ChooseSecond();
        onLoaded(isWanted ? popup : null);
    });

    public void OnShowComplete(bool shown)
    {
        if (shown) GemsDropController.Instance.OnSurfacingPopupShown();
    }
}
