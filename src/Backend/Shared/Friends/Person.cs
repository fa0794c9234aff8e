namespace Duzu.Backend.Friends;

/// <summary>Somebody around a player: a friend, or who may become one.</summary>
public sealed class Person
{
    public string pid = "", name = "";
    public int avatar, level;
    public long coins;
    /// <summary>When they were last online, in milliseconds since 1970.</summary>
    public long lastActive;
    /// <summary>In how many games the player came in before this person, and after them.</summary>
    public int wins, losses;
    /// <summary>Whether the player hasn't seen yet that this person asked, or said yes.</summary>
    public bool isNew;
    /// <summary>Whether the player also knows this person by a linked account.</summary>
    public bool isKnown;
    /// <summary>The person's id at the linked account's provider.</summary>
    public string snuid = "";
}

/// <summary>All the people around a player.</summary>
public sealed class People
{
    public List<Person> friends = [], requests = [], blocked = [];
    /// <summary>The people whom the player knows by a linked account, and could befriend.</summary>
    public List<Person> known = [];
    /// <summary>The people whom the player has asked, and who haven't answered.</summary>
    public List<string> sent = [];
    /// <summary>The most friends a player can have.</summary>
    public int limit;

    /// <summary>The people as clients read them, without the requests: those come by mail.</summary>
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
