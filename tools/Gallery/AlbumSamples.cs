/*
 * Builds one album and shows it in the popups about pages, stickers, packs and rewards.
 * SampleAlbum.Take signs the player in, stores the bundles, makes the config and the player's
 * cards from the same page names, and begins the event. The samples call it first, as their popups
 * get page names or sticker ids and find the rest through the AlbumController. A sticker's id is
 * its page and its number from 1 to 9, as in harbour-2.
 */
namespace Gallery;

/// <summary>An album that is half full, with the pictures of the one that ships in the back end.</summary>
internal static class SampleAlbum
{
    private const string Name = "album-long-way-home";
    /// <summary>
    /// The order counts: a page's index decides how many of its cards the player has, and the first
    /// page is full. The samples below use these names as ids.
    /// </summary>
    private static readonly string[] pages_ = ["space", "peak", "castle", "forest", "harbour", "fair", "garden", "kitchen", "home"];

    public static void Take()
    {
        SamplePlayer.SignIn();
        Vantor.VantorController.Instance.Init(new TKVantorBridge());
        // Where no source folder is known the loop has nothing to go through, and the album begins
        // without stored bundles.
        foreach (var folder in Sources.Root.Length > 0 ? Directory.EnumerateDirectories(Path.Combine(Sources.Root, "src/Backend/Features/Album/Albums")) : [])
            SampleBundle.Store(folder);
        var config = EventConfig.Of(9, JSONNode.Parse("""{ "coins": 10000, "cash": 150, "assets": { "reward": { "dice": { "id": ["21"] } } } }"""));
        // A pack has five odds, as many as there are rarities among the cards, and they add up to
        // 100: for BRONZE 48 + 28 + 16 + 6 + 2.
        config.ClientMeta = new()
        {
            Bundles = new() { AssetBundleDetailMap = { ["main"] = new() { name = Name, version = 1, type = "album" } } },
            DerivedConfig = new()
            {
                Gacha = new()
                {
                    Packs = new()
                    {
                        ["BRONZE"] = new() { slotCount = 2, guaranteeRarity = 1, odds = [48, 28, 16, 6, 2] },
                        ["SILVER"] = new() { slotCount = 4, guaranteeRarity = 3, newCount = 1, odds = [40, 28, 20, 9, 3] },
                        ["GOLD"] = new() { slotCount = 6, guaranteeRarity = 4, newCount = 2, odds = [30, 27, 23, 14, 6] },
                    }
                }
            },
        };
        config.FeatureMeta!.Collection = new() { Pages = [] };
        var player = new PlayerSpecificData { State = FeatureUserState.USER_ACTIVE, Pages = [] };
        // The rarity of a page's nine cards by position: card 1 has one star, card 9 has five.
        // Config and player both number the cards from this list, so the keys agree.
        int[] stars = [1, 1, 1, 2, 2, 3, 3, 4, 5];
        foreach (var (page, id) in pages_.Index())
        {
            config.FeatureMeta.Collection.Pages[id] = EventConfig.Of(9,
                JSONNode.Parse("""{ "coins": 1200, "cash": 14, "assets": { "reward": { "pawn": { "id": ["13"] } } } }"""));
            config.FeatureMeta.Collection.Pages[id].FeatureMeta!.Collection = new()
            {
                Cards = stars.Index().ToDictionary(star => $"{star.Index + 1}", star => new CollectionItemConfig { FeatureMeta = new() { Rarity = star.Item } }),
            };
            // The first page has each card once. Later ones have fewer: on harbour, page 4, a card
            // is there if (20 + 7 * index) % 10 is below 5, which holds for cards 1, 3, 4 and 7.
            // On home, page 8, card 1 alone is left, and there are two of it, as 1 + 8 % 3 / 2 is
            // 2.
            player.Pages[id] = new()
            {
                Cards = stars.Index().ToDictionary(star => $"{star.Index + 1}",
                    star => new PlayerSpecificData.CurrencyData
                    {
                        Count = page == 0 ? 1 : (page * 5 + star.Index * 7) % 10 < 9 - page ? 1 + (star.Index + page) % 3 / 2 : 0,
                    }),
            };
        }
        // Comes last, when the config and the cards of the player are complete.
        SampleEvents.Begin(FEATURE_URI.Album, config, player);
    }
}

internal sealed class AlbumSample : ISample
{
    public string View => "Popups/Lobby/Album/AlbumPopup";

    public void Fill(SceneObject view)
    {
        SampleAlbum.Take();
        view.GetComponent<AlbumPopup>()!.OnPopupEnable();
    }
}

internal sealed class AlbumSetSample : ISample
{
    public string View => "Popups/Lobby/Album/AlbumSetPopup";

    public void Fill(SceneObject view)
    {
        SampleAlbum.Take();
        var popup = view.GetComponent<AlbumSetPopup>()!;
        // The page has to be chosen before the popup is enabled.
        popup.Init("harbour");
        popup.OnPopupEnable();
    }
}

internal sealed class StickerSample : ISample
{
    public string View => "Popups/Lobby/Album/StickerPreview";

    public void Fill(SceneObject view)
    {
        SampleAlbum.Take();
        // The ninth card of the full page: the player has it, and it has five stars.
        SampleEvents.Fill(view, AlbumController.Instance.Changed, () => view.GetComponent<StickerPreviewPopup>()!.Init("space-9"));
    }
}

internal sealed class AlbumInfoSample : ISample
{
    public string View => "Popups/Lobby/Album/AlbumInfoPopup";

    public void Fill(SceneObject view)
    {
        SampleAlbum.Take();
        view.GetComponent<AlbumInfoPopup>()!.Init(0);
    }
}

internal sealed class AlbumPromoSample : ISample
{
    public string View => "Popups/Lobby/Album/AlbumPromoPopup";

    public void Fill(SceneObject view)
    {
        SampleAlbum.Take();
        SampleEvents.Invite(view, AlbumController.Instance, AlbumController.Instance.AlbumUiManager.BuildPromoParams);
    }
}

internal sealed class AlbumPackSample : ISample
{
    public string View => "Popups/Common/AlbumPackRewardsPopup";

    public void Fill(SceneObject view)
    {
        SampleAlbum.Take();
        var popup = view.GetComponent<AlbumPackRewardsPopup>()!;
        SampleEvents.Fill(view, AlbumController.Instance.Changed, () =>
        {
            // Disable, initialise, enable: should the action run again, the popup starts over
            // instead of being enabled twice.
            popup.OnPopupDisable();
            // Six stickers, one of them double, as many as a GOLD pack has slots.
            popup.InitializePopup(new()
            {
                packId = "GOLD", stickers = new() { ["peak-1"] = 1, ["harbour-2"] = 2, ["fair-6"] = 1, ["castle-8"] = 1, ["space-9"] = 1 },
            }, true, static () => { });
            popup.OnPopupEnable();
        });
    }
}

internal sealed class FirstStickerSample : ISample
{
    public string View => "Gallery/More/FirstSticker";

    public void Fill(SceneObject view)
    {
        SampleAlbum.Take();
        // The popup is a part of this gallery view and not its root, so it is looked for among the
        // children.
        var popup = view.GetComponentInChildren<AlbumPackRewardsPopup>(true)!;
        popup.InitializePopup(new()
        {
            packId = "GOLD", stickers = new() { ["peak-1"] = 1, ["harbour-2"] = 2, ["fair-6"] = 1, ["castle-8"] = 1, ["space-9"] = 1 },
        }, true, static () => { });
        popup.OnPopupEnable();
        // The pack doesn't take a tap before it has come.
        popup.Schedule(() => popup.Object.FindDeep("CollectButton")!.GetComponent<Button>()!.Click(), 1.5f);
    }
}

/// <summary>A page is full, and its reward is offered.</summary>
internal class FullPageSample : ISample
{
    /// <summary>
    /// FullAlbumSample replaces just the view and the option; Fill is the same for both.
    /// </summary>
    public virtual string View => "Gallery/More/FullPage";
    protected virtual UnCollectedRewardPopupUIOption Option => new()
    {
        titleToken = "ALBUM_TITLE", descriptionToken = "ALBUM_PAGE_DONE", GratificationUIType = GratificationUIType.ALBUM_SET,
        gratificationTitleTemplate = "Widgets/AlbumSetRewardGrantCard",
    };

    public void Fill(SceneObject view)
    {
        SampleAlbum.Take();
        var popup = view.GetComponentInChildren<TokkaraPassUncollectedRewardPopup>(true)!;
        // The callback for collecting is done at once and credits nothing.
        popup.SetUpPopUp([.. RewardsPage.Some(3)], _ => Task.CompletedTask, Option);
        popup.OnPopupEnable();
        // Looked for after the popup has been enabled, and skipped where the view has no such
        // card. The page space is the full one, so its progress fits the message.
        view.GetComponentInChildren<AlbumSetCard>(true)?.InitialiseCard("space", AlbumController.Instance.getAlbumData().pageProgress["space"].progress, int.MaxValue);
    }
}

internal sealed class FullAlbumSample : FullPageSample
{
    /// <summary>
    /// Differs from the full page in the description and in the card above the rewards.
    /// </summary>
    public override string View => "Gallery/More/FullAlbum";
    protected override UnCollectedRewardPopupUIOption Option => new()
    {
        titleToken = "ALBUM_TITLE", descriptionToken = "ALBUM_DONE", GratificationUIType = GratificationUIType.ALBUM_FINAL,
        gratificationTitleTemplate = "Widgets/AlbumCompletedDescriptionCard",
    };
}

internal sealed class AlbumClosedSample : ISample
{
    public string View => "Popups/Lobby/Album/AlbumCooldownPopup";

    public void Fill(SceneObject view)
    {
        SampleAlbum.Take();
        var album = AlbumController.Instance;
        AlbumCacheHelper.SyncEarnedCards(album.getAlbumData());
        // The next album is announced.
        album.Info.Start = Utils.SecondsNow() + 200_000;
        // The start now lies 200,000 seconds ahead, a little more than two days and seven hours.
        // It must be set before this call, after Take has begun the album.
        view.GetComponent<AlbumCooldownPopup>()!.OnPopupEnable();
    }
}
