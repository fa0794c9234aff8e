using System.Numerics;
using SkiaSharp;
using Vantor;

namespace Duzu;

/// <summary>One picture under its pieces. It's pale until the last one is gone.</summary>
public sealed class PuzzleView : Component
{
    private const float Pale = .6f, ColourReveal = .8f, Growth = .5f;

    [Bound] private Picture PuzzleImage = null!;
    [Bound] private Frame Content = null!, Grid = null!;
    [Bound] private PuzzleTokenCard TokenCard = null!;

    private readonly List<PuzzleTokenCard> cards_ = [];
    private string shown_ = "";
    private float paleness_;

    public event Action<int>? PieceTapped;

    /// <summary>Something is still on its way to how it should be.</summary>
    public bool IsMoving { get; private set; }

    /// <summary>Shows another picture at once. Of the same one, pieces that have gone since leave before the player's eyes.</summary>
    public void Show(PuzzlePage page, SKImage? image)
    {
        PuzzleImage.Image = image;
        if (shown_ != page.id) Lay(page);
        var gone = cards_.Where((card, i) => !card.IsRevealed && page.revealed[i]).ToArray();
        foreach (var card in gone) card.Reveal();
        if (gone.Length == 0) return;
        IsMoving = true;
        Tween.Call(PuzzleTokenCard.RevealTime, () =>
        {
            if (page.IsCompleted) ShowColours();
            else IsMoving = false;
        }).Target(this);
    }

    private void Lay(PuzzlePage page)
    {
        var isFirst = shown_.Length == 0;
        (shown_, IsMoving) = (page.id, false);
        Tweens.Kill(this);
        foreach (var card in cards_) card.Object.Destroy();
        cards_.Clear();
        var size = new Vector2(Grid.Width / page.columns, Grid.Height / page.rows);
        for (var i = 0; i < page.revealed.Length; i++)
        {
            var (card, piece) = (Views.Copy(TokenCard, Grid.Object), i);
            var (row, column) = (i / page.columns, i % page.columns);
            card.Frame.Size = size;
            card.Frame.Position = Grid.ToWorld(Grid.Box.Center + new Vector2((column - (page.columns - 1) / 2f) * size.X, ((page.rows - 1) / 2f - row) * size.Y));
            card.Init(page, i, () => PieceTapped?.Invoke(piece));
            cards_.Add(card);
        }
        Fade(page.IsCompleted ? 0 : Pale);
        if (isFirst) return;
        Content.Scale = Vector2.Zero;
        Content.Scale(1, Growth).Ease(Ease.OutBack);
        SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
    }

    private void Fade(float paleness)
    {
        paleness_ = paleness;
        PuzzleImage.Material = paleness <= 0 ? null : Materials.Load(Materials.Greyscale)!.Copy().Set("Amount", paleness);
    }

    private void ShowColours()
    {
        SoundManager.Instance.PlaySound(SOUNDS.DUZU_STREAK_WIN, SOUNDPOOL.COMMON);
        ActionShowUIConfetti.Create(new() { Direction = ConfettiDirection.CORNERS }).RunAction();
        Tween.Number(paleness_, 0, ColourReveal, Fade).Target(this).OnComplete(() => IsMoving = false);
    }

    /// <summary>Where a hint can point.</summary>
    public SceneObject? FirstPiece => cards_.Find(card => !card.IsRevealed)?.Object;
}

/// <summary>What lies over one part of the picture: a piece, and what it costs to take it away.</summary>
public sealed class PuzzleTokenCard : Component
{
    private const float TokenScaleDown = .25f, PieceScaleDown = .4f;
    public const float RevealTime = TokenScaleDown + PieceScaleDown;

    [Bound] private PuzzlePiece Piece = null!;
    [Bound] private Frame Price = null!;
    [Bound] private Label TokenCount = null!;
    private Action onTapped_ = () => { };

    public bool IsRevealed { get; private set; }

    public void Init(PuzzlePage page, int index, Action onTapped)
    {
        (IsRevealed, onTapped_) = (page.revealed[index], onTapped);
        Piece.Shape(index / page.columns, index % page.columns, page.rows, page.columns);
        TokenCount.Text = $"{page.costs[index]}";
        Price.Scale = new(Math.Min(1.1f, Frame.Width / 320));
        Object.SetActive(!IsRevealed);
    }

    public void Reveal()
    {
        IsRevealed = true;
        SoundManager.Instance.PlaySound(SOUNDS.COINADD, SOUNDPOOL.COMMON);
        // Above its neighbours while it goes.
        Object.MoveToFront();
        Price.Scale(0, TokenScaleDown).Ease(Ease.InBack);
        Piece.Frame.Scale(0, PieceScaleDown).Delay(TokenScaleDown).Ease(Ease.InOutBack).OnComplete(() => Object.SetActive(false));
    }

    private void OnTapped()
    {
        if (!IsRevealed) onTapped_();
    }
}
