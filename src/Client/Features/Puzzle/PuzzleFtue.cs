/*
 * Runs the puzzle tutorial as one asynchronous pass over a chain of steps. A popup refresh starts
 * the handler's pass, which plays the view's sequences in turn and saves the status between them,
 * so that a later refresh can resume. The view keeps one pending step at a time: a tap, a finished
 * sequence or a closed info popup answers it with true, while disabling the view or beginning
 * another step answers it with false. That false ends the pass early, except where its result is
 * ignored.
 */
using Vantor;

namespace Duzu;

/// <summary>What the tutorial shows.</summary>
public enum PuzzleFtueSequence { TokenCollection = 0, TokenFly = 1, PieceReveal = 2, FtueClosure = 3 }

/// <summary>Teaches players who begin with free tokens how puzzles work: they collect the tokens, and take away a first piece.</summary>
public sealed class PuzzleFtueHandler(PuzzlePopup _puzzlePopup)
{
    private readonly PuzzleFtueView _view = Views.Create("Widgets/PuzzleFtueView", _puzzlePopup.FtueLayerParent).GetComponent<PuzzleFtueView>()!;
    /// <summary>Whether the lesson is running.</summary>
    private bool isPlaying_;

    private static PuzzleCacheHelper Kept => PuzzleController.Instance.PuzzleCacheHelper;

    /// <summary>Goes on with the lesson where the player has left it.</summary>
    public void OnPuzzlePopupRefresh(PuzzlePopupViewModel viewModel)
    {
        _view.Object.SetActive(viewModel.ftueStatus != FtueStatus.Completed);
        // A refresh during the lesson must not start a second pass, because its first step would
        // answer the running one's with false.
        if (viewModel.ftueStatus == FtueStatus.Completed || isPlaying_) return;
        // Set before the call, since Play runs synchronously up to its first unfinished await.
        isPlaying_ = true;
        Log.Watch(Play(viewModel));
    }

    private async Task Play(PuzzlePopupViewModel viewModel)
    {
        _puzzlePopup.SetPopupIntractable(false);
        try
        {
            // With InProgress the tokens are already collected, so the lesson goes straight to the
            // piece.
            if (viewModel.ftueStatus == FtueStatus.NotStarted)
            {
                _view.Init(viewModel.freeToken, _puzzlePopup.Board.TokenCountCard);
                await _view.ShowPuzzleInfoPopupAfterDelay();
                // Leaving here keeps NotStarted, so the next refresh begins again with the info
                // popup.
                if (!await _view.PlaySequence(PuzzleFtueSequence.TokenCollection)) return;
                // Saved before the flight: a player who leaves while the tokens fly resumes at the
                // piece and doesn't collect twice.
                Kept.SaveFtueStatus(FtueStatus.InProgress);
                await _view.PlaySequence(PuzzleFtueSequence.TokenFly);
                _puzzlePopup.RefreshTokenCount();
            }
            // The lobby can have come in between.
            if (!_puzzlePopup.IsRunning || _puzzlePopup.GetFtuePieceObject(viewModel.ftuePieceId) is not { } piece) return;
            _view.SetFtuePieceObject(piece);
            if (!await _view.PlaySequence(PuzzleFtueSequence.PieceReveal)) return;
            // Without a connection it's shown another time.
            if (!await PuzzleController.Instance.RevealFtuePiece()) return;
            // Saved only once the piece is revealed, but ahead of the closing sequence, so closing
            // the popup during that doesn't bring the lesson back.
            Kept.SaveFtueStatus(FtueStatus.Completed);
            await _view.PlaySequence(PuzzleFtueSequence.FtueClosure);
        }
        finally
        {
            // Runs on early returns and exceptions too; otherwise later refreshes couldn't resume.
            // The view or popup may be destroyed by now, hence the checks below.
            isPlaying_ = false;
            if (_view.Exists()) _view.Object.SetActive(false);
            if (_puzzlePopup.Exists()) _puzzlePopup.SetPopupIntractable(true);
        }
    }
}

/// <summary>Shows the tutorial's steps, one after the other.</summary>
public sealed class PuzzleFtueView : Component
{
    private const float InfoPopupShowDelay = .3f, TokenHoldDuration = .2f, TokenMoveDuration = 1;

    [Bound] private SceneObject tokenCollectionSequence = null!;
    [Bound] private Label freeTokenText = null!, gamePlayInfoText = null!;
    [Bound] private Button tokenCollectButton = null!;
    [Bound] private Picture tokenIcon = null!, tokenFlyIcon = null!;
    [Bound] private FtueGenericSequence pieceRevealSequence = null!, closureSequence = null!;

    /// <summary>
    /// The step being awaited. Handlers read this field when they fire, so a single subscription
    /// serves whichever step is current.
    /// </summary>
    private TaskCompletionSource<bool> step_ = new();
    private Frame tokenMoveFinaPos = null!;

    protected override void OnCreated()
    {
        tokenCollectButton.Clicked += OnTokenCollectButton;
        pieceRevealSequence.SequenceCompleted += () => step_.TrySetResult(true);
        closureSequence.SequenceCompleted += () => step_.TrySetResult(true);
    }

    private void OnTokenCollectButton()
    {
        SoundManager.Instance.PlayClickSound();
        step_.TrySetResult(true);
    }

    protected override void OnEnabled()
    {
        Rest();
        gamePlayInfoText.UpdateTokenAndRefresh(PuzzleController.InfoToken);
    }

    /// <summary>
    /// Releases a waiting pass, which would otherwise hang and never reach its cleanup.
    /// </summary>
    protected override void OnDisabled() => step_.TrySetResult(false);

    private void Rest()
    {
        foreach (var part in new[] { tokenCollectionSequence, tokenFlyIcon.Object }) part.SetActive(false);
    }

    private Task<bool> Next()
    {
        // Whoever still awaits the old step gets false before it is replaced; if already answered,
        // this does nothing.
        step_.TrySetResult(false);
        step_ = new();
        return step_.Task;
    }

    public async Task ShowPuzzleInfoPopupAfterDelay()
    {
        await Tween.Call(InfoPopupShowDelay, static () => { }).RealTime().Target(this);
        if (!IsRunning) return;
        // Begun before the popup is shown, so that its closing answers this step and not the
        // previous one.
        var closed = Next();
        PuzzleViewManager.ShowPuzzleInfoPopup(() => step_.TrySetResult(true));
        await closed;
    }

    /// <param name="freeToken">The number of tokens that everybody begins with.</param>
    /// <param name="tokenMoveFinalPos">The place in the popup that counts the tokens, where these fly to.</param>
    public void Init(int freeToken, Frame tokenMoveFinalPos) => (freeTokenText.Text, tokenMoveFinaPos) = ($"{freeToken}", tokenMoveFinalPos);

    /// <summary>Sets the piece at which the hand points until the player taps it.</summary>
    public void SetFtuePieceObject(SceneObject piece) => pieceRevealSequence.Object.GetComponentInChildren<FtueSequenceItem>(true)!.Lights = piece.Name;

    /// <returns>False when the popup has closed meanwhile.</returns>
    public async Task<bool> PlaySequence(PuzzleFtueSequence sequence)
    {
        if (!IsRunning) return false;
        if (sequence == PuzzleFtueSequence.TokenFly)
        {
            // The flight ends by itself and needs no step; the result only says whether the view
            // still exists.
            await FlyToken();
            return this.Exists();
        }
        var done = Next();
        if (sequence == PuzzleFtueSequence.TokenCollection) tokenCollectionSequence.SetActive(true);
        else (sequence == PuzzleFtueSequence.PieceReveal ? pieceRevealSequence : closureSequence).RestartSequence();
        return await done;
    }

    private async Task FlyToken()
    {
        var flight = TransitionHandler.MoveAndResizeObject(tokenFlyIcon.Frame, tokenIcon.Frame, tokenMoveFinaPos, TokenMoveDuration, TokenHoldDuration);
        tokenCollectionSequence.SetActive(false);
        await flight;
        // Hides the flying icon again, unless the view was destroyed on the way.
        if (this.Exists()) Rest();
    }
}
