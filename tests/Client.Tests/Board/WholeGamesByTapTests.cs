/*
 * Plays whole games on the local game server through the user interface, until both the screen and
 * the match report the end. Each test starts a game and then loops: it moves the stage on by .1,
 * looks at what is shown and acts on it, with the space key in one test and with taps in the
 * other. The tap test also compares the drawn pawns with the match whenever the board is settled,
 * and lets PlayOn answer the dialog that comes when somebody finishes early. A limit of 60,000
 * rounds turns a game that hangs into a failure.
 */
using System.Numerics;

namespace Duzu.Tests;

public sealed class WholeGamesByTapTests : BoardWorld
{
    /// <summary>When nothing moves, every pawn is seen on the cell that the match has it on.</summary>
    private static void CheckPawns()
    {
        foreach (var player in Game.SeatedPlayers)
            foreach (var (pawnId, cell) in player.PawnPos)
            {
                if (Table.PawnManager.GetPawnById(pawnId, player) is not { } pawn) continue;
                Assert.Equal(cell, pawn.cellIndex_);
                var view = Table.boardComponent.GetBoardCell(cell, player.Index, pawnId)!;
                Assert.Contains(pawn, view.pawns_);
                if (cell == BoardPosition.InBase) Assert.Equal(Vector2.One, pawn.Frame.Scale);
                var figure = pawn.Object.FindDeep("Figure")!;
                // A playing animation may scale or turn the figure, so its rest pose is compared
                // only when the animator stands still.
                if (!pawn.Object.GetComponentInChildren<Engine.Animator>()!.IsPlaying)
                    Assert.Equal((Vector2.One, 0), (figure.Frame.Scale, figure.Frame.Rotation));
                // A pawn may stand beside the middle of its cell: an offset of (40, 40) is about
                // 57 long and passes, (45, 45) is about 64 and fails.
                Assert.True((pawn.Frame.Position - view.Frame.Position).Length() < 60,
                    $"{player.Index}/{pawnId} at {cell} stands {pawn.Frame.Position - view.Frame.Position} away");
            }
    }

    /// <summary>Somebody has finished: the others at the device play on, and who played the computers watches them.</summary>
    private void PlayOn()
    {
        stage.Advance(2);
        screen.Tap(screen.Find("OkayBtn") ?? screen.Find("SpectateBtn")!);
        stage.Advance(1);
        // IsOver may stay set only if the whole game has ended in the meantime; otherwise the
        // dialog must be gone, or the caller's loop couldn't go on.
        Assert.False(IsOver && !Game.IsGameOver);
    }

    [Fact]
    public void One_key_is_enough_for_a_whole_game()
    {
        Start(RuleType.RUSH, 2);
        var moves = 0;
        for (var time = 0; !(IsOver && Game.IsGameOver); time++)
        {
            Assert.True(time < 60_000);
            stage.Advance(.1);
            // Counts rounds in which a pawn could be chosen, not moves: a choice that stays open
            // for ten rounds adds ten. That is why only more than zero is asked for at the end.
            if (Game.CurrentIndex == Game.MyIndex && Table.PawnManager.GetAllPawns().Exists(pawn => pawn.isActive)) moves++;
            if (IsSettled) screen.Press(Engine.Key.Space);
        }
        Assert.True(moves > 0);
    }

    [Theory]
    [InlineData(RuleType.CLASSIC, 4)]
    [InlineData(RuleType.BOLT, 3, 3)]
    [InlineData(RuleType.CLASSIC, 2)]
    [InlineData(RuleType.BOLT, 4)]
    [InlineData(RuleType.RUSH, 4)]
    [InlineData(RuleType.DASH_DEATH, 2)]
    public void Games_are_played_by_taps_from_the_first_roll_to_the_result(RuleType rule, int players, int people = 1)
    {
        Start(rule, players, people);
        screen.KeepPicture($"{rule}-{players}-start");
        var (taps, seen) = (0, new HashSet<string>());
        for (var time = 0; !(IsOver && Game.IsGameOver); time++)
        {
            Assert.True(time < 60_000, $"{rule} doesn't end: {ActionController.Instance.CurrentActionName}, {LocalGameServer.Instance.GetDebugState("me")}");
            stage.Advance(.1);
            if (IsOver)
            {
                if (!Game.IsGameOver) PlayOn();
                continue;
            }
            var step = ActionController.Instance.CurrentActionName;
            // A step is pictured when its name first comes up. The skull animation is pictured
            // again, once per block of 900 rounds: first seen in round 100 it adds its bare name,
            // in round 101 the name with 0, and in round 900 the name with 1.
            if (step.Length > 0 && (seen.Add(step) || step == "ActionPlaySkullAnimation" && seen.Add(step + time / 900)))
                screen.KeepPicture($"{rule}-{players}-{time:00000}-{step}");
            // The check has to come before the tap, which may set pawns moving.
            if (IsSettled) CheckPawns();
            if (TapWhatGlows()) taps++;
        }
        screen.KeepPicture($"{rule}-{players}-end");
        // With luck the computer needs only a turn or two.
        Assert.True(Game.IsGameOver && taps > 0);
        stage.Advance(3);
        screen.KeepPicture($"{rule}-{players}-result");
    }
}
