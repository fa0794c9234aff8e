namespace Duzu.Tests;

/// <summary>A newcomer's first game, from the first screen on.</summary>
public sealed class TutorialTests : OnlineLobby
{
    protected override bool BeginsWithFirstGame => true;

    private FtueV2Overlay? Overlay => stage.Scenes.FindComponents<FtueV2Overlay>(false).LastOrDefault();
    private bool Says(string text) => play.Texts.Any(shown => shown.Contains(text, StringComparison.Ordinal));

    public override void Dispose()
    {
        Network.Pretended = null;
        base.Dispose();
    }

    private void Begin()
    {
        Await(() => IsShown(POPUPS.FTUE_V3_START_SCREEN) && LoginController.Instance.IsLoggedIn);
        play.Advance(1);
        play.Tap("practiseBtn");
        Await(() => Says("Race home!"));
        play.Advance(1);
    }

    private void TapDie()
    {
        play.Advance(.5);
        play.Tap(ActionController.Instance.componentHolder_!.PlayerController.GetPlayerComponent(GameController.Instance.MyIndex)!.DiceRef.Object);
    }

    /// <summary>Taps the yard where it's farthest from the pawn that can move.</summary>
    private void TapYard()
    {
        play.Advance(.5);
        var (table, pawn) = (ActionController.Instance.componentHolder_!, ActionController.Instance.componentHolder_!.PawnManager.GetAllPawns()
            .Single(pawn => pawn.isActive).Frame.WorldBounds.Center);
        var yard = table.boardComponent.GetPlayerBaseByIndex(GameController.Instance.MyIndex)!.Frame.WorldBounds;
        play.Tap(new System.Numerics.Vector2(pawn.X < yard.Center.X ? yard.Right - 5 : yard.X + 5, pawn.Y < yard.Center.Y ? yard.Top - 5 : yard.Y + 5));
    }

    private void TapPawn()
    {
        play.Advance(.5);
        var pawn = ActionController.Instance.componentHolder_!.PawnManager.GetAllPawns().Single(pawn => pawn.isActive).Bounds;
        // People press its head.
        play.Tap(pawn.Center + new System.Numerics.Vector2(0, pawn.Height * .4f));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_closes_the_game_at_the_first_choice_or_in_the_lesson_finds_it_again(bool learns)
    {
        if (learns)
        {
            Begin();
            GameController.Instance.RouterForceKick();
        }
        Await(() => IsShown(POPUPS.FTUE_V3_START_SCREEN) && LoginController.Instance.IsLoggedIn);
        play.Advance(1);
        Restart();
        LoginController.Instance.ReloadGame();
        Await(() => !IsShown(POPUPS.FTUE_V3_START_SCREEN));
        Await(() => IsShown(POPUPS.FTUE_V3_START_SCREEN));
    }

    [Fact]
    public void Who_is_new_on_a_device_where_somebody_else_has_played_has_a_first_game_too()
    {
        Await(() => IsShown(POPUPS.FTUE_V3_START_SCREEN) && LoginController.Instance.IsLoggedIn);
        var first = Player.Pid;
        DuzuCache.FirstGameLoadDone = true;
        DuzuCache.SaveUserModel("");
        DuzuCache.SaveUserInfo("", 0, "", "");
        LoginController.Instance.ReloadGame();
        Await(() => !IsShown(POPUPS.FTUE_V3_START_SCREEN));
        Await(() => IsShown(POPUPS.FTUE_V3_START_SCREEN) && Player.Pid != first);
    }

    [Fact]
    public void Who_does_what_is_lit_catches_a_pawn_comes_home_and_plays_on_with_a_golden_die()
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        Begin();
        // Only what is lit can be pressed.
        Assert.ThrowsAny<Exception>(TapDie);
        play.Tap("introInfoScreen");
        Await(() => Says("Tap to continue"));
        play.Advance(.5);
        play.Tap("_raycastBlockerOverlayHandler");
        var isBroad = false;
        foreach (var (before, tap) in new (string, Action)[]
        {
            ("Roll the die!", TapDie), ("A six!", TapYard), ("Roll again!", TapDie), ("Catch it!", TapPawn), ("Caught!", TapDie), ("Go home!", TapPawn),
            ("Tap to continue", () => play.Tap("_raycastBlockerOverlayHandler")),
            ("You're ahead!", TapDie),
        })
        {
            Await(() => Says(before));
            play.Advance(before == "Caught!" ? 2 : .5);
            if (before == "Roll again!")
            {
                // What is told of somebody else's roll doesn't cover the die.
                GameController.Instance.Processed.Tell(new DiceRollAckPacket
                {
                    Index = GameController.Instance.MyIndex ^ 2, Steps = new() { steps = [nameof(FtueStep.NEARER_TO_REWARD)] },
                });
                play.Advance(1);
            }
            if (before == "You're ahead!")
            {
                // What is won can't be lost by leaving.
                Ftuev2Controller.AskToLeave(ExitFromGameType.LEAVE_GAME);
                play.Advance(1);
                Assert.True(Says("The die is yours!"));
                PopupController.Instance.HidePopup(POPUPS.FTUEV2_LEAVE_GAME_POPUP);
                play.Advance(1);
            }
            // The hand goes on pointing at it in a window of another shape.
            isBroad = !isBroad;
            stage.Fit(isBroad ? new(1280, 720) : new(640, 1138));
            play.Advance(1);
            var table = ActionController.Instance.componentHolder_!;
            if (Overlay!.Object.FindDeep("_handPointer") is { IsActive: true } hand)
            {
                var die = table.PlayerController.GetPlayerComponent(GameController.Instance.MyIndex)!.DiceRef.Frame.WorldBounds;
                var target = table.PawnManager.GetAllPawns().Find(pawn => pawn.isActive) is { } pawn ? pawn.Bounds : die;
                Assert.True(target.Contains(hand.Frame.Position), $"{before} {hand.Frame.Position} {target}");
            }
            tap();
        }
        Await(() => Ftuev2Controller.Instance.FtueFirstPhaseDone && InventoryController.Instance.IsInventoryIdOwned("dice", "684"));
        play.Advance(1);
        Assert.Equal(5500, Player.Coins);
        // Now any pawn can go, also one that had no lesson.
        var free = ActionController.Instance.componentHolder_!.PawnManager.GetPawnById(2, GameController.Instance.Game!.GetMyPlayer()!)!;
        var cell = free.cellIndex_;
        play.Tap(free.Bounds.Center + new System.Numerics.Vector2(0, free.Bounds.Height * .4f));
        Await(() => free.cellIndex_ != cell);

        // From there the menu leads to other games, too.
        play.Advance(1);
        play.Tap("Menubutton");
        play.Advance(1);
        play.Tap("playOfflineBtn");
        play.Advance(1);
        Assert.True(Says("The die is yours!"));
        play.Tap("Leave");
        // Why, if they like to say it.
        play.Advance(1);
        play.Tap("SkipButton");
        Await(() => GameController.Instance.Game is { IsOfflineGame: true } game
            && game.SeatedPlayers.Select(player => player.Name).Order().SequenceEqual(["Player 1", "Player 2"]) && SceneController.Instance.IsInGame());
    }

    [Fact]
    public void Who_plays_by_keys_reads_on_by_Enter()
    {
        Begin();
        play.Press(Key.Enter);
        Await(() => !Says("Race home!") && Says("Tap to continue"));
        // Whoever has looked for another way comes back to the words.
        string Next()
        {
            play.Press(Key.Tab);
            return ((Control)stage.Pointers.Focus!).Object.Name;
        }
        Assert.Equal(["tapToContinue", "Skip", "tapToContinue"], [Next(), Next(), Next()]);
        play.Press(Key.Enter);
        Await(() => Says("Roll the die!"));
    }

    [Fact]
    public void Who_comes_back_to_the_table_is_shown_the_die_and_learns_on()
    {
        Begin();
        play.Tap("introInfoScreen");
        Await(() => Says("Tap to continue"));
        play.Advance(.5);
        play.Tap("_raycastBlockerOverlayHandler");
        Await(() => Says("Roll the die!"));
        TakeAnotherNetwork(Reachability.ReachableViaCarrierDataNetwork);
        Await(() => Overlay?.Object.FindDeep("_handPointer")!.IsActive == true);
        TapDie();
        Await(() => Says("A six!"));
        // A choice shows by itself.
        TakeAnotherNetwork(Reachability.ReachableViaLocalAreaNetwork);
        Await(() => Overlay?.Object.FindDeep("_overlayImage")!.IsActive == false
            && ActionController.Instance.componentHolder_!.PawnManager.GetAllPawns().Exists(pawn => pawn.isActive));
        TapPawn();
        Await(() => Says("Roll again!"));
    }

    /// <summary>Another server's lesson: it ends its first part early, and has fewer words.</summary>
    [Fact]
    public void In_a_lesson_of_another_order_the_player_is_free_where_nothing_is_explained_and_learns_on()
    {
        SetContent("tutorial", """
            {
              "pawns": [-1, 54, 45, -2], "computerPawns": [31, 6, -1, -1], "start": ["SHOW_BASE", "SHOW_BASE_INFO_1", "SHOW_BASE_INFO_2", "SHOW_BASE_INFO_3"],
              "lessons": [
                { "pawn": 0, "from": -1, "roll": 6, "rolled": [], "moved": ["SIX_GIVES_EXTRA_ROLL"] },
                { "pawn": 0, "from": 1, "roll": 4, "rolled": [], "moved": ["SHOW_PROGRESS", "GAME_RESUME"] },
                { "pawn": 1, "from": 54, "roll": 3, "rolled": ["PAWN_HIGHLIGHT_HOME"], "moved": ["YOU_WON_GAME"] }
              ],
              "end": { "roll": 4, "rolled": [] }, "prize": { "coins": 500, "assets": { "reward": { "dice": { "id": ["684"] } } } }
            }
            """);
        Begin();
        play.Tap("introInfoScreen");
        play.Advance(1);
        TapDie();
        AwaitChoice();
        TapPawn();
        Await(() => Says("Roll again!"));
        TapDie();
        AwaitChoice();
        TapPawn();
        Await(() => Ftuev2Controller.Instance.FtueFirstPhaseDone);
        play.Advance(3);
        TapDie();
        Await(() => Says("Go home!"));
        play.Advance(1);
        Assert.Equal(1, Overlay!.Object.FindDeep("topPanel")!.GetComponent<CanvasGroup>()!.Opacity);
        TapPawn();
        Await(() => Says("You've got it!"));
        play.Advance(4);
        Assert.False(Says("You've got it!"));
        TapDie();
        AwaitChoice();
    }

    private void AwaitChoice() => Await(() => ActionController.Instance.componentHolder_!.PawnManager.GetAllPawns().Exists(pawn => pawn.isActive));

    private void TakeAnotherNetwork(Reachability network)
    {
        var before = GameController.Instance.Game;
        Network.Pretended = network;
        Await(() => GameController.Instance.Game is { } game && game != before && SceneController.Instance.IsInGame());
    }

    [Fact]
    public void Who_knows_the_game_leaves_for_the_lobby_and_is_never_asked_again()
    {
        Begin();
        play.Tap("Skip");
        play.Advance(1);
        Assert.True(IsShown(POPUPS.FTUEV2_LEAVE_GAME_POPUP));
        play.Tap("Leave");
        // They have said why.
        Await(() => InLobby);
        LoginController.Instance.ReloadGame();
        play.Advance(.5);
        Await(() => InLobby && LoginController.Instance.IsLoggedIn);
        Assert.False(IsShown(POPUPS.FTUE_V3_START_SCREEN));
    }

    [Fact]
    public void Where_the_first_game_is_to_be_finished_who_leaves_it_can_begin_again()
    {
        SetContent("tutorial.experiments", """{ "duzu_ftue_v3_start_screen": 3, "duzu_radical_active_gf": 2 }""");
        Await(() => IsShown(POPUPS.FTUE_V3_START_SCREEN) && LoginController.Instance.IsLoggedIn);
        LoginController.Instance.ReloadGame();
        Await(() => !IsShown(POPUPS.FTUE_V3_START_SCREEN));
        Begin();
        play.Tap("Skip");
        play.Advance(1);
        play.Tap("Leave");
        Await(() => IsShown(POPUPS.FTUE_V3_START_SCREEN) && GameController.Instance.Game == null);
        play.Advance(1);
        Assert.Equal("", SceneController.Instance.CurrentSceneName);
        Await(() => stage.Sound.Mixer.Playing(SOUNDPOOL.MUSIC).Length == 1);
        GoBack(thenShown: POPUPS.EXIT_CONFIRMATION);
        GoBack(thenShown: POPUPS.FTUE_V3_START_SCREEN);
        play.Tap("onlineBtn");
        Await(() => SceneController.Instance.IsInGame() && !IsShown(POPUPS.FTUE_V3_START_SCREEN));
    }

    private void GoBack(int thenShown)
    {
        stage.Pointers.GoBack();
        play.Advance(1);
        Assert.Equal(POPUPS.PathOf(thenShown), POPUPS.PathOf(PopupController.Instance.Foremost?.GetComponent<PopupComponent>()!.PopUpHashId ?? 0));
    }

    [Fact]
    public void Before_the_lobby_the_back_key_closes_what_is_open_and_asks_before_it_ends_the_game()
    {
        Await(() => IsShown(POPUPS.FTUE_V3_START_SCREEN) && LoginController.Instance.IsLoggedIn);
        play.Advance(1);
        play.Tap("computerBtn");
        play.Advance(1);
        GoBack(thenShown: POPUPS.FTUE_V3_START_SCREEN);
        GoBack(thenShown: POPUPS.EXIT_CONFIRMATION);
        LoginController.Instance.OnLogout();
        play.Advance(3);
        GoBack(thenShown: POPUPS.EXIT_CONFIRMATION);
        stage.Pointers.GoBack();
        play.Advance(1);
        play.Tap("guestLoginButton");
        // A login that runs isn't interrupted.
        stage.Pointers.GoBack();
        Assert.False(IsShown(POPUPS.EXIT_CONFIRMATION));
    }

    [Theory]
    [InlineData(ExitFromGameType.PLAY_ONLINE, false), InlineData(ExitFromGameType.PLAY_WITH_FRIENDS, true)]
    public void Who_would_rather_play_with_people_is_at_a_table_at_once(ExitFromGameType wish, bool isPrivate)
    {
        Begin();
        var lesson = GameController.Instance.Game!.RoomId;
        Ftuev2Controller.AskToLeave(wish);
        play.Advance(1);
        play.Tap("Leave");
        Await(() => GameController.Instance.Game is { } game && game.RoomId != lesson && SceneController.Instance.IsInGame());
        play.Advance(2);
        Assert.Equal((isPrivate, false), (GameController.Instance.Game!.IsPrivate(), Ftuev2Controller.Instance.isEnabled));
        Assert.True(GameController.Instance.Game.BetAmount > 0);
    }

    [Fact]
    public void Who_goes_straight_into_a_game_is_shown_once_where_to_tap()
    {
        Await(() => IsShown(POPUPS.FTUE_V3_START_SCREEN) && LoginController.Instance.IsLoggedIn);
        play.Advance(1);
        play.Tap("onlineBtn");
        Await(() => Says("Your turn! Tap the die."));
        // In a broad window news stand where this does: they wait.
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(1920, 1010));
        SliderNotificationController.Instance.Enqueue(new BaseProgressionInfo { title_token = "Something else", featureSprite = "Art/coin", to = 1, max = 1 });
        play.Advance(3);
        Assert.Equal((true, false), (Says("Your turn! Tap the die."), Says("Something else")));
        var games = GameController.Instance;
        games.CurrentGameHandler!.OnDiceClick(games.MyIndex, "");
        Await(() => !Says("Your turn! Tap the die."));
        Await(() => Says("Something else"));
    }

    [Theory]
    [InlineData("practiseBtn")]
    [InlineData("onlineBtn")]
    public void Who_finds_no_table_reads_so_and_still_has_a_first_game_before_them(string choice)
    {
        Await(() => IsShown(POPUPS.FTUE_V3_START_SCREEN) && LoginController.Instance.IsLoggedIn);
        stage.Scenes.FindComponents<GameConnectionHandler>(false).Single().Dial = _ => DotNetConnection.Create($"ws://127.0.0.1:{Ports.Take()}");
        play.Advance(1);
        play.Tap(choice);
        Await(() => Says("no connection right now"));
        play.Advance(1);
        Assert.Equal((true, false), (IsShown(POPUPS.FTUE_V3_START_SCREEN), GameController.Instance.IsJoiningRoom()));
        Restart();
        LoginController.Instance.ReloadGame();
        Await(() => !IsShown(POPUPS.FTUE_V3_START_SCREEN));
        Await(() => IsShown(POPUPS.FTUE_V3_START_SCREEN));
    }

    [Fact]
    public void Who_follows_an_invitation_to_a_table_that_is_no_more_hears_so_before_the_first_choice()
    {
        Await(() => IsShown(POPUPS.FTUE_V3_START_SCREEN) && LoginController.Instance.IsLoggedIn);
        (DuzuCache.PrivateRoomCode, InvitationLink.IsFollowed) = ("ABCDEF2", true);
        LoginController.Instance.ReloadGame();
        Await(() => Says("free seat with this code"));
        Assert.True(IsShown(POPUPS.FTUE_V3_START_SCREEN));
    }
}
