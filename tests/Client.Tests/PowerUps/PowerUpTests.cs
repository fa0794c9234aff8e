/*
 * Plays matches through the client against a backend held by the test, and checks how power-ups
 * and re-rolls are chosen, paid for, taught and offered, and how power play makes them free. Most
 * tests at a table go the same way: Begin stores the number of games played and joins, AwaitTurn
 * plays on until the player's die can be tapped, and Choose picks a toggle in the tray. What
 * matters to a game from its start, such as experience, experiments and preferences, is set before
 * Begin. The checks compare the stored cash with the player in the running game, the die and what
 * is on the screen.
 */
using Duzu.Backend.PowerPlay;
using Microsoft.Extensions.DependencyInjection;

namespace Duzu.Tests;

public sealed class PowerUpTests : OnlineLobby
{
    /// <summary>Gives the same dice every time: until a power-up helps, chance would play for minutes.</summary>
    protected override void Replace(IServiceCollection services) => services.AddSingleton<Func<Random>>(() => new Random(1));

    /// <summary>
    /// Looked up on every access, as is Seat, because AwaitTurn may leave a finished game for
    /// another one. A component kept in a variable would then belong to the table that was left.
    /// </summary>
    private static ComponentHolder Table => ActionController.Instance.componentHolder_!;
    private static PlayerComponent Seat => Table.PlayerController.GetPlayerComponent(GameController.Instance.MyIndex)!;
    /// <summary>
    /// Comes from the backend's store and not from the client, so comparing it with the player in
    /// the game checks that both sides agree.
    /// </summary>
    private long Cash => Service<PlayerStore>().Find(Player.Pid)!.Cash;

    /// <summary>
    /// The default of 2 games played keeps a test clear of the first game, where power-ups are held
    /// back until a pawn has come out.
    /// </summary>
    private void Begin(int played = 2, GameType table = GameType.TYPE_1v1)
    {
        // Stored before the table is joined, so that the game starts with this count.
        backend.Database.Change(() => backend.Database.Execute("UPDATE players SET played = $played WHERE pid = $pid",
            ("$played", played), ("$pid", Player.Pid)));
        JoinTable(table);
        // An active game alone isn't enough, since the tests tap pawns and buttons as soon as this
        // returns. The pattern is also false while there is no component holder.
        Await(() => GameController.Instance.Game?.IsActive() == true && ActionController.Instance.componentHolder_ is { boardComponent.IsInitialized: true });
    }

    /// <summary>
    /// The condition doesn't only look: each time it is asked, it also plays on, so that turns pass
    /// until the player may roll. Only then does it become true.
    /// </summary>
    private void AwaitTurn() => Await(() =>
    {
        // Few games end so early that nothing of it has happened.
        if (ResultPopups.IsShown) PlayAnother();
        // A move that waits for the player to pick a pawn would hold up the game, so an active
        // pawn is tapped wherever it stands.
        if (Table.PawnManager.GetAllPawns().Find(pawn => pawn.isActive) is { } pawn) play.Tap(pawn.Frame.Position);
        ComeBack();
        // The turn alone isn't enough: the player must be at the roll and not at the move, and the
        // die must be tappable and at rest. Otherwise the next tap of a test would be lost.
        return GameController.Instance.IsMyTurn() && GameController.Instance.Game!.GetMyPlayer()!.IsInDiceRoll
            && Seat.DiceRef is { IsRunning: true, CanTap: true, isRolling_: false };
    });

    /// <summary>
    /// Runs inside the condition of AwaitTurn, so the waiting in Begin is nested in the waiting
    /// there. The new game starts with 3 games played, whatever the test began with.
    /// </summary>
    private void PlayAnother()
    {
        SceneController.Instance.loadLobbyScene(true);
        play.Advance(2);
        Begin(3);
    }

    /// <summary>
    /// The place counts toggles from zero and isn't the id of the power-up: Choose(3) leaves the
    /// die with id "4". It needs a turn that AwaitTurn has reached.
    /// </summary>
    private void Choose(int place)
    {
        play.Advance(.1);
        play.Tap(Seat.Object.GetComponentInChildren<SeatPower>()!.Object.GetComponentInChildren<Engine.Button>()!.Object);
        // The tray needs this time to open before its toggles are looked for.
        play.Advance(.3);
        play.Tap(Table.PowerupLayer.Object.GetComponentsInChildren<PowerToggle>().ElementAt(place).Object);
        play.Advance(.1);
    }

    [Fact]
    public void What_is_chosen_in_the_tray_is_rolled_and_paid_once()
    {
        Begin();
        AwaitTurn();
        Choose(3);
        // Choosing puts the id on the die but takes nothing yet: all 50 are still in the store
        // until the roll.
        Assert.Equal(("4", 50L), (Seat.DiceRef.PowerId, Cash));
        play.Tap(Seat.DiceRef.Object);
        // The second tap follows before any time has passed. Were it counted, 48 would be left
        // below and not 49.
        play.Tap(Seat.DiceRef.Object);
        Await(() => Seat.DiceRef.DiceValue is >= 4 and <= 6);
        // The player in the game and the store must both have gone from 50 to 49.
        Assert.Equal((49, 49L), (GameController.Instance.Game!.GetMyPlayer()!.Cash, Cash));

        // Another tap on the same one takes it back.
        AwaitTurn();
        // Choose has tapped the first toggle once, and the tap below is the second. The id "0"
        // stands for nothing chosen.
        Choose(0);
        play.Advance(.4);
        play.Tap(Table.PowerupLayer.Object.GetComponentsInChildren<PowerToggle>().First().Object);
        Assert.Equal("0", Seat.DiceRef.PowerId);
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(true, true)]
    public void Of_two_dice_the_one_is_rolled_that_is_tapped_or_any_when_the_time_is_up(bool chooses, bool isInterrupted)
    {
        // Place 4 is the fifth toggle. A test further down that gives no such experience finds
        // only four in the open tray.
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(2)));
        Begin();
        AwaitTurn();
        Choose(4);
        // This tap doesn't settle the roll: it brings up a layer with two dice, of which one has
        // to be picked.
        play.Tap(Seat.DiceRef.Object);
        var choice = Table.PowerupLayer.Object.GetComponentInChildren<MultiRollLayer>(true)!.Object;
        // The list pattern holds only for exactly two dice that have both stopped, so a layer that
        // is still being filled doesn't pass.
        Await(() => choice.GetComponentsInChildren<Dice>().ToArray() is [{ isRolling_: false }, { isRolling_: false }]);
        // The game is asked what it holds for "6" and "7", in the order in which the dice are
        // shown, so values[1] belongs to the last die.
        var values = new[] { "6", "7" }.Select(GameController.Instance.Game!.GetPowerupDiceOptions).ToArray();
        Assert.Equal(values, choice.GetComponentsInChildren<Dice>().Select(die => die.DiceValue));
        if (isInterrupted)
        {
            // The pick is made and cut off .2 seconds later. The two dice must then come back with
            // their values, so that the tap further down can pick again.
            play.Tap(choice.GetComponentsInChildren<Dice>().Last().Object);
            play.Advance(.2);
            // As when the line is opened anew.
            ActionController.Instance.StopAllActions(true);
            Await(() => choice.GetComponentsInChildren<Dice>().ToArray() is [{ isRolling_: false, DiceValue: > 0 }, { isRolling_: false, DiceValue: > 0 }]);
            play.Advance(1);
        }
        // Without this tap nothing is picked, and the wait below lasts until the time for choosing
        // has run out.
        if (chooses) play.Tap(choice.GetComponentsInChildren<Dice>().Last().Object);
        // After a tap only the last die's value will do: with 2 and 5 on the dice, values[1..]
        // holds just 5. When the time runs out, either of them is accepted.
        Await(() => !choice.IsActive && (chooses ? values[1..] : values).Contains(Seat.DiceRef.DiceValue));
        // Two dice cost one cash together, also when the choice was interrupted and made twice.
        Assert.Equal(49, Cash);
    }

    [Fact]
    public void Who_has_asked_for_it_can_take_a_roll_back()
    {
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(2)));
        // Re-rolls have to be asked for, and this is done before the table is joined.
        RerollToggleController.Instance.UpdateRerollToggle(true);
        Begin();
        AwaitTurn();
        play.Tap(Seat.DiceRef.Object);
        var again = Seat.Object.GetComponentInChildren<SeatPower>()!.Object;
        // A re-roll can only follow a finished roll, so the die must show a value and be at rest
        // besides the track being there.
        Await(() => play.Find("Track") is { IsActive: true } && Seat.DiceRef is { isRolling_: false, DiceValue: > 0 });
        play.Advance(.1);
        // With what it costs.
        Assert.Contains(LanguageManager.Instance.GetText("POWERUP_REROLL_TIP", ("PRICE", "<sprite name=\"cash\"> 1")),
            play.Texts);
        play.Tap(again.GetComponentInChildren<Engine.Button>()!.Object);
        // The count of power-ups left falling to 4 shows that the game has taken the re-roll. The
        // price and the new value are checked after that.
        Await(() => GameController.Instance.Game!.GetMyPlayer()!.PowerupCount == 4);
        play.Advance(.1);
        // What was used is seen, and no price for another one.
        Assert.Equal((true, false), (again.FindDeep("Power")!.IsActive, again.FindDeep("Badges")!.IsActive));
        // Payment and the second roll are awaited together, as either may be the last to finish.
        Await(() => !Seat.DiceRef.isRolling_ && Cash == 49);
    }

    [Fact]
    public void Escape_closes_the_help_above_the_tray_and_then_the_tray()
    {
        Begin();
        AwaitTurn();
        play.Advance(.1);
        play.Tap(Table.PowerupLayer.GetMainButton()!.Object);
        play.Advance(.3);
        // The tray is open by now, and the button in its overlay puts the help on top of it.
        play.Tap(Table.PowerupLayer.Overlay.Object.GetComponentInChildren<Engine.Button>()!.Object);
        play.Advance(.5);
        Assert.True(PopupController.Instance.IsAnyPopupActive());
        // Each round is one press. The first must leave no popup but an open tray, the second
        // neither of them; a single press that closed both would fail in the first round.
        foreach (var isTrayOpen in new[] { true, false })
        {
            play.Press(Key.Escape);
            play.Advance(.5);
            Assert.Equal((false, isTrayOpen), (PopupController.Instance.IsAnyPopupActive(), Table.PowerupLayer.IsPowerupUiOpen));
        }
    }

    [Fact]
    public void When_nothing_can_be_chosen_the_button_says_why()
    {
        Begin();
        AwaitTurn();
        var game = GameController.Instance.Game!;
        // The pause before the tap keeps it apart from the one before, and the pause after it
        // gives the answer time to show.
        void Press()
        {
            play.Advance(.4);
            play.Tap(Table.PowerupLayer.GetMainButton()!.Object);
            play.Advance(.1);
        }

        // Autoplay is switched on in the client's own copy of the player, without a message from
        // the backend.
        game.GetMyPlayer()!.OnAutoplayUpdate(new() { Autoplay = true });
        Press();
        Assert.Contains(LanguageManager.Instance.GetText("AUTO_PLAY_TOKEN"),
            Table.InGameHudComponent.Object.GetComponentsInChildren<Label>().Select(label => label.Text));
        Assert.False(Table.PowerupLayer.IsPowerupUiOpen);
        // Taken back, so that autoplay can't be the reason when the button is pressed again.
        game.GetMyPlayer()!.OnAutoplayUpdate(new() { Autoplay = false });
        // There are only re-rolls.
        game.RerollConf.Variant = (int)PowerupVariant.REROLL_ONLY;
        Press();
        Assert.True(IsShown(POPUPS.REROLL_INFO_POPUP));
    }

    [Theory]
    [InlineData(2, true)]
    [InlineData(3, false)]
    public void Rerolls_can_have_a_button_beside_the_one_for_power_ups(int variant, bool canChooseMeanwhile)
    {
        // Both variants show two buttons. They differ after the roll: with 2 the tray can still be
        // opened while a re-roll is possible, with 3 it can't.
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_REROLL_UX_BOTH_BUTTON, variant);
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(2)));
        RerollToggleController.Instance.UpdateRerollToggle(true);
        Begin();
        AwaitTurn();
        play.Advance(.1);
        var power = Seat.Object.GetComponentInChildren<SeatPower>()!;
        var (main, again) = (power.PowerupMainButton.Object.GetComponent<Engine.Button>()!, power.RerollButtonComponent);
        // Before the roll both buttons can be seen, but there is nothing yet to roll again, so
        // only the main one can be used.
        Assert.Equal((true, true, true, false), (main.Object.IsActive, main.Interactable, again.Object.IsActive, again.Interactable));
        play.Tap(Seat.DiceRef.Object);
        Await(() => again.Interactable && Seat.DiceRef is { isRolling_: false, DiceValue: > 0 });
        Assert.Equal((true, canChooseMeanwhile), (main.Object.IsActive, main.Interactable));
        // The tap is made in both variants. With 3 it falls on a button that is switched off, and
        // the tray has to stay closed.
        play.Tap(main.Object);
        play.Advance(.1);
        Assert.Equal(canChooseMeanwhile, Table.PowerupLayer.IsPowerupUiOpen);
        play.KeepPicture($"both-{variant}");
        play.Tap(again.Object);
        Await(() => GameController.Instance.Game!.GetMyPlayer()!.PowerupCount == 4);
        // One re-roll has been used, and the button doesn't offer another for the same roll.
        Assert.False(again.Interactable);
    }

    [Fact]
    public void Where_four_play_the_second_prize_drops_down_from_the_pot()
    {
        Begin(table: GameType.TYPE_4p);
        play.Advance(1);
        var pot = Table.InGameHudComponent.WinAmtInfo.Object;
        // Found while it is still hidden, so the same object can be checked before and after each
        // tap.
        var further = pot.FindDeep("ExtraRankLayer")!;
        Assert.False(further.IsActive);
        play.Tap("DropDownButton");
        play.Advance(.4);
        play.KeepPicture("pot");
        Assert.Equal("140", further.GetComponentInChildren<Label>()!.Text);
        play.Tap("DropDownButton");
        // No time passes after the second tap: it has to be hidden at once, while dropping down
        // was given .4 seconds.
        Assert.False(further.IsActive);
    }

    [Fact]
    public void Who_has_no_rerolls_is_told_of_them_once_while_others_play_and_can_tick_the_box()
    {
        backend.Database.Change(() => Service<Purses>().Add(Player.Pid, "test", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(2)));
        Player.GamesPLayed = 5;
        UserController.Instance.FetchPlayerReceipt(false);
        // The receipt arrives later, and the level in the client has to be there before the game
        // starts, as the tip depends on what the client knows.
        Await(() => Player.Level == 2);
        Begin(5);
        var tip = Table.PowerupLayer.Object.GetComponentInChildren<RerollToggleToolTipView>()!.Object;
        // It has grown to its size.
        PlayUntil(() => tip.GetComponentInChildren<RerollToggleComponent>() is { Frame.WorldBounds.Width: > 80 });
        play.KeepPicture("reroll");
        play.Tap(tip.GetComponentInChildren<RerollToggleComponent>()!.Object);
        // Ticking the box must reach the preferences that are sent to the server, not just change
        // the picture.
        Await(() => RerollToggleController.Instance.GetCurrentGamePrefServerPacket().RRE);
        // Null means that there is nothing left to tell at the start of a game, so the tip doesn't
        // come twice.
        Assert.Null(RerollToggleController.Instance.OnGameSceneStart());
    }

    [Fact]
    public void In_the_first_game_they_wait_where_the_first_pawn_comes_out()
    {
        Begin(0);
        // Another game has another one.
        SceneObject Button() => Seat.Object.GetComponentInChildren<SeatPower>()!.PowerupMainButton.Object;
        // A negative position is a pawn that hasn't come out. While that is true of all four, or
        // however many there are, the button stays hidden and the die is rolled plainly.
        for (AwaitTurn(); GameController.Instance.Game!.GetMyPlayer()!.PawnPos.All(pawn => pawn.Value < 0); AwaitTurn())
        {
            play.Advance(.1);
            Assert.False(Button().IsActive);
            play.Tap(Seat.DiceRef.Object);
            Await(() => Seat.DiceRef.DiceValue > 0);
        }
        Await(() => Button().IsActive);
    }

    [Fact]
    public void Some_players_see_what_can_be_rolled_in_place_of_an_emblem()
    {
        // Set before the table is joined, since the tray is built with the table.
        ExperimentController.Instance.AddExperiment(ExperimentNames.DUZU_POWERUP_V2, 2);
        Begin();
        // The tray is closed, so hidden toggles have to be included in the search.
        var high = Table.PowerupLayer.Object.GetComponentsInChildren<PowerToggle>(true).ElementAt(4).Object;
        // Only texts of one character are compared, which leaves out longer ones such as captions.
        // The first three must be the faces, in rising order.
        Assert.Equal(["4", "5", "6"], high.GetComponentsInChildren<Engine.Label>(true).Select(label => label.Text).Where(text => text.Length == 1).Take(3));
    }

    [Fact]
    public void Whoever_could_use_one_for_the_first_time_is_led_to_it()
    {
        // Nobody shows them the die any more.
        Player.GamesPLayed = 3;
        Begin(3);
        // Another game has another one.
        TableHint? Lesson() => Table.WorldCanvas.GetComponentInChildren<TableHint>();
        void Follow()
        {
            // A step of the lesson needs time to appear. The tap goes to where its moving hint
            // stands, and so to whatever lies there, as a player's would.
            play.Advance(.6);
            play.Tap(Lesson()!.Object.GetComponentInChildren<Engine.Animator>()!.Frame.Position);
        }
        // The lesson comes only on a turn where a power-up helps, so the die is rolled plainly
        // until then. The pause gives the hint time to show before it is looked for.
        do
        {
            AwaitTurn();
            play.Advance(.2);
            if (Lesson() == null) play.Tap(Seat.DiceRef.Object);
        }
        while (Lesson() == null);
        Follow();
        // In a broad window, too, the sentence hides nothing that it speaks of.
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(1920, 1010));
        play.Advance(.6);
        var sentence = Lesson()!.Object.FindDeep("Bubble")!.Frame.WorldBounds;
        Assert.True(sentence.Y >= Table.PowerupLayer.Overlay.WorldBounds.Top, $"{sentence}");
        // The second step picks the toggle, which is why the die carries the highlighted id right
        // after it. The third step rolls.
        Follow();
        var chosen = Seat.DiceRef.PowerId;
        Assert.Equal(GameController.Instance.Game!.PowerupHighlight!.Id, chosen);
        Follow();
        Await(() => Seat.DiceRef.DiceValue > 0);
        // The value must be one that the chosen power-up allows, or the lesson would have taught
        // something that doesn't hold.
        Assert.Contains(Seat.DiceRef.DiceValue, chosen.ToPower().Faces());
        // What is taught is a present.
        Assert.Equal((50, true), (Cash, DuzuCache.KnowsPowerups));
        Await(() => !GameController.Instance.IsMyTurn() || Lesson() == null);
    }

    [Fact]
    public void Who_uses_none_is_reminded_now_and_then()
    {
        // Who knows power-ups isn't led through the lesson, which would otherwise get in the way
        // of the reminder.
        DuzuCache.KnowsPowerups = true;
        Begin(8);
        // The shown text has a value in place of the placeholder, so only the part before the
        // first percent sign can be compared.
        var reminder = LanguageManager.Instance.GetText("POWER_TEXT1").Split('%')[0];
        for (var turn = 0; ; turn++)
        {
            AwaitTurn();
            play.Advance(.3);
            if (play.Texts.Any(text => text.StartsWith(reminder, StringComparison.Ordinal))) break;
            // Ends a loop that has no limit of its own. Turns 0 to 40 may pass without a reminder;
            // on turn 41 the test fails.
            Assert.InRange(turn, 0, 40);
            play.Tap(Seat.DiceRef.Object);
            Await(() => Seat.DiceRef.DiceValue > 0);
        }
    }

    [Fact]
    public void Whoever_knows_them_finds_the_tray_open_when_one_helps_again()
    {
        DuzuCache.KnowsPowerups = true;
        Begin(3);
        // The tray is the parent of the toggles. It is found through a toggle that may be hidden,
        // so that it can be asked whether it is open.
        SceneObject Tray() => Table.PowerupLayer.Object.GetComponentInChildren<PowerToggle>(true)!.Object.Parent!;
        do
        {
            AwaitTurn();
            play.Advance(.2);
            if (!Tray().IsActive) play.Tap(Seat.DiceRef.Object);
        }
        while (!Tray().IsActive);
        Assert.Equal(4, Tray().GetComponentsInChildren<PowerToggle>().Count());
    }

    [Fact]
    public void A_power_up_that_is_a_present_costs_nothing_and_power_play_counts_at_once()
    {
        // The free time was yesterday.
        SetLastPowerPlay(-1);
        // Else the present may still be showing itself, over the tray, when it's the player's turn.
        DuzuCache.LastFreePowerupSeenGamePlay = 5;
        Begin(5);
        AwaitTurn();
        var me = GameController.Instance.Game!.GetMyPlayer()!;
        // Six are left, the present among them: this one costs 0 and the next one 1.
        Assert.Equal((6, 0, 1), (me.PowerupCount, me.PowerupPrice, me.NextPowerupPrice));
        Choose(3);
        // News that change nothing for the next roll leave the choice alone.
        PowerupLayer.AskForPrices();
        play.Advance(.5);
        play.Tap(Seat.DiceRef.Object);
        Await(() => me.PowerupCount == 5 && Seat.DiceRef.DiceValue is >= 4 and <= 6);
        // The present has been used up, so the cash is still 50 and the price has risen to the 1
        // that was announced.
        Assert.Equal((50L, 1), (Cash, me.PowerupPrice));

        FetchReceipt();
        Await(PowerPlayController.Instance.IsFeatureFreePowerUpActive);
        play.Advance(1.1);
        // Newcomers have enough to learn.
        Assert.Null(play.Find("Pill"));
        Player.GamesPLayed = 4;
        play.Advance(1.1);
        Tap("Pill");
        play.Advance(.3);
        Tap("BuyBtn");
        // The purchase has to take effect in the running game: this roll was priced at 1 and is
        // now free, and so is the next.
        Await(() => me is { PowerupPrice: 0, NextPowerupPrice: 0 });
        // Power play costs 6, so 44 of 50 are left. Buying it uses up no power-up, and the count
        // stays at 5.
        Assert.Equal((44L, 5), (Cash, me.PowerupCount));
        Assert.Null(play.Find("BuyBtn"));
    }

    [Fact]
    public void A_present_stays_at_the_own_seat_when_the_window_gets_another_shape()
    {
        Begin(5);
        Await(() => play.Find("FreePowerupPopup") != null);
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        // The window changes while the present is already showing, so it has to move along with
        // the seat.
        stage.Fit(new(1920, 1010));
        play.Advance(.3);
        var present = play.Find("FreePowerupPopup")!;
        var (place, icon) = (present.Frame.WorldBounds, present.FindDeep("m_powerupIcon")!.Frame.WorldBounds.Center);
        // The seat is measured after the change, and the present may be off its middle by at most
        // one unit.
        Assert.Equal(Seat.Frame.WorldBounds.Center.X, place.Center.X, 1f);
        Assert.True(place.Contains(icon), $"{place} {icon}");
    }

    [Fact]
    public void Who_leaves_while_power_play_is_offered_just_leaves()
    {
        SetLastPowerPlay(-1);
        OfferPowerPlay();
        (DuzuCache.LastFreePowerupSeenGamePlay, Player.GamesPLayed) = (5, 4);
        Begin(5);
        AwaitTurn();
        play.Advance(1.1);
        Tap("Pill");
        // The offer has to be open at this point, or leaving wouldn't put it to the test.
        Assert.NotNull(play.Find("BuyBtn"));
        // Counted just before leaving, so that only failures caused by leaving with an open offer
        // matter.
        var failures = Log.Failures;
        GameController.Instance.ManualUserLeaveGame();
        Await(() => InLobby);
        Assert.Equal(failures, Log.Failures);
    }

    /// <param name="day">The day, counted from today.</param>
    private void SetLastPowerPlay(int day)
    {
        var state = Service<PlayerStates>().Read<PowerPlayState>(Player.Pid);
        // Days are counted in whole blocks of 86,400 seconds since 1970, and the offset is added
        // after the division. Second 172,900 lies in day 2, so -1 stores 1.
        state.day = Calendar.Now.ToUnixTimeSeconds() / 86_400 + day;
        backend.Database.Change(() => Service<PlayerStates>().Save(state));
    }

    /// <summary>Offers free power-ups, also to who hasn't played yet.</summary>
    private void OfferPowerPlay()
    {
        // From 0 games on, even a newcomer gets the offer. The 30 minutes and the 6 cash return in
        // the tests as 1800 seconds and as 44 left of 50.
        SetContent("powerPlay",
            """{ "fromGames": 0, "minutes": 30, "cash": 6, "version": "test", "told": { "lnTimerMs": 300000, "inGameNudgeCount": 1, "inDayNudgeCount": 2, "diceRollCount": 4, "pawnMoveCount": 2,"""
                + """ "powerUpCount": 1 } }""");
        FetchReceipt();
        Await(PowerPlayController.Instance.IsFeatureFreePowerUpActive);
    }

    [Fact]
    public void The_first_power_play_costs_nothing_and_begins_by_itself()
    {
        Assert.False(PowerPlayController.Instance.IsFeatureFreePowerUpActive());
        OfferPowerPlay();
        // Nothing is tapped here, and no earlier day is stored for the player: the first one has
        // to start alone.
        Await(PowerPlayController.Instance.IsRewardCollected);
        Assert.Equal(50, Cash);
    }

    [Fact]
    public void Power_play_is_switched_on_from_the_lobby()
    {
        // With a power play yesterday this isn't the first one, so it has to be bought.
        SetLastPowerPlay(-1);
        OfferPowerPlay();
        ActionShowPopup.Create(POPUPS.POWER_PLAY_PROMO_POPUP).RunAction();
        Await(() => IsShown(POPUPS.POWER_PLAY_PROMO_POPUP));
        play.Advance(1);
        Tap("BuyBtn");
        Await(() => PowerPlayController.Instance.IsRewardCollected());
        // Thirty minutes are 1800 seconds. Some have passed since the tap, so up to 100 fewer are
        // accepted, while the full length below has to be exact.
        Assert.InRange(PowerPlayController.Instance.GetCurrentTimeLeft(), 1700, 1800);
        Assert.Equal((1800, 44L), (PowerPlayController.Instance.GetBoosterTimer(), Cash));
    }

    [Fact]
    public void The_lobby_tells_of_power_play_once_though_it_comes_again_every_day()
    {
        SetLastPowerPlay(-1);
        OfferPowerPlay();
        // The news are kept as a function and asked again after each change, while the grant time
        // is kept as a value to compare with later.
        var (news, day) = (LobbyEntries.Find("power_play").News!, PowerPlayController.Instance.GetFeatureGrantTime);
        Assert.False(news()!.IsSeen);
        EventHubLobbyType.SaveEventLiveShown(news()!);
        // The clock goes on by a day, and the receipt fetched afterwards brings the next day's
        // power play.
        Backend.ServerTime.Ahead += TimeSpan.FromDays(1);
        FetchReceipt();
        // Makes sure that there really is a new power play. With the old one still running, the
        // last check would prove nothing.
        Assert.NotEqual(day, PowerPlayController.Instance.GetFeatureGrantTime);
        Assert.True(news() is null or { IsSeen: true });
    }

    /// <summary>A power play that has become shorter isn't the one that the player sees, either.</summary>
    [Theory]
    [InlineData("\"cash\": 6", "\"cash\": 9", 9)]
    [InlineData("\"minutes\": 30", "\"minutes\": 5", 6)]
    public void Who_sees_another_power_play_than_there_is_pays_nothing_and_then_sees_it(string from, string to, int cash)
    {
        SetLastPowerPlay(-1);
        OfferPowerPlay();
        FetchExtended();
        ActionShowPopup.Create(POPUPS.POWER_PLAY_PROMO_POPUP).RunAction();
        Await(() => IsShown(POPUPS.POWER_PLAY_PROMO_POPUP));
        // The popup is already open and keeps showing the old terms, so the tap that follows
        // agrees to something that no longer exists.
        ChangeContent("powerPlay", from, to);
        play.Advance(1);
        Tap("BuyBtn");
        ReadChange();
        Assert.Equal(50, Cash);
        // With the changed price a 9 has to appear. With fewer minutes the price is 6 before and
        // after, so there the payment below tells more.
        Await(() => play.Find("BuyBtn")!.GetComponentsInChildren<Label>().Any(label => label.Text == $"{cash}"));
        Tap("BuyBtn");
        // Only the second tap pays, and it pays the new terms once: 41 are left in the first case,
        // 44 in the second.
        Await(() => Cash == 50 - cash);
    }
}
