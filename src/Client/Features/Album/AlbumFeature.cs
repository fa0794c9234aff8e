/*
 * Enters the sticker album into the client as an event entry, two event hub cards, a source of
 * rewards and a preview for packs. The first card is for players who may take part, the second for
 * those whose level still locks the album. Both hold delegates that ask AlbumController for its
 * state when called, so the rows keep no state themselves. Granted rewards come in through Show,
 * which has VantorRewardManager play them one after the other.
 */
using System.Collections;
using Vantor;

namespace Duzu;

/// <summary>Stickers from packs, which other features give, fill an album for each season.</summary>
public sealed class AlbumFeature : Feature
{
    /// <summary>
    /// Looked up on each use, so the delegates below read the instance of that moment and not one
    /// caught when the rows were built.
    /// </summary>
    private static AlbumController Stickers => AlbumController.Instance;

    /// <summary>
    /// The key of the news joins season and sticker count: in season 3 it goes from album_3_12 to
    /// album_3_13 with one more sticker, so each count has a key of its own.
    /// </summary>
    public override IEnumerable<object> Rows =>
    [
        new VantorFeatureEntry<AlbumController> { featureId = FEATURE_URI.Album, featureName = FEATURE_NAME.ALBUM, UITitle = "ALBUM_REWARDS" },
        new EventHubUI
        {
            Name = "album", Place = LobbyPlace.Event, Priority = 8, Colour = "berry", FeatureSprite = "Art/album-book", TitleText = "ALBUM_TITLE",
            Feature = DuzuFeature.ALBUM_EVENT,
            Face = () => Stickers.albumAssetData.ArtOf("lobbyIconTemplate") ?? "Art/album-book",
            IsThere = () => Stickers.IsFeatureActiveAndEligible(), Badge = () => Stickers.PendingRewardCount,
            CanShowRedDot = () => Stickers.HasNewsForLobby, SecondsLeft = () => Stickers.SecondsLeft,
            News = () => Stickers.CanShowLiveTooltip()
                ? new($"album_{Stickers.Info.Season}_{Stickers.getAlbumData().getCollectedStickerCount()}", "ALBUM_NEWS")
                : null,
            OnCardClick = () =>
            {
                AlbumController.Count("button", "open_album", "event_hub");
                Stickers.ShowAlbumPopup();
                TW.StatsController.CountV2("button", 1, "album", "event_hub", "open");
            },
        },
        // Newcomers find it among all events, with the level that opens it.
        new EventHubUI
        {
            Name = "album_locked", Place = LobbyPlace.Hub, FeatureSprite = "Art/album-book", TitleText = "ALBUM_TITLE", IsThere = () => Stickers.IsLocked,
            LevelLock = () => (int)Stickers.LevelToUnlock, OnCardClick = () => Stickers.ShowAlbumPopup(),
        },
        // Items can be won with a page, or with the whole album.
        new GivesRewards(DuzuFeature.ALBUM_EVENT, (type, id) =>
            AlbumController.Instance is { } controller
                ? RewardSources.Among(controller.GetLiveEventsRewardJson(), type, id,
                    new("Art/album-book", "ALBUM_TITLE", () => controller.ShowAlbumPopup(RewardSources.FromItem(type, id))))
                : null),
        // The album's explanation says what is in a pack.
        new RewardPreview(TokkaraPassReward.RewardType.albumCardPack, _ => AlbumController.SpawnAlbumInfoPopup(1)),
    ];

    public override IEnumerator? Show(DuzuRewards rewards) => VantorRewardManager.Show(rewards);
    public override int GrantOrder => 1;
}
