using System.Numerics;

namespace Duzu;

/// <summary>One page of the album with its stickers. New ones are glued in while the player looks on.</summary>
public sealed class AlbumSetPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Margin = 48, Gap = 24, LargestSticker = 1.15f, UntilGlued = .5f, BetweenStickers = .45f;

    [Bound] private Label SetName = null!, PageCountText = null!, ProgressText = null!;
    [Bound] private Shape ThemeColorImage = null!;
    [Bound] private Frame Plate = null!, Pages = null!, StickerCardListLayer = null!, Bottom = null!;
    [Bound] private StickerCard Sticker = null!;
    [Bound] private RewardCards FinalReward = null!;
    [Bound] private ProgressBar Bar = null!;
    [Bound] private SceneObject SetCompletedLayer = null!, SetNotCompletedLayer = null!;
    [Bound] private Button PreButton = null!, NextButton = null!, CollectButton = null!;

    private readonly List<StickerCard> stickers_ = [];
    private string pageId_ = "";

    private static AlbumController Controller => AlbumController.Instance;
    private AlbumPage Page => Controller.Album.pages[PageIndex];
    private int PageIndex => Math.Max(0, Array.FindIndex(Controller.Album.pages, page => page.id == pageId_));

    public void Init(string pageId)
    {
        pageId_ = pageId;
        Refresh();
        var fresh = Controller.GetNewCards(Page).ToArray();
        for (var i = 0; i < fresh.Length; i++) stickers_.Find(sticker => sticker.Card.Id == fresh[i])!.Glue(UntilGlued + i * BetweenStickers);
        Controller.MarkPageSeen(Page);
        if (FinalReward.Show(TokkaraPassReward.DeserializeBulk(Page.reward))) FinalReward.Deal();
    }

    public void OnPopupEnable() => Controller.Changed += Refresh;

    public void OnPopupDisable()
    {
        Controller.Changed -= Refresh;
        // What was new there has been seen.
        PopupController.Instance.GetPopup(POPUPS.ALBUM_POPUP, true)?.GetComponent<AlbumPopup>()!.Refresh();
    }

    private void Refresh()
    {
        if (Controller.Album.pages.Length == 0) return;
        var (page, index, count) = (Page, PageIndex, Controller.Album.pages.Length);
        var look = Controller.Assets.GetPage(page.id);
        SetName.UpdateTokenAndRefresh(look?.titleTextToken ?? "");
        ThemeColorImage.Color = look?.Colour ?? default;
        PageCountText.UpdateTokenAndRefresh("SET_NUMBER_TOKEN", new Dictionary<string, string> { ["NUMBER"] = $"{index + 1}/{count}" });
        (PreButton.Interactable, NextButton.Interactable) = (index > 0, index < count - 1);
        while (stickers_.Count < page.CardIds.Length) stickers_.Add(Views.Copy(Sticker, StickerCardListLayer.Object));
        for (var i = 0; i < stickers_.Count; i++)
        {
            stickers_[i].Object.SetActive(i < page.CardIds.Length);
            if (i >= page.CardIds.Length) continue;
            var card = Controller.GetCard(page.CardIds[i]);
            stickers_[i].InitialiseStickerCard(card, card.Count > 0, !Controller.IsCardSeen(card.Id), card.Count, () => OnStickerPressed(card));
        }
        (Bar.Max, Bar.Value, ProgressText.Text) = (page.CardIds.Length, page.OwnedCards, $"{page.OwnedCards}/{page.CardIds.Length}");
        SetCompletedLayer.SetActive(page.hasCollected);
        SetNotCompletedLayer.SetActive(!page.IsCompleted);
        CollectButton.Object.SetActive(page is { IsCompleted: true, hasCollected: false });
        Arrange();
    }

    private static void OnStickerPressed(AlbumCard card)
    {
        AlbumController.Count("button", "sticker_tap", "set_screen", card.Id);
        SoundManager.Instance.PlayClickSound();
        Controller.OpenStickerPreviewPopup(card.Id);
    }

    private void OnBackButtonClicked() => Turn("navigate_back", -1);
    private void OnNextButtonClicked() => Turn("navigate_front", 1);

    private void Turn(string how, int by)
    {
        SoundManager.Instance.PlayClickSound();
        AlbumController.Count("button", how, "set_screen", pageId_);
        Controller.SpawnAlbumSetPopup(Controller.Album.pages[PageIndex + by].id);
    }

    private void OnCollect()
    {
        SoundManager.Instance.PlayClickSound();
        Controller.AlbumSetRewardTrigger();
    }

    private void ClosePopup()
    {
        SoundManager.Instance.PlayClickSound();
        AlbumController.Count("button", "closed", "set_screen", pageId_);
        Hide();
    }

    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        var (width, height) = (Frame.Width, Frame.Height);
        if (PopupLayer.IsBroad(Frame.Size))
        {
            const float side = 520;
            Plate.Put(Margin + 120, 48, side - 120, 144);
            Pages.Put(Margin, 216, side, 132);
            Bottom.Put(Margin, 372, side, height - 372 - 36);
            StickerCardListLayer.Put(Margin + side + Gap, 48, width - side - Gap - 2 * Margin, height - 48 - 36);
        }
        else
        {
            var (left, inner) = ((width - Stage.CanvasWidth) / 2 + Margin, Stage.CanvasWidth - 2 * Margin);
            Plate.Put(left + inner / 2 - 360, 60, 720, 144);
            Pages.Put(left + inner / 2 - 300, 224, 600, 132);
            Bottom.Put(left, height - 56 - 370, inner, 370);
            StickerCardListLayer.Put(left, 380, inner, height - 56 - 370 - Gap - 380);
        }
        var shown = stickers_.FindAll(sticker => sticker.Object.ActiveSelf);
        var homes = CardRows.Arrange(shown.Count, StickerCardListLayer.Size, Sticker.Frame.Size, LargestSticker);
        for (var i = 0; i < shown.Count; i++) (shown[i].Frame.AnchoredPosition, shown[i].Frame.Scale) = (homes[i].Place, new Vector2(homes[i].Scale));
    }
}
