using Engine;

namespace Duzu.Tests;

public sealed class AgeSignalsTests : LobbyWorld
{
    public override void Dispose()
    {
        AgeSignalsController.Store = null;
        base.Dispose();
        GC.SuppressFinalize(this);
    }

    [Theory]
    [InlineData(true, AgeSignalStatus.StatusApprovalPending, 0, true)]
    [InlineData(true, AgeSignalStatus.StatusUnknown, 2, true)]
    [InlineData(true, AgeSignalStatus.StatusSupervised, 0, false)]
    [InlineData(true, AgeSignalStatus.StatusApprovalDenied, 99, false)]
    [InlineData(false, AgeSignalStatus.StatusApprovalDenied, 0, false)]
    public void Who_may_not_play_yet_is_kept_out(bool isEligible, AgeSignalStatus status, int failures, bool isKeptOut)
    {
        var asked = 0;
        AgeSignalsController.Store = () => asked++ < failures ? Task.FromResult<AgeSignalStatus?>(null) : Task.FromResult<AgeSignalStatus?>(status);
        var controller = AgeSignalsController.Instance;
        controller.OnUserLoad(isEligible);
        var decisions = new List<bool>();
        controller.AwaitAgeSignalsDecision(_ => Assert.False(isEligible, "The second wait takes the place of the first"), 60);
        controller.AwaitAgeSignalsDecision(decisions.Add, 60);
        stage.Advance(90);
        Assert.Equal(isKeptOut, Assert.Single(decisions));
        Assert.Equal((isEligible ? Math.Min(failures, 5) + 1 : 0, isKeptOut), (asked, controller.IsAgeSignalPopupEnabled()));
        PopupController.Instance.HideAllActivePopups();
        EnterLobby();
        Assert.Equal(isKeptOut, controller.IsAgeSignalPopupEnabled());
    }
}
