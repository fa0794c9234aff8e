/*
 * Sells subscriptions: the main popup, its small print, and the card beside the daily bonus. Each
 * way in sets the chosen pack and the source before the popup is enabled; OnPopupEnable then
 * follows purchases and data changes and builds the cards. The card of the daily bonus doesn't buy
 * by itself but opens the main popup, which starts the purchase through PaymentController. The
 * result comes back as an event with the pack's id, which the popup and the bonus card handle
 * separately.
 */
namespace Duzu;

/// <summary>Shows what each subscription brings and costs. For one that is running, shows the time that is left, and the switch for its renewal.</summary>
public sealed class GemsDropSubscriptionPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private SceneObject cardsContainer = null!;
    [Bound] private Toggle Pack = null!;
    [Bound] private Label instantRewardText = null!, dailyRewardText = null!, footerText1 = null!;
    [Bound] private Button buyButton = null!;
    [Bound] private SceneObject Running = null!;
    [Bound] private Label TimeText = null!;
    [Bound] private Toggle Renews = null!;
    private readonly List<Toggle> cardObjects = [];
    private string chosen_ = "", source = "";
    /// <summary>The subscription that the buyer waits for; they may look at others meanwhile.</summary>
    private string buying_ = "";

    private static GemsDropController Drops => GemsDropController.Instance;
    /// <summary>
    /// Sorted by duration on each read, so an index is a place in this order and holds only until
    /// the data changes.
    /// </summary>
    private static GemsDropViewData[] Packs => [.. Drops.Data.configs.OrderBy(pack => pack.Duration)];
    /// <summary>
    /// Null when the data has no pack with the chosen id; the drawing methods then leave the popup
    /// as it is.
    /// </summary>
    private GemsDropViewData? CurrentPack => Drops.Data.configs.Find(pack => pack.pkgId == chosen_);

    public static void Show(string pkgId, string source)
    {
        // Without a popup nothing is counted or shown.
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.GEMS_DROP_SUBSCRIPTION_POPUP_V2) is not { } popup) return;
        TW.StatsController.CountV2("button", 1, source, "", pkgId);
        // These fields have to be set before ShowPopup, because OnPopupEnable counts chosen_ and
        // marks its card.
        var offer = popup.GetComponent<GemsDropSubscriptionPopup>()!;
        (offer.chosen_, offer.source) = (pkgId, source);
        PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>Shows all subscriptions, with the one in the middle chosen.</summary>
    public void InitV2(string from) => (chosen_, source) = (Packs.Take(2).Last().pkgId, from);

    /// <summary>
    /// UpdateUI sets this switch with SetSilently, so that a refresh doesn't come back here as if
    /// the player had changed the renewal.
    /// </summary>
    protected override void OnCreated() => Renews.Changed += renews => Log.Watch(Drops.SetRenewal(CurrentPack!, renews));

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "subscription_purchase_popup", "open", chosen_);
        Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPackPurchaseComplete);
        Follow(Drops.Changed, setUpCards);
        setUpCards();
        // With a single pack there is no choice to count. Otherwise the pack that is chosen on
        // opening is counted like a click on its card.
        if (Packs is { Length: > 1 } packs) CountChoice(Array.FindIndex(packs, pack => pack.pkgId == chosen_));
        // The time left moves on between data changes too, so it's written again each second.
        Schedule(ShowTime, 1, 1);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        TW.StatsController.CountV2("button", 1, "subscription_purchase_popup", "", "close");
        // The popup may be closed while a purchase is still waiting, and the button shouldn't keep
        // its spinner for the next opening.
        Utils.HideSpinner(buyButton.Object);
    }

    private void setUpCards()
    {
        // Cards are built anew on every data change, since packs, prices and running times may all
        // differ. The list is cleared with them, so that it holds no destroyed card.
        foreach (var card in cardObjects) card.Object.Destroy();
        cardObjects.Clear();
        // One pack leaves nothing to choose, so the row is hidden; its card is still built and
        // counted as shown.
        cardsContainer.SetActive(Packs.Length > 1);
        foreach (var (i, pack) in Packs.Index())
        {
            TW.StatsController.CountV2("popup", 1, "subscription_popup_v2", "show", pack.pkgId, source);
            var card = Views.Copy(Pack, cardsContainer);
            card.Object.FindDeep("Label")!.GetComponent<Label>()!.UpdateTokenAndRefresh("SUBSCRIPTION_DAYS", ("NUM", $"{(int)pack.Duration}"));
            card.Object.FindDeep("Note")!.GetComponent<Label>()!.Text = PriceOf(pack);
            card.Object.FindDeep("Mark")!.SetActive(pack.timeLeft > 0);
            // Set silently and before the handler below is attached, so that building the cards
            // doesn't count as a click.
            card.SetSilently(pack.pkgId == chosen_);
            // A card that is switched off raises Changed as well; only the one switched on makes a
            // choice. Each handler keeps the index and pack of its own turn of the loop.
            card.Changed += isOn => { if (isOn) OnClickCardPack(i, pack); };
            cardObjects.Add(card);
        }
        UpdateUI();
    }

    private void OnClickCardPack(int index, GemsDropViewData pack)
    {
        SoundManager.Instance.PlayClickSound();
        // Has to come before CountChoice and UpdateUI, which both read chosen_.
        chosen_ = pack.pkgId;
        CountChoice(index);
        UpdateUI();
    }

    private void CountChoice(int index) => TW.StatsController.CountV2("button", index, "subscription_popup_v2", "card_click", chosen_, source);

    private void UpdateUI()
    {
        if (CurrentPack is not { } pack) return;
        instantRewardText.Text = Utils.GetLocaleNumber(pack.OneTimeReward);
        dailyRewardText.Text = Utils.GetLocaleNumber(pack.DailyReward);
        var isRunning = pack.timeLeft > 0;
        Running.SetActive(isRunning);
        // The buy button and the running part take turns: a timeLeft of 0 shows the button,
        // anything above it shows the time and the renewal switch.
        buyButton.Object.SetActive(!isRunning);
        buyButton.Label!.UpdateTextAndRefresh(GetLocalPrizeString(pack));
        Renews.SetSilently(pack.renews);
        footerText1.UpdateTokenAndRefresh(isRunning ? "SUBSCRIPTION_RUNS_NOTE" : "SUBSCRIPTION_TERMS",
            ("TOTAL", Utils.GetLocaleNumber(pack.totalRewardValue)), ("NUM", $"{(int)pack.Duration}"), ("PRICE", PriceOf(pack)));
        ShowTime();
    }

    private void ShowTime()
    {
        // The pattern fails for a missing pack as well as for one that isn't running, and the
        // label then keeps its text, within the part that UpdateUI hides.
        if (CurrentPack is { timeLeft: > 0 } pack)
            TimeText.UpdateTokenAndRefresh(pack.renews ? "SUBSCRIPTION_RENEWS_IN" : "SUBSCRIPTION_ENDS_IN",
                ("TIME", LobbyCard.TimeText(Drops.SecondsLeft(pack.timeLeft))));
    }

    private void OnBuyButtonClick()
    {
        // Checked first, so that an offline press is neither counted nor leaves a spinner.
        if (Utils.CheckAndShowOfflinePopup()) return;
        TW.StatsController.CountV2("button", 1, "subscription_purchase_popup", "", "buy_now");
        Utils.ShowSpinner(buyButton.Object);
        // Stored before Purchase is called, so that even a result that comes at once finds its id.
        // chosen_ wouldn't do, as it changes when the player looks at another card.
        buying_ = chosen_;
        PaymentController.Instance.Purchase(buying_, "subscription_purchase_popup");
    }

    private void OnPackPurchaseComplete(string pkgId, bool success)
    {
        // Results of other purchases, such as bundles bought elsewhere, mustn't stop this spinner
        // or close the popup.
        if (pkgId != buying_) return;
        Utils.HideSpinner(buyButton.Object);
        // After a failure the popup stays open with the button free for another try.
        if (success) Hide();
    }

    private void OnInfoBtnClicked()
    {
        // The pack is tested first, so the info popup isn't created when there is nothing to
        // describe.
        if (CurrentPack is not { } pack || PopupController.Instance.CreateAndGetPopup(POPUPS.GEMS_DROP_SUBSCRIPTION_INFO_POPUP) is not { } popup) return;
        TW.StatsController.CountV2("button", 1, "subscription", "info", pack.pkgId);
        popup.GetComponent<GemsDropSubscriptionInfoPopup>()!.Init(pack, source);
        PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>The price, with the time after which it's due again.</summary>
    internal static string GetLocalPrizeString(GemsDropViewData pack) => LanguageManager.Instance.GetText(pack.Duration switch
    {
        DurationType.Week => "SUBSCRIPTION_PRICE_WEEK_TOKEN",
        DurationType.BiWeekly => "SUBSCRIPTION_PRICE_BIWEEKLY_TOKEN",
        DurationType.Month => "SUBSCRIPTION_PRICE_MONTH_TOKEN",
        _ => "SUBSCRIPTION_PRICE_BIMONTHLY_TOKEN",
    }, ("NUM", PriceOf(pack)));

    /// <summary>
    /// The popup, the small print and the bonus card all take the price from here, so that they
    /// show the same one.
    /// </summary>
    internal static string PriceOf(GemsDropViewData pack) => BundleController.PriceOf(pack.pkgId, pack.price);
}

/// <summary>The small print, in a size that can be read.</summary>
public sealed class GemsDropSubscriptionInfoPopup : PopupBase
{
    [Bound] private Label des1 = null!, des4 = null!;
    /// <summary>
    /// Kept from Init for the counts of the two links, which are pressed later.
    /// </summary>
    private string pkgId_ = "", source_ = "";

    public void Init(GemsDropViewData pack, string source)
    {
        (pkgId_, source_) = (pack.pkgId, source);
        var args = new Dictionary<string, string>
        {
            ["TOTAL"] = Utils.GetLocaleNumber(pack.OneTimeReward), ["DAILY"] = Utils.GetLocaleNumber(pack.DailyReward),
            ["NUM"] = $"{(int)pack.Duration}", ["PRICE"] = GemsDropSubscriptionPopup.PriceOf(pack),
        };
        // Only Week has texts of its own; BiWeekly, for example, takes the MONTH texts, with its
        // length filled in through NUM.
        var isWeek = pack.Duration == DurationType.Week;
        des1.UpdateTokenAndRefresh(isWeek ? "SUBSCRIPTION_INFO_DESCRIPTION_WEEK_1" : "SUBSCRIPTION_INFO_DESCRIPTION_MONTH_1", args);
        des4.UpdateTokenAndRefresh(isWeek ? "SUBSCRIPTION_INFO_DESCRIPTION_WEEK_4" : "SUBSCRIPTION_INFO_DESCRIPTION_MONTH_4", args);
        // Comes after the ids are stored, because Count sends them along.
        Count("popup", "info_popup");
    }

    private void Count(string counter, string phylum) => TW.StatsController.CountV2(counter, 1, "subscription", phylum, pkgId_, source_);

    private void OpenTerms()
    {
        Count("button", "open_terms");
        OpenURLWithOptions.Open(ConstantsDuzu.TermsURL);
    }

    private void OpenPrivacyPolicy()
    {
        Count("button", "open_privacy");
        OpenURLWithOptions.Open(ConstantsDuzu.PrivacyPolicyURL);
    }
}

/// <summary>Offers a subscription beside the daily bonus.</summary>
public sealed class GemsDropDailyBonusCard : Component
{
    private const string Source = "dailyBonus";

    [Bound] private Label totalValueText = null!, perDayRewardTxt = null!;
    [Bound] private Button buyButton = null!;

    /// <summary>
    /// Asked of the controller on each read, so it can turn null between two uses; methods take it
    /// into a local before they work with it.
    /// </summary>
    private static GemsDropViewData? Pack => GemsDropController.Instance.GetDailyBonusPackInfo();

    protected override void OnCreated() => Follow(PaymentController.Instance.OnPackPurchaseComplete, OnPackPurchaseComplete);

    protected override void OnEnabled()
    {
        Follow(GemsDropController.Instance.Changed, Refresh);
        Refresh();
        // Counted after Refresh, and only when there is a pack, so a card that has just switched
        // itself off isn't counted as shown.
        if (Pack != null) TW.StatsController.CountV2("popup", 1, "subscription_purchase_dailyBonus", "show");
    }

    private void Refresh()
    {
        // Without a pack to offer the whole card is switched off, and the labels aren't touched.
        if (Pack is not { } pack)
        {
            Object.SetActive(false);
            return;
        }
        totalValueText.Text = Utils.GetLocaleNumber(pack.totalRewardValue);
        perDayRewardTxt.UpdateTokenAndRefresh("SUBSCRIPTION_V2_INFO_3",
            ("NOW", Utils.GetLocaleNumber(pack.OneTimeReward)), ("NUM", Utils.GetLocaleNumber(pack.DailyReward)), ("DAYS", $"{(int)pack.Duration}"));
        buyButton.Label!.Text = GemsDropSubscriptionPopup.PriceOf(pack);
    }

    /// <summary>Opens the popup of subscriptions, which says what the player agrees to before they pay.</summary>
    private void OnBuyButtonClick()
    {
        // The pack is tested before the connection, so a press without an offer doesn't bring up
        // the offline popup.
        if (Pack is not { } pack || Utils.CheckAndShowOfflinePopup()) return;
        TW.StatsController.CountV2("button", 1, "subscription_purchase_dailyBonus", pack.pkgId, "buy_now");
        GemsDropSubscriptionPopup.Show(pack.pkgId, Source);
    }

    /// <summary>Closes the popups that would cover the first day's cash on its way to the inbox.</summary>
    private void OnPackPurchaseComplete(string pkgId, bool success)
    {
        // IsNew is asked only after a success. A failed purchase, or a pack that isn't new, leaves
        // the popups open.
        if (!success || !GemsDropController.Instance.IsNew(pkgId)) return;
        PopupController.Instance.HidePopup(POPUPS.Hash("RewardHubPopup"));
        // The popup that this card sits in, found through its parents, so the card needn't know
        // its name.
        PopupController.Instance.HidePopup(Object.GetComponentInParent<PopupComponent>());
    }
}

public static partial class POPUPS
{
    /// <summary>
    /// Add turns the path into the number by which PopupController creates the popup.
    /// </summary>
    public static readonly int GEMS_DROP_SUBSCRIPTION_POPUP_V2 = Add("Popups/Lobby/GemsDropSubscription/GemsDropSubscriptionPopupV2");
    public static readonly int GEMS_DROP_SUBSCRIPTION_INFO_POPUP = Add("Popups/Lobby/GemsDropSubscription/GemsDropSubscriptionInfoPopup");
    public static readonly int GEMS_DROP_FTUE_POPUP = Add("Popups/Lobby/GemsDropSubscription/GemsDropFtuePopup");
}
