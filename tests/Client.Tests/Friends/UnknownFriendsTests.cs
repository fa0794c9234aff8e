/*
 * Opens the friends popup before friends are initialised, with the extended data either as the
 * base answers it or refused, and expects the empty text instead of a spinner.
 */
namespace Duzu.Tests;

/// <summary>A server that knows nothing of friends.</summary>
public sealed class UnknownFriendsTests() : DocumentedLobby("Profiles")
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_page_waits_for_nobody(bool isRefused)
    {
        if (isRefused) (said["/user/vantor/extendedDelta"], refused, refusal) = ("{}", "/user/vantor/extendedDelta", 1);
        // Only an uninitialised controller makes the popup face missing data.
        Assert.False(FriendController.Instance.IsInitialized());
        ActionShowPopup.Create(POPUPS.FRIENDS_POPUP_V2).RunAction();
        Await(() => play.Find("EmptyText") is { IsActive: true });
        Assert.False(play.Find("spinnerObject") is { IsActive: true });
    }
}
