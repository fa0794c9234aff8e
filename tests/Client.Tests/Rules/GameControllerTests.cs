/*
 * Plays whole games on the device through GameController, from the lobby to the result and back,
 * with clicks where a person would click. Nothing moves unless the stage's time is advanced, so
 * each action is followed by enough time for its packets and animations. PlayToTheEnd and
 * FinishFirst do this in a loop, with Play making one click per step. The controllers, the local
 * server and the cache are shared instances, which is why the tests also check that no room is
 * left over.
 */
using SkiaSharp;

namespace Duzu.Tests;

public sealed class GameControllerTests : ClientWorld
{
    private static readonly SKColor blue_ = new(0, 0, 255);
    private readonly GameController match_;

    public GameControllerTests()
    {
        // The cache, the lobby and the current user are set up before a game is joined. The pid
        // "me" is the one by which the helpers below recognise this device's own player.
        DuzuCache.Init();
        SceneController.Instance.loadLobbyScene();
        stage.Advance(.5);
        var user = new UserModel();
        user.userData_.pid = "me";
        user.userData_.name = "Me";
        UserController.Instance.SetCurrentUser(user);
        match_ = GameController.Instance;
    }

    /// <summary>Rolls and moves for whoever may at this device, until the game is over.</summary>
    private void PlayToTheEnd()
    {
        for (var i = 0; !match_.Game!.IsGameOver; i++)
        {
            // A game that gets stuck fails after 5,000 steps of a quarter second, 1,250 seconds of
            // game time, and shows the server's state instead of running on for good.
            Assert.True(i < 5_000, LocalGameServer.Instance.GetDebugState("me"));
            stage.Advance(.25);
            // Bots are passed over, as they move by themselves; a click is made only for "me" and
            // for the others who share the device.
            if (match_.Game.IsActive() && match_.Game.GetPlayerByIndex(match_.Game.CurrentIndex) is { } player
                && (player.Pid == "me" || player.Pid.StartsWith("Local_player")))
                Play(player);
        }
    }

    private void Play(GamePlayer player)
    {
        // One click, either on the dice or on the first pawn highlighted for the roll just dealt.
        // A move has to be on offer by then, or the lookup throws.
        if (player.IsInDiceRoll) match_.InputDispatcher.OnDiceClick(player.Index, "0");
        else match_.InputDispatcher.OnPawnClick(player.Index, player.PawnHighlightMap[player.DiceDealt][0].PawnId);
    }

    [Theory]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1)]
    [InlineData(RuleType.BOLT, GameType.TYPE_4p, 1, 3)]
    [InlineData(RuleType.RUSH, GameType.TYPE_4p, 1, 3)]
    [InlineData(RuleType.DASH_DEATH, GameType.TYPE_1v1, 1, 1)]
    [InlineData(RuleType.CLASSIC, GameType.TYPE_4p, 4, 0)]
    public void Three_games_in_a_row_begin_in_the_lobby_and_end_there(RuleType rule, GameType kind, int people, int bots)
    {
        // Three rounds, because what one game leaves behind would only show in the next.
        for (var game = 0; game < 3; game++)
        {
            match_.TryLocalRoomJoin(rule, kind, people, bots, blue_, ["A", "B", "C", "D"]);
            stage.Advance(1);
            Assert.True(SceneController.Instance.IsInGame());
            Assert.Equal((rule, people + bots), (match_.RuleType, match_.Game!.GetSeatedPlayers()));
            // Whatever index the player was given, the own seat is number 0 on the screen.
            Assert.Equal(0, match_.getSeatIndex(match_.MyIndex));
            Assert.Equal(people + bots, match_.Game.SeatedPlayers.Select(player => player.SnAvt).Distinct().Count());
            Assert.Equal(blue_, match_.GetColorOfPlayer(match_.MyIndex, true));
            PlayToTheEnd();
            // There is a result for each player, not just for the winner.
            Assert.Equal(people + bots, match_.Game.GameEndRewardsMeta.Count);

            match_.ManualUserLeaveGame();
            stage.Advance(1);
            Assert.True(SceneController.Instance.IsInLobby());
            Assert.Null(match_.Game);
            Assert.Equal(0, LocalGameServer.Instance.RoomCount);
            // Neither this game nor the one for new players waits in the lobby.
            Assert.Equal((false, true), (GameController.Instance.ShouldJoinOldRoom, DuzuCache.FirstGameLoadDone));
        }
        // Games among people only count as games on the device, not as games with bots.
        Assert.Equal((bots > 0 ? 3 : 0, 3), (DuzuCache.BotGamesPlayed, DuzuCache.GamesOnDevice));
    }

    [Fact]
    public void Four_people_keep_their_places_in_the_next_game()
    {
        match_.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_4p, 4, 0, blue_, ["A", "B", "C", "D"]);
        for (var game = 0; game < 2; game++)
        {
            stage.Advance(2);
            // Read from the own index on and wrapped around: with index 2 the order is 2, 3, 0, 1.
            // So the places are compared, not the indices, which may differ from game to game.
            Assert.Equal("ABCD", string.Concat(Enumerable.Range(0, 4).Select(i => match_.Game!.GetPlayerByIndex((match_.MyIndex + i) % 4)!.Name)));
            match_.OnNextGame();
        }
    }

    [Theory]
    [InlineData("me", "BCD")]
    [InlineData("Local_player_4", "ACD")]
    public void The_next_game_has_the_same_colour_and_nobody_who_was_removed(string pid, string next)
    {
        match_.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 4, 0, blue_, ["A", "B", "C", "D"]);
        stage.Advance(1);
        match_.SendPlayerKickPacket(pid);
        // With four people at the table this choice must not reach the next game, which stays
        // blue. In the test below, with one person and a bot, the same call does change it.
        PawnSelectionController.Instance.SetPawnColor(PawnSelectionController.ToColor("green"));
        PlayToTheEnd();
        match_.OnNextGame();
        stage.Advance(2);
        Assert.True(match_.IsActive());
        // Ordered by seat on the screen, so the names start with whoever is now the own player: B
        // once "me" has been removed.
        Assert.Equal(next, string.Concat(match_.Game!.SeatedPlayers.OrderBy(player => match_.getSeatIndex(player.Index)).Select(player => player.Name)));
        Assert.Equal(blue_, match_.GetColorOfPlayer(match_.MyIndex, true));
    }

    [Fact]
    public void A_colour_chosen_at_the_table_is_used_from_the_next_game_on()
    {
        match_.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, blue_);
        stage.Advance(1);
        PawnSelectionController.Instance.SetPawnColor(PawnSelectionController.ToColor("green"));
        Assert.Equal(blue_, match_.GetColorOfPlayer(match_.MyIndex, true));
        for (var game = 0; game < 2; game++)
        {
            match_.OnNextGame();
            stage.Advance(1);
            Assert.Equal("green", PawnSelectionController.ToName(match_.GetColorOfPlayer(match_.MyIndex, true)));
        }
    }

    [Fact]
    public void Leaving_a_game_or_starting_another_leaves_no_room_behind()
    {
        match_.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_4p, 1, 3, blue_);
        stage.Advance(5);
        // Joins while the first game is still running, without leaving it; the old room has to go,
        // so one room is left and not two.
        match_.TryLocalRoomJoin(RuleType.BOLT, GameType.TYPE_1v1, 1, 1, blue_);
        stage.Advance(5);
        Assert.Equal(1, LocalGameServer.Instance.RoomCount);
        Assert.Equal(RuleType.BOLT, match_.Game!.RuleType);
        match_.ManualUserLeaveGame();
        stage.Advance(1);
        Assert.Equal(0, LocalGameServer.Instance.RoomCount);
        // Both came to no end: reports tell how they stood.
        using var log = new StreamReader(new FileStream(AppFolder.Inside("logs", "client.log"), FileMode.Open, FileAccess.Read, FileShare.ReadWrite));
        var broken = log.ReadToEnd().Split('\n').Where(line => line.Contains("game broken off")).ToArray();
        // One line for the game that was replaced and one for the game that was left.
        Assert.Equal(2, broken.Length);
        Assert.All(broken, line => Assert.Matches(@" pawnPos ( \(\d+ -?\d+\) )+ pawnStateMap .* pawnHighlight .* in roll (True|False)  queued turn count \d+ ", line));
    }

    [Fact]
    public void The_others_play_on_when_the_first_person_leaves()
    {
        match_.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_4p, 4, 0, blue_);
        stage.Advance(1);
        foreach (var pid in new[] { "me", "Local_player_2" })
        {
            match_.SendPlayerKickPacket(pid);
            stage.Advance(1);
        }
        // Two play on, but the results at the end still list all four, including those removed.
        Assert.Equal(2, match_.Game!.GetSeatedPlayers());
        PlayToTheEnd();
        Assert.Equal(4, match_.Game.GameEndRewardsMeta.Count);
    }

    /// <summary>The first person brings all pawns home while the others roll ones.</summary>
    private void FinishFirst()
    {
        for (var i = 0; match_.Game!.GetMyRank() < 1; i++)
        {
            // The same kind of bound as in PlayToTheEnd, here for reaching a rank.
            Assert.True(i < 2_000, LocalGameServer.Instance.GetDebugState("me"));
            stage.Advance(.25);
            var player = match_.Game!.GetPlayerByIndex(match_.Game.CurrentIndex)!;
            if (player.IsInDiceRoll)
            {
                // The first pawn that isn't home yet, so the pawns are brought in one after
                // another. It matters only for "me"; the others get a one in any case.
                var cell = player.PawnPos.Select(pawn => pawn.Value).FirstOrDefault(cell => cell != BoardPosition.Home);
                // Six brings a pawn out; then five at a time, and the last steps as they are.
                var left = cell < 0 ? 6 : cell >= 52 ? 5 - (cell - 52) % 5 : 5;
                // Sent before the click, so that the roll it sets is the one the click makes. On
                // the last stretch the steps always add up to 57: from 52 it is 5, from 54 it is
                // 3, from 56 it is 1.
                match_.SendPacket(new DebugDicePacket(player.Pid == "me" ? left : 1, false), player.Index);
            }
            Play(player);
        }
    }

    [Fact]
    public void Removing_a_player_who_has_finished_ends_no_game()
    {
        match_.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 3, 0, blue_);
        stage.Advance(1);
        FinishFirst();
        // "me" already has a rank, so two players are still in the game and it must go on.
        match_.SendPlayerKickPacket("me");
        stage.Advance(1);
        Assert.True(match_.IsActive());
        match_.SendPlayerKickPacket("Local_player_2");
        // What came before is seen first.
        stage.Advance(5);
        // The one who stayed is ranked before the one who was removed, and the rank "me" had
        // earned is kept despite the removal.
        Assert.Equal(["me", "Local_player_3", "Local_player_2"], match_.Game!.GameEndRewardsMeta.Select(result => result.UserId));
        match_.ManualUserLeaveGame();
        stage.Advance(1);
        Assert.Null(match_.Game);
    }

    [Fact]
    public void A_room_on_the_device_runs_by_the_games_clock()
    {
        // The device's clock stands still meanwhile.
        Clock.FollowsDevice = true;
        var host = DeviceRoomHost.Create();
        var before = host.MillisecondsNow;
        stage.Advance(100);
        Assert.InRange(host.MillisecondsNow - before, 99_900, 100_100);
    }

    [Fact]
    public void A_bolt_lane_is_open_only_after_its_lock_has_sprung()
    {
        match_.TryLocalRoomJoin(RuleType.BOLT, GameType.TYPE_1v1, 2, 0, blue_);
        stage.Advance(4);
        var board = ActionController.Instance.componentHolder_!.boardComponent!;
        // Reads the picture at the moment of the call. The cell depends on the own index: 36 for
        // index 0, 39 for 1.
        string Lane() => board.GetBoardCell(36 + 3 * match_.MyIndex, 0, 0)!.GetComponent<Picture>()!.Art;
        var order = new List<string>();
        ActionController.Instance.RunAction(ActionUnlockBoltHomeLane.Create(match_.MyIndex, true, true, true));
        // Queued behind the unlocking, so it notes the picture only when that action has ended. If
        // the unlocking ended too early, the list would hold the locked cell.
        ActionController.Instance.RunAction(ActionGeneric.Create(() => order.Add(Lane())));
        stage.Advance(1);
        // Halfway through, the lane still has to look locked.
        Assert.Equal("Art/cell-locked", Lane());
        stage.Advance(1);
        Assert.Equal(["Art/cell-blue"], order);
    }
}
