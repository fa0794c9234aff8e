using Vantor;

namespace Duzu;

/// <summary>Shows what can be in a chest, with its odds, and the ways to open it.</summary>
public sealed class ChestPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float ReductionTime = 3;

    [Bound]
    private Label HeaderText = null!, StatusText = null!, PriceText = null!, ChestAdsProgressText = null!,
        ReductionAmountText = null!, NextAdTimeText = null!;
    [Bound]
    private SceneObject CoinRangeLayer = null!, CashRangeLayer = null!, FragmentRangeLayer = null!, CommonMinimumLayer = null!,
        RareMinimumLayer = null!, EpicMinimumLayer = null!;
    [Bound]
    private Label CoinRangeText = null!, CashRangeText = null!, FragmentRangeText = null!, CommonMinimumText = null!,
        RareMinimumText = null!, EpicMinimumText = null!;
    [Bound] private Picture ChestContainer = null!;
    [Bound] private ChestContent Item = null!;
    [Bound] private Label albumPackProbabilityText = null!;
    [Bound]
    private SceneObject albumPackLayer = null!, Always = null!, Perhaps = null!, PerhapsLayer = null!, CashContainer = null!,
        AdsUnavailableLayer = null!;
    [Bound] private Button UnlockButton = null!, UnlockQueueLayer = null!, OpenNowLayer = null!, ReduceTimeLayer = null!, ActivateBtn = null!;
    /// <summary>The number of the chest's slot; empty for one that is for sale.</summary>
    private string slotIndex = "";
    private Chest? chest_;
    private ChestInfo info_ = new();
    /// <summary>The feature that the chest comes from.</summary>
    private string feature_ = "";
    private Action? getIt_;
    /// <summary>The time that was left before the last clip, in milliseconds.</summary>
    private long oldTime;
    /// <summary>The time that the clock shows, while it runs down to what is left now.</summary>
    private long? shownTime_;

    private static ChestController Controller => ChestController.Instance;
    private static VictoryChestModule Chests => Controller.getVictoryChestModule();
    private static StoreChestModule Store => Controller.getStoreChestModule();

    /// <summary>The chest's slot, and the buttons that unlock the chest or open it now: lessons point at them.</summary>
    internal (string Slot, Button Unlock, Button OpenNow) Ways => (slotIndex, UnlockButton, OpenNowLayer);

    /// <summary>The frame behind the chest's picture.</summary>
    internal Frame Stand => ChestContainer.Frame.Parent!;
    /// <summary>The frames that tell what is in the chest, and when it opens.</summary>
    internal Frame[] Told => [Always.Frame, StatusText.Frame];

    /// <summary>Shows a chest that the player has won.</summary>
    public void InitializePopup(string slot)
    {
        (slotIndex, chest_) = (slot, UserController.GetCurrentUser()!.GetChestSlotAt(slot));
        if (Controller.GetChestInfo(chest_!.chestType) == null) TW.StatsController.CountV2("debug", 1, "chest_debug", "chest_info_null", DuzuCache.Pid, slot);
        Fill(Controller.GetChestInfo(chest_.chestType) ?? new() { chestType = chest_.chestType }, ConstantsDuzu.CHEST_FEATURE_ID_VICTORY);
    }

    /// <summary>Shows a chest that the store sells, or that something else brings.</summary>
    /// <param name="getIt">Leads to the purchase that brings the chest, if it has one.</param>
    /// <param name="from">The token of the text on the button that leads to the purchase.</param>
    /// <param name="feature">The feature that the chest comes from.</param>
    public void InitializePopup(ChestInfo sold, Action? getIt = null, string from = "", string feature = "")
    {
        (slotIndex, chest_) = ("", null);
        Fill(sold, feature);
        if (getIt != null) ActivateTokkarapassBuyLayer(getIt, from);
    }

    private void ActivateTokkarapassBuyLayer(Action getIt, string from)
    {
        getIt_ = getIt;
        ActivateBtn.Object.SetActive(true);
        ActivateBtn.Label!.UpdateTokenAndRefresh(from);
    }

    private void DeactiveTokkarapassBuyLayer()
    {
        getIt_ = null;
        ActivateBtn.Object.SetActive(false);
    }

    private bool IsForSale => chest_ == null;

    internal static IEnumerable<(string Art, string Text)> AmountsOf(ChestInfo info)
    {
        foreach (var (art, range) in new[]
        {
            ("Art/coins-medium", info.coinRange), ("Art/cash", info.cashRange),
            (Duzu.Art.Pictures.Find("fragment", "COMMON")!, info.fragmentRange),
        })
            if (Describe(range) is { Length: > 0 } text) yield return (art, text);
    }

    private static string Describe(int[] range)
    {
        if (range is not [var least, > 0 and var most]) return "";
        return (least == most ? "" : Utils.GetLocaleNumber(least) + "–") + Utils.GetLocaleNumber(most);
    }

    private static void Show(SceneObject layer, Label label, string text)
    {
        layer.SetActive(text.Length > 0);
        label.Text = text;
    }

    private void Fill(ChestInfo info, string feature)
    {
        (info_, feature_, shownTime_) = (info, feature, null);
        TW.StatsController.CountV2("popup", 1, "chest_popup", "open", info.chestType, chest_?.chestId ?? "");
        DeactiveTokkarapassBuyLayer();
        ChestContainer.Art = ChestController.Art(info.chestType);
        HeaderText.UpdateTokenAndRefresh(ChestController.Token(info.chestType));
        foreach (var old in Always.Children.Concat(Perhaps.Children).Where(child => child.GetComponent<ChestContent>() != null && child != Item.Object)
            .ToArray())
            old.Destroy();
        Show(CoinRangeLayer, CoinRangeText, Describe(info.coinRange));
        Show(CashRangeLayer, CashRangeText, Describe(info.cashRange));
        Show(FragmentRangeLayer, FragmentRangeText, Describe(info.fragmentRange));
        static string AtLeast(int? count) => count > 0 ? $"×{count}" : "";
        Show(CommonMinimumLayer, CommonMinimumText, AtLeast(info.fragmentGuarantee?.common));
        Show(RareMinimumLayer, RareMinimumText, AtLeast(info.fragmentGuarantee?.rare));
        Show(EpicMinimumLayer, EpicMinimumText, AtLeast(info.fragmentGuarantee?.epic));
        foreach (var (art, text) in ChestContent.Describe(info.always)) Views.Copy(Item, Always).Show(art, text);
        var (packs, hasAlbum) = (Controller.TryGetAlbumPackInfo(feature, info.chestType), VantorController.Instance.IsFeatureActive(FEATURE_URI.Album));
        // Whoever has no album sees what there is in their place.
        ChestChance[] perhaps = [.. (info.perhaps ?? []).Where(chance => !ChestRewardsIntegrationHandler.IsPack(chance)),
            .. !hasAlbum && packs != null ? packs.weightedRewards : []];
        foreach (var chance in perhaps)
            foreach (var (art, text) in ChestContent.Describe(chance.reward))
                Views.Copy(Item, Perhaps).Show(art, text, Utils.GetDecimals(chance.percent) + "%");
        albumPackLayer.SetActive(hasAlbum && packs != null);
        albumPackLayer.MoveToFront();
        albumPackProbabilityText.Text = Utils.GetDecimals(packs?.probability ?? 0) + "%";
        PerhapsLayer.SetActive(perhaps.Length > 0 || albumPackLayer.ActiveSelf);
    }

    public void OnPopupEnable()
    {
        Schedule(Refresh, 0, .5f);
        Follow(Controller.ChestsChanged, Renew);
    }

    public void OnPopupDisable()
    {
        CancelAll();
    }

    /// <summary>Shows the chest as it is now: it may have begun to unlock. The popup closes when the chest is no longer in its slot.</summary>
    private void Renew()
    {
        if (IsForSale) return;
        if (UserController.GetCurrentUser()?.GetChestSlotAt(slotIndex) is { } chest && chest.chestId == chest_!.chestId) chest_ = chest;
        // The chest is being opened: its contents come in front of the popup, which closes by itself.
        else if (!OpenNowLayer.Interactable) return;
        else Hide();
        Refresh();
    }

    private int Price => IsForSale ? Store.GetPurchaseAmount(info_) : Chests.GetCashToOpen(slotIndex);

    private void Refresh()
    {
        PriceText.Text = Utils.GetLocaleNumber(shownTime_ is { } shown ? info_.getCashToUnlock(shown) : Price);
        if (IsForSale)
        {
            RefreshOffer();
            return;
        }
        var status = Chests.GetStatus(slotIndex);
        StatusText.Object.SetActive(true);
        StatusText.UpdateTokenAndRefresh(status switch
        {
            ChestStatus.OPEN => "CHEST_IS_READY",
            ChestStatus.UNLOCKING => "CHEST_OPENS_IN",
            ChestStatus.QUEUED => "CHEST_IS_NEXT",
            ChestStatus.QUABLE => "CHEST_CAN_QUEUE",
            _ => Chests.IsAnotherChestInProgress(slotIndex) ? "CHEST_QUEUE_FULL" : "CHEST_NEEDS_TIME",
        }, ("TIME", LobbyCard.TimeText(((shownTime_ ?? Chests.GetTimeLeft(slotIndex)) + 999) / 1000)));
        UnlockButton.Object.SetActive(status == ChestStatus.LOCKED && !Chests.IsAnotherChestInProgress(slotIndex));
        UnlockQueueLayer.Object.SetActive(status == ChestStatus.QUABLE);
        OpenNowLayer.Object.SetActive(true);
        CashContainer.SetActive(status != ChestStatus.OPEN);
        UpdateReduceTimerButton(status == ChestStatus.UNLOCKING && Chests.IsUserEligibleForAds() && Chests.IsChestAvailableForAds(chest_!));
    }

    /// <summary>Shows the chest's price, and how many are left to buy. A chest that can only be won has no price.</summary>
    private void RefreshOffer()
    {
        DeactivateUnlockLayer();
        var (left, wait) = (Store.GetStoreChestBuyCount(info_.chestName), Store.GetTimeUntilSold(info_.chestName));
        CashContainer.SetActive(true);
        OpenNowLayer.Object.SetActive(getIt_ == null && Price > 0 && wait == 0);
        StatusText.Object.SetActive(Price > 0 && left >= 0);
        StatusText.UpdateTokenAndRefresh(left == 0 ? "CHEST_MORE_IN" : "CHEST_LEFT_TODAY",
            ("NUM", $"{left}"), ("TIME", LobbyCard.TimeText((wait + 999) / 1000)));
    }

    private void DeactivateUnlockLayer()
    {
        UnlockButton.Object.SetActive(false);
        UnlockQueueLayer.Object.SetActive(false);
        UpdateReduceTimerButton(false);
    }

    private void UpdateReduceTimerButton(bool isOffered)
    {
        var isAllowed = Chests.HasNotCrossedChestAdsLimit();
        ReduceTimeLayer.Object.SetActive(isOffered && isAllowed);
        AdsUnavailableLayer.SetActive(isOffered && !isAllowed);
        NextAdTimeText.Text = LobbyCard.TimeText(Math.Max(0, Chests.TimeToNextAd - Utils.SecondsNow()));
        ChestAdsProgressText.Object.SetActive(isOffered);
        if (!isOffered) return;
        ReductionAmountText.UpdateTextAndRefresh("−" + Utils.FormatOneTime(Chests.GetChestAdsInfo(info_.chestType)!.timerReductionPerAd / 1000));
        var isWorthIt = Chests.HasNotReachedMargin(chest_!) && ChestAdsController.Instance.IsChestAdsAvailable();
        ReduceTimeLayer.Object.GetComponent<CanvasGroup>()!.Opacity = isWorthIt ? 1 : .5f;
        ChestAdsProgressText.UpdateTokenAndRefresh("CHEST_AD_LIMIT_TOKEN",
            ("NUM", $"{UserController.GetCurrentUser()!.ChestAdsWatchedCount}/{Chests.ChestAdsWatchLimit}"));
        if (!isAllowed || !isWorthIt || DuzuCache.ChestAdsFtueShown) return;
        DuzuCache.ChestAdsFtueShown = true;
        Toast.Show("WATCH_AD_TOOLTIP_TOKEN");
    }

    private void OnAlbumPackClick() => Controller.ShowAlbumDropInfoPopup(feature_, info_.chestType);

    private void ShowChestHelpPopup()
    {
        TW.StatsController.CountV2("button", 1, "chest_popup", "info", info_.chestType, chest_?.chestId ?? "");
        TW.StatsController.CountV2("popup", 1, "chest_info_popup", "open", info_.chestType, chest_?.chestId ?? "");
        SoundManager.Instance.PlayClickSound();
        ActionShowPopup.Create(POPUPS.CHEST_RULES_POPUP).RunAction();
    }

    /// <summary>Shows a clip that shortens the chest's time, as long as enough of it is left.</summary>
    private void OnClickReduceTimeButton()
    {
        TW.StatsController.CountV2("button", 1, "chest_popup", "chest_ad_watch", chest_!.chestId, info_.chestType);
        SoundManager.Instance.PlayClickSound();
        if (!Chests.HasNotReachedMargin(chest_)) Toast.Show("CHEST_AD_LAST_HOUR_TOKEN");
        else if (!ChestAdsController.Instance.IsChestAdsAvailable())
            AdsController.TellVideoOver("ChestPopup-OnClickReduceTimeButton", AdsController.RewardedPlacements.CHEST_TIMER);
        else if (!Utils.CheckAndShowOfflinePopup())
        {
            oldTime = Chests.GetTimeLeft(slotIndex);
            ChestAdsController.Instance.TriggerChestAd(slotIndex);
        }
    }

    private void OnClickAdsUnavailableButton() => Toast.Show("AD_LIMIT_TOOLTIP_TOKEN");

    /// <summary>Lets the clock run down to the time that is left now, and the price with it.</summary>
    internal void OnAdsWatched(string slot)
    {
        if (slot != slotIndex) return;
        TW.StatsController.CountV2("chest", 1, "chest_timer_reduce", $"{oldTime}", chest_?.chestId ?? "", info_.chestType,
            $"{Chests.GetChestAdsInfo(info_.chestType)?.timerReductionPerAd}");
        var chest = chest_?.chestId;
        Tween.Number(oldTime, Chests.GetTimeLeft(slotIndex), ReductionTime, left =>
        {
            if (chest != chest_?.chestId) return;
            shownTime_ = (long)left;
            Refresh();
        }).OnKill(() =>
        {
            shownTime_ = null;
            if (IsRunning) Refresh();
        }).Target(this);
    }

    /// <summary>Whether this very chest is being opened. By then the server has nothing in its slot that could unlock or wait.</summary>
    private bool IsBeingOpened => !OpenNowLayer.Interactable && Controller.Opened.chestId == chest_!.chestId;

    private async Task OnClickStartUnlockButton()
    {
        if (IsBeingOpened || Utils.CheckAndShowOfflinePopup()) return;
        TW.StatsController.CountV2("button", 1, "chest_popup", "unlock", info_.chestType, chest_!.chestId);
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("debug", 1, "chest_debug", "unlock_request", DuzuCache.Pid, $"{slotIndex}_{info_.chestType}", DuzuCache.Duid);
        ChestUnlockCallback(await Utils.SpinUntil(UnlockButton.Object,
            Claim.Ask<ChestUnlockResponse>("/user/unlockChest", new UnlockChest
            {
                slot_id = slotIndex, chest_type = info_.chestType, number = chest_!.Number,
            })));
    }

    /// <summary>Shows that the chest has begun to unlock, or why it couldn't. The popup stays open, as the player can now speed the chest up.</summary>
    private void ChestUnlockCallback(ResponsePayload<ChestUnlockResponse> answer)
    {
        if (!answer.Success)
        {
            TW.StatsController.CountV2("debug", 1, "chest_debug", "unlock_fail",
                $"{answer.ErrorCode}_{answer.ResponseCode}_{answer.ErrorMessage[..Math.Min(50, answer.ErrorMessage.Length)]}", DuzuCache.Pid,
                $"{info_.chestType}_{info_.timeToUnlock}_{slotIndex}");
            Refuse(answer);
        }
        else if (UserController.GetCurrentUser()?.GetChestSlotAt(answer.Payload!.slotId) is { } chest)
        {
            chest.opensAt = Utils.MillisecondsNow() + answer.Payload.timeToUnlock;
            TW.StatsController.CountV2("chest", 1, "chest_status", "open_now", chest.chestType, chest.chestId);
            TW.StatsController.CountV2("chest", 1, "slot_status", "open_now", chest.chestType, chest.chestId, slotIndex);
            Controller.Tell();
        }
    }

    private async Task TapToQueueButton()
    {
        if (IsBeingOpened || Utils.CheckAndShowOfflinePopup()) return;
        SoundManager.Instance.PlayClickSound();
        UnlockQueueCallback(await Utils.SpinUntil(UnlockQueueLayer.Object,
            Server.Call<UnlockQueueResponse>("/user/addToChestUnlockQueue", new QueueChest
            {
                slotId = slotIndex, chestType = info_.chestType, number = chest_!.Number,
            })));
    }

    private static void UnlockQueueCallback(ResponsePayload<UnlockQueueResponse> answer)
    {
        if (answer.Payload?.queuedItem is not { } waiting)
        {
            Refuse(answer);
            return;
        }
        Chests.AddToUnlockQueue(waiting);
        Controller.Tell();
    }

    /// <summary>Shows why the server has refused, and the slots as they are: another device may have changed them.</summary>
    private static void Refuse<T>(ResponsePayload<T> answer) where T : class
    {
        Claim.Explain(answer);
        UserController.Instance.FetchPlayerReceipt(false);
    }

    private async Task OnClickOpenNowButton()
    {
        TW.StatsController.CountV2("button", 1, "chest_popup", "open_now", info_.chestType, chest_?.chestId ?? "");
        var (price, asked) = (Price, chest_?.chestId);
        if (IsForSale) await PurchaseButton(OpenNowLayer, info_);
        else if (price == 0) await Open(OpenNowLayer, slotIndex, ChestContainer.Frame, Ready);
        else if (await Confirm(price))
        {
            // Another device may have opened it meanwhile, and others come into its place.
            if (chest_?.chestId == asked && UserController.GetCurrentUser()?.GetChestSlotAt(slotIndex)?.chestId == asked)
                await Open(OpenNowLayer, slotIndex, ChestContainer.Frame, price);
            else Toast.Show("CHEST_IS_GONE");
        }
    }

    private async Task<bool> Confirm(int price)
    {
        var (type, id) = (info_.chestType, chest_!.chestId);
        var isTooLittle = UserController.Instance.IsInsufficientCurrency("cash", price);
        if (isTooLittle) TW.StatsController.CountV2("popup", 1, "insufficent_cash_chest_open ", "open", type, id);
        else TW.StatsController.CountV2("popup", 1, "chest_opennow_confirmation", "open", PriceText.Text, id);
        var agrees = await PurchaseConfirmation.Ask(ItemTypes.Cash, price, "chest_open_now", ChestController.Token(type), "CHEST_OPEN");
        if (agrees) TW.StatsController.CountV2("button", 1, "chest_opennow_confirmation", "yes", type, id);
        else if (!isTooLittle) TW.StatsController.CountV2("popup", 1, "insufficent_cash_chest_open", "open", type, id);
        return agrees;
    }

    private void OnClickBuyTokkaraPass()
    {
        SoundManager.Instance.PlayClickSound();
        var getIt = getIt_;
        Hide();
        getIt?.Invoke();
    }

    private async Task PurchaseButton(Button button, ChestInfo chest)
    {
        var price = Store.GetPurchaseAmount(chest);
        TW.StatsController.CountV2("button", price, "store_card_purchase", "cash", chest.chestName);
        if (UserController.Instance.IsInsufficientCurrency("cash", price))
            TW.StatsController.CountV2("popup", 1, "insufficent_cash_chest_open", "open", chest.chestName, chest.chestName);
        else TW.StatsController.CountV2("popup", price, "chest_opennow_confirmation", "show", "purchase_Card_store", chest.chestName, "store");
        if (!await PurchaseConfirmation.Ask(ItemTypes.Cash, price, "store_chest_purchase", ChestController.Token(chest.chestType))) return;
        TW.StatsController.CountV2("button", price, "purchase_Card_store", "purchase_card_store", "purchase_Card_store", chest.chestType, "cash");
        await OnPurchaseConfirmed(button, chest, price);
    }

    private async Task OnPurchaseConfirmed(Button button, ChestInfo chest, int price)
    {
        Controller.Opened = new() { chestType = chest.chestType };
        var request = new PurchaseWithGameCurrency
        {
            purchaseItem = PurchaseItems.CHEST_ON_STORE, chestType = chest.chestType, featureName = ConstantsDuzu.CHEST_FEATURE_ID_STORE,
            purchaseWith = "cash", purchase_amount = $"{price}", price = price, had = Store.CountBought(chest.chestName),
        };
        if (await Claim.Take<ChestOpenResponse>(button, "/payment/purchaseWithGameCurrencyNew", request, ChestContainer.Frame) is { } opened)
            ChestOpenNowCallback(chest, opened);
        // The day's last one may have been bought on another device.
        else UserController.Instance.FetchPlayerReceipt(false);
    }

    private static void ChestOpenNowCallback(ChestInfo chest, ChestOpenResponse opened)
    {
        // After a lost answer a receipt may have counted the purchase already. If the server says the number, it's right.
        if (opened.store_chest_meta == null) Store.DecrementStoreChestBuyCount(chest.chestName);
        Controller.Take(new ChestsLogin { chestSlots = opened.chestSlots, store_chest_meta = opened.store_chest_meta });
    }

    /// <summary>Sent in place of a price when the player opens, in this popup, a chest that is ready.</summary>
    private const int Ready = -1;

    /// <param name="cash">The price that the player has agreed to, or <see cref="Ready"/>; null when the chest is opened from its slot.</param>
    internal static async Task Open(Button button, string slot, Frame from, int? cash = null)
    {
        var (asked, askedAt) = (UserController.GetCurrentUser()!.GetChestSlotAt(slot)!.chestId, Match.Here);
        // The server keeps what a chest offers until the next one opens. Once a game has begun, the first is seen after it.
        await Controller.Openings.Do(button.Object, async () =>
        {
            if (Match.HasBegunSince(askedAt) || UserController.GetCurrentUser()?.GetChestSlotAt(slot) is not { } chest || chest.chestId != asked) return;
            await Open(button, slot, chest, from, cash);
            var isSeen = new TaskCompletionSource();
            DuzuRewardController.Instance.GoOnAfter(isSeen.SetResult);
            await isSeen.Task;
        });
    }

    private static async Task Open(Button button, string slot, Chest chest, Frame from, int? cash)
    {
        void Count(string step) => TW.StatsController.CountV2("debug", 1, "chest_debug", "open_debug", step, slot, chest.chestType);
        Controller.Opened = chest;
        Count("sending_open_request");
        var opening = Claim.Take<ChestOpenResponse>(button, "/user/openChest",
            new OpenChest { slot_id = slot, chest_type = chest.chestType, cash_amount = cash, number = chest.Number }, from,
            more: new() { Corrected = told => Controller.Take(new ChestsLogin { chestSlots = told.chestSlots }) });
        Count("open_request_sent");
        if (await opening == null)
        {
            Count("open_request_fail");
            TW.StatsController.CountV2("debug", 1, "chest_debug", cash == null ? "open_fail" : "open_now_fail", DuzuCache.Pid);
            UserController.Instance.FetchPlayerReceipt(false);
            return;
        }
        Count("starting_chest_reward_popup");
        TW.StatsController.CountV2("chest", 1, "chest_status", "opened", chest.chestType, chest.chestId);
        TW.StatsController.CountV2("chest", 1, "slot_status", "empty", chest.chestType, chest.chestId, slot);
        Count("removing_chest_at_slot");
        UserController.GetCurrentUser()?.RemoveChestSlotAt(slot);
        Count("open_chest_complete");
        Chests.CheckAndUpdateUnlockQueue(chest.GetChestStatus() == ChestStatus.UNLOCKING);
        Controller.Tell();
    }

    /// <summary>Shows a chest by its type. False for one that nobody has described.</summary>
    /// <param name="type">The type's name: "GOLD".</param>
    /// <param name="getIt">Leads to the purchase that brings the chest, if it has one.</param>
    /// <param name="from">The token of the text on the button that leads to the purchase.</param>
    /// <param name="feature">The feature that the chest comes from.</param>
    internal static bool Show(string type, Action? getIt = null, string from = "", string feature = "") =>
        ChestController.Instance.GetChestInfo(type) is { } chest && Show(chest, getIt, from, feature);

    internal static bool Show(ChestInfo chest, Action? getIt = null, string from = "", string feature = "")
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.CHEST_POPUP) is not { } popup) return false;
        popup.GetComponent<ChestPopup>()!.InitializePopup(chest, getIt, from, feature);
        PopupController.Instance.ShowPopup(popup);
        return true;
    }
}

/// <summary>Shows something that is in a chest, or may be in it.</summary>
public sealed class ChestContent : Component
{
    [Bound] private Picture Icon = null!;
    [Bound] private Label Amount = null!, Odds = null!;
    [Bound] private SceneObject Unknown = null!;

    public void Show(string art, string amount, string odds = "")
    {
        (Icon.Art, Amount.Text, Odds.Text) = (art, amount, odds);
        Unknown.SetActive(amount.Length == 0);
        Amount.Object.SetActive(amount.Length > 0);
        Odds.Object.SetActive(odds.Length > 0);
    }

    /// <summary>The pictures and amounts of a reward; what will be a surprise has no amount.</summary>
    internal static IEnumerable<(string Art, string Amount)> Describe(JSONNode reward)
    {
        if (reward.Has("surprise")) yield return ($"Art/reward-card-{reward["surprise"]["rarity"].Text.ToLowerInvariant()}", "");
        foreach (var (rarity, count) in reward["fragments"]["reward"]["grantedFragmentsByRarity"].Entries)
            yield return (Duzu.Art.Pictures.Find("fragment", rarity)!, $"×{count.Int}");
        // Who has no album gets something else for its packs.
        foreach (var pack in TokkaraPassReward.DeserializeBulk(reward).Where(part => part.type == TokkaraPassReward.RewardType.albumCardPack)
            .Select(RewardsResolver.ResolveWithFallback).OfType<TokkaraPassReward>())
            yield return (RewardRendererHelper.GetRenderValues(pack).Art, pack.IsMoney ? Utils.GetLocaleNumber(pack.point) : "×1");
    }
}
