using System.Numerics;
using Vantor;

namespace Duzu;

/// <summary>Shows the picture in play or, at the press of a button, all pictures of the event. When all are whole, that is celebrated here.</summary>
public sealed class PuzzlePopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float SlideDuration = .5f, SlideOvershoot = 12, LargestTray = 1294, AroundTray = 1086, AroundRewards = 714;

    [Bound] private Label EventName = null!;
    [Bound] private BaseEventModule _baseEventModule = null!;
    [Bound] private PuzzleContainer _puzzleContainer = null!;
    [Bound] private AllPuzzleContainer _allPuzzleContainer = null!;
    [Bound] private AllPuzzleCompletionView allPuzzleCompletionView = null!;
    [Bound] private Button allPuzzleButton = null!;
    /// <summary>Takes all taps while something else has to end first.</summary>
    [Bound] private SceneObject _blockCanvas = null!;
    [Bound] private SceneObject _puzzleFtueLayer = null!;
    [Bound] private Frame Tray = null!, BoardLayer = null!, Gallery = null!, InfoButton = null!;

    private PuzzlePopupViewModel _initParams = new();
    private PuzzleFtueHandler? _puzzleFtueHandler;
    private bool isGallery_;
    /// <summary>How many rewards waited when the popup last offered one. It doesn't offer them again until that number has changed.</summary>
    private int offered_;
    private string reward_ = "";

    private static PuzzleController Controller => PuzzleController.Instance;

    public PuzzleContainer Board => _puzzleContainer;
    /// <summary>The piece of the tutorial; null while it isn't on the board.</summary>
    public SceneObject? GetFtuePieceObject(string pieceId) => _puzzleContainer.GetPuzzlePieces(pieceId);
    public void RefreshTokenCount() => _puzzleContainer.RefreshTokenCount();
    public SceneObject FtueLayerParent => _puzzleFtueLayer;
    public bool IsInteractable => !_blockCanvas.ActiveSelf;

    protected override void OnCreated()
    {
        allPuzzleCompletionView.BindCollectButtonAction(Controller.TriggerFinalRewards);
        allPuzzleCompletionView.Rewards.Gone += GoOn;
    }

    public void GoOn()
    {
        SetPopupIntractable(true);
        Refresh();
    }

    public void OnPopupEnable()
    {
        _puzzleContainer.Object.SetActive(true);
        Follow(Controller.Changed, OnChanged);
        (isGallery_, offered_) = (false, 0);
        // Two pieces at once would cost more than there is.
        Stage.Pointers.SingleTouch.Acquire();
        SetPopupIntractable(true);
        ShowGreatPrize();
        Controller.Assets.PlayMusic(PuzzleAssets.PuzzleThemeSound, this);
        Refresh();
    }

    public void OnPopupDisable()
    {
        CancelAll();
        Stage.Pointers.SingleTouch.Release();
        Tweens.Kill(this);
        // A closed popup lives on unseen: neither its lesson nor its celebration goes on over the lobby.
        _puzzleContainer.Object.SetActive(false);
        PuzzleController.Count("button", "back", "puzzle_board");
    }

    private void ShowGreatPrize()
    {
        var reward = Controller.Config.GetFinalRewardJSON();
        reward_ = reward.ToString();
        _baseEventModule.Init(new()
        {
            scheduleData = Controller.GetStateModel(), closeAction = Hide, rewards = reward,
            onRewardClick = static () => PuzzleController.OnRewardClick("grand_reward_preview"),
        });
    }

    /// <summary>Shows the event anew, unless something is on its way that shows it by itself.</summary>
    private void OnChanged()
    {
        if (!IsInteractable) return;
        if (reward_ != Controller.Config.GetFinalRewardJSON().ToString()) ShowGreatPrize();
        Refresh();
    }

    public void Refresh()
    {
        if (!IsRunning) return;
        _initParams = Controller.BuildPuzzlePopupViewData();
        EventName.UpdateTokenAndRefresh(Controller.Assets.EventNameToken);
        _baseEventModule.Refresh(new(_initParams.CompletedCount, _initParams.puzzles.Count),
            _initParams.isAllPuzzlesCompleted && !Controller.HasPendingFinalReward());
        allPuzzleCompletionView.Object.SetActive(false);
        _puzzleContainer.RewardPanel.Object.SetActive(true);
        InfoButton.Object.SetActive(true);
        _puzzleContainer.Init(_initParams);
        isGallery_ |= _initParams.isAllPuzzlesCompleted;
        ShowFace();
        _puzzleContainer.BringRewardsBack();
        if (_initParams.ftueStatus != FtueStatus.Completed) _puzzleFtueHandler ??= new(this);
        _puzzleFtueHandler?.OnPuzzlePopupRefresh(_initParams);
        var waiting = Controller.PendingPageRewardCount;
        if (waiting == 0 && Controller.HasPendingFinalReward()) TriggerFinalRewardsFlow();
        else if (waiting > 0 && waiting != offered_) Schedule(() => Log.Watch(Controller.CheckAndShowPageRewardFlow(shouldTransitionAfterReward: false)), 0);
        offered_ = waiting;
    }

    private void ShowFace()
    {
        // The last turn may have left one of them beside the popup.
        foreach (var face in new[] { BoardLayer, Gallery })
        {
            Tweens.Kill(face);
            face.AnchoredPosition = face.AnchoredPosition with { X = 0 };
        }
        _allPuzzleContainer.Init(_initParams.puzzles, OnPuzzleCardClick);
        BoardLayer.Object.SetActive(!isGallery_);
        Gallery.Object.SetActive(isGallery_);
        _puzzleContainer.RenderPuzzleRewards(isForAll: isGallery_);
        _puzzleContainer.SetRedDotState(!isGallery_ && Controller.PuzzleCacheHelper.HasAnyUnseenCompletedPuzzle(_initParams.puzzles));
        allPuzzleButton.Object.SetActive(!_initParams.isAllPuzzlesCompleted);
        allPuzzleButton.Label!.UpdateTokenAndRefresh(isGallery_ ? "PUZZLE_TO_BOARD" : "PUZZLE_ALL");
        Arrange();
    }

    private void TriggerFinalRewardsFlow()
    {
        PuzzleController.Count("popup", "show", "reward_collect_grand");
        // The celebration lets the rewards come down from this panel's place.
        _puzzleContainer.RewardPanel.Object.SetActive(false);
        InfoButton.Object.SetActive(false);
        allPuzzleCompletionView.StartRewardsFlow(_initParams.finalRewards);
    }

    public void SetPopupIntractable(bool isIntractable)
    {
        _blockCanvas.SetActive(!isIntractable);
        // The bubble with the great prize lies above what takes the taps.
        if (!isIntractable) _baseEventModule.HideRewards();
    }

    /// <summary>Shows how a piece that was paid for is lifted, if its picture is in view.</summary>
    public Task RevealPieceResponse(string pageId, string pieceId, bool isPuzzleCompleted)
    {
        RefreshTokenCount();
        return _initParams.currentPuzzle?.pageId == pageId && !isGallery_
            ? _puzzleContainer.RevealPieceResponse(pieceId, isPuzzleCompleted)
            : Task.CompletedTask;
    }

    public void ShowInsufficientTokenTooltip()
    {
        _puzzleContainer.HighLightTokenCountContainer();
        Tooltip.Show(_puzzleContainer.TokenCountCard.Object, "PLAY_MORE_TO_EARN_TOKEN");
    }

    private void OnPuzzleCardClick(PuzzleModel puzzle, int displayNumber)
    {
        SoundManager.Instance.PlayClickSound();
        PuzzleController.Count("button", "puzzle_click", "puzzles_gallery", $"puzzle_{puzzle.State}", displayNumber);
        if (puzzle.State == PuzzleState.InProgress) Turn();
        else if (puzzle.State == PuzzleState.Completed)
        {
            Controller.PuzzleCacheHelper.MarkPuzzleSeen(puzzle.PageId);
            ShowFace();
            PuzzleViewManager.ShowPuzzleCompletedPopup(puzzle.AssetId, displayNumber);
        }
        else Toast.Show("UNLOCK_PREVIOUS_PUZZLE_TOKEN");
    }

    private void OnAllPuzzleButtonClick()
    {
        SoundManager.Instance.PlayClickSound();
        if (!isGallery_)
        {
            PuzzleController.Count("button", "all_puzzle", "puzzle_board");
            PuzzleController.Count("popup", "show", "puzzles_gallery",
                $"{_initParams.GetDisplayedTokenCount(_initParams.ftueStatus)}_{_initParams.CompletedCount}");
        }
        Turn();
    }

    /// <summary>Turns from the picture in play to all of them, and back.</summary>
    private void Turn()
    {
        isGallery_ = !isGallery_;
        ShowFace();
        if (isGallery_) _allPuzzleContainer.BringToFocus();
        var (from, to) = isGallery_ ? (BoardLayer, Gallery) : (Gallery, BoardLayer);
        TransitionHandler.SlideTwoObjectHorizontal(from, to, moveLeftToRight: isGallery_, SlideDuration, fade: true, SlideOvershoot);
    }

    private void OnInfoPressed()
    {
        SoundManager.Instance.PlayClickSound();
        PuzzleController.Count("button", "how_to_play", "puzzle_board");
        PuzzleViewManager.ShowPuzzleInfoPopup();
    }

    private void OnBackPressed()
    {
        SoundManager.Instance.PlayClickSound();
        Hide();
    }

    protected override void OnRectChanged() => Arrange();

    /// <summary>Gives the picture its room. In an upright window, the rewards get a part of it.</summary>
    private void Arrange()
    {
        if (!PopupLayer.IsBroad(Frame.Size))
        {
            Tray.Height = Math.Min(LargestTray, Frame.Height - AroundTray);
            _puzzleContainer.TokenCountCard.Height = _puzzleContainer.RewardPanel.Height = Frame.Height - AroundRewards - Tray.Height;
        }
        _puzzleContainer.Arrange(BoardLayer.Size - new Vector2(0, 90));
    }
}

/// <summary>A whole picture, to look at.</summary>
public sealed class PuzzleCompletedPopup : PopupBase
{
    [Bound] private Label puzzleNames = null!;
    [Bound] private Picture PuzzleImage = null!;

    public void Init(int displayNumber, string puzzleImageSpriteName)
    {
        puzzleNames.UpdateTokenAndRefresh("PUZZLE_NUM_TOKEN", ("num", $"{displayNumber}"));
        PuzzleImage.Image = PuzzleController.Instance.Assets.GetSprite(puzzleImageSpriteName);
    }
}

/// <summary>Explains how puzzles work.</summary>
public sealed class PuzzleInfoPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private Label gamePlayInfoText = null!;

    /// <summary>Shows what brings tokens: it may be another thing in each event.</summary>
    public void OnPopupEnable() => gamePlayInfoText.UpdateTokenAndRefresh(PuzzleController.InfoToken);

    public void OnPopupDisable() => PuzzleController.Count("button", "close", "how_to_play");
}
