/*
 * Compares the figures on the player's card with the account on the server after games that ended
 * in different ways: played again, cut off at the end, or left early by a winner. LeaveAndCompare
 * ends most tests by going to the lobby and comparing both sides. Tests that need a victory try
 * one seed after another until the server has counted one.
 */
namespace Duzu.Tests;

/// <summary>Whoever looks at their own card after some games reads what the server has counted.</summary>
public sealed class OwnCardTests : SlowTable
{
    /// <summary>
    /// Call it when the game is over or the player is home: it leaves the table and expects the
    /// client's counts to equal the server's.
    /// </summary>
    private void LeaveAndCompare()
    {
        // Two seconds for messages that are still on their way before the table is left.
        var end = Clock.Time + 2;
        Pass(() => Clock.Time > end);
        Match.Disconnect(true);
        Pass(() => Match.Game == null && InLobby);
        var account = backend.Players.Find(Player.Pid)!;
        Assert.Equal((account.GamesPlayed, account.GamesWon, account.Captures, account.Earnings), (Player.GamesPLayed, Player.GamesWon, Player.PawnCaptured,
            Player.TotalEarning));
        // Modes without a win are dropped and the rest sorted by mode, so that a zero on one side
        // or another order makes no difference.
        Assert.Equal(account.Games.won.Where(wins => wins.Value > 0).OrderBy(wins => wins.Key),
            Player.GameWonPerMode.Where(wins => wins.Value > 0).Select(wins => KeyValuePair.Create((int)wins.Key, (int)wins.Value)).OrderBy(wins => wins.Key));
    }

    /// <summary>
    /// Goes from a shown result to the next one by the given button, for a rematch as well as for a
    /// new table.
    /// </summary>
    private void PlayAnother(string button)
    {
        var before = Game.InstanceId;
        // The button may be missing or locked at first, and a tap would then do nothing useful.
        Pass(() => play.Find(button) is { IsActive: true } way && way.GetComponent<Engine.Button>()!.Interactable);
        play.Tap(button);
        // The instance id has to change, too, as the finished game must not be taken for the new
        // one.
        Pass(() => Match.IsActive() && Game.InstanceId != before);
        PlayOn(() => Game.IsGameOver);
        Pass(() => ResultPopups.IsShown);
    }

    [Fact]
    public void It_counts_games_that_are_played_again_and_each_has_likes_of_its_own()
    {
        Join(RuleType.RUSH, GameType.TYPE_1v1);
        PlayOn(() => Game.IsGameOver);
        Pass(() => ResultPopups.IsShown);
        var rival = Game.PlayersList.First(player => player != Game.GetMyPlayer()).Pid;
        // The like buttons appear some time after the result itself.
        Pass(() => stage.Scenes.FindComponents<CounterButton>(false).Any(like => like.Object.IsActive));
        play.Tap(stage.Scenes.FindComponents<CounterButton>(false).First(like => like.Object.IsActive).Object);
        Assert.Equal(1, Game.GetLikeCount(rival));
        PlayAnother("RematchBtn");
        // The like of the first game, counted as 1 above, must not be carried into the rematch
        // with the same rival.
        Assert.Equal(0, Game.GetLikeCount(rival));
        PlayAnother("NextBtn");
        LeaveAndCompare();
    }

    [Fact]
    public void It_counts_a_victory_that_the_player_has_heard_of_late()
    {
        // The loop ends with the first seed whose game the server counts as won; lost games are
        // compared as well.
        for (var seed = 5; backend.Players.Find(Player.Pid)!.GamesWon == 0; seed++)
        {
            Join(RuleType.RUSH, GameType.TYPE_1v1, seed);
            PlayOn(() => Game.GetSecondsRemaining() < 2);
            // Cut with less than two seconds to play, so that the server ends the game while the
            // player can't hear it.
            wire.Cut();
            // The line is mended only after the server has no unfinished game for the player, so
            // the result arrives late.
            Pass(() => backend.Games.FindUnfinishedGame(Player.Pid) == null);
            wire.Mend();
            Pass(() => ResultPopups.IsShown);
            LeaveAndCompare();
        }
    }

    [Fact]
    public void It_counts_a_victory_of_who_leaves_while_the_others_play_on()
    {
        for (var seed = 2; backend.Players.Find(Player.Pid)!.GamesWon == 0; seed++)
        {
            Join(RuleType.BOLT, GameType.TYPE_4p, seed);
            PlayOn(() => Game.IsGameOver || Game.HasPlayerWon(Match.MyIndex));
            // A first place is shown at once while the others play on, so its result is awaited
            // before leaving.
            if (Game.GetMyRank() == 1) Pass(() => ResultPopups.IsShown);
            LeaveAndCompare();
        }
        // The lobby has them on its podium, too.
        Assert.Contains(LastGame.Load()!.Players, player => player is { IsMe: true, Place: 1 });
    }

    /// <summary>What is bought at the table is answered with balances in which the game isn't counted yet.</summary>
    [Fact]
    public void It_shows_the_experience_of_a_game_once_and_all_the_time()
    {
        var before = backend.Players.Find(Player.Pid)!.Xp;
        Join(RuleType.CLASSIC, GameType.TYPE_1v1);
        // The client counts experience during the game, ahead of the account on the server.
        PlayOn(() => Player.Xp > before);
        var seen = Player.Xp;
        UserController.Instance.FetchPlayerReceipt(false);
        LoopbackServer.Await(stage, () => !UserController.Instance.IsReceiptFetchInProgress());
        // After the fetch the server still has the old sum and the client the higher one: the
        // answer must not take back what was already shown.
        Assert.Equal((before, seen), (backend.Players.Find(Player.Pid)!.Xp, Player.Xp));
        PlayOn(() => Game.IsGameOver);
        Pass(() => ResultPopups.IsShown);
        var end = Clock.Time + 10;
        // The answer with all of it takes its own time.
        Pass(() => Clock.Time > end && Player.Xp == backend.Players.Find(Player.Pid)!.Xp);
        var after = Player.Xp;
        // The result names the whole gain exactly once: from 100 to 115, for example, it would
        // read "+15 XP".
        Assert.Single(play.Texts, text => text.Contains($"+{after - before} XP"));
    }
}
