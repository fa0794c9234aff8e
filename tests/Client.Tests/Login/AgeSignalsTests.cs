/*
 * Checks how an answer about a player's age, or the lack of one, decides whether they may play. A
 * scripted request fails a set number of times before it succeeds, and simulated time runs past
 * the 60 given to each wait. The decision must arrive once, agree with the popup's state and still
 * hold after entering the lobby.
 */
namespace Duzu.Tests;

public sealed class AgeSignalsTests : LobbyWorld
{
    public override void Dispose()
    {
        AgeSignalsManager.Request = null;
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    [Theory]
    [InlineData(true, "2", "", 0, true)]
    [InlineData(true, "4", "-3", 2, true)]
    [InlineData(true, "1", "", 0, false)]
    [InlineData(true, "null", "", 0, false)]
    [InlineData(true, "3", "timeout", 99, false)]
    [InlineData(true, "3", "-9", 1, false)]
    [InlineData(true, "{", "", 0, false)]
    [InlineData(false, "3", "", 0, false)]
    public void Who_may_not_play_yet_is_kept_out(bool isEligible, string status, string error, int failures, bool isKeptOut)
    {
        var asked = 0;
        AgeSignalsManager.Request = (success, fail) =>
        {
            if (asked++ >= failures) success($$"""{"userStatus":{{status}}}""");
            // No answer at all is a failure, too.
            else if (error != "timeout") fail(error);
        };
        var controller = AgeSignalsController.Instance;
        controller.OnUserLoad(new() { eligibleForAgeSignal = isEligible });
        var decisions = new List<bool>();
        controller.AwaitAgeSignalsDecision(_ => Assert.False(isEligible, "The second wait takes the place of the first"), 60);
        controller.AwaitAgeSignalsDecision(decisions.Add, 60);
        stage.Advance(90);
        Assert.Equal(isKeptOut, Assert.Single(decisions));
        // Asking goes on after a failure, up to six times in all: two failures with "-3" make 3
        // requests, 99 timeouts make 6. "-9" is final after one.
        Assert.Equal((!isEligible ? 0 : error == "-9" ? 1 : Math.Min(failures, 5) + 1, isKeptOut), (asked, controller.IsAgeSignalPopupEnabled()));
        PopupController.Instance.HideAllActivePopups();
        EnterLobby();
        Assert.Equal(isKeptOut, controller.IsAgeSignalPopupEnabled());
    }
}
