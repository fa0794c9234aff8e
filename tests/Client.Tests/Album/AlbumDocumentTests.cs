/*
 * Feeds a recorded album to the client and checks what it makes of it: pages, stars, packs, names
 * and texts. Hear passes the first router message on as if it had just arrived, and the tests then
 * read AlbumController or look at what the popups show. Two tests need no message and check how a
 * sticker's name is built from its page, which the lookup of its texts relies on.
 */
using Vantor;

namespace Duzu.Tests;

/// <summary>Albums as servers tell them.</summary>
public sealed class AlbumDocumentTests() : DocumentedLobby("Album")
{
    private static AlbumController Album => AlbumController.Instance;

    private static void Hear() => VantorController.Instance.OnRouterMessageReceived(Documents.Read("Album/router.json")["from server"].ElementAt(0));

    [Fact]
    public void An_album_has_its_pages_stars_and_packs_and_pays_a_full_page()
    {
        Hear();
        var album = Album.getAlbumData();
        Assert.Equal(["cabin", "skates", "sledge"], Album.sortedPageId);
        // With 7 of 9 stickers the album's final reward is not due yet, while the full page
        // "cabin" is waiting to be collected.
        Assert.Equal((7, 9, false, "cabin"),
            (album.progress.currentPoints, album.progress.totalPoints, Album.CheckFinalReward(), Album.GetPendingAlbumSetRewardId()));
        Assert.True(album.pageProgress["sledge"].progress.isRewardClaimed);
        // Sorted by number: plain text order would put cabin-10 before cabin-2.
        Assert.Equal(["cabin-1", "cabin-2", "cabin-10"], Album.ChildFeatures["cabin"].SortedCollectionItemIds);
        Assert.Equal((5, 4, 1), (Album.GetStarFromCardId("cabin-10"), Album.GetStarFromCardId("skates-7"), Album.GetStarFromCardId("sledge-4")));
        Assert.Equal((7, "winteralbum", 5, 4),
            (Album.NewCardCount(), AlbumCacheHelper.PendingCooldown, Album.GetRewardsInfoData()["snowpack"].slotCount,
                Album.GetRewardsInfoData()["snowpack"].guaranteeRarity));
        // Sorted here by ordinal comparison, so the check does not depend on the order in which
        // the versions are listed.
        Assert.Equal([("cabin", 0), ("skates", 0), ("sledge", 4), ("winteralbum", 17)],
            Album.GetFeatureMinorVersions().Select(version => (version.Key, version.Value.VI)).OrderBy(version => version.Key, StringComparer.Ordinal));

        // What another one has left is offered by itself.
        Await(() => PopupController.Instance.IsActive(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        PopupController.Instance.HideAllActivePopups();
        Album.AlbumSetRewardTrigger();
        // Each round presses whichever of these buttons is there and passes over popups that are
        // not, until the page counts as claimed. The reward can bring a pack, so the pack's
        // buttons are among them.
        Await(() =>
        {
            foreach (var (popup, button) in new[]
            {
                (POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, "CollectButton"), (POPUPS.ALBUM_PACK_REWARDS_POPUP, "CollectButton"),
                (POPUPS.ALBUM_PACK_REWARDS_POPUP, "LaterButton"),
            })
                PopupController.Instance.GetPopup(popup, true)?.FindDeep(button)?.GetComponent<Button>()!.Click();
            return Album.getAlbumData().pageProgress["cabin"].progress.isRewardClaimed;
        });
        Assert.Equal(3, Album.getAlbumData().pageProgress["skates"].progress.currentPoints);
        Assert.Empty(Differences);
    }

    [Fact]
    public void A_full_page_shows_what_waits_for_the_player()
    {
        var told = Documents.Read("Album/router.json")["from server"].ElementAt(0);
        // Puts a reward of its own into the message, with an amount that is easy to recognise:
        // 4321 has to appear on the screen as "4,321".
        told["PY"]["FURD"]["MAC"]["RE"] = JSONNode.Parse("""{ "winteralbum-cabin_3": { "RW": [{ "coins": 4321 }], "CRI": 0 } }""");
        VantorController.Instance.OnRouterMessageReceived(told);
        PopupController.Instance.HideAllActivePopups();
        Album.AlbumSetRewardTrigger();
        Await(() => play.Texts.Contains("4,321"));
    }

    /// <summary>
    /// Both parts are trimmed and joined with a dash, unless the card already carries its page: "3"
    /// and "cabin-3" both give "cabin-3". If one part is blank, the other stands alone without a
    /// dash.
    /// </summary>
    [Theory]
    [InlineData("cabin", "3", "cabin-3"), InlineData("cabin", "cabin-3", "cabin-3"), InlineData(" cabin", "3 ", "cabin-3")]
    [InlineData("", "3", "3"), InlineData("cabin", " ", "cabin")]
    public void A_sticker_is_called_after_its_page(string page, string card, string whole) =>
        Assert.Equal(whole, AlbumAssetDataWrapper.DeriveCardAssetMainId(page, card));

    [Fact]
    public void Of_a_sticker_that_an_album_names_twice_the_later_name_counts()
    {
        // Both entries lead to the key "cabin-3", one by joining and one as it stands. The second
        // has to replace the first instead of failing as a duplicate.
        AlbumCardConfig[] twice = [new() { pageLevelId = "3", titleTextToken = "OLD" }, new() { pageLevelId = "cabin-3", titleTextToken = "NEW" }];
        Assert.Equal("NEW", new PageAbData(Album.albumAssetData, new() { id = "cabin", cardConfigs = twice }).cardsAbData["cabin-3"].titleTextToken);
    }

    [Fact]
    public void Texts_of_an_event_that_the_device_knows_are_there_at_the_next_start()
    {
        Hear();
        // The bundle is put into the device's store before the restart, so its texts can be read
        // from there when the client starts.
        DownloadManager.Bundles.Store("winteralbum_extra", 32, ContentServer.Bundle("texts", "LocalizeFeatureAsset",
            """{ "LocalizationObjs": [{ "language": "ENGLISH", "localization": [{ "Token": "SNOW_HINT", "Translation": "It snows" }] }] }"""));
        Restart();
        Await(() => LanguageManager.Instance.GetText("SNOW_HINT") == "It snows");
    }
}
