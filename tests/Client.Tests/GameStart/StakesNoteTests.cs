/*
 * Starts a private table with a bet of 500 and checks that the player is told it's for fun, and
 * that the question on leaving doesn't threaten the loss of those 500 coins.
 */
namespace Duzu.Tests;

public sealed class StakesNoteTests : OnlineLobby
{
    [Fact]
    public void A_newcomer_hears_that_a_private_game_is_for_fun()
    {
        GameController.Instance.CreatePrivateRoom(RuleType.CLASSIC, GameType.TYPE_1v1, 500, ConstantsDuzu.GameColorOrder[0]);
        Await(() => GameController.Instance.Game is { MyIndex: >= 0 });
        // The start is sent only once the player has a seat, which MyIndex shows by being zero or
        // more.
        GameController.Instance.SendPacket(new GameStartActionPacket(false, 1), -1);
        Await(() => play.Texts.Any(text => text.Contains("it's for fun", StringComparison.Ordinal)));
        stage.Advance(1);
        // A picture is saved only where the variable names a folder; otherwise the test just goes
        // on.
        if (Environment.GetEnvironmentVariable("DUZU_PICTURES") is { } folder) play.SavePicture(Path.Combine(folder, "for-fun.png"));
        // Nor is anything lost by leaving.
        GameController.Instance.QuestionToLeave("EXIT_TO_LOBBY", () => { }, "LEAVE_TEXT", "BACK_TO_GAME").RunAction();
        stage.Advance(1);
        Assert.DoesNotContain(play.Texts, text => text.Contains("500 coins", StringComparison.Ordinal));
    }
}
