/*
 * Unblocks a documented friend and checks that they return as a friend through the linked account,
 * not as one made in the game, without departing from the documents.
 */
namespace Duzu.Tests;

public sealed class FriendsDocumentTests() : DocumentedLobby("Friends")
{
    [Fact]
    public void Who_was_known_by_a_linked_account_is_known_by_it_again_when_unblocked()
    {
        const string pid = "52377120";
        var people = FriendController.People;
        Assert.True(people.IsBlocked(pid));
        Log.Watch(FriendController.Instance.UnblockFriend(pid));
        Await(() => !people.IsBlocked(pid));
        Assert.Equal((true, false), (people.IsFbFriendForPid(pid), people.IsInGameFriendForPid(pid)));
        Assert.Empty(Differences);
    }
}
