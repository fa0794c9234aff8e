namespace Duzu;

public static partial class POPUPS
{
    public static readonly int NEWPLAYER_IAP_POPUP = Add("Popups/Lobby/NewPlayerIapPopup");
}

/// <summary>Small packs beside each other, for players who have never paid or who lack something at this moment.</summary>
public sealed class NewPlayerIapPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const int MostCards = 3;

    [Bound] private Label headerText = null!, descText = null!;
    [Bound] private SceneObject Packs = null!;
    [Bound] private NewIAPPopupCards Pack = null!;
    private readonly List<NewIAPPopupCards> offerPackCards = [];
    private List<EppIapPack> _packList = [];
    private bool isInsufficientFundsPopup_;
    /// <summary>Whether cash is missing: coins wouldn't help.</summary>
    public bool IsForCash { get; private set; }
    /// <summary>Whether the popup has come without the player asking for it.</summary>
    public bool ShowsItself { get; private set; }

    private static EarlyPayerIapController Offers => EarlyPayerIapController.Instance;

    public static SceneObject? Create(Action<NewPlayerIapPopup> fill)
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.NEWPLAYER_IAP_POPUP);
        if (popup != null) fill(popup.GetComponent<NewPlayerIapPopup>()!);
        return popup;
    }

    /// <summary>Fills the popup; what it says follows the last game.</summary>
    /// <param name="statsInfo">The reason why it's shown, for statistics; empty for the player's own wish.</param>
    /// <param name="lacksCoins">Whether the player lacks coins for the game that they want: the popup then says so.</param>
    public void Initialize(string statsInfo = "", bool lacksCoins = false)
    {
        (isInsufficientFundsPopup_, IsForCash, ShowsItself) = (false, false, statsInfo.Length > 0);
        PopupComponent.setTrackingData(Offers.GetPopupTrackingData(statsInfo));
        var last = Match.Last;
        var isCheerful = !lacksCoins && last.Initialized && (SceneController.Instance.IsInGame() || last.FinalRank == 1);
        Fill(Offers.PopupPacks,
            lacksCoins ? "INSUF_COIN_TOKEN" : !last.Initialized ? "OUT_OF_CURRENCY_TITLE" : isCheerful ? "SPECIAL_OFFER_TOKEN" : "LOST_COINS",
            isCheerful ? "GRAB_DEAL_TOKEN" : "RECOVER_COINS_NOW_TOKEN");
        TW.StatsController.CountV2("popup", 1, "epp_v2");
    }

    /// <param name="type">"coins" or "cash".</param>
    /// <param name="amt">What is missing: smaller packs would be of no use.</param>
    /// <param name="context">What the player wanted, for statistics.</param>
    public void ShowOutOfCurrency(string type, long amt, string context)
    {
        (isInsufficientFundsPopup_, IsForCash, ShowsItself) = (true, type == ItemTypes.Cash, false);
        var purchaseType = type == ItemTypes.Coins ? EppIapPack.Coin : type;
        var all = Offers.GetIapConfig()?.GetPacks(purchaseType) ?? [];
        var enough = all.FindAll(pack => Offers.Holds(pack, amt));
        var isCash = purchaseType == EppIapPack.Cash;
        Fill(enough.Count >= MostCards ? enough : [.. all.TakeLast(MostCards)], isCash ? "OUT_OF_CASH" : "OUT_OF_CURRENCY_TITLE",
            isCash ? "RECOVER_CASH_NOW" : "RECOVER_COINS_NOW_TOKEN");
        TW.StatsController.CountV2("popup", 1, "epp_out_of_currency_popup", purchaseType, "", context);
    }

    private void Fill(List<EppIapPack> packs, string header, string description)
    {
        PopupComponent.closeButtonBehaviour = BundleController.IsInsistent && !isInsufficientFundsPopup_
            ? CloseButtonBehaviourType.AppearAfterDelay
            : CloseButtonBehaviourType.Default;
        headerText.UpdateTokenAndRefresh(header);
        descText.UpdateTokenAndRefresh(description);
        foreach (var old in offerPackCards) old.Object.Destroy();
        offerPackCards.Clear();
        _packList = [.. packs.Where(pack => Offers.FetchIAPrewards().ContainsKey(pack.pkgId)).Take(MostCards)];
        foreach (var (i, pack) in _packList.Index())
        {
            var (card, rewards) = (Views.Copy(Pack, Packs), Offers.FetchIAPrewards()[pack.pkgId]);
            if (isInsufficientFundsPopup_) card.InitOnlyCurrency(rewards[0], i);
            else card.Init(rewards, i);
            card.Sell(pack, i, OnPurchaseClick);
            foreach (var reward in isInsufficientFundsPopup_ ? rewards.Take(1) : rewards)
                TW.StatsController.CountV2("popup", reward.point, "epp_iap_popup_v2", "pack_visible", pack.pkgId, $"{i}");
            offerPackCards.Add(card);
        }
    }

    public void OnPopupEnable() => Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPurchaseDone);

    public void OnPopupDisable()
    {
        TW.StatsController.CountV2("button", 0, "epp_iap_popup", "", "close");
    }

    /// <summary>Locks all buttons: one pack is bought at a time.</summary>
    private void OnPurchaseClick()
    {
        foreach (var card in offerPackCards) card.SetInteractable(false);
    }

    private void OnPurchaseDone(string id, bool isBought)
    {
        foreach (var card in offerPackCards) card.SetInteractable(true);
        if (isBought && _packList.Exists(pack => pack.pkgId == id)) Hide();
    }
}

/// <summary>One of the packs: what is in it, and its price.</summary>
public sealed class NewIAPPopupCards : Component
{
    /// <summary>The place of the pack that holds most for the money.</summary>
    private const int MostValue = 2;

    /// <summary>Places for one, two and more different things.</summary>
    [Bound] private SceneObject singleItemContainerRect = null!, twoItemContainerRect = null!, threeItemContainerRect = null!;
    /// <summary>Heaps of one currency: the better the pack, the more.</summary>
    [Bound] private SceneObject singleCurrencyContainer = null!;
    [Bound] private Picture[] currencyIconContainers = null!;
    [Bound] private Label Contents = null!, discountText = null!, discountLayerPriceOffer = null!;
    [Bound] private SceneObject Extra = null!, discountLayerRef = null!, bestValueTxt = null!;
    [Bound] private CanvasGroup Purchase = null!;
    [Bound] private OfferButton btnReference = null!;

    private static string ArtOf(TokkaraPassReward reward) => BundleItemCard.Heap(reward) ?? RewardRendererHelper.GetRenderValues(reward).Art;

    public void Init(List<TokkaraPassReward> rewards, int index)
    {
        SceneObject[] containers = [singleItemContainerRect, twoItemContainerRect, threeItemContainerRect];
        var shown = Math.Min(rewards.Count, containers.Length);
        for (var i = 0; i < containers.Length; i++) containers[i].SetActive(i == shown - 1);
        singleCurrencyContainer.SetActive(false);
        foreach (var (icon, reward) in containers[shown - 1].GetComponentsInChildren<Picture>().Zip(rewards)) icon.Art = ArtOf(reward);
        ShowContents(rewards, index);
    }

    public void InitOnlyCurrency(TokkaraPassReward reward, int index)
    {
        foreach (var container in new[] { singleItemContainerRect, twoItemContainerRect, threeItemContainerRect }) container.SetActive(false);
        singleCurrencyContainer.SetActive(true);
        foreach (var (i, icon) in currencyIconContainers.Index())
        {
            icon.Object.SetActive(i <= index);
            icon.Art = ArtOf(reward);
        }
        ShowContents([reward], index);
    }

    private void ShowContents(List<TokkaraPassReward> rewards, int index)
    {
        Contents.Text = string.Join('\n', rewards.Select(BundleItemCard.Describe));
        bestValueTxt.SetActive(index == MostValue);
    }

    public void Sell(EppIapPack pack, int index, Action pressed)
    {
        UpdateDiscountText(pack.offerPercent);
        discountLayerPriceOffer.Text = pack.cutPrice is { Length: > 0 } before ? BundleController.PriceOf(pack.cutPkgId, before) : "";
        discountLayerRef.SetActive(discountLayerPriceOffer.Text.Length > 0);
        btnReference.Set(pack.pkgId, pack.prices, "newPlayerEarlyRewardGrant");
        btnReference.Pressed = () =>
        {
            TW.StatsController.CountV2("button", index + 1, "epp_iap_popup", "click", pack.pkgId, EarlyPayerIapController.GetSourceInfo());
            pressed();
        };
    }

    private void UpdateDiscountText(string qty)
    {
        Extra.SetActive(qty.Length > 0);
        discountText.Text = $"+{qty}%";
    }

    public void SetInteractable(bool interactable) => Purchase.Interactable = interactable;
}

/// <summary>Shows the packs to players who have never paid.</summary>
public sealed class ActionShowNewIAPPopup : PopupAction
{
    private string statsInfo = "";
    private bool ignoreFrequency, lacksCoins_;

    /// <param name="statsInfo">The reason why it's shown, for statistics.</param>
    /// <param name="ignoreFrequency">Whether the player has asked for it.</param>
    /// <param name="lacksCoins">Whether the player lacks coins for the game that they want.</param>
    public static ActionShowNewIAPPopup Create(string statsInfo, bool ignoreFrequency, bool lacksCoins = false) =>
        new() { statsInfo = statsInfo, ignoreFrequency = ignoreFrequency, lacksCoins_ = lacksCoins };

    public override void Start()
    {
        if (!ignoreFrequency && !EarlyPayerIapController.Instance.canShowIAP
            || NewPlayerIapPopup.Create(popup => popup.Initialize(statsInfo, lacksCoins_)) is not { } packs)
            return;
        PopupController.Instance.ShowPopup(packs, statOverride: packs.GetComponent<PopupComponent>()!.PopUpTrackingData);
        if (!ignoreFrequency) EarlyPayerIapController.Instance.CountShown();
    }
}
