/*
 * Leads the player from a closed chest to the payout of its contents. InitializePopup sorts the
 * rewards and makes a slot for each, so it has to run before OnPopupEnable shows the chest. Taps
 * go through OnTap to the base class; CollectReward brings the next card to the front, HideCards
 * lays the previous one in the row, and OnComplete leads to ShowAllRewards, as skipping does.
 * There Collect lets the rewards fly to the HUD and closes the popup. The layout follows from the
 * window, isChestOpened and isSummary_, so Arrange must run after a change to any of them.
 */
using System.Numerics;
using Vantor;

namespace Duzu;

/// <summary>
/// Opens a chest: each tap brings a card, and in the end all of them are shown. The contents are the player's already, however the popup is closed.
/// </summary>
public sealed class ChestRewardPopup : BasePackedRewardsPopup, IPopupEnable
{
    /// <summary>The channel for the popup's sounds, which end when it closes.</summary>
    private const string Shine = "chest_shine";
    private const float SpringTime = .28f, Largest = 1.62f, TrayGap = 20, Edge = 48, UntilTap = 1.5f, UntilShake = 3, ShakeEvery = 2, UntilSkip = .8f,
        LeaveTime = .3f, SlotTime = .2f;

    [Bound] private Label HeaderText = null!;
    [Bound] private Frame AllRewardsLayer = null!, Cards = null!, Scene = null!, CardStart = null!, CardFinal = null!, Behind = null!;
    [Bound] private Picture ChestArt = null!, Light = null!;
    [Bound] private RewardCardComponent Slot = null!;
    [Bound] private CoinsRewardCard coinsCard = null!;
    [Bound] private CashRewardCard cashCard = null!;
    [Bound] private FragmentRewardCard fragmentCard = null!;
    [Bound] private InventoryAssetChestRewardCard inventoryItemCard = null!;
    [Bound] private AlbumPackRewardCard albumPackCard = null!;
    [Bound] private BonusItemCard bonusItemCard = null!;
    [Bound] private Button SkipButton = null!;
    [Bound] private ParticleEmitter Sparks = null!, Burst = null!;
    [Bound] private SceneObject[] Helpers = [];
    /// <summary>How many cards are still in the chest.</summary>
    [Bound] private ReddotNotif RedDot = null!;

    /// <summary>Stands in the list of rewards for the bonus item, which the chest offers for cash or a clip.</summary>
    private static readonly TokkaraPassReward MYSTERY_ITEM = new();
    /// <summary>The rewards in the order in which they come, each with its place in the row.</summary>
    private readonly List<TokkaraPassReward> rewards_ = [];
    /// <summary>
    /// Runs parallel to rewards_: the same index means the same reward in both. Whoever adds,
    /// removes or moves an entry in one list must do so in the other.
    /// </summary>
    private readonly List<RewardCardComponent> RewardCards = [];
    private Chest chest_ = new();
    /// <summary>
    /// The pieces on offer, or null if there are none. OnBonusItemPurchaseResponse replaces them
    /// with those that were bought.
    /// </summary>
    private MysteryItemData? mysteryItemData_;
    private Purse.Arrival? arrival_;
    private string lastBundlePurchasedPack = "";
    private int sequenceCountBeforeChest;
    /// <summary>
    /// The first flag is true while the offer is in front and unsold, the second once the label has
    /// invited to skip it. The third goes up in ShowAllRewards and stays until the next
    /// InitializePopup.
    /// </summary>
    private bool canGrantBonusItem_, tapToSkipShown_, isSummary_;

    /// <summary>
    /// The unsold offer counts too, as it takes a turn of its own like any other card.
    /// </summary>
    protected override int RewardsTotal => rewards_.Count;
    /// <summary>No delay: the first card comes out while the lid opens.</summary>
    protected override float getFirstAnimationDelay => 0;

    /// <param name="chest">The chest.</param>
    /// <param name="rewards">What was in the chest.</param>
    /// <param name="arrival">The money that the purse doesn't show yet.</param>
    /// <param name="bundle">The pack that the chest was bought with, if any.</param>
    /// <param name="sequenceCount">How many other rewards of the pack the player has seen before.</param>
    /// <param name="onAllPopupShown">Called once, when the popup has closed.</param>
    public void InitializePopup(Chest chest, Rewards rewards, Purse.Arrival? arrival, string bundle, int sequenceCount, Action onAllPopupShown)
    {
        Initialize(chest.chestType, onAllPopupShown);
        (chest_, arrival_, mysteryItemData_, lastBundlePurchasedPack, sequenceCountBeforeChest) = (chest, arrival, rewards.mysteryItem, bundle, sequenceCount);
        (canGrantBonusItem_, tapToSkipShown_, isSummary_) = (false, false, false);
        // Adds to the list without clearing it, so it relies on OnPopupDisable having emptied both
        // lists after the last chest.
        rewards_.AddRange(rewards.GetRewards());
        if (mysteryItemData_?.Pieces.Any() == true) rewards_.Add(MYSTERY_ITEM);
        // The slots are made after the sorting, one for each entry. Sort is not stable: two
        // rewards of the same kind may change places.
        rewards_.Sort(static (one, other) => PlaceOf(one).CompareTo(PlaceOf(other)));
        foreach (var _ in rewards_) RewardCards.Add(Views.Copy(Slot, Cards.Object));
        SetChestType();
        TW.StatsController.CountV2("popup", 1, "chest_reward", $"{rewards_.Count}", "", chest.chestType, chest.chestId);
        if (IsGranted) TW.StatsController.CountV2("popup", 1, "social_reward", "show", chest.chestType);
    }

    /// <summary>Whether the chest was neither won in a game nor bought.</summary>
    private bool IsGranted => chest_ != ChestController.Instance.Opened && lastBundlePurchasedPack.Length == 0;

    /// <summary>
    /// The offer is recognised before the type is looked at, as it was given none. It comes after
    /// the album packs but before all other items: a chest with an item, the offer, a pack and
    /// coins is opened as coins, pack, offer, item.
    /// </summary>
    private static int PlaceOf(TokkaraPassReward reward) => reward == MYSTERY_ITEM ? 4 : reward.type switch
    {
        TokkaraPassReward.RewardType.coins => 0,
        TokkaraPassReward.RewardType.cash => 1,
        TokkaraPassReward.RewardType.fragments => 2,
        TokkaraPassReward.RewardType.albumCardPack => 3,
        _ => 5,
    };

    private void SetChestType()
    {
        HeaderText.UpdateTokenAndRefresh(ChestController.Token(chest_.chestType));
        ChestArt.Art = ChestController.Art(chest_.chestType);
    }

    /// <summary>
    /// Puts everything back to the closed chest, since an earlier showing may have left parts
    /// hidden or the button disabled. The player can tap after 1.5 s; the shaking starts after 3 s
    /// and PlayChestOpenAnimation ends it.
    /// </summary>
    public void OnPopupEnable()
    {
        foreach (var part in new[] { AllRewardsLayer.Object, SkipButton.Object, Light.Object }) part.SetActive(false);
        foreach (var slot in RewardCards) slot.Object.SetActive(false);
        HideFront();
        UpdateRedDot();
        foreach (var helper in Helpers) helper.SetActive(true);
        ChestContainer.Object.SetActive(true);
        CollectButton.Label!.UpdateTokenAndRefresh("CHEST_OPEN");
        CollectButton.Object.SetActive(true);
        CollectButton.Interactable = false;
        PauseTap(UntilTap);
        Schedule(AllowTap, UntilTap);
        Arrange();
        SoundManager.Instance.PlaySound(ChestSounds.ChestEntrySound(chest_.chestType), SOUNDPOOL.COMMON);
        Schedule(PlayChestShakeAnimation, UntilShake, ShakeEvery);
    }

    private void AllowTap() => CollectButton.Interactable = true;

    /// <summary>
    /// Timers, looped sound and slots have to go here, before the popup is used for another chest.
    /// HideFront also makes the bonus card stop listening for clips.
    /// </summary>
    public override void OnPopupDisable()
    {
        CancelAll();
        HideFront();
        SoundManager.Instance.StopChannel(Shine);
        foreach (var slot in RewardCards) slot.Object.Destroy();
        RewardCards.Clear();
        rewards_.Clear();
        arrival_ = null;
        base.OnPopupDisable();
    }

    public Chest GetChestInfo() => chest_;
    /// <summary>Whether the bonus is being offered just now.</summary>
    public bool CanGrantBonusItem() => canGrantBonusItem_;

    private void UpdateRedDot()
    {
        // rewardCount_ includes the card in front: with 5 rewards and the second one showing, 3
        // are left. A closed chest gives 0 here, which must not count as empty, hence the second
        // check of isChestOpened.
        var left = isChestOpened ? rewards_.Count - rewardCount_ : 0;
        RedDot.UpdateNum(left);
        if (isChestOpened && left == 0) PlayChestDisableGlowAnimation();
    }

    /// <summary>Shows that the chest is empty.</summary>
    private void PlayChestDisableGlowAnimation()
    {
        SoundManager.Instance.StopChannel(Shine);
        Light.Fade(0, SpringTime).Target(this);
    }

    private void PlayChestShakeAnimation()
    {
        // The shaking only invites a tap: it rests when other decoration does.
        if (Stage.IsStill) return;
        SoundManager.Instance.PlaySound(ChestSounds.ChestShakeSound(chest_.chestType), SOUNDPOOL.COMMON);
        PlayAnimation("Chest_Shake");
    }

    // Its places

    protected override void OnRectChanged()
    {
        // The window can change while no chest is loaded; then there is nothing to arrange.
        if (rewards_.Count == 0) return;
        // A chest that is just opening has another place to go to.
        Tweens.Kill(ChestContainer);
        Arrange();
        foreach (var slot in RewardCards) slot.StayHome();
    }

    private bool IsBroad => Frame.Width > Frame.Height;

    /// <summary>The place of the card in front: upright it rises above the chest, in a broad window beside it.</summary>
    private (Vector2 Place, float Scale) Front => IsBroad
        ? (new(Scene.Width / 4 - 60, 40), Math.Min(Largest, (Scene.Height - 150) / Slot.Frame.Height))
        : (new(0, Scene.Height * .2f), Math.Min(Largest, Scene.Height * .5f / Slot.Frame.Height));

    /// <summary>
    /// Upright the chest stays where it is. In a broad window it stands in the middle while closed
    /// and moves a quarter of the scene to the left when opened, as the card in front appears on
    /// the right.
    /// </summary>
    private Vector2 ChestPlace => !IsBroad ? new(0, -Scene.Height * .3f) : new(isChestOpened ? -Scene.Width / 4 : 0, 0);

    /// <summary>
    /// Sets nearly everything at once, without movement. Callers that want the chest to glide, such
    /// as ShowOpen, must put it back and start the movement themselves.
    /// </summary>
    private void Arrange()
    {
        // In a broad window the button is beside the cards that are out.
        var (isBeside, button) = (IsBroad && isChestOpened && !isSummary_, CollectButton.Frame);
        // Beside each other, tray and button share the width with Edge left, right and between: of
        // 2000 the button gets 720 and the tray 2000 - 720 - 144 = 1136. Otherwise both take the
        // canvas width less an Edge on either side.
        var buttonWidth = isBeside ? Frame.Width * .36f : Stage.CanvasWidth - 2 * Edge;
        AllRewardsLayer.Size = isBeside ? new(Frame.Width - buttonWidth - 3 * Edge, 216) : new(Stage.CanvasWidth - 2 * Edge, 290);
        AllRewardsLayer.AnchoredPosition = isBeside ? new((AllRewardsLayer.Width - Frame.Width) / 2 + Edge, Edge) : new(0, 260);
        button.Size = new(buttonWidth, button.Height);
        button.AnchoredPosition = new(isBeside ? (Frame.Width - buttonWidth) / 2 - Edge : 0, Edge);
        // Must come before the lines below: ChestPlace, Front and the scales are all worked out
        // from the size that Scene gets here.
        foreach (var place in new[] { Scene, Cards }) place.Stretch(top: IsBroad ? 200 : 330, bottom: isSummary_ ? 250 : IsBroad ? 290 : 560);

        ChestContainer.LocalPosition = ChestPlace;
        // The light goes with the chest, and in the end is behind all that was in it.
        Behind.MoveLocal(isSummary_ ? default : Behind.Parent!.ToLocal(Scene.ToWorld(ChestPlace)), isChestOpened ? SpringTime : 0).Target(this);
        ChestContainer.Scale = new(IsBroad ? Math.Min(Scene.Width / 2270, Scene.Height / 700) : Math.Min(1, Scene.Height / 1350));
        (CardFinal.LocalPosition, CardFinal.Scale) = (Front.Place, new(Front.Scale));
        var bonus = bonusItemCard.Frame;
        (bonus.LocalPosition, bonus.Scale) = (Front.Place, new(Math.Min(IsBroad ? Scene.Width * .45f / bonus.Width : 1, Scene.Height / (bonus.Height + 40))));
        ArrangeSlots();
    }

    /// <summary>Arranges the small cards: first they lie in a row, in the end they have the room of the chest.</summary>
    private void ArrangeSlots()
    {
        // An unsold offer has no place in the row. Once it is bought, its entry is another reward
        // and the next call makes room for it.
        var (shown, size) = (RewardCards.Where((_, i) => rewards_[i] != MYSTERY_ITEM).ToList(), Slot.Frame.Size);
        if (isSummary_)
        {
            foreach (var (slot, home) in shown.Zip(CardRows.Arrange(shown.Count, Cards.Size - new Vector2(2 * Edge), size, Largest))) slot.Home = home;
            return;
        }
        // The smaller scale wins, so the row fits in height and width. One TrayGap is added to the
        // width because n cards have only n - 1 gaps between them. With no card to show, the
        // division by zero gives infinity and the height decides.
        var scale = Math.Min((AllRewardsLayer.Height - 40) / size.Y, (AllRewardsLayer.Width - 40 + TrayGap) / (shown.Count * (size.X + TrayGap)));
        var centre = Cards.ToLocal(AllRewardsLayer.ToWorld(AllRewardsLayer.Box.Center));
        // Steps are counted from the middle of the row: four cards lie at -1.5, -.5, .5 and 1.5
        // steps. Dividing by 2f keeps the halves, which whole numbers would lose.
        foreach (var (i, slot) in shown.Index()) slot.Home = (centre + new Vector2((i - (shown.Count - 1) / 2f) * (size.X + TrayGap) * scale, 0), scale);
    }

    // One card after the other

    private void OnTap()
    {
        // A tap on the offer counts as a skip only after the label has said so; OnTap itself
        // treats earlier taps alike.
        if (tapToSkipShown_) TW.StatsController.CountV2("button", 1, "bonus_item", "Skip_tapped", chest_.chestId, "", "first_screen");
        if (!isSummary_) OnClickCollect();
        else if (!pauseTapToContinue) Log.Watch(Collect());
    }

    protected override void PlayChestOpenAnimation()
    {
        Cancel(nameof(PlayChestShakeAnimation));
        base.PlayChestOpenAnimation();
        SoundManager.Instance.PlaySound(ChestSounds.ChestOpenSound(chest_.chestType), SOUNDPOOL.COMMON);
        PlayChestShineSound(true);
        if (IsGranted) TW.StatsController.CountV2("button", 1, "social_reward", "collect", chest_.chestType);
        // The lid opens .14 s after the tap. The call belongs to the popup's tweens, so when
        // OnSkip goes straight to the offer it drops this one and calls ShowOpen itself.
        Tween.Call(SpringTime / 2, () =>
        {
            ShowOpen();
            Burst.Burst();
        }).Target(this);
    }

    private static void PlayChestShineSound(bool loop) => SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_GLOW_LOOP, Shine, loop);

    private void ShowOpen()
    {
        ChestArt.Art = ChestController.Art(chest_.chestType, isOpen: true);
        // Arrange puts the chest at its new place at once; going back to the old one lets it glide
        // there.
        var before = ChestContainer.LocalPosition;
        Arrange();
        ChestContainer.LocalPosition = before;
        // The popup as target lets ShowAllRewards end this movement with all others; the id lets
        // OnRectChanged end it alone.
        ChestContainer.MoveLocal(ChestPlace, SpringTime).Target(this).Id(ChestContainer);
        // The light was faded out when the last chest became empty, so it needs its full alpha
        // again.
        Light.Color = Light.Color.WithAlpha(255);
        foreach (var part in new[] { AllRewardsLayer.Object, SkipButton.Object, Light.Object }) part.SetActive(true);
        // The slots are active but their cards hidden until each reward has been in front. The
        // slot of the offer stays inactive unless the offer is bought.
        foreach (var (slot, reward) in RewardCards.Zip(rewards_))
        {
            slot.HideCards();
            slot.StayHome();
            slot.Object.SetActive(reward != MYSTERY_ITEM);
        }
    }

    /// <summary>Lets what was in front go to its place in the row.</summary>
    protected override void HideCards()
    {
        HideFront();
        // rewardCount_ is already one past the card that was in front. Before the first card there
        // is nothing to lay down, and an unsold offer leaves no card in the row.
        if (rewardCount_ == 0 || rewards_[rewardCount_ - 1] == MYSTERY_ITEM) return;
        RewardCards[rewardCount_ - 1].InitializeCard(rewards_[rewardCount_ - 1]);
        RewardCards[rewardCount_ - 1].ComeFrom(Front);
    }

    /// <summary>
    /// Hides all the large cards without asking which one is showing, so each must bear HideCard
    /// when it isn't. It also withdraws the offer: after this the bonus card's buttons do nothing.
    /// </summary>
    private void HideFront()
    {
        (canGrantBonusItem_, tapToSkipShown_) = (false, false);
        foreach (var hide in (Action[])
        [
            coinsCard.HideCard, cashCard.HideCard, fragmentCard.HideCard, inventoryItemCard.HideCard, albumPackCard.HideCard,
            bonusItemCard.HideCard,
        ])
            hide();
    }

    protected override void CollectReward()
    {
        // Nobody has said what was in it.
        if (rewards_.Count == 0)
        {
            Hide();
            return;
        }
        // Counted up first, because the red dot and the label go by the new number. With 3 rewards
        // the first call leaves 2 in the chest and invites to tap on; the third leaves 0, which
        // also puts out the light. A call beyond the last reward would throw.
        var reward = rewards_[rewardCount_++];
        UpdateRedDot();
        PauseTap();
        ShowWhatComesNext();
        // The offer is checked by itself before any type. Pieces need an assetId, of which the
        // part before the first underscore is passed on too: "hat_7" gives "hat". Pieces without
        // one are shown on the inventory card, like all types not named here.
        if (reward == MYSTERY_ITEM)
        {
            // Set before the card is shown, as its buttons check this flag through
            // CanGrantBonusItem.
            canGrantBonusItem_ = true;
            Show(bonusItemCard, mysteryItemData_!, .75f);
            Schedule(ShowTapToSkip, UntilSkip);
        }
        else if (reward.type == TokkaraPassReward.RewardType.coins) Show(coinsCard, new(reward.point));
        else if (reward.type == TokkaraPassReward.RewardType.cash) Show(cashCard, new(reward.point));
        else if (reward.type == TokkaraPassReward.RewardType.albumCardPack) Show(albumPackCard, new(reward.GetId(), reward.quantity));
        else if (reward is { type: TokkaraPassReward.RewardType.fragments, assetId: { } thing })
            Show(fragmentCard, new(thing, thing.Split('_')[0], reward.quantity, false));
        else Show(inventoryItemCard, new(reward));
    }

    private void ShowWhatComesNext() =>
        CollectButton.Label!.UpdateTokenAndRefresh(rewardCount_ < rewards_.Count ? "TAP_CONTINUE_TOKEN" : "CONTINUE_TOKEN");

    /// <summary>
    /// CollectReward has paused the taps; the callback given to ShowCard lets them count again
    /// after the pause. The start is converted to the card's own coordinates, in which it moves to
    /// zero.
    /// </summary>
    private void Show<T>(RewardCard<T> card, T rewardInfo, float pause = .25f) =>
        card.ShowCard(card.Frame.ToLocal(CardStart.Position), default, rewardInfo, this, () =>
        {
            ResumeTap(pause);
            if (card.IsSpecial) Celebrate(card is FragmentRewardCard);
        });

    private void ShowTapToSkip()
    {
        // The offer may have been bought or left since this was scheduled; then the label already
        // says something else.
        if (!canGrantBonusItem_) return;
        tapToSkipShown_ = true;
        CollectButton.Label!.UpdateTokenAndRefresh("TAP_TO_SKIP_TOKEN");
    }

    /// <summary>Celebrates a special reward, with confetti when an item is whole.</summary>
    private void Celebrate(bool isWhole)
    {
        Sparks.Frame.LocalPosition = Front.Place;
        Sparks.Burst();
        foreach (var helper in Helpers) helper.GetComponent<Animator>()?.Play("Jump");
        if (!isWhole) return;
        SoundManager.Instance.PlaySound(SOUNDS.CONFITI, SOUNDPOOL.COMMON);
        ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
    }

    // The bonus item

    /// <param name="data">The pieces that were paid for.</param>
    public void OnBonusItemPurchaseResponse(MysteryItemData data)
    {
        // Replaced first, because OnBonusItemRewarded lays out whatever this field holds. For a
        // clip that method is enough, as the offered pieces still stand here.
        mysteryItemData_ = data;
        OnBonusItemRewarded();
    }

    /// <summary>Lays the bonus item's pieces among the other rewards: they are the player's now.</summary>
    public void OnBonusItemRewarded()
    {
        // Does nothing without an unsold offer, so a second call for the same purchase has no
        // effect. Missing or empty pieces end it too: LastOrDefault then gives no name, and the
        // pattern fails.
        var place = rewards_.IndexOf(MYSTERY_ITEM);
        if (place < 0 || mysteryItemData_?.Pieces.LastOrDefault() is not ({ } thing, var count)) return;
        (canGrantBonusItem_, tapToSkipShown_) = (false, false);
        // The pieces take over the offer's index, so both lists stay parallel and rewardCount_
        // still points to the right place.
        rewards_[place] = TokkaraPassReward.Pieces(thing, count);
        RewardCards[place].HideCards();
        RewardCards[place].Object.SetActive(true);
        // Has to follow the replacement above: the row now has one card more, and all the others
        // move up for it.
        ArrangeSlots();
        foreach (var slot in RewardCards) slot.StayHome();
        // If the answer comes when the summary is already showing, the card just appears there;
        // the front is no longer in use.
        if (isSummary_)
        {
            RewardCards[place].InitializeCard(rewards_[place]);
            return;
        }
        PauseTap();
        ShowWhatComesNext();
        // The offer turns away first, then the fragment card appears in its place. Taps stay
        // paused until both are over.
        bonusItemCard.AnimateBonusCardRotation(() => fragmentCard.OnBonusFragmentReveal(new(thing, thing.Split('_')[0], count, true), this, () =>
        {
            ResumeTap(.25f);
            if (fragmentCard.IsSpecial) Celebrate(isWhole: true);
        }));
    }

    public void ResetCashButtonSpinner() => bonusItemCard.HideCashSpinner();
    public void ResetWatchAdsSpinner() => bonusItemCard.HideAdsSpinner();

    // All of it

    protected override void OnComplete()
    {
        // Lays the last card in the row before the chest leaves. The summary follows .3 s later,
        // when the chest has gone up.
        HideCards();
        PauseTap();
        RedDot.UpdateNum(0);
        ChestContainer.MoveLocal(ChestContainer.LocalPosition + new Vector2(0, 750), LeaveTime).Target(this);
        Tween.Call(LeaveTime, ShowAllRewards).Target(this);
    }

    private void ShowAllRewards()
    {
        // Nothing still running may disturb the summary. CancelAll can also drop the pending
        // AllowTap, so the button has to be enabled again further down.
        Tweens.Kill(this);
        CancelAll();
        if (!isChestOpened) ShowOpen();
        HideFront();
        // Must be set before Arrange, which then gives the cards the room of the chest instead of
        // the tray.
        isSummary_ = true;
        Arrange();
        foreach (var part in new[] { AllRewardsLayer.Object, SkipButton.Object, ChestContainer.Object }) part.SetActive(false);
        // Counts only the cards that appear, so an unsold offer leaves no pause: they come at 0,
        // .2, .4 s and so on.
        var shown = 0;
        foreach (var (slot, reward) in RewardCards.Zip(rewards_))
        {
            slot.StayHome();
            slot.Object.SetActive(false);
            if (reward != MYSTERY_ITEM) Tween.Call(SlotTime * shown++, () =>
            {
                slot.Object.SetActive(true);
                slot.InitializeCard(reward);
            }).Target(this);
        }
        // Keeps an early tap from collecting before the cards are out: 5 rewards give 5 * .2 + .5
        // = 1.5 s.
        PauseTap(SlotTime * rewards_.Count + .5f);
        CollectButton.Interactable = true;
        CollectButton.Label!.UpdateTokenAndRefresh("COLLECT_TEXT");
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_COMBO_ITEMS, SOUNDPOOL.COMMON);
        TW.StatsController.CountV2("debug", RewardCards.Count, "chest_loot", $"{RewardCards.Count}", chest_.chestId);
        FireBundleShowAllRewardPopupStat();
    }

    private void FireBundleShowAllRewardPopupStat() => FireBundleStat("popup", "collect_popup_purchase");
    private void FireBundleCollectAllRewardStat() => FireBundleStat("button", "collect_button_purchase");

    private void FireBundleStat(string counter, string kingdom)
    {
        // Only chests that came with a pack are counted here. With 3 rewards seen before and 4 in
        // this chest, the count sent is 7.
        if (lastBundlePurchasedPack.Length == 0) return;
        var pieces = rewards_.Where(reward => reward.type == TokkaraPassReward.RewardType.fragments).Sum(reward => reward.quantity);
        TW.StatsController.CountV2(counter, sequenceCountBeforeChest + rewards_.Count, kingdom, GrantStatistics.GetPurchase(lastBundlePurchasedPack),
            "chest_" + chest_.chestType, $"{rewards_.Count}", $"{pieces}");
    }

    /// <summary>Shows all remaining rewards at once, but before that the offer of a bonus item.</summary>
    private void OnSkip()
    {
        // The index is -1 without an offer or once it is bought, and below rewardCount_ when it
        // has been shown; both lead to the summary. With the offer at index 2 and two cards out, 2
        // < 2 is false, so it is shown first.
        var offer = rewards_.IndexOf(MYSTERY_ITEM);
        if (offer < rewardCount_)
        {
            ShowAllRewards();
            return;
        }
        Tweens.Kill(this);
        CancelAll();
        HideFront();
        // Must be set before ShowOpen, whose layout differs between a closed and an open chest.
        isChestOpened = true;
        ShowOpen();
        // Rewards ahead of the offer go straight to the row without having been in front.
        for (var i = 0; i < offer; i++) RewardCards[i].InitializeCard(rewards_[i]);
        (rewardCount_, CollectButton.Interactable) = (offer, true);
        // rewardCount_ now equals the index of the offer, so this call brings up exactly that
        // card; rewards after it follow by tapping or by another skip.
        CollectReward();
    }

    public override bool OnBack()
    {
        // Back acts as a skip until the summary, then as collecting. Collect hides the button, so
        // going back during the flight doesn't collect twice.
        if (!isSummary_) OnSkip();
        else if (CollectButton.Object.IsActive) Log.Watch(Collect());
        return true;
    }

    private async Task Collect()
    {
        PauseTap();
        SoundManager.Instance.PlayClickSound();
        FireBundleCollectAllRewardStat();
        TW.StatsController.CountV2("debug", 1, "chest_debug", "bonus_item", "popup_hide", "OnClickCollect");
        CollectButton.Object.SetActive(false);
        // The slots are where the rewards fly from, so the popup closes only when the flight is
        // over. An unsold offer has nothing to fly.
        await ActionFlyNewRewardToHud.Create(arrival_, null,
            [.. RewardCards.Zip(rewards_).Where(one => one.Second != MYSTERY_ITEM).Select(one => FlyingReward.Of(one.Second, one.First.Frame))])
            .Fly();
        Hide();
    }
}

/// <summary>Lets the player go on tapping cards out of the chest, or keeps them from it.</summary>
public sealed class ActionUpdateTapChestRewardPopup : AbstractAction
{
    private bool pause_;
    private float delay_;

    /// <param name="pause">Whether taps do nothing for the time of the delay; otherwise they count again after it.</param>
    /// <param name="delay">Seconds.</param>
    public static ActionUpdateTapChestRewardPopup Create(bool pause, float delay) => new() { pause_ = pause, delay_ = delay };

    public override bool IsQueueable() => false;
    /// <summary>
    /// Start does its work in one go and leaves nothing running to stop.
    /// </summary>
    public override void ForceStop() { }

    public override void Start()
    {
        // Without an open chest popup the action has no effect.
        if (PopupController.Instance.GetPopup(POPUPS.CHEST_REWARD_POPUP, true)?.GetComponent<ChestRewardPopup>() is not { } popup) return;
        if (pause_) popup.PauseTap(delay_);
        else popup.ResumeTap(delay_);
    }
}

/// <summary>How types of chests sound: when they come, while they wait, and as they open.</summary>
internal static class ChestSounds
{
    /// <summary>
    /// STARTER_CHEST and EVENTHUB get the common sound through the default, as unknown types do.
    /// </summary>
    public static string ChestEntrySound(string type) => type switch
    {
        CHEST_TYPE.DIAMOND_CHEST => SOUNDS.DUZU_CHEST_ENTRY_DIAMOND,
        CHEST_TYPE.EMERALD_CHEST => SOUNDS.DUZU_CHEST_ENTRY_EMERALD,
        CHEST_TYPE.RUBY_CHEST => SOUNDS.DUZU_CHEST_ENTRY_RUBY,
        CHEST_TYPE.SILVER_CHEST => SOUNDS.DUZU_CHEST_ENTRY_RARE,
        CHEST_TYPE.BRONZE_CHEST => SOUNDS.DUZU_CHEST_ENTRY_BRONZE,
        CHEST_TYPE.GOLD_CHEST or CHEST_TYPE.REFERRAL_CHEST or CHEST_TYPE.COLLECTIBLE_CHEST or CHEST_TYPE.SILVER_LD_CHEST => SOUNDS.DUZU_CHEST_ENTRY_EPIC,
        _ => SOUNDS.DUZU_CHEST_ENTRY_COMMON,
    };

    public static string ChestShakeSound(string type) => type switch
    {
        CHEST_TYPE.SILVER_CHEST => SOUNDS.DUZU_CHEST_SHAKE_RARE,
        CHEST_TYPE.BRONZE_CHEST => SOUNDS.DUZU_CHEST_SHAKE_BRONZE,
        CHEST_TYPE.STARTER_CHEST or CHEST_TYPE.EVENTHUB => SOUNDS.DUZU_CHEST_SHAKE_COMMON,
        CHEST_TYPE.GOLD_CHEST or CHEST_TYPE.REFERRAL_CHEST or CHEST_TYPE.COLLECTIBLE_CHEST or CHEST_TYPE.SILVER_LD_CHEST
            or CHEST_TYPE.DIAMOND_CHEST or CHEST_TYPE.EMERALD_CHEST or CHEST_TYPE.RUBY_CHEST => SOUNDS.DUZU_CHEST_SHAKE_EPIC,
        _ => SOUNDS.DUZU_CHEST_OPEN_EPIC,
    };

    /// <summary>
    /// The gold, referral, collectible and SILVER_LD types have no line of their own here; they
    /// reach the epic sound through the default.
    /// </summary>
    public static string ChestOpenSound(string type) => type switch
    {
        CHEST_TYPE.DIAMOND_CHEST => SOUNDS.DUZU_CHEST_OPEN_DIAMOND,
        CHEST_TYPE.EMERALD_CHEST => SOUNDS.DUZU_CHEST_OPEN_EMERALDD,
        CHEST_TYPE.RUBY_CHEST => SOUNDS.DUZU_CHEST_OPEN_RUBY,
        CHEST_TYPE.SILVER_CHEST => SOUNDS.DUZU_CHEST_OPEN_RARE,
        CHEST_TYPE.BRONZE_CHEST => SOUNDS.DUZU_CHEST_OPEN_BRONZE,
        CHEST_TYPE.STARTER_CHEST or CHEST_TYPE.EVENTHUB => SOUNDS.DUZU_CHEST_OPEN_COMMON,
        _ => SOUNDS.DUZU_CHEST_OPEN_EPIC,
    };
}
