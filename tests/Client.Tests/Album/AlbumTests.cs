/*
 * Plays the sticker album from end to end, with a real backend behind the client. Begin writes a
 * small album and its packs as content and connects; Send then grants packs on the server, and the
 * client's popups are worked by PressUntil and Tap. Purse reads the server's own figures, so
 * payments are checked where they are booked, while the Album controller shows what the client
 * believes. Content and the server's time have to be changed before Connect for the client to meet
 * the new state.
 */
using Vantor;

namespace Duzu.Tests;

public sealed class AlbumTests : OnlineLobby
{
    private static AlbumController Album => AlbumController.Instance;

    /// <summary>Starts an album with two pages of stickers. Each pack brings so many of them, all new.</summary>
    /// <param name="thing">What the last page brings besides.</param>
    /// <param name="fetches">Whether the album's pictures and names can be fetched, too.</param>
    private void Begin(int cards = 6, int level = 1, string thing = "", bool fetches = true)
    {
        // Three stickers in "space" and two in "home" make five. A complete album pays 10 + 100
        // coins for its pages and 7 cash for itself, which the sums in the tests rest on. The text
        // in thing is put in front of "coins", so it has to end with a comma.
        SetContent("longWayHome", $$"""
            { "bundle": "album-long-way-home", "version": 1, "pages": [{ "id": "space", "stars": [1, 2, 3], "reward": { "coins": 10 } },
              { "id": "home", "stars": [4, 5], "reward": { {{thing}}"coins": 100 } }], "reward": { "cash": 7 } }
            """);
        // One card less than the pack holds is new: the default of 6 cards brings 5 new ones and
        // fills the whole album at once, while 2 cards bring just 1.
        var pack = $$"""{ "cards": {{cards}}, "least": 1, "new": {{cards - 1}}, "odds": [20, 20, 20, 20, 20] }""";
        SetContent("albums", $$"""
            { "when": {{Calendar.When(hoursAgo: 24, hours: 192, everyDays: 10)}}, "games": 0, "unlockLevel": {{level}}, "reminders": [],
              "packs": { "BRONZE": {{pack}}, "SILVER": {{pack}}, "GOLD": {{pack}} }, "order": ["longWayHome"] }
            """);
        if (fetches) Fetch();
        else Connect();
        Assert.Equal(2, Album.GetTotalChildFeature());
    }

    private void Fetch()
    {
        // This and the address have to be set before connecting, so that the bundle is taken from
        // the test's own backend. Can also be called after Begin(fetches: false), and then
        // connects anew.
        DuzuCache.IsAppFirstLaunchAfterInstall = false;
        ConstantsDuzu.AssetBundleBaseUrl = backend.Address + "/content/assets/bundles/";
        Connect();
        Await(() => AlbumController.Instance.albumAssetData.AssetBundleLoaded);
    }

    /// <summary>
    /// Each pack carries a fallback of 50 coins, which is paid when there is no album or nothing is
    /// missing from it.
    /// </summary>
    private static Reward Pack(params string[] ids) => Reward.Parse(
        $$"""{ "vantor": [{{string.Join(',', ids.Select(id => $$"""{ "album": { "cardPack": { "id": "{{id}}" }, "fallback": { "coins": 50 } } }"""))}}] }""");
    private void Send(params string[] packs) => Service<Grants>().Send(Player.Pid, "test", "PRESENTS_TITLE", Pack(packs is [] ? ["SILVER"] : packs));

    /// <summary>
    /// Read from the server's store and not from the client, so it also shows payments the client
    /// has not heard of. A player who isn't found has (0, 0).
    /// </summary>
    private (long Coins, long Cash) Purse => Service<PlayerStore>().Find(Player.Pid) is { } player ? (player.Coins, player.Cash) : default;

    /// <summary>
    /// The order matters: tests take [..1] to tear packs open without pressing LaterButton, which
    /// would leave the popup.
    /// </summary>
    private static readonly (int, string)[] openPacks_ = [(POPUPS.ALBUM_PACK_REWARDS_POPUP, "CollectButton"), (POPUPS.ALBUM_PACK_REWARDS_POPUP, "LaterButton")];
    private static readonly (int, string)[] collect_ = [(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP, "CollectButton")];

    /// <summary>Presses these buttons, whenever one of them is there, until something is reached.</summary>
    private void PressUntil(Func<bool> isReached, (int Popup, string Button)[] buttons,
        [CallerArgumentExpression(nameof(isReached))] string what = "") => Await(() =>
    {
        foreach (var (popup, button) in buttons) PopupController.Instance.GetPopup(popup, true)?.FindDeep(button)?.GetComponent<Button>()!.Click();
        return isReached();
    }, what);

    [Fact]
    public void An_event_whose_file_is_missing_takes_no_other_away()
    {
        // The order names "gone", for which no content is set. The check is inside Begin: the
        // album still has to arrive with both its pages.
        SetContent("winStreak", $$"""
            { "when": {{Calendar.When(hoursAgo: 1, hours: 96, everyDays: 7)}}, "games": 0, "shields": 1, "gameConfigs": { "streakPointsConfig": {} }, "order": ["gone"] }
            """);
        Begin();
    }

    [Fact]
    public void A_pack_is_opened_its_stickers_are_glued_in_and_each_full_page_pays_once_although_answers_are_lost()
    {
        Begin();
        var before = Purse;
        Send();
        Await(() => IsShown(POPUPS.ALBUM_PACK_REWARDS_POPUP));
        // They are in the album before they are seen.
        Assert.Equal((5, 5), (Album.getAlbumData().getCollectedStickerCount(), Album.NewCardCount()));
        PressUntil(() => play.Find("AlbumButton") != null, openPacks_[..1]);
        Tap("AlbumButton");
        Assert.True(IsShown(POPUPS.ALBUM_SET_POPUP));
        var seen = Album.NewCardCount();
        // The button opened one page and its stickers are no longer new: 5 less the 3 of "space"
        // leaves 2, 5 less the 2 of "home" leaves 3.
        Assert.InRange(seen, 2, 3);
        // Behind the page the album's bar waits for the player.
        int Bar() => Album.CacheHelper.GetCache().eventProgressData.CachedPoints;
        play.Advance(1);
        Assert.Equal(0, Bar());

        // From here on the answers to the album's calls are lost, so collecting has to be asked
        // for again without being paid again.
        Lose("/user/vantor/");
        Tap("CloseButton");
        Assert.Equal(5, Bar());
        Await(() => IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        PressUntil(() => Album.getAlbumData().progress.isRewardClaimed, collect_);
        RestartBackend();
        FetchReceipt();
        // 10 and 100 coins for the pages and 7 cash for the album, each once, although requests
        // were repeated and the server was restarted.
        Assert.Equal((before.Coins + 110, before.Cash + 7), Purse);

        // Nothing is missing any more: a pack is worth its coins, and promises say so.
        Assert.Equal(50, RewardsResolver.ResolveWithFallback(TokkaraPassReward.DeserializeBulk(Pack("SILVER").ToNode())[0])!.point);
        backend.Database.Change(() => Service<Grants>().Give(Player.Pid, "test", Pack("SILVER")));
        // The 110 from before and the 50 that the pack is worth now that the album is full.
        Assert.Equal(before.Coins + 160, Purse.Coins);
    }

    [Theory, InlineData(720, 1280), InlineData(1280, 720)]
    public void The_purse_leaves_a_packs_name_free_while_coins_fly(int width, int height)
    {
        // Set before Fit, so that the canvas is laid out for the upright and the wide window by
        // the same rule.
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(width, height));
        Begin();
        Send();
        Await(() => IsShown(POPUPS.ALBUM_PACK_REWARDS_POPUP));
        var hud = ActionController.Instance.GetLobbyComponentHolder()!.GetLobbyHudComponent();
        ((IPurseDisplay)hud).PrepareHudAnimation();
        stage.Advance(1);
        var (purse, pack) = (hud.Object.FindDeep("EconomyLayer")!.Frame, PopupController.Instance.GetPopup(POPUPS.ALBUM_PACK_REWARDS_POPUP, true)!);
        // Looks up the bounds afresh at each call, because the popup's layout changes between the
        // closed pack, the single stickers and the view of all of them. The name is passed on so
        // that a failure tells which part is covered.
        void LeavesFree(params string[] names) =>
            Assert.All(names, name => Assert.False(purse.WorldBounds.Overlaps(pack.FindDeep(name)!.Frame.WorldBounds), name));
        LeavesFree("HeaderText");
        Tap("CollectButton");
        stage.Advance(2);
        Tap("CollectButton");
        stage.Advance(1);
        play.KeepPicture($"pack-open-{width}");
        LeavesFree("HeaderText", "SkipButton");
        Tap("SkipButton");
        play.KeepPicture($"pack-all-{width}");
        LeavesFree("HeaderText", "Cards");
    }

    [Fact]
    public void The_next_reward_waits_until_the_thing_that_came_with_the_last_has_been_seen()
    {
        // The pawn comes with the reward of "home", so collecting opens a preview. The two pages
        // and the album owe three rewards, so another is still waiting behind it.
        Begin(thing: """ "assets": { "reward": { "pawn": { "id": ["13"] } } }, """);
        Send();
        Await(() => IsShown(POPUPS.ALBUM_PACK_REWARDS_POPUP));
        PopupController.Instance.HideAllActivePopups();
        Album.ShowAlbumPopup();
        PressUntil(() => IsShown(POPUPS.ASSET_PREVIEW_POPUP), collect_);
        // Three seconds give the next reward time to push itself in front, which it may not do
        // while the preview is open.
        stage.Advance(3);
        Assert.False(IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
        PopupController.Instance.HidePopup(POPUPS.ASSET_PREVIEW_POPUP);
        Await(() => IsShown(POPUPS.TOKKARA_PASS_UNCOLLECTED_REWARD_POPUP));
    }

    [Fact]
    public void A_new_level_opens_the_album_at_once()
    {
        Begin(level: 2);
        Assert.True(Album.IsLocked);
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "game", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(2)));
        // Whoever has to join anew is told in any case.
        var hasJoined = false;
        // Takes away the other listeners for joining, so the one registered next hears of it
        // alone. If it stays silent, the level has opened the album without a new join.
        VantorController.Instance.CleanUpEvent(GameEventState.RouterJoin);
        VantorController.Instance.RegisterDynamicEvent("joined", [GameEventState.RouterJoin], () => hasJoined = true);
        FetchReceipt();
        Await(Album.IsFeatureActiveAndEligible);
        Assert.False(hasJoined);
    }

    [Fact]
    public void The_lobby_tells_of_new_stickers_until_the_album_was_opened()
    {
        Begin();
        Send();
        Await(() => IsShown(POPUPS.ALBUM_PACK_REWARDS_POPUP));
        PressUntil(() => !IsShown(POPUPS.ALBUM_PACK_REWARDS_POPUP), openPacks_);
        (int, bool) Mark() => (LobbyEntries.Find("album").Badge!(), LobbyEntries.Find("album").CanShowRedDot!());
        // Five new ones fill a page, and its reward is the only thing to collect.
        Assert.Equal((Album.PendingRewardCount, true), Mark());
        Album.ShowAlbumPopup();
        play.Advance(.5);
        Assert.Equal((Album.PendingRewardCount, false), Mark());
        // Its pages say which they are.
        Assert.Equal(5, Album.NewCardCount());
    }

    [Fact]
    public void Who_goes_back_while_a_pack_is_torn_open_sees_all_of_it_and_is_offered_no_more()
    {
        Begin();
        Send();
        Await(() => IsShown(POPUPS.ALBUM_PACK_REWARDS_POPUP));
        stage.Advance(2);
        play.Tap("CollectButton");
        // Pressed right after the tap, while the pack is still being opened: this has to lead to
        // the view of all 6 stickers, the double one included, and not to a closed popup.
        play.Press(Key.Escape);
        stage.Advance(2);
        Assert.Null(play.Find("SkipButton"));
        Assert.Contains("6 stickers!", play.Texts);
    }

    [Fact]
    public void Who_is_quick_with_one_pack_finds_the_next_in_its_place()
    {
        // Small packs, because a full one would complete the album and leave the second pack with
        // nothing but its coins.
        Begin(cards: 2);
        Send("SILVER", "GOLD");
        Await(() => IsShown(POPUPS.ALBUM_PACK_REWARDS_POPUP));
        stage.Advance(2);
        // Taken after two seconds, when the first pack has come to rest. The second has to end up
        // at the same place although the first was skipped.
        var place = play.Find("ChestContainer")!.Frame.LocalPosition;
        play.Tap("CollectButton");
        play.Until(() => play.Find("SkipButton") != null, 1);
        play.Tap("SkipButton");
        play.Tap("CollectButton");
        play.Until(() => play.Find("ChestContainer") != null, 1);
        stage.Advance(1);
        Assert.Equal(place, play.Find("ChestContainer")!.Frame.LocalPosition);
    }

    [Fact]
    public void Stickers_get_their_names_also_when_the_album_comes_after_its_pack()
    {
        // The album is known from the server, but its bundle with the names is not there yet, so
        // the labels stay empty.
        Begin(fetches: false);
        Send();
        Await(() => IsShown(POPUPS.ALBUM_PACK_REWARDS_POPUP));
        PopupController.Instance.TryClosingActivePopup();
        stage.Advance(1);
        string[] Names() => [.. play.All<Engine.Label>("StickerName").Select(name => name.Text)];
        Assert.All(Names(), name => Assert.Empty(name));
        Fetch();
        // Asks for at least one label, since a check of all names would also pass if there were
        // none.
        Await(() => Names() is { Length: > 0 } names && names.All(name => name.Length > 0));
    }

    [Fact]
    public void A_window_can_be_resized_while_a_pack_closes()
    {
        Begin();
        Send();
        Await(() => IsShown(POPUPS.ALBUM_PACK_REWARDS_POPUP));
        PressUntil(() => play.Find("LaterButton") != null, openPacks_[..1]);
        // Compared with the count before the popup closes, so that failures logged earlier don't
        // matter.
        var failures = Log.Failures;
        Tap("LaterButton");
        for (var i = 0; i < 10; i++)
        {
            // Ten widths from 1280 down to 1100, a twentieth of a second apart, so the layout
            // changes again and again during the half second after the tap.
            stage.Fit(new(1280 - 20 * i, 800));
            stage.Advance(.05);
        }
        Assert.Equal(failures, Log.Failures);
    }

    [Fact]
    public void Friends_hear_of_a_full_album()
    {
        Begin();
        var (friend, _) = Service<PlayerStore>().Create("", 0);
        backend.Database.Change(() => Service<Friendships>().Befriend(friend.Pid, Player.Pid));
        // The news is sent by hand, so the friend's album doesn't have to be full; what is checked
        // is how the client tells of it.
        Service<Routers>().Tell(Player.Pid, new FriendEventNews { pid = friend.Pid, eventName = "friend_album_completed" });
        Await(() => play.Texts.Any(text => text.Contains("has filled the whole album", StringComparison.Ordinal)));
    }

    [Fact]
    public void Without_an_album_a_pack_is_worth_its_coins()
    {
        // Level 50 is out of the player's reach, so the album stays locked and the pack turns into
        // its 50 coins.
        Begin(level: 50);
        var before = Purse;
        Send();
        Await(() => Purse.Coins == before.Coins + 50);
        Assert.Equal(0, Album.getAlbumData().getCollectedStickerCount());
    }

    [Fact]
    public void The_next_album_is_empty_and_what_the_last_one_owed_waits_in_the_lobby()
    {
        Begin();
        Send();
        // The stickers have to be in the album before the time changes, or the pack would no
        // longer count for this one.
        Await(() => Album.getAlbumData().progress.isCompleted());
        var before = Purse;
        // Whoever is there another day gets its present, too, whenever the client asks.
        SetContent("dailyBonus", """{ "days": [{ "rewards": [{ "xp": 1 }] }] }""");
        Backend.ServerTime.Ahead = TimeSpan.FromDays(8);
        Connect();
        // Between two albums: the new one is announced and has no stickers yet, while the 5 from
        // the last one are remembered.
        Assert.Equal((true, true, 0, 5),
            (Album.IsAnnounced, Album.CanShowCooldownPopup, Album.getAlbumData().getCollectedStickerCount(), AlbumCacheHelper.EarnedStickerCount));
        PressUntil(() => Purse.Cash > before.Cash, [.. collect_, .. openPacks_]);
        Assert.Equal((before.Coins + 110, before.Cash + 7), Purse);
    }

    [Fact]
    public void The_next_album_shows_its_own_pages_only()
    {
        Begin();
        const string pack = """{ "cards": 2, "least": 1, "new": 1, "odds": [20, 20, 20, 20, 20] }""";
        // A second album with one page instead of two, on the same bundle, so that a page left
        // over from the first would be noticed.
        SetContent("nightMarket", """
            { "bundle": "album-long-way-home", "version": 1, "pages": [{ "id": "space", "stars": [1, 2, 3, 4, 5], "reward": { "coins": 10 } }],
              "reward": { "cash": 7 } }
            """);
        SetContent("albums", $$"""
            { "when": {{Calendar.When(hoursAgo: 24, hours: 192, everyDays: 10)}}, "games": 0, "unlockLevel": 1, "reminders": [],
              "packs": { "BRONZE": {{pack}}, "SILVER": {{pack}}, "GOLD": {{pack}} }, "order": ["longWayHome", "nightMarket"] }
            """);
        // Counts the active children alone: pages that are hidden may remain in the popup and
        // don't matter.
        int Pages() => PopupController.Instance.GetPopup(POPUPS.ALBUM_POPUP, true)!.FindDeep("Sets")!.Children.Count(page => page.ActiveSelf);
        Connect();
        Album.ShowAlbumPopup();
        var before = Pages();
        PopupController.Instance.HideAllActivePopups();
        Backend.ServerTime.Ahead = TimeSpan.FromDays(10);
        Connect();
        // Two pages become one when the second album has taken over, so the popup is opened after
        // that and not before.
        Await(() => Album.getAlbumData().pageProgress.Count == 1);
        Album.ShowAlbumPopup();
        Assert.Equal((2, 1), (before, Pages()));
    }

    [Fact]
    public void Open_pages_show_what_the_album_brings_by_now()
    {
        Begin();
        Album.ShowAlbumPopup();
        AlbumController.SpawnAlbumSetPopup("space");
        stage.Advance(1);
        ChangeContent("longWayHome", "\"cash\": 7", "\"cash\": 777");
        // The space after 10 keeps the change to "space": without it the text would also match the
        // start of the 100 that "home" pays.
        ChangeContent("longWayHome", "\"coins\": 10 ", "\"coins\": 555 ");
        BeginAgain("albums");
        Connect();
        stage.Advance(1);
        Assert.Contains("555", play.Texts);
        // The page lies over the album, so it is closed to see that the album behind it has been
        // brought up to date, too.
        PopupController.Instance.HidePopup(POPUPS.ALBUM_SET_POPUP);
        Assert.Contains("777", play.Texts);
    }

    [Fact]
    public void A_sticker_is_new_until_its_page_is_opened_again()
    {
        Begin();
        Service<Grants>().Send(Player.Pid, "test", "PRESENTS_TITLE", Pack("SILVER"));
        Await(() => Album.NewCardCount() == 5);
        PressUntil(() => !IsShown(POPUPS.ALBUM_PACK_REWARDS_POPUP), openPacks_);

        // Opens the page before the sticker, as a player would. The first opening still shows the
        // tag; the second finds the sticker already seen, so the two calls below have to run in
        // this order.
        bool IsNewInPreview()
        {
            AlbumController.SpawnAlbumSetPopup("home");
            AlbumController.OpenStickerPreviewPopup("home-1", StickerOpenSource.ALBUM_SET_POPUP);
            return PopupController.Instance.GetPopup(POPUPS.ALBUM_STICKER_PREVIEW_POPUP, true)!.FindDeep("NewCardTag")!.ActiveSelf;
        }
        Assert.Equal((true, false), (IsNewInPreview(), IsNewInPreview()));
        // The two stickers of "home" have been seen, the three of "space" have not.
        Assert.Equal(3, Album.NewCardCount());
    }

    [Fact]
    public void A_chest_tells_the_odds_of_its_packs_to_whoever_has_an_album()
    {
        Begin();
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.CHEST_POPUP)!;
        // The popup has to be given its chest before it is shown; here this is done by hand
        // instead of through the lobby.
        popup.GetComponent<ChestPopup>()!.InitializePopup(ChestController.Instance.GetChestInfo("BRONZE")!);
        PopupController.Instance.ShowPopup(popup);
        stage.Advance(1);
        Tap("albumPackLayer");
        stage.Advance(1);
        Assert.True(IsShown(POPUPS.CHEST_ALBUM_DROP_INFO_POPUP));
        Assert.Contains("25 %", play.Texts);
    }

    /// <summary>Each page has a picture and a name for each of its stickers, in the bundle that clients fetch.</summary>
    [Fact]
    public void The_album_that_ships_is_whole()
    {
        // Begin is not called, so no test content takes the place of the album and the one that
        // ships is checked.
        Fetch();
        var assets = AlbumController.Instance.albumAssetData;
        Await(() => assets.AllAssetsLoaded);
        Assert.Equal(81, Album.getAlbumData().progress.totalPoints);
        Assert.All(["mainEventThemeBg", "mainEventPattern"], name => Assert.NotNull(assets.GetSprite(name)));
        Assert.NotNull(assets.MainEventBgColor);
        foreach (var page in Album.ChildFeatures.Values)
        {
            Assert.NotNull(assets.GetSprite(page.Id));
            // A sticker needs both its picture and a translated name; its id is passed on so that
            // a failure tells which one is incomplete.
            Assert.All(page.SortedCollectionItemIds,
                id => Assert.True(assets.GetSprite(id) != null && TWLanguageManager.Instance.ContainsToken(assets.GetCardNameToken(id)), id));
        }
    }
}
