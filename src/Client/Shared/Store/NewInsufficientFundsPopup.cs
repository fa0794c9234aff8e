namespace Duzu;

/// <summary>
/// Helps a player who lacks coins or cash for something: with packs that would do, and other ways. It closes as soon as the purse holds enough.
/// </summary>
public sealed class NewInsufficientFundsPopup : PopupBase, IPopupEnable
{
    [Bound] private Label HeaderText = null!, MissingText = null!;
    [Bound] private Row Packs = null!;
    [Bound] private ItemCard Card = null!;
    [Bound] private Button OtherWay = null!, AdButton = null!;
    private readonly List<ItemCard> cards_ = [];
    private string currencyType_ = ItemTypes.Coins, trackingData_ = "";
    private long price_;
    private Action? other_;

    /// <param name="currency">"coins" or "cash".</param>
    /// <param name="price">The price of what the player wanted.</param>
    /// <param name="watchAds">Whether a clip brings some.</param>
    /// <param name="otherToken">The token of a button for something else that the player can do; empty for none.</param>
    /// <param name="other">What that button does.</param>
    /// <param name="source">What they wanted, for statistics.</param>
    public void Init(string currency, long price, bool watchAds, string otherToken, Action? other, string source)
    {
        (currencyType_, price_, other_, trackingData_) = (currency, price, other, source);
        PopupComponent.CloseTracking = ("out_of_currency_popup", source, Match.Current?.InstanceId ?? "");
        var isCash = currency == ItemTypes.Cash;
        HeaderText.UpdateTokenAndRefresh(isCash ? "INSUF_CASH_TOKEN" : "INSUF_COIN_TOKEN");
        MissingText.UpdateTokenAndRefresh("STORE_MISSING",
            ("NUM", $"<sprite name=\"{(isCash ? "cash" : "coin")}\"> {Utils.GetLocaleNumber(Missing(currency, price), compress: false)}"));
        OtherWay.Object.SetActive(other != null);
        if (other != null) OtherWay.Label!.UpdateTokenAndRefresh(otherToken);

        AdButton.Object.SetActive(watchAds);
        var reward = AdsController.Instance.GetRewardForPlacementId(AdsController.RewardedPlacements.LOBBY_FREE_ADS).RewardAmount;
        AdButton.Label!.UpdateTextAndRefresh($"+{Utils.GetLocaleNumber(reward)} <sprite name=\"coin\">");

        var packs = StoreSections.FittingPacks(currency, Missing(currency, price), price, "newInsufficientFundsPopup").Select(pack => pack with
        {
            OnCardClicked = button =>
            {
                TW.StatsController.CountV2("button", 1, "out_of_currency", "buy", currencyType_, trackingData_, Match.Current?.InstanceId ?? "");
                pack.OnCardClicked(button);
            },
        }).ToArray();
        Packs.Object.SetActive(packs.Length > 0);
        Views.ShowEach(packs, cards_, (pack, card) => card.Init(pack), () => Views.Copy(Card, Packs.Object));
        TW.StatsController.CountV2("popup", 1, "out_of_currency_popup", currency, packs.LastOrDefault()?.pkgId ?? "", source);
    }

    /// <summary>
    /// How much the player lacks for a price. At a table the seat knows best how much cash is left. Money on its way to the purse counts, too.
    /// </summary>
    internal static long Missing(string currency, long price)
    {
        var owned = UserController.Instance.Purse.Owned;
        var cash = SceneController.Instance.IsInGame() && Match.Current?.MyCash is { } left ? left : owned.Cash;
        return Math.Max(0, price - (currency == ItemTypes.Cash ? cash : owned.Coins));
    }

    public void OnPopupEnable() => Follow(UserController.Instance.EconomyUpdated, OnPurseChanged);

    private void OnPurseChanged(EconomyUpdateEventArgs change)
    {
        if (Missing(currencyType_, price_) == 0) Hide();
    }

    private void OnWatchAdClicked()
    {
        Count("watch_ad");
        AdsController.Instance.ShowLobbyFreeCoinsAd(nameof(NewInsufficientFundsPopup));
        Hide();
    }

    private void OnOtherWay()
    {
        Count("other");
        Hide();
        other_?.Invoke();
    }

    private void OnStoreClicked()
    {
        Count("store");
        Hide();
        ActionShowStore.Create(currencyType_, source: trackingData_).RunAction();
    }

    private void Count(string button)
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "out_of_currency", button, currencyType_, trackingData_, Match.Current?.InstanceId ?? "");
    }
}
