using Vantor;

namespace Duzu;

/// <summary>Shows whoever has tokens to begin with how it goes: they get them, and one piece goes at once.</summary>
public sealed class PuzzleFtueHandler(PuzzlePopup puzzlePopup)
{
    private readonly PuzzleFtueView view_ = Views.Create("Widgets/PuzzleFtueView", puzzlePopup.FtueLayerParent).GetComponent<PuzzleFtueView>()!;
    /// <summary>It waits for the player.</summary>
    private bool isPlaying_;

    private static PuzzleCacheHelper Kept => PuzzleController.Instance.PuzzleCacheHelper;

    /// <summary>Goes on where the player has left it.</summary>
    public void OnPuzzlePopupRefresh(PuzzlePopupViewModel viewModel)
    {
        view_.Object.SetActive(viewModel.ftueStatus != FtueStatus.Completed);
        if (viewModel.ftueStatus == FtueStatus.Completed || isPlaying_) return;
        isPlaying_ = true;
        Log.Watch(Play(viewModel));
    }

    private async Task Play(PuzzlePopupViewModel viewModel)
    {
        puzzlePopup.SetPopupIntractable(false);
        try
        {
            if (viewModel.ftueStatus == FtueStatus.NotStarted)
            {
                await view_.ShowPuzzleInfoPopupAfterDelay();
                if (!await view_.PlayTokenCollection(viewModel.freeToken)) return;
                Kept.SaveFtueStatus(FtueStatus.InProgress);
                await view_.PlayTokenFly(puzzlePopup.Board.TokenCountCard);
                puzzlePopup.Board.RefreshTokenCount();
            }
            // The lobby can have come in between.
            if (!puzzlePopup.IsRunning || puzzlePopup.Board.GetPuzzlePieces(viewModel.ftuePieceId) is not { } piece || !await view_.PlayPieceReveal(piece)) return;
            // Without a connection it's shown another time.
            if (!await PuzzleController.Instance.RevealFtuePiece()) return;
            Kept.SaveFtueStatus(FtueStatus.Completed);
            await view_.PlayFtueClosure();
        }
        finally
        {
            isPlaying_ = false;
            if (view_.Exists()) view_.Object.SetActive(false);
            if (puzzlePopup.Exists()) puzzlePopup.SetPopupIntractable(true);
        }
    }
}

/// <summary>What the tutorial shows, one thing after the other. Each answers false when the popup has closed meanwhile.</summary>
public sealed class PuzzleFtueView : Component
{
    private const float InfoPopupShowDelay = .3f, TokenHoldDuration = .2f, TokenMoveDuration = 1;

    [Bound] private SceneObject tokenCollectionSequence = null!;
    [Bound] private Label freeTokenText = null!;
    [Bound] private Button tokenCollectButton = null!;
    [Bound] private Picture tokenIcon = null!, tokenFlyIcon = null!;
    [Bound] private FtueGenericSequence pieceRevealSequence = null!, closureSequence = null!;

    private TaskCompletionSource<bool> step_ = new();

    protected override void OnCreated()
    {
        tokenCollectButton.Clicked += () =>
        {
            SoundManager.Instance.PlayClickSound();
            step_.TrySetResult(true);
        };
        pieceRevealSequence.SequenceCompleted += () => step_.TrySetResult(true);
        closureSequence.SequenceCompleted += () => step_.TrySetResult(true);
    }

    protected override void OnEnabled() => Rest();
    protected override void OnDisabled() => step_.TrySetResult(false);

    private void Rest()
    {
        foreach (var part in new[] { tokenCollectionSequence, tokenFlyIcon.Object }) part.SetActive(false);
    }

    private Task<bool> Next()
    {
        step_.TrySetResult(false);
        step_ = new();
        return step_.Task;
    }

    public async Task ShowPuzzleInfoPopupAfterDelay()
    {
        await Tween.Call(InfoPopupShowDelay, static () => { }).RealTime().Target(this);
        if (!IsRunning) return;
        var closed = Next();
        PuzzleViewManager.ShowPuzzleInfoPopup(() => step_.TrySetResult(true));
        await closed;
    }

    /// <summary>The first tokens are handed over.</summary>
    public async Task<bool> PlayTokenCollection(int freeToken)
    {
        if (!IsRunning) return false;
        freeTokenText.Text = $"{freeToken}";
        tokenCollectionSequence.SetActive(true);
        return await Next();
    }

    /// <summary>They fly to where the others will come, too.</summary>
    public async Task PlayTokenFly(Frame tokenMoveFinalPos)
    {
        var flight = TransitionHandler.MoveAndResizeObject(tokenFlyIcon.Frame, tokenIcon.Frame, tokenMoveFinalPos, TokenMoveDuration, TokenHoldDuration);
        tokenCollectionSequence.SetActive(false);
        await flight;
        if (this.Exists()) Rest();
    }

    /// <summary>Points at a piece until the player taps it.</summary>
    public Task<bool> PlayPieceReveal(SceneObject ftuePieceObject) => Play(pieceRevealSequence, ftuePieceObject.Name);

    public Task<bool> PlayFtueClosure() => Play(closureSequence, "");

    private Task<bool> Play(FtueGenericSequence sequence, string lit)
    {
        if (!IsRunning) return Task.FromResult(false);
        sequence.Object.GetComponentInChildren<FtueSequenceItem>(true)!.Lights = lit;
        var done = Next();
        sequence.RestartSequence();
        return done;
    }
}
