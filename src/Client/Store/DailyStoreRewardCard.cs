namespace Duzu;

/// <summary>The gift of the day: to be collected, or the time until the next one.</summary>
public sealed class DailyStoreRewardCard : Component
{
    [Bound] private SceneObject RewardButton = null!, ClockView = null!;
    [Bound] private Label GiftText = null!, TimerTextView = null!;
    [Bound] private Frame GiftPicture = null!;

    protected override void OnEnabled()
    {
        StoreController.Instance.OffersChanged += Show;
        Schedule(Count, 1, 1);
        Show();
    }

    protected override void OnDisabled()
    {
        CancelAll();
        if (StoreController.NullableInstance is { } store) store.OffersChanged -= Show;
    }

    private void Show()
    {
        var gift = StoreController.Instance.Offers.gift;
        RewardButton.SetActive(!gift.isTaken);
        ClockView.SetActive(gift.isTaken);
        var (coins, cash) = gift.isTaken ? (gift.nextCoins, gift.nextCash) : (gift.coins, gift.cash);
        var parts = new[] { (coins, "coin"), (cash, "cash") }.Where(part => part.Item1 > 0).Select(part => $"<sprite name=\"{part.Item2}\"> {Utils.GetLocaleNumber(part.Item1)}");
        GiftText.UpdateTokenAndRefresh(gift.isTaken ? "STORE_GIFT_NEXT" : "STORE_GIFT_TODAY", new Dictionary<string, string> { ["GIFT"] = string.Join("  ", parts) });
        Count();
    }

    private void Count() => TimerTextView.Text = LobbyCard.TimeText(StoreController.Instance.SecondsLeft(StoreController.Instance.Offers.gift.nextIn));

    private async Task OnClaimButtonClick(Button button)
    {
        TW.StatsController.CountV2("button", 1, "store", "daily_reward", "claim");
        if (await Claim.Take<StoreOffers>(button, "/store/gift", from: GiftPicture, closes: false) is { } offers) StoreController.Instance.Take(offers);
        else await StoreController.Instance.Refresh();
    }
}
