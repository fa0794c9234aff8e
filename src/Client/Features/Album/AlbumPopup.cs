/*
 * Draws the album's main screen from the controller's album data and the points the player last
 * saw, which are kept in a cache. Opening it draws once with the bars at rest and again at the end
 * of the frame, when they may run. Both draws, and those on the controller's Changed, go through
 * Show, which writes new points to the cache only when the bars run, so a covered album keeps its
 * animation for later. A repeating timer offers waiting rewards; closing cancels it and hides the
 * popups above.
 */
namespace Duzu;

/// <summary>The album: its pages, how full it is, and what it brings.</summary>
public sealed class AlbumPopup : PopupBase, IPopupEnable, IPopupDisable
{
    /// <summary>
    /// The first is the bar's time for each point gained. UntilReward serves twice, as the pause
    /// added to the bar's run and as the interval between later checks for a reward.
    /// </summary>
    private const float timePerProgressUnit = .05f, UntilReward = 1;

    [Bound] private Label EventName = null!, eventProgressionText = null!;
    [Bound] private ScheduleTimerUI timerUIObject = null!;
    [Bound] private Shape bottomLayerBg = null!, ThemeFade = null!;
    [Bound] private ProgressBar _slider = null!;
    [Bound] private RewardCards finalReward = null!;
    [Bound] private SceneObject completedLayer = null!, completedToWinTextLayer = null!;
    [Bound] private Button InboxButton = null!;
    [Bound] private ReddotNotif inboxRedDot = null!;
    [Bound] private AlbumSetCard SetCard = null!;
    [Bound] private CardRows Sets = null!;

    private readonly List<AlbumSetCard> cards_ = [];
    /// <summary>
    /// The number of waiting rewards at the last offer, by which OfferReward tells a new situation
    /// from one the player has already answered.
    /// </summary>
    private int offered_;
    /// <summary>
    /// The statistics text is fixed at opening, so that the show and hide events carry the same
    /// counts even if stickers arrive in between.
    /// </summary>
    private string statistics_ = "", reward_ = "";

    private static AlbumController Controller => AlbumController.Instance;

    protected override void OnCreated() => finalReward.OnRewardClick += static () => AlbumController.Count("button", "rewards_preview", "main_screen");

    public void OnPopupEnable()
    {
        Follow(Controller.Changed, Refresh);
        statistics_ = $"{Controller.getAlbumData().getCompletedSetCount()}_{Controller.getAlbumData().getCollectedStickerCount()}";
        AlbumController.Count("popup", "show", "main_screen", statistics_);
        timerUIObject.UpdateSchedule(Controller.GetStateModel(), Hide);
        // Read before any draw with running bars, since that draw brings the cache up to date.
        // With 12 points now and 8 cached, 4 are fresh and the first offer comes after 1 + 4 × .05
        // = 1.2.
        var fresh = Controller.getAlbumData().progress.currentPoints - Controller.CacheHelper.GetCache().eventProgressData.CachedPoints;
        reward_ = "";
        // Fills the screen at once with the bars where they last stood. The cache stays untouched,
        // so the refresh at the end of the frame still has a distance to run.
        Show(runs: false);
        // A page may open above the album at once: the bars wait for the player.
        this.WaitForFrameToEnd(Refresh);
        offered_ = 0;
        Controller.albumAssetData.Prepare(Controller.getAlbumData().OwnedCards);
        // The bar runs first.
        Schedule(OfferReward, UntilReward + Math.Max(0, fresh) * timePerProgressUnit, UntilReward);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        // The album may end while the player looks at a page.
        foreach (var above in new[] { POPUPS.ALBUM_STICKER_PREVIEW_POPUP, POPUPS.ALBUM_SET_POPUP }) PopupController.Instance.HidePopup(above);
        AlbumController.Count("popup", "hide", "main_screen", statistics_);
    }

    /// <summary>
    /// Offers the next waiting reward when nothing covers the album. A player who closes the offer isn't asked again until the album is next opened.
    /// </summary>
    private void OfferReward()
    {
        // With two rewards waiting, the first check offers one and stores 2; later checks return
        // here until a claim changes the count. No waiting reward equals the 0 set at opening, so
        // nothing is offered then either.
        if (offered_ == Controller.PendingRewardCount || !PopupController.Instance.IsOnTop(Object) || DuzuRewardController.Instance.IsShowing) return;
        offered_ = Controller.PendingRewardCount;
        Controller.AlbumSetRewardTrigger();
    }

    public void Refresh() => Show(runs: PopupController.Instance.IsOnTop(Object));

    /// <param name="runs">Whether the bars run: behind something else they wait for the player.</param>
    private void Show(bool runs)
    {
        // Calls can come late, from the end of the frame or from AlbumSetPopup as it closes, so
        // nothing is drawn unless the popup is running.
        if (!IsRunning) return;
        var (album, cache) = (Controller.getAlbumData(), Controller.CacheHelper.GetCache());
        EventName.UpdateTokenAndRefresh(Controller.albumAssetData.EventNameToken);
        if (Controller.albumAssetData.MainEventBgColor is { } colour) (bottomLayerBg.Color, ThemeFade.Fill) = (colour, [colour.WithAlpha(0), colour]);
        RenderAlbumSetCards(album, cache, runs);
        var shown = cache.eventProgressData.CachedPoints;
        AlbumSetCard.ShowProgress(_slider, eventProgressionText, album.progress, shown, timePerProgressUnit, runs);
        // The bar has already been given the old points as its start. Writing the cache without a
        // run would lose the animation, as the next draw would find no difference.
        if (runs && shown != album.progress.currentPoints) Controller.CacheHelper.UpdateFinalProgressCache(album.progress.currentPoints);
        AlbumController.ShowReward(finalReward, Controller.Config.GetFinalRewardJSON(), ref reward_);
        completedLayer.SetActive(album.progress.isRewardClaimed);
        completedToWinTextLayer.SetActive(!album.progress.isRewardClaimed);
        InboxButton.Object.SetActive(cache.InboxMessageCount > 0);
        inboxRedDot.UpdateNum(cache.InboxMessageCount);
        Controller.CacheHelper.MarkCardsSeen(album.OwnedCards, CardSeenSourceKeys.Lobby);
    }

    private void RenderAlbumSetCards(AlbumPlayerInfo album, AlbumCacheModel cache, bool runs)
    {
        Views.ShowEach(album.pageProgress.Index(), cards_, (place, card) =>
        {
            var (i, (id, page)) = place;
            // A page without a cache entry counts as never looked at: with 3 points its bar runs
            // from 0 to 3.
            var shown = cache.AlbumProgressData.GetValueOrDefault(id)?.CachedPoints ?? 0;
            card.InitialiseCard(id, page.progress, shown, runs, Controller.GetNewCardCount(id), () => OnAlbumSetCardClicked(id, page.progress, i + 1));
            if (runs && shown != page.progress.currentPoints) Controller.CacheHelper.UpdateAlbumSetProgressCache(id, page.progress.currentPoints);
        }, () => Views.Copy(SetCard, Sets.Object));
        Sets.Arrange();
    }

    private static void OnAlbumSetCardClicked(string albumSetId, TrackProgressData progress, int number)
    {
        // The claimed state is tested first, then the waiting reward; any other page reports its
        // progress, such as "set_3_9". The number is the page's place in the album, counted from
        // one.
        AlbumController.Count("button", "set_click", "main_screen",
            progress.isRewardClaimed ? "set_collected" : progress.hasUnclaimedReward ? "set_completed" : $"set_{progress.currentPoints}_{progress.totalPoints}",
            number);
        SoundManager.Instance.PlayClickSound();
        AlbumController.SpawnAlbumSetPopup(albumSetId);
    }

    private void OnInfoBtnClicked()
    {
        SoundManager.Instance.PlayClickSound();
        AlbumController.Count("button", "info", "main_screen", count: Controller.CacheHelper.GetCache().InboxMessageCount);
        AlbumController.SpawnAlbumInfoPopup();
    }

    private void onInboxClick()
    {
        SoundManager.Instance.PlayClickSound();
        AlbumController.Count("button", "inbox", "main_screen", count: Controller.CacheHelper.GetCache().InboxMessageCount);
        Controller.SpawnAlbumInboxPopup();
        Refresh();
    }

    private void ClosePopup()
    {
        SoundManager.Instance.PlayClickSound();
        AlbumController.Count("button", "back", "main_screen");
        Hide();
    }
}
