/*
 * Checks what a player is told of a game when the line to the table was cut at its beginning or
 * its end. The wire carries the table's packets and can be cut and mended, while calls to the
 * server go another way and are stopped separately with Lose. Both tests compare the server's own
 * counts, read directly from its services and database, with what the client knows and shows.
 * Snapshots taken between two games tell apart what each of them brought.
 */
using Duzu.Backend.Pass;

namespace Duzu.Tests;

public sealed class MissedBeginningTests : SlowTable
{
    private int Points => Service<Passes>().Enter(Player.Pid).points;
    /// <summary>
    /// Single demands exactly one row, so the player must have joined a league before this is read.
    /// </summary>
    private long LeaguePoints =>
        backend.Database.Query("SELECT points FROM leagueMembers WHERE pid = $pid", row => row.GetInt64(0), ("$pid", Player.Pid)).Single();
    /// <summary>
    /// Copied into a new dictionary, so a snapshot keeps its numbers while the tasks go on.
    /// </summary>
    private static Dictionary<int, int> Challenges => DailyChallengeController.Instance.Data.tasks.ToDictionary(task => task.taskID, task => task.Progress);
    private static int Known => TokkaraPassController.Instance.TokkaraPassData!.MilestoneProgress;

    /// <summary>Calls take real time, of which the table's clock knows nothing.</summary>
    private void PassCalmly(Func<bool> happened) => Pass(() =>
    {
        // The condition is looked at only when no call is open, so it sees what the answers have
        // brought.
        LoopbackServer.Await(stage, () => NetworkController.Instance.OpenCalls == 0);
        return happened();
    });

    /// <param name="isSilent">Whether the server doesn't answer calls, either, until the player is back at the table.</param>
    /// <param name="isAnnounced">Whether the player has seen the countdown, which named the game.</param>
    [Theory, InlineData(false, false), InlineData(true, false), InlineData(false, true)]
    public void The_result_of_a_game_that_began_while_the_line_was_away_tells_of_no_other(bool isSilent, bool isAnnounced)
    {
        Levels.Reach(backend, 6);
        // It brings them into a league.
        WinGames(1);
        FetchReceipt();
        Await(() => TokkaraPassController.Instance.IsOpen);
        var rival = NewPlayer();
        rival.Join(RuleType.RUSH, GameType.TYPE_1v1, 100);
        Join(RuleType.RUSH, GameType.TYPE_1v1);
        PlayOn(() => Game.GetSecondsRemaining() < 2);
        if (isSilent) Lose("/", times: 1000);
        PlayOn(() => Game.IsGameOver);
        Pass(() => play.Texts.Contains("Play again"));
        // With a silent server the client can't learn the new count yet, so waiting for it would
        // not end.
        if (!isSilent) PassCalmly(() => Known == Points);
        // The baseline between the two games: what is added from here on belongs to the second.
        var (first, before) = (Points, Game.InstanceId);
        var (challenges, league) = (Challenges, LeaguePoints);
        var xp = Service<PlayerStore>().Find(Player.Pid)!.Xp;
        Match.RematchPlugin.SendGameRematch(InGameCommunicationAddOn.NONE);
        Pass(() => rival.Heard.Exists(packet => packet is RematchRequestAckPacket));
        // Unannounced, the player misses both the rival's answer and the countdown. Announced, the
        // line is cut only once the countdown runs.
        if (!isAnnounced) wire.Cut();
        rival.Say(new RematchAcceptPacket());
        if (isAnnounced) Pass(() => Game.IsInCountDown());
        wire.Cut();
        var cut = Clock.RealTime;
        Pass(() => Clock.RealTime >= cut + 8);
        wire.Mend();
        // The first game may still be there when the line is back, so its id has to have changed,
        // too.
        Pass(() => Match.IsActive() && Game.InstanceId != before);
        Lose("", times: 0);
        PlayOn(() => Game.IsGameOver);
        PassCalmly(() => ResultPopups.IsShown && Known == Points);
        var end = Clock.Time + 10;
        PassCalmly(() => Clock.Time > end);
        // If the first game had brought 0, the points of the second would be the same as the sum
        // of both, and the check below could not tell them apart.
        Assert.NotEqual(0, first);
        if (!isSilent) Assert.Contains(play.Texts, text => text.Contains($"+{Service<PlayerStore>().Find(Player.Pid)!.Xp - xp} XP"));
        Assert.Contains($"+{Points - first}", play.Texts.Where(text => text.StartsWith('+')));
        // What the server says of the first game only now is told with the second.
        if (isSilent) return;
        // Tasks that have not moved are dropped, and the rest must have the amounts named for the
        // game, in the same order.
        Assert.Equal(Challenges.Select(task => task.Value - challenges[task.Key]).Where(added => added > 0),
            DailyChallengeController.Instance.AddedByGame.Select(task => task.Added));
        Assert.Equal((true, LeaguePoints - league), (league > 0, LeagueController.Instance.AddedByGame.Points));
    }

    /// <param name="isAskedAgain">Whether the rival wants to play again by then.</param>
    /// <param name="hasLeftOne">Whether the player has left a game on the device before.</param>
    [Theory, InlineData(false, false), InlineData(true, false), InlineData(false, true)]
    public void The_result_of_a_game_that_ended_while_the_line_was_away_tells_of_its_points_though_the_server_has_told_them(bool isAskedAgain, bool hasLeftOne)
    {
        Levels.Reach(backend, 2);
        FetchReceipt();
        Await(() => TokkaraPassController.Instance.IsOpen);
        if (hasLeftOne)
        {
            Match.TryLocalRoomJoin(RuleType.CLASSIC, GameType.TYPE_1v1, 1, 1, ConstantsDuzu.GameColorOrder[0]);
            Pass(() => Match.IsActive() && SceneController.Instance.IsInGame());
            Match.ManualUserLeaveGame();
            Pass(() => SceneController.Instance.IsInLobby());
        }
        var rival = NewPlayer();
        rival.Join(RuleType.RUSH, GameType.TYPE_1v1, 100);
        Join(RuleType.RUSH, GameType.TYPE_1v1);
        PlayOn(() => Game.GetSecondsRemaining() < 3);
        wire.Cut();
        // The game ends at the table and is credited on the server, of which the cut line tells
        // the client nothing.
        PassCalmly(() => Points > 0);
        UserController.Instance.FetchPlayerReceipt(false);
        PassCalmly(() => Known == Points);
        // The client knows the points but not the end of the game they came from. A difference
        // between what it knows and what the server has would be 0 by now.
        Assert.False(Game.IsGameOver);
        if (isAskedAgain) rival.Say(new RematchRequestPacket(Game.RoomId, 0));
        wire.Mend();
        PassCalmly(() => play.Texts.Contains($"+{Points}"));
    }
}
