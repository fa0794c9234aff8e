using System.Numerics;

namespace Duzu;

/// <summary>One sticker: glued in, still missing, or face down.</summary>
public sealed class StickerCard : Component
{
    private const float HalfTurn = .13f, GlueTime = .34f;

    [Bound] private Looks Paper = null!;
    [Bound] private Frame Sides = null!;
    [Bound] private SceneObject Face = null!, Filled = null!, Empty = null!, NewCardTag = null!;
    [Bound] private Picture StickerImage = null!, Back = null!;
    [Bound] private Picture[] Star = [];
    [Bound] private Label StickerName = null!, Number = null!;
    [Bound] private Badge CardCount = null!;
    [Bound] private ParticleEmitter Sparks = null!;

    private Action? onPressed_;

    public AlbumCard Card { get; private set; } = null!;
    public bool IsNew { get; private set; }

    private void OnPressed() => onPressed_?.Invoke();

    /// <param name="card">Which one.</param>
    /// <param name="isFilled">Without it, its place is shown.</param>
    /// <param name="isNew">The player hasn't seen it.</param>
    /// <param name="count">Only more than one are told.</param>
    /// <param name="onPressed">Without it, it can't be pressed.</param>
    public void InitialiseStickerCard(AlbumCard card, bool isFilled, bool isNew, int count, Action? onPressed = null)
    {
        Card = card;
        Tweens.Kill(this);
        (Sides.Scale, Sides.Rotation) = (Vector2.One, 0);
        StickerImage.Image = isFilled ? AlbumController.Instance.Assets.GetSprite(card.Id) : null;
        StickerName.UpdateTokenAndRefresh(card.Name);
        Number.Text = card.Id.Split('-')[^1];
        for (var i = 0; i < Star.Length; i++)
        {
            Star[i].Object.SetActive(i < card.Stars);
            Star[i].Art = isFilled ? "Art/star" : "Art/star-empty";
        }
        Back.Art = card.IsGolden ? "Art/sticker-back-gold" : "Art/sticker-back";
        Fill(isFilled);
        IsNew = isNew && isFilled;
        NewCardTag.SetActive(IsNew);
        // Copies beside the one that is glued in.
        CardCount.Count = isFilled ? count - 1 : 0;
        CardCount.Label!.Text = $"+{count - 1}";
        (onPressed_, GetComponent<Button>()!.Interactable) = (onPressed, onPressed != null);
        ShowFace(true);
    }

    private void Fill(bool isFilled)
    {
        Filled.SetActive(isFilled);
        Empty.SetActive(!isFilled);
        Paper.Set("empty", !isFilled);
        Paper.Set("golden", Card.IsGolden && isFilled);
        Paper.Set("goldenEmpty", Card.IsGolden && !isFilled);
    }

    private void ShowFace(bool isOpen)
    {
        Face.SetActive(isOpen);
        Back.Object.SetActive(!isOpen);
    }

    public void TurnDown() => ShowFace(false);

    /// <summary>At once.</summary>
    public void ShowUp()
    {
        Tweens.Kill(this);
        Sides.Scale = Vector2.One;
        ShowFace(true);
    }

    public void TurnUp() => new Sequence().Append(Sides.Scale(new Vector2(0, 1.06f), HalfTurn).Ease(Ease.InQuad)).Append(() => ShowFace(true)).Append(Sides.Scale(1, HalfTurn).Ease(Ease.OutBack)).Target(this);

    /// <summary>Its place waits, and then it's pressed on.</summary>
    public void Glue(float delay)
    {
        Fill(false);
        NewCardTag.SetActive(false);
        new Sequence().Wait(delay).Append(() =>
        {
            Fill(true);
            Object.MoveToFront();
            (Sides.Scale, Sides.Rotation) = (new(1.7f), 14);
            SoundManager.Instance.PlaySound(SOUNDS.CARD_APPEAR, SOUNDPOOL.COMMON);
        }).Append(Sides.Scale(1, GlueTime).Ease(Ease.InCubic)).Join(Sides.Rotate(0, GlueTime).Ease(Ease.InCubic)).Append(() =>
        {
            SoundManager.Instance.PlaySound(SOUNDS.STICKER_SWAP, SOUNDPOOL.COMMON);
            NewCardTag.SetActive(true);
            Sparks.Burst();
        }).Target(this);
    }
}
