/*
 * Checks the table scene while players come, wait, leave and are removed. The constructor gets
 * there by a game on the device and then drops that game, so that messages can build a table as a
 * server would describe it. Sit composes a whole table as JSON, with the seats that Player writes,
 * and sends it through the real decoder; single packets then change that table step by step. Time
 * is moved on by hand after most changes, because the scene shows them only with the next frames.
 * A second Sit replaces what the first one said.
 */
namespace Duzu.Tests;

/// <summary>At a table that fills: what its server says is all that the player sees.</summary>
public sealed class WaitingTests : LobbyWorld
{
    public WaitingTests()
    {
        // The way into the game scene; then the table of a server takes the place of the device's.
        GameController.Instance.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
        play.Until(() => GameController.Instance.IsActive(), 20);
        play.Advance(1);
        GameController.Instance.ResetOldGame();
    }

    /// <summary>
    /// Writes one entry for the players of Sit, with the seat both as its key and as its index.
    /// What is given as more is put in before the closing brace, so it must begin with a comma or
    /// be empty.
    /// </summary>
    private static string Player(int seat, string pid, string name, string more = "") =>
        $$""" "{{seat}}":{"pid":"{{pid}}","name":"{{name}}","index":{{seat}},"state":3,"ctr":"IN"{{more}}} """;

    /// <summary>
    /// Describes a table in the server's own format, with the enums as numbers. As in Player, more
    /// needs its leading comma; it lands beside the other fields of the table, not in a seat. Going
    /// through the decoder means that these tests notice a change in how messages are read.
    /// </summary>
    private void Sit(RoomState state, GameType table, string more, params string[] players)
    {
        var message = $$"""{"MI":"RA","MP":{"RI":"r","II":"i","BAMT":500,"MID":1,"GID":{{(int)table}},"RS":{{(int)state}}{{more}},"PI":{ {{string.Join(',', players)}} } } }""";
        GameController.Instance.ProcessMessage(GameInMessagesFactory.Decode(message)!);
        play.Advance(.5);
    }

    /// <summary>Comes second to a table, for which Clover's board has been drawn.</summary>
    private void SitAsBoardIsDrawn(string ownBoard = "3")
    {
        // Both experiments are needed in variant 2 here. Marmalade's entry carries the result of
        // the draw, board 6 with Clover as its owner, and each player brings a board: ownBoard for
        // Marmalade and 6 for Clover.
        foreach (var boards in new[] { ExperimentNames.DUZU_BOARD, ExperimentNames.BOARD_FLAUNTING_V1 }) SetExperiment(boards, 2);
        const string Chosen = ""","AO":{"board":{"assetSelectedData":{"me":{"assetId":"6","isEligible":true}},"selectedAssetUserMeta":{"pid":"you","name":"Clover"}}}""";
        Sit(RoomState.COUNTDOWN, GameType.TYPE_1v1, "", Player(0, "me", "Marmalade", $$""","questAssetUsed":{"board":"{{ownBoard}}"}""" + Chosen),
            Player(2, "you", "Clover", ""","questAssetUsed":{"board":"6"}"""));
    }

    [Theory]
    [InlineData(true, "3", "6", 2)]
    [InlineData(true, "default", "6", 0)]
    [InlineData(false, "3", "3", 0)]
    public void Who_wants_no_draw_plays_on_their_own_board_and_one_alone_needs_none(bool isOn, string own, string board, int drawn)
    {
        DuzuCache.BoardShowOffFeatureToggleOn = isOn;
        SitAsBoardIsDrawn(own);
        // With the draw wanted and two boards, 3 and 6, both icons show and 6 is laid. With
        // "default" against 6 there is only one board to choose from, so 6 is laid without icons.
        // With the draw switched off, the player stays on 3.
        Assert.Equal((board, drawn), (stage.Scenes.FindComponents<BoardComponents>().Single().BoardId,
            stage.Scenes.FindComponents<BoardIcon>().Count(icon => icon.Object.IsActive)));
    }

    [Fact]
    public void The_board_of_a_player_is_chosen_before_the_game_and_its_owner_named()
    {
        SitAsBoardIsDrawn();
        Assert.Equal(2, stage.Scenes.FindComponents<BoardIcon>().Count(icon => icon.Object.IsActive));
        Assert.Null(play.Find("Message"));
        // Once over both, on to the second, and the other goes.
        play.Advance(2.4);
        Assert.NotNull(play.Find("SelectedBoardMessageBG"));
        // The message with the owner's name is already there, but the animation isn't over; the
        // two seconds below bring its end.
        Assert.DoesNotContain(counted, row => row.Contains("animation_complete", StringComparison.Ordinal));
        play.Advance(2);
        string[] moments = ["selection_made/6/start/i", "selection_made/6/end/i", "animation_complete/6/start/i", "animation_complete/6/end/i"];
        // The four steps must be counted once each and in this order, so an animation that ran
        // twice would fail here.
        Assert.Equal(moments.Select(moment => "debug/board_selection/" + moment),
            counted.Where(row => row.StartsWith("debug/board_selection", StringComparison.Ordinal)));
    }

    [Fact]
    public void Four_places_fill_and_the_right_one_empties()
    {
        // The player has seat 1, so the cards run 1, 2, 3, 0 and the free seat 0 comes last.
        // "Biscuits" has eight letters and stays whole; "Honeycomb" has nine and becomes six
        // letters and two dots.
        Sit(RoomState.WAITING_FOR_PLAYERS, GameType.TYPE_2v2, ""","TPT":2""", Player(1, "me", "Marmalade"), Player(2, "a", "Biscuits"),
            Player(3, "b", "Honeycomb"));
        string[] Names() => [.. stage.Scenes.FindComponents<WaitingLayerProfileComponent>().Where(card => card.Object.IsActive)
            .Select(card => card.Object.FindDeep("Name")!.GetComponent<Label>()!.Text)];
        // Clockwise from the player; names of more than eight letters are cut.
        var you = LanguageManager.Instance.GetText("YOU_TOKEN");
        Assert.Equal([you, "Biscuits", "Honeyc..", ""], Names());
        // Only the second card may become empty. The others keep their places instead of moving
        // up.
        GameController.Instance.ProcessMessage(new UserLeavePacket { Pid = "a" });
        play.Advance(.5);
        Assert.Equal([you, "", "Honeyc..", ""], Names());
    }

    [Theory]
    [InlineData(GameType.TYPE_1v1)]
    [InlineData(GameType.TYPE_PRIVATE)]
    public void The_day_s_tasks_stand_at_tables_that_count_for_them(GameType table)
    {
        Sit(RoomState.ACTIVE, table, ""","CI":"me","PTT":4""", Player(0, "me", "Marmalade"), Player(2, "a", "Biscuit"));
        Assert.True(InGameEventTaskTrayView.IsInGameEventTaskHudGameActive);
    }

    [Theory]
    [InlineData(RoomState.INACTIVE)]
    [InlineData(RoomState.WAITING_FOR_PLAYERS)]
    public void A_newcomer_whom_no_friend_joins_is_shown_another_way_to_play(RoomState state)
    {
        // Both the variant and the flow given with the room make this a newcomer's table; the
        // seats then arrive as from the server, with nobody but the player.
        SetExperiment("tk_ftue_new_private_flow", 2);
        GameController.Instance.CreatePrivateRoom(RuleType.CLASSIC, GameType.TYPE_1v1, 500, ConstantsDuzu.GameColorOrder[0],
            flowId: RoomJoinFlow.NewStartScreenPrivate);
        Sit(state, GameType.TYPE_PRIVATE, ""","CI":"me","PKY":"K7MPA2Q","PTT":4""", Player(0, "me", "Marmalade"));
        // Sit has already used half a second, so the nudge must be missing after 13.5 seconds and
        // there after 17.5. The 500 in its text is the bet of the table.
        play.Advance(13);
        Assert.False(IsShown(POPUPS.PRIVATE_ONLINE_NUDGE));
        play.Advance(4);
        Assert.True(IsShown(POPUPS.PRIVATE_ONLINE_NUDGE));
        Assert.Contains("Nobody here yet? Close this table and play online for 500 coins.", play.Texts);
    }

    [Fact]
    public void The_host_removes_others_and_not_themselves()
    {
        Sit(RoomState.WAITING_FOR_PLAYERS, GameType.TYPE_PRIVATE, ""","CI":"me","PKY":"K7MPA2Q","PTT":4""", Player(0, "me", "Marmalade"),
            Player(1, "a", "Biscuit"));
        ActionShowPopup.Create(POPUPS.PLAYER_KICK_POPUP).RunAction();
        play.Advance(1);
        // Searches again at each call, since cards come and go while the popup is open. They are
        // counted among the active ones only, and the first is the host's own.
        SceneObject Card(int at) => stage.Scenes.FindComponents<PlayerKickCard>().Where(card => card.Object.IsActive).ElementAt(at).Object;
        play.Tap(Card(0));
        // The host may tap their own card, but the button to remove stays dead.
        Assert.False(play.Find<Button>("RemoveButton").IsInteractable);
        play.Tap(Card(1));
        Tap("RemoveButton");
        Assert.Contains("button/localPlayerKick/a///", counted);
        Assert.False(IsShown(POPUPS.PLAYER_KICK_POPUP));

        // Somebody else takes the seat while the host makes up their mind.
        ActionShowPopup.Create(POPUPS.PLAYER_KICK_POPUP).RunAction();
        play.Advance(1);
        play.Tap(Card(1));
        GameController.Instance.ProcessMessage(new UserLeavePacket { Pid = "a" });
        Assert.Single(stage.Scenes.FindComponents<PlayerKickCard>(), card => card.Object.IsActive);
        // A player arrives in two packets: the first brings pid and name, the second the seat. It
        // is seat 1, which "a" has just left, so a choice held by seat would now hit "b". The
        // button must leave "b" in place and count no removal.
        GameController.Instance.ProcessMessage(new RoomJoinUpdatePacket { RoomId = "r", Pid = "b", Name = "Honeycomb" });
        GameController.Instance.ProcessMessage(new JoinTablePacket { RoomId = "r", UserId = "b", Index = 1 });
        Tap("RemoveButton");
        Assert.Equal("b", GameController.Instance.Game!.GetPlayerByIndex(1)!.Pid);
        Assert.DoesNotContain("button/localPlayerKick/b///", counted);
    }

    [Fact]
    public void Who_sits_down_joins_the_open_list_of_players_to_remove()
    {
        Sit(RoomState.INACTIVE, GameType.TYPE_PRIVATE, ""","CI":"me","PKY":"K7MPA2Q","PTT":4""", Player(0, "me", "Marmalade"), Player(2, "a", "Biscuit"));
        play.Advance(1);
        ActionShowPopup.Create(POPUPS.PLAYER_KICK_POPUP).RunAction();
        play.Advance(1);
        SceneObject[] Cards() => [.. stage.Scenes.FindComponents<PlayerKickCard>().Where(card => card.Object.IsActive).Select(card => card.Object)];
        // Picks "a", who sits at 2 and has the second card. "b" then takes seat 1, between the
        // host and "a", so a choice kept by position could slip to the wrong player. The removal
        // counted at the end must name "a".
        play.Tap(Cards()[1]);
        GameController.Instance.ProcessMessage(new RoomJoinUpdatePacket { RoomId = "r", Pid = "b", Name = "Honeycomb" });
        GameController.Instance.ProcessMessage(new JoinTablePacket { RoomId = "r", UserId = "b", Index = 1 });
        play.Advance(1);
        Assert.True(IsShown(POPUPS.PLAYER_KICK_POPUP));
        Assert.Equal(3, Cards().Length);
        // Whoever was chosen still is.
        Tap("RemoveButton");
        Assert.Contains("button/localPlayerKick/a///", counted);
    }

    [Fact]
    public void Whoever_changes_private_tables_has_the_colour_of_the_new_seat()
    {
        SetExperiment("tk_ftue_new_private_flow", 2);
        // The same player is seated first at 0 and then at 1, in the same scene. Marks left over
        // from the first table would show the colours of seat 0.
        for (var seat = 0; seat < 2; seat++)
        {
            Sit(RoomState.INACTIVE, GameType.TYPE_PRIVATE, ""","CI":"me","PKY":"K7MPA2Q","PTT":4""", Player(seat, "me", "Marmalade"));
            play.Advance(1);
        }
        var marks = stage.Scenes.FindComponents<WaitingLayerProfileComponent>().SelectMany(place => place.Object.GetComponentsInChildren<Picture>())
            .Select(picture => picture.Art).Where(art => art.StartsWith("Art/seat-mark-", StringComparison.Ordinal));
        // The cards start with the player's own seat, so green belongs to seat 1 and the others
        // follow round the table. Only the part after the prefix is compared.
        Assert.Equal(["green", "yellow", "blue", "red"], marks.Select(mark => mark["Art/seat-mark-".Length..]));
    }

    [Fact]
    public void The_host_whose_seat_has_gone_before_another_game_is_told_so_in_the_lobby()
    {
        Sit(RoomState.WAITING_FOR_REMATCH, GameType.TYPE_PRIVATE, ""","CI":"me","PKY":"K7MPA2Q","PTT":4,"PWM":{"IN":0,"UI":"me","USR":1}""",
            Player(0, "me", "Marmalade"), Player(1, "a", "Biscuit"));
        // The rematch is announced for both and the host gets seat 0 again, so the client believes
        // in its seat until the next packet.
        GameController.Instance.ProcessMessage(new RematchAckPacket { RoomId = "r", IsRematchAvailable = true, Pids = ["me", "a"] });
        GameController.Instance.ProcessMessage(new JoinTablePacket { RoomId = "r", UserId = "me", Index = 0 });
        play.Advance(1);
        // It names no table to come back to. The client must go to the lobby by itself and say
        // why, for which it has up to 20 seconds.
        GameController.Instance.ProcessMessage(new ReconnectAckPacket());
        play.Until(() => play.Texts.Contains("You're no longer at the table."), 20);
        Assert.True(SceneController.Instance.IsInLobby());
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(2, true)]
    public void The_host_of_a_private_table_begins_when_somebody_has_come(int variant, bool hidesStart)
    {
        // Variant 1 shows the start button from the beginning, variant 2 only when a second player
        // is there. Both must let the host begin then.
        SetExperiment("tk_ftue_new_private_flow", variant);
        Sit(RoomState.INACTIVE, GameType.TYPE_PRIVATE, ""","CI":"me","PKY":"K7MPA2Q","PTT":4""", Player(0, "me", "Marmalade"));
        play.Advance(1);
        Assert.Equal("K7MPA2Q", play.Text("PrivateKey"));
        Assert.Equal(hidesStart, play.Find("StartButton") == null);
        // Counts the buttons that are active in the layer. In variant 2 there is one for each free
        // seat: three with the host alone and two after Biscuit has come. Variant 1 has none.
        int Invitations() => ActionController.Instance.componentHolder_!.InGameHudComponent.InviteLayer.Object.Children.Count(button => button.IsActive);
        Assert.Equal(variant == 2 ? 3 : 0, Invitations());
        GameController.Instance.ProcessMessage(new RoomJoinUpdatePacket { RoomId = "r", Pid = "a", Name = "Biscuit" });
        GameController.Instance.ProcessMessage(new JoinTablePacket { RoomId = "r", UserId = "a", Index = 1 });
        play.Advance(1);
        Assert.Equal(2, GameController.Instance.Game!.GetSeatedPlayers());
        Assert.True(play.Find<Button>("StartButton").IsInteractable);
        Assert.Equal(variant == 2 ? 2 : 0, Invitations());

        // Whoever the table is left to can begin, too.
        Sit(RoomState.INACTIVE, GameType.TYPE_PRIVATE, ""","CI":"a","PKY":"K7MPA2Q","PTT":4""", Player(0, "me", "Marmalade"), Player(1, "a", "Biscuit"),
            Player(2, "b", "Clover"));
        play.Advance(1);
        // "CI" now names "a" as the host, so the player sees no start button although three are
        // seated.
        Assert.Null(play.Find("StartButton"));
        // The leaving packet hands the table to the player. Two are still seated, enough to begin,
        // so the button has to come without another description of the table.
        GameController.Instance.ProcessMessage(new UserLeavePacket { Pid = "a", NewHostPid = "me", NextIndex = -1 });
        play.Advance(1);
        Assert.True(play.Find<Button>("StartButton").IsInteractable);
    }

    [Fact]
    public void Friends_are_called_to_the_seats_around_the_panel_or_by_its_button_where_it_lies_over_them()
    {
        SetExperiment("tk_ftue_new_private_flow", 2);
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(640, 1138));
        GameController.Instance.CreatePrivateRoom(RuleType.CLASSIC, GameType.TYPE_1v1, 500, ConstantsDuzu.GameColorOrder[0]);
        Sit(RoomState.WAITING_FOR_PLAYERS, GameType.TYPE_PRIVATE, ""","CI":"me","PKY":"K7MPA2Q","PTT":4""", Player(0, "me", "Marmalade"));
        ActionJoinPrivateTable.Create(true, "K7MPA2Q", 500, 4).RunAction();
        play.Advance(1);
        // Asks what a tap in the middle of the first invite button would hit. If a panel or popup
        // lies over it, something else is found and the answer is false, even though the button is
        // still there.
        bool CanCall() => play.All<Button>("InviteButtons")[0].Frame.WorldBounds.Center is var place
            && stage.Pointers.TargetAt(place)?.Name == "InviteButtons";
        Assert.True(CanCall());
        // In the wide window the panel covers the seats, in the tall one it leaves them free.
        // Going there and back shows that the layout follows the window both ways.
        stage.Fit(new(1280, 720));
        play.Advance(.5);
        Assert.False(CanCall());
        stage.Fit(new(640, 1138));
        play.Advance(.5);
        Assert.True(CanCall());
        // The window changes below another popup, which goes then.
        foreach (var (window, canCall) in new[] { (new System.Numerics.Vector2(1280, 720), false), (new(640, 1138), true) })
        {
            FriendsActionsPopup.ShowInGameInvite();
            play.Advance(1);
            stage.Fit(window);
            play.Advance(.5);
            // False in both windows, because the list of friends lies over the seats. Once it is
            // closed, the answer must suit the new window, although the change took place
            // underneath.
            Assert.False(CanCall());
            PopupController.Instance.TryClosingActivePopup();
            play.Advance(1);
            Assert.Equal(canCall, CanCall());
        }
    }

    [Theory]
    [InlineData(1280, 720)]
    [InlineData(640, 1138)]
    public void What_the_computer_does_at_a_table_of_teams_can_be_read_in_all_languages(int width, int height)
    {
        SetExperiment("tk_ftue_new_private_flow", 2);
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(width, height));
        // The table is described anew after each change of language, so the text is written and
        // fitted again in that language.
        foreach (var language in LanguageTable.All)
        {
            LanguageManager.Instance.ChangeLanguage(language);
            Sit(RoomState.WAITING_FOR_PLAYERS, GameType.TYPE_PRIVATE, ""","CI":"me","PKY":"K7MPA2Q","PTT":2""", Player(0, "me", "Marmalade"), Player(2, "a", "Biscuit"));
            play.Advance(1);
            play.KeepPicture($"teams-{width}-{language}");
            var text = play.Find("_2v2Info")!.GetComponent<Label>()!;
            // One line for each sentence.
            Assert.Equal((2, true), (text.Text.Split('\n').Length, text.Standing is { Fits: true, Size: >= 28 }));
        }
    }

    [Fact]
    public void Whoever_writes_goes_on_in_a_window_of_another_shape()
    {
        stage.WidthFor = CanvasScaleController.ReferenceWidth;
        stage.Fit(new(1280, 720));
        Sit(RoomState.ACTIVE, GameType.TYPE_1v1, "", Player(0, "me", "Marmalade"), Player(2, "a", "Biscuit"));
        // Held on to across all the changes: the field must stay the same object, or focus and
        // half-typed text would be lost with it.
        var field = play.Find("Writing")!.GetComponentInChildren<TextField>()!;
        play.Tap(field.Object);
        play.Type("Well pl");
        // Starts from the wide window, so each of the three steps is a real change of shape. The
        // text is finished only after the last one: "Well pl" and "ayed" make "Well played".
        foreach (var window in new System.Numerics.Vector2[] { new(640, 1138), new(1280, 720), new(640, 1138) })
        {
            stage.Fit(window);
            play.Advance(.5);
            Assert.Same(field, stage.Pointers.Focus);
        }
        play.Type("ayed");
        Assert.Equal("Well played", field.Text);
    }

    [Fact]
    public void Who_waits_for_friends_to_play_again_is_no_newcomer_any_more()
    {
        SetExperiment("tk_ftue_new_private_flow", 2);
        GameController.Instance.CreatePrivateRoom(RuleType.CLASSIC, GameType.TYPE_1v1, 500, ConstantsDuzu.GameColorOrder[0],
            flowId: RoomJoinFlow.NewStartScreenPrivate);
        // The same experiment and flow as for the newcomer who is nudged, but the table waits for
        // a rematch. Leaving with Escape must therefore ask the usual question and not offer an
        // online game.
        Sit(RoomState.REMATCH, GameType.TYPE_PRIVATE, ""","CI":"me","PKY":"K7MPA2Q","PTT":4""", Player(0, "me", "Marmalade"));
        ActionJoinPrivateTable.Create(true, "K7MPA2Q", 500, 4).RunAction();
        play.Advance(1);
        play.Press(Key.Escape);
        play.Advance(1);
        Assert.False(IsShown(POPUPS.PRIVATE_ONLINE_NUDGE));
        Assert.Contains("Back to the lobby", play.Texts);
    }
}
