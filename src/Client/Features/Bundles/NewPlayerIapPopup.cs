/*
 * Sells up to three small packs in one popup, with a text that fits the reason it appears. Create
 * makes the popup and lets its caller fill it: Initialize follows the result of the last game,
 * ShowOutOfCurrency follows a missing amount, and both end in Fill, which builds the cards.
 * ActionShowNewIAPPopup takes the first way, shows the popup and has the showing counted unless
 * the player asked for it. A purchase of a shown pack closes the popup.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int NEWPLAYER_IAP_POPUP = Add("Popups/Lobby/NewPlayerIapPopup");
}

/// <summary>Small packs beside each other: for who has never paid, or for who lacks something at this moment.</summary>
public sealed class NewPlayerIapPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const int MostCards = 3;

    [Bound] private Label headerText = null!, descText = null!;
    [Bound] private SceneObject Packs = null!;
    [Bound] private NewIAPPopupCards Pack = null!;
    private readonly List<NewIAPPopupCards> offerPackCards = [];
    private List<EppIapPack> _packList = [];

    private static EarlyPayerIapController Offers => EarlyPayerIapController.Instance;

    /// <summary>
    /// If there is no popup, fill isn't called and null comes back; showing it is left to the
    /// caller.
    /// </summary>
    public static SceneObject? Create(Action<NewPlayerIapPopup> fill)
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.NEWPLAYER_IAP_POPUP);
        if (popup != null) fill(popup.GetComponent<NewPlayerIapPopup>()!);
        return popup;
    }

    /// <summary>What it says follows the last game.</summary>
    public void Initialize()
    {
        var me = LastGame.Load()?.Players.FirstOrDefault(player => player.IsMe);
        // Only a player who is found in the last game and didn't come first reads about lost
        // coins; all others get the special offer.
        var hasWon = me is { Place: 1 };
        Fill(Offers.GetIapConfig()?.GetPacks(Offers.isEligibleForNewEppPacks ? EppIapPack.Epp : "") ?? [], me == null || hasWon ? "SPECIAL_OFFER_TOKEN" : "LOST_COINS", me == null || hasWon ? "GRAB_DEAL_TOKEN" : "RECOVER_COINS_NOW_TOKEN");
        TW.StatsController.CountV2("popup", 1, "epp_v2");
    }

    /// <param name="type">"coins" or "cash".</param>
    /// <param name="amt">What is missing: smaller packs would be of no use.</param>
    /// <param name="context">What the player wanted, for statistics.</param>
    public void ShowOutOfCurrency(string type, long amt, string context)
    {
        var purchaseType = type == ItemTypes.Coins ? EppIapPack.Coin : type;
        var all = Offers.GetIapConfig()?.GetPacks(purchaseType) ?? [];
        // One reward alone has to reach amt, rewards aren't added up: two of 500 don't cover 800.
        // A pack without known rewards doesn't count as enough.
        var enough = all.FindAll(pack => Offers.FetchIAPrewards().GetValueOrDefault(pack.pkgId)?.Exists(reward => reward.point >= amt) == true);
        var isCash = purchaseType == EppIapPack.Cash;
        // With fewer than three that are enough, the last three of all are taken instead: for 800
        // out of packs with 100, 500, 1000 and 2000 that is 500, 1000 and 2000.
        Fill(enough.Count >= MostCards ? enough : [.. all.TakeLast(MostCards)], isCash ? "OUT_OF_CASH" : "OUT_OF_CURRENCY_TITLE", isCash ? "RECOVER_CASH_NOW" : "RECOVER_COINS_NOW_TOKEN");
        TW.StatsController.CountV2("popup", 1, "epp_out_of_currency_popup", purchaseType, "", context);
    }

    private void Fill(List<EppIapPack> packs, string header, string description)
    {
        PopupComponent.closeButtonBehaviour = BundleController.IsInsistent ? CloseButtonBehaviourType.AppearAfterDelay : CloseButtonBehaviourType.Default;
        headerText.UpdateTokenAndRefresh(header);
        descText.UpdateTokenAndRefresh(description);
        foreach (var old in offerPackCards) old.Object.Destroy();
        offerPackCards.Clear();
        // Packs without rewards are dropped before three are taken, so they use up no place, and
        // the lookup by pkgId below finds its key.
        _packList = [.. packs.Where(pack => Offers.FetchIAPrewards().ContainsKey(pack.pkgId)).Take(MostCards)];
        foreach (var (i, pack) in _packList.Index())
        {
            var card = Views.Copy(Pack, Packs);
            card.Init(pack, Offers.FetchIAPrewards()[pack.pkgId], i);
            offerPackCards.Add(card);
        }
    }

    public void OnPopupEnable() => PaymentController.Instance.OnPackPurchaseComplete += OnPurchaseDone;

    public void OnPopupDisable()
    {
        if (PaymentController.NullableInstance is { } payments) payments.OnPackPurchaseComplete -= OnPurchaseDone;
        TW.StatsController.CountV2("button", 0, "epp_iap_popup", "", "close");
    }

    private void OnPurchaseDone(string id, bool isBought)
    {
        if (isBought && _packList.Exists(pack => pack.pkgId == id)) Hide();
    }
}

/// <summary>One of them: what is in it, and its price.</summary>
public sealed class NewIAPPopupCards : Component
{
    /// <summary>The third holds most for the money.</summary>
    private const int MostValue = 2;

    [Bound] private Picture Heap = null!;
    [Bound] private Label Contents = null!, discountText = null!, discountLayerPriceOffer = null!;
    [Bound] private SceneObject Extra = null!, discountLayerRef = null!, bestValueTxt = null!;
    [Bound] private OfferButton btnReference = null!;

    /// <summary>
    /// rewards must not be empty, as the first one gives the picture. index is the place counted
    /// from 0, so with fewer than three cards none is marked as best value.
    /// </summary>
    public void Init(EppIapPack pack, List<TokkaraPassReward> rewards, int index)
    {
        Heap.Art = BundleItemCard.Heap(rewards[0]) ?? RewardRendererHelper.GetRenderValues(rewards[0]).Art;
        Contents.Text = string.Join('\n', rewards.Select(BundleItemCard.Describe));
        bestValueTxt.SetActive(index == MostValue);
        Extra.SetActive(pack.offerPercent.Length > 0);
        discountText.Text = $"+{pack.offerPercent}%";
        // Without a cutPrice the text is empty, and by that the next line hides the whole layer.
        discountLayerPriceOffer.Text = pack.cutPrice is { Length: > 0 } before ? BundleController.PriceOf(pack.cutPkgId, before) : "";
        discountLayerRef.SetActive(discountLayerPriceOffer.Text.Length > 0);
        btnReference.Set(pack.pkgId, pack.prices, "newPlayerEarlyRewardGrant");
        // Clicks report the place from 1, while pack_visible below reports it from 0: the third
        // card is 3 here and 2 there.
        btnReference.Pressed = () => TW.StatsController.CountV2("button", index + 1, "epp_iap_popup", "click", pack.pkgId);
        foreach (var reward in rewards) TW.StatsController.CountV2("popup", reward.point, "epp_iap_popup_v2", "pack_visible", pack.pkgId, $"{index}");
    }
}

/// <summary>Shows them to who has never paid.</summary>
public sealed class ActionShowNewIAPPopup : PopupAction
{
    private bool ignoreFrequency;

    /// <param name="ignoreFrequency">The player has asked for it.</param>
    public static ActionShowNewIAPPopup Create(bool ignoreFrequency) => new() { ignoreFrequency = ignoreFrequency };

    public override void Start()
    {
        // && binds before ||, so the frequency is checked first and no popup is made when it
        // forbids one; ignoreFrequency skips that check.
        if (!ignoreFrequency && !EarlyPayerIapController.Instance.canShowIAP || NewPlayerIapPopup.Create(popup => popup.Initialize()) is not { } packs) return;
        PopupController.Instance.ShowPopup(packs);
        if (!ignoreFrequency) EarlyPayerIapController.Instance.CountShown();
    }
}
