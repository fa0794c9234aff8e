/*
 * Handles buying a quest's pass, with one popup that promotes it and one that congratulates
 * afterwards. The promo popup needs SetData before it is enabled, because OnPopupEnable builds the
 * surfacing name from the source. It then remembers the quest's id and hides as soon as the
 * running quest differs or its pass can't be bought. For the second popup, ShowFor decides whether
 * there is anything to celebrate, and its closing leads on to the quest popup.
 */
using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>Shows what the pass of one quest brings, and its price. The popup closes with that quest, so that nobody pays for another quest's pass.</summary>
public sealed class QuestEventPassPromoPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label Promise = null!;
    [Bound] private QuestRewardsSurfacing rewardsSurfacing = null!;
    private string event_ = "", source_ = "";

    private static QuestController Quest => QuestController.Instance;

    /// <param name="source">The place from where it was opened.</param>
    public void SetData(string source) => source_ = source;

    public void OnPopupEnable()
    {
        // The store card's source goes through unchanged, while another one gets a suffix: "lobby"
        // becomes "lobby_popup".
        rewardsSurfacing.Init(source_ == BuyPopupEventPassCard.Source ? source_ : $"{source_}_popup");
        event_ = Quest.GetEventId();
        // CloseWhenOver compares with event_, so the id must be taken first; one left from an
        // earlier opening would hide the popup. The scheduled check also covers an end that raises
        // no Changed.
        Follow(Quest.Changed, CloseWhenOver);
        Schedule(CloseWhenOver, 1, 1);
        Promise.UpdateTokenAndRefresh("QUEST_PASS_TEXT", ("TIME", LobbyCard.TimeText(Quest.SecondsLeft)));
    }

    public void OnPopupDisable()
    {
        CancelAll();
    }

    private void CloseWhenOver()
    {
        if (Quest.GetEventId() != event_ || !Quest.CanBuyEventPass) Hide();
    }
}

/// <summary>Says that the pass was bought. Behind it the quest opens.</summary>
public sealed class QuestPassCongratsPopup : PopupWithQuestAsset, IPopupEnable, IPopupDisable
{
    private const float startDelay = .1f, jumpUpDuration = .35f, fadeDuration = .2f, jumpDownDuration = .15f, startPosition = -500, jumpUpPosition = 40;

    [Bound] private CanvasGroup canvasGroup = null!;
    [Bound] private Label EventName = null!;

    public void OnPopupEnable()
    {
        checkAndInitializeAssets();
        EventName.UpdateTokenAndRefresh(QuestController.Instance.GetEventData().NameToken);
        SoundManager.Instance.PlaySound(SOUNDS.EVENT_PASS_CONGRATS, SOUNDPOOL.COMMON);
        // The start state is set before the sequence is built, or the ticket would stand visible
        // at its old place during the start delay.
        var ticket = canvasGroup.Frame;
        (ticket.AnchoredPosition, canvasGroup.Opacity) = (new(0, startPosition), 0);
        // After .1 s the ticket rises from -500 to 40 in .35 s, fading in over the first .2 s,
        // then drops to 0 in .15 s, so it rests after .6 s.
        new Sequence().Append(ticket.MoveAnchored(new(0, jumpUpPosition), jumpUpDuration).Ease(Ease.OutQuad)).Join(canvasGroup.Fade(1, fadeDuration))
            .Append(ticket.MoveAnchored(default, jumpDownDuration).Ease(Ease.InQuad)).Delay(startDelay).Target(canvasGroup.Object).CompleteWhenStopped();
        ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
    }

    public void OnPopupDisable()
    {
        // Done on closing, so that the quest takes up the purchase only once the congratulation is
        // gone.
        QuestController.Instance.OnTierPurchaseSuccess();
        if (!PopupController.Instance.IsActive(POPUPS.QUEST_POPUP)) ActionShowQuestPopup.Create("event_pass").RunAction();
    }

    /// <summary>Shows that the pass was bought; in a game only the locks open.</summary>
    internal static IEnumerator? ShowFor(DuzuRewards bought) =>
        bought.quest.Exists && QuestController.Instance.HasOwnedEventPass && bought.questMilestones == 0 && SceneController.Instance.IsInLobby()
            ? Show()
            : null;

    private static IEnumerator Show()
    {
        ActionShowPopup.Create(POPUPS.QUEST_PASS_CONGRATS_POPUP).RunAction();
        // Keeps the caller's coroutine waiting until the player has closed the popup.
        yield return Wait.Until(() => !PopupController.Instance.IsActive(POPUPS.QUEST_PASS_CONGRATS_POPUP));
    }
}
