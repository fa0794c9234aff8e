/*
 * Runs the popup that reveals a grant, from the first card to the flight into the purse. The
 * static Show, added to RewardSteps.Shown, creates the popup, has Init deal the cards, shows it
 * and waits until it's closed. OnPopupEnable starts the routine Show(), which ends in Finish; a
 * tap or the back key gets there early. Finish brings out the buttons, and OnCollect sends the
 * cards off and hides the popup. Init fills cards_ and OnPopupDisable empties it, so Init has to
 * run before the popup is enabled.
 */
using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>A button beside the one that collects.</summary>
/// <param name="ActionButtonToken">A text.</param>
/// <param name="OnClickAction">Gets the button.</param>
public sealed record SequestionalGLButton(string ActionButtonToken, Action<Button> OnClickAction);

/// <summary>
/// Shows a grant card by card, the best ones last, and then all of them together. A tap shows the rest at once. What is collected
/// flies to where it's kept; it's the player's already, however this ends.
/// </summary>
public sealed class SequentialGrantLayer : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>Of more than these only the best step forward.</summary>
    private const int MostInFront = 9;
    private const float Dealing = .03f, UntilFirst = .35f, Beat = .1f, LargestBeats = 2.4f;
    /// <summary>
    /// The first two cap the scale of cards in rows and of the one in front. TextHeight is the part
    /// of the height that the one in front leaves free.
    /// </summary>
    private const float MostGrid = 1.3f, MostFocus = 2.1f, TextHeight = 200;

    [Bound] private Label Title = null!;
    [Bound] private Frame Cards = null!;
    [Bound] private GrantNote About = null!;
    [Bound] private GrantCard Card = null!;
    [Bound] private SceneObject Veil = null!, Head = null!, Buttons = null!;
    [Bound] private Button CollectButton = null!, ActionButton = null!;
    [Bound] private ParticleEmitter Sparks = null!;

    private readonly List<GrantCard> cards_ = [];
    private Routine? showing_;
    private Purse.Arrival? arrival_;
    private string source_ = "";
    private SequestionalGLButton? button_;

    private bool IsSingle => cards_.Count == 1;

    /// <param name="title">Why the player gets it.</param>
    /// <param name="rewards">In any order.</param>
    /// <param name="arrival">The money among them, while the purse doesn't show it yet.</param>
    /// <param name="source">The pack that was bought, for statistics.</param>
    /// <param name="button">Without it the player can use the best thing of it at once.</param>
    public void Init(string title, IEnumerable<TokkaraPassReward> rewards, Purse.Arrival? arrival = null, string source = "", SequestionalGLButton? button = null)
    {
        (arrival_, source_, button_) = (arrival, source, button);
        ActionButton.Label!.UpdateTokenAndRefresh(button?.ActionButtonToken ?? "GRANT_USE");
        ActionButton.Interactable = true;
        Title.UpdateTokenAndRefresh(title);
        // This adds to the list and doesn't replace it, so it counts on OnPopupDisable having
        // cleared the cards of the last grant.
        cards_.AddRange(GrantCard.Deal(rewards, () => Views.Copy(Card, Cards.Object)));
    }

    public void OnPopupEnable()
    {
        Head.SetActive(true);
        Buttons.SetActive(false);
        Arrange();
        showing_ = StartRoutine(Show());
        Count("popup", "collect_popup_purchase");
    }

    /// <summary>
    /// Sends one entry for each card, with its place in cards_ as the number. The reward's id goes
    /// along only for the "popup" counter.
    /// </summary>
    private void Count(string counter, string kingdom)
    {
        for (var i = 0; i < cards_.Count; i++)
        {
            var reward = cards_[i].Reward;
            TW.StatsController.CountV2(counter, i, kingdom, source_, GrantStatistics.GetItemForStat(reward), GrantStatistics.GetItemQuantity(reward), counter == "popup" ? reward.GetId() : "");
        }
    }

    public void OnPopupDisable()
    {
        TW.StatsController.CountV2("popup", 1, "collect_popup_purchase", "hide", source_);
        // The routine is stopped before the cards are destroyed, since it would go on moving them.
        showing_?.Stop();
        foreach (var card in cards_) card.Object.Destroy();
        cards_.Clear();
        arrival_ = null;
    }

    protected override void OnRectChanged() => Resize();

    private void Resize()
    {
        if (cards_.Count == 0) return;
        Arrange();
        // While the routine runs, only the homes are renewed. Once it's done it moves no card any
        // more, so each is finished again to suit the new size.
        if (showing_ is null or { IsDone: true }) foreach (var card in cards_) card.Finish();
    }

    private void Arrange()
    {
        var homes = CardRows.Arrange(cards_.Count, Cards.Size, Card.Frame.Size, MostGrid);
        // A card that is alone has its home in the focus, so it has no place in a row to go back
        // to.
        for (var i = 0; i < cards_.Count; i++) cards_[i].Home = IsSingle ? Focus : homes[i];
    }

    /// <summary>
    /// Where a card stands when it's in front: off the middle by half of TextHeight, and as large
    /// as the remaining height allows, up to MostFocus. With cards 400 high, an area of 1000 gives
    /// (1000 - 200) / 400 = 2, while one of 1200 would give 2.5 and is held at 2.1.
    /// </summary>
    private (Vector2 Place, float Scale) Focus =>
        (new(0, TextHeight / 2), Math.Min(MostFocus, (Cards.Size.Y - TextHeight) / Card.Frame.Height));

    private IEnumerator Show()
    {
        for (var i = 0; i < cards_.Count; i++)
        {
            cards_[i].Frame.LocalPosition = cards_[i].Home.Place;
            cards_[i].Frame.Scale = default;
            // A single card keeps the scale 0 here and is first seen when it goes to the focus.
            cards_[i].Frame.Scale(IsSingle ? 0 : cards_[i].Home.Scale, .25f).Ease(Ease.OutBack).Delay(i * Dealing);
        }
        // Long enough for all to be dealt: with 10 cards it waits .35 + .3 = .65 seconds, while
        // the last one starts after .27 and takes .25.
        yield return Wait.Seconds(IsSingle ? .1f : UntilFirst + cards_.Count * Dealing);
        foreach (var card in cards_)
        {
            SoundManager.Instance.PlaySound(card.Rarity switch { "RARE" => SOUNDS.DUZU_BONUS_ITEM_RARE, "EPIC" => SOUNDS.DUZU_BONUS_ITEM_EPIC, "LEGENDARY" => SOUNDS.EVENT_REWARD_GRANT, _ => SOUNDS.DUZU_BONUS_ITEM_COMMON }, SOUNDPOOL.COMMON);
            card.Open();
            // With 10 cards or more, those that are neither EPIC nor LEGENDARY are only opened
            // where they lie, a beat apart. With up to 9, each one steps forward.
            if (cards_.Count > MostInFront && card.Rarity is not ("EPIC" or "LEGENDARY"))
            {
                yield return Wait.Seconds(Beat);
                continue;
            }
            card.Object.MoveToFront();
            Veil.SetActive(!IsSingle);
            // The veil takes its index from the card, so the card has to be moved to the front
            // before this.
            Veil.SiblingIndex = card.Object.SiblingIndex - 1;
            var (place, scale) = Focus;
            yield return card.Go(place, scale);
            Sparks.Frame.LocalPosition = place;
            if (card.IsThing) Sparks.Burst();
            About.Show(card.Reward);
            // A single card stays in the focus with its note, and Finish follows.
            if (IsSingle) break;
            yield return Wait.Seconds(card.IsThing ? 1.5f : card.Reward.type == TokkaraPassReward.RewardType.fragments ? 1.1f : .45f);
            About.Object.SetActive(false);
            Veil.SetActive(false);
            card.GoHome();
        }
        yield return Wait.Seconds(.3f);
        Finish();
    }

    /// <summary>
    /// Brings everything to its final state from wherever the routine has got to. It's called by
    /// the routine's own end and by OnTapped and OnBack, so it can't count on any step of the
    /// reveal having been done.
    /// </summary>
    private void Finish()
    {
        showing_?.Stop();
        foreach (var card in cards_) card.Finish();
        Veil.SetActive(false);
        // Shown again even if the routine has done so, because a tap may have come before it got
        // that far.
        if (IsSingle) About.Show(cards_[0].Reward);
        else About.Object.SetActive(false);
        Buttons.SetActive(true);
        // Without a button from the caller, it's offered only when there is something the player
        // can equip.
        ActionButton.Object.SetActive(button_ != null || Usable != null);
        Utils.PunchScale(CollectButton.Object, .08f, .3f);
    }

    private void OnTapped()
    {
        if (showing_ is { IsDone: false }) Finish();
    }

    /// <summary>
    /// The first press skips the reveal, the next one collects. OnCollect hides the buttons, so a
    /// press while the cards fly does nothing. It's true in each case.
    /// </summary>
    public override bool OnBack()
    {
        if (showing_ is { IsDone: false }) Finish();
        else if (Buttons.IsActive) Log.Watch(OnCollect());
        return true;
    }

    /// <summary>The best thing of it that the player could play with from now on.</summary>
    private InventoryCardInfo? Usable => cards_.Where(card => card.Reward.type != TokkaraPassReward.RewardType.emojiPack)
        .Select(card => RewardPreviewHandler.CardOf(card.Reward)).LastOrDefault(thing => thing is { State: InventoryCardState.OWNED or InventoryCardState.RENTED });

    /// <summary>
    /// A button given by the caller takes over completely: its action gets the click and nothing is
    /// collected here. Otherwise the usable thing is equipped first, and then all is collected as
    /// usual.
    /// </summary>
    private async Task OnUse(Button button)
    {
        if (button_ != null)
        {
            SoundManager.Instance.PlayClickSound();
            button_.OnClickAction(button);
            return;
        }
        if (Usable is { } thing) await InventoryController.Instance.OnEquipClicked(button, thing);
        await OnCollect();
    }

    private async Task OnCollect()
    {
        SoundManager.Instance.PlayClickSound();
        Count("button", "collect_button_purchase");
        foreach (var part in new[] { Head, Buttons, About.Object }) part.SetActive(false);
        // The flight is made from the cards' frames before they vanish. The popup is hidden only
        // after the flight has ended, because hiding it leads to OnPopupDisable, where the cards
        // are destroyed.
        var flight = PurseFlight.Start(arrival_, null, [.. cards_.Select(card => PurseFlight.Cargo.Of(card.Reward, card.Frame))]);
        foreach (var card in cards_) card.Vanish();
        await flight;
        Hide();
    }

    /// <summary>Of what is claimed also money is shown here then.</summary>
    public static Func<DuzuRewards, IEnumerator> With(SequestionalGLButton button) => granted =>
    {
        // Only notes the button on the grant and gives back an empty sequence, so there is nothing
        // to wait for. Show reads it from there, so this has to run earlier.
        granted.ActionButton = button;
        return Enumerable.Empty<object>().GetEnumerator();
    };

    /// <summary>Ends when the player has closed it.</summary>
    public static IEnumerator Show(DuzuRewards granted)
    {
        // Loans, grants with nothing to show and a popup that can't be created end it at once,
        // without waiting.
        if (granted.IsLoan || granted.ToShow() is not { Count: > 0 } rewards || PopupController.Instance.CreateAndGetPopup(POPUPS.SEQUENTIAL_GRANT_POPUP) is not { } popup) yield break;
        popup.GetComponent<SequentialGrantLayer>()!.Init(granted.title.Length > 0 ? granted.title : "CONGRATULATIONS_TOKEN", rewards, granted.Arrival, granted.Source, granted.ActionButton);
        PopupController.Instance.ShowPopup(popup);
        yield return Wait.Until(() => !PopupController.Instance.IsPopupActive(popup));
    }
}

public static partial class RewardSteps
{
    public static readonly bool Cards = Shown.Add(SequentialGrantLayer.Show);
}
