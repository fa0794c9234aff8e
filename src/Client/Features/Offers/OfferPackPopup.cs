using System.Collections;

namespace Duzu;

public static partial class POPUPS
{
    public static readonly int OFFER_PACK_BUNDLE_POPUP = Add("Popups/Lobby/OfferPackBundlePopup");
}

/// <summary>
/// Bundles with presents on top, one on each page. Once one is bought, the player opens its presents one by one. What is left unopened
/// comes all the same.
/// </summary>
public sealed class OfferPackPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const string PurchaseSource = "OfferPackBundle", StatsKingdom = "offer_packs_lobby";
    private const float UntilItCloses = .3f;

    [Bound] private Label Plate = null!, onePlusTxtNormal = null!, getFreeText = null!;
    [Bound] private BannerScrollSnapPooled bannerScrollSnap = null!;
    [Bound] private SceneObject prev = null!, next = null!;
    [Bound] private OfferClock EnabledTimerLayer = null!;
    [Bound] private SceneObject bundleItemsLayout = null!, offerPackCards = null!, bottomBuySectionRef = null!, nudgeRef = null!;
    [Bound] private BundleItemCard bundleItemCard = null!;
    [Bound] private OfferPackCard offerPackCard = null!;
    [Bound] private OfferButton BuyButton = null!;
    private readonly List<OfferPackCard> gifts_ = [];
    private BundlePackData[] _offerBundles = [];
    private BundlePackData pack_ = new();
    private bool purchaseDone;

    private static string Unopened => $"{CacheKeys.OFFER_PACK_AUTO_GRANT_REWARDS_KEY}_{DuzuCache.Pid}";

    /// <param name="first">The one that is seen first.</param>
    /// <param name="source">Who shows it, for statistics.</param>
    public static SceneObject? Create(BundlePackData first, string source)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.OFFER_PACK_BUNDLE_POPUP) is not { } popup) return null;
        BundlePackData[] packs = [first, .. BundleController.Instance.GetEligibleOfferPackBundles().Where(pack => pack != first)];
        popup.GetComponent<OfferPackPopup>()!.Init(packs);
        popup.GetComponent<PopupComponent>()!.setTrackingData(new() { class_ = source, family = string.Join('_', packs.Select(pack => pack.BundleId)) });
        return popup;
    }

    protected override void OnCreated()
    {
        bannerScrollSnap.OnSelectionPageChangedEvent += page =>
        {
            bannerScrollSnap.ForEachLiveCell(Light);
            Show(_offerBundles[page]);
            TW.StatsController.CountV2("popup", 1, StatsKingdom, $"slot_{page}", _offerBundles[page].PackageId, _offerBundles[page].BundleId);
        };
    }

    /// <summary>What is on the page in front has its turns.</summary>
    private void Light(SceneObject cell, int page)
    {
        var spotlight = cell.GetComponentInChildren<BundleSpotlight>(true)!;
        if (page == bannerScrollSnap.CurrentPage) spotlight.AnimateItems(_offerBundles[page].Items.Shown());
        else spotlight.StopSpotlightPreviewForStoreCarousel();
    }

    public void Init(BundlePackData[] packs)
    {
        Offer(packs);
        Show(packs[0]);
    }

    private void Offer(BundlePackData[] packs)
    {
        _offerBundles = packs;
        bannerScrollSnap.InitPooled(packs.Length, (cell, page) =>
        {
            cell.GetComponentInChildren<BundleScene>(true)!.Show(packs[page]);
            Light(cell, page);
        });
    }

    private void Show(BundlePackData pack)
    {
        // The page of the one that was bought has become the first, and the only one.
        if (pack == pack_ && purchaseDone) return;
        (pack_, purchaseDone) = (pack, false);
        foreach (var old in gifts_) old.Object.Destroy();
        gifts_.Clear();
        Plate.UpdateTokenAndRefresh(pack.TitleText);
        onePlusTxtNormal.Text = $"1 + {pack.Rewards.Count}";
        getFreeText.UpdateTokenAndRefresh("GET_REST_FREE_TEXT", new Dictionary<string, string> { ["NUM"] = $"{pack.Rewards.Count}" });
        BundleItemCard.Fill(bundleItemCard, bundleItemsLayout, pack.Items.Shown());
        foreach (var gift in pack.Rewards)
        {
            var card = Views.Copy(offerPackCard, offerPackCards);
            card.Show(TokkaraPassReward.DeserializeBulk(gift)[0], () => Open(card));
            gifts_.Add(card);
        }
        bottomBuySectionRef.SetActive(true);
        ShowArrows();
        BuyButton.Set(pack.PackageId, BundleController.PricesOf(pack), PurchaseSource);
        BuyButton.Pressed = () => TW.StatsController.CountV2("button", 1, StatsKingdom, pack.BundleId, "purchase");
        EnabledTimerLayer.Count(() => BundleController.Instance.SecondsLeft(pack), () =>
        {
            if (!purchaseDone) Hide();
        });
    }

    private void ShowArrows()
    {
        prev.SetActive(bannerScrollSnap.CurrentPage > 0);
        next.SetActive(bannerScrollSnap.CurrentPage < _offerBundles.Length - 1);
    }

    private void FireStatsOnPrevClicked() => Turn(-1, "Previous");
    private void FireStatsOnNextClicked() => Turn(1, "Next");

    private void Turn(int by, string direction)
    {
        SoundManager.Instance.PlaySound(SOUNDS.CLICK_1, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("button", 1, StatsKingdom, $"slot_{bannerScrollSnap.CurrentPage}", $"slot_{bannerScrollSnap.CurrentPage + by}", direction);
        bannerScrollSnap.GoToScreen(bannerScrollSnap.CurrentPage + by);
    }

    public void OnPopupEnable()
    {
        nudgeRef.SetActive(false);
        PaymentController.Instance.Presents = UpdateRewardData;
    }

    public void OnPopupDisable()
    {
        if (PaymentController.NullableInstance is { } payments) payments.Presents = null;
        CancelAll();
        TW.StatsController.CountV2("button", 1, StatsKingdom, "", "close");
        CheckForAutoGrantBeforeHide();
    }

    /// <summary>They are the player's already, and wait here to be opened.</summary>
    private bool UpdateRewardData(string packageId, IReadOnlyList<DuzuRewards> presents, Purse.Arrival money)
    {
        if (packageId != pack_.PackageId || presents.Count != gifts_.Count) return false;
        purchaseDone = true;
        // Its presents come first; the others are there the next time.
        Offer([pack_]);
        ShowArrows();
        // Should the game end now, the lobby tells of them the next time.
        DuzuCacheReaderWriter.Instance.SaveIntToCache(Unopened, gifts_.Count);
        bottomBuySectionRef.SetActive(false);
        getFreeText.UpdateTokenAndRefresh("OFFER_PACK_OPEN");
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_UNLOCK, SOUNDPOOL.COMMON);
        foreach (var (gift, present) in gifts_.Zip(presents)) gift.SetReward(present, money.Split(present.Money));
        return true;
    }

    /// <summary>Before it's paid for, a present shows the way to it.</summary>
    private void Open(OfferPackCard card)
    {
        TW.StatsController.CountV2("button", 1, StatsKingdom);
        if (!purchaseDone)
        {
            nudgeRef.SetActive(true);
            Utils.PunchScale(BuyButton.Object, .08f, .3f);
            return;
        }
        if (!card.IsRewardNotClaimed) return;
        card.Take(isShown: true);
        if (gifts_.Exists(gift => gift.IsRewardNotClaimed)) return;
        DuzuCacheReaderWriter.Instance.SaveIntToCache(Unopened, 0);
        Schedule(Hide, UntilItCloses);
    }

    private void CheckForAutoGrantBeforeHide()
    {
        if (gifts_.Count(gift => gift.IsRewardNotClaimed) is not (> 0 and var left)) return;
        foreach (var gift in gifts_.Where(gift => gift.IsRewardNotClaimed)) gift.Take(isShown: false);
        ActionShowGenericPopupAndSaveToCache.Create(Unopened, 0, "CONFIRM_TOKEN", "OFFER_PACK_REWARD_TEXT", true, new() { ["NUM"] = $"{left}" }).RunAction();
    }
}

/// <summary>A present: locked, ready to be opened, or taken.</summary>
public sealed class OfferPackCard : Component
{
    [Bound] private BundleItemCard rewardIcon = null!;
    [Bound] private SceneObject lockObj = null!, tickRef = null!, Mark = null!;
    /// <summary>Above the thing, which would show itself.</summary>
    [Bound] private SceneObject Ready = null!;

    private DuzuRewards? rewards;
    private Purse.Arrival? arrival_;

    private Button Button => GetComponent<Button>()!;
    public bool IsRewardNotClaimed => rewards != null;

    public void Show(TokkaraPassReward reward, Action pressed)
    {
        rewardIcon.initialise(reward);
        Button.Clicked += pressed;
    }

    /// <summary>Its money shows in the purse when it's opened.</summary>
    public void SetReward(DuzuRewards present, Purse.Arrival money)
    {
        (rewards, arrival_) = (present, money);
        Ready.SetActive(true);
        lockObj.SetActive(false);
        Mark.SetActive(true);
        Utils.PunchScale(Object, .1f, .4f);
    }

    public void Take(bool isShown)
    {
        if (isShown) DuzuRewardController.Instance.TriggerRewardFlow(rewards!, arrival_);
        else arrival_?.Dispose();
        rewards = null;
        Ready.SetActive(false);
        Mark.SetActive(false);
        tickRef.SetActive(true);
        Button.Interactable = false;
    }
}

public sealed class ActionShowOfferPacksPopup : PopupAction
{
    private bool isSourceFromClick;

    /// <param name="isSourceFromClick">The player has asked for it; else it's the one that may show itself.</param>
    public static ActionShowOfferPacksPopup Create(bool isSourceFromClick) => new() { isSourceFromClick = isSourceFromClick };

    public override void Start()
    {
        var bundles = BundleController.Instance;
        if (!PersistentLobbyComponent.Exists() || PopupController.Instance.IsActive(POPUPS.OFFER_PACK_BUNDLE_POPUP) || (isSourceFromClick ? bundles.GetOfferPackbundleDataForLobby() : bundles.CurrentOfferBundlePackData) is not { } pack
            || OfferPackPopup.Create(pack, "") is not { } popup) return;
        if (isSourceFromClick) PopupController.Instance.ShowPopup(popup, statOverride: popup.GetComponent<PopupComponent>()!.PopUpTrackingData);
        else PopupController.Instance.QueueForShow(popup, shown => { if (shown) MarkShown(pack); }, true);
    }

    /// <summary>One on each visit, and each once a day.</summary>
    internal static void MarkShown(BundlePackData pack)
    {
        BundleController.MarkPopupShownForBundleId(pack.BundleId);
        BundleController.Instance.ResetCurrentOfferPackData();
        DuzuCache.OfferPackLastShownVisit = DuzuCache.LobbyVisitCount;
    }
}

public sealed class OfferBundlePackAutoShow() : OfferAutoShow(POPUPS.OFFER_PACK_BUNDLE_POPUP, "offerpackpopup", 404)
{
    protected override bool IsThere() => BundleController.Instance.CanShowOfferPackBundlePopup();

    protected override SceneObject? Create(string source)
    {
        if (BundleController.Instance.CurrentOfferBundlePackData is not { } pack) return null;
        ActionShowOfferPacksPopup.MarkShown(pack);
        return OfferPackPopup.Create(pack, source);
    }
}

public sealed class OfferPackFeature : Feature
{
    private const float OfferPackAutoShowPollInterval = .5f;
    private static Routine? offerPackAutoShowRoutine_;

    public override IEnumerable<object> Rows => [offerPackEntry_];

    public override void OnLobbyLoaded()
    {
        BundleController.Instance.Changed -= TryReattemptOfferPackAutoPopup;
        BundleController.Instance.Changed += TryReattemptOfferPackAutoPopup;
        // Presents of a pack that came by themselves while the player was away.
        var key = $"{CacheKeys.OFFER_PACK_AUTO_GRANT_REWARDS_KEY}_{DuzuCache.Pid}";
        var presents = DuzuCacheReaderWriter.Instance.GetIntFromCache(key);
        if (presents >= 1) ActionShowGenericPopupAndSaveToCache.Create(key, 0, "CONFIRM_TOKEN", "OFFER_PACK_REWARD_TEXT", true, new() { ["NUM"] = $"{presents}" }).RunAction();
    }

    /// <summary>Other packs may be sold while the player is in the lobby, and their pictures may come only then.</summary>
    private static void TryReattemptOfferPackAutoPopup()
    {
        offerPackAutoShowRoutine_?.Stop();
        offerPackAutoShowRoutine_ = BundleController.Instance.StartRoutine(QueueOfferPackAutoPopupWhenLobbyIdle());
    }

    private static IEnumerator QueueOfferPackAutoPopupWhenLobbyIdle()
    {
        while (!IsLobbyIdle) yield return Wait.Seconds(OfferPackAutoShowPollInterval);
        // The same rules as for what the lobby shows on entry.
        if (UserController.GetCurrentUser() is not { MaxPopUpPerLobbyVisit: not 0 } || AgeSignalsController.Instance.IsAgeSignalPopupEnabled()
            || DNPopupLimiterController.Instance.GetBlockedPopups().Contains(POPUPS.OFFER_PACK_BUNDLE_POPUP)) yield break;
        if (!LobbyAutoShowScheduler.HasOffered && BundleController.Instance.CanShowOfferPackBundlePopup()) ActionShowOfferPacksPopup.Create(isSourceFromClick: false).RunAction();
    }

    private static bool IsLobbyIdle => SceneController.Instance.IsLobbyLoaded() && PopupController.Instance is { AutoPopupsInitialized: true } popups && popups.NoPopupToBeShown() && !LobbyAutoShowScheduler.IsGameAskedFor && !LobbyAutoShowScheduler.IsNewcomer;

    private static BundlePackData? Current => BundleController.Instance.GetOfferPackbundleDataForLobby();

    private static readonly LobbyEntry offerPackEntry_ = new()
    {
        Name = "offer_pack", Place = LobbyPlace.Offer, FeatureSprite = "Art/gift", TitleText = "OFFER_PACK", Colour = "berry",
        IsThere = () => Current != null,
        Title = () => Current is { } pack ? $"1 + {pack.Rewards.Count}" : "",
        SecondsLeft = () => Current is { } pack ? BundleController.Instance.SecondsLeft(pack) : 0,
        OnCardClick = OnOfferPackBtnClick,
    };

    private static void OnOfferPackBtnClick()
    {
        TW.StatsController.CountV2("button", 1, "offer_pack_lobby_btn");
        ActionShowOfferPacksPopup.Create(isSourceFromClick: true).RunAction();
    }
}
