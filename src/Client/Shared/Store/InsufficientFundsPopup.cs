namespace Duzu;

/// <summary>Says plainly that coins or cash are missing, on servers that recommend no pack: it has the way to the store, and for coins a clip.</summary>
public sealed class InsufficientFundsPopup : PopupBase
{
    [Bound] private Label HeaderText = null!, Message = null!;
    [Bound] private Button AdButton = null!, CancelButton = null!;
    private string currencyType_ = "", context_ = "";

    /// <param name="type">"coins" or "cash".</param>
    /// <param name="watchAds">Whether a clip brings some.</param>
    /// <param name="context">What the player wanted, for statistics.</param>
    public void Init(string type, bool watchAds, string context)
    {
        (currencyType_, context_) = (type, context);
        PopupComponent.CloseTracking = ("out_of_currency_popup", context, Match.Current?.InstanceId ?? "");
        HeaderText.UpdateTokenAndRefresh(type == ItemTypes.Cash ? "INSUF_CASH_TOKEN" : "INSUF_COIN_TOKEN");
        Message.UpdateTokenAndRefresh(type == ItemTypes.Cash ? "INSUF_CASH_MSG" : "DUZU_ENOUGHCOINS_TOKEN");
        AdButton.Object.SetActive(watchAds);
        var reward = AdsController.Instance.GetRewardForPlacementId(AdsController.RewardedPlacements.LOBBY_FREE_ADS).RewardAmount;
        AdButton.Label!.UpdateTextAndRefresh($"+{Utils.GetLocaleNumber(reward)} <sprite name=\"coin\">");
        CancelButton.Object.SetActive(!watchAds);
        TW.StatsController.CountV2("popup", 1, "out_of_currency_popup", type, "", context);
    }

    private void OnWatchAdClicked()
    {
        Count("watch_ad");
        AdsController.Instance.ShowLobbyFreeCoinsAd(nameof(InsufficientFundsPopup));
    }

    private void OnBuyClicked()
    {
        Count("store");
        ActionShowStore.Create(currencyType_, source: context_).RunAction();
    }

    private void OnCancelClicked() => Count("cancel");

    private void Count(string button)
    {
        SoundManager.Instance.PlaySound(button == "cancel" ? SOUNDS.CLICK_2 : SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("popup", 1, "button", "out_of_currency", button, context_, Match.Current?.InstanceId ?? "");
        Hide();
    }
}
