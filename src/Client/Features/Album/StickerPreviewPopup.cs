namespace Duzu;

/// <summary>One sticker, large, and the way to its neighbours.</summary>
public sealed class StickerPreviewPopup : PopupBase, IPopupDisable
{
    [Bound] private StickerCard StickerCard = null!;
    [Bound] private Label pageCountText = null!, CountText = null!;
    [Bound] private Button preButton = null!, nextButton = null!;
    private string currentStickerId_ = "";

    private string CurrentSetId => AlbumController.PageIdOf(currentStickerId_);
    private List<string> Cards => AlbumController.Instance.ChildFeatures[CurrentSetId].SortedCollectionItemIds;

    public void Init(string stickerId)
    {
        currentStickerId_ = stickerId;
        var (card, cards) = (AlbumController.Instance.BuildStickerCardInitParams(stickerId), Cards);
        var index = cards.IndexOf(stickerId);
        StickerCard.InitialiseStickerCard(card);
        pageCountText.UpdateTokenAndRefresh("STICKER_NUMBER_TOKEN", new Dictionary<string, string> { ["NUMBER"] = $"{index + 1}/{cards.Count}" });
        CountText.UpdateTokenAndRefresh(card.StickerCount switch { 0 => "ALBUM_STICKER_MISSING", 1 => "ALBUM_STICKER_OWNED", _ => "ALBUM_STICKER_SPARE" }, new Dictionary<string, string> { ["NUM"] = $"{card.StickerCount - 1}" });
        (preButton.Interactable, nextButton.Interactable) = (index > 0, index < cards.Count - 1);
    }

    private void OnBackButtonClicked() => Turn("navigate_back", -1);
    private void OnNextButtonClicked() => Turn("navigate_front", 1);

    private void Turn(string how, int by)
    {
        SoundManager.Instance.PlayClickSound();
        Count("button", how);
        Init(Cards[Cards.IndexOf(currentStickerId_) + by]);
    }

    private void Count(string counter, string phylum) => AlbumController.Count(counter, phylum, "sticker_screen", $"{CurrentSetId}_{currentStickerId_}");

    public void OnPopupDisable()
    {
        Count("button", "exit");
        Count("popup", "hide");
    }
}
