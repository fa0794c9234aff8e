using System.Numerics;

namespace Duzu;

/// <summary>One sticker: glued in, still missing, or face down.</summary>
public sealed class StickerCard : Component
{
    private const float HalfTurn = .13f, GlueTime = .34f;

    /// <param name="CardId">The sticker's id, such as "kitchen-1".</param>
    /// <param name="IsFilled">Whether the player has it; otherwise its place is shown.</param>
    /// <param name="StarCount">The number of the sticker's stars, from one to five.</param>
    public sealed record InitParams(string CardId, bool IsFilled, int StarCount)
    {
        public bool IsGolden => AlbumController.IsGolden(StarCount);
        /// <summary>Whether the player hasn't seen the sticker.</summary>
        public bool IsNew { get; init; }
        /// <summary>How many copies the player has; the card shows only how many there are beyond the first.</summary>
        public int StickerCount { get; init; }
        /// <summary>The token of the sticker's name.</summary>
        public string StickerName { get; init; } = "";
        /// <summary>The colour of the sticker's page.</summary>
        public SkiaSharp.SKColor ColorCode { get; init; }
        /// <summary>What a press on the card does; null when it can't be pressed.</summary>
        public Action? OnStickerClickAction { get; init; }
    }

    /// <summary>"3" and a star, for a text.</summary>
    public static string StarsText(int stars) => $"{stars} <sprite name=\"star\">";

    [Bound] private Looks Paper = null!;
    [Bound] private Frame Sides = null!;
    [Bound] private SceneObject Face = null!, filledContent = null!, emptyContent = null!, newCardTag = null!;
    [Bound] private Picture stickerImage = null!, emptyBgPattern = null!;
    [Bound] private StickerCardBack Back = null!;
    [Bound] private Picture[] Star = [];
    [Bound] private Shape filledBottomBgNormal = null!;
    [Bound] private Label stickerName = null!, Number = null!;
    [Bound] private ReddotNotif cardCountLayer = null!;
    [Bound] private ParticleEmitter Sparks = null!;

    public InitParams Card { get; private set; } = new("", false, 1);

    private void onClickSticker() => Card.OnStickerClickAction?.Invoke();

    public void InitialiseStickerCard(InitParams initParams)
    {
        Tweens.Kill(this);
        (Sides.Scale, Sides.Rotation) = (Vector2.One, 0);
        Dress(initParams);
        Number.Text = Card.CardId.Split('-')[^1];
        UpdateStartCount(Card.IsFilled, Card.StarCount);
        Back.SetBackSprite(Card.IsGolden);
        Fill(Card.IsFilled);
        newCardTag.SetActive(Card is { IsNew: true, IsFilled: true });
        // Copies beside the one that is glued in.
        cardCountLayer.UpdateNum(Card.IsFilled ? Card.StickerCount - 1 : 0);
        cardCountLayer.Label!.Text = $"+{Card.StickerCount - 1}";
        GetComponent<Button>()!.Interactable = Card.OnStickerClickAction != null;
        ShowFace(true);
    }

    /// <summary>Sets the card's picture, name and colour; once more when the album has loaded, which may be later than the card.</summary>
    public void Dress(InitParams initParams)
    {
        Card = initParams;
        stickerImage.Image = Card.IsFilled ? AlbumController.Instance.albumAssetData.GetSprite(Card.CardId) : null;
        emptyBgPattern.Image = AlbumController.Instance.albumAssetData.GetSprite(AlbumAssetDataWrapper.MainEventPattern);
        stickerName.UpdateTokenAndRefresh(Card.StickerName);
        filledBottomBgNormal.Color = Card.ColorCode;
    }

    private void UpdateStartCount(bool isFilled, int starCount)
    {
        for (var i = 0; i < Star.Length; i++)
        {
            Star[i].Object.SetActive(i < starCount);
            Star[i].Art = isFilled ? "Art/star" : "Art/star-empty";
        }
    }

    private void Fill(bool isFilled)
    {
        filledContent.SetActive(isFilled);
        emptyContent.SetActive(!isFilled);
        Paper.Set("emptyBorder", !isFilled);
        Paper.Set("filledGoldenBorder", Card.IsGolden && isFilled);
        Paper.Set("goldenBorder", Card.IsGolden && !isFilled);
    }

    private void ShowFace(bool isOpen)
    {
        Face.SetActive(isOpen);
        Back.Object.SetActive(!isOpen);
    }

    public void TurnDown() => ShowFace(false);

    /// <summary>Turns the sticker's face up at once.</summary>
    public void ShowUp()
    {
        Tweens.Kill(this);
        Sides.Scale = Vector2.One;
        ShowFace(true);
    }

    public Tween TurnUp() =>
        new Sequence().Append(Sides.Scale(new Vector2(0, 1.06f), HalfTurn).Ease(Ease.InQuad)).Append(() => ShowFace(true))
            .Append(Sides.Scale(1, HalfTurn).Ease(Ease.OutBack)).Target(this);

    /// <summary>Shows the sticker's empty place, and after a delay glues the sticker in.</summary>
    public void Glue(float delay)
    {
        Fill(false);
        newCardTag.SetActive(false);
        new Sequence().Wait(delay).Append(() =>
        {
            Fill(true);
            Object.MoveToFront();
            (Sides.Scale, Sides.Rotation) = (new(1.7f), 14);
            SoundManager.Instance.PlaySound(SOUNDS.CARD_APPEAR, SOUNDPOOL.COMMON);
        }).Append(Sides.Scale(1, GlueTime).Ease(Ease.InCubic)).Join(Sides.Rotate(0, GlueTime).Ease(Ease.InCubic)).Append(() =>
        {
            SoundManager.Instance.PlaySound(SOUNDS.STICKER_SWAP, SOUNDPOOL.COMMON);
            newCardTag.SetActive(true);
            Sparks.Burst();
        }).Target(this);
    }
}

/// <summary>The back of a sticker: golden for the rarest.</summary>
public sealed class StickerCardBack : Component
{
    public void SetBackSprite(bool isGolden) => GetComponent<Picture>()!.Art = isGolden ? "Art/sticker-back-gold" : "Art/sticker-back";
}
