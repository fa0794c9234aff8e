/*
 * Shows one page of the album, lets the player leaf to its neighbours and collect its reward, and
 * glues in new stickers one after another. Init supplies the page's id, draws the page, queues the
 * gluing and then marks the stickers as seen. Refresh rebuilds the screen from that id, and runs
 * again whenever the controller's Changed fires. Leafing goes back through AlbumController with
 * the neighbour's id.
 */
namespace Duzu;

/// <summary>One page of the album with its stickers. New ones are glued in while the player looks on.</summary>
public sealed class AlbumSetPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float UntilGlued = .5f, BetweenStickers = .45f;

    [Bound] private Label SetName = null!, pageCountText = null!, ProgressText = null!;
    [Bound] private Shape themeColorImage = null!;
    [Bound] private CardRows stickerCardListLayer = null!;
    [Bound] private StickerCard Sticker = null!;
    [Bound] private RewardCards finalReward = null!;
    [Bound] private ProgressBar Bar = null!;
    [Bound] private SceneObject setCompletedLayer = null!, setNotCompletedLayer = null!;
    [Bound] private Button preButton = null!, nextButton = null!, CollectButton = null!;

    private readonly List<StickerCard> stickers_ = [];
    private string albumSetId_ = "", reward_ = "";

    private static AlbumController Controller => AlbumController.Instance;
    /// <summary>
    /// IndexOf gives -1 for an id that isn't in the list; it is raised to 0, so the page then
    /// counts as the first.
    /// </summary>
    private int currentPage => Math.Max(0, Controller.sortedPageId.ToList().IndexOf(albumSetId_));

    public void Init(string albumSetId)
    {
        (albumSetId_, reward_) = (albumSetId, "");
        Refresh();
        // Cards are kept from page to page, and an inactive one may still hold the sticker of an
        // earlier page, so being new isn't enough.
        var fresh = stickers_.FindAll(sticker => sticker.Object.ActiveSelf && sticker.Card.IsNew);
        // The stickers follow each other at even steps: the first waits .5, the third .5 + 2 × .45
        // = 1.4.
        foreach (var (i, sticker) in fresh.Index()) sticker.Glue(UntilGlued + i * BetweenStickers);
        // Comes last, because Refresh has to build the cards while the stickers still count as
        // new. The lookup throws for an unknown id, so Init needs a page that is in the album.
        Controller.CacheHelper.MarkPageWiseCardsAsSeen(Controller.getAlbumData().pageProgress[albumSetId]);
    }

    protected override void OnCreated() => finalReward.OnRewardClick += () => AlbumController.Count("button", "rewards_preview", "set_screen", albumSetId_);

    public void OnPopupEnable() => Follow(Controller.Changed, Refresh);

    public void OnPopupDisable()
    {
        AlbumController.Count("popup", "hide", "set_screen", albumSetId_);
        // Nothing is glued in any more, nor heard.
        foreach (var sticker in stickers_) Tweens.Kill(sticker);
        // What was new there has been seen.
        Vantor.BaseEventUiManager.GetActivePopup<AlbumPopup>(POPUPS.ALBUM_POPUP)?.Refresh();
    }

    private void Refresh()
    {
        // When a change in the album leaves no such page, the last drawing stays as it is.
        if (!Controller.getAlbumData().pageProgress.TryGetValue(albumSetId_, out var page)) return;
        var (index, count, look) = (currentPage, Controller.GetTotalChildFeature(), Controller.albumAssetData.GetPage(albumSetId_));
        SetName.UpdateTokenAndRefresh(look?.titleTextToken ?? "");
        themeColorImage.Color = look?.Colour ?? default;
        pageCountText.UpdateTokenAndRefresh("SET_NUMBER_TOKEN", ("NUMBER", $"{index + 1}/{count}"));
        (preButton.Interactable, nextButton.Interactable) = (index > 0, index < count - 1);
        var stickerCards = Controller.BuildStickerCards(albumSetId_);
        Views.ShowEach(stickerCards, stickers_, (card, sticker) => sticker.InitialiseStickerCard(card), () => Views.Copy(Sticker, stickerCardListLayer.Object));
        (Bar.Max, Bar.Value, ProgressText.Text) =
            (page.progress.totalPoints, page.progress.currentPoints, $"{page.progress.currentPoints}/{page.progress.totalPoints}");
        AlbumController.ShowReward(finalReward, Controller.ChildFeatures[albumSetId_].Reward, ref reward_);
        // A full page whose reward is still unclaimed shows neither layer; the collect button
        // takes their place when hasUnclaimedReward is set.
        setCompletedLayer.SetActive(page.progress.isRewardClaimed);
        setNotCompletedLayer.SetActive(!page.progress.isCompleted());
        CollectButton.Object.SetActive(page.progress.hasUnclaimedReward);
        // Runs after ShowEach, so that cards copied just now are arranged too.
        stickerCardListLayer.Arrange();
    }

    private void OnBackButtonClicked() => Turn("navigate_back", -1);
    private void OnNextButtonClicked() => Turn("navigate_front", 1);

    private void Turn(string how, int by)
    {
        SoundManager.Instance.PlayClickSound();
        AlbumController.Count("button", how, "set_screen", albumSetId_);
        // Refresh disables the buttons at the first and last page, which keeps the sum within the
        // list. Of nine pages, index 8 has no next.
        AlbumController.SpawnAlbumSetPopup(Controller.sortedPageId[currentPage + by]);
    }

    private void OnCollect()
    {
        SoundManager.Instance.PlayClickSound();
        Controller.ClaimPageReward(albumSetId_);
    }

    private void ClosePopup()
    {
        SoundManager.Instance.PlayClickSound();
        AlbumController.Count("button", "closed", "set_screen", albumSetId_);
        Hide();
    }
}
