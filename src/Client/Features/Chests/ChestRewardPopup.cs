/*
 * Runs a chest popup as a small state machine around out_: closed, cards leaving one by one, then
 * everything in a tray with an optional bonus item. InitializePopup deals the cards and has to
 * come before OnPopupEnable, which sets up the closed scene. Presses go through OnClickCollect,
 * which opens the chest, takes the next card, cuts a motion short or collects; moving_ holds the
 * routine in progress. Arrange lays things out from out_ and the window's shape, so out_ must be
 * set first. Collect flies the rewards off and hides the popup, and ChestSounds picks sounds by
 * chest type.
 */
using System.Collections;
using System.Numerics;
using Vantor;

namespace Duzu;

/// <summary>
/// A chest opens and gives out what was in it, a card at a press and the best last. All of it is the player's before the lid moves,
/// however this ends.
/// </summary>
public sealed class ChestRewardPopup : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>A channel of its own: it ends with the popup.</summary>
    private const string Shine = "chest_shine";
    private const float SpringTime = .28f, Largest = 1.62f, TrayGap = 20, Edge = 48, UntilExcessHint = 2.2f;

    [Bound] private Label HeaderText = null!;
    [Bound] private Frame ChestContainer = null!, AllRewardsLayer = null!, Cards = null!, Scene = null!;
    [Bound] private Picture ChestArt = null!, Light = null!;
    /// <summary>
    /// The template that cards are copied from; its frame also gives the size that Front and
    /// Arrange scale by.
    /// </summary>
    [Bound] private RewardCardComponent Card = null!;
    [Bound] private GrantNote About = null!;
    [Bound] private Frame Balance = null!;
    [Bound] private Label yourCoinsText_ = null!;
    [Bound] private Button CollectButton = null!, SkipButton = null!;
    [Bound] private ParticleEmitter Sparks = null!, Burst = null!;
    [Bound] private SceneObject[] Helpers = [];
    [Bound] private BonusItemCard bonusItemCard = null!;
    /// <summary>How many cards are still in the chest.</summary>
    [Bound] private ReddotNotif RedDot = null!;

    /// <summary>
    /// In the order they leave the chest: while cards are coming out, the one in front is at out_ -
    /// 1 and the next at out_.
    /// </summary>
    private readonly List<RewardCardComponent> RewardCards = [];
    private string type_ = "";
    /// <summary>Of the chest that was asked for last.</summary>
    internal static string LastType = "";
    /// <summary>Offered when everything else has been seen.</summary>
    private MysteryItemData? mysteryItemData_;
    private Purse.Arrival? arrival_;
    /// <summary>Cards that have left the chest; -1 as long as it's closed.</summary>
    private int out_ = -1;
    private Routine? moving_;

    /// <summary>
    /// An empty type falls back to LastType. The chest must have Content, as it is read without a
    /// check.
    /// </summary>
    public void InitializePopup(ChestRewardResponse chest, Purse.Arrival? arrival)
    {
        (type_, arrival_, out_, mysteryItemData_) = (chest.type.Length > 0 ? chest.type : LastType, arrival, -1, chest.Content!.mysteryItem);
        SetChestType();
        // Adds to the list without clearing it, and so relies on OnPopupDisable having emptied it
        // after the last chest.
        RewardCards.AddRange(RewardCardComponent.Deal(chest.Content.GetRewards(), () => Views.Copy(Card, Cards.Object)));
        TW.StatsController.CountV2("popup", 1, "chest_reward", $"{RewardCards.Count}", "", type_);
    }

    private void SetChestType()
    {
        HeaderText.UpdateTokenAndRefresh(ChestController.Token(type_));
        ChestArt.Art = ChestController.Art(type_);
    }

    public void OnPopupEnable()
    {
        foreach (var part in new[] { AllRewardsLayer.Object, SkipButton.Object, Light.Object, bonusItemCard.Object }) part.SetActive(false);
        HideNotes();
        HideCards();
        UpdateRedDot();
        foreach (var helper in Helpers) helper.SetActive(true);
        CollectButton.Label!.UpdateTokenAndRefresh("CHEST_OPEN");
        CollectButton.Object.SetActive(true);
        Arrange();
        SoundManager.Instance.PlaySound(ChestSounds.ChestEntrySound(type_), SOUNDPOOL.COMMON);
        Schedule(PlayChestShakeAnimation, 2, 2);
    }

    /// <summary>
    /// Ends whatever could still touch the cards, the scheduled calls and the running routine,
    /// before it destroys them.
    /// </summary>
    public void OnPopupDisable()
    {
        CancelAll();
        SoundManager.Instance.StopChannel(Shine);
        moving_?.Stop();
        foreach (var card in RewardCards) card.Object.Destroy();
        RewardCards.Clear();
        arrival_ = null;
    }

    private void HideCards()
    {
        foreach (var card in RewardCards) card.Object.SetActive(false);
    }

    /// <summary>
    /// With 5 cards and 2 of them out it shows 3; a closed chest and a finished one both give 0.
    /// </summary>
    private void UpdateRedDot() => RedDot.UpdateNum(out_ < 0 || IsAllOut ? 0 : RewardCards.Count - out_);

    private void PlayChestShakeAnimation()
    {
        // It only waits, and rests like all that does.
        if (Stage.IsStill) return;
        SoundManager.Instance.PlaySound(ChestSounds.ChestShakeSound(type_), SOUNDPOOL.COMMON);
        // A shake that is still playing isn't started over.
        if (ChestContainer.Object.GetComponent<Animator>() is { State: not "Chest_Shake" } animator) animator.Play("Chest_Shake");
    }

    protected override void OnRectChanged()
    {
        if (RewardCards.Count == 0) return;
        Arrange();
        // A routine in progress places its own cards, so snapping them here would disturb it.
        if (IsMoving) return;
        for (var i = 0; i < out_; i++) RewardCards[i].Finish();
        if (out_ > 0 && !IsAllOut) PutInFront(RewardCards[out_ - 1]);
    }

    private bool IsBroad => Frame.Width > Frame.Height;
    private bool IsMoving => moving_ is { IsDone: false };
    /// <summary>
    /// One more than the count, because the count itself means the last card is still in front.
    /// With 3 cards, 3 is the last one on show and 4 is all of them in the tray.
    /// </summary>
    private bool IsAllOut => out_ > RewardCards.Count;

    /// <summary>Upright the card rises above the chest, in a broad window beside it.</summary>
    private (Vector2 Place, float Scale) Front => IsBroad
        ? (new(Scene.Width / 4 - 60, 40), Math.Min(Largest, (Scene.Height - 150) / Card.Frame.Height))
        : (new(0, Scene.Height * .2f), Math.Min(Largest, Scene.Height * .5f / Card.Frame.Height));

    /// <summary>
    /// In a broad window the chest stands in the middle while nothing is beside it: closed, or all
    /// out with no mystery item. Otherwise it gives way to the left, to -400 in a scene 1600 wide,
    /// while Front is at 340.
    /// </summary>
    private Vector2 ChestPlace => !IsBroad ? new(0, -Scene.Height * .3f)
        : new(out_ < 0 || IsAllOut && mysteryItemData_ == null ? 0 : -Scene.Width / 4, 0);

    private void Arrange()
    {
        // In a broad window the button is beside the cards that are out.
        var (isBeside, button) = (IsBroad && out_ >= 0, CollectButton.Frame);
        // Side by side, the tray gets what the button leaves after three edges: left, between and
        // right. In a frame 2000 wide the button takes 720 and the tray 2000 - 720 - 144 = 1136.
        var buttonWidth = isBeside ? Frame.Width * .36f : Stage.CanvasWidth - 2 * Edge;
        AllRewardsLayer.Size = isBeside ? new(Frame.Width - buttonWidth - 3 * Edge, 216) : new(Stage.CanvasWidth - 2 * Edge, 290);
        AllRewardsLayer.AnchoredPosition = isBeside ? new((AllRewardsLayer.Width - Frame.Width) / 2 + Edge, Edge) : new(0, 260);
        button.Size = new(buttonWidth, button.Height);
        button.AnchoredPosition = new(isBeside ? (Frame.Width - buttonWidth) / 2 - Edge : 0, Edge);
        // Has to come before the lines below, as ChestPlace, Front and the scales read the size of
        // Scene.
        foreach (var place in new[] { Scene, Cards }) place.Stretch(top: 200, bottom: IsBroad ? 290 : 560);

        ChestContainer.LocalPosition = ChestPlace;
        ChestContainer.Scale = new(IsBroad ? Math.Min(Scene.Width / 2270, Scene.Height / 700) : Math.Min(1, Scene.Height / 1350));
        Balance.LocalPosition = About.Frame.LocalPosition = new(Front.Place.X, Front.Place.Y - Card.Frame.Height * Front.Scale / 2 - 70);
        var bonus = bonusItemCard.Frame;
        bonus.Scale = new(Math.Min(IsBroad ? Scene.Width * .45f / bonus.Width : 1, Scene.Height / (bonus.Height + 40)));
        // Front.Place is in the scene's coordinates, so it goes through world space to fit the
        // bonus card's Position.
        bonus.Position = Scene.ToWorld(Front.Place);
        var size = Card.Frame.Size;
        // The smaller of the fits by height and by width. A row has one gap fewer than cards,
        // hence the added TrayGap. For 5 cards of 200 by 300 in a tray of 1000 by 290: 250 / 300 =
        // .83 against 980 / 1100 = .89, so .83.
        var scale = Math.Min((AllRewardsLayer.Height - 40) / size.Y, (AllRewardsLayer.Width - 40 + TrayGap) / (RewardCards.Count * (size.X + TrayGap)));
        var centre = Cards.ToLocal(AllRewardsLayer.ToWorld(AllRewardsLayer.Box.Center));
        // Spreads the cards evenly about the tray's centre: 5 cards stand at -2 to 2 steps, 4 at
        // -1.5 to 1.5. Only Home changes here; moving the cards is left to the callers.
        for (var i = 0; i < RewardCards.Count; i++) RewardCards[i].Home = (centre + new Vector2((i - (RewardCards.Count - 1) / 2f) * (size.X + TrayGap) * scale, 0), scale);
    }

    /// <summary>
    /// The order of the tests matters: once all is out a press collects even if the bonus card is
    /// still moving, and before that a press during a motion only ends it.
    /// </summary>
    private void OnClickCollect()
    {
        if (IsAllOut) Log.Watch(Collect());
        else if (IsMoving) EndMotion();
        else moving_ = StartRoutine(out_ < 0 ? PlayChestOpenAnimation() : CollectReward());
    }

    /// <summary>
    /// Goes on to the first card by itself, within the same routine, so stopping moving_ at any
    /// point stops the whole opening.
    /// </summary>
    private IEnumerator PlayChestOpenAnimation()
    {
        // Ends the repeated shaking, which would otherwise play over the opening.
        CancelAll();
        out_ = 0;
        SoundManager.Instance.PlaySound(ChestSounds.ChestOpenSound(type_), SOUNDPOOL.COMMON);
        PlayChestShineSound(true);
        ChestContainer.Object.GetComponent<Animator>()!.Play("Chest_Open");
        yield return Wait.Seconds(SpringTime / 2);
        ShowOpen();
        Burst.Burst();
        yield return Wait.Seconds(.35f);
        yield return CollectReward();
    }

    private static void PlayChestShineSound(bool loop) => SoundManager.Instance.PlaySound(SOUNDS.DUZU_CHEST_GLOW_LOOP, Shine, loop);

    private void ShowOpen()
    {
        ChestArt.Art = ChestController.Art(type_, isOpen: true);
        // Arrange puts the chest straight at its new place. It is set back to where it was so that
        // it can glide there instead.
        var before = ChestContainer.LocalPosition;
        Arrange();
        ChestContainer.LocalPosition = before;
        ChestContainer.MoveLocal(ChestPlace, SpringTime).Ease(Ease.OutQuad);
        foreach (var part in new[] { AllRewardsLayer.Object, SkipButton.Object, Light.Object }) part.SetActive(true);
        CollectButton.Label!.UpdateTokenAndRefresh("CHEST_NEXT_CARD");
    }

    /// <summary>
    /// Sends the card in front home and brings out the next. With 3 cards and out_ at 1, card 0
    /// goes home, card 1 comes out, out_ becomes 2 and the dot shows 1. With none left, which an
    /// empty chest reaches at once, it goes on to the tray.
    /// </summary>
    private IEnumerator CollectReward()
    {
        HideNotes();
        if (out_ > 0) RewardCards[out_ - 1].GoHome();
        if (out_ == RewardCards.Count)
        {
            yield return OnAllRewardsCollected();
            yield break;
        }
        var card = RewardCards[out_++];
        UpdateRedDot();
        card.Object.SetActive(true);
        card.Object.MoveToFront();
        // The card starts small at the chest, so that it seems to come out of it on its way to
        // Front.
        card.Frame.LocalPosition = ChestContainer.LocalPosition;
        card.Frame.Scale = new(.3f);
        SoundManager.Instance.PlaySound(card.Rarity switch { "EPIC" => SOUNDS.DUZU_SPECIAL_CARD_2, "RARE" => SOUNDS.DUZU_SPECIAL_CARD_1, _ => SOUNDS.DUZU_CARD_FROM_CHEST }, SOUNDPOOL.COMMON);
        yield return card.AnimateCard(Front.Place, Front.Scale);
        card.Open();
        SoundManager.Instance.PlaySound(card.Rarity switch { "RARE" => SOUNDS.DUZU_BONUS_ITEM_RARE, "EPIC" => SOUNDS.DUZU_BONUS_ITEM_EPIC, "LEGENDARY" => SOUNDS.EVENT_REWARD_GRANT, _ => SOUNDS.DUZU_BONUS_ITEM_COMMON }, SOUNDPOOL.COMMON);
        Present(card);
        // Keeps IsMoving true a moment longer, so a hasty press here goes to EndMotion and doesn't
        // take the next card.
        yield return Wait.Seconds(.26f);
    }

    /// <summary>The last one has yet to reach its place.</summary>
    private IEnumerator OnAllRewardsCollected()
    {
        yield return Wait.Seconds(.32f);
        ShowAllRewards();
    }

    /// <summary>A thing of one's own, or the last piece of one, is a reason to dance.</summary>
    private void Present(RewardCardComponent card)
    {
        var isWhole = About.Show(card.Reward);
        if (card.Reward.IsMoney) ShowBalance(card.Reward);
        if (card.Reward.type == TokkaraPassReward.RewardType.fragments)
        {
            SoundManager.Instance.PlaySound(SOUNDS.DUZU_PROGRESS_TONE_NEW_LOOP, SOUNDPOOL.COMMON);
            // Only for fragments of an owned thing that has no more to gather. The flag is set
            // when the hint appears, not here, so one that HideNotes cancels can still come with a
            // later card.
            if (!DuzuCache.ExcessFragmentFtueShown && card.Reward.assetId is { } thing && InventoryController.Instance.FindCard(thing) is { IsOwned: true, MaxFragments: 0 }) Schedule(ShowExcessHint, UntilExcessHint);
        }
        // Three grades: other rewards stop here, a thing gets sparks and jumping helpers, and a
        // completed one gets confetti as well.
        if (!isWhole && !card.IsThing) return;
        Sparks.Frame.LocalPosition = Front.Place;
        Sparks.Burst();
        foreach (var helper in Helpers) helper.GetComponent<Animator>()?.Play("Jump");
        if (!isWhole) return;
        SoundManager.Instance.PlaySound(SOUNDS.CONFITI, SOUNDPOOL.COMMON);
        ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
    }

    private static void ShowExcessHint()
    {
        DuzuCache.ExcessFragmentFtueShown = true;
        Toast.Show("FRAGMENTS_EXCESS_TEXT");
    }

    /// <summary>What the player has then; it counts up from what they had.</summary>
    private void ShowBalance(TokkaraPassReward won)
    {
        var isCoins = won.type == TokkaraPassReward.RewardType.coins;
        var before = isCoins ? UserController.GetCurrentUser()!.Coins : UserController.GetCurrentUser()!.Cash;
        Balance.Object.SetActive(true);
        // A count still running from the card before would go on writing to the same label. Kill
        // finds it by the label, which is the tween's target.
        Tweens.Kill(yourCoinsText_);
        Tween.Number(before, before + won.point, 1, owned => yourCoinsText_.Text = $"<sprite name=\"{(isCoins ? "coin" : "cash")}\"> {Utils.GetLocaleNumber((long)owned)}").Target(yourCoinsText_);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_PROGRESS_TONE_NEW_LOOP, SOUNDPOOL.COMMON);
    }

    private void HideNotes()
    {
        // The hint belongs to the card being left and mustn't appear over the next one.
        Cancel(nameof(ShowExcessHint));
        About.Object.SetActive(false);
        Balance.Object.SetActive(false);
    }

    private void PutInFront(RewardCardComponent card) => (card.Frame.LocalPosition, card.Frame.Scale) = (Front.Place, new(Front.Scale));

    private void EndMotion()
    {
        moving_!.Stop();
        ShowOpen();
        // Nothing has left the chest yet, so the press that cut the opening short brings the first
        // card at once.
        if (out_ == 0) moving_ = StartRoutine(CollectReward());
        else
        {
            foreach (var card in RewardCards[..out_]) card.Finish();
            PutInFront(RewardCards[out_ - 1]);
            // A visible note means Present has already run for this card; a second run would
            // repeat its sounds and effects.
            if (!About.Object.IsActive) Present(RewardCards[out_ - 1]);
        }
    }

    /// <summary>
    /// Reached after the last card or from OnBack at any earlier time, even with the chest closed,
    /// so it can't rely on any step of the opening having run.
    /// </summary>
    private void ShowAllRewards()
    {
        // This may stop the very routine that called it, through OnAllRewardsCollected, which has
        // nothing left to do after the call.
        moving_?.Stop();
        CancelAll();
        out_ = RewardCards.Count + 1;
        UpdateRedDot();
        ShowOpen();
        foreach (var card in RewardCards)
        {
            card.Object.SetActive(true);
            card.Finish();
        }
        // ShowOpen has just shown the skip button and set the label for the next card, so these
        // changes must follow it.
        SkipButton.Object.SetActive(false);
        HideNotes();
        CollectButton.Label!.UpdateTokenAndRefresh("COLLECT_TEXT");
        Utils.PunchScale(CollectButton.Object, .08f, .3f);
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_COMBO_ITEMS, SOUNDPOOL.COMMON);
        if (mysteryItemData_ == null) return;
        bonusItemCard.Init(mysteryItemData_, granted => moving_ = StartRoutine(OnBonusItemRewarded(granted)));
        bonusItemCard.Object.SetActive(true);
        Utils.PunchScale(bonusItemCard.Object, .1f, .4f, resetScale: false);
    }

    /// <summary>It lies with the others then.</summary>
    private IEnumerator OnBonusItemRewarded(DuzuRewards granted)
    {
        yield return bonusItemCard.AnimateBonusCardRotation();
        // The grant must hold at least one reward, as First throws on none.
        var card = RewardCardComponent.Deal(granted.GetRewards(), () => Views.Copy(Card, Cards.Object)).First();
        RewardCards.Add(card);
        // The added card raises the count, and out_ has to follow or IsAllOut turns false: with 3
        // cards out_ was 4, and 4 > 4 fails, so it becomes 5.
        out_ = RewardCards.Count + 1;
        Arrange();
        PutInFront(card);
        card.Open();
        SoundManager.Instance.PlaySound(card.Rarity == "EPIC" ? SOUNDS.DUZU_BONUS_ITEM_EPIC : SOUNDS.DUZU_BONUS_ITEM_RARE, SOUNDPOOL.COMMON);
        Present(card);
        yield return Wait.Seconds(1.6f);
        HideNotes();
        foreach (var one in RewardCards) one.GoHome();
    }

    /// <summary>
    /// The first time it skips to the tray, after that it collects. Collect hides the button before
    /// it waits, so going back during the flight doesn't start a second one.
    /// </summary>
    public override bool OnBack()
    {
        if (!IsAllOut) ShowAllRewards();
        else if (CollectButton.Object.IsActive) Log.Watch(Collect());
        return true;
    }

    private async Task Collect()
    {
        SoundManager.Instance.PlayClickSound();
        moving_?.Stop();
        foreach (var part in new[] { CollectButton.Object, AllRewardsLayer.Object, bonusItemCard.Object }) part.SetActive(false);
        HideNotes();
        // The popup stays until the flight is over, since the rewards set off from the frames of
        // its cards and hiding comes after.
        await ActionFlyNewRewardToHud.Create(arrival_, null, [.. RewardCards.Select(card => FlyingReward.Of(card.Reward, card.Frame))]).Fly();
        Hide();
    }
}

/// <summary>How types of chests sound: when they come, while they wait, and as they open.</summary>
internal static class ChestSounds
{
    /// <summary>
    /// Types without an arm come in with the common sound, yet shake and open with the epic ones
    /// below. A new type needs an arm in each of the three switches where that doesn't suit it.
    /// </summary>
    public static string ChestEntrySound(string type) => type switch
    {
        CHEST_TYPE.DIAMOND_CHEST => SOUNDS.DUZU_CHEST_ENTRY_DIAMOND, CHEST_TYPE.EMERALD_CHEST => SOUNDS.DUZU_CHEST_ENTRY_EMERALD, CHEST_TYPE.RUBY_CHEST => SOUNDS.DUZU_CHEST_ENTRY_RUBY,
        CHEST_TYPE.SILVER_CHEST => SOUNDS.DUZU_CHEST_ENTRY_RARE, CHEST_TYPE.BRONZE_CHEST => SOUNDS.DUZU_CHEST_ENTRY_BRONZE,
        CHEST_TYPE.GOLD_CHEST or CHEST_TYPE.REFERRAL_CHEST or CHEST_TYPE.COLLECTIBLE_CHEST or CHEST_TYPE.SILVER_LD_CHEST => SOUNDS.DUZU_CHEST_ENTRY_EPIC, _ => SOUNDS.DUZU_CHEST_ENTRY_COMMON,
    };

    public static string ChestShakeSound(string type) => type switch
    {
        CHEST_TYPE.SILVER_CHEST => SOUNDS.DUZU_CHEST_SHAKE_RARE, CHEST_TYPE.BRONZE_CHEST => SOUNDS.DUZU_CHEST_SHAKE_BRONZE,
        CHEST_TYPE.STARTER_CHEST or CHEST_TYPE.EVENTHUB => SOUNDS.DUZU_CHEST_SHAKE_COMMON, CHEST_TYPE.MINI_EVENTS_CHEST => SOUNDS.DUZU_CHEST_OPEN_EPIC, _ => SOUNDS.DUZU_CHEST_SHAKE_EPIC,
    };

    /// <summary>
    /// GOLD_CHEST has no arm here or in the shake and gets the epic sound from both defaults,
    /// matching the entry it is given by name.
    /// </summary>
    public static string ChestOpenSound(string type) => type switch
    {
        CHEST_TYPE.DIAMOND_CHEST => SOUNDS.DUZU_CHEST_OPEN_DIAMOND, CHEST_TYPE.EMERALD_CHEST => SOUNDS.DUZU_CHEST_OPEN_EMERALDD, CHEST_TYPE.RUBY_CHEST => SOUNDS.DUZU_CHEST_OPEN_RUBY,
        CHEST_TYPE.SILVER_CHEST => SOUNDS.DUZU_CHEST_OPEN_RARE, CHEST_TYPE.BRONZE_CHEST => SOUNDS.DUZU_CHEST_OPEN_BRONZE,
        CHEST_TYPE.STARTER_CHEST or CHEST_TYPE.EVENTHUB => SOUNDS.DUZU_CHEST_OPEN_COMMON, _ => SOUNDS.DUZU_CHEST_OPEN_EPIC,
    };
}
