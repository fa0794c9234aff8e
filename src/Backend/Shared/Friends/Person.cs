namespace Duzu.Backend.Friends;

/// <summary>Somebody around a player.</summary>
public sealed class Person
{
    public string pid = "", name = "";
    public int avatar, level;
    public long coins;
    /// <summary>In milliseconds.</summary>
    public long lastActive;
    /// <summary>Games in which either came in before the other, as the player sees it.</summary>
    public int wins, losses;
    /// <summary>The player hasn't seen yet that they asked, or said yes.</summary>
    public bool isNew;
    /// <summary>By a linked account, too.</summary>
    public bool isKnown;
    /// <summary>Their id there.</summary>
    public string snuid = "";
}

/// <summary>All the people around a player.</summary>
public sealed class People
{
    public List<Person> friends = [], requests = [], blocked = [];
    /// <summary>Whom the player knows by a linked account, and could befriend.</summary>
    public List<Person> known = [];
    /// <summary>Whom the player has asked, and who hasn't answered.</summary>
    public List<string> sent = [];
    /// <summary>The most friends a player can have.</summary>
    public int limit;

    /// <summary>Without the requests: they come by mail.</summary>
    public FriendLists Write()
    {
        static Dictionary<string, string> Map(params IEnumerable<(Person Person, bool Blocked, bool Ported)> list) =>
            list.ToDictionary(one => $"{one.Person.pid}_1_{one.Person.snuid}",
                one => $"{new FriendMapEntry(new(one.Person.wins, one.Person.losses), one.Blocked, one.Ported)}");
        return new()
        {
            friendsLimit = limit, friendRequestInboxUI = 2, guestParityConfig = { EnableFriends = true }, sentFriendRequests = sent,
            proposesOthers = true,
            in_app_friend_list_obj = Map(friends.Where(friend => !friend.isKnown).Select(friend => (friend, false, false))),
            sn_friend_list_obj = Map(
            [
                .. friends.Where(friend => friend.isKnown).Select(friend => (friend, false, true)),
                .. known.Select(person => (person, false, false)), .. blocked.Select(person => (person, true, false)),
            ]),
        };
    }
}
