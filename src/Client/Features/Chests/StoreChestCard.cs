namespace Duzu;

/// <summary>A chest that is sold only a limited number of times a day. While it's sold out, a clock covers it.</summary>
public sealed class StoreChestCard : ItemCard
{
    [Bound] private SceneObject DisableOverlay = null!;
    [Bound] private Label StoreChestTimer = null!;

    protected override void UpdateTimerViewStatus(bool viewState)
    {
        DisableOverlay.SetActive(viewState);
        BuyButton.Interactable = !viewState;
    }

    protected override void OnSaleTimerUpdated(long timeLeft) => StoreChestTimer.Text = LobbyCard.TimeText(timeLeft);
}
