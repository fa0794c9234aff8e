namespace Duzu.Tests;

/// <summary>A server that knows nothing of friends.</summary>
public sealed class UnknownFriendsTests() : DocumentedLobby("Profiles")
{
    [Fact]
    public void The_page_waits_for_nobody()
    {
        Assert.False(FriendController.Instance.IsInitialized());
        ActionShowPopup.Create(POPUPS.FRIENDS_POPUP_V2).RunAction();
        Await(() => play.Find("EmptyText") is { IsActive: true });
        Assert.False(play.Find("spinnerObject") is { IsActive: true });
    }
}
