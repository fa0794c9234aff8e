/*
 * Shows a single sticker in large, with its place on the page, the number of its copies and
 * buttons to its neighbours. The sticker's id is the only state kept: its page and that page's
 * sorted list are looked up from it on each use. Init fills the popup, and a change in the album
 * runs it again.
 */
namespace Duzu;

/// <summary>One sticker, large, and the way to its neighbours.</summary>
public sealed class StickerPreviewPopup : PopupBase, IPopupEnable, IPopupDisable
{
    [Bound] private StickerCard StickerCard = null!;
    [Bound] private Label pageCountText = null!, CountText = null!;
    [Bound] private Button preButton = null!, nextButton = null!;
    private string currentStickerId = "";

    private string currentSetId => AlbumController.PageIdOf(currentStickerId);
    private List<string> Cards => AlbumController.Instance.ChildFeatures[currentSetId].SortedCollectionItemIds;

    public void Init(string stickerId)
    {
        // Must be set before Cards is read, which finds the page through this id; otherwise the
        // list would belong to the sticker shown before.
        currentStickerId = stickerId;
        var (card, cards) = (AlbumController.Instance.BuildStickerCardInitParams(stickerId,
            AlbumController.Instance.CacheHelper.IsCardSeenPrevState(stickerId)), Cards);
        var index = cards.IndexOf(stickerId);
        StickerCard.InitialiseStickerCard(card);
        pageCountText.UpdateTokenAndRefresh("STICKER_NUMBER_TOKEN", ("NUMBER", $"{index + 1}/{cards.Count}"));
        // One copy is the glued one, so three copies choose the spare text with a NUM of 2.
        CountText.UpdateTokenAndRefresh(card.StickerCount switch { 0 => "ALBUM_STICKER_MISSING", 1 => "ALBUM_STICKER_OWNED", _ => "ALBUM_STICKER_SPARE" },
            ("NUM", $"{card.StickerCount - 1}"));
        (preButton.Interactable, nextButton.Interactable) = (index > 0, index < cards.Count - 1);
    }

    /// <summary>Shows the sticker once more when the album changes: its picture may load later.</summary>
    public void OnPopupEnable() => Follow(AlbumController.Instance.Changed, () =>
    {
        // Cards indexes ChildFeatures and would throw if the changed album no longer had the page.
        if (AlbumController.Instance.ChildFeatures.ContainsKey(currentSetId)) Init(currentStickerId);
    });

    private void OnBackButtonClicked() => Turn("navigate_back", -1);
    private void OnNextButtonClicked() => Turn("navigate_front", 1);

    private void Turn(string how, int by)
    {
        SoundManager.Instance.PlayClickSound();
        Count("button", how);
        // Stays within the list because Init disables the button that would lead past either end.
        AlbumController.OpenStickerPreviewPopup(Cards[Cards.IndexOf(currentStickerId) + by], StickerOpenSource.STICKER_PREVIEW_BUTTON);
    }

    private void Count(string counter, string phylum) => AlbumController.Count(counter, phylum, "sticker_screen", $"{currentSetId}_{currentStickerId}");

    public void OnPopupDisable()
    {
        // Counted on disabling, so the exit is also recorded when AlbumPopup closes and hides this
        // popup from outside.
        Count("button", "exit");
        Count("popup", "hide");
    }
}
