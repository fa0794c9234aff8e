using System.Numerics;

namespace Duzu;

/// <summary>The album: its pages, how full it is, and what it brings.</summary>
public sealed class AlbumPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Margin = 48, Gap = 24, TimePerProgressUnit = .05f, UntilReward = 1, LargestCard = 1.15f;

    [Bound] private Label EventName = null!, EventTimer = null!, EventProgressionText = null!;
    [Bound] private Picture EventMainThemeBg = null!;
    [Bound] private ProgressBar Slider = null!;
    [Bound] private RewardCards FinalReward = null!;
    [Bound] private SceneObject CompletedLayer = null!, CompletedToWinText = null!;
    [Bound] private AlbumSetCard SetCard = null!;
    [Bound] private Frame Plate = null!, Watch = null!, Way = null!, Tray = null!, Sets = null!, InfoButton = null!;

    private readonly List<AlbumSetCard> cards_ = [];
    private int offered_;

    private static AlbumController Controller => AlbumController.Instance;

    public void OnPopupEnable()
    {
        Controller.Changed += Refresh;
        AlbumController.Count("popup", "show", "main_screen", $"{Controller.Album.CompletedPages}_{Controller.Album.OwnedCards}");
        Refresh();
        if (FinalReward.Show(TokkaraPassReward.DeserializeBulk(Controller.Album.reward))) FinalReward.Deal();
        offered_ = 0;
        Controller.Assets.Prepare(Controller.Album.pages.SelectMany(page => page.CardIds.Where((_, i) => page.count[i] > 0)));
        Schedule(ShowTime, 0, 1);
        Schedule(OfferReward, UntilReward, UntilReward);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        Controller.Changed -= Refresh;
        AlbumController.Count("popup", "hide", "main_screen");
    }

    private void ShowTime()
    {
        if (!Controller.IsFeatureActive) Hide();
        else EventTimer.UpdateTokenAndRefresh("SEASON_TIME_LEFT", new Dictionary<string, string> { ["TIME"] = LobbyCard.TimeText(Controller.SecondsLeft) });
    }

    /// <summary>One after the other, as soon as nothing else is to be seen. Who doesn't want them now isn't asked again.</summary>
    private void OfferReward()
    {
        if (offered_ == Controller.ReadyCount || !PopupController.Instance.IsOnTop(Object)) return;
        offered_ = Controller.ReadyCount;
        Controller.AlbumSetRewardTrigger();
    }

    public void Refresh()
    {
        if (!IsRunning) return;
        var album = Controller.Album;
        EventName.UpdateTokenAndRefresh(Controller.Assets.EventNameToken);
        EventMainThemeBg.Image = Controller.Assets.GetSprite("scene");
        while (cards_.Count < album.pages.Length) cards_.Add(Views.Copy(SetCard, Sets.Object));
        foreach (var (i, page) in album.pages.Index())
            cards_[i].InitialiseCard(page, Controller.TakeShownPoints(page.id, page.OwnedCards), Controller.GetNewCards(page).Count(), () => OnAlbumSetCardClicked(page));
        AlbumSetCard.ShowProgress(Slider, EventProgressionText, Controller.TakeShownPoints("", album.OwnedCards), album.OwnedCards, album.TotalCards, TimePerProgressUnit);
        CompletedLayer.SetActive(album.hasCollected);
        CompletedToWinText.SetActive(!album.hasCollected);
        Arrange();
    }

    private static void OnAlbumSetCardClicked(AlbumPage page)
    {
        AlbumController.Count("button", "set_click", "main_screen", page.hasCollected ? "set_collected" : page.IsCompleted ? "set_completed" : $"set_{page.OwnedCards}_{page.CardIds.Length}");
        SoundManager.Instance.PlayClickSound();
        Controller.SpawnAlbumSetPopup(page.id);
    }

    private void OnInfoPressed()
    {
        SoundManager.Instance.PlayClickSound();
        AlbumController.Count("button", "info", "main_screen");
        AlbumInfoPopup.Show(0);
    }

    private void OnBackPressed()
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
            EventMainThemeBg.Frame.Size = Math.Max(width, height * 16 / 9) * new Vector2(1, 9 / 16f);
            Plate.Put(Margin + 130, 48, side - 130, 144);
            Watch.Put(Margin, 214, side - 144, 76);
            InfoButton.Put(Margin + side - 120, 186, 120, 132);
            Way.Put(Margin, 312, side, height - 312 - 36);
            Tray.Put(Margin + side + Gap, 48, width - side - Gap - 2 * Margin, height - 48 - 36);
        }
        else
        {
            var (left, inner) = ((width - Stage.CanvasWidth) / 2 + Margin, Stage.CanvasWidth - 2 * Margin);
            EventMainThemeBg.Frame.Size = new(1280, 720);
            InfoButton.Put(width - 32 - 120, 44, 120, 132);
            Plate.Put(left + inner / 2 - 360, 204, 720, 144);
            Watch.Put(left + inner / 2 - 200, 356, 400, 76);
            Way.Put(left, 456, inner, 330);
            Tray.Put(left, 786 + Gap, inner, height - 56 - 786 - Gap);
        }
        var homes = CardRows.Arrange(cards_.Count, Sets.Size, SetCard.Frame.Size, LargestCard);
        for (var i = 0; i < cards_.Count; i++) (cards_[i].Frame.AnchoredPosition, cards_[i].Frame.Scale) = (homes[i].Place, new Vector2(homes[i].Scale));
    }
}
