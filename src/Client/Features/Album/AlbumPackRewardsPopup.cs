using System.Collections;
using System.Numerics;
using Vantor;

namespace Duzu;

/// <summary>
/// A pack of stickers is torn open and gives them out, one at a press and the rarest last. They are in the album before that,
/// however this ends.
/// </summary>
public sealed class AlbumPackRewardsPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Largest = 1.9f, RowScale = .5f, RowGap = 20, WayTime = .32f, TearTime = .3f;

    [Bound] private Label HeaderText = null!, About = null!;
    [Bound] private Frame ChestContainer = null!, Cards = null!;
    [Bound] private Picture PackArt = null!;
    [Bound] private Picture[] PreviewSlot = [];
    [Bound] private StickerCard Card = null!;
    [Bound] private Button CollectButton = null!, AlbumButton = null!, LaterButton = null!, SkipButton = null!;
    [Bound] private ParticleEmitter Sparks = null!, Burst = null!;

    private readonly List<StickerCard> cards_ = [];
    private AlbumCardPackRewardResponse pack_ = new();
    private bool isLast_;
    /// <summary>Stickers that have left the pack; -1 as long as it's closed.</summary>
    private int out_ = -1;
    private Routine? moving_;

    private static AlbumController Controller => AlbumController.Instance;
    private bool IsMoving => moving_ is { IsDone: false };
    private bool IsAllOut => out_ > cards_.Count;

    /// <param name="pack">What was in it.</param>
    /// <param name="isLast">From the last one it's a step to the album.</param>
    public void InitializePopup(AlbumCardPackRewardResponse pack, bool isLast)
    {
        (pack_, isLast_, out_) = (pack, isLast, -1);
        foreach (var (id, copies) in pack.stickers)
            for (var i = 0; i < copies; i++)
            {
                var (sticker, card) = (Views.Copy(Card, Cards.Object), Controller.GetCard(id));
                sticker.InitialiseStickerCard(card, true, i == 0 && card.Count == copies, 1);
                sticker.TurnDown();
                cards_.Add(sticker);
            }
    }

    public void OnPopupEnable()
    {
        HeaderText.UpdateTokenAndRefresh($"{pack_.packId}_CARD_PACK");
        PackArt.Art = Art.Pictures.Find("card-pack", pack_.packId) ?? "";
        foreach (var part in new[] { About.Object, SkipButton.Object, AlbumButton.Object, LaterButton.Object }.Concat(cards_.Select(card => card.Object)).Concat(PreviewSlot.Select(slot => slot.Object))) part.SetActive(false);
        CollectButton.Label!.UpdateTokenAndRefresh("ALBUM_OPEN_PACK");
        CollectButton.Object.SetActive(true);
        ChestContainer.Object.GetComponent<Animator>()!.Play("Entry");
        SoundManager.Instance.PlaySound(SOUNDS.STICKER_PACK_ENTRY, SOUNDPOOL.COMMON);
        Arrange();
    }

    public void OnPopupDisable()
    {
        CancelAll();
        moving_?.Stop();
        foreach (var card in cards_) card.Object.Destroy();
        cards_.Clear();
    }

    // Upright it's all above one another; in a broad window the seen ones lie at the left, and the pack stands at the right.
    private bool IsBroad => Cards.Width > Cards.Height;
    private Vector2 PackPlace => out_ < 0 ? new(0, 0) : IsBroad ? new(.32f * Cards.Width, -60) : new(0, -Cards.Height / 2 - 20);
    private (Vector2 Place, float Scale) Front => IsBroad ? (new(0, 40), (Cards.Height - 80) / Card.Frame.Height)
        : (new(0, -.06f * Cards.Height), Math.Min(Largest, Cards.Height * .56f / Card.Frame.Height));

    /// <summary>Where a sticker lies that has been seen: in a row at the top, and in the end with all the others.</summary>
    private (Vector2 Place, float Scale) HomeOf(int i)
    {
        if (IsAllOut) return CardRows.Arrange(cards_.Count, Cards.Size, Card.Frame.Size, 1.4f)[i];
        if (IsBroad)
        {
            var (place, scale) = CardRows.Arrange(cards_.Count, new(.28f * Cards.Width, Cards.Height), Card.Frame.Size, .62f)[i];
            return (place - new Vector2(.33f * Cards.Width, 0), scale);
        }
        var size = Card.Frame.Size * RowScale;
        return (new((i - (cards_.Count - 1) / 2f) * (size.X + RowGap), (Cards.Height - size.Y) / 2), RowScale);
    }

    protected override void OnRectChanged()
    {
        if (!IsRunning || IsMoving) return;
        Arrange();
        for (var i = 0; i < Math.Min(out_, cards_.Count); i++) Put(i, i == out_ - 1 && !IsAllOut ? Front : HomeOf(i));
    }

    private void Arrange()
    {
        ChestContainer.LocalPosition = PackPlace;
        ChestContainer.Scale = new(Math.Min(1, Cards.Height / 900));
        About.Frame.LocalPosition = new(0, IsBroad ? 35 - Cards.Height / 2 : Front.Place.Y + Card.Frame.Height * Front.Scale / 2 + 60);
    }

    private void Put(int card, (Vector2 Place, float Scale) home)
    {
        Tweens.Kill(cards_[card].Frame);
        (cards_[card].Frame.LocalPosition, cards_[card].Frame.Scale) = (home.Place, new(home.Scale));
    }

    private Tween Move(int card, (Vector2 Place, float Scale) home)
    {
        cards_[card].Frame.Scale(home.Scale, WayTime).Ease(Ease.OutBack);
        return cards_[card].Frame.MoveLocal(home.Place, WayTime).Ease(Ease.OutCubic);
    }

    private void OnClickCollect()
    {
        if (IsAllOut) Close();
        else if (!IsMoving) moving_ = StartRoutine(out_ < 0 ? OpenPack() : ShowNext());
    }

    private IEnumerator OpenPack()
    {
        SoundManager.Instance.PlaySound(SOUNDS.STICKER_PACK_OPEN, SOUNDPOOL.COMMON);
        ChestContainer.Object.GetComponent<Animator>()!.Play("Tear");
        yield return Wait.Seconds(TearTime);
        PackArt.Art = (Art.Pictures.Find("card-pack", pack_.packId) ?? "") + "-open";
        Burst.Burst();
        out_ = 0;
        ShowBacks();
        SkipButton.Object.SetActive(cards_.Count > 1);
        CollectButton.Label!.UpdateTokenAndRefresh("ALBUM_NEXT_STICKER");
        yield return Wait.Seconds(.25f);
        yield return ChestContainer.MoveLocal(PackPlace, .28f).Ease(Ease.InOutQuad);
        yield return ShowNext();
    }

    /// <summary>The next ones peep out: a golden back is a promise.</summary>
    private void ShowBacks()
    {
        for (var i = 0; i < PreviewSlot.Length; i++)
        {
            var card = cards_.ElementAtOrDefault(Math.Max(0, out_) + i);
            PreviewSlot[i].Object.SetActive(card != null);
            PreviewSlot[i].Art = card?.Card.IsGolden == true ? "Art/sticker-back-gold" : "Art/sticker-back";
        }
    }

    private IEnumerator ShowNext()
    {
        About.Object.SetActive(false);
        if (out_ > 0) _ = Move(out_ - 1, HomeOf(out_ - 1));
        if (out_ == cards_.Count)
        {
            yield return Wait.Seconds(WayTime);
            ShowAll();
            yield break;
        }
        var (i, card) = (out_++, cards_[out_ - 1]);
        ShowBacks();
        card.Object.SetActive(true);
        card.Object.MoveToFront();
        (card.Frame.LocalPosition, card.Frame.Scale) = (ChestContainer.LocalPosition + new Vector2(0, 160), new(.4f));
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_CARD_FROM_CHEST, SOUNDPOOL.COMMON);
        yield return Move(i, Front);
        if (card.Card.IsGolden) yield return Wait.Seconds(.35f);
        card.TurnUp();
        SoundManager.Instance.PlaySound(card.Card.Stars switch { >= AlbumController.GoldenStars => SOUNDS.EVENT_REWARD_GRANT, 4 => SOUNDS.DUZU_BONUS_ITEM_EPIC, _ => SOUNDS.STICKER_CARD_AQUIRE }, SOUNDPOOL.COMMON);
        Present(card);
        yield return Wait.Seconds(.26f);
    }

    private void Present(StickerCard card)
    {
        About.Object.SetActive(true);
        About.UpdateTokenAndRefresh(card.IsNew ? "ALBUM_STICKER_NEW" : "ALBUM_STICKER_AGAIN", new Dictionary<string, string> { ["STARS"] = AlbumCard.StarsText(card.Card.Stars) });
        if (!card.IsNew && card.Card.Stars < 4) return;
        Sparks.Frame.LocalPosition = Front.Place;
        Sparks.Burst();
        if (card.Card.IsGolden) ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
    }

    private void ShowAll()
    {
        moving_?.Stop();
        out_ = cards_.Count + 1;
        foreach (var part in new[] { ChestContainer.Object, About.Object, SkipButton.Object }) part.SetActive(false);
        for (var i = 0; i < cards_.Count; i++)
        {
            cards_[i].Object.SetActive(true);
            cards_[i].ShowUp();
            _ = Move(i, HomeOf(i));
        }
        HeaderText.UpdateTokenAndRefresh("YOU_GOT_STICKERS", new Dictionary<string, string> { ["NUM"] = $"{cards_.Count}" });
        SoundManager.Instance.PlaySound(SOUNDS.SITCKERS_GRANT_SHOW, SOUNDPOOL.COMMON);
        var canGlue = isLast_ && SceneController.Instance.IsInLobby() && cards_.Exists(card => card.IsNew);
        foreach (var button in new[] { AlbumButton, LaterButton }) button.Object.SetActive(canGlue);
        CollectButton.Object.SetActive(!canGlue);
        CollectButton.Label!.UpdateTokenAndRefresh("COLLECT_TEXT");
    }

    private void Close()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
    }

    /// <summary>To the page of the first new one.</summary>
    private void OnGlue()
    {
        var page = Controller.PageOf(cards_.First(card => card.IsNew).Card.Id);
        Close();
        if (!PopupController.Instance.IsActive(POPUPS.ALBUM_POPUP)) PopupController.Instance.ShowPopup(POPUPS.ALBUM_POPUP);
        Controller.SpawnAlbumSetPopup(page.id);
    }

    public override bool OnBack()
    {
        if (IsAllOut) return false;
        ShowAll();
        return true;
    }

    /// <summary>Opens them one after the other.</summary>
    public static IEnumerator Show(DuzuRewards granted)
    {
        var packs = (from reward in granted.vtrRewards ?? [] where reward.albumRewards?.albumCardPackRewardResponse != null
                     select reward.albumRewards!.albumCardPackRewardResponse!).ToArray();
        foreach (var (i, pack) in packs.Index())
        {
            if (PopupController.Instance.CreateAndGetPopup(POPUPS.ALBUM_PACK_REWARDS_POPUP) is not { } popup) yield break;
            popup.GetComponent<AlbumPackRewardsPopup>()!.InitializePopup(pack, i == packs.Length - 1);
            PopupController.Instance.ShowPopup(popup);
            yield return Wait.Until(() => !PopupController.Instance.IsPopupActive(popup));
        }
    }
}

public static partial class RewardSteps
{
    public static readonly bool AlbumPacks = Shown.Add(AlbumPackRewardsPopup.Show, order: 1);
}
