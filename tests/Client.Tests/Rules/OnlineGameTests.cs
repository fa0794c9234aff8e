/*
 * Plays whole games between the client's match controller and a back end that runs inside the test
 * process, with a temporary folder for its data. The constructor starts that host, logs the player
 * in and waits for the lobby, so each test begins there with match_ ready. A test asks for a table
 * and then waits in Until, which moves the stage on in step with real time and can play the
 * player's moves through Play. The second person is a ScriptedClient with a socket of its own,
 * made by Opponent. Failures logged on the way gather in failures_, which several tests check
 * last.
 */
using System.Diagnostics;
using System.Net.WebSockets;
using System.Text;
using Duzu.Backend;
using Duzu.Backend.Tests;
using SkiaSharp;

namespace Duzu.Tests;

/// <summary>The match controller at a table of the real back end, over a real socket.</summary>
public sealed class OnlineGameTests : ClientWorld
{
    private readonly string folder_ = Directory.CreateTempSubdirectory("duzu").FullName;
    private readonly BackendHost host_;
    private readonly GameController match_;
    private readonly List<string> failures_ = [];

    public OnlineGameTests()
    {
        // What games bring doesn't depend on the die.
        var content = Directory.CreateDirectory(Path.Combine(folder_, "content")).FullName;
        // The host gets this same folder, so the file has to be there before it starts. With a
        // milestone at 999 and no moves that count, the coins compared below can't vary with what
        // was rolled.
        File.WriteAllText(Path.Combine(content, "streaks.json"),
            """{ "milestones": [{ "targetSp": 999, "reward": { "coins": 1 } }], "moves": {}, "decay": { "zeroSpTurns": 5, "zeroSpPenalty": 1 } }""");
        // Result blocks this thread, so the start runs on the thread pool, where its continuations
        // don't have to wait for a context that is blocked here.
        host_ = Task.Run(() => BackendHost.Start(new(folder_, Ports.Take()))).Result;
        host_.Games.Settings.Countdown = 50;
        DuzuCache.Init();
        TW.TWSDK.Init();
        SetServer(host_.Address);
        SceneController.Instance.loadLobbyScene();
        var done = false;
        UserController.Instance.StartUserGet(answer =>
        {
            UserController.Instance.ParseUserGetResponse(answer.Payload!);
            done = true;
            return Task.CompletedTask;
        });
        // Both have to be waited for: the user arrives with the answer to a call, the lobby with
        // the loading of its scene, and either can be the last.
        Until(() => done && SceneController.Instance.isCurrentSceneLoaded());
        match_ = GameController.Instance;
        // Nobody sees these games, and both players are quicker than any board.
        match_.Object.GetComponent<TurnBacklog>()!.LongestLag = 0;
        InGameStreakController.Instance.TakePart();
        Log.Failure += Note;
    }

    public override void Dispose()
    {
        // The order matters. Note goes first, so that failures of the teardown aren't collected;
        // the pretended network is static and would reach into the next test; the client ends
        // before its server does, and the folder goes last, since the host works in it.
        Log.Failure -= Note;
        Network.Pretended = null;
        base.Dispose();
        Task.Run(async () => await host_.DisposeAsync()).Wait();
        Folders.Remove(folder_);
    }

    private void Note(Exception failure)
    {
        // The test before may still have been saving something as its folder went.
        if (failure is not DirectoryNotFoundException) failures_.Add(failure.ToString());
    }

    /// <summary>
    /// Steps the stage by the real time that has passed since the step before: checks at 0.010 and
    /// 0.026 seconds make a step of 0.016. The condition is checked before each step, so one that
    /// holds already costs none, and its source text names it in the failure after a minute.
    /// </summary>
    private void Until(Func<bool> done, Action? each = null, [CallerArgumentExpression(nameof(done))] string what = "")
    {
        // The server's time is the real one.
        var watch = Stopwatch.StartNew();
        for (var before = 0.0; !done();)
        {
            var now = watch.Elapsed.TotalSeconds;
            Assert.True(now < 60, "It didn't happen within a minute: " + what);
            stage.Step(now - before);
            before = now;
            each?.Invoke();
            Thread.Yield();
        }
    }

    /// <summary>
    /// Makes a player directly in the server's store with a receipt to match, so no login is
    /// needed. The last argument runs each turn at once, without a pause for thought.
    /// </summary>
    private ScriptedClient Opponent()
    {
        var (player, _) = host_.Players.Create("IN", 0);
        var user = UserController.Instance.User!;
        var socket = new ClientWebSocket();
        socket.Options.AddSubProtocol("nodejs1");
        socket.ConnectAsync(new(user.GetLiveServerAddress(RuleType.CLASSIC, GameType.TYPE_1v1, 100, false)), default).Wait();
        var client = new ScriptedClient(player.Pid, new Receipts(host_.Database).Issue(player.Pid),
            text => socket.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, true, default), turn => turn());
        // The socket is read on the thread pool, but what it brings is posted to the stage, so
        // that the scripted client doesn't hear it on the reading thread. A close message has a
        // CloseStatus, which ends the loop.
        _ = Task.Run(async () =>
        {
            var buffer = new byte[1 << 16];
            while (await socket.ReceiveAsync(buffer, default) is { CloseStatus: null } part)
            {
                var text = Encoding.UTF8.GetString(buffer, 0, part.Count);
                stage.Post(() => client.Hear(text));
            }
        });
        return client;
    }

    /// <summary>
    /// One attempt at a move, made to be passed to Until and called after each step. It does
    /// nothing unless the game runs, it's the player's turn and the line stands. Then it taps the
    /// die or, once that is dealt, the first pawn that may move by that value; with no such pawn
    /// the pattern fails and nothing is tapped.
    /// </summary>
    private void Play()
    {
        if (match_.Game is not { } game || !game.IsActive() || game.CurrentIndex != game.MyIndex || match_.IsReconnecting()) return;
        var me = game.GetMyPlayer()!;
        if (me.IsInDiceRoll) match_.InputDispatcher.OnDiceClick(me.Index, "0");
        else if (me.PawnHighlightMap.GetValueOrDefault(me.DiceDealt) is [var pawn, ..]) match_.InputDispatcher.OnPawnClick(me.Index, pawn.PawnId);
    }

    /// <summary>
    /// Looked up anew at each read, so that it can be waited for and compared with what the client
    /// believes.
    /// </summary>
    private long CoinsAtServer => host_.Players.Find(UserController.Instance.User!.Pid)!.Coins;

    [Fact]
    public void A_game_goes_on_after_a_change_of_network_and_has_a_rematch()
    {
        TWLogger.InitReporting();
        _ = EngagementController.Instance;
        var opponent = Opponent();
        // Set before the player joins, so that the switch to the carrier's network further down is
        // a change during the game.
        Network.Pretended = Reachability.ReachableViaLocalAreaNetwork;
        match_.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 100, new SKColor(0, 0, 255));
        Until(() => match_.Game != null);
        opponent.Join(RuleType.CLASSIC, GameType.TYPE_1v1, 100);
        // Played until a pawn has got somewhere, because positions compared after the change of
        // network would prove little on an untouched board.
        Until(() => match_.Game!.GetMyPlayer()?.PawnPos.Any(pawn => pawn.Value > 0) ?? false, Play);

        // On the old line there is silence once it's the player's turn.
        var quiet = Stopwatch.StartNew();
        // The watch starts again whenever the opponent has the turn or no active game, so this
        // takes 300 ms on end of the player's own turn. Play isn't passed here: a move under way
        // would make the two sides differ.
        Until(() => quiet.ElapsedMilliseconds > 300, () => { if (!opponent.Game!.IsActive() || opponent.HasTurn) quiet.Restart(); });
        var before = match_.Game;
        Network.Pretended = Reachability.ReachableViaCarrierDataNetwork;
        // Coming back brings a new Game object for the same match, hence the comparison by
        // reference here and by InstanceId below.
        Until(() => match_.Game != before);
        Assert.Equal((before!.InstanceId, before.MyIndex, opponent.Game!.CurrentIndex), (match_.Game!.InstanceId, match_.MyIndex, match_.Game.CurrentIndex));
        Assert.Equal(opponent.Game.GetPlayerByIndex(before.MyIndex)!.PawnPos.Select(pawn => pawn.Value),
            match_.Game.GetMyPlayer()!.PawnPos.Select(pawn => pawn.Value));
        Until(() => match_.Game.IsGameOver, Play);
        // What good moves have brought is in it.
        Until(() => CoinsAtServer == match_.Game.GetMyPlayer()!.Coins);

        match_.RematchPlugin.SendGameRematch(InGameCommunicationAddOn.NONE);
        // The opponent may accept only after hearing of the request, so the acceptance waits for
        // this packet.
        Until(() => opponent.Heard.Any(packet => packet is RematchRequestAckPacket));
        opponent.Say(new RematchAcceptPacket());
        Until(() => match_.IsActive() && match_.Game!.InstanceId != before.InstanceId);
        // Read once the rematch runs, so the equality below says that leaving it costs nothing
        // further. The client's own figure is compared only after the receipt has been fetched.
        var coins = CoinsAtServer;
        match_.ManualUserLeaveGame();
        Until(() => SceneController.Instance.IsInLobby() && match_.Game == null && !UserController.Instance.IsReceiptFetchInProgress());
        Assert.Equal((coins, coins), (CoinsAtServer, UserController.Instance.User!.Coins));
        Assert.True(failures_.Count == 0, string.Join("\n", failures_));
        var learned = ReadLog("reports.log");
        foreach (var what in new[] { "nth_game_start", "game_completion", "af_game_completed_1" }) Assert.Contains($"EVENT {what} ", learned);
    }

    /// <summary>Receipts hold for some hours.</summary>
    [Fact]
    public void A_player_who_is_cut_off_before_the_start_plays_at_another_table()
    {
        // One player alone at a table for four has to wait for others, and the line must be lost
        // within that wait.
        host_.Games.Settings.WaitForPeople = 1500;
        match_.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_4p, 100, new SKColor(0, 0, 255));
        Until(() => match_.Game != null && SceneController.Instance.IsInGame() && SceneController.Instance.isCurrentSceneLoaded());
        var first = match_.Game!.RoomId;
        // Nobody who means well says that much.
        stage.Scenes.FindComponents<DotNetConnection>(false).Single().SendMessage(new string('x', 1 << 20));
        // The test asks for nothing more after the oversized message, so the client has to find
        // the second table by itself.
        Until(() => match_.Game is { } game && game.RoomId != first && game.IsActive());
        Assert.Empty(failures_);
    }

    [Fact]
    public void A_game_begins_although_the_receipt_has_expired()
    {
        // This text was never issued as a receipt, so the server can't accept it. The client has
        // to get a new one unprompted, since the test joins only once.
        UserController.Instance.User!.Receipt = "yesterday's";
        match_.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 100, new SKColor(0, 0, 255));
        Until(() => match_.Game != null);
    }

    [Fact]
    public void A_game_chosen_during_the_login_begins_after_it()
    {
        var user = UserController.Instance.User!;
        var receipt = user.Receipt;
        (user.Receipt, SessionController.Instance.OnlineLoginInProgress) = ("", true);
        match_.TryRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 100, new SKColor(0, 0, 255));
        var login = Stopwatch.StartNew();
        // Three real seconds pass with the request pending and no receipt. Only the next line,
        // which ends the pretended login, may set the game going.
        Until(() => login.Elapsed.TotalSeconds > 3);
        (user.Receipt, SessionController.Instance.OnlineLoginInProgress) = (receipt, false);
        Until(() => match_.Game != null);
    }

    [Fact]
    public void A_friend_joins_a_private_table()
    {
        var friend = Opponent();
        match_.CreatePrivateRoom(RuleType.BOLT, GameType.TYPE_PRIVATE, 500, new SKColor(0, 255, 0));
        Until(() => match_.Game != null);
        Assert.True(match_.AmIHost() && match_.GetPrivateKey().Length > 0);
        // The host is alone at this point; the button may appear only when the friend, who joins
        // by the room's id, has sat down.
        Assert.False(match_.CanShowStartButton());
        friend.Join(RuleType.BOLT, GameType.TYPE_PRIVATE, 500, match_.Game!.RoomId);
        Until(match_.CanShowStartButton);
        match_.SendGameStart(false);
        Until(match_.IsActive);
        Until(() => match_.Game.CurrentIndex != match_.MyIndex, Play);
        // 5000 coins less the bet of 500 leave 4500, which shows that the bet is taken as the game
        // starts.
        Assert.Equal((RuleType.BOLT, 2, 4500), (match_.RuleType, match_.Game.GetSeatedPlayers(), match_.GetMyPlayer()!.Coins));
        // With two at the table, one who leaves ends the game, and the client's coins must then
        // agree with the server's.
        friend.Leave();
        Until(() => match_.Game.IsGameOver);
        Assert.Equal(CoinsAtServer, match_.GetMyPlayer()!.Coins);
        Assert.True(failures_.Count == 0, string.Join("\n", failures_));
    }

    [Fact]
    public void A_private_table_can_be_for_teams()
    {
        match_.CreatePrivateRoom(RuleType.CLASSIC, GameType.TYPE_2v2, 500, new SKColor(0, 255, 0));
        Until(() => match_.Game != null);
        Assert.True(match_.IsPrivate() && match_.IsTeamGame());
    }
}
