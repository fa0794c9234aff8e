/*
 * Checks the streak meter at a table by handing the streak controller messages as a server would
 * tell them. A test with a table starts it, takes part, hears the join message that brings the
 * rules, dispatches GameStart and lets the stage's time go on before it counts what the meter
 * shows. Later messages move the progress, pay rewards or hold back the end of the game. The
 * controller and the cache are reached through static members, so a test sets there what it relies
 * on. The last test needs no table, as it looks only at which rules are kept.
 */
namespace Duzu.Tests;

public sealed class StreakCardTests : BoardWorld
{
    /// <summary>
    /// Two milestones, of 3 and 4 points, so a meter of 3 tokens is the first, one of 4 the second,
    /// and index 2 lies past the end.
    /// </summary>
    private const string Rules =
        """{"milestones": [{"targetSp": 3, "reward": {"coins": 25}}, {"targetSp": 4, "reward": {"cash": 1}}], "moves": {"ROLL_SIX": 1, "PAWN_KILL": 2},"""
            + """ "decay": {"zeroSpTurns": 3, "zeroSpPenalty": 1}}""";

    private static InGameStreakController Streaks => InGameStreakController.Instance;
    /// <summary>
    /// Goes past the line and the decoder. The packet type still matters: the same kind of list
    /// holds up the result when it comes as GameEndPacket, but not as DiceRollAckPacket.
    /// </summary>
    private static void Hear<T>(string told) => Streaks.HandleServerFeatureData(JSONNode.Parse(told), typeof(T));
    /// <summary>
    /// Counted from the scene itself, not from the controller's state. Progress 2 towards a
    /// milestone of 3 gives (2, 3), and without a meter both are 0.
    /// </summary>
    private static (int Lit, int All) Tokens =>
        (Table.Object.Descendants(false).Count(part => part.Name == "iconObject"), Table.Object.GetComponentsInChildren<InGameStreakMilestoneTokenUI>().Count());

    /// <summary>
    /// Only news that comes with the end of the game may block the scene, and the block must go by
    /// itself, even after an unknown move or when no milestone is left.
    /// </summary>
    [Fact]
    public void The_result_waits_until_the_last_milestone_has_paid_and_no_longer()
    {
        DuzuCache.StreakInfoShown = true;
        Start(RuleType.CLASSIC, 2);
        Streaks.TakePart();
        // With two dollar signs only double braces insert a value, so the single ones stay part of
        // the JSON.
        Hear<RoomJoinAckPacket>($$"""{"cmi": 0, "cp": 1, "cv": "first", "cfg": {{Rules}}}""");
        GamePlayUiEventSystem.Instance.Dispatch(GamePlayUiEvent.GameStart);
        stage.Advance(1);
        Assert.Equal((1, 3), Tokens);
        Hear<DiceRollAckPacket>("""[{"cmi": 0, "cp": 2, "mv": "ROLL_SIX", "ss": "VALID_MOVE"}]""");
        Assert.False(GameController.Instance.HasBlockedGameScene());
        stage.Advance(3);
        Assert.Equal((2, 3), Tokens);

        // Read before the reward is told, since the check below is for a gain of 25 and not for a
        // fixed sum.
        var coins = Game.GetMyPlayer()!.Coins;
        Hear<GameEndPacket>("""[{"cmi": 1, "cp": 1, "mv": "PAWN_KILL", "ss": "VALID_MOVE", "rw": {"coins": 25}}]""");
        Assert.True(GameController.Instance.HasBlockedGameScene());
        stage.Advance(5);
        Assert.False(GameController.Instance.HasBlockedGameScene());
        // The first milestone has paid, and the meter has gone on to the second with 1 of its 4
        // points.
        Assert.Equal((coins + 25, (1, 4)), (Game.GetMyPlayer()!.Coins, Tokens));

        // A move that this version doesn't know, and the end of the last milestone.
        Hear<GameEndPacket>("""[{"cmi": 1, "cp": 2, "mv": "FLY", "ss": "VALID_MOVE"}, {"cmi": 2, "cp": 0, "mv": "ROLL_SIX", "ss": "VALID_MOVE", "rw": {"cash": 1}}]""");
        stage.Advance(5);
        Assert.False(GameController.Instance.HasBlockedGameScene());
        Assert.Equal((0, 0), Tokens);
    }

    /// <summary>
    /// Leaves StreakInfoShown alone, unlike the tests that set it to true, because the explanation
    /// is what it waits for.
    /// </summary>
    [Fact]
    public void Flames_are_explained_when_the_first_one_burns_and_nothing_is_to_be_done()
    {
        UserController.GetCurrentUser()!.GamesPLayed = 3;
        Start(RuleType.CLASSIC, 2);
        var hint = LanguageManager.Instance.GetText("IGS_HINT");
        Streaks.TakePart();
        Hear<RoomJoinAckPacket>($$"""{"cmi": 0, "cp": 0, "cv": "first", "cfg": {{Rules}}}""");
        GamePlayUiEventSystem.Instance.Dispatch(GamePlayUiEvent.GameStart);
        WaitForMyTurn();
        Assert.DoesNotContain(hint, screen.Texts);
        Hear<DiceRollAckPacket>("""[{"cmi": 0, "cp": 1, "mv": "ROLL_SIX", "ss": "VALID_MOVE"}]""");
        stage.Advance(2);
        Assert.DoesNotContain(hint, screen.Texts);
        // The condition also plays: it taps on the player's turns, so that the game goes on until
        // a moment comes at which the hint is shown.
        screen.Until(() =>
        {
            if (GameController.Instance.IsMyTurn()) TapWhatGlows();
            return screen.Texts.Contains(hint);
        });
    }

    [Fact]
    public void A_milestone_may_pay_power_ups_and_the_rules_hold_until_the_table_has_none()
    {
        DuzuCache.StreakInfoShown = true;
        Start(RuleType.CLASSIC, 2);
        Streaks.TakePart();
        // Turns the first reward from 25 coins into 1 power-up. The second milestone keeps its
        // cash, as neither replaced text occurs there.
        Hear<RoomJoinAckPacket>($$"""{"cmi": 0, "cp": 1, "cv": "powerful", "cfg": {{Rules.Replace("coins", "powerup").Replace("25", "1")}}}""");
        GamePlayUiEventSystem.Instance.Dispatch(GamePlayUiEvent.GameStart);
        stage.Advance(1);
        screen.KeepPicture("streak-powerup");
        Assert.Equal("+1", Streaks.CurrentInGameStreakCardUI!.Object.FindDeep("rewardValueText")!.GetComponent<Label>()!.Text);
        // A message without rules must leave the known ones in force: the next milestone still has
        // its 4 tokens. Only the later "supported": false takes them away.
        Hear<ReinitializeAckPacket>("""{"cmi": 0, "cp": 2}""");
        Hear<GameEndPacket>("""[{"cmi": 1, "cp": 0, "mv": "ROLL_SIX", "ss": "VALID_MOVE", "rw": {"powerup": 1}}]""");
        stage.Advance(5);
        Assert.Equal((false, (0, 4)), (GameController.Instance.HasBlockedGameScene(), Tokens));
        Hear<ReinitializeAckPacket>("""{"supported": false}""");
        Assert.Null(Streaks.CurrentConfig);
    }

    [Fact]
    public void A_game_shows_the_streak_as_servers_tell_it()
    {
        // What earlier games have left on the device.
        foreach (var (key, value) in Documents.Read("InGameStreak/stored.json").Entries)
            if (!key.EndsWith("_boolean", StringComparison.Ordinal)) DuzuCacheReaderWriter.Instance.SaveStringToCache(key, value.Text);
        DuzuCache.StreakInfoShown = true;
        Start(RuleType.CLASSIC, 2);
        Streaks.TakePart();
        var said = Documents.Read("InGameStreak/game.json");
        // The join request names the versions of the rules that the device holds, here those from
        // the stored entries.
        Assert.Equal("""["igs-6","igs-7"]""", Streaks.GetRoomJoinFeaturePayloadData(typeof(RoomJoinPacket)));
        // Decodes a whole frame first, so the packet type is the real one. A feature packet hands
        // over all of GFD, any other only the part under "igs".
        void Tell(JSONNode frame)
        {
            var packet = GameInMessagesFactory.Decode(frame.ToString(), out _)!;
            Streaks.HandleServerFeatureData(packet is InGameFeatureAckPacket ? frame["MP"]["GFD"] : frame["MP"]["GFD"]["igs"], packet.GetType());
        }

        var told = said["from server"];
        Tell(told[0]);
        GamePlayUiEventSystem.Instance.Dispatch(GamePlayUiEvent.GameStart);
        stage.Advance(1);
        Assert.Equal((1, 4), Tokens);
        Assert.Equal((true, -2), (GameController.Instance.HideBoardOwnerName, Streaks.CurrentConfig!.GetMoveTokenCount(GamePlayAction.PAWN_CAPTURED)));
        (int, int)[] expected = [(3, 4), (0, 4), (1, 6)];
        // The first message was the join, so expected[i] belongs to told[i + 1]. The fifth is left
        // for the check of the blocked end.
        for (var i = 0; i < expected.Length; i++)
        {
            Tell(told[i + 1]);
            stage.Advance(5);
            Assert.Equal(expected[i], Tokens);
        }
        Tell(told[4]);
        Assert.True(Streaks.IsBlockingGameEnd);
        stage.Advance(5);
        Assert.Equal((false, 5, "igs-8"), (Streaks.IsBlockingGameEnd, Tokens.Lit, DuzuCache.StreakVersions[^1]));

        // The device knows those rules; and a table without the meter.
        Tell(said["from server, version already held"][0]);
        // Version igs-7 is last again although igs-8 was a moment ago: using a held version moves
        // it to the end of the list.
        Assert.Equal((7, 2, "igs-7"),
            (Streaks.GetMilestoneConfig(Streaks.CurrentState)!.targetSp, Streaks.CurrentState.currentProgress, DuzuCache.StreakVersions[^1]));
        Tell(said["from server, without the meter"][0]);
        Assert.Null(Streaks.CurrentConfig);
    }

    /// <summary>
    /// Eleven versions are heard and ten stay, so "first" is dropped. A held version works without
    /// its rules being sent again; a dropped one gives no rules and isn't added to the list.
    /// </summary>
    [Fact]
    public void Rules_are_kept_for_the_next_table()
    {
        Hear<RoomJoinAckPacket>($$"""{"cv": "first", "cfg": {{Rules}}}""");
        for (var i = 0; i < 10; i++) Hear<RoomJoinAckPacket>($$"""{"cv": "v{{i}}", "cfg": {{Rules}}}""");
        Assert.Equal(10, JSONNode.Parse(Streaks.GetRoomJoinFeaturePayloadData(typeof(RoomJoinPacket))).Count);
        Hear<RoomJoinAckPacket>("""{"cv": "v3"}""");
        Assert.Equal(2, Streaks.CurrentConfig!.milestones.Count);
        Hear<RoomJoinAckPacket>("""{"cv": "first"}""");
        Assert.Null(Streaks.CurrentConfig);
        Assert.DoesNotContain("first", DuzuCache.StreakVersions);
    }
}
