/*
 * Plays whole matches at a real table and checks what must hold when something interferes: a
 * reset, a resize, a rebuilt table, a player who leaves, a popup or a key. Start and WaitForMyTurn
 * bring the table to a known state, and RollAndMoveUntil then plays on by taps until the wanted
 * moment comes. Most tests next disturb the table and let the stage advance, because animations,
 * timers and popups move only with the stage's time. Lines gathered in counted show which events
 * were reported, so tests clear it before the step they measure.
 */
using SkiaSharp;

namespace Duzu.Tests;

public sealed class TableTests : BoardWorld
{
    /// <summary>
    /// Plays frame by frame until the condition holds, and fails with the condition's own text
    /// after 20,000 frames, about 333 seconds of play. The condition is asked before each frame, so
    /// nothing happens when it holds already. The tap comes after the step and before the next
    /// check, so a pawn that lights up has been tapped by the time the condition is asked.
    /// </summary>
    private void RollAndMoveUntil(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string what = "")
    {
        for (var i = 0; !condition(); i++)
        {
            Assert.True(i < 20_000, "It never happens: " + what);
            stage.Step(1 / 60.0);
            TapWhatGlows();
        }
    }

    /// <summary>A player may sit down before the server has told where their pawns stand.</summary>
    [Fact]
    public void Pawns_whose_places_come_with_the_games_start_stand_there()
    {
        Start(RuleType.CLASSIC, 2);
        var (rival, pawns) = (Game.SeatedPlayers.First(player => player.Index != Game.MyIndex), Table.PawnManager);
        // A copy is needed, because the player's own positions are cleared below.
        var places = rival.PawnPos.ToArray();
        pawns.RemoveAllPawns(rival.Pid);
        rival.PawnPos.Clear();
        // With no positions there are no pawns to make; the start of the game has to make up for
        // them.
        pawns.IntializePawns(rival);
        foreach (var (pawn, place) in places) rival.PawnPos[pawn] = place;
        ActionStartGame.Create(true).RunAction();
        Assert.Equal(places.Length, pawns.GetAllPawnsByPid(rival.Pid)!.Count);
    }

    [Fact]
    public void A_board_reset_during_a_jump_has_every_pawn_on_its_cell()
    {
        Start(RuleType.CLASSIC, 4);
        for (var round = 0; round < 5; round++)
        {
            RollAndMoveUntil(() => ActionController.Instance.CurrentActionName == nameof(ActionPawnJump));
            // A moment into the jump the pawn is between two cells, so the reset has a real
            // movement to end.
            stage.Advance(.05);
            GameController.Instance.CurrentGameHandler!.ResetActions(false);
            foreach (var player in Game.SeatedPlayers)
                foreach (var (pawnId, cell) in player.PawnPos)
                {
                    var pawn = Table.PawnManager.GetPawnById(pawnId, player)!;
                    Assert.Equal(cell, pawn.cellIndex_);
                    // A movement that outlived the reset would carry the pawn off its cell again.
                    Assert.False(Tweens.IsRunning(pawn.Frame));
                }
            screen.KeepPicture($"reset-{round}");
            // And the game goes on.
            RollAndMoveUntil(() => Game.CurrentIndex != Game.MyIndex);
            // The turn must go away and come back, which fails if the reset left the queue stuck.
            RollAndMoveUntil(() => Game.CurrentIndex == Game.MyIndex);
        }
    }

    [Fact]
    public void A_captured_pawn_whose_way_home_is_cut_short_stands_in_its_place()
    {
        Start(RuleType.CLASSIC, 4);
        // Stops play at the capture, before the pawn has come home.
        RollAndMoveUntil(() => ActionController.Instance.CurrentActionName == nameof(ActionPlaySkullAnimation));
        GameController.Instance.CurrentGameHandler!.ResetActions(false);
        stage.Advance(.5);
        screen.KeepPicture("cut-capture");
        // The figure has its own position inside the pawn; the cut animation must not leave it
        // beside the pawn it belongs to.
        Assert.All(Table.PawnManager.GetAllPawns(), pawn =>
            Assert.InRange((pawn.Object.FindDeep("Stance")!.Frame.Position - pawn.Frame.Position).Length(), 0, 1));
    }

    [Fact]
    public void A_second_player_at_the_device_can_still_choose_a_pawn_at_a_rebuilt_table()
    {
        Start(RuleType.CLASSIC, 2, people: 2);
        // True while the other person has a pawn to choose, that is, a roll has been made and the
        // move is still open.
        bool OtherChooses() => Game.CurrentIndex != Game.MyIndex && Table.PawnManager.GetAllPawns().Exists(pawn => pawn.isActive);
        // RollAndMoveUntil won't do here, as it taps right after each step and would make the
        // choice itself. This loop steps last, so the condition sees the lit pawn before it is
        // tapped.
        for (var i = 0; !OtherChooses(); i++)
        {
            Assert.True(i < 20_000);
            TapWhatGlows();
            stage.Step(1 / 60.0);
        }
        // The table is rebuilt in the middle of the choice. The turn can reach the local player
        // only if the other's pawn can be chosen again.
        ActionController.Instance.StopAllActions(true);
        GameController.Instance.CurrentGameHandler!.Initialize(false);
        RollAndMoveUntil(() => Game.CurrentIndex == Game.MyIndex);
    }

    [Fact]
    public void The_back_key_closes_the_first_winners_result_and_the_others_play_on()
    {
        Start(RuleType.CLASSIC, 3, people: 3);
        var first = Game.SeatedPlayers.First();
        // Shows the result of the first of three winners while the other two still have a game to
        // finish.
        ActionShowGameResultPopup.Create(new() { UserId = first.Pid, Rank = 1, RewardsMeta = [new() { UserId = first.Pid, Rank = 1 }] }, false, false, false, 0,
            false, false).RunAction();
        screen.Until(() => ResultPopups.IsShown);
        stage.Advance(1);
        screen.Press(Key.Escape);
        stage.Advance(1);
        // The popup is gone, but the game is still active and the scene has not changed.
        Assert.Equal((false, true, true), (ResultPopups.IsShown, GameController.Instance.IsActive(), SceneController.Instance.IsInGame()));
    }

    [Theory]
    [InlineData(1600, 900, 1.5f)]
    [InlineData(1024, 768, 1.2f)]
    [InlineData(1000, 1000, 1)]
    [InlineData(500, 1100, 1)]
    public void The_table_fits_a_window_that_is_resized_during_a_jump(int width, int height, float growth)
    {
        // The width rule must be set before the window is fitted, so that the table is laid out by
        // it from the start.
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(640, 1138));
        Start(RuleType.CLASSIC, 4);
        RollAndMoveUntil(() => ActionController.Instance.CurrentActionName == nameof(ActionPawnJump));
        // The resize comes in the middle of a jump, when the pawn is heading for a place worked
        // out for the old size.
        stage.Fit(new(width, height));
        // Going through a turn gives late movements the chance to put something back where it was
        // in the old window.
        RollAndMoveUntil(() => Game.CurrentIndex != Game.MyIndex);
        WaitForMyTurn();
        screen.KeepPicture($"table-{width}x{height}");

        var board = Table.boardComponent.Frame;
        Assert.InRange(board.Scale.X, growth, growth + .3f);
        // The window is centred on the origin and reaches SideWidth further on both sides than the
        // screen itself.
        var (window, field) = (new Box(-stage.ScreenSize.X / 2 - stage.SideWidth, -stage.ScreenSize.Y / 2, stage.ScreenSize.X + 2 * stage.SideWidth,
            stage.ScreenSize.Y), board.WorldBounds);
        foreach (var seat in Table.PlayerController.playerComponents_.Select(seat => seat.Frame.WorldBounds))
        {
            Assert.True(seat.X >= window.X && seat.Right <= window.Right && seat.Y >= window.Y && seat.Top <= window.Top, $"{seat} {window}");
            // Two boxes are apart if they are separated along one axis, so one of the four
            // comparisons is enough.
            Assert.True(seat.Right <= field.X || seat.X >= field.Right || seat.Top <= field.Y || seat.Y >= field.Top, $"{seat} {field}");
            // Gifts and points fly there.
            Assert.True(Table.WorldCanvas.Frame.Contains(seat.Center), $"{seat} {Table.WorldCanvas.Frame.WorldBounds}");
        }
        // The allowed distance grows with the board: 50 units at scale 1, 75 at scale 1.5.
        Assert.All(Table.PawnManager.GetAllPawns(), pawn => Assert.InRange(pawn.cell_!.GetDistance(pawn.Frame.Position), 0, 50 * board.Scale.X));
    }

    [Theory]
    [InlineData("red")]
    [InlineData("green")]
    [InlineData("yellow")]
    [InlineData("blue")]
    public void Where_a_pawn_would_land_is_seen_on_cells_of_every_colour(string player)
    {
        // Approximates how bright a colour looks: each channel is raised to 2.2 and weighted, with
        // green counting most. The added .05 keeps the ratio below finite; white against black
        // gives 1.05 / .05 = 21.
        static float Light(SKColor colour) => .05f + .2126f * MathF.Pow(colour.Red / 255f, 2.2f) + .7152f * MathF.Pow(colour.Green / 255f, 2.2f)
            + .0722f * MathF.Pow(colour.Blue / 255f, 2.2f);
        Start(RuleType.CLASSIC, 4);
        var (board, me) = (Table.boardComponent, Game.SeatedPlayers.First(player => player.Index == Game.MyIndex));
        // Takes one cell of each colour from the numbers 0 to 57; numbers without a cell give null
        // and are dropped by OfType.
        var cells = Enumerable.Range(0, 58).Select(cell => board.GetBoardCell(cell, Game.MyIndex, 0)).OfType<DuzuCell>().DistinctBy(cell => cell.savedCellColor).ToList();
        Assert.True(cells.Count >= 4);
        board.LandingMarks.Add(cells, player);
        var marks = board.LandingMarks.Object.Find("Marks")!.Children.Select(mark => mark.GetComponent<Graphic>()!.Color).ToList();
        // Pairs cell and mark by position, which relies on the marks being children in the order
        // the cells were given.
        Assert.All(cells.Zip(marks), pair =>
        {
            // A cell in no player's colour has an empty name and is measured as cream.
            var colour = PlayerColours.NameOf(pair.First.savedCellColor);
            var (cell, mark) = (Light(ViewValues.Color(colour.Length > 0 ? colour : "cream")), Light(pair.Second));
            Assert.True(MathF.Max(cell, mark) / MathF.Min(cell, mark) > 2.4f, $"{colour} {pair.Second}");
        });
    }

    [Fact]
    public void The_last_move_of_a_rush_is_announced_in_place_of_the_clock()
    {
        Start(RuleType.RUSH, 2);
        Table.RushTimer.EnableTimer();
        Table.RushTimer.StartTimer(100, 30_000, 10_000, startGame: true);
        Assert.Equal((true, false), (screen.Find("TimerText") != null, screen.Find("FinalMoveText") != null));
        // The announcement must replace the clock within this half second, without another call.
        stage.Advance(.5);
        Assert.True(screen.Find("FinalMoveText") != null);
        Assert.DoesNotContain(Table.RushTimer.Object.Descendants(false), part => part.GetComponent<Picture>() != null);
    }

    [Fact]
    public void The_button_to_take_over_from_the_computer_fills_the_seat_beside_the_die()
    {
        Start(RuleType.CLASSIC, 2);
        var seat = Table.PlayerController.GetPlayerComponent(Game.MyIndex)!;
        // The rival's turn alone isn't enough: the local seat must also have put its die away, or
        // the button would have to leave room for it.
        RollAndMoveUntil(() => Game.CurrentIndex != Game.MyIndex && !seat.IsActivated);
        ActionController.Instance.RunAction(ActionAutoBot.Create(Game.MyIndex, true));
        stage.Advance(.1);
        screen.KeepPicture("back-without-die");
        Assert.Equal(seat.Frame.WorldBounds, seat.GetAutoBot().Frame.WorldBounds);

        RollAndMoveUntil(() => seat.IsActivated);
        stage.Advance(.1);
        screen.KeepPicture("back-with-die");
        var die = seat.DiceRef.Frame.WorldBounds;
        // With the die out, the button ends at the die's left edge or at most 30 before it, so the
        // two don't overlap.
        Assert.InRange(seat.GetAutoBot().Frame.WorldBounds.Right, die.X - 30, die.X);
    }

    [Fact]
    public void Pawns_stand_on_a_newly_chosen_board_and_play_goes_on()
    {
        Start(RuleType.CLASSIC, 4);
        // Waits for a pawn to leave its yard, so that the new board has to place pawns on the
        // track as well.
        RollAndMoveUntil(() => Game.SeatedPlayers.Any(player => player.PawnPos.Any(pawn => pawn.Value != BoardPosition.InBase)));
        screen.Until(() => IsSettled);
        // Remembers the cells themselves, not their numbers, as the new board has the same numbers
        // on other objects.
        var old = Table.PawnManager.GetAllPawns().Select(pawn => pawn.cell_).ToHashSet();
        ActionController.Instance.RunAction(ActionInitNewBoard.Create());
        stage.Advance(.1);
        // Four players with four pawns each: none is lost, and none is made twice.
        Assert.Equal(16, Table.PawnManager.GetAllPawns().Count);
        Assert.DoesNotContain(Table.PawnManager.GetAllPawns(), pawn => old.Contains(pawn.cell_));
        RollAndMoveUntil(() => Game.CurrentIndex != Game.MyIndex);
        RollAndMoveUntil(() => Game.CurrentIndex == Game.MyIndex);
    }

    [Fact]
    public void The_lights_of_pawns_at_home_go_out_for_the_next_game()
    {
        Start(RuleType.CLASSIC, 2);
        var seat = Table.PlayerController.GetPlayerComponent(Game.MyIndex)!;
        var light = seat.Object.FindDeep("Pawns")!.Children[0].GetComponent<Shape>()!;
        var dark = light.Color;
        var pawns = Game.GetMyPlayer()!.PawnPos;
        // Asks the handler for the first number between -9 and 190 that counts as home, so the
        // test doesn't depend on how home is numbered.
        pawns[0] = Enumerable.Range(-9, 200).First(GameController.Instance.CurrentGameHandler!.HasReachedHome);
        seat.UpdateHomePawns();
        Assert.NotEqual(dark, light.Color);
        pawns[0] = BoardPosition.InBase;
        seat.UpdateHomePawns();
        // The light must return to the colour it had at the start, not merely change.
        Assert.Equal(dark, light.Color);
    }

    [Fact]
    public void Escape_opens_and_closes_the_menu_and_leaving_leads_to_the_lobby()
    {
        Start(RuleType.BOLT, 2);
        // The menu makes way when the own turn comes.
        WaitForMyTurn();
        var menu = Table.InGameHudComponent.BurgerMenu;
        screen.Press(Key.Escape);
        stage.Advance(.5);
        Assert.True(menu.IsBurgerMenuOpen);
        screen.KeepPicture("menu");
        screen.Press(Key.Escape);
        stage.Advance(.5);
        Assert.False(menu.IsBurgerMenuOpen);

        screen.Tap("Menubutton");
        stage.Advance(.5);
        screen.Tap("LeaveButton");
        stage.Advance(.5);
        screen.KeepPicture("leave");
        screen.Tap("PrimaryButton");
        // The lobby counts as reached either when it reports itself loaded or when it is the
        // current place and its scene is loaded.
        screen.Until(() => SceneController.Instance.IsLobbyLoaded()
            || SceneController.Instance.IsInLobby() && SceneController.Instance.IsSceneLoaded(SceneController.LOBBY_SCENE_NAME));
        stage.Advance(1);
        Assert.Null(GameController.Instance.Game);
        // Someone who left on purpose must not be taken back to the old room.
        Assert.False(GameController.Instance.ShouldJoinOldRoom);

        Start(RuleType.CLASSIC, 4);
        // A second match after leaving has exactly its own 16 pawns, so nothing of the first table
        // is counted with them.
        Assert.Equal(16, Table.PawnManager.GetAllPawns().Count);
    }

    [Fact]
    public void Keys_move_no_pawn_behind_the_open_menu()
    {
        Start(RuleType.CLASSIC, 2);
        // Gives the pawn that can be chosen, or null outside the local turn, so the computer's
        // pawns are not mistaken for a choice.
        Pawn? Choice() => Game.CurrentIndex == Game.MyIndex ? Table.PawnManager.GetAllPawns().Find(pawn => pawn.isActive) : null;
        while (Choice() == null)
        {
            // Space rolls the die here; it is pressed only when no action is running or waiting.
            if (IsSettled) screen.Press(Key.Space);
            stage.Advance(.1);
        }
        screen.Press(Key.Escape);
        stage.Advance(.5);
        // With the menu closed these keys would choose and move a pawn. Behind it the choice must
        // survive all of them.
        foreach (var key in new[] { Key.Space, Key.Enter, Key.Right, Key.Space, Key.Space }) screen.Press(key);
        stage.Advance(.5);
        Assert.Equal((true, true), (Table.InGameHudComponent.BurgerMenu.IsBurgerMenuOpen, Choice() != null));
        screen.Press(Key.Escape);
        stage.Advance(.5);
        // The same key works once the menu has gone, which shows that the choice was still open
        // and only the menu held it back.
        screen.Press(Key.Space);
        stage.Advance(.5);
        Assert.Null(Choice());
    }

    [Theory]
    [InlineData(ExperimentNames.DUZU_BANNER_HUD_SWITCH, true, 1, 1)]
    [InlineData(ExperimentNames.DUZU_BANNER_HUD_SWITCH_BOTTOM, true, 1, -1)]
    [InlineData(ExperimentNames.DUZU_GAME_SCENE_POLISH_EXPERIMENT, false, -1, -1)]
    public void The_buttons_stand_where_the_experiment_puts_them_and_the_menu_opens_beside_its_own(string experiment, bool hasSound, int side, int height)
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(720, 1280));
        // The experiment is set before the table is built, so that the buttons are placed by it.
        ExperimentController.Instance.AddExperiment(experiment, 2);
        Start(RuleType.CLASSIC, 2);
        WaitForMyTurn();
        // This button appears in some arrangements only, and is tapped just when it is there.
        if (screen.Find("botommenuBackBtnRef") is { IsActive: true }) screen.Tap("botommenuBackBtnRef");
        stage.Advance(.5);
        Assert.Equal(hasSound, screen.Find("SoundButton") is { IsActive: true });
        var button = screen.Find("Menubutton")!.Frame.WorldBounds;
        // The origin is the middle of the screen, so the signs tell the corner: (1, 1) is top
        // right, (-1, -1) bottom left.
        Assert.Equal((side, height), (Math.Sign(button.Center.X), Math.Sign(button.Center.Y)));
        screen.Tap("Menubutton");
        stage.Advance(.6);
        screen.KeepPicture($"buttons-{experiment}");
        var menu = screen.Find("burgerMenuLayer")!.Frame.WorldBounds;
        // The menu must stay within the screen's width and lie wholly above or below its button,
        // never over it.
        Assert.True(menu.X >= -stage.ScreenSize.X / 2 && menu.Right <= stage.ScreenSize.X / 2 && (menu.Top < button.Y || menu.Y > button.Top), $"{menu}");
        screen.Tap("LeaveButton");
        stage.Advance(.5);
        Assert.True(IsOver);
        // Declines to leave, as the table is needed for the broad window.
        screen.Tap("SecondaryButton");
        stage.Advance(.5);

        // A broad window has them in its corners.
        stage.Fit(new(1280, 800));
        stage.Advance(.5);
        screen.KeepPicture($"buttons-{experiment}-broad");
        // In a broad window the menu button is at the top for all three experiments, even those
        // that put it at the bottom before.
        Assert.Equal(1, Math.Sign(screen.Find("Menubutton")!.Frame.WorldBounds.Center.Y));
        // The sound button shows here also in the arrangement that hides it in a tall window.
        Assert.True(screen.Find("SoundButton")!.IsActive);
    }

    [Fact]
    public void The_menu_closes_only_when_the_player_must_act_and_never_under_a_finger()
    {
        Start(RuleType.CLASSIC, 2);
        WaitForMyTurn();
        var menu = Table.InGameHudComponent.BurgerMenu;
        // Starts the local turn directly, without waiting for the match to get there. With
        // computerPlays the computer acts for the player, who then has nothing to do.
        void ComeToMyTurn(bool computerPlays)
        {
            Game.GetMyPlayer()!.AutoPlay = computerPlays;
            ActionSetPlayerTurn.Create(Game.MyIndex).RunAction();
            stage.Advance(.5);
        }

        screen.Tap("Menubutton");
        stage.Advance(.5);
        ComeToMyTurn(computerPlays: true);
        Assert.True(menu.IsBurgerMenuOpen);

        var leave = screen.Find("LeaveButton")!.Frame;
        var place = leave.ToWorld(leave.Box.Center);
        // Keeps a finger on the leave button without lifting it.
        stage.Inputs.Down(place);
        stage.Advance(.1);
        // The turn would close the menu, but then the button would vanish before the finger is
        // lifted and the tap would be lost.
        ComeToMyTurn(computerPlays: false);
        Assert.True(menu.IsBurgerMenuOpen);
        // Lifting the finger completes the tap: the menu closes and the question about leaving
        // appears.
        stage.Inputs.Up(place);
        stage.Advance(.5);
        Assert.False(menu.IsBurgerMenuOpen);
        Assert.True(IsOver);
        // Dismisses that question, so that the menu can be opened once more.
        screen.Press(Key.Escape);
        stage.Advance(.5);

        screen.Tap("Menubutton");
        stage.Advance(.5);
        // No finger is down and the player must act, so this time the menu closes.
        ComeToMyTurn(computerPlays: false);
        Assert.False(menu.IsBurgerMenuOpen);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_trail_is_seen_while_its_pawn_moves_and_then_disappears(bool boardIsSetAnew)
    {
        // Counts only marks that are active and lie directly on a cell; those kept elsewhere for
        // later use don't count.
        int Marks() => Table.boardComponent.Object.GetComponentsInChildren<TileTrailMarker>()
            .Count(mark => mark.Object.ActiveSelf && mark.Object.Parent!.GetComponent<DuzuCell>() != null);

        Start(RuleType.CLASSIC, 2);
        UserController.GetCurrentUser()!.SetItemsInUse(new() { trail = "1" });
        // More than two marks mean that the pawn is well on its way and the trail can be seen.
        RollAndMoveUntil(() => Game.CurrentIndex == Game.MyIndex && Marks() > 2);
        screen.KeepPicture("trail");
        // The trail may end in two ways: the reset cuts the move off, or the move comes to its own
        // end. Both must leave the cells bare.
        if (boardIsSetAnew) GameController.Instance.CurrentGameHandler!.ResetActions(false);
        else screen.Until(() => IsSettled);
        stage.Advance(2);
        Assert.Equal(0, Marks());
    }

    [Fact]
    public void Two_quick_taps_make_one_roll()
    {
        Start(RuleType.CLASSIC, 2);
        WaitForMyTurn();
        var dice = Table.PlayerController.GetPlayerComponent(Game.MyIndex)!.DiceRef;
        // Forgets what was reported before, so the single click below can come only from these
        // taps.
        counted.Clear();
        screen.Tap(dice.Object);
        // The second tap follows before the stage is advanced here, so the die must refuse it from
        // its state alone.
        screen.Tap(dice.Object);
        Assert.Single(counted, line => line.StartsWith("dice/dice_click"));
        Assert.True(dice.isRolling_);
        screen.Until(() => !dice.isRolling_);
        Assert.InRange(dice.DiceValue, 1, 6);
    }

    [Fact]
    public void A_charged_die_throbs_in_every_turn()
    {
        Start(RuleType.CLASSIC, 2);
        WaitForMyTurn();
        var seat = Table.PlayerController.GetPlayerComponent(Game.MyIndex)!;
        for (var turn = 0; turn < 2; turn++)
        {
            // The animation is asked for anew in each turn; the second round shows that ending a
            // turn doesn't spoil it for the next.
            seat.DiceRef.EnableChargeAnim(true);
            stage.Advance(.05);
            Assert.True(screen.Find<Cube>("Body").Frame.Scale.X > 1);
            // Plays the end of one turn and the beginning of the next for the seat alone.
            seat.Deactivate();
            seat.Activate();
        }
    }

    [Fact]
    public void Seven_pawns_share_a_cell()
    {
        Start(RuleType.CLASSIC, 4);
        var pawns = 0;
        // The first seven pawns in seating order go to cell 9: four of the first player and three
        // of the second. ToArray takes a copy, as the positions change during the loop.
        foreach (var player in Game.SeatedPlayers)
            foreach (var (pawnId, _) in player.PawnPos.ToArray())
                if (pawns++ < 7) player.PawnPos[pawnId] = 9;
        // Only the data has changed so far; the reset puts the pawns where the data says.
        GameController.Instance.CurrentGameHandler!.ResetActions(false);
        var cell = Table.boardComponent.GetBoardCell(9, 0, 0)!;
        Assert.Equal(7, cell.PawnCount());
        Assert.All(cell.pawns_, pawn => Assert.Equal(.4f, pawn.Frame.Scale.X));
        stage.Advance(.1);
        screen.KeepPicture("seven");
    }

    /// <param name="buttons">The buttons that are pressed, one after the other: leaving first says what it costs.</param>
    /// <param name="replaces">Whether the player stays; null when nothing is said, as the computer plays on anyway.</param>
    [Theory]
    [InlineData("PrimaryButton", true)]
    [InlineData("SecondaryButton PrimaryButton", false)]
    [InlineData("SecondaryButton SecondaryButton", null)]
    [InlineData("", true)]
    public void The_question_who_takes_the_partners_place_is_answered_once(string buttons, bool? replaces)
    {
        Start(RuleType.CLASSIC, 2);
        stage.Advance(.5);
        counted.Clear();
        // With no button pressed, seven seconds pass before the check. The question, given 5000,
        // must have closed itself by then and counted as staying.
        ActionShowReplaceWithBotPopup.Create(5000).RunAction();
        stage.Advance(1);
        screen.KeepPicture("partner");
        foreach (var button in buttons.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            screen.Tap(button);
            stage.Advance(1);
        }
        stage.Advance(6);
        Assert.False(PopupController.Instance.IsAnyPopupActive());
        // Lines with "Btn" are left out, so that only the answer is counted and not the button
        // that gave it.
        var answers = counted.FindAll(line => line.StartsWith("button/2v2_bot_option") && !line.Contains("Btn"));
        // Null expects no answer at all; otherwise there must be exactly one, and it means staying
        // unless it contains "leave".
        Assert.Equal(replaces is { } stays ? [stays] : [], answers.Select(answer => !answer.Contains("leave")));
        // The time of the first question doesn't answer the second.
        ActionShowReplaceWithBotPopup.Create(60_000).RunAction();
        // Longer than the first question was given, so a timer left over from it would close this
        // one.
        stage.Advance(8);
        Assert.True(PopupController.Instance.IsAnyPopupActive());
    }

    [Fact]
    public void A_closed_question_about_the_partners_place_sends_no_answer()
    {
        Start(RuleType.CLASSIC, 2);
        stage.Advance(.5);
        ActionShowReplaceWithBotPopup.Create(5000).RunAction();
        stage.Advance(1);
        // Closes the question from outside, without an answer and before its time is up.
        PopupController.Instance.HideAllActivePopups();
        counted.Clear();
        // The next message is shown by the same popup.
        ActionShowGenericPopup.Create("EXIT_TO_LOBBY", "LEAVE_GAME_CONFIRM_TEXT", () => { }).RunAction();
        // Goes past the time the closed question had. Its timer must neither answer nor hide the
        // message that now uses the popup.
        stage.Advance(6);
        Assert.True(PopupController.Instance.IsAnyPopupActive());
        Assert.DoesNotContain(counted, line => line.StartsWith("button/2v2_bot_option"));

        PopupController.Instance.HideAllActivePopups();
        // The question can still be asked afterwards, so closing it early left nothing that blocks
        // it.
        ActionShowReplaceWithBotPopup.Create(5000).RunAction();
        stage.Advance(1);
        Assert.True(PopupController.Instance.IsAnyPopupActive());
    }

    [Fact]
    public void A_rebuilt_table_still_says_what_to_do()
    {
        Start(RuleType.CLASSIC, 2);
        WaitForMyTurn();
        // Rebuilds the table during the local turn, when the hint is already showing; it must come
        // back in full and not stay faded out.
        GameController.Instance.CurrentGameHandler!.Initialize(false);
        stage.Advance(2);
        Assert.Equal(("Tap the die", 1), (screen.Text("Hint"), screen.Find<CanvasGroup>("HintLine").Opacity));
    }

    [Theory]
    [InlineData(1, "HandImg", "SideHand")]
    [InlineData(2, "SideHand", "HandImg")]
    public void The_hand_comes_from_the_side_when_several_share_the_device(int people, string shown, string hidden)
    {
        Start(RuleType.CLASSIC, 2, people);
        // Looks the seat up on each call, because the current player changes while the test waits.
        SceneObject Seat() => Table.PlayerController.GetPlayerComponent(Game.CurrentIndex)!.Object;
        // A person alone at the device gets the hand in front, two get the one at the side; the
        // other must stay hidden.
        screen.Until(() => Seat().FindDeep(shown)!.IsActive, 60);
        screen.KeepPicture($"hand-{people}");
        Assert.False(Seat().FindDeep(hidden)!.IsActive);
    }

    [Fact]
    public void The_speaker_button_shows_whether_sound_is_on()
    {
        Start(RuleType.CLASSIC, 2);
        WaitForMyTurn();
        string Speaker() => screen.Find<Button>("SoundButton").Icon!.Art;
        Assert.Equal("Art/speaker", Speaker());
        // The setting is changed in a popup, away from the table's own button, which has to follow
        // it.
        ActionShowPopup.Create(POPUPS.SETTING_POPUP).RunAction();
        stage.Advance(1);
        screen.Tap("SoundToggleButton");
        Assert.Equal("Art/speaker-off", Speaker());
    }

    [Fact]
    public void The_rematch_popup_closes_when_everybody_has_answered()
    {
        Start(RuleType.CLASSIC, 2);
        var pids = Game.SeatedPlayers.Select(player => player.Pid).ToList();
        // Refusing and accepting both count as an answer, so the popup must close in either case.
        foreach (var answer in new[] { RematchStatus.REJECT, RematchStatus.ACCEPT })
        {
            ActionShowRematchPopup.Create(pids, Utils.SteadyNow() + 20_000).RunAction();
            stage.Advance(1);
            ActionUpdateRematchStatus.Create(pids[0], RematchStatus.ACCEPT).RunAction();
            // One answer of two is not enough to close it.
            Assert.True(screen.Find("StartButton")!.IsActive);
            screen.KeepPicture("rematch");
            ActionUpdateRematchStatus.Create(pids[1], answer).RunAction();
            stage.Advance(1);
            Assert.False(ActionShowRematchPopup.IsShown);
            // What has been answered doesn't time out any more.
            stage.Advance(25);
            Assert.DoesNotContain(counted, row => row.EndsWith("timerEnd/" + Game.InstanceId, StringComparison.Ordinal));
        }
    }

    [Fact]
    public void The_ring_runs_out_with_the_turn_and_starts_anew_only_after_a_stop()
    {
        Start(RuleType.CLASSIC, 4);
        var picture = Table.PlayerController.GetPlayerComponent(Game.MyIndex)!.ProfilePicComponent;
        // Nobody but the test starts and stops it: the match is over.
        ActionController.Instance.StopAllActions(true);
        GameController.Instance.ResetOldGame();
        var ring = picture.Object.FindDeep("FillImage")!.GetComponent<Shape>()!;
        picture.ProfilePictureTimer(15);
        stage.Advance(6);
        // After 6 of 15 seconds, 1 - 6 / 15 = .6 of the ring is left.
        Assert.InRange(ring.Sweep, .59, .61);
        screen.KeepPicture("ring");
        picture.ProfilePictureTimer(15);
        stage.Advance(2);
        // A start without a stop before it leaves the ring at .6. A fresh start would show 13 /
        // 15, about .87, and running on 7 / 15, about .47.
        Assert.InRange(ring.Sweep, .59, .61);

        picture.ProfilePictureStopTimer();
        picture.ProfilePictureTimer(10);
        stage.Advance(8);
        // After the stop the new time counts from the full ring: 8 of 10 seconds leave .2.
        Assert.InRange(ring.Sweep, .19, .21);
        screen.KeepPicture("ring-last");
        picture.ProfilePictureStopTimer();
        stage.Advance(.1);
        // The server's answer stops it once more.
        picture.ProfilePictureStopTimer();
        stage.Advance(.5);
        Assert.False(ring.IsRunning);
    }

    [Fact]
    public void The_flights_of_experience_points_are_used_again()
    {
        Start(RuleType.CLASSIC, 2);
        for (var i = 0; i < 3; i++)
        {
            Table.boardComponent.GetPlayerBaseByIndex(Game.MyIndex)!.XpFlyAnim(Table.boardComponent.GetWorldPositionCell(20, 0, 0), 5, 10);
            stage.Advance(.5);
            screen.KeepPicture("xp");
            // Searches all scenes from their roots, so flights are found wherever they are kept.
            var flights = stage.Scenes.All.SelectMany(scene => scene.Roots).SelectMany(root => root.GetComponentsInChildren<XpFlight>()).ToArray();
            // Each round needs two flights. If they were made anew, the second round would find
            // four and the third six.
            Assert.Equal(2, flights.Length);
            stage.Advance(1.5);
            // Two seconds after the start both must be free again, or the next round could not
            // take them.
            Assert.All(flights, flight => Assert.True(flight.CanReuse()));
        }
    }

    [Theory]
    [InlineData(nameof(ActionPawnJump))]
    [InlineData(nameof(ActionPawnEvent))]
    [InlineData(nameof(ActionTakePawnToBase))]
    public void A_player_who_leaves_during_a_move_holds_up_nobody(string step)
    {
        Start(RuleType.CLASSIC, 4);
        // Stops play inside the given step: a jump, a pawn's event or a captured pawn's way to its
        // base.
        RollAndMoveUntil(() => ActionController.Instance.CurrentActionName == step);
        // All players leave, so the one whose pawn is moving is surely among them.
        foreach (var player in Game.SeatedPlayers) ActionPlayerLeave.Create(player.Pid, player.Index).RunAction();
        // Checked without advancing the stage: leaving itself must end the step, not its animation
        // running out.
        Assert.NotEqual(step, ActionController.Instance.CurrentActionName);
    }

    [Fact]
    public void A_table_that_is_set_up_twice_at_once_has_its_pawns_on_the_second_board()
    {
        Start(RuleType.CLASSIC, 2);
        // The table is rebuilt while an action is running, so there is something left over for the
        // new table to cope with.
        RollAndMoveUntil(() => ActionController.Instance.HasRunningQueuedAction);
        GameController.Instance.CurrentGameHandler!.Initialize(false);
        // The second set-up starts before the first has had any time, so pawns meant for the first
        // board must not end up on it.
        GameController.Instance.CurrentGameHandler.Initialize(false);
        screen.Until(() => IsSettled && Table.PawnManager.GetAllPawns().Count > 0);
        // Both directions are checked: the pawn's cell must still exist, and the cell must know
        // the pawn.
        Assert.All(Table.PawnManager.GetAllPawns(), pawn => Assert.True(pawn.cell_.Exists() && pawn.cell_.pawns_.Contains(pawn)));
    }

    [Fact]
    public void Partners_have_the_same_letter_on_the_board_and_in_the_result()
    {
        // Start offers only the games for two and for four on their own, so the game of partners
        // is joined directly.
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_2v2, 1, 3, ConstantsDuzu.GameColorOrder[1]);
        screen.Until(() => GameController.Instance.Game?.IsActive() == true && Table != null && IsSettled);
        var letters = Game.SeatedPlayers.ToDictionary(player => player.Index, player =>
            Table.boardComponent.GetPlayerBaseByIndex(player.Index)!.Object.GetComponentInChildren<TeamNameBanner>()!.Object.GetComponentInChildren<Label>()!.Text);
        screen.KeepPicture("teams");
        Assert.Equal(["A", "B"], letters.Values.Distinct().Order());
        // Partners sit opposite each other: (1 + 2) % 4 = 3 and (3 + 2) % 4 = 1.
        Assert.All(letters, letter => Assert.Equal(letter.Value, letters[(letter.Key + 2) % 4]));

        // The result calls them as the board did, whoever wins.
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.RESULT_POPUP_2V2)!;
        PopupController.Instance.ShowPopup(popup);
        // Lets each player win in turn, so both teams are shown as winners and by either partner.
        foreach (var winner in Game.SeatedPlayers.ToArray())
        {
            var result = new WinMeta { UserId = winner.Pid };
            // Rank 1 goes to the winner and the partner, found by their shared letter, and rank 2
            // to the other team.
            result.RewardsMeta.AddRange(Game.SeatedPlayers.Select(player => new PlayerEndMeta
            {
                UserId = player.Pid, Index = player.Index, Rank = letters[player.Index] == letters[winner.Index] ? 1 : 2,
            }));
            popup.GetComponent<ResultPopupTwoVTwo>()!.SetResults(result, true, false, false, 0);
            Assert.Equal(letters[winner.Index], screen.Text("WinnerLetter"));
        }
    }

    [Fact]
    public void A_collected_die_shows_its_look_before_and_during_the_roll()
    {
        Start(RuleType.CLASSIC, 2);
        WaitForMyTurn();
        var dice = Table.PlayerController.GetPlayerComponent(Game.MyIndex)!.DiceRef;
        var cube = dice.Object.GetComponentInChildren<Cube>(true)!;
        // The level matters as well as the id: "22" has wings at level 3 but not at level 1.
        foreach (var (id, level, look) in new[] { ("1", 1, "die-log"), ("22", 1, "die-royal"), ("22", 3, "die-royal-winged"), ("default", 1, "die") })
        {
            dice.SetSkin(id, level);
            // Taking the look's name off leaves just the number. A face of another look would keep
            // part of its name and fail to parse.
            Assert.Equal([5, 2, 4, 3, 1, 6], cube.Faces.Select(face => int.Parse(face.Replace($"Art/{look}-", ""))));
            var whole = dice.Object.GetComponentsInChildren<Picture>().FirstOrDefault(picture => picture.Art == $"Art/{look}-corner");
            // The plain one lies under its logo.
            Assert.Equal((id != "default", id == "default"), (whole != null, cube.Enabled));
        }
        TapWhatGlows();
        stage.Advance(.1);
        // The last look set is the ordinary one, and its cube must stay visible while it rolls.
        Assert.True(cube.Enabled && dice.isRolling_);
    }
}
