namespace Duzu;

/// <summary>One sticker, large, and the way to its neighbours.</summary>
public sealed class StickerPreviewPopup : PopupBase
{
    [Bound] private StickerCard StickerCard = null!;
    [Bound] private Label PageCountText = null!, CountText = null!;
    [Bound] private Button PreButton = null!, NextButton = null!;
    private string cardId_ = "";

    private string[] Cards => AlbumController.Instance.PageOf(cardId_).CardIds;

    public void Init(string cardId)
    {
        cardId_ = cardId;
        var (card, cards) = (AlbumController.Instance.GetCard(cardId), Cards);
        var index = Array.IndexOf(cards, cardId);
        StickerCard.InitialiseStickerCard(card, card.Count > 0, false, card.Count);
        PageCountText.UpdateTokenAndRefresh("STICKER_NUMBER_TOKEN", new Dictionary<string, string> { ["NUMBER"] = $"{index + 1}/{cards.Length}" });
        CountText.UpdateTokenAndRefresh(card.Count switch { 0 => "ALBUM_STICKER_MISSING", 1 => "ALBUM_STICKER_OWNED", _ => "ALBUM_STICKER_SPARE" }, new Dictionary<string, string> { ["NUM"] = $"{card.Count - 1}" });
        (PreButton.Interactable, NextButton.Interactable) = (index > 0, index < cards.Length - 1);
    }

    private void OnBackButtonClicked() => Turn("navigate_back", -1);
    private void OnNextButtonClicked() => Turn("navigate_front", 1);

    private void Turn(string how, int by)
    {
        SoundManager.Instance.PlayClickSound();
        AlbumController.Count("button", how, "sticker_screen", cardId_);
        var cards = Cards;
        Init(cards[Array.IndexOf(cards, cardId_) + by]);
    }
}
