using Engine;

namespace Duzu.Tests;

/// <summary>Friends, their cards and requests, as the documents have them.</summary>
public sealed class DocumentedFriendsTests() : DocumentedLobby("Friends", "Profiles", "Inbox")
{
    private static string Friends(Func<Friends, IEnumerable<FriendInfo>> list) => string.Join(' ', list(FriendController.People).Select(person => person.first_name).Where(name => name.Length > 0).Order());

    [Fact]
    public void Everybody_is_known_and_asked_for_as_documented()
    {
        Await(() => Friends(people => people.All) == "Aino Arun Lea");
        Assert.Equal((60, 7, 3), (FriendController.People.Limit, FriendController.People.Find("60317752")!.wins, FriendController.People.Find("60317752")!.losses));
        Assert.Equal(18700, FriendController.People.Find("60317752")!.coins);

        Log.Watch(FriendController.Instance.Refresh());
        Await(() => Friends(people => people.Requests) == "Tomas");
        Log.Watch(FriendController.Instance.Accept("35512880", "Tomas"));
        Await(() => play.Texts.Contains("You and \u2068Tomas\u2069 are friends now."));
        FriendController.Instance.MarkFriendRequestsSeen();
        Log.Watch(FriendController.Instance.SendFriendRequest("51740266", "Mira"));
        Await(() => FriendController.GetFriendRequestUIState("51740266") == FriendRequestUIState.FriendRequestSent);
        Log.Watch(FriendController.Instance.UnblockFriend("52377120"));
        ActionShowPlayerProfile.Create("60317752", "Lea", 21).RunAction();
        Await(() => play.Texts.Contains("43%"));
        Assert.Empty(Differences);
    }

    [Theory]
    [InlineData("Friends", "/user/friends/action", typeof(FriendRequestActionResult))]
    [InlineData("Inbox", "/user/vantor/extendedDelta", typeof(ExtendedDelta))]
    [InlineData("Inbox", "/user/mailbox/action", typeof(MailboxActionResponse))]
    [InlineData("Profiles", "/user/profiles", typeof(ProfilesResponse))]
    [InlineData("Profiles", "/user/profile", typeof(PlayerProfileFetchResponse))]
    public void Nothing_of_an_answer_is_lost(string feature, string path, Type record)
    {
        var lost = typeof(Documents).GetMethod(nameof(Documents.Lost))!.MakeGenericMethod(record);
        foreach (var answer in Documents.Calls(feature, path).Answers) Assert.Empty((IEnumerable<string>)lost.Invoke(null, [answer])!);
    }

    [Fact]
    public void What_the_router_says_of_friends_is_understood()
    {
        var told = Documents.Read("Presence/router.json")["from server"].Where(packet => packet["UR"].Text == "SU").Select(packet => Records.Read<StatusUpdatePacket>(packet["PY"])).ToArray();
        Assert.Equal((PlayerStatus.STATUS_GAME, "r-58204", 500L), (told[0].FriendStatusCache["60317752"].Status, told[0].FriendStatusCache["60317752"].RoomId, told[0].FriendStatusCache["60317752"].BootAmount));
        Assert.Equal(["Lea 500 False", "Aino 75000 True"], told[1].InviteStatuses.Select(invite => $"{invite.senderName} {invite.betAmount} {invite.isPrivateTable}"));
        Assert.True(told[1].HasGrants);
        Assert.True(told[2].InviteStatuses.Single().isRematch);
    }
}
