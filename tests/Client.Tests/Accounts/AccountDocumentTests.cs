namespace Duzu.Tests;

public sealed class AccountDocumentTests() : DocumentedLobby("Login")
{
    [Fact]
    public void What_somebody_had_before_comes_along()
    {
        // The server wants players reminded of it.
        Await(() => PopupController.Instance.IsActive(POPUPS.SNAP_PORT_DETAILS_POPUP));
        stage.Advance(1);
        // So are others.
        if (PopupController.Instance.IsActive(POPUPS.GET_CONNECTED_POPUP)) PopupController.Instance.HidePopup(POPUPS.GET_CONNECTED_POPUP);
        stage.Advance(1);
        Tap("SnapIdInputField");
        play.Type("SN4471");
        Tap("PortButton");
        Await(() => UserController.Instance.Purse.Owned is { Coins: 48250 + 3400, Cash: 137 + 12 });
        Await(() => PopupController.Instance.IsActive(POPUPS.GRANT_ITEM_POPUP));
        Assert.False(SnapUserMigrationController.Instance.shouldShowPortButton());
        Assert.Equal("", string.Join("; ", Differences));
    }
}
