using System.Collections;

namespace Duzu;

public static partial class POPUPS
{
    public static readonly int OFFER_PACK_BUNDLE_POPUP = Add("Popups/Lobby/OfferPackBundlePopup");
}

/// <summary>Bundles with presents on top, one on each page.</summary>
public sealed class OfferPackPopup : PopupBase, IPopupEnable, IPopupDisable
{
    internal const string StatsKingdom = "offer_packs_lobby";
    private const float UntilItCloses = .3f;

    [Bound] private BannerScrollSnapPooled bannerScrollSnap = null!;
    [Bound] private SceneObject prev = null!, next = null!;
    /// <summary>The card that says all there is to say of the page in front.</summary>
    private OfferPackBundleCard card_ = null!;
    private BundlePackData[] _offerBundles = [];
    /// <summary>
    /// What is in each pack, as the player saw it first. After a purchase the pack itself would name something else in place of what the player has by now.
    /// </summary>
    private Dictionary<BundlePackData, List<TokkaraPassReward>> things_ = [];

    /// <param name="first">The bundle that is seen first.</param>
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
        card_ = Object.GetComponentInChildren<OfferPackBundleCard>(true)!;
        bannerScrollSnap.OnSelectionPageChangedEvent += page =>
        {
            bannerScrollSnap.ForEachLiveCell(Light);
            Show(_offerBundles[page]);
            CountPage(page);
        };
        bannerScrollSnap.Swiped += BundleShelf.FireScrollMoveStat;
        card_.RewardsClaimed = () => Schedule(Hide, UntilItCloses);
        card_.Ended = Hide;
    }

    /// <summary>Lets the page in front show its things one by one, and all other pages rest.</summary>
    private void Light(SceneObject cell, int page)
    {
        if (page == bannerScrollSnap.CurrentPage) StartOfferPackSpotlightAnimations(cell, _offerBundles[page]);
        else StopOfferPackSpotlightAnimations(cell);
    }

    private void StartOfferPackSpotlightAnimations(SceneObject cell, BundlePackData pack) =>
        cell.GetComponentInChildren<BundleSpotlight>(true)!.AnimateItems(things_[pack]);
    private static void StopOfferPackSpotlightAnimations(SceneObject cell) =>
        cell.GetComponentInChildren<BundleSpotlight>(true)!.StopSpotlightPreviewForStoreCarousel();

    public void Init(BundlePackData[] offerPacks)
    {
        things_ = offerPacks.ToDictionary(pack => pack, pack => pack.Items.Shown());
        SetupOfferPackCarousel(offerPacks);
        Show(offerPacks[0]);
        CountPage(0);
    }

    private void CountPage(int page) =>
        TW.StatsController.CountV2("popup", 1, StatsKingdom, $"slot_{page}", _offerBundles[page].PackageId, _offerBundles[page].BundleId);

    private void SetupOfferPackCarousel(BundlePackData[] packs)
    {
        _offerBundles = packs;
        bannerScrollSnap.InitPooled(packs.Length, (cell, page) =>
        {
            cell.GetComponentInChildren<BundleScene>(true)!.Show(packs[page], things_[packs[page]]);
            Light(cell, page);
        });
    }

    private void Show(BundlePackData pack)
    {
        card_.Init(pack, things_[pack]);
        ShowArrows();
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
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, StatsKingdom, $"slot_{bannerScrollSnap.CurrentPage}", $"slot_{bannerScrollSnap.CurrentPage + by}", direction);
        bannerScrollSnap.GoToScreen(bannerScrollSnap.CurrentPage + by);
    }

    public void OnPopupEnable() => PaymentController.Instance.Presents = UpdateRewardData;

    public void OnPopupDisable()
    {
        if (PaymentController.NullableInstance is { } payments) payments.Presents = null;
        CancelAll();
        // Closed, it would still be heard.
        bannerScrollSnap.ForEachLiveCell((cell, _) => StopOfferPackSpotlightAnimations(cell));
        TW.StatsController.CountV2("button", 1, StatsKingdom, "", "close");
        card_.CheckForAutoGrantBeforeHide();
    }

    private bool UpdateRewardData(string packageId, IReadOnlyList<DuzuRewards> presents, Purse.Arrival money)
    {
        if (Array.Find(_offerBundles, pack => pack.PackageId == packageId) is not { } bought) return false;
        // The page may have been turned while it was being paid.
        if (bought != card_.GetBundleConfig()) card_.Init(bought, things_[bought]);
        if (!card_.UpdateRewardData(presents, money)) return false;
        // Its presents come first; the others are there the next time.
        SetupOfferPackCarousel([card_.GetBundleConfig()]);
        ShowArrows();
        return true;
    }
}

/// <summary>
/// A bundle with presents on top. Once it's bought, the player opens its presents one by one. What is left unopened comes all the same.
/// </summary>
public sealed class OfferPackBundleCard : Component
{
    private const string PurchaseSource = "OfferPackBundle";

    [Bound] private Label Plate = null!, onePlusTxtNormal = null!, getFreeText = null!;
    [Bound] private OfferClock EnabledTimerLayer = null!;
    [Bound] private SceneObject bundleItemsLayout = null!, offerPackCards = null!, bottomBuySectionRef = null!, nudgeRef = null!;
    [Bound] private BundleItemCard bundleItemCard = null!;
    [Bound] private OfferPackCard offerPackCard = null!;
    [Bound] private OfferButton buyBottomButton = null!;
    private readonly List<OfferPackCard> gifts_ = [];
    private BundlePackData pack_ = new();
    private bool purchaseDone;

    /// <summary>Called when all of its presents are open.</summary>
    internal Action RewardsClaimed { get; set; } = null!;
    /// <summary>Called when the bundle isn't sold any more.</summary>
    internal Action Ended { get; set; } = null!;

    public BundlePackData GetBundleConfig() => pack_;

    public void Init(BundlePackData bundlePackData, IEnumerable<TokkaraPassReward> things)
    {
        // The page of the bundle that was bought has become the only one, and is shown anew.
        if (bundlePackData == pack_ && purchaseDone) return;
        (pack_, purchaseDone) = (bundlePackData, false);
        nudgeRef.SetActive(false);
        foreach (var old in gifts_) old.Object.Destroy();
        gifts_.Clear();
        Plate.UpdateTokenAndRefresh(BundleController.TitleOf(pack_));
        onePlusTxtNormal.Text = $"1 + {pack_.Rewards.Count}";
        getFreeText.UpdateTokenAndRefresh("GET_REST_FREE_TEXT", ("NUM", $"{pack_.Rewards.Count}"));
        BundleItemCard.Fill(bundleItemCard, bundleItemsLayout, things);
        foreach (var gift in pack_.Rewards)
        {
            var card = Views.Copy(offerPackCard, offerPackCards);
            card.Init(TokkaraPassReward.DeserializeBulk(gift)[0], () => Open(card));
            gifts_.Add(card);
        }
        bottomBuySectionRef.SetActive(true);
        buyBottomButton.Set(pack_.PackageId, BundleController.PricesOf(pack_), PurchaseSource);
        buyBottomButton.Pressed = () => TW.StatsController.CountV2("button", 1, OfferPackPopup.StatsKingdom, pack_.BundleId, "purchase");
        EnabledTimerLayer.Count(() => BundleController.Instance.SecondsLeft(pack_), () =>
        {
            if (!purchaseDone) Ended();
        });
    }

    /// <summary>Shows presents that are the player's already, and wait here to be opened.</summary>
    public bool UpdateRewardData(IReadOnlyList<DuzuRewards> presents, Purse.Arrival money)
    {
        if (presents.Count != gifts_.Count) return false;
        purchaseDone = true;
        // Should the game end now, the lobby tells of them the next time.
        UnopenedPresents.Count = gifts_.Count;
        bottomBuySectionRef.SetActive(false);
        getFreeText.UpdateTokenAndRefresh("OFFER_PACK_OPEN");
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_UNLOCK, SOUNDPOOL.COMMON);
        foreach (var (gift, present) in gifts_.Zip(presents)) gift.SetReward(present, money.Split(present.Money));
        return true;
    }

    /// <summary>Opens a present. Before the bundle is paid for, points to the button that buys it.</summary>
    private void Open(OfferPackCard card)
    {
        TW.StatsController.CountV2("button", 1, OfferPackPopup.StatsKingdom);
        if (!purchaseDone)
        {
            nudgeRef.SetActive(true);
            Utils.PunchScale(buyBottomButton.Object, .08f, .3f);
            return;
        }
        if (!card.IsRewardNotClaimed()) return;
        card.OnClaimReward();
        UpdateRewardClaimCount();
    }

    private void UpdateRewardClaimCount()
    {
        UnopenedPresents.Count = gifts_.Count(gift => gift.IsRewardNotClaimed());
        if (UnopenedPresents.Count == 0) RewardsClaimed();
    }

    /// <summary>
    /// Gives the player the presents that are left unopened, of which the lobby tells them. Their number was stored earlier, as somebody else may be signing
    /// in by now.
    /// </summary>
    public void CheckForAutoGrantBeforeHide()
    {
        foreach (var gift in gifts_.Where(gift => gift.IsRewardNotClaimed())) gift.GrantRewardFromBackend();
        UnopenedPresents.InLobby.GoOn();
    }
}

/// <summary>
/// Counts the presents of a pack that the player hasn't opened. The player has them all the same, and the lobby tells of them until that has been read.
/// </summary>
internal static class UnopenedPresents
{
    private static string Key => $"{CacheKeys.OFFER_PACK_AUTO_GRANT_REWARDS_KEY}_{DuzuCache.Pid}";

    public static int Count
    {
        get => DuzuCacheReaderWriter.Instance.GetIntFromCache(Key);
        set => DuzuCacheReaderWriter.Instance.SaveIntToCache(Key, value);
    }

    public static LobbyTurn InLobby { get; } = new(() => Count > 0, Tell) { Weight = LobbyWeight.Bought };

    private static void Tell() =>
        ActionShowGenericPopupAndSaveToCache.Create(Key, 0, "CONFIRM_TOKEN", "OFFER_PACK_REWARD_TEXT", true, new() { ["NUM"] = $"{Count}" }).RunAction();
}

/// <summary>A present: locked, ready to be opened, or taken.</summary>
public sealed class OfferPackCard : Component
{
    [Bound] private BundleItemCard rewardIcon = null!;
    [Bound] private SceneObject lockObj = null!, tickRef = null!, Mark = null!;
    /// <summary>Covers the reward of a present that can be opened, so that a tap opens the present and doesn't show the reward more closely.</summary>
    [Bound] private SceneObject Ready = null!;

    private DuzuRewards? rewards;
    private Purse.Arrival? arrival_;

    private Button Button => GetComponent<Button>()!;
    public bool IsRewardNotClaimed() => rewards != null;

    public void Init(TokkaraPassReward rewardData, Action clickAction)
    {
        rewardIcon.initialise(rewardData);
        Button.Clicked += clickAction;
    }

    /// <summary>Shows a present; its money shows in the purse when it's opened.</summary>
    public void SetReward(DuzuRewards present, Purse.Arrival money)
    {
        (rewards, arrival_) = (present, money);
        Ready.SetActive(true);
        PlayLockPicAnimation();
    }

    private void PlayLockPicAnimation()
    {
        lockObj.SetActive(false);
        Mark.SetActive(true);
        Utils.PunchScale(Object, .1f, .4f);
    }

    public void OnClaimReward()
    {
        DuzuRewardController.Instance.TriggerRewardFlow(rewards!, arrival_, Match.Here);
        PostRewardClaimActions();
    }

    /// <summary>Gives the player a present that they haven't opened.</summary>
    public void GrantRewardFromBackend()
    {
        arrival_?.Dispose();
        PostRewardClaimActions();
    }

    private void PostRewardClaimActions()
    {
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

    /// <param name="isSourceFromClick">Whether the player has asked for it; else it's the pack that may show itself.</param>
    public static ActionShowOfferPacksPopup Create(bool isSourceFromClick) => new() { isSourceFromClick = isSourceFromClick };

    public override void Start()
    {
        var bundles = BundleController.Instance;
        if (!PersistentLobbyComponent.Exists() || PopupController.Instance.IsActive(POPUPS.OFFER_PACK_BUNDLE_POPUP)
            || (isSourceFromClick ? bundles.GetOfferPackbundleDataForLobby() : bundles.CurrentOfferBundlePackData) is not { } pack
            || OfferPackPopup.Create(pack, "") is not { } popup) return;
        if (isSourceFromClick)
        {
            // Nobody needs to be told of it again on this visit.
            DuzuCache.OfferPackLastShownVisit = DuzuCache.LobbyVisitCount;
            PopupController.Instance.ShowPopup(popup, statOverride: popup.GetComponent<PopupComponent>()!.PopUpTrackingData);
        }
        else PopupController.Instance.QueueForShow(popup, shown => { if (shown) MarkShown(pack); }, true);
    }

    /// <summary>Notes that a pack was shown: only one shows itself on each visit, and each only once a day.</summary>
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
    private static bool isEntryShown_;

    public override IEnumerable<object> Rows => [offerPackEntry_];

    public override void OnLobbyLoaded()
    {
        BundleController.Instance.Changed.Add(TryReattemptOfferPackAutoPopup);
        UpdateVisibility();
        UnopenedPresents.InLobby.Offer();
    }

    private static void UpdateVisibility()
    {
        isEntryShown_ = Current != null;
        TW.StatsController.CountV2("button_state", 1, "offer_pack_lobby", isEntryShown_ ? "btn_visible" : "btn_hide");
    }

    /// <summary>Shows packs that come up while the player is in the lobby: other packs may be on sale by then, or their pictures may have arrived.</summary>
    private static void TryReattemptOfferPackAutoPopup()
    {
        if (isEntryShown_ != (Current != null)) UpdateVisibility();
        offerPackAutoShowRoutine_?.Stop();
        offerPackAutoShowRoutine_ = BundleController.Instance.StartRoutine(QueueOfferPackAutoPopupWhenLobbyIdle());
    }

    private static IEnumerator QueueOfferPackAutoPopupWhenLobbyIdle()
    {
        while (!IsLobbyIdle) yield return Wait.Seconds(OfferPackAutoShowPollInterval);
        // Who has a limit for a visit is offered things on entry only, never over a lobby that stands open.
        if (UserController.GetCurrentUser() is not { MaxPopUpPerLobbyVisit: < 0 } || AgeSignalsController.Instance.IsAgeSignalPopupEnabled()
            || DNPopupLimiterController.Instance.GetBlockedPopups().Contains(POPUPS.OFFER_PACK_BUNDLE_POPUP)) yield break;
        if (BundleController.Instance.CanShowOfferPackBundlePopup())
            ActionShowOfferPacksPopup.Create(isSourceFromClick: false).RunAction();
    }

    private static bool IsLobbyIdle =>
        LobbyAction.IsLobbyFree() && !LobbyAutoShowScheduler.IsGameAskedFor && !LobbyAutoShowScheduler.IsNewcomer;

    private static BundlePackData? Current => BundleController.Instance.GetOfferPackbundleDataForLobby();

    private static readonly LobbyEntry offerPackEntry_ = new()
    {
        Name = "offer_pack", Place = LobbyPlace.Offer, FeatureSprite = "Art/gift", TitleText = "OFFER_PACK", Colour = "berry",
        IsThere = () => Current != null,
        Title = () => Current is { } pack
            ? LanguageManager.Instance.GetText("OFFER_PACK_TILE", ("NUM", $"{pack.Rewards.Count}"))
            : "",
        SecondsLeft = () => Current is { } pack ? BundleController.Instance.SecondsLeft(pack) : 0,
        OnCardClick = OnOfferPackBtnClick,
    };

    private static void OnOfferPackBtnClick()
    {
        TW.StatsController.CountV2("button", 1, "offer_pack_lobby_btn");
        ActionShowOfferPacksPopup.Create(isSourceFromClick: true).RunAction();
    }
}
