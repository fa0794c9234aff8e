/*
 * Lets the player leave a finished RUSH game whose result is held back. One test releases the
 * result afterwards and checks that it doesn't follow the player; the other keeps holding it and
 * checks that the places are known in the lobby all the same.
 */
namespace Duzu.Tests;

/// <summary>Players who leave just as their game ends.</summary>
public sealed class LeftResultTests : SlowTable
{
    [Fact]
    public void No_result_comes_to_who_has_left_before_it()
    {
        Join(RuleType.RUSH, GameType.TYPE_1v1);
        var isHeld = true;
        // The condition reads the local variable anew, so setting it to false below releases the
        // result.
        Match.HoldResultWhile(() => isHeld);
        PlayOn(() => Game.IsGameOver);
        Match.ManualUserLeaveGame();
        isHeld = false;
        // Gives a released result time to appear before its absence is checked.
        Pass(5);
        Assert.True(InLobby);
        Assert.False(ResultPopups.IsShown);
    }

    [Fact]
    public void The_lobby_knows_the_places_also_when_the_result_was_not_awaited()
    {
        Join(RuleType.RUSH, GameType.TYPE_1v1);
        Match.HoldResultWhile(() => true);
        PlayOn(() => Game.IsGameOver);
        Match.ManualUserLeaveGame();
        Pass(() => InLobby);
        Assert.Single(LastGame.Load()?.Players ?? [], player => player is { IsMe: true, Place: > 0 });
    }
}
