namespace Duzu.Tests;

/// <summary>Players who leave just as their game ends.</summary>
public sealed class LeftResultTests : SlowTable
{
    [Fact]
    public void No_result_comes_to_who_has_left_before_it()
    {
        Join(RuleType.RUSH, GameType.TYPE_1v1);
        var isHeld = true;
        Match.HoldResultWhile(() => isHeld);
        PlayOn(() => Game.IsGameOver);
        Match.ManualUserLeaveGame();
        isHeld = false;
        Pass(5);
        Assert.True(InLobby);
        Assert.False(ResultPopups.IsShown);
    }
}
