namespace Duzu;

// The album's popups, and what its pages bring.
public sealed partial class AlbumController
{
    internal static void Count(string counter, string phylum, string classs, string family = "") =>
        TW.StatsController.CountV2(counter, 1, "album", phylum, classs, family, $"season_{Instance.GetLiveEventId()}");

    public override void Open()
    {
        if (!IsFeatureActive) Toast.Show(IsLocked ? "UNLOCK_TEXT_TOKEN" : "ALBUM_IS_OVER", new() { ["NUM"] = $"{LevelToUnlock}" });
        else ActionShowPopup.Create(POPUPS.ALBUM_POPUP).RunAction();
    }

    public void SpawnAlbumSetPopup(string pageId)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.ALBUM_SET_POPUP) is not { } popup) return;
        Count("popup", "show", "set_screen", pageId);
        popup.GetComponent<AlbumSetPopup>()!.Init(pageId);
        if (!PopupController.Instance.IsPopupActive(popup)) PopupController.Instance.ShowPopup(popup);
    }

    public void OpenStickerPreviewPopup(string cardId)
    {
        if (PopupController.Instance.CreateAndGetPopup(POPUPS.STICKER_PREVIEW) is not { } popup) return;
        popup.GetComponent<StickerPreviewPopup>()!.Init(cardId);
        if (!PopupController.Instance.IsPopupActive(popup)) PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>The first page that is full and hasn't paid yet.</summary>
    internal AlbumPage? NextReady => Array.Find(Album.pages, page => page is { IsCompleted: true, hasCollected: false });

    /// <summary>Celebrates what is complete, and lets the player collect it: page by page, and then the album.</summary>
    public void AlbumSetRewardTrigger()
    {
        if (PopupController.Instance.IsActive(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP)) return;
        if (NextReady is { } page) Offer(page.id, page.reward, "set_complete_reward", new()
        {
            titleToken = Assets.GetPage(page.id)?.titleTextToken ?? "ALBUM_TITLE", descriptionToken = "ALBUM_PAGE_DONE", GratificationUIType = GratificationUIType.ALBUM_SET, gratificationTitleTemplate = "Widgets/AlbumSetRewardGrantCard",
        });
        else if (Album is { IsCompleted: true, hasCollected: false }) Offer("", Album.reward, "album_complete_reward", new()
        {
            titleToken = Assets.EventNameToken, descriptionToken = "ALBUM_DONE", GratificationUIType = GratificationUIType.ALBUM_FINAL, gratificationTitleTemplate = "Widgets/AlbumCompletedTitle",
        });
    }

    private void Offer(string pageId, JSONNode reward, string kind, UnCollectedRewardPopupUIOption option)
    {
        Count("popup", "show", kind, pageId);
        ActionShowUncollectedRewardPopup.Create(TokkaraPassReward.DeserializeBulk(reward), option, async button =>
        {
            if (await CollectReward(button, GetIdWithSeason(pageId), closes: true)) Count("button", "claim_all", kind, pageId);
        }).RunAction();
    }
}
