using System.Collections;
using System.Numerics;

namespace Duzu;

/// <summary>The picture in play, and behind it all the others.</summary>
public sealed class PuzzlePopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Margin = 48, Gap = 24, UntilReward = 1, Slide = .35f, Shake = 22, LargestCard = 1.3f;
    public const string TapHint = "puzzle_piece";

    [Bound] private Label EventName = null!, EventTimer = null!, TokenCount = null!, PuzzleName = null!, ProgressText = null!, RewardText = null!;
    [Bound] private PuzzleView Board = null!;
    [Bound] private PuzzleCard Card = null!;
    [Bound] private RewardCards Rewards = null!;
    [Bound] private Button AllPuzzleButton = null!;
    [Bound] private Badge RedDot = null!;
    [Bound] private Frame Sky = null!, Plate = null!, Watch = null!, Tokens = null!, Way = null!, Tray = null!, BoardLayer = null!, Gallery = null!, InfoButton = null!;

    private readonly List<PuzzleCard> cards_ = [];
    private bool isAsking_, isGallery_;
    private int offered_;
    private string rewardOf_ = "";

    private static PuzzleController Controller => PuzzleController.Instance;

    /// <summary>A whole picture stays until it has paid.</summary>
    private static PuzzlePage? Shown => Controller.NextReady ?? Controller.Event.Current;

    protected override void OnCreated() => Board.PieceTapped += piece => Log.Watch(Unlock(piece));

    public void OnPopupEnable()
    {
        Controller.Changed += Refresh;
        Controller.OnOpened();
        (isGallery_, offered_, rewardOf_) = (Shown == null, 0, "-");
        PuzzleController.Count("popup", "show", "puzzle_board", $"{Controller.Event.tokens}_{Controller.Event.CompletedPages}");
        Refresh();
        Schedule(ShowTime, 0, 1);
        Schedule(OfferReward, UntilReward, UntilReward);
        if (!ToolTipFtueHandler.IsCompleted(TapHint)) Explain();
    }

    public void OnPopupDisable()
    {
        CancelAll();
        StopAllRoutines();
        Controller.Changed -= Refresh;
        PuzzleController.Count("button", "back", "puzzle_board");
    }

    private void ShowTime()
    {
        if (!Controller.IsFeatureActive) Hide();
        else EventTimer.UpdateTokenAndRefresh("SEASON_TIME_LEFT", new Dictionary<string, string> { ["TIME"] = LobbyCard.TimeText(Controller.SecondsLeft) });
    }

    /// <summary>First how it goes, then where to begin.</summary>
    private void Explain()
    {
        Controller.SeeIntro();
        PuzzleInfoPopup.Show();
        StartRoutine(Point());

        IEnumerator Point()
        {
            yield return Wait.Seconds(UntilReward);
            yield return Wait.Until(() => PopupController.Instance.IsOnTop(Object));
            if (Board.FirstPiece is { } piece) ToolTipFtueHandler.ShowTooltipOnce(TapHint, piece, "PUZZLE_TAP_PIECE");
        }
    }

    /// <summary>One after the other, as soon as the picture has been seen. Who doesn't want it now isn't asked again.</summary>
    private void OfferReward()
    {
        if (offered_ == Controller.ReadyCount || Board.IsMoving || !PopupController.Instance.IsOnTop(Object)) return;
        offered_ = Controller.ReadyCount;
        Controller.OfferReward();
    }

    private void Refresh()
    {
        if (!IsRunning) return;
        var (info, page) = (Controller.Event, Shown);
        EventName.UpdateTokenAndRefresh(Controller.Assets.EventNameToken);
        TokenCount.Text = Utils.GetLocaleNumber(info.tokens);
        ProgressText.Text = $"{info.CompletedPages}/{info.pages.Length}";
        if (page != null)
        {
            Board.Show(page, Controller.Assets.GetSprite(page.assetId));
            PuzzleName.UpdateTokenAndRefresh(Controller.Assets.NameTokenOf(page));
        }
        ShowRewards(isGallery_ ? null : page);
        ShowGallery();
        Arrange();
        if (page == null && !isGallery_) Turn();
    }

    /// <param name="page">Null for all of them.</param>
    private void ShowRewards(PuzzlePage? page)
    {
        if (rewardOf_ == (page?.id ?? "")) return;
        rewardOf_ = page?.id ?? "";
        RewardText.UpdateTokenAndRefresh(page == null ? "PUZZLE_FOR_ALL" : "PUZZLE_FOR_THIS");
        if (Rewards.Show(TokkaraPassReward.DeserializeBulk(page?.reward ?? Controller.Event.reward))) Rewards.Deal();
    }

    private void ShowGallery()
    {
        var pages = Controller.Event.pages;
        while (cards_.Count < pages.Length) cards_.Add(Views.Copy(Card, Gallery.Object));
        foreach (var (i, page) in pages.Index()) cards_[i].Init(page, i + 1, page == Shown, () => OnPuzzleCardClick(page));
        RedDot.Count = isGallery_ ? 0 : pages.Count(Controller.IsNew);
        BoardLayer.Object.SetActive(!isGallery_);
        Gallery.Object.SetActive(isGallery_);
        AllPuzzleButton.Object.SetActive(!isGallery_ || Shown != null);
        AllPuzzleButton.Label!.UpdateTokenAndRefresh(isGallery_ ? "PUZZLE_TO_BOARD" : "PUZZLE_ALL");
    }

    private async Task Unlock(int piece)
    {
        if (isAsking_ || Board.IsMoving || Controller.Event.Current is not { } page || page != Shown) return;
        SoundManager.Instance.PlayClickSound();
        if (page.costs[piece] > Controller.Event.tokens)
        {
            PuzzleController.Count("button", "piece_tap_insufficient", "puzzle_board", $"{page.id}-{piece}");
            Tooltip.Show(Tokens.Object, "PLAY_MORE_TO_EARN_TOKEN");
            ShakeTokens();
            return;
        }
        ToolTipFtueHandler.MarkTooltipComplete(TapHint);
        isAsking_ = true;
        try { await Controller.UnlockCard(page, piece); }
        finally { isAsking_ = false; }
    }

    private void ShakeTokens()
    {
        Tweens.Kill(Tokens, complete: true);
        new Sequence().Append(Tokens.MoveBy(new(Shake, 0), .05f)).Append(Tokens.MoveBy(new(-2 * Shake, 0), .1f)).Append(Tokens.MoveBy(new(Shake, 0), .05f)).Target(Tokens);
    }

    private void OnPuzzleCardClick(PuzzlePage page)
    {
        SoundManager.Instance.PlayClickSound();
        PuzzleController.Count("button", "puzzle_click", "puzzles_gallery", page.id);
        if (page == Shown) Turn();
        else if (page.IsCompleted)
        {
            Controller.MarkPuzzleSeen(page);
            ShowGallery();
            PuzzleCompletedPopup.Show(page);
        }
        else Toast.Show("UNLOCK_PREVIOUS_PUZZLE_TOKEN");
    }

    private void OnAllPuzzlePressed()
    {
        SoundManager.Instance.PlayClickSound();
        PuzzleController.Count("button", "all_puzzle", "puzzle_board");
        Turn();
    }

    /// <summary>From the picture in play to all of them, and back.</summary>
    private void Turn()
    {
        isGallery_ = !isGallery_;
        ShowRewards(isGallery_ ? null : Shown);
        ShowGallery();
        Arrange();
        var face = isGallery_ ? Gallery : BoardLayer;
        Tweens.Kill(face, complete: true);
        face.MoveBy(new(isGallery_ ? 160 : -160, 0), 0);
        face.MoveBy(new(isGallery_ ? -160 : 160, 0), Slide).Ease(Ease.OutBack);
    }

    private void OnInfoPressed()
    {
        SoundManager.Instance.PlayClickSound();
        PuzzleController.Count("button", "how_to_play", "puzzle_board");
        PuzzleInfoPopup.Show();
    }

    private void OnBackPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
    }

    protected override void OnRectChanged() => Arrange();

    // Upright all stands below each other; in a broad window the picture stands beside what it brings.
    private void Arrange()
    {
        var (width, height) = (Frame.Width, Frame.Height);
        Sky.Size = Math.Max(width, height * 16 / 9) * new Vector2(1, 9 / 16f);
        if (PopupLayer.IsBroad(Frame.Size))
        {
            const float side = 600;
            Plate.Put(Margin + 130, 48, side - 130, 144);
            Watch.Put(Margin, 214, side - 144, 76);
            InfoButton.Put(Margin + side - 120, 186, 120, 132);
            Tokens.Put(Margin, 326, side, 116);
            Way.Put(Margin, 466, side, height - 466 - Gap - 150 - 36);
            AllPuzzleButton.Frame.Put(Margin, height - 36 - 150, side, 150);
            Tray.Put(Margin + side + Gap, 48, width - side - Gap - 2 * Margin, height - 48 - 36);
        }
        else
        {
            var (left, inner) = ((width - Stage.CanvasWidth) / 2 + Margin, Stage.CanvasWidth - 2 * Margin);
            var foot = height - 56 - 150;
            InfoButton.Put(width - 32 - 120, 44, 120, 132);
            Plate.Put(left + inner / 2 - 360, 204, 720, 144);
            Watch.Put(left + inner / 2 - 200, 356, 400, 76);
            Tray.Put(left, 460, inner, Math.Min(inner + 110, foot - 460 - 420));
            var below = 460 + Tray.Height + Gap;
            Tokens.Put(left, below, 400, foot - below - Gap);
            Way.Put(left + 400 + Gap, below, inner - 400 - Gap, foot - below - Gap);
            AllPuzzleButton.Frame.Put(left, foot, inner, 150);
        }
        var homes = CardRows.Arrange(cards_.Count, Gallery.Size, Card.Frame.Size, LargestCard);
        for (var i = 0; i < cards_.Count; i++) (cards_[i].Frame.AnchoredPosition, cards_[i].Frame.Scale) = (homes[i].Place, new Vector2(homes[i].Scale));
        // It's square, whatever room there is.
        var room = BoardLayer.Size - new Vector2(0, 90);
        Board.Frame.Scale = new(Math.Min(room.X, room.Y) / Board.Frame.Width);
    }
}

/// <summary>One puzzle among all of them.</summary>
public sealed class PuzzleCard : Component
{
    [Bound] private Picture CardImage = null!, StateIcon = null!;
    [Bound] private Label CardName = null!;
    [Bound] private SceneObject CompletedTick = null!;
    [Bound] private Badge RedDot = null!;
    private Action onCardClick_ = () => { };

    /// <param name="page">Which one.</param>
    /// <param name="number">Its place.</param>
    /// <param name="isInProgress">It's the one in play.</param>
    /// <param name="onCardClick">What a tap does.</param>
    public void Init(PuzzlePage page, int number, bool isInProgress, Action onCardClick)
    {
        onCardClick_ = onCardClick;
        var isWhole = page.IsCompleted && !isInProgress;
        CardImage.Object.SetActive(isWhole);
        if (isWhole) CardImage.Image = PuzzleController.Instance.Assets.GetSprite(page.assetId);
        StateIcon.Object.SetActive(!isWhole);
        StateIcon.Art = isInProgress ? "Art/puzzle" : "Art/lock";
        CardName.UpdateTokenAndRefresh("PUZZLE_NUM_TOKEN", new Dictionary<string, string> { ["NUM"] = $"{number}" });
        CompletedTick.SetActive(page.hasCollected);
        RedDot.Count = PuzzleController.Instance.IsNew(page) && isWhole ? 1 : 0;
        GetComponent<Looks>()!.Set("ready", isInProgress);
    }

    private void OnPressed() => onCardClick_();
}
