using Duzu.Backend.Api;
using Duzu.Backend.Players;
using Duzu.Backend.Presence;
using Engine;

namespace Duzu.Backend.Friends;

/// <summary>Players find, ask, befriend, leave and block each other.</summary>
public sealed class FriendsFeature(Friendships friends, PlayerCodes codes, Invitations invitations, Routers routers) : Feature
{
    public override void Map(Routes routes)
    {
        routes.Read("/user/getFriendList", List);
        routes.Read("/user/friends/find", Find);
        routes.Change("/user/friends/sendRequest", Ask);
        routes.Change("/user/friends/action", Answer);
        routes.Change("/user/friends/seen", call => Do(() => friends.MarkSeen(call.Pid)));
        routes.Change("/user/friends/remove", call => Do(() => Leave(call.Pid, call.Read<LeaveFriends>().pids)));
        routes.Change("/user/friends/block", call => With(call, friends.Block));
        routes.Change("/user/friends/unblock", call => With(call, friends.Unblock));
        routes.Change("/user/friends/invite", call => Do(() => invitations.Invite(call.Pid, call.Read<InviteToTable>().pids)));
    }

    public override void OnLogin(ApiCall call, JSONNode user) => user["promo_code"] = codes.Of(call.Pid);

    public override bool HearsOfGifts => true;

    public override void OnGameFinished(GameResult result)
    {
        foreach (var loser in result.Beaten)
        {
            friends.CountWin(result.Pid, loser);
            if (!friends.Meet(result.Pid, loser)) continue;
            routers.Tell(result.Pid, new FriendNudge { pid = loser });
            routers.Tell(loser, new FriendNudge { pid = result.Pid });
        }
    }

    private static JSONNode Do(Action change)
    {
        change();
        return JSONNode.Object();
    }

    private FriendList List(ApiCall call)
    {
        var list = friends.ListOf(call.Pid);
        list.invitations = invitations.Of(call.Pid);
        return list;
    }

    /// <summary>Changes how the player stands to somebody else, who sees it at once.</summary>
    private JSONNode With(ApiCall call, Action<string, string> change)
    {
        var other = call.Read<ChosenPlayer>().otherPid;
        if (other == call.Pid || friends.FindPerson(other) == null) throw new ApiException(ReturnCode.BadParams, "PLAYER_NOT_FOUND");
        change(call.Pid, other);
        routers.TellNews(call.Pid, other);
        return JSONNode.Object();
    }

    private void Leave(string pid, List<string> others)
    {
        // Nobody has more friends; each is a change while everybody else waits.
        if (others.Count > friends.Limit) throw new ApiException(ReturnCode.BadParams, "Too many at once");
        foreach (var other in others) friends.Part(pid, other);
        routers.TellNews(pid, others);
    }

    private FriendInfo? Befriend(string pid, string other)
    {
        friends.Befriend(pid, other);
        routers.TellNews(pid, other);
        return friends.FindFriend(pid, other);
    }

    /// <summary>Who has blocked the player isn't found.</summary>
    private FriendInfo Find(ApiCall call) =>
        codes.FindOwner(call.Read<FindPlayer>().code) is { } pid && !friends.HasBlocked(pid, call.Pid) && friends.FindPerson(pid) is { } person
            ? person : throw new ApiException(ReturnCode.Error, "ENTER_VALID_REFERRAL_CODE_TEXT");

    private FriendRequestSent Ask(ApiCall call)
    {
        var (pid, other) = (call.Pid, call.Read<SendFriendRequest>().toPid);
        if (pid == other || friends.FindPerson(other) == null || friends.AreApart(pid, other)) throw new ApiException(ReturnCode.Error, "PLAYER_NOT_FOUND");
        if (friends.FindFriend(pid, other) is { } friend) return new() { friend = friend };
        if (friends.CountFriends(pid) >= friends.Limit) throw new ApiException(ReturnCode.Error, "YOU_REACHED_FRIEND_LIMIT");
        // Both want it.
        if (friends.HasAsked(other, pid) && friends.CountFriends(other) < friends.Limit) return new() { friend = Befriend(pid, other) };
        if (friends.CountAskedToday(pid) >= friends.RequestsPerDay) throw new ApiException(ReturnCode.Error, "FRIEND_REQUESTS_ENOUGH_TODAY");
        if (friends.Ask(pid, other)) routers.Tell(other, new FriendNews());
        return new();
    }

    private FriendRequestAnswered Answer(ApiCall call)
    {
        var (pid, answer) = (call.Pid, call.Read<AnswerFriendRequest>());
        if (answer.action == (int)FriendRequestActions.Reject)
        {
            friends.Refuse(pid, answer.otherPid);
            return new();
        }
        if (answer.action != (int)FriendRequestActions.Accept) throw new ApiException(ReturnCode.BadParams, "No such answer");
        if (friends.HasAsked(answer.otherPid, pid))
        {
            if (friends.CountFriends(pid) >= friends.Limit) return new() { failureCode = FriendRequestAnswered.LimitOfSelf };
            if (friends.CountFriends(answer.otherPid) >= friends.Limit) return new() { failureCode = FriendRequestAnswered.LimitOfOther };
            return new() { friend = Befriend(pid, answer.otherPid) };
        }
        // Answered from another window, it's as good as answered here.
        return new() { friend = friends.FindFriend(pid, answer.otherPid) ?? throw new ApiException(ReturnCode.Error, "FRIEND_REQUEST_GONE") };
    }
}
