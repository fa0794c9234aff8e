/*
 * Shows the album that AlbumController holds and fills itself anew whenever that controller raises
 * Changed. Opening subscribes, draws everything once and starts two timers, one for the countdown
 * and one that offers ready rewards; closing cancels both and unsubscribes. Refresh reads the
 * album, makes the page cards and ends with Arrange, which also runs alone when the window changes
 * its size. A swap gives the server's answer to the controller, and the screen follows through
 * Changed.
 */
using System.Numerics;

namespace Duzu;

/// <summary>The album: its pages, how full it is, and what it brings.</summary>
public sealed class AlbumPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Margin = 48, Gap = 24, TimePerProgressUnit = .05f, UntilReward = 1, LargestCard = 1.15f;

    [Bound] private Label EventName = null!, EventTimer = null!, EventProgressionText = null!, SwapText = null!;
    [Bound] private Picture EventMainThemeBg = null!, SwapPack = null!;
    [Bound] private ProgressBar Slider = null!;
    [Bound] private RewardCards FinalReward = null!;
    [Bound] private SceneObject CompletedLayer = null!, CompletedToWinText = null!;
    [Bound] private AlbumSetCard SetCard = null!;
    [Bound] private Button SwapButton = null!;
    [Bound] private Frame Plate = null!, Watch = null!, Way = null!, Tray = null!, Sets = null!, InfoButton = null!;

    private readonly List<AlbumSetCard> cards_ = [];
    /// <summary>
    /// The ReadyCount for which rewards were last offered, not how many were offered in all.
    /// </summary>
    private int offered_;

    private static AlbumController Controller => AlbumController.Instance;

    public void OnPopupEnable()
    {
        Controller.Changed += Refresh;
        AlbumController.Count("popup", "show", "main_screen", $"{Controller.Album.pages.Count(page => page.IsCompleted)}_{Controller.Album.OwnedCards}");
        Refresh();
        if (FinalReward.Show(TokkaraPassReward.DeserializeBulk(Controller.Album.reward))) FinalReward.Deal();
        // Opening the popup again offers once more what was declined on the last visit.
        offered_ = 0;
        // Only stickers that the player owns are drawn ahead, in the background, so that opening a
        // page needn't wait for them.
        Controller.Assets.Prepare(Controller.Album.pages.SelectMany(page => page.CardIds.Where((_, i) => page.count[i] > 0)));
        Schedule(ShowTime, 0, 1);
        Schedule(OfferReward, UntilReward, UntilReward);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        // NullableInstance allows for the popup closing when there is no controller to unsubscribe
        // from.
        if (AlbumController.NullableInstance is { } controller) controller.Changed -= Refresh;
        AlbumController.Count("popup", "hide", "main_screen");
    }

    private void ShowTime()
    {
        // When the season ends while the popup is open, the next tick closes it.
        if (Controller.State != EventScheduleState.STARTED) Hide();
        else EventTimer.UpdateTokenAndRefresh("SEASON_TIME_LEFT", new Dictionary<string, string> { ["TIME"] = LobbyCard.TimeText(Controller.SecondsLeft) });
    }

    /// <summary>One after the other, as soon as nothing else is to be seen. Who doesn't want them now isn't asked again.</summary>
    private void OfferReward()
    {
        // With two ready, offered_ goes from 0 to 2 and a refusal leaves both equal, so it stays
        // quiet. Claiming one makes the count 1, which differs from 2, and the next is offered.
        // While another popup lies on top offered_ is left as it is, so the offer is only put off.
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
        // Cards are kept and refilled by position; copies are made only when there are more pages
        // than cards. TakeShownPoints returns the old count and stores the new one, so it must be
        // called once per refresh: with 3 seen and 5 owned it gives 3, and 5 the next time.
        foreach (var (i, page) in album.pages.Index())
            cards_[i].InitialiseCard(page, Controller.TakeShownPoints(page.id, page.OwnedCards), Controller.GetNewCards(page).Count(), () => OnAlbumSetCardClicked(page));
        // The empty id stands for the whole album, whose last seen count is kept apart from those
        // of the pages.
        AlbumSetCard.ShowProgress(Slider, EventProgressionText, Controller.TakeShownPoints("", album.OwnedCards), album.OwnedCards, album.TotalCards, TimePerProgressUnit);
        // What decides is whether the reward was collected: a full album with its reward still
        // waiting shows the text about winning.
        CompletedLayer.SetActive(album.hasCollected);
        CompletedToWinText.SetActive(!album.hasCollected);
        SwapPack.Art = Art.Pictures.Find("card-pack", album.packForStars) ?? "";
        SwapText.Text = $"{album.spareStars}/{album.starsForPack}";
        SwapButton.Interactable = album.spareStars >= album.starsForPack;
        Arrange();
    }

    private static void OnAlbumSetCardClicked(AlbumPage page)
    {
        // Collected is asked first, since such a page is normally complete too. An unfinished page
        // with 7 of 9 stickers is counted as "set_7_9"; rarity has one entry per sticker.
        AlbumController.Count("button", "set_click", "main_screen", page.hasCollected ? "set_collected" : page.IsCompleted ? "set_completed" : $"set_{page.OwnedCards}_{page.rarity.Length}");
        SoundManager.Instance.PlayClickSound();
        Controller.SpawnAlbumSetPopup(page.id);
    }

    /// <summary>For stickers that the player has twice there is another pack.</summary>
    private async Task OnSwapPressed(Button button)
    {
        // Counted before the call, so that the number is what the player had before the swap.
        AlbumController.Count("button", "swap", "main_screen", $"{Controller.Album.spareStars}");
        if (await Claim.Take<AlbumAnswer>(button, "/album/swap", closes: false) is { } answer) Controller.Take(answer.album);
        // Needed when the swap fails: then Changed isn't raised and no Refresh sets the button
        // from the stars.
        button.Interactable = Controller.Album.spareStars >= Controller.Album.starsForPack;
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
            // The 16:9 picture covers the whole window: 2400 x 1080 makes it 2400 x 1350, and 1440
            // x 1080 makes it 1920 x 1080.
            EventMainThemeBg.Frame.Size = Math.Max(width, height * 16 / 9) * new Vector2(1, 9 / 16f);
            Plate.Put(Margin + 130, 48, side - 130, 144);
            Watch.Put(Margin, 214, side - 144, 76);
            InfoButton.Put(Margin + side - 120, 186, 120, 132);
            Way.Put(Margin, 312, side, height - 312 - Gap - 150 - 36);
            SwapButton.Frame.Put(Margin, height - 36 - 150, side, 150);
            Tray.Put(Margin + side + Gap, 48, width - side - Gap - 2 * Margin, height - 48 - 36);
        }
        else
        {
            // The column keeps the canvas width and is centred, so a wider window only adds room
            // at both sides.
            var (left, inner) = ((width - Stage.CanvasWidth) / 2 + Margin, Stage.CanvasWidth - 2 * Margin);
            EventMainThemeBg.Frame.Size = new(1280, 720);
            InfoButton.Put(width - 32 - 120, 44, 120, 132);
            Plate.Put(left + inner / 2 - 360, 204, 720, 144);
            Watch.Put(left + inner / 2 - 200, 356, 400, 76);
            Way.Put(left, 456, inner, 330);
            var foot = height - 56 - 150;
            SwapButton.Frame.Put(left, foot, inner, 150);
            // The pages get what is left between the rewards, which end at 786, and the swap
            // button, with a gap on both sides. At a height of 1920 foot is 1714 and the tray
            // reaches from 810 to 1690.
            Tray.Put(left, 786 + Gap, inner, foot - Gap - 786 - Gap);
        }
        // Comes last because it reads the size of Sets, which the placing above can change.
        var homes = CardRows.Arrange(cards_.Count, Sets.Size, SetCard.Frame.Size, LargestCard);
        for (var i = 0; i < cards_.Count; i++) (cards_[i].Frame.AnchoredPosition, cards_[i].Frame.Scale) = (homes[i].Place, new Vector2(homes[i].Scale));
    }
}
