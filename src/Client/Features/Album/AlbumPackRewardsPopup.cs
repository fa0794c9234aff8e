/*
 * Plays the opening of sticker packs, from the reward list down to the single sticker.
 * VantorRewardManager walks the rewards and waits for each popup to report its end before it goes
 * on. In the popup, InitializePopup lays out the stickers face down, OnPopupEnable sets the stage,
 * and each CollectReward brings out one more. OnComplete then turns to the summary, from which the
 * popup is closed. The methods share rewards_, rewardCount_ and isSummary_, which together decide
 * where each sticker belongs.
 */
using System.Collections;
using System.Numerics;
using Vantor;

namespace Duzu;

/// <summary>Opens a pack of stickers, one sticker at a tap and the rarest last. All of them are in the album already, however the popup is closed.</summary>
public sealed class AlbumPackRewardsPopup : BasePackedRewardsPopup, IPopupEnable
{
    /// <summary>
    /// WayTime serves both Move and the wait in CollectReward, so a sticker turns up just when it
    /// arrives; changing only one of them would part the two.
    /// </summary>
    private const float Largest = 1.9f, RowScale = .5f, RowGap = 20, WayTime = .32f, TearTime = .3f, UntilOpened = 1, AfterCard = .25f,
        OfPromise = .35f, RowAppearDelay = .15f;

    [Bound] private Label HeaderText = null!, About = null!;
    [Bound] private Frame Cards = null!;
    [Bound] private Picture PackArt = null!;
    [Bound] private AlbumPackChest PackChest = null!;
    [Bound] private StickerCard Card = null!;
    [Bound] private Button AlbumButton = null!, LaterButton = null!, SkipButton = null!;
    [Bound] private ParticleEmitter Sparks = null!, Burst = null!;

    /// <summary>
    /// Stickers before index rewardCount_ are out of the pack, the others are still in it. Until
    /// the summary, the one at rewardCount_ - 1 is the latest.
    /// </summary>
    private readonly List<StickerCard> rewards_ = [];
    private bool isLast_, isSummary_;

    protected override int RewardsTotal => rewards_.Count;
    private string PackPicture => Art.Pictures.Find("card-pack", chestType_) ?? "";

    /// <param name="albumPackReward">The pack and its stickers.</param>
    /// <param name="isLast">Whether no other pack follows: only the last one leads on to the album.</param>
    /// <param name="onComplete">Called once, when the popup has closed.</param>
    public void InitializePopup(AlbumCardPackRewardResponse albumPackReward, bool isLast, Action onComplete)
    {
        Initialize(albumPackReward.packId, onComplete);
        (isLast_, isSummary_) = (isLast, false);
        // A sticker that comes several times gets a card for each: counts of a = 2 and b = 1 give
        // a, a, b. Nothing is sorted here, so the order of the response is the order in which they
        // come out.
        foreach (var id in albumPackReward.stickers.SelectMany(sticker => Enumerable.Repeat(sticker.Key, sticker.Value)))
        {
            var sticker = Views.Copy(Card, Cards.Object);
            AlbumController.Instance.RenderStickerCard(sticker, id, CardSeenSourceKeys.CollectPhase);
            sticker.TurnDown();
            rewards_.Add(sticker);
        }
    }

    /// <summary>
    /// Needs the stickers from InitializePopup. It sets each button and the pack back to the closed
    /// state, since a former run ends with the summary's buttons and an opened picture.
    /// </summary>
    public void OnPopupEnable()
    {
        Follow(AlbumController.Instance.Changed, () => rewards_.ForEach(static card => card.Dress(AlbumController.Instance.Name(card.Card))));
        HeaderText.UpdateTokenAndRefresh(RewardRendererHelper.CardPackToken(chestType_));
        PackArt.Art = PackPicture;
        foreach (var part in new[] { About.Object, SkipButton.Object, AlbumButton.Object, LaterButton.Object }.Concat(rewards_.Select(card => card.Object)))
            part.SetActive(false);
        PackChest.UpdatePreview([], 0);
        CollectButton.Label!.UpdateTokenAndRefresh("ALBUM_OPEN_PACK");
        CollectButton.Object.SetActive(true);
        ChestContainer.Object.SetActive(true);
        PlayAnimation("Entry");
        PauseTap(UntilOpened);
        SoundManager.Instance.PlaySound(SOUNDS.STICKER_PACK_ENTRY, SOUNDPOOL.COMMON);
        Arrange();
    }

    public override void OnPopupDisable()
    {
        // The count must return to 0 together with the list, because OnRectChanged and HideCards
        // use it to index rewards_.
        foreach (var card in rewards_) card.Object.Destroy();
        rewards_.Clear();
        rewardCount_ = 0;
        base.OnPopupDisable();
    }

    // In an upright window everything stands one above the other; in a broad one the stickers that were seen lie at the left, and the pack stands at the
    // right.
    private bool IsBroad => Cards.Width > Cards.Height;
    /// <summary>
    /// Places count from the middle of Cards. The closed pack lies there; once opened it goes
    /// aside, in a window of 1600 by 900 to (512, -60), in an upright one of height 1000 to (0,
    /// -472).
    /// </summary>
    private Vector2 PackPlace => !isChestOpened ? default : IsBroad ? new(.32f * Cards.Width, -60) : new(0, 28 - Cards.Height / 2);
    /// <summary>
    /// Where the latest sticker is shown large. In an upright window of height 1000, a card 400
    /// high gets the scale 560 / 400 = 1.4, while one 200 high would get 2.8 and is held at
    /// Largest.
    /// </summary>
    private (Vector2 Place, float Scale) CardFinalCenter => IsBroad ? (new(0, 40), (Cards.Height - 80) / Card.Frame.Height)
        : (new(0, -.06f * Cards.Height), Math.Min(Largest, Cards.Height * .56f / Card.Frame.Height));

    /// <summary>The place and scale of a sticker that has been seen: in a row, and at the end among all stickers.</summary>
    private (Vector2 Place, float Scale) HomeOf(int i)
    {
        // The layout covers all stickers, not only those already out, so a place stays the same
        // while more come. It depends on isSummary_, which must be set before the places of the
        // summary are asked for.
        if (isSummary_) return CardRows.Arrange(rewards_.Count, Cards.Size, Card.Frame.Size, 1.4f)[i];
        if (IsBroad)
        {
            var (place, scale) = CardRows.Arrange(rewards_.Count, new(.28f * Cards.Width, Cards.Height), Card.Frame.Size, .62f)[i];
            return (place - new Vector2(.33f * Cards.Width, 0), scale);
        }
        // The row is centred: three cards 200 wide shrink to 100, and with the gap of 20 they
        // stand at x = -120, 0 and 120.
        var size = Card.Frame.Size * RowScale;
        return (new((i - (rewards_.Count - 1) / 2f) * (size.X + RowGap), (Cards.Height - size.Y) / 2), RowScale);
    }

    protected override void OnRectChanged()
    {
        if (!IsRunning) return;
        // A move still under way would end at a place worked out for the old size, so it is
        // stopped and the final place is set at once. The same goes for each sticker below.
        Tweens.Kill(ChestContainer);
        Arrange();
        for (var i = 0; i < rewardCount_; i++)
        {
            // With three stickers out, the first two go to their homes and the third stays large
            // in the middle; in the summary all go home.
            var (place, scale) = i == rewardCount_ - 1 && !isSummary_ ? CardFinalCenter : HomeOf(i);
            Tweens.Kill(rewards_[i].Frame);
            (rewards_[i].Frame.LocalPosition, rewards_[i].Frame.Scale) = (place, new(scale));
        }
    }

    private void Arrange()
    {
        ChestContainer.LocalPosition = PackPlace;
        ChestContainer.Object.GetComponent<PopupScaleOtherResolution>()!.RefreshScale();
        About.Frame.LocalPosition = new(0, IsBroad ? 35 - Cards.Height / 2 : CardFinalCenter.Place.Y + Card.Frame.Height * CardFinalCenter.Scale / 2 + 60);
    }

    private static void Move(StickerCard card, (Vector2 Place, float Scale) home, float delay = 0)
    {
        card.Frame.Scale(home.Scale, WayTime).Ease(Ease.OutBack).Delay(delay);
        card.Frame.MoveLocal(home.Place, WayTime).Ease(Ease.OutCubic).Delay(delay);
    }

    private void OnTap()
    {
        if (isSummary_) Close();
        else OnClickCollect();
    }

    protected override void PlayChestOpenAnimation()
    {
        base.PlayChestOpenAnimation();
        SoundManager.Instance.PlaySound(SOUNDS.STICKER_PACK_OPEN, SOUNDPOOL.COMMON);
        // Everything here waits until the pack is torn. The target lets OnComplete cancel the call
        // and the move, and the id lets OnRectChanged stop the move alone.
        Tween.Call(TearTime, () =>
        {
            PackArt.Art = PackPicture + "-open";
            Burst.Burst();
            UpdatePreview();
            SkipButton.Object.SetActive(rewards_.Count > 1);
            ChestContainer.MoveLocal(PackPlace, .28f).Delay(AfterCard).Ease(Ease.InOutQuad).Target(this).Id(ChestContainer);
        }).Target(this);
    }

    private void UpdatePreview() => PackChest.UpdatePreview([.. rewards_.Select(card => card.Card.CardId)], rewardCount_);

    protected override void HideCards()
    {
        About.Object.SetActive(false);
        // Clears the middle for the next sticker. It has to run before CollectReward raises the
        // count, or it would send away the new sticker instead of the old one.
        if (rewardCount_ > 0) Move(rewards_[rewardCount_ - 1], HomeOf(rewardCount_ - 1));
    }

    protected override void CollectReward()
    {
        if (rewardCount_ == rewards_.Count) return;
        // Takes the sticker and raises the count in one step: the first call takes index 0 and
        // leaves 1, so the preview and the label below already reckon without it.
        var card = rewards_[rewardCount_++];
        UpdatePreview();
        CollectButton.Label!.UpdateTokenAndRefresh(rewardCount_ < rewards_.Count ? "ALBUM_NEXT_STICKER" : "CONTINUE_TOKEN");
        PauseTap();
        card.Object.SetActive(true);
        card.Object.MoveToFront();
        (card.Frame.LocalPosition, card.Frame.Scale) = (ChestContainer.LocalPosition + new Vector2(0, 160), new(.4f));
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CARD_FROM_CHEST, SOUNDPOOL.COMMON);
        Move(card, CardFinalCenter);
        // A golden sticker stays face down a little longer, .67 instead of .32.
        Tween.Call(WayTime + (card.Card.IsGolden ? OfPromise : 0), () => ShowCard(card)).Target(this);
    }

    private void ShowCard(StickerCard card)
    {
        if (isSummary_) return;
        card.TurnUp();
        ResumeTap(AfterCard);
        // The golden case comes first, so a golden sticker with four stars gets the golden sound
        // and not that of four stars.
        SoundManager.Instance.PlaySound(
            card.Card.StarCount switch
            {
                _ when card.Card.IsGolden => SOUNDS.EVENT_REWARD_GRANT,
                4 => SOUNDS.DUZU_BONUS_ITEM_EPIC,
                _ => SOUNDS.STICKER_CARD_AQUIRE,
            },
            SOUNDPOOL.COMMON);
        About.Object.SetActive(true);
        About.UpdateTokenAndRefresh(card.Card.IsNew ? "ALBUM_STICKER_NEW" : "ALBUM_STICKER_AGAIN");
        // A sticker the player already had gets sparks only from four stars up; a new one always
        // does.
        if (!card.Card.IsNew && card.Card.StarCount < 4) return;
        Sparks.Frame.LocalPosition = CardFinalCenter.Place;
        Sparks.Burst();
        if (card.Card.IsGolden) ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
    }

    /// <summary>Shows all stickers together, row by row, also for whoever doesn't want to see them one by one.</summary>
    protected override void OnComplete()
    {
        // A pack that is still being torn would bring its buttons back.
        Tweens.Kill(this);
        // Kept before the count jumps to the total, since the loop below needs to know which
        // stickers were already out.
        var seen = rewardCount_;
        (isSummary_, rewardCount_) = (true, rewards_.Count);
        foreach (var part in new[] { ChestContainer.Object, About.Object, SkipButton.Object }) part.SetActive(false);
        // Each distinct height is a row, and its index delays the stickers in it: the first row
        // starts at once, the third after .3.
        var rows = rewards_.Select((_, i) => HomeOf(i).Place.Y).Distinct().ToList();
        foreach (var (i, card) in rewards_.Index())
        {
            var home = HomeOf(i);
            card.Object.SetActive(true);
            card.ShowUp();
            // Stickers not yet seen start at their home with scale 0 and grow there, while the
            // others glide from where they are.
            if (i >= seen) (card.Frame.LocalPosition, card.Frame.Scale) = (home.Place, default);
            Move(card, home, rows.IndexOf(home.Place.Y) * RowAppearDelay);
        }
        HeaderText.UpdateTokenAndRefresh("YOU_GOT_STICKERS", ("NUM", $"{rewards_.Count}"));
        SoundManager.Instance.PlaySound(SOUNDS.SITCKERS_GRANT_SHOW, SOUNDPOOL.COMMON);
        // The way to the album is offered only after the last pack, in the lobby and with a new
        // sticker. OnGlue relies on the last condition.
        var canGlue = isLast_ && SceneController.Instance.IsInLobby() && rewards_.Exists(card => card.Card.IsNew);
        foreach (var button in new[] { AlbumButton, LaterButton }) button.Object.SetActive(canGlue);
        CollectButton.Object.SetActive(!canGlue);
        CollectButton.Label!.UpdateTokenAndRefresh("COLLECT_TEXT");
    }

    private void Close()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
    }

    /// <summary>Leads to the page of the first new sticker.</summary>
    private void OnGlue()
    {
        // The page is read before closing, because OnPopupDisable empties rewards_. First would
        // throw without a new sticker, but AlbumButton is only shown when there is one.
        var page = AlbumController.PageIdOf(rewards_.First(card => card.Card.IsNew).Card.CardId);
        Close();
        if (!PopupController.Instance.IsActive(POPUPS.ALBUM_POPUP)) PopupController.Instance.ShowPopup(POPUPS.ALBUM_POPUP);
        AlbumController.SpawnAlbumSetPopup(page);
    }

    public override bool OnBack()
    {
        // Before the summary, going back only skips to it and counts as handled; in the summary,
        // false leaves the step to the caller.
        if (isSummary_) return false;
        OnComplete();
        return true;
    }
}

/// <summary>A pack out of which the next stickers peep.</summary>
public sealed class AlbumPackChest : Component
{
    /// <summary>
    /// Filled from the stickers still in the pack: with two of five out, those at index 2, 3 and 4
    /// are offered to the slots, and with all out none.
    /// </summary>
    [Bound] private StickerCardBack[] previewSlots = [];

    /// <param name="allRewards">The stickers.</param>
    /// <param name="currentIndex">The index of the next sticker to come out.</param>
    public void UpdatePreview(IReadOnlyList<string> allRewards, int currentIndex) =>
        Views.ShowEach(allRewards.Skip(currentIndex), previewSlots, (sticker, slot) => AlbumController.Instance.RenderStickerCardBack(slot, sticker));
}

/// <summary>Shows rewards of live events that have a popup of their own: packs of stickers.</summary>
public static class VantorRewardManager
{
    /// <summary>Shows one reward.</summary>
    /// <param name="isLast">Whether nothing follows it.</param>
    /// <param name="onComplete">Called when the reward has been seen; at once, when there is nothing to show.</param>
    public static void HandleReward(VantorRewardData reward, bool isLast, Action onComplete)
    {
        if (reward.albumRewards?.albumCardPackRewardResponse is { } pack) ProcessAlbumPack(pack, isLast, onComplete);
        else onComplete();
    }

    private static void ProcessAlbumPack(AlbumCardPackRewardResponse albumPackReward, bool isLast, Action onComplete)
    {
        if (BaseEventUiManager.CreateAndGetPopup<AlbumPackRewardsPopup>(POPUPS.ALBUM_PACK_REWARDS_POPUP) is not { } popup)
        {
            // Without a popup nobody else would report the end, and Show would wait forever.
            onComplete();
            return;
        }
        // The stickers must be there before the popup is shown, as OnPopupEnable works on them.
        popup.InitializePopup(albumPackReward, isLast, onComplete);
        BaseEventUiManager.ShowPopup(popup);
    }

    /// <summary>Shows rewards one after the other.</summary>
    public static IEnumerator Show(DuzuRewards granted)
    {
        var rewards = granted.vtrRewards ?? [];
        foreach (var (i, reward) in rewards.Index())
        {
            // Declared inside the loop, so each callback sets the flag of its own reward. A reward
            // without a pack sets it before the wait begins.
            var isDone = false;
            HandleReward(reward, i == rewards.Count - 1, () => isDone = true);
            yield return Wait.Until(() => isDone);
        }
    }
}
