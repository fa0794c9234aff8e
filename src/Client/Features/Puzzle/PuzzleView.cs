/*
 * Lays a picture under a grid of pieces with a price card on each, and plays how a piece is
 * lifted. Init sets up the picture, the pieces and the cards, and fills a table from piece id to
 * card and piece; RevealPieceResponse and GetPuzzlePieces look things up there, so they find
 * nothing before Init. A tap on a card only raises onPuzzlePieceClick; the lifting starts when
 * RevealPieceResponse is called. The grey material is shared between Init, which sets it to full
 * grey, and ShowColours, which fades it out.
 */
using System.Numerics;

namespace Duzu;

/// <summary>One picture under its pieces. It's grey until the last one is gone.</summary>
public sealed class PuzzleView : Component
{
    private const float RevealTokenScaleDownDuration = .3f, RevealPieceScaleDownDuration = .4f, ColourReveal = .5f;
    private const string GreyEffectAmountProperty = "Amount";

    /// <summary>A picture to be uncovered.</summary>
    /// <param name="puzzleImageSpriteName">The picture's name in the bundle.</param>
    /// <param name="pieceStates">The state of each piece.</param>
    public sealed record PuzzleGridParams(string pageId, int rows, int columns, string puzzleImageSpriteName,
        IReadOnlyDictionary<string, PieceState> pieceStates);

    /// <param name="visualIndex">The piece's place, row by row.</param>
    public readonly record struct PieceState(int visualIndex, bool isRevealed, int tokenCost);

    [Bound] private Picture puzzleImage = null!;
    [Bound] private PuzzleCreator PuzzlePiecesLayer = null!;
    [Bound] private Frame PuzzleTokensLayer = null!;
    [Bound] private PuzzleTokenCard puzzleTokenCardTemplate = null!;

    /// <summary>
    /// Piece is null where the layer has no piece at that index; the card then works alone.
    /// </summary>
    private readonly Dictionary<string, (PuzzleTokenCard Card, Picture? Piece)> cardsById_ = [];
    private Material? _puzzleImageGreyMaterial;

    private static PuzzleAssets Assets => PuzzleController.Instance.Assets;

    /// <summary>A tap on a piece: the picture's id, and the piece's.</summary>
    public event Action<string, string>? onPuzzlePieceClick;

    public void Init(PuzzleGridParams grid)
    {
        // Ends a colour fade still running from the last picture, which would otherwise go on
        // setting the material of the new one.
        Tweens.Kill(this);
        puzzleImage.Image = Assets.GetSprite(grid.puzzleImageSpriteName);
        // Works on a copy, so that fading this picture doesn't change the loaded material for
        // others; 1 is full grey.
        puzzleImage.Material = _puzzleImageGreyMaterial = Materials.Load(Materials.Greyscale)!.Copy().Set(GreyEffectAmountProperty, 1f);
        // ShowColours hides the whole layer after the last piece, so it's switched on again for
        // the next picture.
        PuzzlePiecesLayer.Object.SetActive(true);
        PuzzleSetConfig? layout = null;
        if (Assets.PuzzleSets is { } sets && sets.TryGetGridLayoutConfig(grid.rows, grid.columns, out layout))
            PuzzlePiecesLayer.Initialize(layout, sets.seamOverlap, Assets.ArtOf);
        else
        {
            // Without a layout the old pieces go, but CreateGrid still lays out the cards with a
            // default one.
            PuzzlePiecesLayer.Clear();
            if (Assets.AssetBundleLoaded) TWLogger.Log($"PuzzleView: missing configuration for {grid.rows}x{grid.columns}");
        }
        CreateGrid(grid, layout ?? new());
    }

    private void CreateGrid(PuzzleGridParams grid, PuzzleSetConfig layout)
    {
        foreach (var (card, _) in cardsById_.Values) card.Object.Destroy();
        cardsById_.Clear();
        // At least 1 each way, so that an empty grid doesn't divide by zero.
        var cell = PuzzleTokensLayer.Size / new Vector2(Math.Max(1, grid.columns), Math.Max(1, grid.rows));
        foreach (var (id, state) in grid.pieceStates)
        {
            // Skips pieces outside the grid. With 0 columns this skips index 0 and up, so the
            // division below isn't reached.
            if (state.visualIndex >= grid.rows * grid.columns) continue;
            // With 3 columns, index 5 gives row 1, column 2.
            var (row, column) = (state.visualIndex / grid.columns, state.visualIndex % grid.columns);
            var (card, piece) = (Views.Copy(puzzleTokenCardTemplate, PuzzleTokensLayer.Object), PuzzlePiecesLayer.Pieces.ElementAtOrDefault(state.visualIndex));
            card.Object.Name = id;
            card.SetInteractionAreaSize(cell);
            card.SetContentScale(layout.tokenScale);
            card.SetAnimationScale(layout.animationScale);
            // Counts in cells from the middle of the grid, the top row having the largest Y. In 4
            // rows of 3, row 1 and column 2 give (1, 0.5) cells.
            card.Frame.AnchoredPosition = new Vector2(column - (grid.columns - 1) / 2f, (grid.rows - 1) / 2f - row) * cell;
            card.Init(() => onPuzzlePieceClick?.Invoke(grid.pageId, id), state.isRevealed, state.tokenCost);
            if (piece != null) card.BindTouchTarget(piece);
            piece?.Object.SetActive(!state.isRevealed);
            cardsById_[id] = (card, piece);
        }
    }

    /// <summary>Lifts a piece before the player's eyes; after the last one come the colours.</summary>
    public async Task RevealPieceResponse(string pieceId, bool isPuzzleCompleted)
    {
        // An id without a card ends at once, with neither sound nor colours.
        if (!cardsById_.TryGetValue(pieceId, out var shown)) return;
        Assets.PlaySound(PuzzleAssets.PuzzlePieceRevealSound);
        shown.Card.PlayAnimation();
        // The price shrinks first and the piece after it, .3 and .4 seconds; the last piece adds
        // .5 for the colours.
        await shown.Card.getContent().Scale(0, RevealTokenScaleDownDuration).Ease(Ease.InOutBack);
        if (shown.Piece is { } piece)
        {
            // Above its neighbours while it goes.
            piece.Object.MoveToFront();
            await piece.Frame.Scale(0, RevealPieceScaleDownDuration).Ease(Ease.InOutBack);
            // Init may have replaced the pieces during the wait, hence the check before touching
            // this one.
            if (piece.Exists()) piece.Object.SetActive(false);
        }
        if (isPuzzleCompleted && this.Exists()) await ShowColours();
    }

    private async Task ShowColours()
    {
        PuzzlePiecesLayer.Object.SetActive(false);
        // Runs from 1, grey, down to 0. Having this view as its target is what lets Init stop it.
        await Tween.Number(1f, 0f, ColourReveal, amount => puzzleImage.Material = _puzzleImageGreyMaterial!.Set(GreyEffectAmountProperty, amount))
            .Ease(Ease.InOutSine).Target(this);
        puzzleImage.Material = null;
    }

    /// <summary>The place of a piece.</summary>
    public SceneObject? GetPuzzlePieces(string pieceId) => cardsById_.TryGetValue(pieceId, out var shown) ? shown.Card.Object : null;
}

/// <summary>The price for lifting a piece. It lies above the piece, and takes its taps.</summary>
public sealed class PuzzleTokenCard : Component
{
    [Bound] private Frame contentContainer = null!;
    [Bound] private Label tokenCount = null!;
    [Bound] private ParticleEmitter revealAnimation = null!;
    private static readonly ColorBlock touchFeel_ = ColorBlock.Default with { Pressed = new(0xFFE0E0E0), FadeDuration = .08f };
    /// <summary>
    /// Does nothing until Init hands over the real action.
    /// </summary>
    private Action _onClickAction = static () => { };

    public Frame getContent() => contentContainer;

    public void Init(Action onClickAction, bool isRevealed, int tokens)
    {
        _onClickAction = onClickAction;
        UpdateToken(tokens);
        UpdateRevealStatus(isRevealed);
    }

    /// <summary>
    /// A revealed piece's card is switched off as a whole, so it takes no taps either.
    /// </summary>
    private void UpdateRevealStatus(bool isRevealed) => Object.SetActive(!isRevealed);

    private void UpdateToken(int tokens) => tokenCount.Text = $"{tokens}";
    /// <summary>
    /// Sizes the card itself, which is a whole cell; the content scale changes only what is drawn
    /// inside it.
    /// </summary>
    public void SetInteractionAreaSize(Vector2 size) => Frame.Size = size;
    public void SetContentScale(float scale) => contentContainer.Scale = new(scale);
    public void SetAnimationScale(float scale) => revealAnimation.Frame.Scale = new(scale);

    /// <summary>Lets a piece change its colour while its card is pressed.</summary>
    public void BindTouchTarget(Graphic piece)
    {
        // The card's own button takes the tap, but tints the piece beneath instead of itself.
        var feel = GetComponent<UIComponent>()!;
        (feel.TargetGraphic, feel.Colors) = (piece, touchFeel_);
    }

    /// <summary>Plays the animation with which the piece goes; it can't be tapped any more.</summary>
    public void PlayAnimation()
    {
        // Stops a second tap from asking for the same piece while it's still shrinking.
        GetComponent<Button>()!.Interactable = false;
        revealAnimation.Burst();
    }

    private void OnTapped() => _onClickAction();
}
