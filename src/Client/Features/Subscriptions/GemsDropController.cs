/*
 * Keeps the player's cash subscriptions in step with the server, and feeds them to the inbox, the
 * store, the daily bonus and the popups. Login, renewal and purchase answers go through Take,
 * which replaces Data, rebuilds the inbox entries and tells the listeners; a timer asks again when
 * the server's nextIn has run out. A purchase is remembered in bought_ until the popup about the
 * first day's cash takes it up, so OnSubscriptionPurchaseComplete has to come before
 * ShowGemsDropFtuePopup. SubscriptionsFeature ties all this to the login, purchase, reward and
 * store hooks.
 */
using System.Collections;

namespace Duzu;

/// <summary>Sells subscriptions that bring cash every day. The cash waits in the inbox; the server says when there is more.</summary>
public sealed class GemsDropController : AbstractController<GemsDropController>
{
    /// <summary>
    /// When Data was last taken, in milliseconds. The server's times are spans counted from here:
    /// of 90,000 told, with 30,500 gone by, SecondsLeft gives 59.
    /// </summary>
    private long takenAt_;
    /// <summary>
    /// The purchase whose first day's cash hasn't been shown yet; null otherwise.
    /// </summary>
    private GemsDropPurchaseResult? bought_;

    /// <summary>
    /// Replaced as a whole by Take, but edited in place after a purchase that came without fresh
    /// data.
    /// </summary>
    public GemsDropLoginData Data { get; private set; } = new();
    /// <summary>How often the offer has come up by itself since the game was started.</summary>
    public int PopupSessionCount { get; private set; }
    /// <summary>
    /// Told whenever Data or the inbox entries may have changed, and also after a failed change of
    /// renewal.
    /// </summary>
    public News Changed { get; } = new();

    private static GemsDropInboxHandler Inbox => GemsDropInboxHandler.Instance;

    /// <summary>
    /// In spite of its name, true lets subscriptions through: any variant above 1 does, and 0 or 1
    /// keeps them off.
    /// </summary>
    private static bool IsSubscriptionKillSwitchEnabled() => ExperimentController.Variant(ExperimentNames.DUZU_SUBSCRIPTIONS) > 1;
    private static bool IsGemsDropFeatureEnabled() => ExperimentController.Variant(ExperimentNames.DUZU_GEM_DAILY_DRIP_PACK) > 1;
    /// <summary>
    /// Both experiments have to be on; either one alone hides the offer.
    /// </summary>
    public static bool CanShowGemsDropOffer() => IsSubscriptionKillSwitchEnabled() && IsGemsDropFeatureEnabled();
    private bool ShouldShowCard() => CanShowGemsDropOffer() && !SceneController.Instance.IsInGame();

    /// <summary>
    /// Both limits count showings, lifetimeLimitDays too: with a sessionLimit of 2, the offer may
    /// come up at counts 0 and 1, and no more at 2. The check for a queued popup keeps it from
    /// being lined up twice.
    /// </summary>
    public bool CanShowSurfacingPopup => Data is { CanShowSurfacingPopup: true, IsEligibleForNewUI: true, configs.Count: > 0 }
        && PopupSessionCount < Data.popupSurfacingConfig.sessionLimit
        && DuzuCache.GemsDropPopupLifeTimeShowCount < Data.popupSurfacingConfig.lifetimeLimitDays
        && !PopupController.Instance.IsActiveOrQueued(POPUPS.GEMS_DROP_SUBSCRIPTION_POPUP_V2);

    /// <summary>The subscription that the daily bonus offers beside itself.</summary>
    public GemsDropViewData? GetDailyBonusPackInfo() =>
        Data.IsEligibleForNewUI ? Data.configs.Find(pack => pack is { surfaceForDailyBonus: true, timeLeft: 0 } && pack.GetOnPurchaseGrant() != null) : null;

    /// <summary>The subscriptions with a card in the store. In the new view, that is one that leads to all the others, and each that is running.</summary>
    public IEnumerable<GemsDropViewData> GetCardsData() =>
        ShouldShowCard()
            ? Data.configs.Where(pack => !Data.IsEligibleForNewUI || pack.surfaceForDailyBonus || pack.timeLeft > 0)
                .OrderBy(pack => pack.Duration).Select(Count)
            : [];

    /// <summary>
    /// Passes the pack on unchanged and counts it on the way. GetCardsData is lazy, so this runs
    /// for each pack whenever its result is enumerated, not when it is called.
    /// </summary>
    private static GemsDropViewData Count(GemsDropViewData pack)
    {
        TW.StatsController.CountV2("debug", 1, "gemsdrop", "store", pack.pkgId, string.Join(',', pack.price));
        return pack;
    }

    /// <summary>
    /// Due once nextIn milliseconds have passed since the last Take: taken at 1,000,000 with a
    /// nextIn of 60,000, it is due after 1,060,000. Take moves takenAt_ on and so ends that; a
    /// nextIn of 0 never asks.
    /// </summary>
    protected override void Initialize() =>
        _ = new Renewal(this, () => Data.nextIn > 0 && Utils.MillisecondsNow() > takenAt_ + Data.nextIn, Refresh);

    public void OnUserLogin(GemsDropLoginData data)
    {
        // Data and the inbox are brought up to date first, before any reward popup is lined up.
        Take(data);
        foreach (var (_, reward) in data.oneTimeRewards.Entries)
            if (reward.IsObject) LobbyTurn.ShowOnce(LobbyWeight.Bought, () => ShowPendingOneTimeReward(reward));
    }

    /// <summary>Shows a reward that a renewal has brought meanwhile.</summary>
    private static void ShowPendingOneTimeReward(JSONNode reward)
    {
        // ShownBy has to be set before the flow is triggered, so that the reward comes up with the
        // texts of a renewal.
        var rewards = DuzuRewards.FromJson(reward);
        rewards.ShownBy = GrantedRewardsPopup.With(POPUPS.DUZU_REWARD_POPUP, static () => new("DAILY_CASH_DROP", "SUBSCRIPTION_RENEWED_TOKENS"));
        DuzuRewardController.Instance.TriggerRewardFlow(rewards);
    }

    private void Take(GemsDropLoginData data)
    {
        (Data, takenAt_) = (data, Utils.MillisecondsNow());
        // The server's list is complete, so the old entries go first; otherwise each renewal would
        // add the same drops again.
        Inbox.ClearAll();
        foreach (var drop in data.dailyRewards) Inbox.AddInboxNotification("DAILY_CASH_DROP", drop);
        // Product looks up durations in Data.configs, so Data must have been replaced by now.
        PaymentController.Instance.AddNewProduct(new() { packs = [.. data.pack_info.Select(Product)] });
        Tell();
    }

    /// <summary>
    /// Makes a checkout product of a price. The value of DurationType is the number shown in the
    /// description; a package that Data.configs doesn't know is described as a month.
    /// </summary>
    private TW.ConfigItem Product(GemsDropPackagePriceInfo pack) => new()
    {
        pkg_id = pack.pkgId, subscriptionName = "GemsDrop" + pack.pkgId, product_type = "subscription", price = pack.amount, image = "Art/bag-cash",
        thanks = "SUBSCRIPTION_ACTIVATED_TOKENS",
        description_text = LanguageManager.Instance.GetText("SUBSCRIPTION_CHECKOUT",
            ("NUM", $"{(int)(Data.configs.Find(known => known.pkgId == pack.pkgId)?.Duration ?? DurationType.Month)}")),
    };

    /// <summary>
    /// The store draws cards from the same Data, so it is told along with the direct listeners.
    /// </summary>
    private void Tell()
    {
        Changed.Tell();
        StoreController.Instance.Tell();
    }

    private async Task Refresh()
    {
        // A failed answer leaves Data and takenAt_ as they were, so the renewal stays due.
        if (await Server.Learn<GemsDropLoginData>("/subscriptions") is { Success: true } answer) Take(answer.Payload!);
    }

    /// <summary>
    /// The new setting is never assumed: Data changes only with the server's answer.
    /// </summary>
    public async Task SetRenewal(GemsDropViewData pack, bool renews)
    {
        var answer = await Server.Call<GemsDropLoginData>("/subscriptions/renew", new RenewSubscription { pkgId = pack.pkgId, renews = renews });
        if (answer.Success) Take(answer.Payload!);
        else
        {
            Claim.Explain(answer);
            // Nothing has changed, but a view that already shows the player's choice can go back
            // to what Data says.
            Changed.Tell();
        }
    }

    /// <summary>Notes that a subscription was bought, which isn't on offer any more.</summary>
    public void OnSubscriptionPurchaseComplete(GemsDropPurchase told)
    {
        // This is called for other purchases too, and those carry no gemsDrop.
        if (told.gemsDrop is not { } bought) return;
        bought_ = bought;
        // Fresh data from the server already reflects the purchase, so it replaces everything and
        // the edits below aren't needed.
        if (told.gemsDropData is { } now)
        {
            Take(now);
            return;
        }
        (Data.isActive, Data.CanShowSurfacingPopup) = (true, false);
        // In the new view one purchase ends the whole offer; in the old one only the bought
        // package goes. With A and B on offer, buying A leaves nothing in the new view and B in
        // the old.
        Data.configs.RemoveAll(pack => Data.IsEligibleForNewUI || pack.pkgId == bought.pkgId);
        Tell();
    }

    /// <summary>Whether a subscription was bought just now: its first day's cash is still to be seen.</summary>
    public bool IsNew(string pkgId) => bought_?.pkgId == pkgId;

    /// <summary>Shows a player who has just bought a subscription where each day's cash will wait; null when there is nothing to show now.</summary>
    public IEnumerator? ShowGemsDropFtuePopup(DuzuRewards granted)
    {
        // Rewards from other sources pass by here, and must not use up the remembered purchase.
        if (bought_ is not { } bought || bought.pkgId != granted.Source) return null;
        // Forgotten before anything is shown, so the popup comes only once and IsNew turns false,
        // even when there is no daily reward to show.
        bought_ = null;
        if (bought.dailyReward == null) return null;
        // In the lobby the caller gets the routine and can wait for the popup to close; otherwise
        // the popup is left to LobbyTurn, and null tells the caller not to wait.
        if (SceneController.Instance.IsLobbyLoaded()) return Show(bought);
        // Between two games nobody waits for the lobby.
        LobbyTurn.ShowSoon(() => StartRoutine(Show(bought)));
        return null;
    }

    private static IEnumerator Show(GemsDropPurchaseResult bought)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.GEMS_DROP_FTUE_POPUP) is not { } popup) yield break;
        // Init comes before ShowPopup because the popup reads the purchase as soon as it is
        // enabled.
        popup.GetComponent<GemsDropFtuePopup>()!.Init(bought);
        PopupController.Instance.ShowPopup(popup);
        TW.StatsController.CountV2("popup", 1, "gemsdrop_ftue", "show", bought.pkgId);
        yield return Wait.Until(() => !PopupController.Instance.IsActive(POPUPS.GEMS_DROP_FTUE_POPUP));
    }

    /// <summary>Offers subscriptions to a player who has just bought coins or cash, within the same limits as anywhere else.</summary>
    public IEnumerator? ShowAfterPayment(DuzuRewards granted) =>
        granted.Source.Length > 0 && granted.coins + granted.cash > 0 && CanShowSurfacingPopup && SceneController.Instance.IsInLobby()
            ? ShowSurfacingPopup("post_payment")
            : null;

    private IEnumerator ShowSurfacingPopup(string source)
    {
        // A popup that couldn't be made or shown uses up neither limit.
        if (TryShowSurfacingPopup(source) is not { } popup || !PopupController.Instance.ShowPopup(popup)) yield break;
        OnSurfacingPopupShown();
        yield return Wait.Until(() => !PopupController.Instance.IsPopupActive(popup));
    }

    /// <summary>
    /// Called when the popup about the first day's cash closes. Without a daily reward it does
    /// nothing.
    /// </summary>
    public void AddFtueRewardToInbox(GemsDropPurchaseResult result)
    {
        if (result.dailyReward is not { } drop) return;
        InboxController.Instance.SetPreferredTabOnNextOpen(InboxTabType.Announcements);
        // Take may already have put this drop into the inbox from the server's list; a second
        // entry would offer the same cash twice. The preferred tab is set in either case.
        if (Inbox.Holds(drop)) return;
        Inbox.AddInboxNotification("DAILY_CASH_DROP", drop);
        Tell();
    }

    /// <returns>Whether the player has it now.</returns>
    public async Task<bool> ClaimDailyReward(Button button, GemsDropDailyReward drop, Frame from)
    {
        // Taken before the await, since the player may be somewhere else when the answer comes.
        var askedAt = Match.Here;
        var answer = await Claim.Take<GemsDropClaimResult>(button, "/user/gemsdrop/claimreward", new ClaimGemsDrop
        {
            pkgId = drop.pkgId, day = drop.day, rewardInstanceId = drop.RewardInstanceId,
        }, from, closes: false, new()
        {
            Refused = Refuse,
            Confirm = result =>
            {
                // An answer can arrive and still say no in its own success field. It brings a
                // reason but no code, hence the 0.
                if (!result.success) LobbyTurn.ShowUnlessPlaying(() => Refuse(0, result.error), askedAt);
                return Task.FromResult(result.success);
            },
        });
        // The drop stays in the inbox to be claimed again, unless Refuse has removed it as
        // collected already.
        if (answer == null) return false;
        // The entry goes only after the claim has succeeded, and listeners are told afterwards, so
        // they don't draw it again.
        Inbox.MarkDeletedByRewardInstanceId(drop.RewardInstanceId);
        Changed.Tell();
        CheckAndShowGracePeriodWarning(drop.pkgId);
        return true;

        // Handles both kinds of refusal, that of the call and that inside the answer. An empty
        // reason is counted as "Claim failed".
        void Refuse(int code, string reason)
        {
            TW.StatsController.CountV2("inbox", 1, "gemsdrop_daily", "claim_failed", drop.pkgId, reason.Length > 0 ? reason : "Claim failed");
            Claim.Explain(code, reason);
            // On another device.
            if (reason == "COLLECTED_ALREADY") Inbox.MarkDeletedByRewardInstanceId(drop.RewardInstanceId);
        }
    }

    /// <summary>
    /// Runs after each successful claim, and shows the days left when Data has grace information
    /// for this package.
    /// </summary>
    private void CheckAndShowGracePeriodWarning(string pkgId)
    {
        if (Data.GetGracePeriodInfo(pkgId) is not { } grace) return;
        TW.StatsController.CountV2("popup", 1, "gemsdrop", "grace_period_warning", $"{grace.daysLeft}");
        ActionShowGenericPopup.Create("DAILY_CASH_DROP", "GRACE_PERIOD_DESC_1",
            () => TW.StatsController.CountV2("popup", 1, "gemsdrop", "grace_period_understood", $"{grace.daysLeft}"), primaryButtonText: "PRIVACY_OKAY",
            trackingData: "gemsdrop_grace_popup", bodyArgs: new() { ["NUM"] = $"{grace.daysLeft}" })
            .RunAction();
    }

    /// <summary>The offer, ready to be shown; null where there is none.</summary>
    public SceneObject? TryShowSurfacingPopup(string source)
    {
        // Only makes and fills the popup. Showing it and counting it with OnSurfacingPopupShown
        // are separate steps, as in ShowSurfacingPopup.
        if (Data is not { IsEligibleForNewUI: true, configs.Count: > 0 }
            || PopupController.Instance.CreateAndGetPopup(POPUPS.GEMS_DROP_SUBSCRIPTION_POPUP_V2) is not { } popup)
            return null;
        popup.GetComponent<GemsDropSubscriptionPopup>()!.InitV2(source);
        return popup;
    }

    /// <summary>
    /// The first count lives as long as the controller; the second is kept in DuzuCache and so adds
    /// up over sessions.
    /// </summary>
    public void OnSurfacingPopupShown()
    {
        PopupSessionCount++;
        DuzuCache.GemsDropPopupLifeTimeShowCount++;
    }

    /// <summary>The seconds that are left now of a time that the server has last told in milliseconds.</summary>
    public long SecondsLeft(long milliseconds) => Math.Max(0, milliseconds - (Utils.MillisecondsNow() - takenAt_)) / 1000;
}

/// <summary>
/// Connects GemsDropController to the rest of the client; it keeps no state of its own.
/// </summary>
public sealed class SubscriptionsFeature : Feature
{
    private static GemsDropController Drops => GemsDropController.Instance;

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        // Without an object under this key, the controller keeps the Data it has.
        if (answer.dataNode["gemsDropData"] is { IsObject: true } told) Drops.OnUserLogin(Records.Read<GemsDropLoginData>(told));
    }

    /// <summary>
    /// This remembers the purchase that Show looks for, so it has to run first.
    /// </summary>
    public override void OnPurchase(PurchaseResult result) => Drops.OnSubscriptionPurchaseComplete(result.Part<GemsDropPurchase>());
    public override IEnumerator? Show(DuzuRewards rewards) => Drops.ShowGemsDropFtuePopup(rewards);
    public override IEnumerator? ShowNext(DuzuRewards rewards) => Drops.ShowAfterPayment(rewards);

    /// <summary>
    /// The entries read the controller through lambdas, so cards and offers follow its current Data
    /// rather than that of the moment when the rows were built.
    /// </summary>
    public override IEnumerable<object> Rows =>
    [
        new InboxFeatureEntry(InboxTabType.Announcements, () => GemsDropInboxHandler.Instance, -3),
        new InboxCardPrefabEntry(InboxDataType.GemsDrop, "Widgets/GemsDropInboxItemView"),
        new StoreSection
        {
            Name = "subscriptions", Tab = StoreSectionType.Cash, Order = 1, Token = "DAILY_CASH_DROP",
            GetCardsData = () => Drops.GetCardsData().Select(pack => new StoreFeatureCardData
            {
                title = LanguageManager.Instance.GetText("SUBSCRIPTION_DAYS", ("NUM", $"{(int)pack.Duration}")),
                Picture = pack.Duration < DurationType.Month ? "Art/cash-medium" : pack.Duration < DurationType.BiMonthly ? "Art/bag-cash" : "Art/cash-large",
                IsOwned = pack.timeLeft > 0, price = BundleController.PriceOf(pack.pkgId, pack.price),
                OnCardClicked = _ => OpenFromStore(pack.pkgId), Show = () => OpenFromStore(pack.pkgId),
            }),
            Opened = () =>
            {
                // Enumerates the cards afresh, so what is counted as shown is what is on offer
                // when the section opens.
                foreach (var pack in Drops.GetCardsData()) TW.StatsController.CountV2("popup", 1, "feature_store_card", "show", "Cash", pack.pkgId);
            },
        },
        new OfferCard("daily_bonus", "Widgets/GemsDropDailyBonusCard", () => Drops.GetDailyBonusPackInfo() != null),
        new OfferInsteadOfNoAds { Open = () => Drops.TryShowSurfacingPopup("no_ads_flow") },
    ];

    /// <summary>
    /// A click on the card and the card's Show both end here, so both are counted as clicks.
    /// </summary>
    private static void OpenFromStore(string pack)
    {
        TW.StatsController.CountV2("button", 1, "store", "Cash", "click", pack);
        TW.StatsController.CountV2("button", 1, "store", "", pack);
        GemsDropSubscriptionPopup.Show(pack, "store");
    }
}

public static partial class ExperimentNames
{
    /// <summary>
    /// These two names pick the experiments that CanShowGemsDropOffer asks for.
    /// </summary>
    public const string DUZU_SUBSCRIPTIONS = "duzu_subscriptions_v1";
    public const string DUZU_GEM_DAILY_DRIP_PACK = "duzu_gem_daily_drip_pack";
}

public static partial class DuzuCache
{
    /// <summary>How often the offer has come up by itself in all.</summary>
    public static int GemsDropPopupLifeTimeShowCount { get => gemsDropPopupLifeTimeShowCount_.Value; set => gemsDropPopupLifeTimeShowCount_.Value = value; }
    /// <summary>
    /// The count is stored under this key; with another key, the lifetime limit would start again
    /// from nothing.
    /// </summary>
    private static readonly CacheValue<int> gemsDropPopupLifeTimeShowCount_ = Number(PerPlayer("tw:t:GemsDropPopupLifeTimeShowCount", wasShared: true));
}
