using System.Numerics;

namespace Duzu;

/// <summary>The album: its pages, how full it is, and what it brings.</summary>
public sealed class AlbumPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Margin = 48, Gap = 24, timePerProgressUnit = .05f, UntilReward = 1, LargestCard = 1.15f;

    [Bound] private Label EventName = null!, eventProgressionText = null!;
    [Bound] private ScheduleTimerUI timerUIObject = null!;
    [Bound] private Picture eventMainThemeBg = null!;
    [Bound] private Shape bottomLayerBg = null!, ThemeFade = null!;
    [Bound] private ProgressBar _slider = null!;
    [Bound] private RewardCards finalReward = null!;
    [Bound] private SceneObject completedLayer = null!, completedToWinTextLayer = null!;
    [Bound] private Button InboxButton = null!;
    [Bound] private ReddotNotif inboxRedDot = null!;
    [Bound] private AlbumSetCard SetCard = null!;
    [Bound] private Frame eventNameContainer = null!, Watch = null!, Way = null!, Tray = null!, Sets = null!, InfoButton = null!;

    private readonly List<AlbumSetCard> cards_ = [];
    private int offered_;
    private string statistics_ = "";

    private static AlbumController Controller => AlbumController.Instance;

    protected override void OnCreated() => finalReward.OnRewardClick += static () => AlbumController.Count("button", "rewards_preview", "main_screen");

    public void OnPopupEnable()
    {
        Follow(Controller.Changed, Refresh);
        statistics_ = $"{Controller.getAlbumData().getCompletedSetCount()}_{Controller.getAlbumData().getCollectedStickerCount()}";
        AlbumController.Count("popup", "show", "main_screen", statistics_);
        timerUIObject.UpdateSchedule(Controller.GetStateModel(), Hide);
        var fresh = Controller.getAlbumData().progress.currentPoints - Controller.CacheHelper.GetCache().eventProgressData.CachedPoints;
        Show(runs: false);
        // A page may open above it at once.
        this.WaitForFrameToEnd(Refresh);
        if (finalReward.Show(TokkaraPassReward.DeserializeBulk(Controller.Config.GetFinalRewardJSON()))) finalReward.Deal();
        offered_ = 0;
        Controller.albumAssetData.Prepare(Controller.getAlbumData().OwnedCards);
        // The bar runs first.
        Schedule(OfferReward, UntilReward + Math.Max(0, fresh) * timePerProgressUnit, UntilReward);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        // Its time may be over while the player looks at a page.
        foreach (var above in new[] { POPUPS.ALBUM_STICKER_PREVIEW_POPUP, POPUPS.ALBUM_SET_POPUP }) PopupController.Instance.HidePopup(above);
        AlbumController.Count("popup", "hide", "main_screen", statistics_);
    }

    /// <summary>One after the other, as soon as nothing else is to be seen. Who doesn't want them now isn't asked again.</summary>
    private void OfferReward()
    {
        if (offered_ == Controller.PendingRewardCount || !PopupController.Instance.IsOnTop(Object) || DuzuRewardController.Instance.IsShowing) return;
        offered_ = Controller.PendingRewardCount;
        Controller.AlbumSetRewardTrigger();
    }

    public void Refresh() => Show(runs: PopupController.Instance.IsOnTop(Object));

    /// <param name="runs">The bars: behind something else they wait for the player.</param>
    private void Show(bool runs)
    {
        if (!IsRunning) return;
        var (album, cache) = (Controller.getAlbumData(), Controller.CacheHelper.GetCache());
        EventName.UpdateTokenAndRefresh(Controller.albumAssetData.EventNameToken);
        if (Controller.albumAssetData.MainEventBgColor is { } colour) (bottomLayerBg.Color, ThemeFade.Fill) = (colour, [colour.WithAlpha(0), colour]);
        RenderAlbumSetCards(album, cache, runs);
        var shown = cache.eventProgressData.CachedPoints;
        AlbumSetCard.ShowProgress(_slider, eventProgressionText, album.progress, shown, timePerProgressUnit, runs);
        if (runs && shown != album.progress.currentPoints) Controller.CacheHelper.UpdateFinalProgressCache(album.progress.currentPoints);
        completedLayer.SetActive(album.progress.isRewardClaimed);
        completedToWinTextLayer.SetActive(!album.progress.isRewardClaimed);
        InboxButton.Object.SetActive(cache.InboxMessageCount > 0);
        inboxRedDot.UpdateNum(cache.InboxMessageCount);
        Arrange();
        Controller.CacheHelper.MarkCardsSeen(album.OwnedCards, CardSeenSourceKeys.Lobby);
    }

    private void RenderAlbumSetCards(AlbumPlayerInfo album, AlbumCacheModel cache, bool runs)
    {
        while (cards_.Count < album.pageProgress.Count) cards_.Add(Views.Copy(SetCard, Sets.Object));
        foreach (var (i, (id, page)) in album.pageProgress.Index())
        {
            var (card, number, shown) = (cards_[i], i + 1, cache.AlbumProgressData.GetValueOrDefault(id)?.CachedPoints ?? 0);
            card.InitialiseCard(id, page.progress, shown, runs, Controller.GetNewCardCount(id), () => OnAlbumSetCardClicked(id, page.progress, number));
            if (runs && shown != page.progress.currentPoints) Controller.CacheHelper.UpdateAlbumSetProgressCache(id, page.progress.currentPoints);
        }
    }

    private static void OnAlbumSetCardClicked(string albumSetId, TrackProgressData progress, int number)
    {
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

    protected override void OnRectChanged() => Arrange();

    // Upright all stands below each other; in a broad window the pages stand beside what they bring.
    private void Arrange()
    {
        var (width, height) = (Frame.Width, Frame.Height);
        if (PopupLayer.IsBroad(Frame.Size))
        {
            const float side = 600;
            eventMainThemeBg.Frame.Size = Math.Max(width, height * 16 / 9) * new Vector2(1, 9 / 16f);
            eventNameContainer.Put(Margin + 130, 48, side - 130, 144);
            Watch.Put(Margin, 214, side - 144, 76);
            InfoButton.Put(Margin + side - 120, 186, 120, 132);
            InboxButton.Frame.Put(Margin + side - 120, 312 + 12, 120, 132);
            Way.Put(Margin, 312, side, height - 312 - 36);
            Tray.Put(Margin + side + Gap, 48, width - side - Gap - 2 * Margin, height - 48 - 36);
        }
        else
        {
            var (left, inner) = ((width - Stage.CanvasWidth) / 2 + Margin, Stage.CanvasWidth - 2 * Margin);
            eventMainThemeBg.Frame.Size = new(1280, 720);
            InfoButton.Put(width - 32 - 120, 44, 120, 132);
            InboxButton.Frame.Put(width - 32 - 120 - 144, 44, 120, 132);
            eventNameContainer.Put(left + inner / 2 - 360, 204, 720, 144);
            Watch.Put(left + inner / 2 - 200, 356, 400, 76);
            Way.Put(left, 456, inner, 470);
            Tray.Put(left, 926 + Gap, inner, height - 56 - 926 - Gap);
        }
        var homes = CardRows.Arrange(cards_.Count, Sets.Size, SetCard.Frame.Size, LargestCard);
        for (var i = 0; i < cards_.Count; i++) (cards_[i].Frame.AnchoredPosition, cards_[i].Frame.Scale) = (homes[i].Place, new Vector2(homes[i].Scale));
    }
}
