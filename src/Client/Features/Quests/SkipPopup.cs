/*
 * Offers to finish a quest task or open a milestone for its price, and turns to the store when the
 * balance is too small. InitChildren has to run before anything else, since it sets the milestone,
 * task and event id that the prices, texts and statistics are read from. A press on the skip
 * button compares the current price with the balance: if it suffices, the request goes to
 * QuestController and the popup hides after the answer; if not, the popup either refills itself as
 * the insufficient variant or closes in favour of another one.
 */
namespace Duzu;

public enum SkipPopupType { SKIP = 1, INSUFFICIENT_CASH = 2 }

/// <summary>Asks whether a task is to be finished, or the next milestone to be opened, for money. Whoever has too little is led to the store.</summary>
public sealed class SkipPopup : PopupBase, IPopupEnable
{
    [Bound] private Label TitleText = null!, SkipLayerMessage = null!, SkipBtnAmount = null!, InsufficientMsg = null!, InsufficientAmount = null!;
    [Bound] private SceneObject SkipLayer = null!, InsufficientLayer = null!;
    [Bound] private Picture SkipIcon = null!, InsufficientIcon = null!;
    [Bound] private Button SkipBtn = null!;
    private SkipPopupType type_;
    private string eventId_ = "";
    private EventMilestone milestone_ = null!;
    /// <summary>
    /// Null means that the milestone itself is to be opened; prices, texts and counters all branch
    /// on this.
    /// </summary>
    private EventTask? task_;
    /// <summary>The price as the player sees it: it falls as the task goes on.</summary>
    private int price_;

    private static QuestController Quest => QuestController.Instance;
    private bool isThisMilestoneSkip => task_ == null;
    /// <summary>
    /// Computed anew at each call, so two reads some time apart may differ; price_ holds the one
    /// that was kept.
    /// </summary>
    private int getSkipValue() => task_?.GetSkipValue() ?? milestone_.GetSkipValue();
    /// <summary>
    /// A milestone is paid in cash; only a task can name another wallet.
    /// </summary>
    private QuestWalletType getSkipType() => task_?.GetSkipWalletType() ?? QuestWalletType.CASH;
    private string Currency => getSkipType() == QuestWalletType.COINS ? "coins" : "cash";
    /// <summary>
    /// Uses the price of this moment, not price_.
    /// </summary>
    private bool IsTooDear => UserController.Instance.IsInsufficientCurrency(Currency, getSkipValue());

    /// <param name="type">What the popup tells.</param>
    /// <param name="milestone">The milestone whose task it is, or that is to open.</param>
    /// <param name="task">The task; none for the milestone.</param>
    public void InitChildren(SkipPopupType type, EventMilestone milestone, EventTask? task)
    {
        (type_, eventId_, milestone_, task_) = (type, Quest.GetEventId(), milestone, task);
        // Kept together with the amounts written below, so that OnSkipClicked sends the price that
        // was on show. If 50 is shown and the task's price has since fallen to 45, 50 is sent.
        price_ = getSkipValue();
        SkipLayer.SetActive(type == SkipPopupType.SKIP);
        InsufficientLayer.SetActive(type == SkipPopupType.INSUFFICIENT_CASH);
        var sprite = Currency == "coins" ? "coin" : "cash";
        SkipIcon.Art = InsufficientIcon.Art = $"Art/{sprite}";
        SkipBtnAmount.Text = InsufficientAmount.Text = $"{getSkipValue()}";
        // Lack of money decides first, then milestone or task: a task priced in coins gives
        // INSUF_COIN_TOKEN in the insufficient variant, but SKIP_TITLE_TOKEN in the other.
        TitleText.UpdateTokenAndRefresh(type == SkipPopupType.INSUFFICIENT_CASH ? Currency == "coins" ? "INSUF_COIN_TOKEN" : "INSUF_CASH_TOKEN"
            : isThisMilestoneSkip ? "UNLOCK_TOKEN"
            : "SKIP_TITLE_TOKEN");
        SkipLayerMessage.UpdateTokenAndRefresh(isThisMilestoneSkip ? "MILE_UNLOCK_NOW_TOKEN" : "SKIP_MESSAGE_TOKEN",
            ("NUM", $"<sprite name=\"{sprite}\"> {getSkipValue()}"));
        InsufficientMsg.UpdateTokenAndRefresh(isThisMilestoneSkip ? "INSUFFICIENT_UNLOCK_MESSAGE_TOKEN" : "INSUFFICIENT_MESSAGE_TOKEN");
    }

    public void OnPopupEnable() => sendPopupOpenStats();

    private void sendPopupOpenStats()
    {
        // For a task the count carries the variant, 1 for SKIP and 2 for the insufficient one, so
        // it isn't a number of openings.
        if (!isThisMilestoneSkip) Count("popup", "skip_popup", IsTooDear ? "balance_insufficient" : "balance_sufficient", type_ == SkipPopupType.SKIP ? 1 : 2);
        else Count("popup", type_ == SkipPopupType.SKIP ? "confirm_early_unlock" : "buy_popup");
    }

    /// <summary>
    /// The task's id goes out empty when a milestone is concerned.
    /// </summary>
    private void Count(string counter, string what, string how = "", int count = 1) =>
        TW.StatsController.CountV2(counter, count, what, eventId_, $"{milestone_.Id}", how, task_?.Id ?? "");

    private async Task OnSkipClicked()
    {
        // Judged at the press, as balance and price may have changed since the popup was filled.
        if (IsTooDear)
        {
            if (isThisMilestoneSkip) Count("popup", "out_of_currency_popup", "unlock_now");
            // Only cash with a variant of 1 or less stays in this popup; coins, or a higher
            // variant, go on to the separate funds popup.
            if (Currency == "cash" && ExperimentController.Variant(ExperimentNames.INSUFFICIENT_POPUP) <= 1)
            {
                // The popup stays open and is merely refilled, which also renews price_; its
                // opening is therefore counted by hand.
                InitChildren(SkipPopupType.INSUFFICIENT_CASH, milestone_, task_);
                sendPopupOpenStats();
                return;
            }
            ClosePopup();
            ActionShowInsufficientFundsPopup.Create(Currency, getSkipValue(), false, "event_skip").RunAction();
            return;
        }
        Count("button", isThisMilestoneSkip ? "confirm_early_unlock" : "confirm_skip", isThisMilestoneSkip ? "milestone_screen" : "");
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_SKIP, SOUNDPOOL.COMMON);
        // It may be about another task by then.
        var showing = PopupComponent.Showing;
        // A task goes by a joined key: event "7", milestone "2" and task "5" give "7_2_5". A
        // milestone's ids are passed separately.
        await Utils.SpinUntil(SkipBtn.Object, task_ == null ? Quest.OnUnlockMilestone(eventId_, milestone_.Id, price_)
            : Quest.SkipTask($"{eventId_}_{milestone_.Id}_{task_.Id}", price_));
        showing.Hide();
    }

    private void OnBuyClicked()
    {
        Count("button", "skip_buy_redirect");
        TW.StatsController.CountV2("popup", 1, "store", "gems", "open");
        ClosePopup();
        ActionShowStore.Create(Currency, source: "quest").RunAction();
    }

    private void OnCloseClicked()
    {
        Count("button", isThisMilestoneSkip ? "early_unlock_close" : "skip_close");
        ClosePopup();
    }

    /// <summary>
    /// Shared by the ways out that sound like a click; a paid skip has its own sound and hides only
    /// after the answer.
    /// </summary>
    private void ClosePopup()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
    }
}
