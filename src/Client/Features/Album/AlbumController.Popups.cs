using Vantor;

namespace Duzu;

/// <summary>The ways by which the player comes to a sticker: its page, or its neighbour.</summary>
public static class StickerOpenSource
{
    public const string ALBUM_SET_POPUP = "ALBUM_SET_POPUP", STICKER_PREVIEW_BUTTON = "STICKER_PREVIEW_BUTTON";
}

// The album's popups, and what its pages bring.
public sealed partial class AlbumController
{
    internal static void Count(string counter, string phylum, string classs, string family = "", int count = 1) =>
        TW.StatsController.CountV2(counter, count, "album", phylum, classs, family, $"season_{Instance.GetLiveEventId()}");

    protected override void OnShowUncollectedRewards(string featureId) =>
        TW.StatsController.CountV2("popup", 1, "album", "show", "uncollected_reward", "", $"season_{featureId}");
    protected override void OnCollectButtonClicked(string featureId) =>
        TW.StatsController.CountV2("button", 1, "album", "claim_all", "uncollected_reward", "", $"season_{featureId}");

    /// <summary>Shows a reward on cards, which are dealt out anew only when the reward has changed.</summary>
    /// <param name="cards">The cards that show the reward.</param>
    /// <param name="reward">The reward that is promised now.</param>
    /// <param name="shown">The reward that the cards show; empty when they show none.</param>
    internal static void ShowReward(RewardCards cards, JSONNode reward, ref string shown)
    {
        if (shown == reward.ToString()) return;
        shown = reward.ToString();
        if (cards.Show(TokkaraPassReward.DeserializeBulk(reward))) cards.Deal();
    }

    /// <summary>Opens the album. Whoever hasn't been invited to it sees the invitation first.</summary>
    public override void Open()
    {
        if (!AlbumUiManager.CheckAndShowPromoPopup()) ShowAlbumPopup();
    }

    /// <param name="source">Where the player came from.</param>
    public void ShowAlbumPopup(string source = "")
    {
        if (!IsFeatureActiveAndEligible()) Toast.Show(IsLocked ? "UNLOCK_TEXT_TOKEN" : "ALBUM_IS_OVER", ("NUM", $"{LevelToUnlock}"));
        else ActionShowPopup.Create(POPUPS.ALBUM_POPUP, source: source).RunAction();
    }

    public static void SpawnAlbumSetPopup(string albumSetId)
    {
        if (BaseEventUiManager.CreateAndGetPopup<AlbumSetPopup>(POPUPS.ALBUM_SET_POPUP) is not { } popup) return;
        Count("popup", "show", "set_screen", albumSetId);
        popup.Init(albumSetId);
        BaseEventUiManager.ShowPopup(popup);
    }

    /// <param name="source">One of <see cref="StickerOpenSource"/>.</param>
    public static void OpenStickerPreviewPopup(string stickerId, string source)
    {
        if (BaseEventUiManager.CreateAndGetPopup<StickerPreviewPopup>(POPUPS.ALBUM_STICKER_PREVIEW_POPUP) is not { } popup) return;
        if (source == StickerOpenSource.ALBUM_SET_POPUP)
        {
            Count("button", "sticker_tap", "set_screen", $"{PageIdOf(stickerId)}_{stickerId}");
            Count("popup", "show", "sticker_screen", $"{PageIdOf(stickerId)}_{stickerId}");
        }
        popup.Init(stickerId);
        BaseEventUiManager.ShowPopup(popup);
    }

    /// <summary>Shows how the album works (0), or what is in the packs (1).</summary>
    public static void SpawnAlbumInfoPopup(int pageIndex = 0)
    {
        if (BaseEventUiManager.CreateAndGetPopup<AlbumInfoPopup>(POPUPS.ALBUM_INFO_POPUP) is not { } popup) return;
        Count("popup", "", "info_screen");
        popup.Init(pageIndex);
        BaseEventUiManager.ShowPopup(popup);
    }

    /// <summary>Opens the game's inbox, where gifts of stickers are.</summary>
    public void SpawnAlbumInboxPopup()
    {
        CacheHelper.UpdateInboxCountCache(0);
        ActionShowPopup.Create(POPUPS.INBOX_POPUP).RunAction();
    }

    /// <summary>Offers the reward of the first complete page, or else that of the complete album.</summary>
    public void AlbumSetRewardTrigger()
    {
        if (GetPendingAlbumSetRewardId() is { } page) ClaimPageReward(page);
        else if (CheckFinalReward()) ClaimFinalReward();
    }

    /// <summary>The page whose reward is offered.</summary>
    internal string? OfferedPage { get; private set; }

    internal void ClaimPageReward(string pageId)
    {
        OfferedPage = pageId;
        OfferReward(pageId, "set_complete_reward", new()
        {
            titleToken = albumAssetData.GetPage(pageId)?.titleTextToken ?? "ALBUM_TITLE", descriptionToken = "ALBUM_PAGE_DONE",
            GratificationUIType = GratificationUIType.ALBUM_SET, gratificationTitleTemplate = "Widgets/AlbumSetRewardGrantCard",
        });
    }

    private void ClaimFinalReward() => OfferReward("", "album_complete_reward", new()
    {
        titleToken = albumAssetData.EventNameToken, descriptionToken = "ALBUM_DONE", GratificationUIType = GratificationUIType.ALBUM_FINAL,
        gratificationTitleTemplate = "Widgets/AlbumCompletedDescriptionCard",
    });

    private void OfferReward(string pageId, string kind, UnCollectedRewardPopupUIOption option)
    {
        if (GetSubFeatureResultsInfo(pageId) is not { } waiting) return;
        Count("popup", "show", kind, pageId);
        ActionShowUncollectedRewardPopup.Create(TokkaraPassReward.DeserializeBulk(waiting.RewardsJson), option, async button =>
        {
            if (await CollectReward(button, GetIdWithSeason(pageId), closes: true)) Count("button", "claim_all", kind, pageId);
        }).RunAction();
    }
}
