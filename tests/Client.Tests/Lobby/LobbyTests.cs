/*
 * Checks the lobby by what a player can see and press: tests set state, let the stage's clock run,
 * and then read texts, popups and positions. `LobbyWorld` has already signed in `user` and entered
 * the lobby before a test's body begins, so what is decided on entry is tested by changing state
 * first and calling `EnterLobby` again. `play` is built on `stage`, and the tests use both for the
 * same lobby. Much of the state lies in shared controllers and in `DuzuCache`, so the order in
 * which a test sets it and triggers an action matters.
 */
namespace Duzu.Tests;

public sealed class LobbyTests : LobbyWorld
{
    [Fact]
    public void The_back_key_closes_what_is_open_and_then_asks_before_it_quits()
    {
        // `Tap` also lets a second pass, so the popup is open before the key is pressed.
        Tap("ComputerButton");
        play.Press(Key.Escape);
        play.Advance(1);
        Assert.False(OnlineGameStartPopupResolver.IsActive());
        // With nothing open any more, the same key now has to bring up the question.
        play.Press(Key.Escape);
        Assert.True(IsShown(POPUPS.EXIT_CONFIRMATION));

        // To the question whether to quit the key says no; only the button says yes.
        play.Advance(1);
        play.Press(Key.Escape);
        play.Advance(1);
        Assert.False(IsShown(POPUPS.EXIT_CONFIRMATION));
        Assert.NotEqual(SceneController.QUIT, play.Stage.Scenes.Active.Name);

        // The way out is tried once more under variant 2 of this experiment, this time through to
        // the end.
        SetExperiment(ExperimentNames.DUZU_BACK_BUTTON_OPT, 2);
        play.Press(Key.Escape);
        play.Advance(1);
        // Taken just before quitting, so that the comparison a second later concerns only what
        // quitting itself causes.
        var failures = Log.Failures;
        Tap("QuitButton");
        Assert.Equal(SceneController.QUIT, play.Stage.Scenes.Active.Name);
        play.Advance(1);
        Assert.Equal(failures, Log.Failures);
    }

    [Fact]
    public void The_purse_counts_to_what_the_server_says_and_shows_what_was_gained()
    {
        // `LobbyWorld` gives the player 700 coins, so 1200 must show as a gain of 500. The other
        // currency is passed as unchanged, and so no `cashAmount` may appear.
        UserController.Instance.UpdatePlayerEconomy(1200, UserController.Unchanged, showDifrence: true);
        play.Advance(1);
        Assert.Equal("1,200", play.Text("CoinsValue"));
        Assert.Equal("+ 500", play.Text("coinAmount"));
        Assert.Null(play.Find("cashAmount"));
        // The gain is shown only for a while: two seconds later its label must be gone.
        play.Advance(2);
        Assert.Null(play.Find("coinAmount"));
    }

    [Fact]
    public void Nothing_in_the_lobby_leads_nowhere()
    {
        // The buttons are copied into an array first, because each click opens a popup and so
        // changes what the scenes contain during the loop.
        foreach (var button in stage.Scenes.FindComponents<Button>().ToArray())
        {
            // Asked when the button's turn comes, not when the list was made, since earlier clicks
            // may have changed it.
            if (!button.Object.IsActive || !button.IsInteractable) continue;
            button.Click();
            play.Advance(1);
            Assert.True(PopupController.Instance.IsAnyPopupActive(), $"{button.Object} does nothing");
            // Without this, a popup left over from one button would let the next one pass although
            // it does nothing.
            PopupController.Instance.HideAllActivePopups();
        }
    }

    [Fact]
    public void Presents_that_came_by_themselves_are_told_once()
    {
        // The count is kept per player: the suffix is the pid that `LobbyWorld` signs in with.
        var key = CacheKeys.OFFER_PACK_AUTO_GRANT_REWARDS_KEY + "_me";
        DuzuCacheReaderWriter.Instance.SaveIntToCache(key, 3);
        (UserController.Instance.UserOnlineLoginComplete, UserController.Instance.ExtendedUserDataFetchComplete) = (true, true);
        EnterLobby();
        stage.Advance(2);
        Assert.StartsWith("3 presents", play.Text("BodyTxt"));
        // Telling the player sets the stored count from 3 back to 0, which is why the second visit
        // below has nothing to show.
        Assert.Equal(0, DuzuCacheReaderWriter.Instance.GetIntFromCache(key));
        PopupController.Instance.TryClosingActivePopup();
        EnterLobby();
        Assert.Equal(0, PopupController.Instance.StackCount);
    }

    [Fact]
    public void Guests_are_invited_to_sign_in_anew_after_the_first_lucky_chest_of_each_day()
    {
        // The flag starts as true in both rounds. With the day's first login at this moment it
        // must stay true; with one a whole day back it must have become false, which lets the
        // invitation come again.
        foreach (var (last, isInvited) in new[] { (Utils.SecondsNow(), false), (Utils.SecondsNow() - TIME_IN_SECONDS.DAY, true) })
        {
            (DuzuCache.FbLoginPopupOnDailyLuckyChestShown, DuzuCache.FirstLoginOfDayNew) = (true, last);
            EnterLobby();
            Assert.Equal(!isInvited, DuzuCache.FbLoginPopupOnDailyLuckyChestShown);
        }
    }

    [Fact]
    public void A_new_level_is_celebrated_once_on_the_way_back()
    {
        (UserController.Instance.UserOnlineLoginComplete, UserController.Instance.ExtendedUserDataFetchComplete) = (true, true);
        (user.MaxPopUpPerLobbyVisit, user.GamesPLayed) = (2, 3);
        // The present level counts as celebrated, so only levels gained after this are news.
        DuzuCache.CelebratedLevel = user.Level;
        // Two levels are gained below, and each is worth 250 coins: hence the "+500" that the
        // popup must show.
        user.LevelUpCoins = 250;
        user.userData_.RuleUI[RuleType.BOLT] = new() { lvl = user.Level + 2, state = RuleUIState.LIVE };
        // Raised last, because the lines above count from the level the player had before.
        user.Xp = PlayerLevelsConfig.Shipped.GetMinXpForLevel(user.Level + 2);
        EnterLobby();
        play.Advance(1);
        Assert.True(IsShown(POPUPS.LEVELUP_POPUP));
        Assert.Equal(("+500", "Now open: Bolt"), (play.Text("CoinsText"), play.Text("OpensText")));
        play.Press(Key.Escape);
        // The second visit changes nothing in the player's state, so a popup here would mean that
        // the celebration wasn't remembered.
        EnterLobby();
        play.Advance(1);
        Assert.False(IsShown(POPUPS.LEVELUP_POPUP));
    }

    [Fact]
    public void What_a_level_opens_is_said_when_nothing_else_is_in_front()
    {
        (UserController.Instance.UserOnlineLoginComplete, UserController.Instance.ExtendedUserDataFetchComplete) = (true, true);
        DuzuCache.CelebratedLevel = user.Level;
        user.userData_.RuleUI[RuleType.BOLT] = new() { lvl = user.Level + 1, state = RuleUIState.LIVE };
        user.Xp = PlayerLevelsConfig.Shipped.GetMinXpForLevel(user.Level + 1);
        // Called after `Xp` was raised, so it is given the new level, the one that opens Bolt.
        LevelUpPopup.ToldAfterGame(user.Level);
        // The lobby has something of its own to show.
        (user.MaxPopUpPerLobbyVisit, user.GamesPLayed, DuzuCache.CelebratedLevel) = (2, 3, user.Level - 1);
        EnterLobby();
        // Five seconds are long enough to show that the toast is held back by the popup and isn't
        // merely slow.
        play.Advance(5);
        Assert.Equal((true, false), (IsShown(POPUPS.LEVELUP_POPUP), IsShown(POPUPS.TOAST)));
        play.Press(Key.Escape);
        play.Advance(1);
        // Closing the popup is all it takes: the message has been waiting and needs no new visit.
        Assert.True(IsShown(POPUPS.TOAST));
        Assert.Equal("Now open: Bolt", play.Text("CardText"));
    }

    [Fact]
    public void Who_was_told_to_be_offline_gets_what_they_wanted_when_the_connection_is_there()
    {
        // Plays the moment at which the player's data has arrived, with an online login under way
        // or without one.
        void Load(bool isOnline)
        {
            SessionController.Instance.OnlineLoginInProgress = isOnline;
            ActionOnPlayerLoaded.Create().RunAction();
            play.Advance(1);
        }

        Tap("OnlineButton");
        Load(false);
        Assert.Contains("You're offline", play.Texts);
        // The button isn't pressed again: the wish from the first press must have been kept and is
        // now fulfilled.
        Load(true);
        Assert.True(OnlineGameStartPopupResolver.IsActive());
        play.Press(Key.Escape);
        play.Advance(1);
        Assert.False(PopupController.Instance.IsAnyPopupActive());

        // Who has closed the message has changed their mind.
        Load(false);
        Tap("OnlineButton");
        // Closes the offline message, which must also drop the wish, so the connection that
        // follows opens nothing.
        play.Press(Key.Escape);
        play.Advance(1);
        Load(true);
        Assert.False(PopupController.Instance.IsAnyPopupActive());
    }

    [Fact]
    public void What_a_late_login_says_shows_at_once()
    {
        Assert.NotNull(play.Find("OnlineTxtOld"));
        SetExperiment("duzu_lobby_pointer_ftue", 3);
        // The lobby isn't entered again, so the text has to change in the one that already stands,
        // and within a tenth of a second.
        ActionOnPlayerLoaded.Create().RunAction();
        play.Advance(.1);
        Assert.Equal((false, true), (play.Find("OnlineTxtOld") != null, play.Find("OnlineTxtNew") != null));
    }

    /// <summary>How many slots there are only the server knows. Nothing in the lobby may move when it says so.</summary>
    [Theory, InlineData("", 4, false), InlineData("Art/season-pass|SEASON_PASS", 4, true), InlineData(DuzuCache.AllChests, 5, false)]
    public void The_row_of_chests_begins_with_as_many_places_as_it_had(string seen, int places, bool hasMore)
    {
        DuzuCache.MoreChests = seen;
        // Created only after the cache is set, since it is the beginning of a new row that is
        // tested. The counts below look inside this row alone, so other chests in the lobby don't
        // matter.
        var row = Views.Create("Widgets/ChestSlots", ActionController.Instance.GetLobbyComponentHolder()!.Object);
        play.Advance(.1);
        Assert.Equal((places, hasMore ? 1 : 0), (row.GetComponentsInChildren<ChestSlotComponent>().Count(), row.GetComponentsInChildren<MoreChestSlots>().Count()));
    }

    /// <summary>The button that starts a newcomer's game at once waits for a table, and must not wait for ever.</summary>
    [Fact]
    public void Who_gets_no_first_game_can_press_the_button_again()
    {
        SetExperiment("duzu_lobby_pointer_ftue", 4);
        SessionController.Instance.OnlineLoginInProgress = true;
        // The seized coins bring up a popup in place of the game, so the press leads to no table.
        user.JailingData = new() { coinsSeized = 1200 };
        Tap("OnlineButton");
        Assert.True(IsShown(POPUPS.JAILING_POPUP));
        Assert.True(play.Find<Button>("OnlineButton").Interactable);
    }

    [Fact]
    public void Who_may_not_play_is_told_in_the_lobby_and_stays_there()
    {
        UserController.Instance.ParseUserGetResponse(new() { user = new() { pid = "me" } });
        UserController.Instance.ExtendedUserDataFetchComplete = true;
        // Taken from the controller after the answer has been parsed, because the `user` of
        // `LobbyWorld` need not be the one in use any more.
        var player = UserController.Instance.User!;
        (player.MaxPopUpPerLobbyVisit, player.Receipt) = (2, "valid");
        // An interrupted game is being joined again when the block becomes known.
        GameController.Instance.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 100, default);
        // The mark for the coin popup is set beforehand to show that it doesn't keep the message
        // about the block away. It must also still be set at the end.
        GameController.Instance.ShouldJoinOldRoom = DuzuCache.IsCoinSeizePopupShown = true;
        player.JailingData = new() { isBlocked = true };
        EnterLobby();
        play.Until(() => IsShown(POPUPS.JAILING_POPUP));
        // Both ways back into a game must be given up: the old room that was to be joined and the
        // joining already begun.
        Assert.False(GameController.Instance.ShouldJoinOldRoom || GameController.Instance.IsJoiningRoom());
        Assert.True(DuzuCache.IsCoinSeizePopupShown);
    }

    [Fact]
    public void Whose_block_comes_during_a_game_leaves_it_and_is_told_in_the_lobby()
    {
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        play.Until(() => GameController.Instance.IsActive(), 20);
        play.Advance(1);
        // Run in the middle of the game. The test never enters the lobby itself, so the wait below
        // ends only if the action leads there.
        ActionShowJailingPopup.Create(JailingPopupType.BLOCK).RunAction();
        play.Until(SceneController.Instance.IsLobbyLoaded);
        play.Advance(1);
        Assert.True(IsShown(POPUPS.JAILING_POPUP));
        Assert.Null(GameController.Instance.Game);
    }

    /// <summary>
    /// Read afresh at each use, in the order in which the buttons stand in the layout.
    /// </summary>
    private IEnumerable<string> Row => play.Find("GameButtonGridLayout")!.Children.Select(child => child.Name);

    /// <summary>
    /// The first case shows which number means which button: "4 3 2 1 0" gives Private, Computer,
    /// Local, TwoVsTwo, Online, so 0 is `OnlineButton` and 4 is `PrivateButton`. With an empty
    /// order the connection decides, and offline the local and computer games come first.
    /// </summary>
    [Theory]
    [InlineData("4 3 2 1 0", false, "PrivateButton ComputerButton LocalButton TwoVsTwoButton OnlineButton")]
    [InlineData("", false, "OnlineButton TwoVsTwoButton ComputerButton PrivateButton LocalButton")]
    [InlineData("", true, "LocalButton ComputerButton OnlineButton TwoVsTwoButton PrivateButton")]
    public void The_ways_into_a_game_stand_as_the_server_says_or_as_the_connection_allows(string told, bool isOffline, string row)
    {
        // It may have stood otherwise before.
        user.LobbyButtonOrder = [2, 0, 4, 1, 3];
        // Applies an order that no case expects, so a second call that did nothing would be
        // noticed.
        ActionRearrangeLobbyButton.Create().RunAction();
        // Removing empty entries turns "" into an empty list; otherwise `int.Parse` would be given
        // an empty text and throw.
        user.LobbyButtonOrder = [.. told.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)];
        SessionController.Instance.OfflineLoad = isOffline;
        ActionRearrangeLobbyButton.Create().RunAction();
        Assert.Equal(row.Split(' '), Row);
    }

    [Fact]
    public void A_wide_window_shows_every_way_into_a_game_and_all_can_be_pressed()
    {
        SetExperiment("duzu_2v2_button", 2);
        EnterLobby();
        stage.Fit(new(1920, 1080));
        play.Advance(.1);
        foreach (var id in Row)
        {
            var place = play.Find(id)!.Frame.ToWorld(play.Find(id)!.Frame.Box.Center);
            // World positions count from the middle of the screen, so the limit is half the width
            // plus the strip at one side.
            Assert.InRange(Math.Abs(place.X), 0, stage.ScreenSize.X / 2 + stage.SideWidth);
            // Being in sight isn't enough: a press on the middle of the button must reach it and
            // nothing lying over it.
            Assert.Equal(id, stage.Pointers.TargetAt(place)!.Name);
        }
        // No way left to scroll sideways means that the whole row fits.
        Assert.Equal(0, play.Find<ScrollView>("MenuScroll").Range.X);
    }

    [Theory]
    [InlineData(1920, 1080)]
    [InlineData(720, 1280)]
    public void The_purse_leaves_a_popups_cross_and_title_free_while_something_flies_to_it(int width, int height)
    {
        // Set before `Fit`, so that the new size is worked out with it.
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(width, height));
        var hud = ActionController.Instance.GetLobbyComponentHolder()!.GetLobbyHudComponent();
        var purse = hud.Object.FindDeep("EconomyLayer")!.Frame;
        play.Advance(1);
        var before = purse.Position;
        // The popup still grows.
        PopupController.Instance.ShowPopup(POPUPS.FRIENDS_POPUP_V2);
        // Only a hundredth of a second passes, so the purse has to find its place while the popup
        // hasn't reached its full size.
        stage.Step(.01);
        ((IPurseDisplay)hud).PrepareHudAnimation();
        play.Advance(.5);
        var cross = play.Find("CloseButton")!.Frame.WorldBounds;
        var title = stage.Scenes.FindComponents<FullPanel>(false).First().Object.FindDeep("Title")!;
        play.KeepPicture($"purse-{width}");
        Assert.False(purse.WorldBounds.Overlaps(cross), $"{purse.WorldBounds} over {cross}");
        // The title is checked only in the wide window; in the upright one just the cross has to
        // stay free.
        if (width > height) Assert.False(purse.WorldBounds.Overlaps(title.Frame.WorldBounds), $"{purse.WorldBounds} over {title.Frame.WorldBounds}");
        // What has a purse of its own needs no second one above it.
        PopupController.Instance.ShowPopup(POPUPS.STORE_POPUP_NEW);
        play.Advance(.5);
        Assert.False(hud.IsAboveAll);
        ((IPurseDisplay)hud).AnimateHudBack();
        play.Advance(.5);
        // The position must be exactly the one from before, although two popups have opened since
        // the purse was moved.
        Assert.Equal(before, purse.Position);
    }

    [Fact]
    public void The_purse_is_back_in_its_place_though_a_popup_closed_just_before()
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(1920, 1080));
        var hud = ActionController.Instance.GetLobbyComponentHolder()!.GetLobbyHudComponent();
        var purse = hud.Object.FindDeep("EconomyLayer")!.Frame;
        play.Advance(1);
        var before = purse.Position;
        PopupController.Instance.ShowPopup(POPUPS.FRIENDS_POPUP_V2);
        PopupController.Instance.ShowPopup(POPUPS.SETTING_POPUP);
        ((IPurseDisplay)hud).PrepareHudAnimation();
        play.Advance(.5);
        // Closes the upper popup while the purse is still away from its place. The friends popup
        // stays open, and a tenth of a second later the purse is called back.
        PopupController.Instance.HidePopup(POPUPS.SETTING_POPUP);
        play.Advance(.1);
        ((IPurseDisplay)hud).AnimateHudBack();
        play.Advance(.5);
        Assert.Equal(before, purse.Position);
    }

    [Fact]
    public void The_greeting_stands_beside_the_games_in_a_broad_window_and_above_them_in_an_upright_one()
    {
        // The square window is the border case: it counts as upright.
        foreach (var (width, height, isBeside) in new[] { (1920, 1080, true), (640, 1138, false), (1280, 800, true), (1000, 1000, false) })
        {
            stage.Fit(new(width, height));
            play.Advance(.1);
            var (greeting, menu) = (play.Find("Welcome")!.Frame.WorldBounds, play.Find("GameButtonGridLayout")!.Frame.WorldBounds);
            // Y grows upwards, so above means that the greeting's lower edge is at or over the
            // menu's top. Exactly one of the two arrangements may hold in each window.
            Assert.Equal(isBeside, greeting.Right <= menu.X);
            Assert.Equal(!isBeside, greeting.Y >= menu.Top);
        }
    }

    /// <summary>Each pointer is a way of its own: who is shown it, and whether dusk lies over the rest.</summary>
    [Theory]
    [InlineData(1, 0, "")]
    [InlineData(2, 0, "HandPointer FTUEOverlay")]
    [InlineData(4, 0, "HandPointerNew")]
    [InlineData(4, 4, "")]
    [InlineData(5, 0, "HandPointerNew FTUEOverlay Mascott")]
    [InlineData(5, 1, "", 3)]
    public void A_newcomer_is_shown_where_to_begin(int variant, int gamesPlayed, string shown, int onDevice = 0)
    {
        // The last case depends on this: one game played is below the threshold of 3, yet with
        // three games on the device no pointer may appear. In the case with four games played, the
        // player's own count is enough.
        DuzuCache.GamesOnDevice = onDevice;
        SetExperiment("duzu_lobby_pointer_ftue", variant);
        (user.userData_.ftueGamesThreshold, user.GamesPLayed) = (3, gamesPlayed);
        EnterLobby();
        play.Advance(4);
        // `Where` keeps the order of this array, so the expected parts must be listed in the same
        // order in the cases above.
        Assert.Equal(shown.Split(' ', StringSplitOptions.RemoveEmptyEntries), new[] { "HandPointer", "HandPointerNew", "FTUEOverlay", "Mascott" }.Where(part =>
            play.Find(part) != null));
        if (play.Find("FTUEOverlay") == null) return;
        // Only the big button can be pressed; a press beside it ends the lesson.
        Assert.Equal("OnlineButton", stage.Pointers.TargetAt(play.Find("OnlineButton")!.Frame.Position)!.Name);
        stage.Fit(new(1920, 1080));
        play.Advance(.1);
        // Fifty units inside the left edge of the window, in the strip beside the actual screen:
        // the overlay has to take presses there too.
        play.Tap(new System.Numerics.Vector2(-stage.ScreenSize.X / 2 - stage.SideWidth + 50, 0));
        Assert.Null(play.Find("FTUEOverlay"));
        // The press must end with the lesson and not go on to something beneath it.
        Assert.False(PopupController.Instance.IsAnyPopupActive());
    }

    [Fact]
    public void Who_is_known_as_a_newcomer_only_after_a_while_is_shown_where_to_begin_all_the_same()
    {
        EnterLobby();
        play.Advance(1);
        Assert.Null(play.Find("FTUEOverlay"));
        SetExperiment("duzu_lobby_pointer_ftue", 2);
        (user.userData_.ftueGamesThreshold, user.GamesPLayed) = (3, 0);
        // Tells the standing lobby that the player is loaded, without a new visit. No time passes
        // before the check, so the overlay must be there at once.
        play.Find("OnlineButton")!.GetComponentInParent<LobbyComponent>()!.OnPlayerLoaded();
        Assert.NotNull(play.Find("FTUEOverlay"));
    }

    [Fact]
    public void The_players_of_the_last_game_wait_on_their_podium_also_after_a_restart()
    {
        // As long as no last game is stored, the greeting stands where the podium will be.
        Assert.NotNull(play.Find("Welcome"));
        new LastGame { Players = [new() { Name = "Marmalade", Colour = "red", Place = 2, IsMe = true }, new() { Name = "Clover", Colour = "blue", Place = 1 }] }.Save();
        // The game was only saved, so after this the podium can come from nothing but what is
        // stored.
        Restart();
        EnterLobby();
        Assert.Null(play.Find("Welcome"));
        var names = play.Find("Podium")!.GetComponentsInChildren<LobbyFigure>()
            .ToDictionary(figure => figure.Object.GetComponentInChildren<Label>()!.Text, figure => figure.Frame.Position.Y);
        // Nothing that only shines lies in the way of what can be touched.
        foreach (var toy in stage.Scenes.FindComponents<ThemeInteractibleElement>().Where(toy => Math.Abs(toy.Frame.Position.X) < 600))
            Assert.Same(toy.Object, stage.Pointers.TargetAt(toy.Frame.ToWorld(toy.Frame.Box.Center)));
        // Clover came first and so stands higher. The player's own figure says "You" instead of
        // Marmalade.
        Assert.Equal(["Clover", "You"], names.OrderByDescending(name => name.Value).Select(name => name.Key));
    }

    [Fact]
    public void The_names_of_a_team_on_the_podium_can_be_told_apart()
    {
        string[] names = ["Bot Valerie", "Bot Matilda", "Bot Barbara", "You"];
        // `i / 2 + 1` gives the places 1, 1, 2, 2, so two figures share each step, where long
        // names are most likely to meet.
        new LastGame { Players = [.. names.Select((name, i) => new LastGame.Player { Name = name, Colour = "red", Place = i / 2 + 1, IsMe = i == 3 })] }.Save();
        Restart();
        EnterLobby();
        var labels = play.Find("Podium")!.GetComponentsInChildren<LobbyFigure>()
            .Select(figure => figure.Object.GetComponentInChildren<Label>()!.Frame.WorldBounds).ToArray();
        Assert.Equal(4, labels.Length);
        // Each label overlaps itself, so exactly one match means that it touches no other. The
        // comparisons are strict: labels that only share an edge don't count.
        Assert.All(labels, label => Assert.Single(labels, other => other.X < label.Right && label.X < other.Right && other.Y < label.Top && label.Y < other.Top));
    }

    /// <summary>When nobody is there, nothing is drawn; a touch brings the lobby back to life.</summary>
    [Fact]
    public void A_lobby_that_is_left_alone_comes_to_rest()
    {
        // Clears the mark and lets half a second pass: if it is set again, something in the lobby
        // has asked to be drawn.
        bool Moves()
        {
            stage.NeedsDraw = false;
            play.Advance(.5);
            return stage.NeedsDraw;
        }
        Assert.True(Moves());
        play.Advance(62);
        Assert.False(Moves());
        // Far from the button's own origin, so the touch is meant to wake the lobby and not to
        // press the button.
        play.Tap(play.Find("OnlineButton")!.Frame.ToWorld(new(0, 2000)));
        Assert.True(Moves());
    }

    [Fact]
    public void The_great_button_says_what_the_player_has_chosen_last()
    {
        // The 700 coins from `LobbyWorld` wouldn't cover the bet of 2000 that is chosen below.
        user.Coins = 5000;
        SetExperiment(ExperimentNames.DUZU_GAME_JOIN_REVAMP, 5);
        EnterLobby();
        var before = play.Text("OnlineBet");
        ActionShowOnlineGamePopup.CreateOnline(GameType.TYPE_1v1, RuleType.CLASSIC).RunAction();
        play.Advance(2);
        // The object is dropped at once, so the button can learn of the bet only if setting it
        // stores it.
        new StartChoices(GameType.TYPE_1v1, false).Bet = 2000;
        OnlineGameStartPopupResolver.Hide();
        // The lobby isn't entered again: closing the popup must be enough for the button to show
        // the new bet.
        play.Advance(1);
        Assert.NotEqual(before, play.Text("OnlineBet"));
    }
}
