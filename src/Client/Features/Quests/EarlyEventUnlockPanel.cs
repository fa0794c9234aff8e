/*
 * Shortens the wait for a quest's next milestone in return for a clip or cash. TrySetUp comes
 * first: it keeps the milestone and the packs on offer, which the cooldown display and both click
 * handlers read. A clip is requested from QuestController directly, while cash goes through the
 * EarlyEventSkip popup, which gets the panel's animation as its callback. Either way the
 * milestone's time left is read before and after, and the two values decide what
 * AnimateUnlockTimeFrom shows.
 */
namespace Duzu;

/// <summary>Offers what brings the next milestone closer: a clip or a little cash, and after each a pause.</summary>
public sealed class EarlyEventUnlockPanel : Component
{
    private const float FadeTime = .5f, GrowTime = .8f, DropDelay = .2f, DropTime = 1, DropBy = 50;

    [Bound] private Label AdsOptionDesc = null!, CashOptionDesc = null!, CashOptionAmount = null!, ReducedTimeAnimText = null!;
    [Bound] private Button AdsButton = null!, CashButton = null!;
    private EventMilestone milestone_ = null!;
    /// <summary>
    /// Null while an option isn't offered; its button is then hidden, and Show leaves its text
    /// alone.
    /// </summary>
    private EarlyUnlockPack? AdsOptionPack, CashOptionPack;

    private static QuestController Quest => QuestController.Instance;

    /// <summary>Fills the panel. False when there is only to wait.</summary>
    public bool TrySetUp(EventMilestone milestone)
    {
        milestone_ = milestone;
        AdsOptionPack = Quest.CanShowEarlyUnlock(PurchaseType.ADS) ? Quest.GetEarlyUnlockPack(milestone, PurchaseType.ADS) : null;
        CashOptionPack = Quest.CanShowEarlyUnlock(PurchaseType.CASH) ? Quest.GetEarlyUnlockPack(milestone, PurchaseType.CASH) : null;
        AdsButton.Object.SetActive(AdsOptionPack != null);
        CashButton.Object.SetActive(CashOptionPack != null);
        CashOptionAmount.Text = $"{CashOptionPack?.Cost}";
        CheckForCoolDurAndUpdateTime();
        return AdsOptionPack != null || CashOptionPack != null;
    }

    /// <summary>
    /// Reads the pauses anew but not the packs, so it can be called again as time passes; a newly
    /// offered pack needs TrySetUp.
    /// </summary>
    public void CheckForCoolDurAndUpdateTime()
    {
        Show(AdsOptionPack, PurchaseType.ADS, AdsButton, AdsOptionDesc);
        Show(CashOptionPack, PurchaseType.CASH, CashButton, CashOptionDesc);
    }

    /// <summary>Shows how much time a clip or cash saves or, in the pause after one, how long the pause still lasts.</summary>
    private void Show(EarlyUnlockPack? pack, PurchaseType type, Button button, Label description)
    {
        if (pack == null) return;
        var pause = Quest.GetEarlyCoolDownTimeLeft(type);
        // The pause is in milliseconds, so 45000 shows as 45 seconds below. Cash has a second
        // condition: the button also stays disabled while rewards can be collected in game, even
        // with no pause left.
        button.Interactable = pause < 1 && !(type == PurchaseType.CASH && InGameRewardCollectionController.CanCollectInGame);
        description.UpdateTokenAndRefresh(pause < 1 ? "REDUCE_TIME_BY" : "WAIT_TO_USE",
            ("TIME", Utils.FormatOneTime(pack.ReduceDuration)), ("WAIT_TIME", Utils.FormatOneTime(pause / 1000)));
    }

    private void OnClickAdsButton()
    {
        SoundManager.Instance.PlayClickSound();
        // Kept in locals because the callback runs later, when the panel may have been set up for
        // another milestone; both times must belong to the same one.
        var (quest, milestone) = (Quest.GetEventId(), milestone_);
        TW.StatsController.CountV2("button", 1, "early_unlock_reduction_ads", quest, $"{milestone.Id}");
        var before = milestone.GetTimeLeftForStart();
        Quest.TryShowingEarlyUnlockAd(quest, milestone, () => AnimateUnlockTimeFrom(before, milestone.GetTimeLeftForStart()));
    }

    private void OnClickCashButton()
    {
        SoundManager.Instance.PlayClickSound();
        TW.StatsController.CountV2("button", 1, "early_unlock_reduction_cash", Quest.GetEventId(), $"{milestone_.Id}");
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.QUEST_EARLY_UNLOCK_SKIP_POPUP) is not { } popup) return;
        // Init has to precede ShowPopup, since OnPopupEnable counts with the milestone's number.
        // The pack isn't null here, as the button shows only when there is one.
        popup.GetComponent<EarlyEventSkip>()!.Init(milestone_, CashOptionPack!, AnimateUnlockTimeFrom);
        PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>Lets the time that was won grow, and drop onto the clock.</summary>
    private void AnimateUnlockTimeFrom(long before, long now)
    {
        // Nothing plays when no time was won, the milestone is already due or the panel no longer
        // runs. From 7200000 to 5400000, the label gets 1800 seconds.
        if (before <= now || now <= 0 || !IsRunning) return;
        ReducedTimeAnimText.Text = "−" + Utils.FormatOneTime((before - now) / 1000);
        var place = ReducedTimeAnimText.Frame;
        var start = place.AnchoredPosition;
        (place.Scale, ReducedTimeAnimText.Color) = (new(1), ReducedTimeAnimText.Color.WithAlpha(0));
        ReducedTimeAnimText.Object.SetActive(true);
        // Fading and growing start together, so the steps take .8 + .2 + 1 = 2 in all. OnKill puts
        // the label back at its start, or the next run would begin 50 lower.
        new Sequence().Append(ReducedTimeAnimText.Fade(1, FadeTime)).Join(place.Scale(1.4f, GrowTime).Ease(Ease.OutExpo)).Wait(DropDelay)
            .Append(place.MoveAnchored(start with { Y = start.Y - DropBy }, DropTime).Ease(Ease.InBack)).Target(ReducedTimeAnimText.Object).OnKill(() =>
            {
                if (!ReducedTimeAnimText.Exists()) return;
                place.AnchoredPosition = start;
                ReducedTimeAnimText.Object.SetActive(false);
            });
    }
}

/// <summary>Asks whether cash is to bring the next milestone closer.</summary>
public sealed class EarlyEventSkip : PopupBase, IPopupEnable
{
    [Bound] private Label EarlyUnlockSkipDesc = null!, CashAmountText = null!;
    [Bound] private Button BuyButton = null!;
    private EventMilestone milestone_ = null!;
    private Action<long, long> onReduced_ = null!;
    private int CurrencyAmount;
    /// <summary>
    /// Checked by the buy, close and back handlers, so that a running payment is neither started
    /// twice nor closed over.
    /// </summary>
    private bool BuyInProgress => Utils.IsBusy(BuyButton.Object);

    private static QuestController Quest => QuestController.Instance;

    /// <param name="milestone">The next milestone.</param>
    /// <param name="pack">What is asked, and what it brings.</param>
    /// <param name="onReduced">Called with the milliseconds that were and are left.</param>
    public void Init(EventMilestone milestone, EarlyUnlockPack pack, Action<long, long> onReduced)
    {
        (milestone_, CurrencyAmount, onReduced_) = (milestone, pack.Cost, onReduced);
        EarlyUnlockSkipDesc.UpdateTokenAndRefresh("REDUCE_TIME_DESC",
            ("NUM", $"<sprite name=\"cash\"> {pack.Cost}"), ("TIME", Utils.FormatOneTime(pack.ReduceDuration)));
        CashAmountText.Text = $"{pack.Cost}";
    }

    public void OnPopupEnable() => Count("popup", "");

    public override bool OnBack() => BuyInProgress;

    private void Count(string counter, string what) =>
        TW.StatsController.CountV2(counter, 1, "confirm_early_unlock_reduction_cash", Quest.GetEventId(), $"{milestone_.Id}", what);

    private async Task OnCashButtonClick()
    {
        if (BuyInProgress) return;
        SoundManager.Instance.PlayClickSound();
        Count("button", "buy");
        // Without enough cash the popup closes, and no unlock is requested.
        if (!PurchaseConfirmation.CanPay(ItemTypes.Cash, CurrencyAmount, "event_skip"))
        {
            Hide();
            return;
        }
        // Read before the payment, which changes the time left; the local milestone keeps both
        // readings on the same one.
        var (before, milestone) = (milestone_.GetTimeLeftForStart(), milestone_);
        var isPaid = await Utils.SpinUntil(BuyButton.Object,
            Quest.OnEarlyUnlockMilestone(Quest.GetEventId(), milestone.Id, PurchaseType.CASH, price: CurrencyAmount));
        Hide();
        // Only a successful payment reports back, and after Hide, so that the popup doesn't cover
        // the panel's animation.
        if (isPaid) onReduced_(before, milestone.GetTimeLeftForStart());
    }

    private void ClosePopup()
    {
        if (BuyInProgress) return;
        SoundManager.Instance.PlayClickSound();
        Count("button", "close");
        Hide();
    }
}
