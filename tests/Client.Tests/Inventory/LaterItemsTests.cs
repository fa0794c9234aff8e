/*
 * Tests how the client treats items whose pictures come late or not at all. The constructor puts a
 * loopback server between the client and the back end's bundles; it passes requests on, but keeps
 * those for item pictures waiting while isHeld_ is true. A test first checks what is withheld or
 * what stands in for the picture, then clears isHeld_ and awaits the change. One test sets isLost_
 * as well, so that the freed requests end in a 404.
 */
using Duzu.Backend.Inventory;

namespace Duzu.Tests;

/// <summary>Things that the game doesn't know when it is installed. Their pictures come slowly.</summary>
public sealed class LaterItemsTests : OnlineLobby
{
    /// <summary>
    /// Dice, pawns, frames, boards, trails and gifts share this id, so the kind has to go with it
    /// wherever an item is looked up.
    /// </summary>
    private const string Id = "1001";
    private readonly HttpClient http_ = new();
    private readonly LoopbackServer slow_;
    /// <summary>
    /// A test writes these while the server's handler may read them on another thread, hence
    /// volatile. isLost_ has to be set before isHeld_ is cleared, or a request that is let go in
    /// between would still get its picture.
    /// </summary>
    private volatile bool isHeld_ = true, isLost_;

    public LaterItemsTests()
    {
        // AssetBundleManager is reached without an instance, so a picture loaded by an earlier
        // test could be there at once and nothing would be late.
        AssetBundleManager.Forget();
        slow_ = new(async context =>
        {
            // The third segment from the end decides whether a request is held: in a/dice/b/c it
            // is dice. Other requests go straight on to the back end. The flag is read again every
            // 5 ms, so waiting requests go on soon after it is cleared.
            var path = context.Request.Url!.AbsolutePath;
            while (isHeld_ && AssetBundleType.IsOfItem(path.Split('/')[^3])) await Task.Delay(5);
            if (isLost_ && AssetBundleType.IsOfItem(path.Split('/')[^3])) context.Response.StatusCode = 404;
            else await context.Response.OutputStream.WriteAsync(await http_.GetByteArrayAsync(backend.Address + path));
        });
        (DuzuCache.IsAppFirstLaunchAfterInstall, ConstantsDuzu.AssetBundleBaseUrl) = (false, slow_.Url + "content/assets/bundles/");
        ConfigurationController.Instance.CheckAndDownloadConfigurations();
        // The client must know the items while their pictures are still held; without that a test
        // would see an unknown item, not a late one. Gifts are not awaited here, so the test for
        // gifts does that itself.
        Await(() => new[] { "dice", "pawn", "frame", "board", "trail" }.All(kind => InventoryController.Instance.GetAssetInfo(kind, Id) != null));
    }

    public override void Dispose()
    {
        // Handlers that wait in the delay loop leave it when this flag falls, so it is cleared
        // before anything is shut down.
        isHeld_ = false;
        AssetBundleManager.Forget();
        base.Dispose();
        slow_.Dispose();
    }

    private static string ArtOf(SceneObject view, string part) => view.FindDeep(part)!.GetComponent<Picture>()!.Art;

    // The table may be laid anew meanwhile.
    private static ComponentHolder Table => ActionController.Instance.componentHolder_!;
    /// <summary>
    /// Needs a laid table and a game in which the player has an index, so a test has to await both
    /// after joining.
    /// </summary>
    private static PlayerComponent Seat => Table.PlayerController.GetPlayerComponent(GameController.Instance.Game!.MyIndex)!;
    private static BoardComponents Board => Table.boardComponent.Object.GetComponentInChildren<BoardComponents>()!;
    /// <summary>A side of the player's die.</summary>
    private static string One => Seat.DiceRef.Object.GetComponentInChildren<Cube>(true)!.Faces[4];

    /// <summary>
    /// Adds and equips the items in the back end's database within one change. The client learns of
    /// them from the receipt that is fetched afterwards.
    /// </summary>
    private void Own(params string[] kinds)
    {
        Service<Database>().Change(() =>
        {
            foreach (var item in kinds.Select(kind => Catalogue.Shipped.Find(kind, Id)!))
            {
                Service<Items>().Add(Player.Pid, item);
                Service<Items>().Equip(Player.Pid, item);
            }
        });
        FetchReceipt();
    }

    private static IEnumerable<string> InStore => BundleController.Instance.At("store").Select(pack => pack.PackageId);

    /// <summary>
    /// The bundle holds a die and 6000 coins, and the die's picture is what keeps it back. The
    /// client knows the bundle at once; just the list for the store leaves it out.
    /// </summary>
    [Fact]
    public void An_offer_waits_until_all_of_it_can_be_seen()
    {
        SetContent("bundles", $$$"""{ "bundles": [{ "id": "later", "title": "BUNDLE_HARBOUR", "place": "store", "price": 9, "inAll": 1,"""
            + $$$""" "items": [[{ "assets": { "reward": { "dice": { "id": ["{{{Id}}}"] } } } }], [{ "coins": 6000 }]] }] }""");
        SignInAnew();
        Assert.NotNull(BundleController.Instance.Find("later"));
        Assert.DoesNotContain("later", InStore);
        isHeld_ = false;
        Await(() => InStore.Contains("later"));
    }

    /// <summary>
    /// Three seconds pass without the popup while the picture is held, and then it comes without
    /// another sign-in. On the second visit the picture has already come, so the popup's absence
    /// there cannot be put down to a missing picture.
    /// </summary>
    [Fact]
    public void A_pack_whose_pictures_come_while_the_player_is_in_the_lobby_shows_itself_then()
    {
        SetContent("bundles", $$$"""{ "bundles": [{ "id": "later", "title": "OFFER_PACK_FROG", "place": "offer_bundle", "price": 4, "inAll": 1,"""
            + $$$""" "items": [[{ "assets": { "reward": { "dice": { "id": ["{{{Id}}}"] } } } }]], "gifts": [[{ "cash": 5 }]] }] }""");
        SignInAnew();
        // Whoever has a limit for a visit is left in peace. A receipt may tell the number of games anew.
        (Player.MaxPopUpPerLobbyVisit, Player.GamesPLayed) = (-1, 3);
        play.Advance(3);
        Assert.False(IsShown(POPUPS.OFFER_PACK_BUNDLE_POPUP));
        isHeld_ = false;
        Await(() => IsShown(POPUPS.OFFER_PACK_BUNDLE_POPUP));
        // Once on a visit.
        PopupController.Instance.HidePopup(POPUPS.OFFER_PACK_BUNDLE_POPUP);
        // Both values are set again after this sign-in. Otherwise a limit could keep the popup
        // away, and the last check would pass for the wrong reason.
        SignInAnew();
        (Player.MaxPopUpPerLobbyVisit, Player.GamesPLayed) = (-1, 3);
        play.Advance(3);
        Assert.False(IsShown(POPUPS.OFFER_PACK_BUNDLE_POPUP));
    }

    [Fact]
    public void A_step_of_a_ladder_is_taken_only_once_it_can_be_seen()
    {
        SetContent("ladders", $$$"""{ "ladder_sale": { "when": {{{Calendar.When(hoursAgo: 1, hours: 24, everyDays: 0)}}},"""
            + $$$""" "editions": [{ "tiers": [{ "rewards": [[{ "assets": { "reward": { "dice": { "id": ["{{{Id}}}"] } } } }]] }] }] } }""");
        FetchExtended();
        LadderSalesPopup.Show(LadderSaleFeatureController.Instance.Sale);
        play.Advance(1);
        (bool CanBeTaken, bool IsSeen) Step() =>
            (play.Find("freeButton")!.GetComponent<Engine.Button>()!.Interactable, play.Find("RewardImage") is { IsActive: true });
        // Button and picture are read as a pair, so a step that can be taken beside a missing
        // picture fails here. A RewardImage that is not found counts as unseen, like an inactive
        // one.
        Assert.Equal((false, false), Step());
        isHeld_ = false;
        Await(() => Step() == (true, true));
        Assert.Contains("die-lighthouse", play.Find("RewardImage")!.GetComponent<Picture>()!.Art);
    }

    [Fact]
    public void A_present_waits_until_it_can_be_seen()
    {
        Service<Duzu.Backend.Rewards.Grants>()
            .Send(Player.Pid, "test", "PRESENT_WINTER",
                Duzu.Backend.Rewards.Reward.Parse($$$"""{ "assets": { "reward": { "dice": { "id": ["{{{Id}}}"] } } } }"""));
        FetchReceipt();
        stage.Advance(3);
        Assert.False(IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
        isHeld_ = false;
        Await(() => IsShown(POPUPS.SEQUENTIAL_GRANT_POPUP));
    }

    [Fact]
    public void The_open_inventory_takes_a_picture_over_when_it_comes()
    {
        Tap("inventory");
        Tap("m_searchInput");
        play.Type("lighthouse");
        play.Advance(.5);
        // The card is looked up once and kept, so this very card has to change its picture,
        // without a new search. Its name is there before the picture is.
        var card = PopupController.Instance.GetPopup(POPUPS.INVENTORY_POPUP_V2, true)!.GetComponentInChildren<InventoryCardV2>()!.Object;
        Assert.Contains("Lighthouse", play.Texts);
        Assert.Equal(("Art/die-corner", true), (ArtOf(card, "OtherItems"), card.FindDeep("Coming")!.IsActive));
        isHeld_ = false;
        Await(() => ArtOf(card, "OtherItems").Contains("die-lighthouse-corner"));
        Assert.False(card.FindDeep("Coming")!.IsActive);
    }

    [Fact]
    public void Nobody_waits_for_a_picture_that_the_server_lacks()
    {
        ActionShowAssetPreviewPopup.Create(InventoryCardType.DICE, Id).RunAction();
        play.Advance(1);
        var coming = PopupController.Instance.GetPopup(POPUPS.ASSET_PREVIEW_POPUP, true)!.FindDeep("Large")!.FindDeep("Coming")!;
        Assert.True(coming.IsActive);
        (isLost_, isHeld_) = (true, false);
        Await(() => !coming.IsActive);
    }

    /// <summary>
    /// Show is called once: it sets the tea at once, and the same Picture must later change by
    /// itself.
    /// </summary>
    [Fact]
    public void A_gift_on_the_table_looks_like_itself_as_soon_as_its_picture_is_there()
    {
        Await(() => ConfigurationController.Instance.GiftConfiguration.GiftList.ContainsKey(Id));
        var place = new SceneObject("gift").AddComponent<Picture>();
        ItemArt.Show(place, "gift", Id);
        Assert.Equal("Art/gift-tea", place.Art);
        isHeld_ = false;
        Await(() => place.Art.Contains("gift-snowglobe"));
    }

    [Fact]
    public void The_lobby_and_a_table_show_what_the_player_uses_as_soon_as_it_is_there()
    {
        Own("dice", "pawn", "frame", "board");
        var border = play.Find("profileComponent")!.FindDeep("Border")!.GetComponent<Picture>()!;
        Assert.Equal("Art/frame-brass", border.Art);
        JoinTable();
        Await(() => ActionController.Instance.componentHolder_ is { boardComponent.IsInitialized: true } && GameController.Instance.Game is { MyIndex: >= 0 });
        // The board already goes by its id while tray and die still have the standard art, so the
        // id alone does not prove that a picture has come.
        Assert.Equal((Id, "Art/board-tray", "Art/die-1"), (Board.BoardId, Board.Tray!.Art, One));
        isHeld_ = false;
        Await(() => Board.Tray!.Art.Contains("board-tray-deck") && One.Contains("die-lighthouse-1") && ArtOf(Seat.Object, "Frame_").Contains("frame-lifebuoy"));
        // The count must be exactly 4: a fifth pawn with the captain's art would fail the test as
        // surely as a missing one.
        Await(() => Table.PawnManager.GetAllPawns()
            .Count(pawn => pawn.Object.GetComponentsInChildren<Picture>(true).Any(part => part.Art.Contains("pawn-captain-"))) == 4);
        Assert.Contains(Board.BoardTiles.GetComponentsInChildren<DuzuCell>(), cell => cell.GetComponent<Picture>()!.Art.Contains("cell-plain-deck"));
    }
}
