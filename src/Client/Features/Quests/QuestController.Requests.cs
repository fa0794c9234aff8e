using System.Runtime.CompilerServices;

namespace Duzu;

public static partial class ExperimentNames
{
    /// <summary>What makes milestones open earlier. 2: cash; 3: clips; 4: both.</summary>
    public const string DUZU_EVENT_EARLY_UNLOCK = "duzu_event_early_unlock";
}

// What players ask of the server. Each answer brings the quest as it is then.
public sealed partial class QuestController
{
    private const string EndRewards = "/user/collectQuestEndReward", EarlyUnlockClips = AdsController.RewardedPlacements.EVENT_EARLY_UNLOCK;

    /// <summary>The milestone that is being opened earlier; -1 for none. There is only one at a time.</summary>
    private int CachedEarlyUnlockTriggerMilestone = -1;

    private static int EarlyUnlockVariant => ExperimentController.Variant(ExperimentNames.DUZU_EVENT_EARLY_UNLOCK);

    /// <summary>Begins the quest for the player; false when that failed.</summary>
    public async Task<bool> UpdateUnlockForEvent()
    {
        // Its popup hears of it before the answer is dealt with here.
        PendingUnlockAnim = true;
        if (await Ask("/user/updateUnlockForEvent", new BeginQuest { quest = GetEventId() })) return true;
        return PendingUnlockAnim = false;
    }

    /// <summary>Whether the popup has let the quest's rewards pass by, as it does once before the player begins the quest.</summary>
    public bool UnlockScreenScrollDone { get; set; }

    /// <summary>Whether the player has begun the quest, and hasn't yet seen what that has changed.</summary>
    public bool PendingUnlockAnim { get; private set; }
    /// <summary>Whether the player has bought the pass, and hasn't yet seen what that has changed.</summary>
    public bool PendingPassUnlockAnim { get; private set; }

    public void OnEventUnlockedComplete() => (PendingUnlockAnim, PendingPassUnlockAnim) = (false, false);

    public Task<bool> OnUnlockMilestone(string eventId, int milestoneId, int price) =>
        Ask("/user/skipEventMilestone", new SkipEventMilestone { event_id = eventId, mile_id = milestoneId, price = price }, eventId, $"{milestoneId}");

    /// <param name="taskInfo">The event, the milestone and the task: "214_3_331".</param>
    /// <param name="price">The price as the player was asked.</param>
    public Task<bool> SkipTask(string taskInfo, int price) =>
        Ask("/user/skipQuestTask", new SkipQuestTask { task_id = taskInfo, price = price }, taskInfo);

    /// <param name="eventId">The quest.</param>
    /// <param name="milestoneId">The next milestone.</param>
    /// <param name="purchaseType">What makes it open earlier.</param>
    /// <param name="adsMilestoneUnlock">Whether a clip was all that was missing.</param>
    /// <param name="price">The price of what is paid for.</param>
    public async Task<bool> OnEarlyUnlockMilestone(string eventId, int milestoneId, PurchaseType purchaseType, bool adsMilestoneUnlock = false,
        int? price = null)
    {
        CachedEarlyUnlockTriggerMilestone = milestoneId;
        try
        {
            if (!await Ask("/user/skipEventMilestone", new SkipEventMilestone
            {
                event_id = eventId, mile_id = milestoneId, currency = purchaseType, unlock_type = adsMilestoneUnlock ? 2 : 1, price = price,
            }, eventId, $"{milestoneId}"))
                return false;
            // Not every server says when it can be had again.
            if (purchaseType == PurchaseType.CASH && GetEarlyCoolDownTimeLeft(purchaseType) == 0 && event_.GetMilestoneData(milestoneId) is { } milestone
                && GetEarlyUnlockPack(milestone, purchaseType) is { } pack)
                BeginPause(pack, purchaseType);
            return true;
        }
        finally { CachedEarlyUnlockTriggerMilestone = -1; }
    }

    public bool CanShowEarlyUnlock(PurchaseType purchaseType) => EarlyUnlockVariant is 4 || EarlyUnlockVariant == (purchaseType == PurchaseType.CASH ? 2 : 3);

    /// <summary>
    /// Shows a clip that lets the next milestone open earlier. The server counts the clip by itself, and is asked only when the milestone opens at once.
    /// </summary>
    /// <param name="eventId">The quest.</param>
    /// <param name="milestone">The next milestone.</param>
    /// <param name="onReduced">Called when it opens earlier.</param>
    public void TryShowingEarlyUnlockAd(string eventId, EventMilestone milestone, Action onReduced)
    {
        if (CachedEarlyUnlockTriggerMilestone >= 0) return;
        if (!AdsController.Instance.IsVideoAvailable(EarlyUnlockClips))
        {
            AdsController.TellVideoOver(EarlyUnlockClips, EarlyUnlockClips);
            return;
        }
        TW.StatsController.CountV2("ads", 1, EarlyUnlockClips, eventId);
        AdsController.Instance.ShowRewardedVideo(EarlyUnlockClips, new() { ["eventId"] = eventId, ["milestoneId"] = $"{milestone.Id}" },
            () => OnEarlyUnlockAdsRewardReceived(eventId, milestone, onReduced));
    }

    private void OnEarlyUnlockAdsRewardReceived(string eventId, EventMilestone milestone, Action onReduced)
    {
        if (GetEarlyUnlockPack(milestone, PurchaseType.ADS) is not { } clip) return;
        var opens = milestone.GetTimeLeftForStart() <= 1000 * clip.ReduceDuration;
        ReduceUnlockTime(clip, PurchaseType.ADS);
        if (opens) Log.Watch(OnEarlyUnlockMilestone(eventId, milestone.Id, PurchaseType.ADS, adsMilestoneUnlock: true));
        else onReduced();
    }

    /// <summary>Collects the rewards of a task or, when <paramref name="taskInfo"/> has "rewardValue" in place of the task, of a milestone.</summary>
    public async Task<bool> CollectReward(Button button, string taskInfo, string tier, Frame? from = null, bool closes = true)
    {
        if (!NetworkController.Instance.CheckForOnlineAndShowPopup("questRewardCollect")) return false;
        TW.StatsController.CountV2("debug", 1, "quest_debug", "CollectReward", taskInfo);
        var before = Wallet;
        if (await InGameRewardCollectionController.Instance.Collect<QuestAPIResponse>("quest", button, "/user/collectQuestReward",
            new CollectQuestReward { task_id = taskInfo, tier = tier }, from, closes,
            () => UserController.Instance.FetchPlayerReceipt(false)) is not { } answer)
            return false;
        OnRewardCollected(answer, before);
        return true;
    }

    /// <summary>Collects the rewards that the last quest has left for the player.</summary>
    private static async Task<QuestAPIResponse?> EventEndCollect(Button button, Action gone)
    {
        if (!NetworkController.Instance.CheckForOnlineAndShowPopup("questEndRewardCollect")) return null;
        TW.StatsController.CountV2("debug", 1, "quest_debug", "EventEndCollect");
        return await Claim.Take<QuestAPIResponse>(button, EndRewards, new CollectQuestEndReward(), more: new() { IsLeft = true, Gone = gone });
    }

    private static (long Coins, long Cash) Wallet => UserController.GetCurrentUser() is { } user ? (user.Coins, user.Cash) : default;

    private static void LogCurrency(string currency, long before, long? now)
    {
        if (now is { } amount && amount != before)
            TWLogger.LogAnalyticsEvent(amount > before ? ConstantsDuzu.ANALYTICS_EARN_VIRTUAL_CURRENCY : ConstantsDuzu.ANALYTICS_SPEND_VIRTUAL_CURRENCY,
                currency, $"{Math.Abs(amount - before)}");
    }

    /// <param name="answer">Null when the server has refused.</param>
    /// <param name="before">What the player had when it was asked.</param>
    private void OnRewardCollected(QuestAPIResponse? answer, (long Coins, long Cash) before)
    {
        TW.StatsController.CountV2("debug", 1, "quest_debug", "OnRewardCollected", $"{answer != null}");
        if (answer == null) return;
        TW.StatsController.CountV2("debug", 1, "community", "marked_for_open", "event_reward_collect");
        LogCurrency("coins", before.Coins, answer.Coins);
        LogCurrency("cash", before.Cash, answer.Cash);
        TakeThings(answer.Node["rewardObj"]);
        TakeAnswer(answer);
    }

    /// <summary>Stores borrowed things and the emojis at hand, which some servers send beside the rewards.</summary>
    private static void TakeThings(JSONNode told)
    {
        if (told["emojiDeck"].Count > 0) InventoryController.Instance.UpdateEmojiDeck([.. told["emojiDeck"].Texts()]);
        if (told["rented"].IsObject) InventoryController.Instance.UpdateInventory(new OwnedItems { rentItemData = Records.Read<RentItemData>(told["rented"]) });
    }

    /// <summary>Asks for something that changes the quest, and takes the answer. Whoever can't have it is told why.</summary>
    private async Task<bool> Ask(string path, object? request = null, string about = "", string more = "", [CallerMemberName] string operation = "")
    {
        TW.StatsController.CountV2("debug", 1, "quest_debug", operation, about, more);
        var before = Wallet;
        var answer = await Claim.Ask<QuestAPIResponse>(path, request);
        OnRewardCollected(answer.Success ? answer.Payload : null, before);
        if (!answer.Success)
        {
            // Nobody has pressed anything when a milestone's time has come.
            if (request is not SkipEventMilestone { currency: PurchaseType.NONE }) Claim.Explain(answer);
            UserController.Instance.FetchPlayerReceipt(false);
        }
        return answer.Success;
    }

    /// <summary>Updates the quest after a purchase of the pass, or of an offer that has finished a milestone.</summary>
    public void ApplyWeeklyEventsBundleGrant(JSONNode packet)
    {
        var (told, hadPass) = (Records.Read<QuestPart>(packet), HasOwnedEventPass);
        if (PopupController.Instance.IsActive(POPUPS.QUEST_POPUP) && (hadPass || told.eventPass?.currentOwnedTier != QuestPart.PassTier))
        {
            PopupController.Instance.GetPopup(POPUPS.QUEST_POPUP, true)!.GetComponent<QuestPopup>()!.AnimateMetaOfferDayCompletion(() =>
                updateEventDataWithRewards(told));
            return;
        }
        updateEventDataWithRewards(told);
        // In the lobby it's celebrated first.
        if (!hadPass && HasOwnedEventPass && !SceneController.Instance.IsInLobby()) OnTierPurchaseSuccess();
    }

    /// <summary>Notes that the pass was bought. Servers may say no more of a purchase than that; whoever has the pass has begun the quest.</summary>
    public void OnEventPassPurchaseResponse(string ownedTier)
    {
        if (!IsEligibleForEventPass || HasOwnedEventPass) return;
        updateEventDataWithRewards(new QuestPart
        {
            eventPass = new() { currentOwnedTier = ownedTier }, unlockedForEventId = CurrentEventId.Length > 0 ? CurrentEventId : null,
        });
        if (!HasOwnedEventPass) return;
        if (SceneController.Instance.IsInLobby()) ActionShowPopup.Create(POPUPS.QUEST_PASS_CONGRATS_POPUP).RunAction();
        else OnTierPurchaseSuccess();
    }

    internal void OnTierPurchaseSuccess()
    {
        PendingPassUnlockAnim = true;
        Tell();
    }

    /// <summary>Shows all that the pass brings, to whoever can have it and doesn't yet.</summary>
    public void ShowPromoPopup(string source)
    {
        if (!CanBuyEventPass) return;
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.QUEST_PASS_PROMO) is not { } popup) return;
        popup.GetComponent<QuestEventPassPromoPopup>()!.SetData(source);
        PopupController.Instance.ShowPopup(popup, statOverride: new() { kingdom = "event_pass", class_ = source });
    }
}
